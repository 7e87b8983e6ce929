/*
 * Sends screens, windows and dialogs through the fixture's check, which opens each once per
 * language and searches it for cramped texts, lost buttons and a missing way out. Player data such
 * as shops or raids is filled in by the opening function, because check makes a new player before
 * every call. Replies of the server come after the screen that waits for them. Two tests do
 * without check: one tries crampedWords on a scene built by hand, the other measures named nodes
 * in four window shapes.
 */
#include "screens/roomforwords.h"

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/time.h"
#include "engine/director.h"
#include "engine/label.h"
#include "host/signin.h"
#include "player/account.h"
#include "player/shops.h"
#include "screens/announce/announce.h"
#include "screens/battle/battlescene.h"
#include "screens/battle/practicebattle.h"
#include "screens/campaign/raidmap.h"
#include "screens/campaign/repeatrewardwindow.h"
#include "screens/campaign/stagedetail.h"
#include "screens/campaign/stagefight.h"
#include "screens/campaign/stageselect.h"
#include "screens/choosers/avatarchooser.h"
#include "screens/choosers/herochooser.h"
#include "screens/dailylogin/dailylogin.h"
#include "screens/events/activitywindow.h"
#include "screens/hub/mainscene.h"
#include "screens/login/accountwindow.h"
#include "screens/login/devicenews.h"
#include "screens/login/errornet.h"
#include "screens/login/selectserverwin.h"
#include "screens/login/serverlogin.h"
#include "screens/offers/activities.h"
#include "screens/result/battlestatist.h"
#include "screens/result/stagedone.h"
#include "screens/result/stagefailed.h"
#include "screens/settings/appremark.h"
#include "screens/settings/bename.h"
#include "screens/settings/cdkeywindow.h"
#include "screens/settings/configure.h"
#include "screens/settings/fbattention.h"
#include "screens/settings/helpsupport.h"
#include "screens/settings/languagechange.h"
#include "screens/settings/notification.h"
#include "support/touches.h"
#include "tables/skillgroups.h"
#include "tables/units.h"
#include "ui/confirmdialog.h"
#include "ui/handydialog.h"
#include "ui/widget/itemicon.h"
#include "view/sound.h"

