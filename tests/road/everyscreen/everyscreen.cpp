/*
 * Prepares a player who can go everywhere, opens places by name and puts what is on the screen
 * into lines that can be compared. enterRich() comes first, because several ways count on its hero
 * 1, mine 1 and guild; it works on the server's player and enters again so that the game learns of
 * it. open() lays an empty scene, and enter() then takes the special way from ways() or opens the
 * screen by its name. whatIsSeen() and difference() work as a pair, since the second needs the
 * sorted lines of the first.
 */
#include "road/everyscreen/everyscreen.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <iterator>
#include <regex>

#include "core/random.h"
#include "core/text.h"
#include "engine/director.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "host/preferences.h"
#include "net/game.h"
#include "player/account.h"
#include "player/dailycounts.h"
#include "player/herostates.h"
#include "player/stages.h"
#include "practice/visit.h"
#include "screens/frame/openmode.h"
#include "screens/mines/minerequests.h"
#include "ui/basescene.h"
#include "ui/handydialog.h"
#include "ui/openscreen.h"

namespace qv {

namespace {

// Times run on while the test looks.
std::string withoutTimes(const std::string& text) {
  // "12:05", "1:02:33" and "5 min ago" all become "0:00", while a number alone, such as a price,
  // stays and is compared.
  static const std::regex time("[0-9]+(:[0-9][0-9])+|[0-9]+ min ago");
  return std::regex_replace(text, time, "0:00");
}

// Every text and every picture that can be seen, a line for each. What moves has no place.
void describe(const engine::Node& node, bool moves, std::vector<std::string>& lines) {
  // What is hidden hides its children too, so the walk ends here.
  if (!node.visible()) return;
  // An action on a parent carries its children along, so they count as moving as well. The flag is
  // passed by value and does not reach the siblings.
  moves = moves || node.runningActions() > 0;
  std::string what;
  if (const auto* label = dynamic_cast<const engine::Label*>(&node)) {
    if (!label->text().empty()) what = "\"" + withoutTimes(label->text()) + "\"";
  } else if (const auto* sprite = dynamic_cast<const engine::Sprite*>(&node); sprite && sprite->frame()) {
    what = sprite->frame()->texture->path() + " " + sprite->shader();
  }
  // An empty label or a sprite without a frame gives no line, but its children are still visited.
  if (!what.empty()) {
    const Color3 color = node.color();
    what += T(" #%02x%02x%02x", color.r, color.g, color.b);
    if (!moves) {
      const Size size = node.contentSize();
      const Point low = node.convertToWorld({0, 0}), high = node.convertToWorld({size.width, size.height});
      // The width of a time changes with its digits, and its middle with it. So only its height on
      // the screen is kept: x is written as 0 and the width left out.
      const bool isTime = what.find("0:00") != std::string::npos;
      // The middle and the width come from two opposite corners in the world: with x at 100 and
      // 160, the line says 130 and 60 wide.
      what += T(" at %d %d", int(std::lround(isTime ? 0 : (low.x + high.x) / 2)),
                int(std::lround((low.y + high.y) / 2)));
      if (!isTime) what += T(", %d wide", int(std::lround(high.x - low.x)));
      // Opacity is told only where something is translucent and at rest, since a fade under way
      // would differ from one look to the next.
      if (node.opacity() < 255) what += T(", %d", node.opacity());
    }
    lines.push_back(what);
  }
  for (const engine::NodePtr& child : node.children()) describe(*child, moves, lines);
}

}  // namespace

std::vector<std::string> whatIsSeen() {
  std::vector<std::string> lines;
  describe(*engine::director().runningScene(), false, lines);
  // The order in the tree does not count, and set_difference in difference() needs sorted lines.
  std::ranges::sort(lines);
  return lines;
}

// Both have to be sorted. Lines of the old alone get "-", those of the new alone "+", and equal
// lists give an empty text. Repeated lines are counted: three against two leave one "-".
std::string difference(const std::vector<std::string>& old, const std::vector<std::string>& anew) {
  std::string text;
  std::vector<std::string> only;
  std::ranges::set_difference(old, anew, std::back_inserter(only));
  for (const std::string& line : only) text += "\n  - " + line;
  only.clear();
  std::ranges::set_difference(anew, old, std::back_inserter(only));
  for (const std::string& line : only) text += "\n  + " + line;
  return text;
}

void EveryScreen::enterRich() {
  enterHub();
  // This is the player as the server has him. The game itself sees the changes after enterHub()
  // further down.
  Player& who = theirs();
  Message record = who.record();
  record["_level"] = 60;
  record["_money"] = 1000000;
  record["_rmb"] = 5000;
  record["_recharge_sum"] = 1000;
  record["_vitality"]["_current"] = 200;  // so that none comes back
  record["_vitality"]["_todaybuy"] = 2;
  record["_vitality"]["_lastbuy"] = who.now();
  record["_usermidas"]["_today_times"] = 5;
  record["_usermidas"]["_last_change"] = who.now();
  setName(who, "Ludmilla");
  setGuild(who, 2, "Old Road Company");
  for (int hero = 1; hero <= 12; ++hero) {
    // The hub may have given him some of these already, and those are kept and only changed.
    if (!who.getHero(hero)) who.addHero(hero);
    Message data = who.getHero(hero)->data;
    // Levels go from 22 for the first to 44 for the twelfth, two apart: when hero 1 rises to 23,
    // hero 2 is still ahead with 24.
    data["_level"] = 20 + 2 * hero;  // nobody overtakes another by a level
    data["_rank"] = 3;
    for (int slot : {4, 5, 6}) who.getHero(hero)->equip(slot);
  }
  who.getHero(1)->data["_rank"] = 7;  // with all of his skills
  for (int item : {116, 109, 111, 106, 390, 169}) who.addEquip(item, 5);
  for (int stage = 1; stage <= 60; ++stage) setStageStars(who, stage, 3);
  // The stages from 10001 on need their own stars; the last of them, 10010, is the one that
  // "stagedetail, elite" opens.
  for (int stage = 10001; stage <= 10010; ++stage) setStageStars(who, stage, 3);
  addStageLimit(who, 10010, 3);
  Message excavation = account().stored["_excavation"].makeRecord();
  Message mine = excavation["_mines"].add();
  mine["_id"] = 1;
  mine["_kind"] = 1;
  mine["_own"] = true;
  // He has held the mine for two hours, 7200 s, so there is something to show in it.
  mine["_since"] = who.now() - 2 * 3600;
  mine["_garrison"] = std::vector<std::int64_t>{8, 9, 10, 11, 12};
  for (int guard = 8; guard <= 12; ++guard) {  // strong enough to keep it
    Message data = who.getHero(guard)->data;
    data["_level"] = 80;
    data["_rank"] = 10;
    data["_stars"] = 5;
  }
  excavation["_count"] = 1;
  // A fixed seed, so that each run draws the same.
  std::mt19937_64 dice(1);
  practice::Visit visit(account(), server->accounts, dice);
  for (const char* used : {"search", "worship", "crusade", "package_reset"}) visit.useToday(used);
  // The same five who stand in the garrison above. The heroes and the mine have to agree on who is
  // away.
  sendHeroesMining(who, {8, 9, 10, 11, 12});
  enterHub();
  host::preferences().setText("OC_GAME_CENTER_NICK_NAME_KEY", "Ludmilla");  // else dice choose a name
  // Nobody else joins the guild meanwhile.
  open("guild");
  close();
  account().stored["_guild"]["_join_type"] = "closed";
  // An age in days stays as it is, and so does what stands beside it.
  for (Message attack : account().stored["_excavation"]["_attacks"].records()) {
    // 26 hours are more than one day and less than two, so the age stays at one day for another 22
    // hours of play.
    attack["_time"] = who.now() - 26 * 3600;
  }
  // Taken last, so that it holds everything above, and as a copy, so that later changes to the
  // player do not reach it.
  start = who.record().copy();
}

std::map<std::string, std::function<void()>> EveryScreen::ways() {
  // The functions run after this one has returned, so they keep copies of the screen and its
  // arguments.
  const auto with = [](const char* screen, Value arguments) {
    return [screen, arguments] { ui::openScreen(screen, arguments); };
  };
  // The first step goes through enter(), so a screen that has a way of its own, like "guild", is
  // opened by that. Each tap gets a second to take effect before the next name is looked for.
  const auto taps = [this](const std::string& screen, std::vector<const char*> names) {
    return [this, screen, names] {
      enter(screen);
      for (const char* name : names) {
        tap(name);
        play(1);
      }
    };
  };
  // The map of the mines is entered first, by its own way, and the screen opens on top of it.
  const auto inMines = [this](const char* screen, std::initializer_list<std::pair<Value, Value>> arguments) {
    return [this, screen, arguments = Value::record(arguments)] {
      enter("excavatemap");
      ui::openScreen(screen, arguments);
    };
  };
  const auto hero = [&](const char* mode) {
    return with("herodetail", Value::record({{"hero", 1}, {"mode", mode}}));
  };
  // A key that is a screen's plain name replaces opening it by name. One with a comma adds another
  // view of a screen.
  return {
      {"pvp", [] { openServerMode(ui::ServerMode::arena, {}); }},
      {"crusade", [] { openServerMode(ui::ServerMode::crusade, {}); }},
      {"guild", [] { openServerMode(ui::ServerMode::guild, {}); }},
      {"guild, worship", taps("guild", {"worship"})},
      {"guild, camp", taps("guild", {"herosCamp"})},
      {"exercise", with("exercise", Value::record({{"type", "em"}}))},
      {"herodetail", hero("skill")},
      {"herodetail, values", hero("att")},
      {"herodetail, card", hero("card")},
      {"herodetail, ranks", hero("equip")},
      {"eatexp", with("eatexp", Value::record({{"item", 390}}))},
      {"popheroawake", with("popheroawake", Value::record({{"hero", 1}}))},
      {"popherotask", with("popherotask", Value::record({{"hero", 1}}))},
      {"equipstrengthen, item",
       [this] {
         enter("equipstrengthen");
         tap("select");
         play(1);
         // The heroes in the list are picked by place and not by name, so this point has to lie on
         // one of them.
         tap(engine::Point{200, 370});
         play(1);
         tap("slot4");
       }},
      {"herosplit, hero",
       [this] {
         enter("herosplit");
         tap("select_hero_button_light");
         play(1);
         tap(engine::Point{200, 370});
         play(1);
         tap("select_stone_button_light");
       }},
      {"stageselect, elite", with("stageselect", Value::record({{"mode", "elite"}}))},
      {"stagedetail, elite", with("stagedetail", Value::record({{"stage", 10010}}))},
      {"shop, arena", with("shop", Value::record({{"id", 5}}))},
      {"midas", [] { openGoldenHand(); }},
      {"excavatemap", [] { ui::openMines({}); }},
      {"excavateteam", inMines("excavateteam", {{"excavateId", 1}, {"teamId", getUserid()}})},
      {"excavateinvite", inMines("excavateinvite", {{"id", 1}})},
      {"excavategiveup", inMines("excavategiveup", {{"id", 1}})},
      {"guildInstanceReward", with("guildInstanceReward", Value::record({{"raid", 1}}))},
      {"guildRewardRecord",
       with("guildRewardRecord",
            Value::record({{"_item_historys", Value::list({Value::record({{"_item_id", 101}})})}}))},
  };
}

void EveryScreen::enter(const std::string& name) {
  // The map is built anew on each call, so an argument such as the user id is that of the player
  // at this moment. Ways may call enter() again: "guild, worship" waits 2 s for the guild, 1 s
  // after the tap and 2 s here.
  const auto all = ways();
  const auto way = all.find(name);
  way == all.end() ? ui::openScreen(name) : way->second();
  play(2);
}

void EveryScreen::open(const std::string& name) {
  pushScene(std::make_shared<ui::BaseScene>("below"));
  play(0.2);
  // The same dice for each opening, so that what a screen draws by chance is equal when it is
  // opened twice.
  generalRandom() = {};
  enter(name);
  play(1);
}

// Stops at the hub or at the last scene, whichever comes first, so the game is never left without
// one.
void EveryScreen::close() {
  while (sceneIdentities().size() > 1 && currentScreen() != "main") popScene();
  play(0.5);
}

std::set<std::string> EveryScreen::places() {
  std::set<std::string> names;
  for (const std::string& name : ui::screenNames()) names.insert(name);
  // A name that is in both lists is there once, and the views with a comma join the plain screens.
  for (const auto& [name, way] : ways()) names.insert(name);
  // In the first others go on talking, the next ends a replay, and the last only leads on.
  for (const char* name : {"chat", "vcdLayer", "excavatelink"}) names.erase(name);
  const char* only = std::getenv("ONLY");
  // Names one place to try, as in ONLY=guild. It is not looked up, so one that was just taken out
  // can be tried this way too.
  if (only) return {only};
  return names;
}

}  // namespace qv
