// Stories: told in the middle of a battle, which waits for them, and once on a device.
#include <gtest/gtest.h>

#include <set>

#include "battle/engine.h"
#include "core/datatable.h"
#include "core/localstring.h"
#include "core/text.h"
#include "engine/director.h"
#include "event/event.h"
#include "host/preferences.h"
#include "screens/battle/practicebattle.h"
#include "screens/roomforwords.h"
#include "screens/story/storylayer.h"
#include "support/touches.h"
#include "tables/units.h"

namespace qv::ui {
namespace {

// Runs a real practice battle under the stories and notes the name of each story whose end is
// announced.
class StoryTest : public testing::Test {
 protected:
  StoryTest() {
    ListenEvent(
        "StoryEnd", [this](const EventArguments& story) { ended.push_back(story[0].text()); }, scope);
    const battle::BattleSetup setup = practiceSetup(1, 5);
    preparePracticePlayer(setup);
    battle = startBattle(setup, {.practice = true});
    // Half a second of play, so that the battle is under way before a story opens.
    frames(30);
  }

  // Battle and director are stepped side by side, since a story must hold the first while the
  // second goes on.
  void frames(int count) {
    for (int i = 0; i < count; ++i) {
      battle->update(1.0 / 60);
      engine::director().step(1.0 / 60);
    }
  }
  // The battle goes on.
  bool moves() {
    // Compares the simulation's ticks across 60 frames. Asking therefore costs a second of play
    // whenever nothing holds the battle.
    const auto ticks = battle->simulation().ticks;
    frames(60);
    return battle->simulation().ticks > ticks;
  }

