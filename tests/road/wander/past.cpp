/*
 * Prepares the state in which a way begins. The preferences, the clock and the server are set up
 * first, then one in eight starts as a new player and the others get a rich account with random
 * heroes, items, guild and lessons. That account is changed on the server's side, past the client,
 * which is why the hub is entered once so that there is an account and once more so that the
 * client learns of the changes. The start of played time is taken last, so that none of this
 * counts.
 */
#include <algorithm>

#include "core/datatable.h"
#include "host/application.h"
#include "host/preferences.h"
#include "host/settings.h"
#include "net/request.h"
#include "player/account.h"
#include "player/stages.h"
#include "road/wander/wanderer.h"
#include "tables/units.h"

namespace qv {

// Even seeds have the bad line, odd ones a good one.
Wanderer::Wanderer(int seed) : hasBadLine(seed % 2 == 0), dice(static_cast<unsigned>(seed)) {}

void Wanderer::setOut() {
  host::usePreferences(std::make_unique<host::Preferences>(device.folder / "preferences0.json"));
  host::application().run = [](const std::vector<std::string>&) {};
  device.now += below(365) * 86400.0 + below(86400);
  // A guest may become a member or somebody else.
  if (oneIn(3)) host::provideSetting("user", {});
  // The server's chance hangs on the same seed, too.
  serverDice = dice();
  loseServer();
  returnServer();
  oneIn(8) ? beginAnew() : beginFarOn();
  listen();
  begin = device.now;
}

void Wanderer::beginAnew() {
  guided = true;
  start();
  play(1);
  tap("entergame");
  play(3);
}

// Most of the game is open to him.
void Wanderer::beginFarOn() {
  enterHub();
  raise(account()->player);
  joinOthers();
  learn();
  enterHub();
}

void Wanderer::raise(Player& who) {
  Message record = who.record();
  record["_level"] = 50 + below(31);
  record["_money"] = 3000000 + below(5000000);
  record["_rmb"] = 2000 + below(30000);
  record["_vitality"]["_current"] = 400;
  who.setRechargeSum(anyOf({0, 300, 3000, 27000, 200000}));
  if (below(3)) setName(who, "Ludmilla");
  for (int stage = 40 + below(110); stage > 0; --stage) setStageStars(who, stage, 3);

  for (int hero : heroIds()) {
    if (below(3) && !who.getHero(hero)) who.addHero(hero);
  }
  for (Message hero : record["_heroes"].records()) {
    // From 30 up to the player's level: at level 50 this is 30 + below(21), at most 50. A player
    // under level 30 would hand below() a limit under 1.
    hero["_level"] = 30 + below(record["_level"].int32() - 29);
    hero["_stars"] = 1 + below(5);
    hero["_rank"] = 1 + below(10);
  }
  const auto items = getDataTable("equip");
  for (int item = 101; item < 1000; ++item) {
    if (items->row(item) && below(3)) who.addEquip(item, 1 + below(below(5) ? 20 : 200));
  }
  for (const char* points : {"crusadepoint", "arenapoint", "guildpoint"}) who.addPoint(points, below(20000));
}

// He may be the head of a guild, and has begun a crusade and found mines.
void Wanderer::joinOthers() {
  const auto ask = [this](const char* type, FieldName part, const Value& fields = Value::table()) {
    Message message = upmsg(type);
    message.at(part).makeRecord().set(fields);
    server->answer(*account(), message);
  };
  // One half heads a guild, a sixth creates one, a sixth joins one, and a sixth asks for none.
  if (oneIn(2)) {
    setGuild(account()->player, 2, "Old Road Company");
    ask("guild", "_open_pannel");
    account()->stored["_guild"].makeRecord()["_job"] = "chairman";
  } else if (oneIn(3)) {
    ask("guild", "_create", Value::record({{"_name", "Kettles"}, {"_avatar", 3}}));
  } else if (oneIn(2)) {
    ask("guild", "_join", Value::record({{"_guild_id", 1 + below(4)}}));
  }
  if (below(3)) ask("tbc", "_open_panel");
  for (int mines = below(4); mines > 0; --mines) {
    ask("excavate", "_query_excavate_data");
    ask("excavate", "_search_excavate");
  }
}

// One knows nothing yet, one has been led to his first fight, most are no longer led.
void Wanderer::learn() {
  constexpr int lessons = 96, openingBattle = 83;
  std::vector<std::int64_t> done(lessons);
  std::fill_n(done.begin(), anyOf({0, 16, lessons, lessons, lessons}), 10);
  // Set after the fill, which would overwrite it when all 96 lessons are known; lesson 83 lies at
  // index 82.
  done[openingBattle - 1] = 1;
  account()->player.record()["_tutorial"] = done;
  guided = true;
}

}  // namespace qv
