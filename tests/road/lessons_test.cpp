// Lessons that a player meets here and there. Whoever taps only where they point gets to their end.
#include <algorithm>
#include <iterator>
#include <map>

#include "assistant.h"
#include "engine/director.h"
#include "host/preferences.h"
#include "player/account.h"
#include "player/dailycounts.h"
#include "player/playerlimit.h"
#include "player/readhero.h"
#include "player/shops.h"
#include "player/stages.h"
#include "player/tasks.h"
#include "practice/shops.h"
#include "practice/visit.h"
#include "road.h"
#include "screens/mines/minerequests.h"
#include "screens/tutorial/steptable.h"
#include "tables/items.h"
#include "ui/guide.h"
#include "ui/openscreen.h"

namespace qv {
namespace {

// One lesson as data: steps are the keys of the tutorial in the order in which the finger shows
// them, and also the names of the nodes it points at. prepare is a plain function pointer, so its
// lambdas cannot capture anything. An empty screen means that the lesson begins in the hub. Where
// a lesson is a test parameter, its name becomes part of the test's name and must be unique and
// made of letters, digits or underscores.
struct Lesson {
  const char* name;
  std::vector<std::string> steps;
  void (*prepare)(practice::Visit& visit) = [](practice::Visit&) {};  // gives him what the lesson is about
  Value screen = {};                                                  // where it begins, the hub unless said
  std::vector<std::string> taps = {};                                 // and what leads on from there
};
// Found by GoogleTest when it prints a parameter; without it a failure would show the bytes of the
// struct.
void PrintTo(const Lesson& lesson, std::ostream* out) {
  *out << lesson.name;
}

// Of the heroes handed out in enterHubBefore() number 11 gets the highest level, 31. Number 4 is
// left out there, so he can still be summoned or added.
constexpr int strongest = 11, beginner = 4;

// Fills the bag up to what the hero needs, less the lacking ones: with a need of 10 and 1 lacking
// he gets 9. The need is read without a check, so the hero must have one.
void giveStonesFor(Player& pupil, int hero, int lacking) {
  pupil.addEquip(readhero::getStoneid(hero), *readhero::getStoneNeed(pupil, hero) - lacking);
}
// The pupil must already own the strongest hero, which enterHubBefore() sees to before it calls
// prepare.
void dress(Player& pupil, int rank) {
  pupil.getHero(strongest)->data["_rank"] = rank;
  for (int slot = 1; slot <= 6; ++slot) pupil.getHero(strongest)->equip(slot);
}
// Gives the parts for one item and stops: the first slot whose planned item has a recipe with
// components. The rank is set first, so that the items are those planned for rank 4. If no slot
// has such a recipe, the bag stays as it is.
void giveMaterials(practice::Visit& visit) {
  const HeroPtr hero = visit.player.getHero(strongest);
  hero->data["_rank"] = 4;
  for (int slot = 1; slot <= 6; ++slot) {
    const auto recipe = recipeOf(hero->plannedItem(slot));
    if (!recipe || recipe->components.empty()) continue;
    for (const Recipe::Component& part : recipe->components) visit.player.addEquip(part.id, part.count);
    return;
  }
}
void giveTask(practice::Visit& visit) {
  addTask(visit.player, 50, 1);
}
// The goods stay on the shelf with an amount of 0. Each good is a handle into the record, so
// writing through the loop's copy changes the shop itself.
void sellAll(practice::Visit& visit) {
  for (Message good : (*getShopData(visit.player, commonShop))["_current_goods"].records())
    good["_amount"] = 0;
}

const Lesson lessons[] = {
    {"Enchanting",
     {"EEclickHero", "EEselectHero", "EEclickEquip", "EEopenMaterial", "EEclickMaterial", "EEclickEnhance"},
     [](practice::Visit& visit) {
       dress(visit.player, 4);
       // The later steps pick a material and use it, so some must lie in the bag.
       visit.player.addEquip(101, 20);
     },
     "equipstrengthen"},
    {"Summoning",
     {"SHclickHeroPackage", "SHclickHero"},
     [](practice::Visit& visit) { giveStonesFor(visit.player, beginner, 0); }},
    {"SummoningFromElsewhere",
     {"SHopenShortcut", "SHclickHeroPackage", "SHclickHero"},
     [](practice::Visit& visit) { giveStonesFor(visit.player, beginner, 0); },
     "stageselect"},
    {"LastStone",
     {"gotoTavernEnch", "openTavernEnch", "tavernEnch"},
     [](practice::Visit& visit) { giveStonesFor(visit.player, 45, 1); }},
    {"Skills", {"SUclickHeroPackage", "SUclickHero", "SUclickSkillButton", "SUclickLevelup"}},
    {"SkillsFromElsewhere",
     {"SUopenShortcut", "SUclickHeroPackage", "SUclickHero", "SUclickSkillButton", "SUclickLevelup"},
     [](practice::Visit&) {},
     "package"},
    {"FirstItemToBeMade", {"gotoEquipProp", "gotoHeroDetailToEquip", "canEquipProp"}, giveMaterials},
    {"Ranks",
     {"heroUpgrade"},
     [](practice::Visit& visit) { dress(visit.player, 1); },
     "heroPackage",
     {"cell11"}},
    {"Tasks", {"firstTaskOpenTaskWindow", "firstTaskClickComplete"}, giveTask},
    {"TasksFromElsewhere",
     {"firstTaskOpenShortcut", "firstTaskOpenTaskWindow", "firstTaskClickComplete"},
     giveTask,
     "package"},
    {"Fragments",
     {"composeFragment"},
     [](practice::Visit& visit) { visit.player.addEquip(272, 50); },
     "fragment"},
    {"EliteStages", {"clickEliteModeButton"}, [](practice::Visit&) {}, "stageselect"},
    {"Shop", {"openShop"}},
    {"Arena", {"openpvp"}},
    {"Rift", {"opencot"}},
    {"EnchantingOpens", {"openEnhance"}},
    {"Trials", {"openExercise"}},
    {"Goblin", {"openSpecialShop"}, [](practice::Visit& visit) { practice::inviteMerchant(visit, 2); }},
    {"Smuggler", {"openSoSpecialShop"}, [](practice::Visit& visit) { practice::inviteMerchant(visit, 3); }},
    {"StarTrader", {"openStarshop"}, [](practice::Visit& visit) { practice::inviteStarTrader(visit); }},
    {"SoldOut", {"refreshShop"}, sellAll, "shop"},
    {"NewHero",
     {"addHeroToTeam"},
     [](practice::Visit& visit) { visit.player.addHero(beginner); },
     "stageselect",
     {"stage60", "go"}},
    {"Mercenaries",
     {"firstMercenary"},
     [](practice::Visit& visit) {
       // The pupil gets a name and a guild, since he starts with neither from enterHubBefore().
       setName(visit.player, "Ludmilla");
       setGuild(visit.player, 2, "Old Road Company");
     },
     "stageselect",
     {"stage60", "go"}},
    {"FightingByItself",
     {"autoBattle"},
     [](practice::Visit&) {},
     "stageselect",
     {"stage60", "go", "hero11", "hero10", "hero9", "hero8", "hero7", "go"}},
};

// Base of all lessons. enterHubBefore() makes an experienced player who has forgotten just the
// steps in question, goBy() does what he does unasked, and follow() obeys the finger. The
// constructor runs before SetUp(), so guidance is on from the first start.
class Pupil : public Road {
 protected:
  Pupil() {
    guided = true;
    host::preferences().setFlag("OpeningMain", true);
  }

