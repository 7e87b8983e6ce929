#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

// Packaged files (read only, the folder data/) and the writable folder of this user.
namespace host {

// The folder that packaged paths start from. Found by itself: the nearest data/ at or above the program or
// the working folder; tests may set another.
const std::filesystem::path& packagedFolder();
void setPackagedFolder(std::filesystem::path folder);

// The real path of a packaged file, or nothing when there is none or the path leaves the package.
std::optional<std::filesystem::path> KorvaxGetResourcePath(std::string_view path);

// The whole content of a packaged file, such as "tables/Stage.csv", or nothing.
std::optional<std::string> KorvaxGetFileData(std::string_view path);

// The folder of this user that the client may write to. Made when it is missing; tests may set another.
const std::filesystem::path& writableFolder();
void setWritableFolder(std::filesystem::path folder);

// The whole content of any file, or nothing.
std::optional<std::string> readFile(const std::filesystem::path& path);

// Replaces the whole content of a file, its folder made when it is missing. Whatever happens meanwhile, the
// file holds either the old content or the new one. Answers false, with a line in the log, when it failed.
bool writeFile(const std::filesystem::path& path, std::string_view content);

// Puts a file that cannot be read aside for whoever can mend it, under a name of its own that the log tells.
// Answers false when it stays where it is.
bool putAside(const std::filesystem::path& file);

}  // namespace host