  TestDevice device;
  std::vector<std::string> ended;
  // Declared after `ended` and so destroyed before it, as the listener writes into that vector.
  EventScope scope;
  std::shared_ptr<BattleScene> battle;
};

TEST_F(StoryTest, TheBattleWaitsUntilItIsReadToItsEnd) {
  const size_t lines = findStory("Stage1Wave3").lines.size();
  ASSERT_GT(lines, 1u);
  showStory("Stage1Wave3");
  for (size_t line = 0; line < lines; ++line) {
    // The battle must stand still before each line is read. One tap or back key reads one line, so
    // the story closes with the last round of the loop and not earlier.
    EXPECT_FALSE(moves()) << line;
    // Where the switch for automatic fights lies; the back key reads on as well.
    if (line % 2) {
      engine::director().backKey();
    } else {
      tapScreen(734, 60);
    }
  }
  EXPECT_EQ(ended, std::vector<std::string>{"Stage1Wave3"});
  // The taps landed on the switch's place, so this shows that the story kept them from the battle
  // beneath.
  EXPECT_FALSE(battle->autoCombat());
  EXPECT_TRUE(moves());

  // Once told, never again; unknown ones not at all.
  showStory("Stage1Wave3");
  showStory("Stage1Wave1");
  EXPECT_TRUE(moves());
}

TEST_F(StoryTest, ANewOneEndsTheOneThatIsOpen) {
  showStory("Stage1Wave3");
  // An unknown name leaves the open story alone and announces no end.
  showStory("nothing");
  EXPECT_TRUE(ended.empty());
  showStory("Stage2Wave3");
  EXPECT_EQ(ended, std::vector<std::string>{"Stage1Wave3"});
  EXPECT_FALSE(moves());
}

// Everybody who speaks is there, with a name and a picture.
TEST(StoryTable, NamesSpeakersWhoAreThere) {
  const TestDevice device;
  const auto table = getDataTable("story");
  const auto waves = getDataTable("Battle");
  std::set<std::string> names;
  for (const DataRow* row : table->rows()) names.insert(row->text("Story"));
  EXPECT_FALSE(names.empty());
  for (const std::string& name : names) {
    SCOPED_TRACE(name);
    int stage = 0, wave = 0;
    // Both numbers must be read: "Stage1Wave3" gives stage 1 and wave 3, while a name that starts
    // with "_5v5" fails at its first letter and counts as told outside a wave.
    const bool inBattle = std::sscanf(name.c_str(), "Stage%dWave%d", &stage, &wave) == 2;
    const Story story = findStory(name);
    // The opening battle speaks each time.
    EXPECT_EQ(story.showOnce, !name.starts_with("_5v5"));
    EXPECT_GE(story.lines.size(), 1u);
    EXPECT_LE(story.lines.size(), 4u);
    for (const StoryLine& line : story.lines) {
      EXPECT_FALSE(line.text.empty());
      // Within a wave, monsters speak on the right and the player's side on the left. Outside, the
      // side is left open.
      EXPECT_TRUE(!inBattle || line.onTheRight == (line.monsterIndex > 0));
      if (line.monsterIndex) {
        // Stage and wave are needed to find the monster's row, so the test can't go on without
        // them.
        ASSERT_TRUE(inBattle);
        const DataRow* row = waves->row(stage, wave);
        ASSERT_TRUE(row);
        const std::string monster = "Monster " + std::to_string(line.monsterIndex) + " ID";
        const auto unit = unitProfile(row->integer(monster));
        ASSERT_TRUE(unit);
        // Those without a large picture of their own bring one that is theirs.
        EXPECT_EQ(line.icon, unit->iconName.empty() ? "UI/portrait/dialogue_portrait_" +
                                                          std::to_string(row->integer(monster)) + ".png"
                                                    : "");
      } else if (line.playIndex) {
        EXPECT_TRUE(inBattle);
      } else {
        // A speaker who is neither a monster nor one of the player's team has nobody to borrow
        // from and must bring both name and picture.
        EXPECT_FALSE(line.name.empty() || line.icon.empty());
      }
    }
  }
}

// The wave's first enemy is a hero whom the player may own, too.
TEST(StoryTable, NobodyTalksToHimself) {
  const TestDevice device;
  const Story story = findStory("Stage1Wave3");
  battle::BattleSetup setup = practiceSetup(1);
  setup.wave = 3;
  const int enemy = getDataTable("Battle")->row(1, 3)->integer("Monster 1 ID");
  const auto speaker = [&](const std::vector<int>& team) {
    // Only the size of the team and the tids change from call to call; the rest of the setup
    // stays, and each call fights with an engine of its own.
    setup.heroes.resize(team.size());
    for (size_t place = 0; place < team.size(); ++place) setup.heroes[place].tid = team[place];
    battle::BattleEngine fight;
    fight.enter(setup);
    EXPECT_EQ(speakerOf(story, story.lines[0], fight)->tid, enemy);
    return speakerOf(story, story.lines[1], fight)->tid;
  };
  constexpr int archer = 2, shield = 1;
  // The shield answers although he stands second, so the place in the team doesn't decide. In the
  // next case the enemy's double stands first and is passed over for the archer.
  EXPECT_EQ(speaker({archer, shield}), shield);
  EXPECT_EQ(speaker({enemy, archer}), archer);
  // With nobody else in the team the double has to answer after all.
  EXPECT_EQ(speaker({enemy}), enemy);
}

// A strong team may have struck him down before the story begins.
TEST(StoryTable, AFallenEnemyKeepsHisWords) {
  const TestDevice device;
  battle::BattleSetup setup = practiceSetup(30);
  setup.wave = 3;
  battle::BattleEngine fight;
  fight.enter(setup);
  const Story story = findStory("Stage30Wave3");
  const battle::Unit* thrower = speakerOf(story, story.lines[0], fight);
  ASSERT_TRUE(thrower);
  fight.getUnitByIndex(1, battle::emCampEnemy)->die();
  EXPECT_FALSE(thrower->isAlive());
  // The same pointer is expected: the fallen unit stays in the engine and is still found by his
  // line.
  EXPECT_EQ(speakerOf(story, story.lines[0], fight), thrower);
}

}  // namespace

TEST_F(RoomForWords, Story) {
  check([] {
    const DataRow* longest = nullptr;
    double width = 0;
    for (const DataRow* row : getDataTable("story")->rows()) {
      const std::string text = T(LSTR(row->text("text")));
      // Three lines leave the speaker's name free.
      EXPECT_LE(engine::measureText(text, "", 22, 600).height, 3.1 * engine::measureText("A", "", 22).height)
          << text;
      // Measured without a limit of width, so the text counts as one line and the widest can be
      // told.
      const double present = engine::measureText(text, "", 22).width;
      if (present > width) width = present, longest = row;
    }
    ASSERT_TRUE(longest);
    // Takes back the mark of having been told, as a marked story would not open again.
    host::preferences().setFlag(longest->text("Story"), false);
    showStory(longest->text("Story"));
    // Lines are counted from 1, so a line with Entry 3 needs two taps and the first needs none.
    for (int line = 1; line < longest->integer("Entry"); ++line) tapScreen(400, 240);
  });
}

}  // namespace qv::ui
