/*
 * Keeps the stack of screens in step with the engine's director and drives the game frame by
 * frame. `start` ends whatever ran before, fills the one shared `app` record, makes the modules
 * ready and pushes the first screen; after that the scheduler calls `gameUpdate`. A screen that is
 * popped or replaced goes through `dropTop` into `leaving`, which keeps it alive until its engine
 * scene no longer runs. Wishes to quit or restart are followed at the end of a frame, and a
 * restart leads back into `start`.
 */
#include "view/app.h"

#include <algorithm>
#include <fstream>
#include <iostream>
#include <optional>

#include "battle/engine.h"
#include "core/datatable.h"
#include "core/debug/commands.h"
#include "core/debug/crashmail.h"
#include "core/debug/dump.h"
#include "core/debug/qvebug.h"
#include "core/gametable.h"
#include "core/language.h"
#include "core/localstring.h"
#include "core/memory.h"
#include "core/time.h"
#include "engine/animation.h"
#include "engine/director.h"
#include "engine/tap.h"
#include "engine/window.h"
#include "event/event.h"
#include "event/gameevents.h"
#include "event/hostevents.h"
#include "host/application.h"
#include "host/console.h"
#include "host/device.h"
#include "host/log.h"
#include "host/notifications.h"
#include "host/preferences.h"
#include "host/protect.h"
#include "host/signin.h"
#include "host/updater.h"
#include "net/connection.h"
#include "net/request.h"
#include "player/account.h"
#include "player/localnotify.h"
#include "player/player.h"
#include "view/resources.h"
#include "view/sound.h"

