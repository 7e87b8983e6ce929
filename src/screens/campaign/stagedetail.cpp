/*
 * Builds the screen of one stage and runs the way on from it: to the choice of a team, through the
 * raid panel, or to a sweep. The constructor sets up the layout first, then the raid or sweep
 * panel, then the icons, which need both layout and raid. checkEnabled stores the go state that
 * the button, its shade and the paid reset read. With a raid present, the enemies, the visibility
 * of the button and the start of the fight follow the raid instead. The daily reset of elite
 * limits is checked at the start and then once a minute.
 */
#include "screens/campaign/stagedetail.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "net/requestdata.h"
#include "player/stages.h"
#include "screens/campaign/raidmap.h"
#include "ui/closedarea.h"
#include "ui/dialog.h"
#include "ui/followplayer.h"
#include "ui/guide.h"
#include "ui/handydialog.h"
#include "ui/layout/readnode.h"
#include "ui/openscreen.h"
#include "ui/payment.h"
#include "ui/report.h"
#include "ui/toast.h"
#include "ui/widget/heroicon.h"
#include "ui/widget/itemicon.h"
#include "ui/widget/rewardcard.h"
#include "view/geometry.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr double detailTitleWidth = 284;
constexpr double gap = 80;  // between two icons
constexpr Point firstEnemy{108, 212};
constexpr Point firstReward{108, 100};
constexpr double enemyWidth = 70, bossWidth = 80;
constexpr double storyRoom = 28;   // what moves up without a story
constexpr double resetCheck = 60;  // seconds

std::string identityOf(const StageDetailInfo& detail) {
  if (detail.isExercise) return "exerciseStageDetail";
  return detail.isGetWay ? "stageDetailGWMode" : "stageDetail";
}

}  // namespace

StageDetail::StageDetail(const StageDetailInfo& detail)
    : Framework(identityOf(detail), {.hidesBoard = detail.isGetWay && !detail.isExercise}),
      detail(detail),
      info(getStageInformation(player, detail.stage)),
      content(make<Node>()) {
  mainLayer->addChild(content);
  addBackdrop();
  // This fills ui, on which addEnemies, addRewards and the raid's refreshShade depend.
  addPanel();
  if (detail.guildInstanceData) {
    // The callback reaches for raid, which is set only when the panel is finished; the panel's
    // constructor therefore must not call it, and does not.
    raid = std::make_unique<RaidStagePanel>(*this, content, info, *detail.guildInstanceData, [this] {
      addEnemies();
      refreshShade();
    });
  } else if (!detail.isExercise) {
    addStars();
    if (canBeSwept(info)) {
      sweeps = std::make_unique<SweepPanel>(*this, content, info);
    }
  }
  addEnemies();
  addRewards();
  doCheckResetEliteLimit();

  registerOnEnterHandler("stage_detail_enter", [this] {
    // Back from the choice of a team the button has to work again.
    isPushing = false;
    resumeTeach("gotoPrepare");
    teach("gotoPrepare", {.node = ui["go"], .container = content});
  });
  registerOnExitHandler("stage_detail_exit", [this] { removeCard(); });
  followPlayer(content, [this] { checkEnabled(); });
  // The counter lives in the lambda itself, which is why it is mutable. The check repeats because
  // the day can turn while the screen stands open.
  registerUpdateHandler("checkReset", [this, passed = 0.0](double dt) mutable {
    passed += dt;
    if (passed < resetCheck) return;
    passed = 0;
    doCheckResetEliteLimit();
  });
}

// --- what is to see ---

