// Many people click everything twice, some six times. It costs them no more than one click, and whoever means
// each of his clicks is heard.
//
// Here each place meets one pace. All of them, which takes some minutes:
//     EVERY_PACE=1 build/test_road --gtest_filter='*HastyClicks*'
#include <cstdlib>

#include "core/localstring.h"
#include "core/random.h"
#include "core/text.h"
#include "engine/director.h"
#include "host/store.h"
#include "player/choices.h"
#include "player/dailycounts.h"
#include "player/goldenhand.h"
#include "road/everyscreen/clickwalk.h"
#include "screens/announce/announce.h"
#include "screens/heroes/skillbatch.h"
#include "screens/mines/minerequests.h"
#include "screens/recharge/buyconfirm.h"
#include "screens/story/storylayer.h"
#include "support/touches.h"
#include "tables/items.h"
#include "tables/units.h"
#include "ui/basescene.h"
#include "ui/confirmdialog.h"
#include "ui/dialog.h"
#include "ui/handydialog.h"
#include "ui/openscreen.h"
#include "view/app.h"

namespace qv {
namespace {

// The screens are dealt out by their number in the sorted set: the first goes to the test with
// parameter 1, the eighth to 0, the ninth to 1 again.
constexpr int shares = 8;

class HastyClicks : public ClickWalk, public testing::WithParamInterface<int> {};

TEST_P(HastyClicks, CostNoMoreThanOne) {
  // As 8 is even, a screen's number and its parameter are both odd or both even. So the first
  // screen is walked at VIP level 6, the second at 3.
  enterWithPurse(GetParam() % 2 ? 6 : 3);
  triesEachPace = std::getenv("EVERY_PACE") != nullptr;
  int number = 0;
  for (const std::string& screen : EveryScreen::places()) {
    // The number rises before the name is looked at, so a screen that is left out still takes its
    // turn and the others keep their shares.
    if (++number % shares == GetParam() && screen != "debuglogin") walk(screen);  // two clicks there sign in
  }
  EXPECT_EQ(losses, std::vector<std::string>());
}

INSTANTIATE_TEST_SUITE_P(All, HastyClicks, testing::Range(0, shares));

class Clicks : public ClickWalk {
 protected:
  // A missing name fails the test but does not end it: the clicks then go to the default point,
  // and the message tells what was there instead.
  Point middleOf(const std::string& name) {
    const auto area = find(name);
    EXPECT_TRUE(area) << "no " << name << " " << whatIsThere();
    return area ? Point{area->x + area->width / 2, area->y + area->height / 2} : Point();
  }
  // Undoes what the last round did and puts an empty scene under the next one. The dice start from
  // the same state again, so that two rounds differ by their clicks and not by chance.
  void openBelow() {
    comeBack();
    pushScene(std::make_shared<ui::BaseScene>("below"));
    play(0.2);
    generalRandom() = {};
  }
};

TEST_F(Clicks, AgreeToNothingThatCameAfterTheFirst) {
  enterWithPurse(6);
  int agreed = 0;
  // One counter serves the two dialogs and the store, so a purchase counts as an agreement like
  // the others.
  const auto agree = [&] { ++agreed; };
  host::setStore({.pay = [&](const host::Purchase&) { agree(); }});
  struct Question {
    std::function<void()> ask;
    const char* answer;
  };
  const Question all[] = {
      {[&] { showConfirmDialog({.text = "Really?", .rightHandler = agree}); }, "dialog_right"},
      {[&] { popConfirmDialog({.text = "Really?", .rightHandler = agree}); }, "right_button"},
      {[] { ui::recharge::openBuyConfirm(ui::recharge::getItems(player).back()); }, "ok_button"},
  };
  for (const Question& question : all) {
    for (double pace : paces) {
      SCOPED_TRACE(question.answer + std::to_string(pace));
      openBelow();
      // The first showing only tells where the button lies. It is closed again, so that the clicks
      // below begin before the question is there.
      question.ask();
      play(1);
      const Point answer = middleOf(question.answer);
      engine::director().backKey();
      play(2);
      // Counting starts here, after the first showing has been closed.
      agreed = 0;
      for (int clicks = 1; clicks <= 6; ++clicks) {
        click(answer);
        // The question comes right after the first click, so clicks two to six fall on the place
        // where its button appears. None of them can be meant as an answer.
        if (clicks == 1) question.ask();
        pause(pace);
      }
      EXPECT_EQ(agreed, 0);
      // The question has to be still open and take a click that is meant, exactly once. Otherwise
      // a dialog that ignored everything would pass.
      tap(answer);
      play(1);
      EXPECT_EQ(agreed, 1);
    }
  }
  // The store holds a reference to the counter of this test, so it has to go before the test
  // returns.
  host::setStore({});
}

// Clicks at any pace lead to where they lead somebody who looks after each of them.
TEST_F(Clicks, CountWhereEachOfThemIsMeant) {
  enterWithPurse(6);
  ui::storiesAreTold() = true;
  struct Case {
    const char* what;
    std::function<void()> open;
    std::vector<std::string> targets;
    // Paces below this are left out. With 0.5, the five from 0.5 to 0.9 remain of the eight.
    double quickest = 0.15;
  };
  // Gives back a function that runs later, so it keeps its own copy of the names.
  const auto openAll = [this](std::vector<const char*> screens) {
    return [this, screens] {
      for (const char* screen : screens) {
        ui::openScreen(screen);
        play(1);
      }
    };
  };
  const auto chooseTeam = [this] {
    // An empty team to start with, so that the clicks on five heroes find the same choice in each
    // round.
    setTeamData("common", {});
    ui::openScreen("stagedetail", Value::record({{"stage", 7}}));
    play(1);
    tap("go");
  };
  const auto openHero = [this] {
    ui::openScreen("heroPackage");
    play(1);
    tap(Point{200, 240});
  };
  const auto openPrivileges = [this] {
    ui::openScreen("recharge");
    play(1);
    tap("mprivlegebtn");
  };
  const auto openMines = [this] {
    for (const int id : {2, 3, 4}) {
      Message mine = account().stored["_excavation"]["_mines"].add();
      mine["_id"] = id;
      mine["_kind"] = id;
      mine["_since"] = theirs().now();
    }
    ui::openMines({});
  };
  const auto showCards = [] {
    for (int hero : {1, 2, 3}) announce(announcement::PopHeroCard{.id = hero, .amount = 10});
  };
  const Case all[] = {
      {"back through screens", openAll({"tavern", "package", "shop"}), {"back", "back", "back"}, 0.5},
      {"windows closed", openAll({"mailbox", "configure", "dailylogin"}), {"", "", ""}, 0.5},
      {"potions",
       [] {
         ui::openScreen("eatexp", Value::record({{"item", 218}}));
       },
       {"eat7", "eat7", "eat7"}},
      {"a team", chooseTeam, {"hero1", "hero2", "hero3", "hero4", "hero5"}},
      {"the next hero", openHero, {"arrow_right", "arrow_right", "arrow_right"}},
      {"the chapter before", openAll({"stageselect"}), {"previous", "previous", "previous"}},
      {"the next treasure", openMines, {"right_button", "right_button"}},
      {"the next level", openPrivileges, {"mnextbtn", "mnextbtn", "mnextbtn"}},
      {"a story", [] { ui::showStory("_5v5Opening"); }, {"", ""}},
      {"cards", showCards, {"", "", "", "", ""}, 0.5},
  };
  for (const Case& one : all) {
    // Opens the case from the beginning, clicks the first `count` targets at that pace and tells
    // what is seen in the end.
    const auto clickThrough = [&](size_t count, double pace) {
      openBelow();
      one.open();
      play(2);
      // The places are looked up before the first click, as somebody in a hurry does not look
      // again. An empty name stands for a point at the left edge, half way up.
      std::vector<Point> places;
      for (const std::string& name : one.targets)
        places.push_back(name.empty() ? Point{30, 240} : middleOf(name));
      aim();
      for (size_t number = 0; number < count; ++number) {
        click(places[number]);
        pause(pace);
      }
      play(3);
      return whatIsSeen();
    };
    constexpr double looking = 2;
    const auto expected = clickThrough(one.targets.size(), looking);
    // One click fewer has to end elsewhere. If it did not, a lost click would go unnoticed in the
    // comparisons below.
    EXPECT_NE(clickThrough(one.targets.size() - 1, looking), expected) << one.what;
    for (double pace : {0.15, 0.3, 0.45, 0.5, 0.6, 0.7, 0.8, 0.9}) {
      if (pace < one.quickest) continue;
      EXPECT_EQ(difference(expected, clickThrough(one.targets.size(), pace)), "")
          << one.what << ", " << pace << " s apart";
    }
  }
}

// The Golden Hand costs more after some uses.
TEST_F(Clicks, PayNoPriceThatHasRisenMeanwhile) {
  enterWithPurse(6);
  for (const double pace : paces) {
    openBelow();
    openGoldenHand();
    play(1);
    // Price and uses are noted before the first click, as both change with the uses that follow.
    const int price = goldenhand::getCost(player).value(), uses = getMidasTimes(player);
    const std::int64_t purse = player.rmb();
    const Point hand = middleOf("use_button");
    aim();
    for (int number = 0; number < 8; ++number) {
      click(hand);
      pause(pace);
    }
    play(2);
    // Each use that went through must have cost the price he saw first. If that was 20 and three
    // uses were counted, 60 are gone; a use at a higher price would make it more.
    EXPECT_EQ(purse - player.rmb(), price * (getMidasTimes(player) - uses)) << pace << " s apart";
    // The eight clicks must have gone on until the price rose, or the line above would prove
    // nothing.
    EXPECT_GT(goldenhand::getCost(player), price) << "no price has risen";
  }
}

TEST_F(Clicks, AskWhetherThatHeroGetsThePotion) {
  enterWithPurse(6);
  const Point place{250, 300};
  openBelow();
  aim();
  click(place);
  // The list opens under the finger after a click on the empty scene. The second click, 0.6 s
  // later, meets a hero there, and it has to bring up the question instead of giving the potion at
  // once.
  ui::openScreen("eatexp", Value::record({{"item", 218}}));
  pause(0.6);
  click(place);
  play(1);
  EXPECT_TRUE(shows(
      T(LSTR("EATEXPLIST.GIVE__S_TO__S"), LSTR(itemProfile(218)->name), LSTR(unitProfile(8)->displayName))));
}

TEST_F(Clicks, TrainASkillEach) {
  enterWithPurse(6);
  // The level comes from the skill batch and not from the hero's record, so what has been clicked
  // but perhaps not yet settled is asked of the same object before and after.
  const auto level = [] { return ui::skillBatch().getCacheSkillLevel(*player.getHero(1), 1); };
  for (const double pace : {0.35, 0.5, 0.7, 0.9, 1.1}) {  // the button rests for 0.3 s
    openBelow();
    ui::openScreen("herodetail", Value::record({{"hero", 1}, {"mode", "skill"}}));
    play(2);  // the server tells the points first
    aim();
    const Point plus = middleOf("train1");
    const int before = level();
    for (int number = 0; number < 5; ++number) {
      // These paces are all longer than the rest of the button, so none of the five clicks may be
      // swallowed.
      click(plus);
      pause(pace);
    }
    play(2);
    EXPECT_EQ(level() - before, 5) << pace << " s apart";
  }
}

}  // namespace
}  // namespace qv