namespace qv {

bool debug_mode = false;

namespace {

// 615 / 480 is 1.28125 pixels of art to one point of a screen 480 high.
constexpr double contentScale = 615.0 / 480;  // art is made for a height of 615
constexpr double collectInterval = 10;
constexpr double frameLifetime = 60;
constexpr double textureLifetime = 60;
constexpr double animationLifetime = 120;

// Shared between the list and the copy that a running pass holds, so emptying `call` reaches both.
struct UpdateHandler {
  std::string key;
  std::function<void(double)> call;  // empty once it was removed
};

// Everything that the shell keeps, from one start of the game to the next.
struct App {
  FirstScenes firstScenes;
  std::vector<SceneObjectPtr> scene_stack;
  std::vector<SceneObjectPtr> leaving;  // off the stack, but perhaps still on the screen
  // Set after the screen's update, so a frame that fails earlier leaves it as it was.
  double lastUpdate = 0;
  std::optional<double> resumeTime;  // since when the player plays
  std::vector<std::shared_ptr<UpdateHandler>> updateHandlers;
  double gatheredTime = 0;  // since the caches were last collected
};
App app;

bool topIsHub() {
  return !app.scene_stack.empty() && app.scene_stack.back()->place == StackPlace::hub;
}

// True on the hub and on the screens that the game begins with.
bool topStays() {
  return !app.scene_stack.empty() && app.scene_stack.back()->place != StackPlace::usual;
}

// Changes only this side's stack; the caller must pop or replace the engine's scene as well. The
// screen is off the stack before `OnPopScene` runs, so that call already sees the one below as
// current.
void dropTop() {
  if (app.scene_stack.empty()) return;
  SceneObjectPtr top = std::move(app.scene_stack.back());
  app.scene_stack.pop_back();
  app.leaving.push_back(top);
  top->OnPopScene();
}

// A window without a screen helps nobody, so the last one stays.
void popTop() {
  if (app.scene_stack.size() == 1) return;
  dropTop();
  engine::director().pop();
}

// The frame step.

void runScriptString() {
  auto line = host::KorvaxGetScriptString();
  if (!line) return;
  // Has its own guard, so a failing command does not cost the rest of the frame.
  host::protect([&] { host::KorvaxLog(runCommand(*line)); });
}

void memeryGC(double dt) {
  app.gatheredTime += dt;
  // The time gathered is handed to the caches as a whole, then counted from 0 again. It adds up
  // bounded frame times, so a long pause counts as one tick at most.
  if (app.gatheredTime <= collectInterval) return;
  engine::spriteFrameCache().collect(app.gatheredTime);
  engine::textureCache().collect(app.gatheredTime);
  engine::KorvaxAnimation::gc(app.gatheredTime);
  app.gatheredTime = 0;
}

void runUpdateHandlers(double dt) {
  // By a copy: handlers add and remove handlers.
  auto handlers = app.updateHandlers;
  for (const auto& handler : handlers) {
    // A handler that an earlier one removed in this pass is still in the copy, but empty. One
    // added in this pass first runs in the next.
    if (!handler->call) continue;
    // The function is copied because a handler may remove itself, which empties the original while
    // it runs.
    auto call = handler->call;
    call(dt);
  }
}

// Ends the program or begins anew when the game asked for it.
void followApplication() {
  host::Application& application = host::application();
  // Each flag is cleared as it is read, so one wish is followed once.
  if (std::exchange(application.exitWanted, false)) engine::closeWindow();
  if (!std::exchange(application.restartWanted, false)) return;
  // Must be set before `start`, since `showFirstScene` reads it to choose the logo.
  host::device().restarted = true;
  start(app.firstScenes);
}

// Starting.

// Developers find the log in a file, too.
void openClientLog() {
  if (!host::device().QVFLAGWIN32) return;
  auto file = std::make_shared<std::ofstream>("log_client.log");
  host::setLogSink([file](std::string_view text) {
    std::cout << text << std::endl;
    *file << text << std::endl;
  });
}

void initFont() {
  font = currentLanguage() == "zh-CN" ? "Arial" : "arial_unicode_ms.ttf";
  selfFont = "arial_unicode_ms.ttf";
}

void initGcTime() {
  engine::spriteFrameCache().setLifetime(frameLifetime);
  engine::textureCache().setLifetime(textureLifetime);
  engine::KorvaxAnimation::setgcTime(animationLifetime);
}

void initSounds() {
  engine::setAnimationSounds(playAnimationSound);
  engine::setTapRunner(soundTap);
}

void initAnimations() {
  engine::setAnimationDurations([](std::string_view resource, std::string_view action) {
    return lookupDataTable("AnimDuration", "Duration", std::string(resource), std::string(action)).number();
  });
}

Value screenState() {
  Value identities = Value::list();
  for (const SceneObjectPtr& scene : app.scene_stack) identities.append(scene->identity);
  return identities;
}

void showFirstScene() {
  engine::director().setContentScale(contentScale);
  host::KorvaxLog("[hello|main] Current Version: " + host::SeverConsts::getBaseVersion());
  registerFonts();
  bool logo = host::device().restarted && host::device().KorvaxPlatformFLAG == PlatformCode::PLATFORM_ANDROID;
  host::KorvaxLog(logo ? "[hello|main] platformlogo" : "[hello|main] serverlogin");
  // The first screen is on the stack before the frame step is scheduled.
  pushScene(logo ? app.firstScenes.platformlogo() : app.firstScenes.serverlogin());
  engine::director().scheduler().schedule([](double) { gameUpdate(); });
}

}  // namespace

// The stack.

void pushScene(SceneObjectPtr scene) {
  // The engine scene is asked for first, because the next line moves the pointer away.
  engine::director().push(scene->ccScene());
  app.scene_stack.push_back(std::move(scene));
}

void popScene() {
  host::KorvaxLog("popScene ");
  if (!topIsHub()) popTop();
}

void popScene2() {
  host::KorvaxLog("popScene2 ");
  if (!topStays()) popTop();
}

void leaveScene(const SceneObject& scene) {
  // Compares by address, so another screen with the same identity does not count.
  if (getCurrentScene().get() == &scene) popScene();
}

bool returnToScene(const SceneObject& scene) {
  const auto isThat = [&scene](const SceneObjectPtr& open) { return open.get() == &scene; };
  // Without this check the loop would never end for a screen that is not on the stack, since the
  // last screen cannot be popped. With A, B and C from the bottom, returning to A pops C, then B.
  if (std::none_of(app.scene_stack.begin(), app.scene_stack.end(), isThat)) return false;
  while (!isThat(getCurrentScene())) popScene();
  return true;
}

SceneObjectPtr findScene(std::string_view identity) {
  const auto found =
      std::find_if(app.scene_stack.rbegin(), app.scene_stack.rend(),
                   [identity](const SceneObjectPtr& open) { return open->identity == identity; });
  return found == app.scene_stack.rend() ? nullptr : *found;
}

// With the hub below A, replacing A by B leaves hub and B; with the hub on top, B simply comes
// above it.
void replaceScene(SceneObjectPtr scene) {
  if (topIsHub()) {
    pushScene(std::move(scene));
    return;
  }
  dropTop();
  engine::director().replace(scene->ccScene());
  app.scene_stack.push_back(std::move(scene));
}

void replaceAllScenes(SceneObjectPtr scene) {
  // Goes through `dropTop` and not `popScene`, which would stop at the hub. The last screen is
  // replaced instead of popped, so the director is not left without a scene.
  while (app.scene_stack.size() > 1) {
    dropTop();
    engine::director().pop();
  }
  dropTop();
  engine::director().replace(scene->ccScene());
  app.scene_stack.push_back(std::move(scene));
}

int getSceneCount() {
  return topStays() ? 0 : static_cast<int>(app.scene_stack.size());
}

bool hubBelow() {
  return std::any_of(app.scene_stack.begin(), app.scene_stack.end(),
                     [](const SceneObjectPtr& scene) { return scene->place == StackPlace::hub; });
}

SceneObjectPtr getCurrentScene() {
  return app.scene_stack.empty() ? nullptr : app.scene_stack.back();
}

std::vector<std::string> sceneIdentities() {
  std::vector<std::string> identities;
  for (const SceneObjectPtr& scene : app.scene_stack) identities.push_back(scene->identity);
  return identities;
}

// Frames.

void registerGameUpdateHandler(const std::string& key, std::function<void(double dt)> handler) {
  // The new handler goes to the end of the order, even when the key was there before.
  removeGameUpdateHandler(key);
  app.updateHandlers.push_back(std::make_shared<UpdateHandler>(UpdateHandler{key, std::move(handler)}));
}

void removeGameUpdateHandler(const std::string& key) {
  std::erase_if(app.updateHandlers, [&](const auto& handler) {
    if (handler->key != key) return false;
    // Erasing alone would not reach the copy that `runUpdateHandlers` may be going through.
    handler->call = nullptr;
    return true;
  });
}

// Screens that have left are let go first, then the steps run in a fixed order: host events,
// network, current screen, scripts, game events, preferences, caches, handlers.
void gameUpdate() {
  std::erase_if(app.leaving, [](const SceneObjectPtr& scene) { return !scene->ccScene()->isRunning(); });
  // A failing step ends the frame; the next one runs them all again.
  host::protect([] {
    double now = getMillionTime();
    if (!app.resumeTime) app.resumeTime = now;
    // The bound keeps a long gap from reaching the game as one big step: with a tick of 0.1, a gap
    // of 5 still gives 0.1.
    double dt = std::min(now - app.lastUpdate, battle::tick_interval);
    deliverHostEvents();
    // For the same reason as touches, answers wait until a screen that leaves has gone.
    if (!engine::director().changesScene()) proc_net(dt);
    // The local pointer holds the screen while its update runs, even if that takes it off the
    // stack.
    if (SceneObjectPtr scene = getCurrentScene()) scene->update(dt);
    app.lastUpdate = now;
    runScriptString();
    UpdateEventSystem(dt);
    host::preferences().update(now);
    memeryGC(dt);
    runUpdateHandlers(dt);
  });
  // Stands outside the guarded steps, so a quit or restart is followed even after a failing frame.
  // It comes last because a restart replaces everything that the steps work on.
  followApplication();
}

void applicationDidEnterBackground() {
  host::KorvaxLog("applicationDidEnterBackground");
  host::preferences().flush();
  // What they tell of has changed since the sign-in.
  if (player.initialized) localnotify::refresh(player);
  pauseConnect();
  // Without a server address nothing is reported, and the playing time goes on counting from the
  // same start.
  if (!app.resumeTime || gameServer().ip.empty()) return;
  auto report = upmsg("suspend_report");
  // Playing since 100 and leaving at 160 reports 60. The start is cleared afterwards, so the same
  // stretch is not reported twice.
  report["_gametime"] = getMillionTime() - *app.resumeTime;
  app.resumeTime.reset();
  send(std::move(report), "suspend_report");
}

void applicationWillEnterForeground() {
  host::KorvaxLog("applicationWillEnterForeground 31");
  resumeConnect();
  app.resumeTime = getMillionTime();
  checkSoundSwitch();
}

void applicationInBackground() {
  sendInBackground();
  host::showDueReminders(getServerTime());
}

// Starting and ending.

std::vector<LoadFunction>& needLoadFiles() {
  static std::vector<LoadFunction> functions;
  return functions;
}

void loadAllFiles() {
  for (LoadFunction load : needLoadFiles()) load();
}

void endGame() {
  engine::director().reset();
  engine::director().setContentScale(1);
  resetEventSystem();
  // Screens, update handlers and the first scenes' makers go at once. Whoever needs the makers
  // afterwards must hold a copy.
  app = {};
  endSession();
  serverClock() = {};
  // What ends may ask for other things once more, and finds them new.
  const Memory ended = std::exchange(gameMemory(), {});
}

// Takes the scenes by value: a restart passes `app.firstScenes`, which `endGame` clears before it
// is stored again.
void start(FirstScenes scenes) {
  endGame();
  app.firstScenes = std::move(scenes);
  // Without this the first frame would measure its time from 0.
  app.lastUpdate = getMillionTime();
  qvebug::load();
  // Read when the function is called, so it names the player of that moment and not of the start.
  crashmail::load([] { return getDeviceId() + " " + std::to_string(getUserid()) + " " + getName(player); });
  provideState("screens", screenState);
  // Guarded apart from the block below, so trouble with the log or the language does not keep the
  // first screen from opening.
  host::protect([] {
    openClientLog();
    checkCurrentLanguage();
  });
  debug_mode = host::device().KorvaxPlatformFLAG == PlatformCode::PLATFORM_WIN32;
  errorHandling().debug_mode = debug_mode;
  // The order matters: rooms, fonts and caches are made ready before the first screen is built. A
  // step that fails skips those after it.
  host::protect([] {
    gameevents::load();
    loadAllFiles();
    initFont();
    initGcTime();
    initAnimations();
    initSounds();
    showFirstScene();
  });
}

// Changes the screens only; unlike `start`, it leaves the session and the update handlers alone.
void openFirstScene() {
  replaceAllScenes(app.firstScenes.serverlogin());
}

std::function<void()> OnRestartGame() {
  // The maker is looked up when the event comes, not when this handler is made.
  return [] { replaceAllScenes(app.firstScenes.platformlogo()); };
}

namespace exitgame {

void load() {
  ListenEvent("ExitGame", [] {
    engine::KorvaxAnimation::releaseAnimationFileInfo();
    host::releaseMemory();
  });
}

}  // namespace exitgame

}  // namespace qv
