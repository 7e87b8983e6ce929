#include <algorithm>
#include <set>

#include "assistant.h"
#include "core/datatable.h"
#include "core/localstring.h"
#include "core/text.h"
#include "engine/director.h"
#include "event/event.h"
#include "host/preferences.h"
#include "net/request.h"
#include "player/account.h"
#include "player/dailycounts.h"
#include "player/dailyjobs.h"
#include "player/playerlimit.h"
#include "player/stages.h"
#include "road.h"
#include "screens/tutorial/steptable.h"
#include "tables/stages.h"
#include "ui/guide.h"
#include "ui/openscreen.h"
#include "ui/popwindow.h"

namespace qv {
namespace {

// Somebody who plays for the first time and does only what he is shown: he taps where the finger points,
// reads what is said to him and looks at what he is given.
class Newcomer : public Road {
 protected:
  Newcomer() { guided = true; }

  // The lesson whose finger is on the screen.
  static std::string lesson() {
    if (!find("pointer")) return "";
    for (const tutorial::Step& step : tutorial::allSteps()) {
      if (find(step.key)) return step.key;
    }
    return "";
  }

  void goOn() {
    const std::string screen = currentScreen();
    // The team's new level lies over the finger.
    if (screen == "stagedone" && find("close")) return tap("close");
    for (const char* mark :
         {"tryAgain", "announcement", "storyBg", "dialog_ok", "pointer", "ok", "next", "hero_card"}) {
      if (!find(mark)) continue;
      if (find("_5v5UseSkill") && mark == std::string("pointer"))
        explained.push_back(find("assistant").has_value());
      return tap(mark);
    }
    // He has learnt to lead his heroes on, and looks at his cards.
    if (screen == "battle") return tap(Point{700, 256});
    if (screen != "main" && screen != "stageSelect") tap(Point{400, 240});
  }

  std::vector<bool> explained;  // whether each finger of the opening battle came with words

  // What points at a lesson or speaks of it leaves with it.
  static void expectNothingLeftOver() {
    if (!guideHooks().teach) return;
    for (const tutorial::Step& step : tutorial::allSteps()) {
      const bool isLeftOver = !step.stillShow && checkTeachDone(step.key) && find(step.key);
      EXPECT_FALSE(isLeftOver) << step.key << " on " << currentScreen();
    }
  }

