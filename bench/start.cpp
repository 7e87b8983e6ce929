#include <unistd.h>

#include <algorithm>
#include <filesystem>

#include "bench.h"
#include "engine/director.h"
#include "engine/pixelrenderer.h"
#include "game/game.h"
#include "host/files.h"
#include "host/log.h"
#include "host/preferences.h"
#include "host/settings.h"
#include "practice/accountserver.h"
#include "practice/gameserver.h"
#include "ui/guide.h"
#include "view/app.h"

namespace bench {

namespace {

constexpr int width = 1280;
constexpr int height = 768;

// A window without a screen: every frame is drawn, and time is real.
class Window {
 public:
  Window() : renderer(width, height) {}

  // One frame, and how long it took.
  double frame() {
    const double seconds = secondsOf([&] {
      ::engine::director().step(std::max(last, 1.0 / 60));
      ::engine::director().draw(renderer);
    });
    last = seconds;
    return seconds;
  }

 private:
  ::engine::PixelRenderer renderer;
  double last = 0;
};

}  // namespace

// How long a player waits: until the first screen, and from its button to the hub.
void start() {
  const auto folder = std::filesystem::temp_directory_path() / ("qv-bench-" + std::to_string(getpid()));
  host::setWritableFolder(folder);
  host::setLogSink([](std::string_view) {});
  practice::GameServer server({folder / "players", 0, "0", {}, 7});
  server.start();
  practice::AccountServer logins({folder / "players"});
  logins.start(0);
  server.isProven = [&](const std::string& name, const std::string& token) {
    return logins.book.isProven(name, token);
  };
  host::provideSetting("account_server_port", std::to_string(logins.port()));
  host::provideSetting("servers", "1_Home_127.0.0.1_" + std::to_string(server.port()) + "_1_1");

  // Newcomers come to a battle first. This player has heard the first story and has had the lessons.
  host::preferences().setFlag("OpeningMain", true);
  const qv::GuideHooks noLessons = qv::guideHooks();

  ::engine::director().setFrameSize({width, height});
  Window window;
  const double first = secondsOf([&] {
    qv::startGame();
    window.frame();
  });
  qv::guideHooks() = noLessons;
  expectReached(qv::getCurrentScene()->identity == "serverlogin", "the first screen");
  report("start.first_screen", first * 1000, "ms");
  for (int i = 0; i < 10; ++i) {
    logins.poll();
    window.frame();
  }

  ::engine::director().touch({::engine::TouchPhase::Began, {400, 100}});
  ::engine::director().touch({::engine::TouchPhase::Ended, {400, 100}});
  double whole = 0, slowest = 0;
  bool there = false;
  for (int frames = 0; frames < 1000 && !there; ++frames) {
    there = qv::getCurrentScene()->identity == "main";
    logins.poll();
    server.poll();
    const double seconds = window.frame();
    // A fast machine would still show no more than 60 frames a second.
    whole += std::max(seconds, 1.0 / 60);
    slowest = std::max(slowest, seconds);
  }
  expectReached(there, "the hub");
  report("start.into_hub", whole * 1000, "ms");
  report("start.slowest_frame", slowest * 1000, "ms");

  ::engine::director().reset();
  host::provideSetting("servers", {});
  host::provideSetting("account_server_port", {});
  std::filesystem::remove_all(folder);
}

}  // namespace bench
