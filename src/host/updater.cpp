/*
 * Holds the one updater state that all callers share, and answers for patch files and the
 * announcement.
 */
#include "host/updater.h"

#include "host/files.h"
#include "host/hostevents.h"
#include "host/record.h"

namespace host {

Updater& updater() {
  static Updater current;
  return current;
}

std::string KorvaxFileFromPatchServer(const std::string& name) {
  // Only the last part of the name counts: "a/b/serverlist.txt" is read from
  // "patch/serverlist.txt".
  std::filesystem::path file = std::filesystem::path(name).filename();
  return readFile(writableFolder() / "patch" / file).value_or("");
}

void startDown() {
  if (auto announcement = KorvaxGetFileData("announcement.json"))
    postEvent("showAnnouncement", *announcement);
}

void releaseMemory() {
  recordCall("releaseMemory");
}

}  // namespace host
