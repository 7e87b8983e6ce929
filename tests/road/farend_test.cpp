// Whoever has everything reads that he has, and is sent nowhere for more.
#include "player/stages.h"
#include "road.h"
#include "tables/stages.h"
#include "ui/handydialog.h"
#include "ui/openscreen.h"
#include "ui/popwindow.h"

namespace qv {
namespace {

// Raises a player to the end of his progress and reads in each window that nothing is left to gain
// there. enterAtTheEnd writes to the server's player and enters the hub a second time, so the
// client starts from the raised record. After that the tests tap or open windows, let time pass
// with play, and compare what is shown with the expected sentence.
class FarEnd : public Road {
 protected:
  void enterAtTheEnd() {
    enterHub();
    Player& who = theirs();
    Message record = who.record();
    record["_level"] = 80;
    record["_recharge_sum"] = 200000;
    record["_rmb"] = 100000;
    record["_vitality"]["_todaybuy"] = 18;
    // The day's count stands beside the time of its last change. With the stamp at now, the 18
    // belongs to today, which is what the "18x today" below is read from.
    record["_vitality"]["_lastbuy"] = who.now();
    record["_usermidas"]["_today_times"] = 80;
    record["_usermidas"]["_last_change"] = who.now();
    Message hero = who.getHero(1)->data;
    hero["_level"] = 80;
    hero["_rank"] = 10;
    hero["_stars"] = 5;
    hero["_skill_levels"] = std::vector<std::int64_t>{80, 80, 80, 80};
    // Two runs of stages, from 1 and from the first elite one, each walked until the profile has
    // id 0. New stages in the table are covered without a change here.
    for (int first : {1, 10001}) {
      for (int stage = first; stageProfile(stage)->id != 0; ++stage) setStageStars(who, stage, 3);
    }
    enterHub();
  }
  void expectToRead(const std::string& text) { EXPECT_TRUE(shows(text)) << text << " " << whatIsThere(); }
  void openHero(const char* mode) {
    ui::openScreen("herodetail", Value::record({{"hero", 1}, {"mode", mode}}));
    play(1);
    look(mode);
  }
};

TEST_F(FarEnd, SaysThatItIsOne) {
  enterAtTheEnd();
  tap("money_bg");
  play(1);
  look("hand");
  expectToRead("No uses left today");
  tap("use_button");
  play(1);
  EXPECT_FALSE(ui::getPopWindow("recharge"));
  tap("close");
  play(1);
  showHandyDialog(HandyDialog::buyVitality, {.active = true});
  play(1);
  look("vitality");
  expectToRead("Buy vitality: 18x today.\nThat's the most in a day.");
  tap("dialog_ok");
  play(1);

  openHero("skill");
  expectToRead("Highest level reached");
  expectToRead("max.");
  ui::closeWindows();
  openHero("equip");
  expectToRead("The highest rank");
  ui::closeWindows();

  ui::openScreen("stageselect");
  arrive("stageSelect");
  expectToRead("The story ends here. You won!");
  tap("elite_tab");
  play(1);
  look("elite");
  expectToRead("You won the last elite stage!");
  tap("previous");
  play(1);
  // One page back there are later stages again, so the sentence must go with the last page.
  EXPECT_FALSE(shows("You won the last elite stage!"));
}

// The counterpart to the test above: at level 30 the skill page must still offer train1 and must
// not say "max.", a word kept for skills that can rise no further.
TEST_F(FarEnd, IsNotWhereASkillWaitsForItsHero) {
  enterHub();
  theirs().record()["_level"] = 30;
  enterHub();
  openHero("skill");
  EXPECT_TRUE(find("train1"));
  EXPECT_FALSE(shows("max."));
}

}  // namespace
}  // namespace qv
