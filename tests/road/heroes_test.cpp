// A hero from one rank to the next: what he lacks is looked for, won, crafted and put on.
#include <algorithm>

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/text.h"
#include "engine/director.h"
#include "net/request.h"
#include "player/dailycounts.h"
#include "player/itemsources.h"
#include "player/readhero.h"
#include "player/stages.h"
#include "player/tasks.h"
#include "road.h"
#include "screens/heroes/herodetail.h"
#include "screens/heroes/popherotask.h"
#include "screens/heroes/skillbatch.h"
#include "screens/items/craftpanel.h"
#include "support/tables.h"
#include "tables/items.h"
#include "tables/units.h"
#include "ui/ontop.h"
#include "ui/openscreen.h"

namespace qv {
namespace {

// Each test changes theirs(), the server's copy of the player, and then enters the hub again, so
// that player, the client's copy, starts from the new state. From there the windows are worked by
// taps on named nodes, with play() and until() giving animations and answers their time, and
// results are read from both copies. enterRoster() builds the hero most tests share and leaves his
// page open; craftAndWear() relies on that page.
class HeroesRoad : public Road {
 protected:
  // Captain of rank 2: one of his six items has to be won, the parts of others are in the bag, and he wears
  // the rest.
  void enterRoster() {
    enterHub();
    Message record = theirs().record();
    record["_level"] = 40;
    record["_money"] = 100000;
    record["_vitality"]["_current"] = 400;
    record["_recharge_sum"] = 10000;
    if (!theirs().getHero(1)) theirs().addHero(1);
    HeroPtr hero = theirs().getHero(1);
    hero->data["_level"] = 20;
    hero->data["_rank"] = 2;
    theirs().addEquip(390, 100);
    theirs().addEquip(169, 20);
    // Three stars everywhere up to stage 60, so that isSourceOpen() below can find an open stage
    // for an item.
    for (int stage = 1; stage <= 60; ++stage) setStageStars(theirs(), stage, 3);
    won = 0;
    made.clear();
    std::vector<int> found;
    // Slots whose planned item has a recipe go to made and get their parts, the others to found.
    for (int slot = 1; slot <= equipSlots; ++slot) {
      const auto recipe = recipeOf(hero->plannedItem(slot));
      (recipe ? made : found).push_back(slot);
      if (!recipe) continue;
      for (const Recipe::Component& part : recipe->components) theirs().addEquip(part.id, part.count);
    }
    // A second loop, because the amount asked for below has to include the parts that the first
    // one has just put in the bag.
    for (int slot : found) {
      const int item = hero->plannedItem(slot);
      const std::vector<int> sources = getItemSources(item);
      const bool falls = !sources.empty() && isSourceOpen(theirs(), sources.front());
      // The first found item that is missing from the bag and whose first source is open stays
      // off, and the rest are put on. With found = 2, 4, 5 and slot 4 the first to qualify, won
      // becomes 4 and worn ends as 5. If none qualifies, won stays 0.
      if (won == 0 && falls && theirs().getEquipAmount(item) == 0) {
        won = slot;
      } else {
        hero->equip(worn = slot);
      }
    }
    enterHub();
    tap("heroPackage_button");
    arrive("heroPackage");
    waitAndTap("cell1");
    play(1);
  }
  // Needs the page of hero 1 to be open and the parts in the bag. The first "action" leads to the
  // craft panel, the second puts the finished item on. A failed ASSERT leaves just this method, so
  // a loop that calls it goes on with the next slot.
  void craftAndWear(int slot) {
    const int item = player.getHero(1)->plannedItem(slot);
    tap("slot" + std::to_string(slot));
    play(0.5);
    tap("action");
    play(0.5);
    tap("craft");
    ASSERT_TRUE(until([&] { return player.getEquipAmount(item) > 0; }));
    play(1.5);
    tap("action");
    ASSERT_TRUE(until([&] { return player.getHero(1)->getEquipid(slot) == item; }));
    play(1.5);
  }

