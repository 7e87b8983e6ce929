/*
 * Finds the name of a function by reading the symbol table in the running program's own file.
 * `functionInProgram` maps the file, goes from the ELF header to the section headers and from
 * there to each symbol table and its names. All of these reads pass through `ProgramFile::items`,
 * which answers with nothing when the range does not fit.
 */
#include "host/symbols.h"

#include <dlfcn.h>
#include <elf.h>
#include <fcntl.h>
#include <link.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cstdint>
#include <span>

namespace host {

namespace {

// The program's file, in memory for one look only: a process may be watched for how much it holds.
class ProgramFile {
 public:
  ProgramFile() {
    const int file = open("/proc/self/exe", O_RDONLY | O_CLOEXEC);
    struct stat about {};
    if (file >= 0 && fstat(file, &about) == 0) {
      void* mapped = mmap(nullptr, static_cast<size_t>(about.st_size), PROT_READ, MAP_PRIVATE, file, 0);
      if (mapped != MAP_FAILED)
        bytes = {static_cast<const char*>(mapped), static_cast<size_t>(about.st_size)};
    }
    // A mapping outlives its descriptor, so the file can be closed at once.
    if (file >= 0) close(file);
  }
  ~ProgramFile() {
    if (!bytes.empty()) munmap(const_cast<char*>(bytes.data()), bytes.size());
  }
  ProgramFile(const ProgramFile&) = delete;

  // What the file holds from that place on; nothing where it ends before.
  template <typename Item>
  std::span<const Item> items(size_t offset, size_t count) const {
    // Dividing what is left avoids the overflow that multiplying a huge `count` could cause. Of
    // 100 bytes, offset 40 leaves 60, which hold at most 7 items of 8 bytes.
    if (offset > bytes.size() || count > (bytes.size() - offset) / sizeof(Item)) return {};
    return {reinterpret_cast<const Item*>(bytes.data() + offset), count};
  }

 private:
  std::span<const char> bytes;
};

}  // namespace

std::string functionInProgram(const void* address) {
  Dl_info place{}, own{};
  if (!dladdr(address, &place) || !dladdr(reinterpret_cast<const void*>(&functionInProgram), &own)) return "";
  // An address in a shared library has another load base, and this file does not list its symbols.
  if (place.dli_fbase != own.dli_fbase) return "";
  const ProgramFile file;
  const auto head = file.items<ElfW(Ehdr)>(0, 1);
  if (head.empty()) return "";
  auto wanted = reinterpret_cast<std::uintptr_t>(address);
  // A position-independent program lists its symbols relative to its load base: loaded at 0x5000,
  // the address 0x5120 is looked up as 0x120.
  if (head[0].e_type == ET_DYN) wanted -= reinterpret_cast<std::uintptr_t>(place.dli_fbase);
  const auto sections = file.items<ElfW(Shdr)>(head[0].e_shoff, head[0].e_shnum);
  for (const ElfW(Shdr) & table : sections) {
    if (table.sh_type != SHT_SYMTAB || table.sh_link >= sections.size()) continue;
    const ElfW(Shdr)& names = sections[table.sh_link];
    for (const ElfW(Sym) & symbol :
         file.items<ElfW(Sym)>(table.sh_offset, table.sh_size / sizeof(ElfW(Sym)))) {
      // The subtraction is unsigned, so an address below the symbol wraps to a huge number and one
      // comparison covers both ends. Symbols of size 0 never match.
      if (wanted - symbol.st_value >= symbol.st_size || symbol.st_name >= names.sh_size) continue;
      const auto name = file.items<char>(names.sh_offset + symbol.st_name, names.sh_size - symbol.st_name);
      if (!name.empty()) return name.data();
    }
  }
  return "";
}

}  // namespace host
