/*
 * Disturbs the running game in one way drawn by the dice: time passes, the line or the server
 * fails, somebody signs in elsewhere, or the program is killed and started again. One entry is for
 * any moment, the other for one with an open request. Sleep and absence go through skip, so that
 * they do not count as played. Mischief is left on the server when a step returns and so weighs on
 * later steps.
 */
#include <filesystem>

#include "core/time.h"
#include "engine/director.h"
#include "host/preferences.h"
#include "host/signin.h"
#include "net/request.h"
#include "road/wander/wanderer.h"
#include "view/app.h"

namespace qv {

void Wanderer::meetMishap() {
  // On a bad line half of the 16 kinds, 8 to 15, spoil the line further; on a good one this draw
  // never does.
  const int kind = below(hasBadLine ? 16 : 8);
  if (kind > 7) return spoilLine();
  switch (kind) {
    case 0:
      return leaveForAWhile();
    case 1:
      tell("sleeps");
      return skip(3600 * below(12));
    case 2:
      return skipToMidnight();
    case 3:
      tell("travels to another time zone");
      host::device().zone = 3600 * (below(4) - 1);
      return;
    case 4:
      return signInElsewhere();
    case 5:
      return restartServer();
    case 6:
      return killGame(oneIn(2) ? 0 : below(20000));
    default:
      return reshapeWindow();
  }
}

// Just while an answer is on its way.
void Wanderer::meetMishapWhileAsking() {
  tell("waits for an answer");
  switch (below(6)) {
    case 0:
      return killGame(100 * below(3));
    case 1:
      return restartServer();
    case 2:
      return signInElsewhere();
    case 3:
      return leaveForAWhile();
    case 4:
      return engine::director().backKey();
    default:
      return spoilLine();
  }
}

void Wanderer::spoilLine() {
  tell("the line gets worse");
  // A reference to the server's own settings. Cases 0 to 5 change one field and keep the others,
  // so a delay and an error code can come together; only the default clears everything.
  practice::Mischief& mischief = server->mischief;
  switch (below(7)) {
    case 0:
      mischief.delay = below(20);
      break;
    case 1:
      mischief.lose = 1 + below(2);
      break;
    case 2:
      mischief.drop = 1 + below(2);
      break;
    case 3:
      mischief.cut = 1;
      break;
    case 4:
      mischief.refusal = "operation_not_permit";
      break;
    case 5:
      mischief.errorCode = oneIn(3) ? 255 : 3 + below(7);
      break;
    default:
      mischief = {};
  }
}

void Wanderer::reshapeWindow() {
  const engine::Size shape = anyOf<engine::Size>({{1280, 768},
                                                  {1440, 960},
                                                  {1920, 1080},
                                                  {2520, 1080},
                                                  {640, 480},
                                                  {480, 800},
                                                  {1152, 768},
                                                  {300, 900}});
  tell("gives the window another shape");
  engine::director().setFrameSize(shape);
}

void Wanderer::skip(double seconds) {
  // Both sums rise alike, which leaves played() as it was: with begin 900 and now 1000 it is 100,
  // and after skip(3600) 4600 - 900 - 3600 is 100 again.
  device.now += seconds;
  skipped += seconds;
}

// To just before the day ends, that of the calendar or of the game. It may be the last of a month.
void Wanderer::skipToMidnight() {
  constexpr std::int64_t gameDay = 5 * 3600;
  const std::int64_t turn = oneIn(2) ? gameDay : 0;
  const auto now = std::int64_t(device.now);
  // The next turn after now, even if now is a turn itself. With days of 86400 seconds, now 100000
  // and turn 18000: 82000 / 86400 is 0, so then is 104400.
  std::int64_t then = (now - turn) / oneDay * oneDay + oneDay + turn;
  if (oneIn(3)) {
    while (serverDate(ShiftedTime{then}).day != 1) then += oneDay;
  }
  tell("sleeps until a day ends");
  skip(double(then - now - 1 - below(30)));
}

// Another program is in front.
void Wanderer::leaveForAWhile() {
  tell("looks at something else");
  applicationDidEnterBackground();
  const int seconds = below(oneIn(3) ? 7200 : 200);
  // Long absences go in steps of 20, so 7000 seconds need 350 polls instead of 7000.
  const int step = seconds > 300 ? 20 : 1;
  for (int second = 0; second < seconds; second += step) {
    skip(step);
    server->poll();
    logins->poll();
    applicationInBackground();
  }
  oneIn(8) ? killGame(below(100)) : applicationWillEnterForeground();
}

// On a second device, where he may spend something, too.
void Wanderer::signInElsewhere() {
  if (!account()) return;
  tell("signs in elsewhere");
  server->mischief.refusal = "";
  server->answer(*account(), upmsg("login"));
  if (oneIn(2)) return;
  Message midas = upmsg("midas");
  midas["_times"] = 1;
  server->answer(*account(), midas);
}

void Wanderer::restartServer() {
  tell("the server goes");
  loseServer();
  play(oneIn(2) ? 0.1 : below(40));
  returnServer();
  // Only after returnServer, because the hook sits on the server object.
  listen();
  tell("the server is back");
}

// The program ends between two lines, and he starts it again later.
void Wanderer::killGame(double secondsAway) {
  tell("the game is killed");
  // What it would still write at its end goes into the old file.
  const auto preferences = [this] {
    return device.folder / ("preferences" + std::to_string(kills) + ".json");
  };
  // Taken before kills goes up, as the lambda reads it at each call: with kills 2 this is
  // preferences2.json, and the new run gets preferences3.json.
  const auto before = preferences();
  ++kills;
  if (std::filesystem::exists(before)) std::filesystem::copy_file(before, preferences());
  host::usePreferences(std::make_unique<host::Preferences>(preferences()));
  closeConnect();
  skip(secondsAway);
  const int clockError = anyOf({0, 0, 3600, -3600, 86400, -86400});
  // Follows device.now by reference but keeps its own error until the next kill.
  host::device().clock = [&now = device.now, clockError] { return now + clockError; };
  if (oneIn(3)) {
    const char* language = anyOf({"de-DE", "en-US", "ko-KR", "pt-BR", "ru-RU", "tr-TR"});
    host::preferences().setText("client_language", language);
  }
  host::getPlatform() = {};
  start();
  play(0.5);
  if (find("entergame")) tap("entergame");
}

}  // namespace qv