  // won is the slot left empty, 0 if there was none to leave; worn is the last slot filled from
  // the found items.
  int won = 0, worn = 0;  // slots
  std::vector<int> made;
};

TEST_F(HeroesRoad, CraftsOnceAndChoosesAHeroByADoubleClick) {
  // An item id, which hides the fixture's made with its slots.
  constexpr int made = 120;
  const auto recipe = recipeOf(made);
  enterHub();
  // Money and parts suffice for two, so a second craft would go through and show as 2 in the
  // server's bag.
  theirs().addMoney(2 * recipe->expense);
  for (const Recipe::Component& part : recipe->components) theirs().addEquip(part.id, 2 * part.count);
  enterHub();
  ui::openCraftPanel({.item = made});
  play(1);
  tap("action");
  play(1);
  tapTwice("craft");
  EXPECT_EQ(theirs().getEquipAmount(made), 1);

  ui::openScreen("stagedetail", Value::record({{"stage", 1}}));
  play(1);
  waitAndTap("go");
  arrive("battlePrepare");
  // A "0" on the screen is taken to mean that nobody has been chosen.
  const auto power = [] { return !shows("0"); };
  const bool isChosen = power();
  tapTwice("hero1");
  // Two clicks must count as one. If both counted, the second would undo the first and power()
  // would be what it was before, whichever way the team began.
  EXPECT_NE(power(), isChosen);
}

TEST_F(HeroesRoad, LeadsAHeroToHisNextRank) {
  enterRoster();
  // Slots with a recipe are still empty after enterRoster(), so all of them are filled before the
  // one that has to be won.
  for (int slot : made) craftAndWear(slot);

  const int helmet = player.getHero(1)->plannedItem(won);
  tap("upgrade");  // the helmet is still missing
  play(1);
  EXPECT_EQ(player.getHero(1)->rank(), 2);
  tap("slot" + std::to_string(won));
  play(0.5);
  tap("action");
  play(0.5);
  tap("way1");
  arrive("stageSelectGWMode");
  // The same first source that enterRoster() found open, so its stage can be tapped.
  tap("stage" + std::to_string(getItemSources(helmet).front()));
  arrive("stageDetailGWMode");
  // What a sweep brings is not certain, hence up to twelve tries, ending with the first helmet. If
  // none comes, the wait for it on the hero further down fails.
  for (int sweeps = 0; sweeps < 12 && player.getEquipAmount(helmet) == 0; ++sweeps) {
    tap("sweep_several");
    ASSERT_TRUE(until([] { return shows(T(LSTR("STAGEDETAIL.THE__D_BATTLE"), 1)); }, 5));
    waitAndTap("close");
    play(1);
  }
  tap("back");
  arrive("stageSelectGWMode");
  tap("back");
  arrive("heroPackage");
  // No slot is tapped on the way back: the window of the empty one must still be there, now with
  // the helmet to put on.
  tap("action");
  ASSERT_TRUE(until([&] { return player.getHero(1)->getEquipid(won) == helmet; }));
  play(2);
  look("dressed");
  tap("slot" + std::to_string(worn));
  play(0.5);
  look("worn");
  tap("action");
  play(0.5);
  // An item that is already worn must not lead to the craft panel.
  EXPECT_FALSE(ui::getPopWindow("equipcraft"));

  const int power = player.getHero(1)->gs();
  tap("upgrade");
  ASSERT_TRUE(until([] { return player.getHero(1)->rank() == 3; }));
  EXPECT_GT(player.getHero(1)->gs(), power);
  play(3);
  look("advanced");
}

// "Advance" comes to rest where the hero was in the roster.
TEST_F(HeroesRoad, AsksWhoeverClicksOnWhoShallGiveHisItems) {
  enterHub();
  for (int hero = 2; hero <= 8; ++hero) theirs().addHero(hero);
  // Everybody wears six items, so whichever hero the clicks meet is ready to rise.
  for (const HeroPtr& hero : theirs().ownHeroes()) {
    for (int slot = 1; slot <= equipSlots; ++slot) hero->equip(slot);
  }
  enterHub();
  ui::openScreen("heroPackage");
  arrive("heroPackage");
  ui::openScreen("herodetail", Value::record({{"hero", 1}, {"mode", "card"}}));
  play(1);
  // The page is opened just to learn where its button comes to rest; the place is copied before
  // the windows close.
  const engine::Rect button = *find("upgrade");
  ui::closeWindows();
  const engine::Point middle{button.x + button.width / 2, button.y + button.height / 2};
  // Both clicks go to the same point of the roster. The second comes 0.6 later, when the page
  // opened by the first may have put its button there.
  for (int click = 0; click < 2; ++click) {
    drag(middle, middle, 0);
    play(0.6);
  }
  look("question");
  EXPECT_TRUE(std::ranges::any_of(player.ownHeroes(), [](const HeroPtr& hero) {
    const std::string name = T(LSTR(unitProfile(hero->tid())->displayName));
    return shows(name + " gives up the six items and rises in rank. Continue?");
  })) << whatIsThere();
}

// The ranks slide away below the pointer, with all their items.
TEST_F(HeroesRoad, ADoubleClickOnAttributesOpensNoItem) {
  enterRoster();
  // Different pauses let the second click meet the ranks at different points of their slide.
  for (const double pause : {0.1, 0.13, 0.16, 0.2}) {
    tap("equip");
    play(1);
    const engine::Rect tab = *find("att");
    const engine::Point middle{tab.x + tab.width / 2, tab.y + tab.height / 2};
    for (int click = 0; click < 2; ++click) {
      for (engine::TouchPhase phase : {engine::TouchPhase::Began, engine::TouchPhase::Ended})
        engine::director().touch({phase, middle});
      play(pause);
    }
    play(1);
    EXPECT_TRUE(ui::getPopWindow("herodetailatt")) << pause;
    EXPECT_FALSE(ui::getPopWindow("equipcraft")) << pause;
  }
  tap("equip");
  play(1);
  // The counterpart: with the ranks at rest a tap on this point does open an item, so the checks
  // above do not pass merely because items are deaf.
  tap(engine::Point{120, 332});
  play(0.5);
  EXPECT_TRUE(ui::getPopWindow("equipcraft"));
}

// The way to an item slides back behind its board, and a hasty finger meets the icons on it.
TEST_F(HeroesRoad, LookElsewhereForAnItemAndBackInHaste) {
  enterRoster();
  tap("slot" + std::to_string(won));
  play(0.5);
  tap("action");
  play(0.5);
  tap("craft");
  // Three taps along one line, with no play() between them, while the board is moving.
  for (const double x : {461, 440, 420}) tap(engine::Point{x, 392});
  play(1);
  EXPECT_FALSE(find("craft"));
  tap("action");
  play(0.5);
  EXPECT_TRUE(find("craft"));
  look("ways again");
}

TEST_F(HeroesRoad, AreNotSummonedOnCredit) {
  enterHub();
  const int hero = 4;
  const DataRow& costs = *getDataTable("HeroStars")->row(unitProfile(hero)->initialStars);
  theirs().addEquip(readhero::getStoneid(hero), costs.integer("Summon Fragments"));
  // The fragments are exactly enough and the money is nothing, so money alone stands in the way.
  theirs().record()["_money"] = 0;
  enterHub();
  tap("heroPackage_button");
  arrive("heroPackage");
  waitAndTap("cell4");
  play(1);
  tap("dialog_right");
  play(1);
  look("poor");
  EXPECT_FALSE(find("dialog_right")) << "the golden hand is offered before it is open";
  EXPECT_FALSE(player.getHero(hero));
  // Exactly the price, after which the same taps must bring the hero.
  theirs().addMoney(costs.integer("Summon Price"));
  enterHub();
  tap("heroPackage_button");
  arrive("heroPackage");
  play(1);
  tap("cell4");
  play(1);
  tap("dialog_right");
  EXPECT_TRUE(until([&] { return player.getHero(hero) != nullptr; }));
}

// The back key puts a large card back, and turns to no other hero while it still grows.
TEST_F(HeroesRoad, KeepTheirPageUnderALargeCard) {
  enterHub();
  theirs().addHero(2);
  enterRoster();
  // Gives 0 when the page is closed, so losing the page fails the comparison just as turning to
  // another hero does.
  const auto shown = [] {
    const auto window = std::dynamic_pointer_cast<ui::HeroDetail>(ui::getPopWindow("herodetail"));
    return window ? window->hero()->tid() : 0;
  };
  const int hero = shown();
  tap("card");
  play(1);
  for (double after : {0.1, 1.0}) {
    tap(engine::Point{200, 250});
    play(after);
    engine::director().backKey();
    play(1);
    EXPECT_EQ(shown(), hero) << after;
  }
}

// The first task of the hero's own line begins with the player's consent.
TEST_F(HeroesRoad, OffersTheTasksOfAnAwakening) {
  enterHub();
  provideTable("HeroTask", "KN,KN,N\nChain,Row,Hero ID\n6,1,11\n7,1,12\n");
  provideTable("Task", "KN,KN,T,T,N\nTask Line,Task ID,Task Name,Task Detail,Task Target\n7,1,A,B,1\n");
  // The task window would not ask for this line by itself.
  player.record()["_task_finished"].add(7);
  for (Player* who : {&player, &theirs()}) who->record().clear("_task");
  int decided = 0;
  for (bool accepts : {false, true}) {
    // The callback must come for a refusal as well as for consent, which makes two calls in all.
    ui::openHeroTask(12, [&] {
      ++decided;
      EXPECT_TRUE(isOnTop(ui::getPopWindow("popherotask"))) << "it closes before the opener knows";
    });
    play(0.5);
    EXPECT_TRUE(getTaskList(theirs()).empty());
    if (accepts) {
      tap("accept");
    } else {
      engine::director().backKey();
    }
    play(1);
  }
  EXPECT_EQ(decided, 2);
  const std::vector<TaskStep> begun = getTaskList(theirs());
  ASSERT_EQ(begun.size(), 1u);
  EXPECT_EQ(std::pair(begun[0].line, begun[0].id), std::pair(7, 1));
  EXPECT_TRUE(ui::getPopWindow("task"));
  clearDataTable();
}

// Upgrades of skills count at once, long before the server hears of them.
TEST_F(HeroesRoad, GivesBackWhatSkillsCostThatNobodyTaught) {
  enterRoster();
  const std::int64_t gold = player.money();
  const int points = getSkillLvupChance(player).points;
  const auto skillLevel = [] { return ui::skillBatch().getCacheSkillLevel(*player.getHero(1), 1); };
  const int level = skillLevel();
  const auto trainTwice = [&] {
    tap("skill");
    play(1);
    for (int upgrade = 0; upgrade < 2; ++upgrade) {
      tap("train1");
      play(0.5);
    }
    EXPECT_EQ(skillLevel(), level + 2);
    EXPECT_EQ(ui::skillBatch().getCacheSkillPoint(), points - 2);
    EXPECT_LT(player.money(), gold);
    // What was spent ahead is gone from the client but not yet from the server. If two upgrades
    // cost 300 of 100000, the client has 99700, spentAhead is 300 and the server still holds
    // 100000.
    EXPECT_EQ(player.money() + player.spentAhead, theirs().money());
  };
  const auto expectAllBack = [&] {
    EXPECT_EQ(skillLevel(), level);
    EXPECT_EQ(ui::skillBatch().getCacheSkillPoint(), points);
    EXPECT_EQ(player.money(), gold);
    EXPECT_EQ(player.spentAhead, 0);
  };

  trainTwice();
  server->mischief.refusal = "operation_not_permit";
  tap("skill_selected");  // the panel sends them as it goes
  expectRefusal("operation_not_permit");
  expectAllBack();

  // Possible with the same expectations, because expectAllBack() has just found level, points and
  // gold as at the start.
  trainTwice();
  server->mischief.lose = 1;
  tap("skill_selected");
  ASSERT_TRUE(until([] { return openRequests() == 1; }));
  // Only the last request can be sent again.
  send(upmsg("get_svr_time"), "get_svr_time");
  ASSERT_TRUE(until([] { return find("tryAgain").has_value(); }, 40));
  // Everything is given back as soon as the question appears, before the player answers it.
  expectAllBack();
  tap("tryAgain");
  play(5);
}

}  // namespace
}  // namespace qv
