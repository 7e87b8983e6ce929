/*
 * Turns the command line into one of three runs: write a sound to a file, play without a display
 * and keep the last picture, or play in a window. Both ways of playing go through start, which
 * sets the frame size and then opens either the game itself or a developer's view such as the
 * gallery or a practice battle. What goes wrong on the way is thrown and ends in main, which
 * prints it and returns a failing status.
 */
#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

#include "engine/director.h"
#include "engine/offscreen.h"
#include "engine/sound/soundbook.h"
#include "engine/sound/wavefile.h"
#include "engine/window.h"
#include "event/event.h"
#include "game/developers.h"
#include "game/game.h"
#include "host/application.h"
#include "host/development.h"
#include "host/device.h"
#include "host/files.h"
#include "host/log.h"
#include "host/signin.h"
#include "host/typed.h"
#include "net/request.h"
#include "screens/login/newbie.h"
#include "screens/login/servers.h"
#include "view/app.h"
#include "view/sound.h"

// The game: in a window, or without a display for a given time (`--offscreen`).
namespace {

constexpr const char* usage =
    "usage: ./play [--gallery [PAGE] | --battle STAGE[/WAVE] | --battle custom | --check RECORD | --screen "
    "NAME]\n"
    "              [--size WIDTHxHEIGHT]\n"
    "              [--offscreen SECONDS --picture FILE.png [--taps FILE]]\n"
    "       ./play --listen SOUND FILE.wav\n"
    "       ./play --debugger [OPTION...]\n";

struct Options {
  std::optional<double> offscreen;
  std::string picture;
  std::string taps;
  // Counted from 0, while the command line counts from 1: `--gallery 3` is kept as 2, and
  // `--gallery` alone as 0.
  std::optional<int> galleryPage;
  std::vector<std::string> screens;  // for developers: opened as soon as the player has signed in
  std::optional<int> battleStage;
  int battleWave = 1;
  bool customBattle = false;
  std::string check;  // a record that the verification worker kept
  std::string sound;
  std::string soundFile;
  int width = 1280;
  int height = 768;
};

Options readOptions(int count, char** words) {
  Options options;
  for (int index = 1; index < count; ++index) {
    const std::string word = words[index];
    // Moves index on to the word that it returns, so the loop goes on behind it. Each call takes
    // one word, which is how `--listen` gets its two in order.
    const auto value = [&]() -> std::string {
      if (index + 1 >= count) throw std::invalid_argument(word + " needs a value");
      return words[++index];
    };
    if (word == "--offscreen") {
      options.offscreen = host::typedNumber<double>(word, value(), 0, 1000000);
    } else if (word == "--picture") {
      options.picture = value();
    } else if (word == "--taps") {
      options.taps = value();
    } else if (word == "--battle") {
      const std::string battle = value();
      if (battle == "custom") {
        options.customBattle = true;
        continue;
      }
      // "12/3" gives stage 12 and wave 3. Without a slash, find returns npos, substr takes the
      // whole word as the stage, and the wave stays 1.
      const size_t wave = battle.find('/');
      options.battleStage = host::typedNumber<int>(word, battle.substr(0, wave));
      if (wave != std::string::npos)
        options.battleWave = host::typedNumber<int>(word, battle.substr(wave + 1));
    } else if (word == "--check") {
      options.check = value();
    } else if (word == "--gallery") {
      // The page may be left out, so the next word is looked at before it is taken: in `--gallery
      // --size 800x600` it must remain for the next round. The cast is needed because isdigit is
      // undefined for negative characters.
      const bool numbered = index + 1 < count && std::isdigit(static_cast<unsigned char>(*words[index + 1]));
      options.galleryPage = numbered ? host::typedNumber<int>(word, value()) - 1 : 0;
    } else if (word == "--listen") {
      options.sound = value();
      options.soundFile = value();
    } else if (word == "--screen") {
      options.screens.push_back(value());
    } else if (word == "--size") {
      // The numbers go straight into the options, and their range is tested only after both were
      // read.
      if (std::sscanf(value().c_str(), "%dx%d", &options.width, &options.height) != 2 || options.width < 64 ||
          options.height < 64 || options.width > 8192 || options.height > 8192) {
        throw std::invalid_argument("--size needs WIDTHxHEIGHT, each from 64 to 8192");
      }
    } else {
      throw std::invalid_argument("unknown option " + word);
    }
  }
  // The two sides are equal just when one of the pair is given without the other. With both it
  // compares true to false, with neither false to true, and both cases pass.
  if (options.offscreen.has_value() == options.picture.empty()) {
    throw std::invalid_argument("--offscreen and --picture belong together");
  }
  return options;
}

std::filesystem::path logFile() {
  return host::writableFolder() / "client.log";
}

// The terminal is for whoever plays. Developers have the log there, too.
void openLog() {
  if (host::isDevelopment()) return;
  const auto file = std::make_shared<std::ofstream>(logFile());
  // The sink shares ownership of the stream, so the file stays open as long as the sink is kept,
  // after this function has returned. std::endl flushes each text, so the log is on the disk even
  // if the game ends abruptly.
  host::setLogSink([file](std::string_view text) { *file << text << std::endl; });
}

// On the screen, a setting that cannot be read looks like a broken line.
void checkSettings() {
  host::accountServerPort();
  const qv::ParsedServers servers = qv::parseServerString(host::SeverConsts::getServerString());
  // An entry without a port is reported like a text that could not be read as a whole. Either way
  // this only warns, and start goes on.
  if (servers.whole && std::all_of(servers.list.begin(), servers.list.end(),
                                   [](const qv::ServerRecord& server) { return server.port.has_value(); }))
    return;
  std::cerr << "The setting servers needs id_name_address_port_state_order for each server, and : between "
               "them.\n";
}

void start(const Options& options) {
  // The first screens are built for the size that they will have.
  engine::director().setFrameSize({double(options.width), double(options.height)});
  // `--screen` does not count here: those screens open within the normal game, after the sign-in,
  // but they need the developers' tools all the same.
  const bool plays =
      !options.galleryPage && !options.battleStage && !options.customBattle && options.check.empty();
  if (!plays || !options.screens.empty()) qv::developers::needTools();
  if (plays) {
    checkSettings();
    qv::startGame();
    // The log has told what is wrong, such as a file that is missing.
    if (!qv::getCurrentScene()) {
      throw std::runtime_error("The game cannot start. Why, is told in " + logFile().string());
    }
    if (!options.screens.empty()) qv::developers::openAfterSignIn(options.screens);
    return;
  }
  qv::chooseLoadFiles();
  // A battle or a kept check also starts from the gallery, at page 0. The page is captured by
  // value, so the call does not depend on the options.
  const auto first = [page = options.galleryPage.value_or(0)] { return qv::developers::openGallery(page); };
  qv::start({first, first});
  if (options.battleStage) qv::developers::startPracticeBattle(*options.battleStage, options.battleWave);
  if (options.customBattle) qv::developers::startCustomBattle();
  if (!options.check.empty()) qv::developers::watchKeptCheck(options.check);
}

// Writes a sound to a file: by its place in the table of sounds, as in "common.back", or by its own name.
int writeSound(const std::string& name, const std::string& file) {
  // "common.back" is split at 6 into "common" and "back". Without a dot the last character stands
  // in for it, which keeps dot + 1 within the name: "click" is looked up as "clic" with an empty
  // second part. When nothing is listed, the name itself is used.
  const size_t dot = std::min(name.find('.'), name.size() - 1);
  const std::string listed = qv::sound(name.substr(0, dot), name.substr(dot + 1));
  const std::string path = qv::getSoundPath(listed.empty() ? name : listed);
  // A sound that exists as a file is not copied; only its place is told, and nothing is written to
  // the file that was asked for.
  if (const auto own = host::KorvaxGetResourcePath(path)) {
    std::cout << name << " has a file of its own: " << own->string() << "\n";
    return EXIT_SUCCESS;
  }
  const engine::sound::Maker maker = engine::sound::makerOf(path);
  if (!maker) throw std::invalid_argument("there is no sound " + name);
  return engine::sound::writeWave(maker(), file) ? EXIT_SUCCESS : EXIT_FAILURE;
}

// Needs options.offscreen to be set, which main tests; readOptions has then made sure of a
// picture, too.
int playOffscreen(const Options& options) {
  engine::OffscreenRun run;
  run.seconds = *options.offscreen;
  run.width = options.width;
  run.height = options.height;
  if (!options.taps.empty()) {
    const auto lines = host::readFile(options.taps);
    if (!lines) throw std::runtime_error("cannot read " + options.taps);
    run.gestures = engine::readGestures(*lines);
  }
  // The game's clock goes with the frames, from the moment of the start.
  const double begin = host::KorvaxTime().million;
  // Each frame gets a clock that stands still at begin plus the seconds played, so 0.5 s into the
  // run every reading is begin + 0.5, however long the frame takes to compute. The pause for a
  // server passes in real time only.
  run.beforeFrame = [begin](double seconds) {
    host::device().clock = [now = begin + seconds] { return now; };
    // Frames pass faster than a server can answer.
    if (qv::openRequests() > 0 || qv::ui::newbie::isWaiting())
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
  };
  // Called once by hand, so that the first screens, which start builds before any frame runs,
  // already see this clock.
  run.beforeFrame(0);
  start(options);
  const engine::Image frame = engine::runOffscreen(run);
  host::setLogSink({});  // whoever asked for the picture hears why he gets none
  return engine::writeImage(frame, options.picture) ? EXIT_SUCCESS : EXIT_FAILURE;
}

}  // namespace