  // Follows the lessons until that one is done, and hears of each new one before he follows it.
  void followLessons(const char* end, const std::function<void(const std::string& lesson)>& meet) {
    std::string last;
    constexpr int patience = 90;  // taps without a new lesson; a fight takes some
    for (int lost = 0; lost < patience; ++lost) {
      play(0.7);
      expectNothingLeftOver();
      const std::string now = lesson();
      if (!now.empty() && now != last) {
        meet(now);
        last = now;
        lost = 0;
        if (lesson() != now) continue;
      }
      if (guideHooks().teach && checkTeachDone(end)) return;
      goOn();
    }
    look("lost");
    FAIL() << "nothing on the screen " << currentScreen() << " tells where to go after " << last
           << ". After his first victory a hero needs the level for something that stage 1 drops.";
  }
};

TEST_F(Newcomer, IsLedThroughHisFirstHour) {
  start();
  arrive("serverlogin");
  tap("entergame");
  std::set<std::string> strikers;
  ListenEvent("ult_skill_touch", [&](const EventArguments& hero) { strikers.insert(hero[1].text()); });
  std::vector<std::string> lessons;
  followLessons("backToStageSelect", [&](const std::string& lesson) {
    lessons.push_back(lesson);
    look(lesson);
    expectAssistantAside(lesson);
    // Each of the great heroes has had his turn in the opening battle, though some are ready at once.
    if (lesson == "FTintoMain") {
      EXPECT_EQ(strikers, (std::set<std::string>{"CM", "ES", "Sniper", "Vare", "Zeus"}))
          << "Whoever is missing falls before his big blow: give him more health in openingbattle.cpp.";
    }
  });
  EXPECT_EQ(lessons, (std::vector<std::string>{
                         "_5v5UseSkill",   "FTintoMain",          "FTBronzeOpen",    "FTBronzeOne",
                         "FTBronzeClose",  "FTGoldOpen",          "FTGoldOne",       "FTGoldClose",
                         "FTbackToMain",   "gotoSelectStage",     "selectStage",     "gotoPrepare",
                         "selectHero",     "gotoBattle",          "nextWave",        "useSkill",
                         "clickNextStage", "openShortcutToEquip", "gotoEquipProp",   "gotoHeroDetailToEquip",
                         "canEquipProp",   "equipProp",           "closeHeroDetail", "backToStageSelect"}));
  EXPECT_EQ(getStageStar(player, 1), 3)
      << "Nobody should fall in his first fight: choose easier monsters for it in tools/battletables/foes.py.";
  ASSERT_GT(explained.size(), 4u);
  for (size_t finger = 0; finger < explained.size(); ++finger) EXPECT_EQ(explained[finger], finger < 2);
}

// While somebody speaks, a tap would only read on.
TEST_F(Newcomer, SkipsTheOpeningBattleWhereverHeSeesThatHeCan) {
  start();
  arrive("serverlogin");
  tap("entergame");
  const auto spokenTo = [] { return find("storyBg").has_value(); };
  for (int taps = 0; taps < 30 && lesson() != "_5v5UseSkill"; ++taps) {
    until([&] { return spokenTo() || lesson() == "_5v5UseSkill"; });
    EXPECT_FALSE(spokenTo() && find("skip"));
    if (spokenTo()) tap("storyBg");
  }
  tap("skip");
  arrive("main");
}

// Whatever he is about to do, the line or the client is gone, and he takes up where he was.
class UnluckyNewcomer : public Newcomer {
 protected:
  void followLessonsWith(const std::function<void()>& mishap) {
    start();
    arrive("serverlogin");
    tap("entergame");
    std::set<std::string> met;
    followLessons("equipProp", [&](const std::string& lesson) {
      EXPECT_TRUE(lesson != "gotoSelectStage" || getStageStar(player, 1) == 0) << "he has won there";
      if (met.insert(lesson).second) mishap();
    });
    EXPECT_GT(getStageStar(player, 1), 0);
  }
  void startAgain() {
    start();
    arrive("serverlogin");
    tap("entergame");
    play(3);
  }
  // The server is away while he does what the lesson asks.
  void tapInVain() {
    loseServer();
    goOn();
    play(1);
    returnServer();
  }
};

TEST_F(UnluckyNewcomer, FindsHisWayAfterARestartAtEachLesson) {
  followLessonsWith([&] { startAgain(); });
}

TEST_F(UnluckyNewcomer, GoesOnWhenTheServerWasAwayAtEachLesson) {
  followLessonsWith([&] { tapInVain(); });
}

TEST_F(UnluckyNewcomer, GoesOnWhenAnAnswerIsLostAtEachLesson) {
  followLessonsWith([&] { server->mischief.drop = 1; });
}

TEST_F(UnluckyNewcomer, FindsHisWayAfterACrashWithoutALineAtEachLesson) {
  followLessonsWith([&] {
    tapInVain();
    startAgain();
  });
}

// Only the lesson's button reacts in the hub and in the tavern, so nobody may lose sight of it.
TEST_F(Newcomer, IsLedOnAfterASlipAndARefusal) {
  enterHub();
  followLessons("FTbackToMain", [&](const std::string& lesson) {
    if (lesson == "FTintoMain") {
      const auto target = find("pointer").value();
      const Point center{target.x + target.width / 2, target.y + target.height / 2};
      drag(center - Point{12, 0}, center + Point{12, 0});
      play(1.5);
      EXPECT_TRUE(find("pointer"));
    }
    if (lesson.ends_with("One")) server->mischief.refusal = "operation_not_permit";
  });
  arrive("main");
  EXPECT_TRUE(until([&] { return lesson() == "gotoSelectStage"; }));
}

// At this level two jobs of a day bring three levels, what they open and new lessons.
class GrowingTeam : public Newcomer {
 protected:
  static int eliteLevel() { return playerlimit::getAreaUnlockLevel("Elite"); }
  void enterHubAtLevel(int level) {
    enterHub();
    for (const tutorial::Step& step : tutorial::allSteps()) {
      const bool known = step.id <= tutorial::findStep("backToStageSelect")->id || step.key == "useSkill" ||
                         step.key == "nextWave" || step.key == "_5v5UseSkill" || step.key == "_5v5Anim" ||
                         step.key == "autoBattle";
      if (known) setTutorialRecord(theirs(), step.id, step.count);
    }
    host::preferences().setFlag("OpeningMain", true);
    theirs().record()["_level"] = level;
    for (int stage = 1; stage <= 17; ++stage) setStageStars(theirs(), stage, 3);
    enterHub();
    increaseDailyjobCount(theirs(), "FarmPVEStage", lookupDataTable("Todolist", "Task Target", 4).integer(),
                          0);
    enterHub();
  }

