#pragma once

#include <functional>
#include <string>

// New versions, files and announcements from outside.
namespace host {

// What the updater of the loading screen tells. A desktop gets its versions from its packages, so there it
// does nothing and says so; tests hand in other news.
struct Updater {
  enum Code { Idle = 0, Updating = 3, UpToDate = 4, ServerUnreachable = 5 };

  int code = Idle;
  double progress = 0;  // 0 to 1
  std::string description;
  bool ended = false;
  bool binaryUpdated = false;  // the program itself was replaced
  std::function<void()> start;
};
Updater& updater();

// A file of the patch server, such as "serverlist.txt"; "" until it has arrived. It is looked for in the
// writable folder, where whoever runs the client may put one.
std::string KorvaxFileFromPatchServer(const std::string& name);

// Asks for the announcement, the packaged "announcement.json". The answer is the event "showAnnouncement"
// with its text; without one there is none.
void startDown();

// Frees what the resource loader holds; nothing on a desktop.
void releaseMemory();

}  // namespace host