int main(int count, char** words) {
  try {
    if (count == 2 && words[1] == std::string("--help")) {
      std::cout << usage;
      return EXIT_SUCCESS;
    }
    const Options options = readOptions(count, words);
    // Comes before openLog and start, since a sound needs neither the log file nor a running game.
    if (!options.sound.empty()) return writeSound(options.sound, options.soundFile);
    openLog();
    if (options.offscreen) return playOffscreen(options);
    start(options);
    const bool shown = engine::runWindow(
        host::gameName, options.width, options.height,
        {qv::applicationDidEnterBackground, qv::applicationWillEnterForeground, qv::applicationInBackground});
    // Fired once the window is done, and also when there was none, before that is reported as an
    // error.
    qv::FireEvent("ExitGame");
    if (!shown) {
      throw std::runtime_error(
          "There is no display for the game's window. Without one, it can play for some seconds and keep "
          "the\n"
          "last picture: ./play --offscreen SECONDS --picture FILE.png");
    }
    return EXIT_SUCCESS;
  } catch (const std::invalid_argument& mistake) {
    // This handler has to stand before the general one: an invalid_argument is a std::exception
    // too, and would be caught there without the usage text.
    std::cerr << mistake.what() << "\n" << usage;
  } catch (const std::exception& failure) {
    std::cerr << failure.what() << "\n";
  }
  return EXIT_FAILURE;
}