  // Signs in as somebody who has come far and knows everything but this.
  void enterHubBefore(const Lesson& lesson) {
    enterHub();
    Player& pupil = theirs();
    // Everything counts as learnt to its full number of times, so no other lesson can put its
    // finger in between.
    for (const tutorial::Step& step : tutorial::allSteps()) setTutorialRecord(pupil, step.id, step.count);
    pupil.record()["_level"] = 41;
    pupil.record()["_money"] = 100000;
    pupil.record()["_vitality"]["_current"] = 100;
    // So many that the roster has to be scrolled.
    for (int hero : {1, 2, 3, 5, 6, 7, 8, 9, 10, strongest}) {
      // Adds just those he does not own yet, then gives each a level of his own, from 21 for hero
      // 1 to 31 for hero 11.
      if (!pupil.getHero(hero)) pupil.addHero(hero);
      pupil.getHero(hero)->data["_level"] = 20 + hero;
    }
    for (int stage = 1; stage <= 60; ++stage) setStageStars(pupil, stage, 3);
    enterHub();
    // Forgets the steps of this lesson again. The key must exist in the step table, as the result
    // of findStep() is used unchecked.
    for (const std::string& step : lesson.steps) setTutorialRecord(pupil, tutorial::findStep(step)->id, 0);
    // A fixed seed, so that each run sees the same dice.
    std::mt19937_64 dice(1);
    practice::Visit visit(*server->accounts.find("newcomer"), server->accounts, dice);
    lesson.prepare(visit);
    // The last entry brings all of this to the client. A finger in the hub can show from here on.
    enterHub();
  }

