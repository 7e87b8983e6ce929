/*
 * Carries the client's wishes to the desktop. Exit and restart only set flags, web pages and
 * letters go through the replaceable `run` function, and several other calls are merely passed to
 * recordCall. Memory use is read from the system on each call.
 */
#include "host/application.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <fstream>

#include "host/log.h"
#include "host/record.h"
#include "host/settings.h"

extern char** environ;

namespace host {

namespace {

// No shell takes part, so the words reach the program as they are. A shorter-lived program between the two
// hands it over to the system, which then cleans up after it.
void runProgram(const std::vector<std::string>& command) {
  std::vector<std::string> words = {"setsid", "--fork"};
  words.insert(words.end(), command.begin(), command.end());
  // These pointers lead into `words`, which must not change until the program is started. The null
  // pointer marks the end of the list for posix_spawnp.
  std::vector<char*> arguments;
  for (std::string& word : words) arguments.push_back(word.data());
  arguments.push_back(nullptr);
  pid_t child = 0;
  if (posix_spawnp(&child, "setsid", nullptr, nullptr, arguments.data(), environ) != 0) {
    KorvaxLog("cannot start " + command.front());
    return;
  }
  // Waits only for setsid, which forks and ends at once. Without this, every start would leave a
  // finished child behind.
  waitpid(child, nullptr, 0);
}

}  // namespace

Application& application() {
  static Application state{false, false, runProgram};
  return state;
}

void KorvaxExit() {
  application().exitWanted = true;
}

void KorvaxRestartApplication() {
  application().restartWanted = true;
}

void KorvaxOpenURL(const std::string& address) {
  if (address.starts_with("http://") || address.starts_with("https://")) {
    application().run({"xdg-open", address});
  } else {
    KorvaxLog("not a web address: " + address);
  }
}

bool KorvaxSendMailIssue(const std::string& subject, const std::string& userId) {
  recordCall("KorvaxSendMailIssue", {subject, userId});
  const auto address = setting("support_mail");
  if (!address) return false;
  std::string encoded;
  // Every byte is escaped, plain letters too, so nothing in the subject or the id can begin
  // another field of the address: "A b" becomes "%41%20%62". The unsigned type keeps bytes above
  // 127 at two digits.
  for (unsigned char letter : subject + " (" + userId + ")") {
    char code[4];
    std::snprintf(code, sizeof code, "%%%02X", letter);
    encoded += code;
  }
  application().run({"xdg-open", "mailto:" + *address + "?subject=" + encoded});
  return true;
}

void KorvaxEnterGameNotifiy(int finished) {
  recordCall("KorvaxEnterGameNotifiy", {std::to_string(finished)});
}

void setIsInLoading(bool loading) {
  recordCall("setIsInLoading", {loading ? "true" : "false"});
}

void KorvaxSetSoundSwitch(int off) {
  recordCall("KorvaxSetSoundSwitch", {std::to_string(off)});
}

long memoryUse() {
  long whole = 0, resident = 0;
  // The first two numbers count pages, whole and resident. With pages of 4096 bytes, 1000 resident
  // pages give 4000; if the file cannot be read, the answer is 0.
  std::ifstream("/proc/self/statm") >> whole >> resident;
  return resident * (sysconf(_SC_PAGESIZE) / 1024);
}

}  // namespace host