// The map of the chapter lies behind, out of focus.
void StageDetail::addBackdrop() {
  const stageselectres::MapPage page = stageselectres::page(info.chapter);
  using stageselectres::window;
  const auto place = [](const std::shared_ptr<Sprite>& sprite, Point position) {
    sprite->setPosition(position.x - window.x, window.y + window.height - position.y);
    return sprite;
  };
  std::vector<std::shared_ptr<Sprite>> pictures;
  if (!page.route.res.empty()) pictures.push_back(place(createSprite(page.route.res), page.route.pos));
  for (const stageselectres::StageMark& mark : page.stage) {
    pictures.push_back(place(createSprite(getRaidStageRes(mark, nullptr).res), mark.pos));
  }
  auto backdrop = createMultiSprite(page.bg.res);
  backdrop->setBackgroundScale(getSpriteOriginalScale(page.bg.res));
  backdrop->setMultiSprite(std::move(pictures));
  backdrop->setPosition(page.bg.pos);
  setSpriteBlur(backdrop, 1);
  auto clip = make<engine::ClipLayer>();
  clip->setClipRect({window.x, window.y, window.width, 370});
  clip->addChild(backdrop);
  content->addChild(clip, -1);
}

void StageDetail::addPanel() {
  const bool normal = stageType(info.stage) == "normal";
  addPicture(content, art + "detail_bg_2.png", {400, 206});
  // A normal stage has the normal frame even with raid data; the others are told apart by that
  // data.
  const FrameLook look = frameLook(normal                     ? MapMode::normal
                                   : detail.guildInstanceData ? MapMode::guild
                                                              : MapMode::elite);
  addPicture(content, look.frame, {400, 206}, 1);
  putAsTitle(addPicture(content, look.title, {}, 2));
  scaleNodeByWidth(addPicture(content, art + "detail_title_bg.png", {400, 384}, 2), normal ? 504 : 404);
  auto title = createLabelWithFontInfo(T(LSTR(info.title)), "title_yellow");
  putAsTitle(title);
  shrinkNodeToWidth(title, detailTitleWidth);
  content->addChild(title, 3);

  auto panel = make<Node>();
  content->addChild(panel, 3);
  NodeReader(panel, &ui).addNode(nodeList("campaign", "detail"));
  if (info.isKeyStage) {
    setString(ui.get<Label>("story"), T(LSTR(info.detail)));
  } else {
    // Enemies and rewards are children of lists, so the whole block moves up into the empty room
    // of the story.
    ui["lists"]->setPosition(0, storyRoom);
  }
  addCostLine();
  onTap({"purchase", -2}, [this] { doPayReset(); });
  // The shade doubles as the pressed look. A cancelled press must therefore set it anew from the
  // go state, or a disabled button could lose its shade.
  onTap({"go", -1}, [this] { clickGo(); },
        {.press = ui["go_shade"], .clickInterval = std::nullopt, .cancelPressHandler = [this] {
           refreshShade();
         }});
}

void StageDetail::addCostLine() {
  setString(ui.get<Label>("cost"), std::to_string(info.power));
  // Each node is placed by the one before it, so the texts have to be set first and the order runs
  // from left to right.
  right2(ui["cost"], ui["cost_title"], 8);
  right2(ui["cost_icon"], ui["cost"], 4);
  right2(ui["count"], ui["cost_icon"], 12);
  const bool limited = stageType(info.stage) == "elite";
  ui["count"]->setVisible(limited);
  ui["purchase"]->setVisible(false);
}

void StageDetail::addStars() {
  for (int star = 1; star <= 3; ++star) {
    // Stars up to info.star are bright: with 2, those at x 646 and 682 shine and the one at 718 is
    // grey.
    addPicture(content, art + (star <= info.star ? "detail_star.png" : "detail_star_grey.png"),
               {610.0 + 36 * star, 348}, 3)
        ->setScale(0.8);
  }
}

