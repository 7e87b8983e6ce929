/*
 * Tells the steps and finds what may not happen. watch runs after each step and turns collected
 * failures, odd stacks of screens and endless waits into faults, while longer checks play a battle
 * to its end, go home to the hub and count its nodes, and compare the client's player with the
 * server's. These longer checks clear the server's mischief first, so that a bad line is not taken
 * for a fault of the game. Faults are counted by their text, and the test reads them at its end.
 */
#include <algorithm>
#include <iostream>

#include "core/text.h"
#include "engine/director.h"
#include "net/request.h"
#include "road/wander/wanderer.h"
#include "ui/popwindow.h"
#include "view/app.h"

namespace qv {

namespace {

void addWindows(const engine::Node& node, std::vector<std::string>& found) {
  if (!node.visible()) return;
  if (const auto* window = dynamic_cast<const ui::PopWindow*>(&node)) found.push_back(window->identity);
  for (const auto& child : node.children()) addWindows(*child, found);
}

// Hidden nodes count as well, so that forgotten ones show up in visitHub.
size_t countNodes(const engine::Node& node) {
  size_t all = 1;
  for (const auto& child : node.children()) all += countNodes(*child);
  return all;
}

std::string join(const std::vector<std::string>& names) {
  std::string all;
  for (const std::string& name : names) all += (all.empty() ? "" : "+") + name;
  return all;
}

}  // namespace

void Wanderer::tell(const std::string& what) {
  // endl flushes, so the steps told so far remain if the program crashes.
  std::cout << int(played()) << " " << what << std::endl;
}

void Wanderer::fault(const std::string& what) {
  if (++faults[what] > 1) return;
  constexpr size_t enough = 25;
  // min keeps the subtraction from going below zero: 100 lines start at 75, 10 lines at 0.
  for (size_t line = device.log.size() - std::min(enough, device.log.size()); line < device.log.size();
       ++line)
    std::cout << "  log: " << device.log[line].substr(0, 200) << "\n";
  tell("FOUND " + what + ", with the screens " + join(sceneIdentities()));
  look("fault");
}

std::vector<std::string> Wanderer::windows() {
  std::vector<std::string> found;
  if (const auto scene = engine::director().runningScene()) addWindows(*scene, found);
  return found;
}

std::string Wanderer::place() {
  std::vector<std::string> names = windows();
  names.insert(names.begin(), currentScreen());
  return join(names);
}

practice::Account* Wanderer::account() {
  return server->accounts.find(getPuid());
}

// What he asks of the server belongs to his steps.
void Wanderer::listen() {
  server->overheard = [this, learn = server->overheard](practice::Account& who, const Message& request) {
    // The handler that was there before still runs, and runs first; the new one only wraps it.
    if (learn) learn(who, request);
    const std::vector<std::string> parts = request.fieldNames();
    tell("  asks for " + request.type() + (parts.size() == 1 ? "." + parts.front() : ""));
  };
}

void Wanderer::watch() {
  for (const std::string& failure : failures) fault("failure on " + place() + ": " + failure.substr(0, 200));
  failures.clear();

  const std::vector<std::string> screens = sceneIdentities();
  const bool isBeginning = screens.size() < 2 && currentScreen() != "battle";
  const bool isOpeningBattle = join(screens) == "logo+battle";
  if (!hubBelow() && !isBeginning && !isOpeningBattle) fault("no hub below " + join(screens));
  if (screens.size() > 9) fault("many screens on " + currentScreen());

  constexpr int patience = 150;  // steps
  stepsWaiting = waiting().running ? stepsWaiting + 1 : 0;
  // The count reports a long wait once, when it reaches 150, whereas more than 60 elapsed reports
  // at every step.
  if (waiting().elapsed > 60 || stepsWaiting == patience) fault("an endless wait on " + place());
}

// A battle that nobody disturbs ends.
void Wanderer::watchBattle() {
  tell("watches the battle");
  server->mischief = {};
  int frames = 0;
  const auto isOver = [&] {
    ++frames;
    if (frames % 30 == 0) tap(engine::Point{180.0 + 100 * below(5), 86});
    if (frames % 30 == 15) tap(engine::Point{700, 256});
    if (frames % 600 == 0) pressOpen({"ok_button", "tryAgain", "dialog_ok", "pointer"});
    // 899, 1799 and so on leave 29 when divided by 30, so this never falls on a frame with one of
    // the other taps.
    if (frames % 900 == 899) {  // the pause menu stands in the way
      engine::director().backKey();
      play(1);
      tap(engine::Point{545, 265});
    }
    return currentScreen() != "battle";
  };
  if (!until(isOver, 1500)) fault("a battle does not move on");
}

bool Wanderer::goHome() {
  tell("goes home");
  server->mischief = {};
  constexpr int enough = 90;
  for (int step = 0; step < enough; ++step) {
    const std::string screen = currentScreen();
    // windows() lists only PopWindows, so other dialogs are sought by their buttons.
    if (screen == "main" && windows().empty() && !find("dialog_left") && !find("ok_button") &&
        !find("dialog_ok"))
      return true;
    // Some lessons have to be followed to their end. Now and then is enough: what a finger shows may lie
    // beneath a window that has yet to be closed.
    const bool hasPressed = pressOpen({"tryAgain", "ok_button", "dialog_ok", "dialog_left"}) ||
                            (screen == "serverlogin" && pressOpen({"entergame"})) ||
                            (step % 3 == 0 && pressOpen({"pointer"}));
    play(screen == "serverlogin" ? 4 : 1);
    // Looks again before it presses back, which might close what the press has opened.
    if (hasPressed) continue;
    engine::director().backKey();
    play(1.5);
    if (screen == "battle" && currentScreen() == "battle") tap(engine::Point{255, 265});  // gives up
    if (step % 10 == 9) tap(somewhere());
    play(0.5);
  }
  fault("no way home from " + place());
  return false;
}

void Wanderer::visitHub() {
  if (!goHome()) return killGame(0);
  play(3);
  const size_t nodes = countNodes(*engine::director().runningScene());
  // The first visit sets the measure: with 1500 nodes then, a fault needs more than 5000.
  if (nodesOfHub == 0) nodesOfHub = nodes;
  constexpr size_t fullChat = 2000;  // whoever has opened it keeps its lines
  if (nodes > 2 * nodesOfHub + fullChat) fault("nodes pile up on the hub");
}

// Once every answer is there, and the client has heard of what the server did by itself.
void Wanderer::comparePlayers() {
  server->mischief = {};
  std::string found;
  for (int tries = 0; tries < 4; ++tries) {
    // Up to 4 + 3 * 12 = 40 seconds for late answers; one match is enough.
    play(tries == 0 ? 4 : 12);
    found = differencesFromServer();
    if (found.empty()) return;
  }
  std::cout << found;
  // Drops the first character and everything from the first colon on, so that changing values do
  // not make each case a new fault: " level: 3" becomes "level".
  fault("another player than the server's on " + place() + ":" + found.substr(1, found.find(':') - 1));
}

}  // namespace qv