  // What he taps on his own.
  void goBy(const std::vector<std::string>& names) {
    for (const std::string& name : names) {
      waitAndTap(name);
    }
  }
  // Each step, once its finger has come to rest.
  void follow(const std::vector<std::string>& steps) {
    // The same step may stand in the list several times in a row; each mention waits for the
    // finger anew.
    for (const std::string& step : steps) {
      ASSERT_TRUE(until([&] { return find(step) && find("pointer"); }, 10))
          << step << " on " << currentScreen();
      play(1.2);
      look(step);
      expectAssistantAside(step);
      // Taps where the finger is and not on the node of the step, so a finger that points beside
      // its target does not get the lesson done.
      tap("pointer");
      play(0.5);
      if (find("dialog_right")) tap("dialog_right");  // yes, he wants that
    }
  }
};

class Lessons : public Pupil, public testing::WithParamInterface<Lesson> {};

// The plain run: prepare, go to the place, obey the finger. At the end each step must be recorded
// as done and no finger may be left.
TEST_P(Lessons, LeadToTheirEnd) {
  const Lesson& lesson = GetParam();
  enterHubBefore(lesson);
  if (lesson.screen.present()) ui::openScreen(lesson.screen.text());
  goBy(lesson.taps);
  follow(lesson.steps);
  play(1);
  look("end");
  for (const std::string& step : lesson.steps) EXPECT_TRUE(checkTeachDone(step)) << step;
  EXPECT_FALSE(find("pointer"));
}
INSTANTIATE_TEST_SUITE_P(All, Lessons, testing::ValuesIn(lessons),
                         [](const auto& lesson) { return lesson.param.name; });

// After each step he turns back to the hub once, and once he closes the game.
class HastyPupil : public Lessons {
 protected:
  // Asks the client's record of the steps, which is what decides whether a finger is shown.
  static bool isDone(const Lesson& lesson) {
    return std::all_of(lesson.steps.begin(), lesson.steps.end(),
                       [](const std::string& step) { return checkTeachDone(step); });
  }
  // A step that is done must not have its node on the screen any more, save those marked
  // stillShow, which may remain.
  static void expectNothingLeftOver() {
    for (const tutorial::Step& step : tutorial::allSteps()) {
      const bool isLeftOver = !step.stillShow && checkTeachDone(step.key) && find(step.key);
      EXPECT_FALSE(isLeftOver) << step.key << " on " << currentScreen();
    }
  }
  // Runs at the start and after each return to the hub. The screen is opened again just while
  // something is left to learn, so that a finished lesson ends in the hub.
  void begin(const Lesson& lesson) {
    play(1);
    expectNothingLeftOver();
    if (lesson.screen.present() && !isDone(lesson)) ui::openScreen(lesson.screen.text());
  }
  // Goes back window by window, ten at most, or closes the game by entering the hub afresh. The
  // fresh entry also serves when the back key has not reached the hub.
  void leave(bool closesGame) {
    for (int windows = 0; !closesGame && windows < 10 && currentScreen() != "main"; ++windows) {
      engine::director().backKey();
      play(1);
    }
    if (currentScreen() != "main" || closesGame) enterHub();
  }
};

// Each step is interrupted twice. Its first tap is followed by the way back (times 0), its second
// by closing the game (times 1), and from the third on he simply continues.
TEST_P(HastyPupil, IsLedToTheEndAllTheSame) {
  const Lesson& lesson = GetParam();
  enterHubBefore(lesson);
  begin(lesson);
  std::map<std::string, int> left;
  while (!isDone(lesson)) {
    ASSERT_TRUE(until([] { return find("pointer").has_value(); }, 5)) << "lost on " << currentScreen();
    play(1.2);
    // Finds out which step the finger stands for: the first of the lesson whose node is on the
    // screen. It serves to count the visits; the tap itself still goes to the pointer.
    const auto step = std::find_if(lesson.steps.begin(), lesson.steps.end(),
                                   [](const std::string& name) { return find(name).has_value(); });
    ASSERT_NE(step, lesson.steps.end());
    tap("pointer");
    play(0.5);
    if (find("dialog_right")) tap("dialog_right");
    const int times = left[*step]++;
    // Without this bound a step whose tap changes nothing would keep the loop running for good.
    ASSERT_LT(times, 20) << *step << " leads nowhere";
    if (times > 1) continue;
    leave(times == 1);
    begin(lesson);
  }
}
// Whoever has worn an item already is not led to his first one again.
std::vector<Lesson> lessonsOfSeveralSteps() {
  std::vector<Lesson> several;
  // Lessons of one step are dropped, such as "Ranks", and so is "FirstItemToBeMade", whose last
  // step is canEquipProp.
  std::copy_if(std::begin(lessons), std::end(lessons), std::back_inserter(several), [](const Lesson& lesson) {
    return lesson.steps.size() > 1 && lesson.steps.back() != "canEquipProp";
  });
  return several;
}
INSTANTIATE_TEST_SUITE_P(All, HastyPupil, testing::ValuesIn(lessonsOfSeveralSteps()),
                         [](const auto& lesson) { return lesson.param.name; });

const Lesson explanations[] = {
    {"Handbook", {"aboutHandbook"}, [](practice::Visit&) {}, "handbook"},
    {"SkillPoints", {"SUcomplete"}, [](practice::Visit&) {}, "heroPackage", {"cell11", "skill", "train1"}},
    {"HeroesAtTheirLimit",
     {"heroExpMax"},
     [](practice::Visit& visit) {
       dress(visit.player, 8);
       // Far more experience than he can use, so that he stands at his limit when the fight ends.
       visit.player.getHero(strongest)->addExp(visit.player, 1000000);
     },
     "stageselect",
     {"stage60", "go", "hero11", "hero10", "hero9", "hero8", "hero7", "go"}}};

class Explanations : public Lessons {};

// The assistant needs no finger for them, and any tap is an answer.
TEST_P(Explanations, AreHeard) {
  // Each entry of the table names a screen, so it is opened without asking whether there is one.
  const Lesson& lesson = GetParam();
  enterHubBefore(lesson);
  ui::openScreen(lesson.screen.text());
  goBy(lesson.taps);
  // This explanation comes after a won battle, the others as soon as the taps are done.
  if (lesson.steps.front() == "heroExpMax") fightUntil("stagedone", 120);
  ASSERT_TRUE(until([] { return find("assistant").has_value(); }, 5));
  play(1);
  look(lesson.steps.front());
  expectAssistantAside(lesson.steps.front());
  // Counts as done once it is being said, before the player has answered.
  EXPECT_TRUE(checkTeachDone(lesson.steps.front()));
  if (lesson.steps.front() == "SUcomplete") {
    // A tap right after the words appear must not close them. After two more seconds the tap on an
    // empty spot below does.
    tap("train1");
    EXPECT_TRUE(find("assistant")) << "whoever trains quickly has not read it yet";
    play(2);
  }
  tap(engine::Point{400, 20});
  EXPECT_FALSE(find("assistant"));
}
INSTANTIATE_TEST_SUITE_P(All, Explanations, testing::ValuesIn(explanations),
                         [](const auto& lesson) { return lesson.param.name; });

// The finger shows the next hero where the player can see him.
TEST_F(Pupil, PicksHisFirstTeamFromAnyList) {
  // The lesson has no name here, because it is passed by hand and not as a test parameter.
  enterHubBefore({"", {"selectHero", "gotoBattle"}});
  ui::openScreen("stageselect");
  goBy({"stage60", "go"});
  ASSERT_TRUE(until([] { return find("pointer").has_value(); }));
  // He ignores the finger, turns to another list and picks hero 9 himself. The finger then has to
  // ask for the others from that list.
  goBy({"tab3", "hero9"});
  play(1);
  look("next");
  follow({"selectHero", "selectHero", "gotoBattle"});
  EXPECT_TRUE(checkTeachDone("gotoBattle"));
}

// Its words would cover a next stage that lies below the tabs.
TEST_F(Pupil, IsShownTheEliteStagesWhereTheStoryGoesOnInSight) {
  enterHubBefore({"", {"clickEliteModeButton"}, [](practice::Visit& visit) {
                    // These add to stages 1 to 60, which enterHubBefore() has already finished.
                    for (int stage = 61; stage <= 73; ++stage) setStageStars(visit.player, stage, 3);
                  }});
  ui::openScreen("stageselect");
  arrive("stageSelect");
  EXPECT_FALSE(find("clickEliteModeButton"));
  EXPECT_TRUE(find("next_stage"));
  // The page before has no next stage on it, so there the finger may appear; turning forward must
  // take it away again.
  tap("previous");
  play(1);
  EXPECT_TRUE(find("clickEliteModeButton"));
  tap("next");
  play(1);
  EXPECT_FALSE(find("clickEliteModeButton"));
}

// A full team has no place for whom the finger would show.
TEST_F(Pupil, IsShownANewHeroWhenHisTeamHasRoom) {
  enterHubBefore({"", {"addHeroToTeam"}, [](practice::Visit& visit) { visit.player.addHero(beginner); }});
  ui::openScreen("stageselect");
  // Four heroes, which leaves one place in the team.
  goBy({"stage60", "go", "hero11", "hero10", "hero9", "hero8"});
  play(1);
  EXPECT_TRUE(find("pointer"));
  // First hero 7 takes the last place, then the lists are merely switched to and fro. Building
  // them anew must not bring the finger back while the team is full.
  for (const std::vector<std::string>& taps : {std::vector<std::string>{"hero7"}, {"tab1", "tab0"}}) {
    goBy(taps);
    play(1);
    look("full");
    EXPECT_FALSE(find("pointer"));
  }
  // A second tap on hero 7 takes him out again, and with the free place the lesson can be
  // finished.
  goBy({"hero7", "tab1", "tab0"});
  follow({"addHeroToTeam"});
  EXPECT_TRUE(checkTeachDone("addHeroToTeam"));
}

TEST_F(Pupil, IsLedToHisFirstItemAgainAfterARefusal) {
  enterHubBefore({"",
                  {"gotoEquipProp", "gotoHeroDetailToEquip", "canEquipProp", "equipProp"},
                  [](practice::Visit& visit) {
                    // One item for slot 1 is in the bag, ready to be put on.
                    visit.player.addEquip(visit.player.getHero(strongest)->plannedItem(1), 1);
                  }});
  follow({"gotoEquipProp", "gotoHeroDetailToEquip", "canEquipProp"});
  // Set just before the last step, so that the refusal meets the request to put the item on and
  // none before it.
  server->mischief.refusal = "operation_not_permit";
  follow({"equipProp"});
  look("refused");
  EXPECT_FALSE(player.getHero(strongest)->hasEquipment(1));
  for (int windows = 0; windows < 6 && currentScreen() != "main"; ++windows) {
    engine::director().backKey();
    play(1);
  }
  // All four steps are shown again, although the first three had been obeyed before the refusal.
  follow({"gotoEquipProp", "gotoHeroDetailToEquip", "canEquipProp", "equipProp"});
  EXPECT_TRUE(player.getHero(strongest)->hasEquipment(1));
}

TEST_F(Pupil, IsShownTheWayAgainWhereHeTurnsBack) {
  const auto turnBack = [this] {
    engine::director().backKey();
    play(1);
  };
  enterHub();
  // Steps before this one count as done, so that the story's own lesson starts at gotoSelectStage.
  for (int id = 1; id < tutorial::findStep("gotoSelectStage")->id; ++id) setTutorialRecord(theirs(), id, 1);
  enterHub();
  follow({"gotoSelectStage", "selectStage", "gotoPrepare"});
  // One step back repeats gotoPrepare; two steps back, further down, repeat selectStage as well.
  turnBack();
  follow({"gotoPrepare"});
  turnBack();
  turnBack();
  follow({"selectStage", "gotoPrepare"});

  // A second pupil in the same test: the records are set anew, so nothing of the first part counts
  // here.
  enterHubBefore({"",
                  {"gotoEquipProp", "gotoHeroDetailToEquip", "canEquipProp", "equipProp"},
                  [](practice::Visit& visit) {
                    visit.player.addEquip(visit.player.getHero(strongest)->plannedItem(1), 1);
                  }});
  follow({"gotoEquipProp", "gotoHeroDetailToEquip", "canEquipProp"});
  turnBack();
  // His card would cover what the finger points at, so it stays where it is.
  ASSERT_TRUE(until([] { return find("canEquipProp").has_value(); }));
  play(1);
  // This tap would enlarge his card at other times. If it did so now, the step below could not be
  // followed.
  tap(engine::Point{200, 250});
  play(1);
  look("card");
  follow({"canEquipProp"});
  // Twice back leaves his page too, so the lesson resumes with the choice of the hero and not in
  // the hub.
  turnBack();
  turnBack();
  follow({"gotoHeroDetailToEquip", "canEquipProp", "equipProp"});
  EXPECT_TRUE(player.getHero(strongest)->hasEquipment(1));
}

// What somebody does on his own where a finger shows something else, or from the hub on without any.
const Lesson ownWays[] = {{"ItemInAnotherSlot",
                           {"gotoEquipProp", "gotoHeroDetailToEquip", "canEquipProp", "equipProp"},
                           [](practice::Visit& visit) {
                             // Both slots can be filled. He opens slot 2 on his own, and that must
                             // end the lesson as well as slot 1 would.
                             for (int slot : {1, 2})
                               visit.player.addEquip(visit.player.getHero(strongest)->plannedItem(slot), 2);
                           },
                           {},
                           {"pointer", "cell11", "slot2", "action"}},
                          {"ItemForAnotherHero",
                           {"gotoEquipProp", "gotoHeroDetailToEquip", "canEquipProp", "equipProp"},
                           [](practice::Visit& visit) {
                             // Heroes 10 and 11 both have an item waiting, and he turns to hero
                             // 10.
                             for (int hero : {10, strongest})
                               visit.player.addEquip(visit.player.getHero(hero)->plannedItem(1), 2);
                           },
                           {},
                           {"pointer", "cell10", "slot1", "action"}},
                          {"AnotherHeroSummoned",
                           {"SHclickHeroPackage", "SHclickHero"},
                           [](practice::Visit& visit) {
                             // Two heroes can be summoned, so he can take number 12 while number 4
                             // stays available.
                             for (int hero : {beginner, 12}) giveStonesFor(visit.player, hero, 0);
                           },
                           {},
                           {"pointer", "cell12", "dialog_right", "hero_card"}},
                          {"SkillOfAnotherHero",
                           {"SUclickHeroPackage", "SUclickHero", "SUclickSkillButton", "SUclickLevelup"},
                           [](practice::Visit&) {},
                           "heroPackage",
                           {"cell10", "skill", "train1"}}};

class OwnWays : public Lessons {};

// He goes his own way and does not follow the steps to the end. They must all be recorded as done
// nevertheless, and back in the hub no finger may start the lesson over.
TEST_P(OwnWays, EndTheLessonToo) {
  const Lesson& lesson = GetParam();
  enterHubBefore(lesson);
  if (lesson.screen.present()) ui::openScreen(lesson.screen.text());
  goBy(lesson.taps);
  play(2);
  look("done");
  for (const std::string& step : lesson.steps) EXPECT_TRUE(checkTeachDone(step)) << step;
  for (int windows = 0; windows < 6 && currentScreen() != "main"; ++windows) {
    engine::director().backKey();
    play(1);
  }
  play(2);
  look("hub");
  EXPECT_FALSE(find("pointer"));
}
INSTANTIATE_TEST_SUITE_P(All, OwnWays, testing::ValuesIn(ownWays),
                         [](const auto& lesson) { return lesson.param.name; });

// A pair of lessons that are both open in the hub. The finger points at shown while the player
// goes to the place of visited by himself; screen and arguments are what openScreen() needs to
// take him there.
struct Visited {
  const char* name;
  std::string shown;    // the step that points elsewhere on the hub
  std::string visited;  // and that of the place where he goes
  const char* screen;
  Value arguments = {};
};
// Keeps failure messages readable, as for Lesson.
void PrintTo(const Visited& visited, std::ostream* out) {
  *out << visited.name;
}

class VisitedPlace : public Pupil, public testing::WithParamInterface<Visited> {};

TEST_P(VisitedPlace, IsNotAnnouncedLater) {
  const Visited& visit = GetParam();
  enterHubBefore({"", {visit.shown, visit.visited}, [](practice::Visit& visit) {
                    // All merchants are invited in each case, because the function cannot capture
                    // which case it is.
                    for (int merchant : {2, 3}) practice::inviteMerchant(visit, merchant);
                    practice::inviteStarTrader(visit);
                  }});
  // Makes sure that the finger is really busy with the other lesson before he leaves.
  ASSERT_TRUE(until([&] { return find(visit.shown).has_value(); }));
  ui::openScreen(visit.screen, visit.arguments);
  ASSERT_TRUE(until([] { return currentScreen() != "main"; }));
  play(1);
  engine::director().backKey();
  arrive("main");
  // The visit alone settles this lesson, though no finger ever led there, while the other one is
  // still waiting and can be followed.
  EXPECT_TRUE(checkTeachDone(visit.visited));
  follow({visit.shown});
  EXPECT_TRUE(checkTeachDone(visit.shown));
}
INSTANTIATE_TEST_SUITE_P(All, VisitedPlace,
                         testing::Values(Visited{"Shop", "openpvp", "openShop", "shop"},
                                         Visited{"Goblin", "openSoSpecialShop", "openSpecialShop", "shop",
                                                 Value::record({{"id", 2}})},
                                         Visited{"Trials", "openStarshop", "openExercise", "exercise",
                                                 Value::record({{"type", "equip"}})},
                                         Visited{"EliteStages", "openpvp", "clickEliteModeButton",
                                                 "stageselect", Value::record({{"mode", "elite"}})}),
                         [](const auto& visited) { return visited.param.name; });

// Writes one treasure straight into the stored account, with one guard for each team in the list:
// {22, 23} gives two. The level replaces the 41 from enterHubBefore().
void findTreasure(practice::Visit& visit, int kind, std::initializer_list<int> guards) {
  visit.player.record()["_level"] = 70;
  Message excavation = visit.account.stored["_excavation"].makeRecord();
  Message treasure = excavation["_mines"].add();
  // Names the treasure by the same number that it gets as _id below.
  excavation["_found"] = 1;
  treasure["_id"] = 1;
  treasure["_kind"] = kind;
  treasure["_since"] = visit.now();
  for (int team : guards) treasure["_guards"].add()["_team"] = team;
}

const Lesson treasures[] = {
    {"Two",
     {"clickExcavatePoint2"},
     [](practice::Visit& visit) {
       // Two guards here and three in the next entry, matching the number at the end of each
       // step's key.
       findTreasure(visit, 5, {22, 23});
     }},
    {"Three",
     {"clickExcavatePoint3"},
     [](practice::Visit& visit) {
       findTreasure(visit, 6, {28, 29, 30});
     }},
};

class Guards : public Lessons {};

// An arrow leads to the first of several guards until the player has once looked at them.
TEST_P(Guards, AreMarkedOnce) {
  // The step is reset here, so the first visit to the mines shows the arrow.
  enterHubBefore(GetParam());
  ui::openMines({});
  arrive("excavatemap");
  play(1);
  look("marked");
  EXPECT_TRUE(find("pointer"));
  // Looking at the first guard is enough: the step is done when his window opens, without a
  // battle.
  tap("defense_point_1");
  ASSERT_TRUE(until([] { return find("go_battle_button").has_value(); }, 3));
  EXPECT_TRUE(checkTeachDone(GetParam().steps.front()));

  waitAndTap("close_button");
  play(1);
  engine::director().backKey();
  arrive("main");
  // A second visit to the same treasure, which must now come without an arrow.
  ui::openMines({});
  arrive("excavatemap");
  EXPECT_FALSE(find("pointer"));
}
INSTANTIATE_TEST_SUITE_P(All, Guards, testing::ValuesIn(treasures),
                         [](const auto& lesson) { return lesson.param.name; });

}  // namespace
}  // namespace qv
