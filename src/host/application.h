#pragma once

#include <functional>
#include <string>
#include <vector>

// The program that the client runs in, and the other programs of the desktop.
namespace host {

// What the desktop calls the game.
inline constexpr const char* gameName = "Heroes";

struct Application {
  // The main loop looks at these after each frame. Code after KorvaxExit and KorvaxRestartApplication still
  // runs.
  bool exitWanted = false;
  bool restartWanted = false;

  // Starts another program without waiting for it; the first word is its name. Tests hand in their own.
  std::function<void(const std::vector<std::string>& command)> run;
};
Application& application();

void KorvaxExit();
// The client starts again from the beginning within the same program.
void KorvaxRestartApplication();

// Shows a web page in the player's browser. Only http and https addresses are opened: they may come from a
// server, and on a desktop the others reach local files and programs.
void KorvaxOpenURL(const std::string& address);

// Begins a letter to the setting "support_mail" in the player's mail program; false when it is unset.
bool KorvaxSendMailIssue(const std::string& subject, const std::string& userId);

// The opening battle is finished (1) or not (0), and the hub is reached.
void KorvaxEnterGameNotifiy(int finished);
void setIsInLoading(bool loading);

// The player's sound is on (0) or off (1).
void KorvaxSetSoundSwitch(int off);

// The memory that the program holds, in kilobytes.
long memoryUse();

}  // namespace host
