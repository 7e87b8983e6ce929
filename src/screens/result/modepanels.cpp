#include "screens/result/modepanels.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "core/writing.h"
#include "engine/tap.h"
#include "screens/announce/announcewindow.h"
#include "screens/result/countup.h"
#include "ui/back.h"
#include "ui/layout/readnode.h"
#include "ui/openscreen.h"
#include "ui/widget/richtext.h"
#include "view/geometry.h"

namespace qv::ui {

namespace {

constexpr double pause = 3;  // seconds that the screen waits, and takes no taps meanwhile
constexpr double wholeStage = 10000;

// Blocks the screen for a while and then goes on.
void goOnLater(BaseScene& screen, std::function<void()> next) {
  screen.mainLayer->setTouchEnabled(false);
  screen.scene->run(engine::sequence(
      {engine::delay(pause), engine::call([layer = std::weak_ptr(screen.mainLayer), next = std::move(next)] {
         if (auto main = layer.lock()) main->setTouchEnabled(true);
         next();
       })}));
}

}  // namespace

// --- the arena ---

ArenaRewardPanel::ArenaRewardPanel(BaseScene& screen, const BestRankReward& reward)
    : screen(screen), layer(make<engine::ColorLayer>(Color4{0, 0, 0, 150})) {
  auto content = make<Layer>();
  layer->addChild(content);
  editorui(nodeList("stagedone", "pvpreward"), ui, content);
  setString(ui.get<Label>("reward"), formatNumWithComma(reward.reward));
  ui.control<RichText>("historyRank")
      ->setString(
          T(LSTR("STAGEDONE.TEXT_NORMALBUTTON_HISTORICAL_HIGH_RANK_ARTNUM_SMALL_PVP__D"), reward.bestRank));
  ui.control<RichText>("currentRank")
      ->setString(
          T(LSTR("STAGEDONE.TEXT_NORMALBUTTON_CURRENT_RANK_ARTNUM_SMALL_PVP__DTEXT_NORMALBUTTON__SPRITE_"
                 "UIALPHAHVGAPVPPVP_UPPNGTEXT_PRESSBUTTON__DTEXT_NORMALBUTTON__"),
            reward.currentRank, reward.bestRank - reward.currentRank));
  markWayOut(ui["closeRewardInfo"]);
  layer->setVisible(false);
  layer->setTouchHandler([this](const Touch& event) { return touch(event); }, -100, true);
  screen.scene->addChild(layer, 1);
}

void ArenaRewardPanel::play() {
  goOnLater(screen, lifetime.guard([this] {
    layer->setVisible(true);
    turnForever(ui["light"]);
  }));
}

bool ArenaRewardPanel::touch(const Touch& event) {
  if (!layer->visible()) return false;
  const auto press = ui["closeRewardInfo_press"];
  if (event.phase == TouchPhase::Began) {
    press->setVisible(containsPoint(ui["closeRewardInfo"], event.point));
  } else if (event.phase == TouchPhase::Ended && press->visible()) {
    engine::runTap([this] { layer->setVisible(false); });
  } else if (event.phase == TouchPhase::Cancelled) {
    press->setVisible(false);
  }
  return true;
}

// --- the guild's raid ---

RaidSummary::RaidSummary(BaseScene& screen, const GuildInstanceData& data)
    : screen(screen), data(data), root(make<Sprite>()) {
  auto content = make<Layer>();
  root->addChild(content);
  root->setVisible(false);
  screen.mainLayer->addChild(root, 5);
  editorui(nodeList("stagedone", "guildinstance"), ui, content);
  if (data.guildCoin != 0)
    ui.control<RichText>("coin")->setString(T(LSTR("stagedone.1.10.1.004"), data.guildCoin));
  showProgress("clippingNodeOld", data.oldProgress / wholeStage);
}

void RaidSummary::showProgress(const char* clip, double share) {
  auto node = ui.get<ClippingNode>(clip);
  if (node) node->stencil()->setScale(std::clamp(share, 0.0, 1.0), 1);
}

std::string RaidSummary::progressText(int growth, double seconds) {
  const double whole = growth / 100.0;
  // In the end the hundredths are shown, too, however few they are.
  const double reached = seconds < 1 ? std::floor(whole * 2 * seconds) : whole;
  return "+" + percentText(textOf(Value(std::min(reached, whole))));
}

void RaidSummary::count(double seconds) {
  const int growth = std::max(0, data.nowProgress - data.oldProgress);
  setString(ui.get<Label>("progressNum"), progressText(growth, seconds));
  setString(ui.get<Label>("damage"), formatNumWithComma(double(countedUp(data.damage, seconds))));
  setString(ui.get<Label>("goldMoney"), formatNumWithComma(double(countedUp(data.gold, seconds))));
  showProgress("clippingNodeNow", (data.oldProgress + growth * std::min(1.0, seconds * 2)) / wholeStage);
}

void RaidSummary::play() {
  screen.updateUntil("raidSummary", [this](double dt) {
    time += dt;
    if (time < 0) return false;
    root->setVisible(true);
    count(time);
    return time >= 1;
  });
  if (!data.specialLoots.empty()) {
    Value loots = Value::table();
    for (const auto& [id, amount] : data.specialLoots) loots.set(id, amount);
    // Its window leads on to the record.
    const Value record = data.breakHistory ? data.breakHistory->value() : Value();
    const Value won = Value::record({{"loots", loots}, {"breakHistory", record}});
    goOnLater(screen, [won] { openScreen("guildLoots", won); });
  } else if (data.breakHistory) {
    goOnLater(screen, [record = data.breakHistory->value()] { openScreen("guildHistoryRank", record); });
  }
}

}  // namespace qv::ui