void StageDetail::addEnemies() {
  // The open card may belong to an icon that is about to go.
  removeCard();
  if (enemies) enemies->removeFromParent();
  // A node of its own lets a new wave replace the enemies while the rewards under lists stay.
  enemies = make<Node>();
  ui["lists"]->addChild(enemies, 4);
  Point place = firstEnemy;
  int number = 0;
  for (const EnemyInfo& enemy :
       raid ? getEnemyInformation(info.stage, raid->now().step) : getEnemyInformation(info.stage)) {
    auto icon = readhero::createIcon({.id = enemy.id, .rank = enemy.rank, .stars = enemy.stars});
    // They look at the player's heroes, who come from the left.
    if (icon->ori_icon) icon->ori_icon->setFlipX(true);
    scaleNodeByWidth(icon, enemy.isBoss ? bossWidth : enemyWidth);
    // Above the first place stands the heading.
    icon->setPosition(enemy.isBoss ? place + Point{5, number == 0 ? -5.0 : 5.0} : place);
    enemies->addChild(icon);
    // Indexes start from 1, so enemy 1 reads slot 0. An index beyond the slots makes at() throw.
    if (raid) icon->addMonsterHpInfo(raid->now().hp.at(static_cast<size_t>(enemy.index - 1)));
    if (enemy.isBoss) {
      const Size size = icon->contentSize();
      // A raid writes the monster's health beside it.
      const double corner = raid ? 1.02 : 0.88;
      addPicture(icon, art + "stagedetail_boss_tag.png", {size.width * corner, size.height * 0.9}, 5);
    }
    addCard("enemy" + std::to_string(++number), icon, "pressEnemy", [enemy] {
      return readequip::getDetailCard(enemy.id,
                                      {.level = enemy.level, .isUnit = true, .isBoss = enemy.isBoss});
    });
    place.x += gap;
  }
}

void StageDetail::addRewards() {
  const std::vector<RewardInfo> rewards = getRewardInformation(info.stage);
  ui["reward_title"]->setVisible(!rewards.empty());
  for (const RewardInfo& reward : rewards) {
    const bool isHero = itemType(reward.id) == "hero";
    auto icon = readequip::createIcon(reward.id, 0, isHero ? 4 : 0);
    // Columns start from 1: column 3 stands at 108 + 80 * 2 = 268.
    icon->setPosition(firstReward + Point{gap * (reward.column - 1), 0});
    ui["lists"]->addChild(icon, 4);
    if (reward.heroRank) {
      icon->setScale(icon->scale() * 0.9);
      auto frame = createSprite(Hero::getIconFrameByRank(*reward.heroRank));
      // The frame becomes a child of the icon and shares its scale, so it is fitted to the
      // unscaled content width.
      scaleNodeByWidth(frame, icon->contentSize().width);
      frame->setPosition(getCenterPos(icon));
      icon->addChild(frame, 5);
    }
    addCard("reward" + std::to_string(reward.column), icon, "pressReward",
            [id = reward.id] { return readequip::createRewardCard(id); });
  }
}

void StageDetail::addCard(const std::string& key, const NodePtr& icon, const char* reported,
                          std::function<NodePtr()> makeCard) {
  // The press handlers are registered by key and may outlast the icon; a weak pointer keeps them
  // from holding a replaced one alive.
  std::weak_ptr<Node> over = icon;
  Click press;
  press.checkClickHandler = [over](Point point) { return containsPoint(over.lock(), point); };
  press.pressHandler = [this, over, reported, makeCard = std::move(makeCard)](Point) {
    removeCard();
    const NodePtr icon = over.lock();
    report("stagedetail", reported);
    card = makeCard();
    readequip::showCardAbove(card, icon, content, 110);
  };
  press.cancelPressHandler = [this](Point) { removeCard(); };
  btRegisterClick({.key = key, .force = true}, std::move(press));
}

void StageDetail::removeCard() {
  if (card) card->removeFromParent();
  card = nullptr;
}

// --- going on ---

void StageDetail::checkEnabled() {
  setString(ui.get<Label>("count"),
            T(LSTR("STAGEDETAIL.FIGHTS_LEFT"), getLeftTimes(player, info), info.countLimit));
  right2(ui["purchase"], ui["count"], 10);
  go = getGoState(player, info);
  ui["purchase"]->setVisible(!go.isCountEnabled);
  refreshShade();
}

