// The developers' console, from the first tap to the same player on both sides.
#include <regex>

#include "battle/engine.h"
#include "core/datatable.h"
#include "core/debug/commands.h"
#include "core/gametable.h"
#include "core/localstring.h"
#include "engine/paint.h"
#include "host/settings.h"
#include "net/errorinfo.h"
#include "net/request.h"
#include "player/digest.h"
#include "player/stages.h"
#include "road.h"
#include "screens/tools/developerstart.h"
#include "screens/tutorial/steptable.h"
#include "support/changeabledata.h"
#include "support/program.h"
#include "ui/guide.h"
#include "ui/openscreen.h"
#include "view/app.h"

namespace qv {
namespace {

// Runs the developers' commands by their buttons or as text, and checks that the client and the
// practice server end with the same player. The development setting lasts as long as the test
// object. Tests of the buttons begin with openConsole, enter a number with type and run a command,
// which compares both sides once no request is open. The reload tests change what the process
// holds, or the data files, and check what follows the change and what has to stay.
class ConsoleRoad : public Road {
 protected:
  ConsoleRoad() { host::provideSetting("development", "1"); }
  ~ConsoleRoad() override { host::provideSetting("development", std::nullopt); }

  void openConsole() {
    enterHub();
    play(1);
    runCommand("gm");
    // The console's scene has an empty name, and that is how it is recognised here and in the
    // lists of scenes below.
    ASSERT_TRUE(until([] { return currentScreen().empty(); }, 3));
    play(0.5);
  }
  void command(const std::string& button) {
    tap(button);
    play(0.2);
    // While a request is open, the change may have reached one side alone, and the comparison
    // would report a difference that is about to vanish.
    ASSERT_TRUE(until([] { return openRequests() == 0; }, 10));
    EXPECT_EQ(differencesFromServer(), "") << button;
  }
  void type(const std::string& digits) {
    // Clears the number first, as the digits would otherwise be added to the one left from the
    // last command.
    tap("C");
    play(0.2);
    for (char digit : digits) {
      tap(std::string(1, digit));
      play(0.2);
    }
  }
};

TEST_F(ConsoleRoad, OpensAtOnceForANewPlayer) {
  guided = true;
  start();
  EXPECT_THROW(ui::openAfterSignIn({"gm", "stagedetial:stage=7"}), std::invalid_argument);
  ui::openAfterSignIn({"gm"});
  // The hub has to lie below the console, so that there is somewhere to go back to.
  EXPECT_TRUE(until([] { return sceneIdentities() == std::vector<std::string>{"main", ""}; }));
  // What a new player is told and taught waits for the next start.
  EXPECT_FALSE(host::preferences().flag("OpeningMain"));
  EXPECT_FALSE(canTeach("FTintoMain"));
}

TEST_F(ConsoleRoad, CommandsReachTheServer) {
  EXPECT_TRUE(programHolds("GM.DELETE_YOUR_", "ACCOUNT_AND_RESET"));
  openConsole();
  look("console");
  type("1234");
  command("GM.GET_MONEY");
  EXPECT_EQ(player.money(), 1234);
  command("GM.OPEN_TO_ALL_LEVELS");
  EXPECT_GT(getStageProgress(player), 100);
  type("20");
  command("GM.HEROES_UPGRADED_TO");
  EXPECT_EQ(player.ownHeroes().front()->level(), 20);
  EXPECT_EQ(player.ownHeroes().front()->rank(), 2);
  // The number 20 is still entered and names the place to save to. Reading 20 further down brings
  // back the player as he is now, at level 1 and with 1234 coins, after the level has been raised
  // in between.
  command("GM.SAVE_TO");
  type("99");
  command("GM.UPGRADE_CLAN_TO");
  // The 99 that was entered is cut to the highest level, 80.
  EXPECT_EQ(player.getLevel(), 80);
  type("20");
  command("GM.READ_FILE_TO");
  EXPECT_EQ(player.getLevel(), 1);
  EXPECT_EQ(player.money(), 1234);
  // A drag runs nothing that it begins on.
  drag({690, 240}, {450, 240});
  play(1);
  look("end");
  EXPECT_EQ(player.getLevel(), 1);
  EXPECT_EQ(openRequests(), 0);
}

TEST_F(ConsoleRoad, GrantsEverythingInTwoSteps) {
  openConsole();
  command("GM.I_AM_A_TYRANT");
  ASSERT_TRUE(until([] { return find("dialog_ok").has_value(); }, 3));
  play(0.5);
  command("dialog_ok");
  EXPECT_EQ(player.getLevel(), 80);
  EXPECT_EQ(player.rmb(), 9999999);
  for (int id = 1; id < 100; ++id) {
    // Compares in both directions: each id from 1 to 99 with a row in the table must be owned, and
    // an id without a row must not appear as a hero.
    EXPECT_EQ(player.getHero(id) != nullptr, getDataTable("Unit")->row(id) != nullptr) << id;
  }
  for (const HeroPtr& hero : player.ownHeroes()) EXPECT_TRUE(hero->canUpgrade()) << hero->getName();
  // The account begins anew, and goes on in the same session.
  play(1);
  command("GM.DELETE_YOUR_ACCOUNT_AND_RESET");
  EXPECT_EQ(player.heroes.size(), 1u);
  EXPECT_EQ(player.getLevel(), 1);
  command("GM.RESTORE_FULL_STRENGTH_");
  EXPECT_EQ(player.getVitality(), 120);
}

TEST_F(ConsoleRoad, ItemsAndReload) {
  openConsole();
  tap("GM.ADD_ITEMS");
  play(1);
  look("items");
  tap("count2");
  play(0.3);
  const int before = player.getEquipAmount(101);
  tap("item101");
  play(0.3);
  ASSERT_TRUE(until([] { return openRequests() == 0; }, 10));
  // The second choice of amount adds 99 at one tap.
  EXPECT_EQ(player.getEquipAmount(101), before + 99);
  // More than anybody can hold.
  runCommand("addEquip 102 5000");
  play(0.3);
  ASSERT_TRUE(until([] { return openRequests() == 0; }, 10));
  EXPECT_EQ(player.getEquipAmount(102), 999);
  tap("mode2");
  play(0.5);
  look("names");
  tap("back");
  play(0.5);
  ui::openScreen("tavern");
  play(0.5);
  // What this process believes gives way to what the files say.
  LabelStyle style = fontconfigs().front();
  const double size = style.size;
  style.size = 99;
  setFontconfig(style);
  // The digest covers the player's record, which a reload of the files must leave as it was.
  const std::string record = tomd5(player);
  runCommand("reload textures");
  play(1);
  EXPECT_EQ(fontconfig(style.name)->size, size);
  EXPECT_EQ(tomd5(player), record);
  // The console has no name to come back by.
  EXPECT_EQ(sceneIdentities(), (std::vector<std::string>{"main", "tavern"}));
  look("reloaded");
}

TEST_F(ConsoleRoad, ReloadFollowsWhateverHasChanged) {
  // The edits below go to a folder of the test's own, which has to exist before the game starts
  // and reads its files from there.
  const ChangeableData data(device.folder / "data", {"art", "layout", "tables"});
  start();
  arrive("serverlogin");
  const auto change = [&](const char* file, const std::string& pattern, const std::string& to) {
    const std::string text = host::readFile(data.folder / file).value();
    const std::regex from(pattern);
    // An expression that matches nothing would leave the file as it was, and the later checks
    // would fail without telling why.
    ASSERT_TRUE(std::regex_search(text, from)) << pattern;
    host::writeFile(data.folder / file,
                    std::regex_replace(text, from, to, std::regex_constants::format_first_only));
  };
  battle::BattleEngine fight;
  // Holds on to the tables from before the reload, so that the old and the new rules can be
  // compared at the end.
  const auto before = fight.tables;
  const double time = before->buff(5)->time;
  EXPECT_NE(time, 99);
  EXPECT_NE(errorText("you_need_restart"), LSTR("GM.WELL"));
  change("tables/Buff.csv", "\n5,DragonFrost,[^,]*", "\n5,DragonFrost,99");
  change("tables/errorinfo.csv", "\nyou_need_restart,.*", "\nyou_need_restart,GM.WELL");
  const tutorial::Step& shown = *tutorial::findStep("FTintoMain");
  // The reference is written with two digits: $01 puts the first group back, and the 7 after it is
  // the new count. Written as $17 it would mean group seventeen.
  change("tables/tutorialres.csv", "(\nFTintoMain(,[^,]*){3},)[^,]*", "$017");
  change("layout/login.yaml", "(name: entergame\n(.*\n)*?.*scaleSize: )\\[.*\\]", "$1[150, 66]");
  change("art/pictures.txt", "\n\\S+( .* installer/serverselect_confirm_button_1\n)", "\n183x60$1");

  runCommand("reload textures");
  // The engine takes up the reloaded tables when it enters a fight, so one has to begin before the
  // new value can be seen.
  fight.enter({.stage_id = 1, .heroes = {{.tid = 1}}});
  EXPECT_EQ(fight.tables->buff(5)->time, 99);
  EXPECT_EQ(engine::paintedSize("installer/serverselect_confirm_button_1.png").height, 60);
  EXPECT_EQ(tutorial::findStep("FTintoMain")->count, 7);
  // The reference was taken before the reload and must still be readable with its old value, while
  // a new search finds 7.
  EXPECT_EQ(shown.count, 1);
  EXPECT_EQ(before->buff(5)->time, time);  // a battle ends by the rules with which it began
  EXPECT_EQ(errorText("you_need_restart"), LSTR("GM.WELL"));
  arrive("serverlogin");
  EXPECT_EQ(find("entergame")->width, 150);
  tap("entergame");
  arrive("main");

  // A mistake costs what it touches, and can be put right.
  change("layout/frame.yaml", "name: chat\n", "name: chta\n");
  // The layout now lacks the name by which the button is found. The game has to survive this
  // reload, so that the next one can bring the button back.
  runCommand("reload");
  play(1);
  change("layout/frame.yaml", "name: chta\n", "name: chat\n");
  runCommand("reload");
  play(1);
  arrive("main");
  EXPECT_TRUE(find("chat"));
}

}  // namespace
}  // namespace qv