  // What lies open at each moment, until nothing does.
  using News = std::vector<std::string>;
  News readNews() {
    News read;
    do {
      play(3);
      look("moment");
      std::string open;
      if (find("ok") || ui::getPopWindow("repeatRewardWindow")) open += "reward";
      if (shows(T(LSTR("ANNOUNCE.TEAM_RATING_")))) open += "level";
      if (find("announcement")) open += "opening";
      read.push_back(open);
      if (!open.empty()) engine::director().backKey();
    } while (!read.back().empty() && read.size() < 10);
    return read;
  }
};

TEST_F(GrowingTeam, ReadsWhatItHasEarnedThenItsLevelThenWhatThatOpens) {
  enterHubAtLevel(eliteLevel() - 2);
  ui::openScreen("dailyTask");
  play(1);
  tap("task0_4");
  EXPECT_EQ(readNews(), (News{"reward", "level", "opening", "opening", ""}));
}

TEST_F(GrowingTeam, ReadsInTheSameOrderAfterASweep) {
  enterHubAtLevel(eliteLevel() - 1);
  theirs().record()["_exp"] = static_cast<int>(theirs().getMaxExp()) - 1;
  theirs().addEquip(390, 5);  // tickets
  setTutorialRecord(theirs(), tutorial::findStep("unlockSkillUpgrade")->id, 1);
  enterHub();
  ui::openScreen("stagedetail", Value::record({{"stage", 1}}));
  arrive("stageDetail");
  tap("sweep_once");
  EXPECT_EQ(readNews(), (News{"reward", "level", "opening", ""}));
}

// He sees his victory first, and misses nothing though he is in a hurry to go on.
TEST_F(GrowingTeam, ReadsInTheSameOrderAfterAVictory) {
  enterHubAtLevel(eliteLevel() - 1);
  theirs().record()["_exp"] = static_cast<int>(theirs().getMaxExp()) - 1;
  for (int hero : {2, 3, 5, 9}) theirs().addHero(hero);
  for (const HeroPtr& hero : theirs().ownHeroes()) hero->data["_level"] = 60;
  setTutorialRecord(theirs(), tutorial::findStep("unlockSkillUpgrade")->id, 1);
  enterHub();
  constexpr int whereOneJoins = 18;
  ui::openScreen("stagedetail", Value::record({{"stage", whereOneJoins}}));
  arrive("stageDetail");
  tap("go");
  arrive("battlePrepare");
  for (const HeroPtr& hero : player.ownHeroes()) tap("hero" + std::to_string(hero->tid()));
  play(0.5);
  tap("go");
  fightUntil("stagedone", 300);
  ASSERT_TRUE(until([] { return find("next").has_value(); }));
  play(0.3);
  look("victory");
  const auto shown = stageProfile(whereOneJoins)->rewards;
  EXPECT_TRUE(find("loot" + std::to_string(shown.size() - std::ranges::count(shown, 0))));
  EXPECT_FALSE(find("ok") || find("close")) << "told too early";
  for (int click = 0; click < 2; ++click) tap("next");
  EXPECT_EQ(currentScreen(), "stagedone");
  EXPECT_EQ(readNews(), (News{"reward", "level", "opening", ""}));
  EXPECT_NE(currentScreen(), "stagedone");
}

TEST_F(GrowingTeam, ReadsOneAnnouncementAfterTheOther) {
  enterHubAtLevel(eliteLevel() - 2);
  const std::vector<std::string> novelties = {"unlockpvp", "unlockEliteMode", "unlockGuild"};
  for (const std::string& step : novelties) {
    teach(step);
    EXPECT_TRUE(endTeach(step)) << "told " << step;
  }
  for (const std::string& step : novelties) {
    play(0.5);
    ASSERT_TRUE(find("announcement")) << "before " << step;
    look(step);
    tap("announcement");
  }
  play(0.5);
  EXPECT_FALSE(find("announcement"));
}

TEST_F(GrowingTeam, HearsOneVoiceAtATime) {
  const auto lessonsSeen = [] {
    std::vector<std::string> seen;
    for (const tutorial::Step& step : tutorial::allSteps()) {
      if (find(step.key)) seen.push_back(step.key);
    }
    return seen;
  };
  using Steps = std::vector<std::string>;
  enterHubAtLevel(eliteLevel() + 1);
  tap("pve");
  arrive("stageSelect");
  EXPECT_EQ(lessonsSeen(), Steps{"clickEliteModeButton"});
  FireEvent("WinBackToSelect", {18});
  play(0.5);
  look("story");
  ASSERT_TRUE(find("storyBg"));
  EXPECT_EQ(lessonsSeen(), Steps());
  while (find("storyBg")) tap("storyBg");
  play(0.5);
  // She finds a place beside the words of the stage's page, and says it once.
  tap("stage18");
  arrive("stageDetail");
  EXPECT_EQ(lessonsSeen(), Steps{"SUopenShortcut"});
  EXPECT_TRUE(find("assistant"));
  tap("back");
  arrive("stageSelect");
  tap("pointer");
  play(1);
  look("elite");
  EXPECT_EQ(lessonsSeen(), Steps{"SUopenShortcut"});
  EXPECT_FALSE(find("assistant"));
}

}  // namespace
}  // namespace qv
