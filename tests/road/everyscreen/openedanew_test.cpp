// After whatever happened, a screen looks like the same screen opened anew.
#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <iterator>
#include <map>
#include <regex>
#include <set>

#include "core/random.h"
#include "core/text.h"
#include "engine/director.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "host/preferences.h"
#include "net/game.h"
#include "net/request.h"
#include "player/account.h"
#include "player/dailycounts.h"
#include "player/herostates.h"
#include "player/stages.h"
#include "practice/visit.h"
#include "road/everyscreen/everyscreen.h"
#include "screens/frame/openmode.h"
#include "screens/mines/minerequests.h"
#include "support/windowshapes.h"
#include "ui/back.h"
#include "ui/basescene.h"
#include "ui/handydialog.h"
#include "ui/openscreen.h"

namespace qv {
namespace {

class OpenedAnew : public EveryScreen {
 protected:
  // The server still knows him as he was, so whatever it tells meanwhile is the same.
  static void change(Player& who) {
    Message record = who.record();
    record["_money"] = who.money() / 2;
    record["_rmb"] = who.rmb() / 2;
    record["_level"] = who.getLevel() + 1;
    record["_recharge_sum"] = record["_recharge_sum"].integer() + 300;
    record["_vitality"]["_current"] = who.getVitality() + 7;
    for (const char* point : {"arenapoint", "crusadepoint", "guildpoint"}) who.addPoint(point, 100);
    for (int item : {116, 390}) who.consumeEquip(item);
    for (int item : {101, 109, 113, 169}) who.addEquip(item, 3);
    for (int tid : {1, 3, 5}) {
      HeroPtr hero = who.getHero(tid);
      hero->data["_level"] = hero->level() + 1;
      hero->data["_rank"] = hero->rank() + 1;
      hero->data["_stars"] = std::min(hero->stars() + 1, 5);
      hero->data["_gs"] = hero->gs() + 100;
      for (int slot = 1; slot <= 4; ++slot) hero->strenHeroSkill(slot);
    }
    for (int slot = 1; slot <= 3; ++slot) who.getHero(2)->equip(slot);
    for (const auto& [tid, hero] : who.heroes) hero->setItem(4, hero->getEquipid(4), 25);
    who.addHero(20);
    setStageStars(who, 61, 3);
  }
  void bringAnswer() {
    change(player);
    player.markChanged();
  }
  void bringMorning() {
    constexpr int day = 86400, turn = 5 * 3600 + 60;
    device.now += day - std::fmod(device.now - turn, day);
  }

  void restFingerEverywhere() {
    constexpr double step = 40;
    for (double x = step / 2; x < 800; x += step) {
      for (double y = step / 2; y < 480; y += step) {
        engine::director().touch({engine::TouchPhase::Began, {x, y}});
        play(0.6);
        engine::director().touch({engine::TouchPhase::Cancelled, {x, y}});
        play(0.1);
      }
    }
  }

  std::vector<std::string> open(const std::string& name) {
    EveryScreen::open(name);
    return whatIsSeen();
  }
  void expectAsAnew(const std::set<std::string>& names, const std::function<void()>& happen) {
    const auto compare = [&](const std::string& name) {
      EXPECT_GT(open(name).size(), 1u)
          << name << " does not open by its name alone: add to `ways` what it wants to know";
      happen();
      play(3);
      const auto before = whatIsSeen();
      close();
      const std::string found = difference(before, open(name));
      close();
      for (Player* who : {&theirs(), &player}) who->setup(start.copy());
      return found;
    };
    for (const std::string& name : names) {
      // A minute may end between the two, and something be dug up; it does not do so twice.
      if (compare(name).empty()) continue;
      const std::string found = compare(name);
      if (!found.empty()) ADD_FAILURE() << name << found;
    }
  }
};

TEST_F(OpenedAnew, EveryScreenLooksTheSameAfterAnAnswer) {
  enterRich();
  expectAsAnew(places(), [this] { bringAnswer(); });
}
// The server's answer opens these, and when it comes again they are there already.
TEST_F(OpenedAnew, AModeLooksTheSameWhenItIsAskedForAgain) {
  enterRich();
  for (const char* mode : {"pvp", "crusade", "guild"}) expectAsAnew({mode}, [&] { enter(mode); });
}
// Nothing is left of a choice when the player makes another one.
TEST_F(OpenedAnew, AChoiceMadeAgainLooksLikeTheFirst) {
  enterRich();
  const auto tapEach = [this](const std::vector<const char*>& names) {
    for (const char* name : names) {
      tap(name);
      play(1);
    }
  };
  const std::pair<const char*, std::vector<const char*>> thereAndBack[] = {
      {"package", {"tab_1", "tab_0"}},
      {"heroPackage", {"tab_2", "tab_0"}},
      {"stageselect", {"elite_tab", "normal_tab"}},
      {"stageselect", {"previous", "next"}},
      {"recharge", {"mprivlegebtn", "mnextbtn", "mlastbtn", "mprivlegebtn"}},
  };
  for (const auto& [name, taps] : thereAndBack) expectAsAnew({name}, [&, &taps = taps] { tapEach(taps); });

  const auto chooseBoth = [&](const char* button) {
    for (double x : {280, 200}) {
      tapEach({button});
      tap(engine::Point{x, 370});
      play(1);
    }
  };
  expectAsAnew({"equipstrengthen, item"}, [&] {
    chooseBoth("select");
    tapEach({"slot4"});
  });
  expectAsAnew({"herosplit, hero"}, [&] {
    chooseBoth("select_hero_button");
    tapEach({"select_stone_button_light"});
  });
}
// What tells of the thing under the finger goes with it.
TEST_F(OpenedAnew, EveryScreenLooksTheSameWhenTheFingerHasGone) {
  enterRich();
  std::set<std::string> names = places();
  // There a press chooses.
  for (const char* name : {"selectserverwin", "serverlist"}) names.erase(name);
  expectAsAnew(names, [this] { restFingerEverywhere(); });
}
TEST_F(OpenedAnew, EveryScreenLooksTheSameInTheMorning) {
  enterRich();
  expectAsAnew(places(), [this] { bringMorning(); });
}
// No window of any shape cuts a button off, and the back key leads out again without asking anything of the
// server.
TEST_F(OpenedAnew, EveryScreenCanBeLeftInEveryWindow) {
  enterRich();
  std::set<std::string> names = places();
  names.erase("debuglogin");  // nothing lies before it
  names.erase("serverlist");  // whoever is there has to choose
  for (const std::string& name : names) {
    SCOPED_TRACE(name);
    open(name);
    play(1);  // arrows that swing are back at their place
    EXPECT_EQ(ui::shapes::lostButtons(), std::vector<std::string>());
    ASSERT_TRUE(until([] { return openRequests() == 0; }));
    // What lies over the empty screen has gone when nothing of it is seen any more.
    const auto isOut = [] {
      return getSceneCount() == 0 || (currentScreen() == "below" && whatIsSeen().empty());
    };
    constexpr int enough = 8;
    for (int presses = 0; presses < enough && !isOut(); ++presses) {
      EXPECT_TRUE(ui::hasWayOut(engine::director().runningScene())) << "nothing says how the player leaves";
      engine::director().backKey();
      EXPECT_EQ(openRequests(), 0) << "the back key has the server do something";
      play(1);
    }
    EXPECT_TRUE(isOut()) << "the back key does not lead out of it";
    close();
  }
}

}  // namespace
}  // namespace qv