namespace qv::ui {
namespace {

// The screens and windows with their longest content; what a screen needs to join is told in the header.

template <typename Screen, typename... Arguments>
void pushScreen(const Arguments&... arguments) {
  // The screen's type is named and the arguments are deduced, so a caller writes StageSelectInfo{}
  // in full; a bare {} has no type to deduce.
  pushScene(std::make_shared<Screen>(arguments...));
}

TEST(CrampedWords, AreFound) {
  auto scene = make<engine::Scene>();
  auto board = createScale9Sprite("UI/alpha/HVGA/main_vit_tips.png");
  board->setContentSize({300, 200});
  board->setPosition(400, 240);
  scene->addChild(board);
  auto add = [&](const char* words, Point place) {
    auto label = createLabelTTF(words, 20);
    label->setPosition(place);
    scene->addChild(label);
  };
  add("It stands", {400, 300});
  add("well here", {400, 275});
  EXPECT_EQ(crampedWords(scene), std::vector<std::string>{});
  // The coin's middle lies 40 points left of the text's, so it counts as a neighbour that the text
  // runs into, not as a board behind it.
  addPicture(scene, "UI/alpha/HVGA/goldicon.png", {360, 240});
  add("over a coin", {400, 240});
  add("beyond the edge of the board", {330, 180});
  add("half outside", {10, 50});
  // Only "half outside" is said to meet this one, not the other way round, since a pair of texts
  // is reported once, by the text drawn first.
  add("half inside", {60, 45});
  add("under a ribbon", {600, 60});
  // The order counts: added last, the ribbon is drawn over the label, and only what comes later in
  // the drawing can hide a text.
  addPicture(scene, "UI/alpha/HVGA/map-title-bg.png", {700, 60});
  std::string all;
  // The length after the last " by " hangs on the font and is cut off. A line without it, such as
  // that of the ribbon, stays whole: rfind gives npos, and substr then takes everything.
  for (const std::string& line : crampedWords(scene)) all += line.substr(0, line.rfind(" by ")) + "\n";
  EXPECT_EQ(all,
            "\"over a coin\" meets UI/alpha/HVGA/goldicon.png\n"
            "\"beyond the edge of the board\" leaves UI/alpha/HVGA/main_vit_tips.png\n"
            "\"half outside\" runs off the screen\n"
            "\"half outside\" meets \"half inside\"\n"
            "\"under a ribbon\" lies below UI/alpha/HVGA/map-title-bg.png\n");
}

TEST_F(RoomForWords, Hub) {
  check([] {
    // Both shops and the trader last another hour and are filled in before the hub is made, so
    // that it finds them when it is built.
    for (int merchant : {2, 3}) {
      Message shop = downmsg("shop");
      shop["_id"] = merchant;
      shop["_expire_time"] = player.now() + 3600;
      refreshShopData(player, shop);
    }
    Message trader = downmsg("star_shop");
    trader["_star_goods"].add()["_amount"] = 1;
    trader["_expire_time"] = player.now() + 3600;
    refreshStarShopData(player, trader);
    auto hub = createMainScene();
    pushScene(hub);
    settle();
    // The map glides below the bars, so each is looked at alone.
    const Size window = engine::director().frameSize();
    // What a narrow one cuts off, and what stands aside for the open menu, can be dragged into sight.
    engine::director().setFrameSize(visibleSize());
    hub->bgHorizontalScroll(-300, 0);
    settle();
    expectRoom(hub->topContainer());
    // The map has been looked at and is hidden now; otherwise the look of check, which takes in
    // the whole scene, would find its words below the bars.
    hub->topContainer()->setVisible(false);
    // The search for lost buttons in check follows after this, and has to run in the window shape
    // of its turn.
    engine::director().setFrameSize(window);
  });
}

TEST_F(RoomForWords, VitalityCard) {
  const auto hold = [] {
    player.record()["_vitality"]["_current"] = 1;
    pushScreen<StageSelect>(StageSelectInfo{});
    settle();
    // The finger goes down and stays, as the card is there while it is held; expectWayOut cancels
    // the touch before it presses the back key.
    engine::director().touch({engine::TouchPhase::Began, {620, 455}});
  };
  check(hold, 0.5);
}
TEST_F(RoomForWords, Offers) {
  activities::load();
  check([] {
    activities::createlist();
    receive([](Message& message) {
      // One activity ends a day from now and one ended a day ago, 86400 seconds to either side, so
      // the list gets a running one and a past one.
      for (const int days : {1, -1}) {
        Message activity = message["_ask_activity_info_reply"]["_activity_info"].add();
        activity["_end_time"] = getSystemTime() + days * 86400;
        activity["_title"] = "The Great Growing Company";
        activity["_desc"] = "The more you have recharged, the more of the following rewards you may claim.";
      }
    });
  });
}
TEST_F(RoomForWords, Events) {
  check([] {
    activitys::showActivity();
    receive([](Message& message) {
      for (const char* name : {"NearActivity", "OpenServerActivity", "ChristmasActivity"}) {
        Message group = message["_activity_info_reply"]["_last_activity_info"].add();
        group["_group_id"] = name;
        for (int activity = 1; activity <= 3; ++activity) group["_activity_ids"].add(activity);
      }
    });
  });
}
TEST_F(RoomForWords, Questions) {
  check([] {
    const std::string text = LSTR("MAIN.ANNOUNCEMENTDOWNLOADFAILED");
    popConfirmDialog({.text = text + " " + text + " " + text});
  });
  check([] { showAnnouncementDownloadFailed(); });
}

TEST_F(RoomForWords, ServerLogin) {
  check([] {
    pushScreen<ServerLogin>();
    const auto screen = std::dynamic_pointer_cast<ServerLogin>(getCurrentScene());
    host::getPlatform().switchUsers({"anna", "maria.magdalena.schneider@mail.example.org", "token"});
    setString(screen->ui.get<Label>("servername"), "The Great Northern Archipelago");
    settle();
  });
  // check brings a new player for every language but doesn't touch the user of the platform, so
  // the one switched to above is dropped here.
  host::getPlatform().forget();
}
TEST_F(RoomForWords, ServerSwitch) {
  check([] {
    pushScreen<SelectServerWin>();
    Message reply = downmsg("change_server_reply");
    for (int id : {1, 2}) {
      Message server = reply["_server_info"].add();
      server["_server_id"] = id;
      server["_server_name"] = "The Great Northern Archipelago";
      server["_player_name"] = getName(player);
      server["_player_level"] = 90;
    }
    SelectServerWin::updateServerList(reply);
  });
}
TEST_F(RoomForWords, Account) {
  check([] { openWindow<AccountWindow>(); });
}
TEST_F(RoomForWords, Help) {
  check([] { helpsupport::create(); });
}
TEST_F(RoomForWords, FollowPrompt) {
  check([] { openWindow<FbAttention>(); });
}
TEST_F(RoomForWords, AccountPanels) {
  for (void (Newbie::*open)() : {&Newbie::openLogin, &Newbie::openBinding, &Newbie::openPasswordChange}) {
    check([open] {
      pushScreen<ServerLogin>();
      settle();
      ((*ServerLogin::currentNewbie()).*open)();
    });
  }
}
TEST_F(RoomForWords, LostConnection) {
  // Makes check leave out expectWayOut, since the back key is not expected to close this dialog.
  wantsAnswer = true;
  check([] { errorNet::showError([] {}); });
}

TEST_F(RoomForWords, Campaign) {
  check([] { pushScreen<StageSelect>(StageSelectInfo{}); });
}
TEST_F(RoomForWords, StageDetail) {
  // The longest name differs by language, so it is sought inside the function, after check has
  // changed the language and cleared the tables.
  check([] { pushScreen<StageDetail>(StageDetailInfo{.stage = longestOf("Stage", "Stage Name")}); });
}
TEST_F(RoomForWords, EliteStageWithoutFightsLeft) {
  check([] {
    constexpr int stage = 10030;
    // Uses up the whole daily limit as the table has it, so no fight is left whatever the number
    // is. Stage 10030 is beyond the 120 stages for which the player already has stars, hence the
    // line after it.
    addStageLimit(player, stage, lookupDataTable("Stage", "Daily Limit", stage).integer());
    setStageStars(player, stage, 3);
    pushScreen<StageDetail>(StageDetailInfo{.stage = stage});
  });
}
// Windows of most shapes crop a full screen at two sides.
TEST_F(RoomForWords, TheWaysOnStayInTheWindow) {
  const std::vector<std::pair<std::function<void()>, std::vector<const char*>>> screens = {
      {[] { pushScreen<StageSelect>(StageSelectInfo{.getWayStage = 60}); }, {"back", "previous", "next"}},
      {[] { prepareFor<StageFight>(120); }, {"back", "go", "gs_title"}},
      {[] { pushScreen<SelectServerWin>(); }, {"backbtn", "entergame"}}};
  for (const auto& [open, names] : screens) {
    for (const Size window : {Size{1920, 1080}, Size{1280, 800}, Size{1080, 720}, Size{1280, 768}}) {
      open();
      // The shape changes with the screen already open, and no time passes before the measuring,
      // so the nodes have to be in place at once.
      engine::director().setFrameSize(window);
      const DisplayVertex edges = getDisplayVertex();
      for (const char* name : names) {
        SCOPED_TRACE(engine::textOf(window) + " " + name);
        const auto area = getNodeSize(getCurrentScene()->ccScene()->childByName(name));
        ASSERT_TRUE(area);
        constexpr double rounding = 0.01;
        EXPECT_GE(area->x, edges.left - rounding);
        EXPECT_GE(area->y, edges.bottom - rounding);
        EXPECT_LE(area->x + area->width, edges.right + rounding);
        EXPECT_LE(area->y + area->height, edges.top + rounding);
      }
    }
  }
}
TEST_F(RoomForWords, Raids) {
  raids::OpenRaid raid{.id = 1, .stageId = 40001, .progress = 2400, .leftTime = 12, .RaidProgress = 300};
  raid.startTime = getServerTime() - 3700;
  const auto openMap = [&](std::optional<raids::OpenRaid> shown) {
    // Emptied first, so that std::nullopt shows the map with no raid open at all.
    raids::own(player).open.clear();
    if (shown) raids::own(player).open.push_back(*shown);
    pushScreen<StageSelect>(StageSelectInfo{.mode = MapMode::guild, .raidChapter = 7});
  };
  check([&] { openMap(raid); });
  check([&] { openMap(std::nullopt); });
  // The lambdas hold raid by reference, so this change reaches the next check, which shows the
  // raid as finished.
  raid.RaidProgress = raids::wholePercent;
  check([&] { openMap(raid); });

  RaidStage stage{.stage = 40001, .step = 3, .hp = {10000, 0, 5000, 1, 10000}, .state = ""};
  // The challenger has to exist before its fields are set. Its name is read outside check and
  // relies on the checks above having set up the player.
  stage.challenger.emplace();
  stage.challenger->name = getName(player);
  stage.challenger->level = 90;
  check([&] { pushScreen<StageDetail>(StageDetailInfo{.stage = 40001, .guildInstanceData = stage}); });
}
TEST_F(RoomForWords, Preparation) {
  check([] { prepareFor<StageFight>(120); });
}
TEST_F(RoomForWords, Sweeps) {
  check([] {
    openWindow<RepeatRewardWindow>(
        std::vector<SweepBlock>{{120, 12345, {{101, 3}, {202, 1}}}, {0, 0, {{101, 1}}}})
        ->open();
    settle(5);
  });
}

// Tests that need another outcome change their own copy of this one. It brings eight loots, the
// items 101 to 108, along with five heroes and three stars.
BattleOutcome battleResult() {
  BattleOutcome result{.stage_id = 120, .victory = true, .heroes = {1, 2, 3, 4, 12}, .stars = 3};
  for (int item = 101; item < 109; ++item) result.loots.push_back({"equip", item});
  return result;
}
TEST_F(RoomForWords, Victory) {
  check([] {
    pushScreen<StageDone>(stageaccount::account(player, battleResult(), {}));
    settle(4);
  });
}
TEST_F(RoomForWords, AVictoryWithLosses) {
  check([] {
    BattleOutcome result = battleResult();
    result.stars = 1;
    const auto screen = std::make_shared<StageDone>(stageaccount::account(player, result, {}));
    pushScene(screen);
    settle(4);
    EXPECT_TRUE(screen->ui["lost_star_2"]->visible());
    EXPECT_TRUE(screen->ui["lost_star_reason"]->visible());
  });
}
TEST_F(RoomForWords, ABetterRank) {
  check([] {
    BattleOutcome result{.stage_id = -1, .victory = true, .heroes = {1, 2, 3, 4, 12}};
    result.bestRankReward = {.reward = 12345, .bestRank = 14999, .currentRank = 10001};
    pushScreen<StageDone>(stageaccount::account(player, result, {}));
    settle(4);
  });
}
TEST_F(RoomForWords, FightOfARaid) {
  check([] {
    BattleOutcome result = battleResult();
    result.stage_id = 40001;
    result.guildInstanceData = {
        .damage = 123456789, .oldProgress = 1234, .nowProgress = 10000, .guildCoin = 30, .gold = 1234567};
    pushScreen<StageDone>(stageaccount::account(player, result, {}));
    settle(4);
  });
}
TEST_F(RoomForWords, DefeatAtATreasure) {
  check([] {
    BattleOutcome result{.stage_id = 30001, .heroes = {1, 2, 3, 4, 12}, .excavate_mode = true};
    result.loseType = LoseType::timeout;
    pushScreen<StageFailed>(stageaccount::account(player, result, {.enemyName = "Somebody"}));
  });
  // Holds only because check has left the screen by the back key; with wantsAnswer set it would
  // still be open.
  EXPECT_EQ(audioParam().music, getSoundPath(music("map")));  // who has left hears the map again
}
TEST_F(RoomForWords, Defeat) {
  check([] {
    auto result = battleResult();
    result.victory = false;
    pushScreen<StageFailed>(stageaccount::account(player, result, {}));
  });
}

TEST_F(RoomForWords, ArenaWarning) {
  const auto warn = [] {
    constexpr int arena = -1;
    startPracticeBattle(arena);
    settle(0.3);
    // The waits are 0.3 seconds instead of the usual 0.5 and 2, so the look comes soon after the
    // tap that brings up the warning.
    tapScreen(734, 60);
  };
  check(warn, 0.3);
}
TEST_F(RoomForWords, Damage) {
  check([] {
    auto battle = startPracticeBattle(longestOf("Stage", "Stage Name"));
    // Five seconds of fighting give the units damage to show, and the plain scene pushed next
    // carries the board in place of the battle.
    settle(5);
    pushScene(std::make_shared<BaseScene>("result"));
    settle();
    battleStatist::create(battle->simulation().unit_list);
  });
}
TEST_F(RoomForWords, BattleAndItsMenu) {
  check([] {
    startPracticeBattle(longestOf("Stage", "Stage Name"));
    settle();
    engine::director().backKey();
  });
}

TEST_F(RoomForWords, Configure) {
  check([] { openWindow<Configure>(); });
}
TEST_F(RoomForWords, Reminders) {
  check([] { openWindow<Notification>(); });
}
TEST_F(RoomForWords, Languages) {
  check([] { openWindow<LanguageChange>(); });
}
TEST_F(RoomForWords, GiftCode) {
  check([] { openWindow<CdkeyWindow>(); });
}
TEST_F(RoomForWords, Naming) {
  check([] { openNaming(); });
}
TEST_F(RoomForWords, AppRemark) {
  check([] { openWindow<AppRemark>(); });
}
TEST_F(RoomForWords, Calendar) {
  check([] {
    openWindow<DailyLoginWindow>();
    // This is the time at which the fixture's clock starts, so the calendar shows September with
    // its long name. The reply comes after the window that waits for it.
    receive([](Message& message) { message["_svr_time"] = 1789000000; });
  });
}

TEST_F(RoomForWords, HeroChooser) {
  check([] {
    for (int hero : {1, 4, 5}) player.getHero(hero)->setState("hire");
    player.getHero(6)->setState("mining");
    openWindow<HeroChooser>(HeroChoice{.withState = true, .explain = LSTR("BENAME.DATA_ERROR")});
  });
}
TEST_F(RoomForWords, AvatarChooser) {
  check([] { openWindow<AvatarChooser>(); });
}

TEST_F(RoomForWords, Dialogs) {
  for (HandyDialog kind : {HandyDialog::toRecharge, HandyDialog::needHighervip, HandyDialog::buyVitality}) {
    check([kind] {
      player.record()["_vitality"]["_current"] = 1;
      showHandyDialog(kind, {.name = LSTR("BASESCENE.BUY_VITALITY"), .number = 3});
    });
  }
}

TEST_F(RoomForWords, ItemCards) {
  check([] {
    NodePtr card;
    for (const auto items = getDataTable("equip"); const auto& [id, entry] : items->levels().entries) {
      card = readequip::getDetailCard(id.number);
      card->setPosition(400, 10);
      expectRoom(card);
    }
    // The cards were looked at one by one, outside the scene. Only the last is shown, which gives
    // check a screen with words; a screen without words is reported as a fault.
    currentBaseScene()->mainLayer->addChild(card);
  });
}

TEST_F(RoomForWords, Rewards) {
  check([] {
    const int item = longestOf("equip", "Name");
    using enum announcement::RowAlignment;
    announce(announcement::GetProp{
        .items = {{.id = item, .amount = 1234},
                  {.id = item, .amount = 1234, .alignment = left},
                  {.id = item,
                   .amount = 1234,
                   .title = T(LSTR("READEQUIP.REQUIRED_LEVEL_"), 90),
                   .alignment = leftSide},
                  {.explain = LSTR("READEQUIP.DIAMOND_IS_THE_WORLDS_MOST_COMMON_CURRENCY")},
                  {.type = "Diamond", .amount = 1234567, .name = LSTR("DIALOG.VIEW_PRIVILEGES")}},
        .hasCloseButton = true});
  });
}
TEST_F(RoomForWords, VipPrivileges) {
  check([] { announce(announcement::VipPrivilege{.previp = 0}); });
}
TEST_F(RoomForWords, NewHero) {
  check([] { announce(announcement::GetNewHero{.id = longestOf("Unit", "Display Name")}); });
}
TEST_F(RoomForWords, HeroCardWindow) {
  check([] { announce(announcement::PopHeroCard{.id = 5, .amount = 30}); });
}
// The hero and the rank whose new skill has the longest name.
std::pair<int, int> longestNewSkill() {
  std::pair<int, int> longest{1, 1};
  double width = 0;
  for (int hero : heroIds()) {
    for (int slot = 2; slot <= 4; ++slot) {
      const auto skill = skillSlot(hero, slot);
      const double present = engine::measureText(LSTR(skill->displayName), "", 20).width;
      // Skills that are open from the first rank are not new and are skipped. Only a wider name
      // replaces the present one, so of widths 90, 120 and 120 the second wins; with no match the
      // pair stays at hero 1 and rank 1.
      if (skill->unlock < 2 || present <= width) continue;
      width = present;
      longest = {hero, skill->unlock};
    }
  }
  return longest;
}
TEST_F(RoomForWords, RankUp) {
  check([] {
    const auto [id, rank] = longestNewSkill();
    const readhero::UpgradeInfo before = readhero::getHeroUpgradeInfo(*player.getHero(id));
    // The rank is set straight in the hero's data, and only after the earlier state was taken, so
    // that the announcement has two different states to compare. At this rank the skill found
    // above unlocks.
    player.getHero(id)->data["_rank"] = rank;
    announce(announcement::HeroUpgrade{.id = id, .preHero = before});
  });
}
TEST_F(RoomForWords, NewStar) {
  check([] {
    readhero::AttributeInfo before = readhero::getHeroAttByHero(*player.getHero(4));
    // evolve changes the hero itself, so its attributes have to be read first.
    player.getHero(4)->evolve();
    announce(announcement::HeroEvolve{.id = 4, .preAtt = before});
  });
}
TEST_F(RoomForWords, LevelUp) {
  check([] { announce(announcement::PlayerLevelup{.preLevel = 9, .level = 40}); });
}

}  // namespace
}  // namespace qv::ui