// The guild fights its raids stage by stage.
bool StageDetail::canGo() const {
  return !raid || raids::isCurrentStageId(player, info.stage);
}

void StageDetail::refreshShade() {
  // A raid stage that is not the guild's current one loses the button altogether; one that is
  // merely out of fights or vitality keeps it under the shade.
  ui["go"]->setVisible(canGo());
  ui["go_shade"]->setVisible(canGo() && !go.enabled());
}

void StageDetail::clickGo() {
  // Even a disabled button takes the tap, to say why. Short vitality counts before used-up fights,
  // so when both are lacking the player is offered vitality.
  if (!go.enabled()) {
    report("stagedetail", "clickDisabledgo");
    if (go.isVitalityEnabled) {
      return showToast(T(LSTR("STAGEDETAIL.CHALLENGE_TIMES_HAVE_REACHED_THE_MAXIMUM_NUMBER")));
    }
    return showHandyDialog(HandyDialog::buyVitality);
  }
  report("stagedetail", "clickgo");
  reportTeach("gotoPrepare");
  endTeach("gotoPrepare");
  // Several taps before the next screen appears would otherwise open it several times. The reports
  // and the end of the teaching go out in either case.
  if (!isPushing) doClickGo();
}

void StageDetail::doClickGo() {
  if (info.unlockLevel > player.getLevel()) {
    return tellLevelTooLow(T(LSTR("BATTLEPREPARE.REACH_LEVEL__D_TO_ENTER_THIS_CHAPTER"), info.unlockLevel));
  }
  // The raid panel has its own refusals and asks the server first, so isPushing stays false and a
  // refused player can tap again.
  if (raid) return raid->clickGo();
  openScreen(
      "battleprepare",
      Value::record({{"stage", info.stage}, {"isGetWay", detail.isGetWay}, {"actType", detail.actType}}));
  isPushing = true;
}

// --- daily limits ---

void StageDetail::doCheckResetEliteLimit() {
  if (player.dayTurned(getEliteResetTime(player))) sendReset(false, 0);
}

// Nothing while there are fights left, or when no more can be had today.
std::optional<int> StageDetail::resetPrice() const {
  if (go.isCountEnabled) return std::nullopt;
  if (!checkStageLimitResetTimesMax(player, info.stage)) return getResetEliteCost(player, info.stage);
  // Reaching the maximum has a visible effect here: the dialog opens, and the empty price leaves
  // nothing to pay.
  showHandyDialog(HandyDialog::needHighervip, {.name = T(LSTR("STAGEDETAIL.RESET_ELITE_GAME_POINTS")),
                                               .number = getStageLimitResetTimes(player, info.stage)});
  return std::nullopt;
}

void StageDetail::doPayReset() {
  // The price and pay callbacks are guarded because they use this screen; the question copies the
  // stage number and so needs no guard.
  askToPay({.price = lifetime.guard([this] { return resetPrice(); }),
            .question =
                [stage = info.stage](int price) {
                  return T(LSTR("STAGEDETAIL.RESET_COSTS__D_DIAMONDS_\\N_WISH_TO_CONTINUEYOU_HAVE_RESET__D_"
                                "TIMES_TODAY"),
                           price, getStageLimitResetTimes(player, stage));
                },
            .pay = lifetime.guard([this](int price) { sendReset(true, price); })});
}

void StageDetail::sendReset(bool isPay, int cost) {
  Message message = upmsg("reset_elite");
  message["_type"] = isPay ? 1 : 0;
  // A free reset names no stage. The price goes only into the ResetElite data, not into the
  // message.
  if (isPay) message["_stageid"] = info.stage;
  send(std::move(message), "reset_elite",
       {.owner = lifetime,
        .data = ResetElite{isPay, cost, info.stage},
        .pays = isPay,
        .purpose = "eliteReset"});
}

}  // namespace qv::ui
