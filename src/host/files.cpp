#include "host/files.h"

#include <fstream>
#include <iterator>

namespace host {

namespace {

std::filesystem::path findPackagedFolder() {
  std::error_code ignored;
  for (auto start : {std::filesystem::read_symlink("/proc/self/exe", ignored).parent_path(),
                     std::filesystem::current_path(ignored)}) {
    for (auto folder = start; !folder.empty(); folder = folder.parent_path()) {
      if (std::filesystem::is_directory(folder / "data" / "language", ignored)) return folder / "data";
      if (folder == folder.root_path()) break;
    }
  }
  return "data";
}

std::filesystem::path& packagedFolderSlot() {
  static std::filesystem::path folder = findPackagedFolder();
  return folder;
}

}  // namespace

const std::filesystem::path& packagedFolder() { return packagedFolderSlot(); }

void setPackagedFolder(std::filesystem::path folder) { packagedFolderSlot() = std::move(folder); }

std::optional<std::filesystem::path> KorvaxGetResourcePath(std::string_view path) {
  std::filesystem::path relative = std::filesystem::path(path).lexically_normal();
  if (relative.empty() || relative.is_absolute() || *relative.begin() == "..") return std::nullopt;
  std::filesystem::path full = packagedFolder() / relative;
  std::error_code ignored;
  if (!std::filesystem::is_regular_file(full, ignored)) return std::nullopt;
  return full;
}

std::optional<std::string> KorvaxGetFileData(std::string_view path) {
  auto full = KorvaxGetResourcePath(path);
  if (!full) return std::nullopt;
  return readFile(*full);
}

std::optional<std::string> readFile(const std::filesystem::path& path) {
  std::ifstream file(path, std::ios::binary | std::ios::ate);
  if (!file) return std::nullopt;
  std::string content(static_cast<size_t>(std::max<std::streamoff>(file.tellg(), 0)), '\0');
  file.seekg(0);
  file.read(content.data(), static_cast<std::streamsize>(content.size()));
  content.resize(static_cast<size_t>(file.gcount()));
  return content;
}

}  // namespace host
