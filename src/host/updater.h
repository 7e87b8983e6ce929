#pragma once

#include <optional>
#include <string>

// New versions, files and announcements from outside. A desktop gets its versions from its packages, so the
// updater has nothing to do.
namespace host {

// The updater of the loading scene.
class Updater {
 public:
  enum Code { Updating = 3, UpToDate = 4, ServerUnreachable = 5 };

  void update() {}
  double getProgress() const { return 0; }
  int getCode() const { return UpToDate; }
  std::optional<std::string> getDes() const { return std::nullopt; }
  bool isEnd() const { return true; }
  bool isBinaryUpdated() const { return false; }
};

// A file of the patch server, such as "serverlist.txt"; "" until it has arrived. It is looked for in the
// writable folder, where whoever runs the client may put one.
std::string KorvaxFileFromPatchServer(const std::string& name);

// Asks for the announcement, the packaged "announcement.json". The answer is the event "showAnnouncement"
// with its text; without one there is none.
void startDown();

// Frees what the resource loader holds; nothing on a desktop.
void releaseMemory();

}  // namespace host
