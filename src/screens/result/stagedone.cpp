/*
 * Runs the victory screen from its building to the way out. The constructor loads the layout, then
 * adds rewards, heroes, loot and buttons, which rely on its nodes. The first entering starts the
 * animations on one shared timetable and puts forward what else there is to tell; that is held
 * back by an empty node, moment, until the screen has come to rest. The buttons fade in when the
 * last loot icon begins to pop. Both ways out pass through goOn, and a triggered shop goes before
 * either destination.
 */
#include "screens/result/stagedone.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "core/writing.h"
#include "player/playerlimit.h"
#include "player/shops.h"
#include "screens/announce/announce.h"
#include "screens/battle/battleexit.h"
#include "screens/battle/battlescene.h"
#include "screens/result/battlestatist.h"
#include "screens/result/countup.h"
#include "screens/result/modepanels.h"
#include "screens/result/sharebutton.h"
#include "tables/parameter.h"
#include "tables/stages.h"
#include "ui/guide.h"
#include "ui/layout/readnode.h"
#include "ui/news.h"
#include "ui/ontop.h"
#include "ui/openscreen.h"
#include "ui/report.h"
#include "view/placement.h"
#include "view/sound.h"

namespace qv::ui {

namespace {

// Indexed by star, so playStarAnim must not go beyond three.
constexpr Point castPlaces[] = {{260, 372}, {378, 380}, {488, 372}};
constexpr Point winPlace{378, 410};
constexpr double anim_delay = 1.5;
constexpr double fade = 0.2;
constexpr double countingTime = 1;
constexpr double breath = 0.6;  // at rest, before more is told

}  // namespace

void addResultBackground(const std::shared_ptr<Layer>& layer, int stage, int darkness) {
  auto picture = createSprite(stageaccount::getBattleBgRes(stage));
  // The depths -2 and -1 keep the picture and the shade over it below whatever is added at 0 or
  // higher. The darkness is cut to a byte, so it has to lie within 0 to 255.
  picture->setPosition(400, 240);
  layer->addChild(picture, -2);
  auto shelter = make<engine::ColorLayer>(Color4{0, 0, 0, static_cast<std::uint8_t>(darkness)});
  layer->addChild(shelter, -1);
}

StageDone::StageDone(stageaccount::Account account)
    : BaseScene("stagedone"), param(std::move(account)), moment(make<Node>()) {
  addResultBackground(mainLayer, param.stage_id, 150);
  editorui(nodeList("stagedone", "stagedone"), ui, mainLayer);
  addTeamReward();
  addHeroes();
  addLoots();
  if (param.guildInstanceData) raid = std::make_unique<RaidSummary>(*this, *param.guildInstanceData);
  registerOnEnterHandler("enterAnim", [this] {
    // The scene may be entered more than once; animations and news belong to the first time only.
    if (!std::exchange(entered, true)) onEnter();
  });
  registerOnPopSceneHandler("onExitwork", [] { player.loots.clear(); });
  registerButtons();
}

StageDone::~StageDone() = default;

// --- building ---

void StageDone::addTeamReward() {
  // Judged by the level before the battle, which is shown at first. tellTeamLevel() puts the new
  // one in its place.
  const bool atCap = param.playerInfo.oriLevel >= parameter::team_level_max;
  setString(ui.get<Label>("lv"), T(LSTR("SHORT.LEVEL_NUMBER"), param.playerInfo.oriLevel));
  ui["lbContainer"]->setVisible(!atCap);
  ui["mlContainer"]->setVisible(atCap);
  // Arena and crusade pay in another way.
  for (const char* part : {"exp_title", "exp_label"}) ui[part]->setVisible(param.exp > 0);
  for (const char* part : {"gold_icon", "gold_label"}) ui[part]->setVisible(param.gold > 0);
  // With neither bar text nor rewards beside it, the level moves to the middle of its panel.
  if (!atCap && param.exp <= 0 && param.gold <= 0) {
    ui["lv"]->setAnchor(0.5, 0.5);
    ui["lv"]->setPosition(getCenterPos(ui["info_bg"]));
  }
  const bool stars = param.isKeyStage;
  ui["top_win_bg_1"]->setVisible(stars);
  ui["top_win_bg_2"]->setVisible(!stars);
  // Both start clear because playEnterAnim() fades them in.
  ui["info_bg"]->setOpacity(0);
  ui["battleStatistNode"]->setOpacity(0);
}

void StageDone::addHeroes() {
  heroes = std::make_unique<ResultHeroes>(
      param.heroInfos, mainLayer,
      ResultHeroes::Reports{.barStarted = [] { report("stagedone", "heroBarAnim"); },
                            .levelUp = [] { report("stagedone", "heroLevelup"); },
                            .full =
                                [this] {
                                  tellTeach("heroExpMax", mainLayer);
                                  endTeach("heroExpMax");
                                },
                            .addAnimation = [this](const auto& light) { addFcaOnce(light); }});
}

void StageDone::addLoots() {
  loots = std::make_unique<ResultLoots>(
      param.lootList, *this,
      ResultLoots::Reports{
          .pressed = [] { report("stagedone", "pressLoot"); },
          .iconShown = [this] { teach("clickNextStage", {.node = ui["next"], .container = mainLayer}); },
          .allShown = [this] { playButtonAnim(); }});
}

void StageDone::registerButtons() {
  onTap("replay", [this] { goOn(&StageDone::doClickReplay); },
        {.extraCheckHandler = [this](Point) { return param.isKeyStage; }});
  addShareButton(*this, param);
  leaveBy("next", [this] { goOn(&StageDone::doClickNext); });
  onTap("battleStatist", [] {
    stopBattleSound();
    report("stagedone", "showBattleCount");
    battleStatist::create(clientEngine()->unit_list);
  });
}

// --- entering ---

void StageDone::after(double seconds, std::function<void()> step) {
  mainLayer->run(engine::sequence({engine::delay(seconds), engine::call(lifetime.guard(std::move(step)))}));
}

void StageDone::onEnter() {
  report("stagedone", "createScene");
  // This goes first: it puts the outcome into the news before best rank, spoils and team level are
  // told.
  playEnterAnim();
  const auto newHero =
      std::ranges::find_if(param.lootList, [](const auto& loot) { return loot.type == "hero"; });
  // Only the first hero among the loot is announced, even if there are several.
  if (newHero != param.lootList.end()) announce(announcement::GetNewHero{newHero->id});
  if (param.bestRankReward && param.bestRankReward->reward > 0) tellBestRank(*param.bestRankReward);
  if (param.guildInstanceData) tellSpoils(*param.guildInstanceData);
  tellTeamLevel();
  if (playerlimit::checkAreaUnlock(player, "shop")) {
    teach("unlockShop");
    endTeach("unlockShop");
  }
  if (hasTriggerShop(player)) {
    // Remembered for leaving, when openTriggeredShop() asks for it.
    shopTriggered = true;
    const std::string& shop = getLastTriggerShopid(player);
    teach(shop == std::to_string(specialShop)     ? "unlockSpecialShop"
          : shop == std::to_string(soSpecialShop) ? "unlockSoSpecialShop"
                                                  : "unlockStarShop");
  }
  // Whatever else the team's new level has opened.
  FireEvent("playerLevelup");
}

void StageDone::playEnterAnim() {
  using namespace engine;
  const auto light = ui["light"];
  light->setOpacity(0);
  light->setVisible(true);
  light->run(sequence({fadeIn(fade), repeatForever(rotateBy(5, 360))}));
  const bool ofRaid = param.guildInstanceData.has_value();
  if (ofRaid) {
    ui["info_bg"]->setVisible(false);
  } else {
    ui["info_bg"]->run(fadeIn(fade));
  }
  ui["battleStatistNode"]->run(fadeIn(fade));
  if (param.isKeyStage && !ofRaid) {
    playStarAnim();
  } else {
    playWinAnim();
  }
  if (raid) raid->play();
  // In a raid the hero icons stay hidden, but their bars still run, so the timetable and the
  // reports are the same as elsewhere.
  const double heroesRest = heroes->play(anim_delay, !ofRaid);
  playNumberJumpAnim();
  // The loot waits for the icons to fade in, not for the bars: with five heroes it begins at 1.5 +
  // 0.6 = 2.1 while the bars may still be filling.
  const double lootsBegin = anim_delay + heroes->fadeTime();
  after(lootsBegin, [this] { loots->play(); });
  // The slowest part decides. Five heroes without a new level rest at 2.7, four loot icons from
  // 2.1 on at 2.9, and the counting at 2.5, so the news is released at 2.9 + 0.6 = 3.5 seconds.
  holdNews(std::max({heroesRest, lootsBegin + loots->popTime(), anim_delay + countingTime}) + breath);
}

void StageDone::holdNews(double seconds) {
  tellNews(News::outcome, [this, seconds] {
    // Below the buttons, so that the back key finds those first.
    openOnTop(moment, -1);
    moment->run(
        engine::sequence({engine::delay(seconds), engine::call(lifetime.guard([this] { releaseNews(); }))}));
    return moment;
  });
}

// Called when the time has run out and again from goOn(), whether or not that has happened. Both
// steps therefore have to bear a node that is already gone.
void StageDone::releaseNews() {
  leaveTop(moment);
  moment->removeFromParent();
}

void StageDone::tellTeamLevel() {
  // A single segment means that the experience stayed within one level; each further one stands
  // for a level that was passed.
  if (param.playerInfo.animList.size() <= 1) return;
  setString(ui.get<Label>("lv"), T(LSTR("SHORT.LEVEL_NUMBER"), param.playerInfo.level));
  showTeamLevelMax(param.playerInfo.level);
  announce(announcement::PlayerLevelup{});
}

void StageDone::showTeamLevelMax(int level) {
  if (level < parameter::team_level_max) return;
  ui["lbContainer"]->setVisible(false);
  ui["mlContainer"]->setVisible(true);
}

void StageDone::playStarAnim() {
  using namespace engine;
  report("stagedone", "starAnimEnd");
  // Without a rating no star is marked as lost, and the loop below, which then counts from 0,
  // lights none either. With two stars only the third is marked, and the reason appears.
  const int stars = param.stars.value_or(3);
  // One is for the victory itself.
  ui["lost_star_2"]->setVisible(stars < 2);
  ui["lost_star_3"]->setVisible(stars < 3);
  ui["lost_star_reason"]->setVisible(stars < 3);
  if (param.mercenaryInfo)
    setString(ui.get<Label>("lost_star_reason"), T(LSTR("STAGEDONE.HIRED_HEROES_COST_A_STAR__TOO")));
  for (int i = 0; i < param.stars.value_or(0) && i < 3; ++i) {
    const auto star = ui["star_" + std::to_string(i + 1)];
    star->setScale(0);
    star->setVisible(true);
    // Each flash comes 0.2 seconds before its star starts to grow: the third at 1.1, its star at
    // 1.3.
    after(0.3 + 0.4 * i, [this, i] {
      auto flash = createFcaNode("eff_UI_battle_skill_cast");
      flash->setPosition(castPlaces[i]);
      mainLayer->addChild(flash);
      addFcaOnce(flash);
    });
    star->run(sequence({delay(0.5 + 0.4 * i), easeElasticOut(scaleTo(0.5, 1)), call([i] {
                          if (i == 0) report("stagedone", "firstStarAnim");
                        })}));
  }
}

void StageDone::playWinAnim() {
  using namespace engine;
  auto tag =
      createSprite(art + (param.guildInstanceData ? "guild/stagedone_end_tag.png" : "stagedone_win_tag.png"));
  tag->setPosition(winPlace);
  tag->setScale(0);
  mainLayer->addChild(tag, 1);
  tag->run(easeElasticOut(scaleTo(fade, 1)));
  // The flash starts as soon as the tag has its full size, from the same place, and grows to
  // double while it fades; then it removes itself.
  after(fade, [this] {
    auto flash = createSprite(art + "stagedone_win_tag_light.png");
    flash->setPosition(winPlace);
    mainLayer->addChild(flash, 1);
    flash->run(sequence({spawn({fadeOut(fade), scaleTo(fade, 2)}), removeSelf()}));
  });
}

void StageDone::playNumberJumpAnim() {
  // Starting below zero makes the counter wait out the same delay as the heroes. Until then the
  // callback answers false and leaves the labels alone.
  countTime = -anim_delay;
  updateUntil("number_jump", [this](double dt) {
    countTime += dt;
    if (countTime <= 0) return false;
    std::int64_t exp = countedUp(param.exp, countTime), gold = countedUp(param.gold, countTime);
    const bool done = exp >= param.exp || gold >= param.gold;
    // The exact amounts are set at the end, so that a last frame that overshoots does not show in
    // the figures.
    if (done) {
      exp = param.exp;
      gold = param.gold;
    }
    setString(ui.get<Label>("exp_label"), "+" + formatNumWithComma(exp));
    setString(ui.get<Label>("gold_label"), "+" + formatNumWithComma(gold));
    return done;
  });
}

bool StageDone::usedUpToday() const {
  const int limit = stageProfile(param.stage_id)->dailyLimit;
  // A limit of 0 means none. The count is kept under the normal stage's id, so an elite stage is
  // translated before it is looked up.
  return limit > 0 && getStageLimit(player, elite2NormalStage(param.stage_id)) >= limit;
}

void StageDone::playButtonAnim() {
  // The fading must not start over if the end of the loot is reported again.
  if (std::exchange(buttonsIn, true)) return;
  const std::string_view type = stageType(param.stage_id);
  // A button that stays clear takes no tap.
  ui["replay"]->setOpacity(0);
  ui["replay"]->setVisible(param.isKeyStage);
  // A stage of another kind, or one whose daily limit is reached, keeps its replay button clear
  // and thereby dead.
  if ((type == "normal" || type == "elite") && !usedUpToday()) ui["replay"]->run(engine::fadeIn(fade));
  ui["next"]->setOpacity(0);
  ui["next"]->setVisible(true);
  ui["next"]->run(engine::fadeIn(fade));
}

// --- leaving ---

void StageDone::goOn(void (StageDone::*way)()) {
  // The hold is lifted first, or a player who leaves early would have to wait for it. The leaving
  // itself then takes its turn in the news, shows nothing of its own, and is dropped if the screen
  // has gone by then.
  releaseNews();
  tellNews(News::wayOn, [leave = lifetime.guard([this, way] { (this->*way)(); })]() mutable -> NodePtr {
    leave();
    return nullptr;
  });
}

bool StageDone::openTriggeredShop() {
  const std::string shop = getLastTriggerShopid(player);
  // All three are needed: a shop triggered by this battle, an id for it, and a shop screen to
  // open. On false the caller goes its usual way.
  if (!shopTriggered || shop.empty() || !hasScreen("shop")) return false;
  openScreen("shop", Value::record({{"id", shop}, {"replace", true}}));
  return true;
}

void StageDone::doClickReplay() {
  stopBattleSound();
  report("stagedone", "clickReply");
  playMusic(music("map"));
  if (openTriggeredShop()) return;
  endTeach("clickNextStage");
  openScreen("stagedetail",
             Value::record({{"stage", param.stage_id}, {"isGetWay", param.gwMode}, {"replace", true}}));
}

void StageDone::doClickNext() {
  stopBattleSound();
  report("stagedone", "clickNext");
  if (openTriggeredShop()) return;
  reportTeach("clickNextStage");
  endTeach("clickNextStage");
  playMusic(music("map"));
  // Stage and trial are copied before leaveScene(), since the screen and its account may not
  // outlast it. Nothing after that call touches a member.
  const int stage = param.stage_id;
  const std::string trial = param.actType;
  leaveScene(*this);
  if (stageType(stage) == "act") openScreen("exercise", Value::record({{"type", trial}, {"replace", true}}));
  // The timer holds only the stage number, so it can fire half a second later without this screen.
  ListenTimer(Timer::Once(0.5), [stage] { FireEvent("WinBackToSelect", {stage}); });
}

}  // namespace qv::ui
