// Somebody who taps again before the server has answered pays once, and only what he was asked for.
#include "engine/director.h"
#include "net/request.h"
#include "player/account.h"
#include "player/dailycounts.h"
#include "player/localnotify.h"
#include "player/shops.h"
#include "player/stages.h"
#include "player/tavern.h"
#include "road.h"
#include "tables/stages.h"
#include "ui/handydialog.h"
#include "ui/openscreen.h"
#include "view/sound.h"

namespace qv {
namespace {

// What he does, as somebody who has come far, and what it costs him in all.
struct Haste {
  const char* name;
  // What the server's purse must have lost when all is done, however often he tapped.
  int diamonds;
  // Leads from the hub to the place where the button can be tapped.
  std::function<void()> open;
  const char* button;
  const char* agree = "dialog_right";        // "" when nobody asks
  std::function<void(Player&)> before = {};  // of the server's player
  std::function<void()> between = {};        // before he taps the button again
};

void openStage(int stage) {
  ui::openScreen("stagedetail", Value::record({{"stage", stage}}));
}

// Taps everything that costs something a second time while the first answer is still on its way.
// enterRich prepares a wealthy player on the server, with the case's own change on top, and ask()
// makes one try: the button, then the agreement if one is asked for. One table drives the first
// test; the other two check double clicks on switches that cost nothing.
class HastyRoad : public Road {
 protected:
  void enterRich(const std::function<void(Player&)>& before) {
    enterHub();
    Player& rich = theirs();
    rich.record()["_level"] = 60;
    rich.setRechargeSum(1000000);
    setName(rich, "Ludmilla");
    for (int stage = 1; stage <= 120; ++stage) setStageStars(rich, stage, 3);
    setStageStars(rich, 10001, 3);
    for (const char* coin : {"gold", "diamond"}) rich.addPoint(coin, 1000000);
    // Runs last, so that a case can undo what was just set up: withoutName takes the name away
    // again.
    if (before) before(rich);
    enterHub();
  }
  // One try; whether he was asked.
  bool ask(const Haste& haste) {
    // After the first try the button may be gone. Then nothing is tapped, and only a question that
    // is still open could make this true.
    if (find(haste.button)) tap(haste.button);
    play(0.25);
    if (!*haste.agree || !find(haste.agree)) return false;
    tap(haste.agree);
    play(0.25);
    return true;
  }
};

TEST_F(HastyRoad, PaysOnceWhateverHeTaps) {
  const auto withoutVitality = [](Player& who) {
    who.record()["_vitality"]["_current"] = 0;
    // The stamp of now leaves no time in which vitality could have grown back, so the case starts
    // at 0.
    who.record()["_vitality"]["_lastchange"] = who.now();
  };
  const auto withoutAttempts = [](Player& who) {
    // Uses up the whole daily limit of the stage, which is when more attempts can be bought.
    addStageLimit(who, 10001, stageProfile(10001)->dailyLimit);
  };
  const auto withoutSkillPoints = [](Player& who) {
    who.getHero(1)->data["_level"] = 30;
    who.record()["_skill_level_up"]["_skill_levelup_chance"] = 0;
    who.record()["_skill_level_up"]["_skill_levelup_cd"] = who.now();
  };
  const auto withoutFreeWords = [](Player& who) {
    // With no free words left today, the next one has to be paid for.
    who.record()["_chat"]["_world_chat_times"] = 0;
    who.record()["_chat"]["_last_reset_world_chat_time"] = who.now();
  };
  const auto withoutName = [](Player& who) { setName(who, ""); };
  const auto write = [this] {
    tap("worldEdit");
    type("Hello");
  };
  const auto openChat = [this, write] {
    tap("chat");
    play(1);
    write();
  };
  const auto openBoxes = [this] {
    ui::openScreen("activity");
    play(2);
    tap("ChristmasActivity1");
    play(1);
    tap("mGiftPackageBtn1");
    // The boxes take a while to open, up to 8. Then the back key closes the reward, and the button
    // for three more can be reached.
    ASSERT_TRUE(until([] { return find("reward_label").has_value(); }, 8));
    engine::director().backKey();
  };
  const auto openTavern = [this] {
    ui::openScreen("tavern");
    arrive("tavern");
    tap("gold_check");
  };
  // His heroes rest after a fight.
  const auto openArena = [this] {
    // Two visits: during the first the server notes a fight as just over, and the second, which
    // stays, finds the heroes resting.
    for (bool rests : {false, true}) {
      tap("pvp");
      arrive("pvp");
      if (rests) return;
      server->accounts.find("newcomer")->stored["_arena"]["_last_fight"] = theirs().now();
      tap("back");
      arrive("main");
    }
  };
  const auto openSkills = [] {
    ui::openScreen("herodetail", Value::record({{"hero", 1}, {"mode", "skill"}}));
  };
  // The price of the first purchase, read from the table, so the cases follow when it changes.
  const auto price = [](ColumnName kind) { return gradientPrice(kind, 1).value(); };
  const Haste all[] = {
      {"vitality", price("Vitality"), [] { openStage(7); }, "go", "dialog_right", withoutVitality},
      {"vitality for a sweep", price("Vitality"), [] { openStage(7); }, "sweep_once", "dialog_right",
       withoutVitality},
      {"elite attempts", price("Elite Reset"), [] { openStage(10001); }, "purchase", "dialog_right",
       withoutAttempts},
      {"a sweep", 1, [] { openStage(7); }, "sweep_once"},
      {"the goblin merchant", price("Summon Special Shop"), [] {}, "sshop"},
      {"the first name", 0, [] { ui::openScreen("bename"); }, "ok", "", withoutName, [this] { tap("roll"); }},
      {"new goods", price("Shop 1 Refresh"),
       [] {
         ui::openScreen("shop", Value::record({{"id", "1"}}));
       },
       "refresh"},
      {"the golden hand", price("Midas"), [] { openGoldenHand(); }, "use_button", ""},
      {"more of the golden hand", price("Midas"), [] { openGoldenHand(); }, "multi_use", "right_button"},
      {"three more boxes", 100, openBoxes, "mResetBtn"},
      {"skill points", price("Skill Upgrade Reset"), openSkills, "train1", "dialog_right",
       withoutSkillPoints},
      {"a word to the world", 5, openChat, "sendChat", "dialog_right", withoutFreeWords, write},
      {"ten draws", getTavernCost("gold", true).number, openTavern, "gold_ten_buy", ""},
      {"a rest", 50, openArena, "changeEnemy"},
  };
  for (const Haste& haste : all) {
    SCOPED_TRACE(haste.name);
    // The entry and the opening of the window are answered at once. Only the taps that matter are
    // slowed down below.
    server->mischief.delay = 0;
    enterRich(haste.before);
    // Buttons of the hub may lie beyond the right edge.
    if (!find(haste.button)) drag({700, 200}, {100, 200});
    haste.open();
    play(2);
    ASSERT_TRUE(find(haste.button));
    // Measured after enterRich has filled the purse and the window is open, so that the difference
    // is only what the taps cost.
    const std::int64_t purse = theirs().rmb();
    // Longer than both tries together: 0.25 after the first request and 0.25 for the second tap
    // make 0.5, so that tap falls before the answer.
    server->mischief.delay = 0.9;
    EXPECT_EQ(ask(haste), *haste.agree != 0);
    EXPECT_TRUE(isPaying());
    // A second word has to be written before it can be sent, and a second name rolled, or the
    // repeated tap would prove nothing.
    if (haste.between) haste.between();
    EXPECT_FALSE(ask(haste)) << "asked again before the answer";
    look(haste.name);
    ASSERT_TRUE(until([] { return openRequests() == 0; }));
    play(2);
    // For the boxes this is 100; a second payment would make it 200.
    EXPECT_EQ(purse - theirs().rmb(), haste.diamonds);
    EXPECT_EQ(differencesFromServer(), "");
    EXPECT_FALSE(find("dialog_ok")) << "an error after a success";
  }
}

TEST_F(HastyRoad, SlidesTheShortcutsOnceByADoubleClick) {
  enterHub();
  // The first double click hides "up" and the next brings it back. If both clicks counted, they
  // would cancel each other and the state would not change from round to round.
  for (const bool opens : {false, true}) {
    tapTwice("down");
    EXPECT_EQ(find("up").has_value(), opens);
  }
}

TEST_F(HastyRoad, TurnsSoundAndRemindersOnceByADoubleClick) {
  enterHub();
  ui::openScreen("notification");
  play(1);
  // A switch turned twice would end where it began, so the changed state shows that one click
  // counted.
  tapTwice("sound");
  EXPECT_FALSE(getSoundSwitch());
  tapTwice("switch_open_1");
  EXPECT_FALSE(localnotify::getSwitch(1));
  // The button has another name in each state, so turning the reminder on again is done by the
  // other one.
  tapTwice("switch_close_1");
  EXPECT_TRUE(localnotify::getSwitch(1));
}

}  // namespace
}  // namespace qv
