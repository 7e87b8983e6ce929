/*
 * Finds the packaged folder and this user's writable folder, and reads and replaces whole files.
 * Each folder is searched for once, at its first use, and kept in a slot that the setters write
 * over. Packaged paths are resolved below the first folder and then go through the same readFile
 * as other files. Writing goes through a second file that is renamed over the old one at the end.
 */
#include "host/files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <fstream>

#include "host/log.h"

namespace host {

namespace {

// Walks upwards from the program's folder, then from the working folder, and takes the first data/
// that holds a language/ folder. A program in /opt/game/bin thus finds /opt/game/data. When
// neither walk finds one, the relative "data" is the answer.
std::filesystem::path findPackagedFolder() {
  std::error_code ignored;
  // A link that cannot be read gives an empty path, and the walk from there ends before it begins.
  for (auto start : {std::filesystem::read_symlink("/proc/self/exe", ignored).parent_path(),
                     std::filesystem::current_path(ignored)}) {
    for (auto folder = start; !folder.empty(); folder = folder.parent_path()) {
      if (std::filesystem::is_directory(folder / "data" / "language", ignored)) return folder / "data";
      // The parent of the root is the root again, so the walk would never end without this.
      if (folder == folder.root_path()) break;
    }
  }
  return "data";
}

// The setter assigns to this same object, so references handed out by packagedFolder see the new
// folder too.
std::filesystem::path& packagedFolderSlot() {
  static std::filesystem::path folder = findPackagedFolder();
  return folder;
}

// The first variable that is usable wins, and an unset one counts like an empty one. QV_FOLDER is
// taken as it is, even when relative; the other two must be absolute. Nothing is created here;
// writeFile makes the folders it needs.
std::filesystem::path findWritableFolder() {
  auto variable = [](const char* name) {
    const char* value = std::getenv(name);
    return std::filesystem::path(value ? value : "");
  };
  if (auto folder = variable("QV_FOLDER"); !folder.empty()) return folder;
  if (auto data = variable("XDG_DATA_HOME"); data.is_absolute()) return data / "qv";
  if (auto home = variable("HOME"); home.is_absolute()) return home / ".local" / "share" / "qv";
  return std::filesystem::temp_directory_path() / "qv";
}

std::filesystem::path& writableFolderSlot() {
  static std::filesystem::path folder = findWritableFolder();
  return folder;
}

// One write may take only part of the content, so the loop goes on with the rest. An interrupted
// call is repeated; one that takes nothing counts as a failure, or the loop might never end.
bool writeAll(int file, std::string_view content) {
  while (!content.empty()) {
    ssize_t written = ::write(file, content.data(), content.size());
    if (written < 0 && errno == EINTR) continue;
    if (written <= 0) return false;
    content.remove_prefix(static_cast<size_t>(written));
  }
  return true;
}

}  // namespace

const std::filesystem::path& packagedFolder() {
  return packagedFolderSlot();
}

void setPackagedFolder(std::filesystem::path folder) {
  packagedFolderSlot() = std::move(folder);
}

std::optional<std::filesystem::path> KorvaxGetResourcePath(std::string_view path) {
  // Normalizing first leaves ".." only at the front of a relative path: "tables/../../x" becomes
  // "../x" and is refused below, while "tables/../x" becomes "x" and passes.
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

const std::filesystem::path& writableFolder() {
  return writableFolderSlot();
}

void setWritableFolder(std::filesystem::path folder) {
  writableFolderSlot() = std::move(folder);
}

std::optional<std::string> readFile(const std::filesystem::path& path) {
  std::ifstream file(path, std::ios::binary);
  if (!file) return std::nullopt;
  // Pipes and folders have no size, so it is only where the reading starts from.
  std::error_code sizeless;
  const auto size = std::filesystem::file_size(path, sizeless);
  // The spare byte lets the first read run into the end of the file: 10 bytes read into room for
  // 11 end the loop without the buffer growing.
  std::string content(sizeless ? 0 : size + 1, '\0');
  size_t held = 0;
  while (file) {
    if (held == content.size()) content.resize(std::max<size_t>(65536, 2 * held));
    file.read(content.data() + held, static_cast<std::streamsize>(content.size() - held));
    held += static_cast<size_t>(file.gcount());
  }
  // Reaching the end also sets the fail bit, so only the bad bit tells a real read error.
  if (file.bad()) return std::nullopt;
  content.resize(held);
  return content;
}

bool writeFile(const std::filesystem::path& path, std::string_view content) {
  std::error_code ignored;
  if (path.has_parent_path()) std::filesystem::create_directories(path.parent_path(), ignored);
  // Only this user may read what the game keeps; a file that is there already stays as open as it was.
  struct stat before {};
  const mode_t mode = ::stat(path.c_str(), &before) == 0 ? before.st_mode & 0777 : 0600;
  // The new content reaches the disk under a name of its own before it takes the old one's place.
  std::string fresh = path.string() + ".new";
  int file = ::open(fresh.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
  // The content is synced before the rename, or a crash could leave the old name pointing at a
  // file without its content.
  bool done = file >= 0 && writeAll(file, content) && ::fchmod(file, mode) == 0 && ::fsync(file) == 0;
  // The file is closed even after a failure, and an error that only close reports counts as well.
  if (file >= 0) done = ::close(file) == 0 && done;
  done = done && std::rename(fresh.c_str(), path.c_str()) == 0;
  if (!done) {
    KorvaxLog("cannot write " + path.string() + ": " + std::strerror(errno));
    std::filesystem::remove(fresh, ignored);
  }
  return done;
}

bool putAside(const std::filesystem::path& file) {
  std::error_code problem;
  std::filesystem::path aside;
  // Looks for the first free number, so earlier files put aside survive: with
  // save.json.unreadable1 taken, the next is save.json.unreadable2.
  for (int number = 1; aside.empty() || std::filesystem::exists(aside, problem); ++number) {
    aside = file.string() + ".unreadable" + std::to_string(number);
  }
  std::filesystem::rename(file, aside, problem);
  KorvaxLog("cannot read " + file.string() + "; " +
            (problem ? "it stays there" : "it is now " + aside.filename().string()));
  return !problem;
}

}  // namespace host
