/*
 * Adds what particular modes show beside the battle result. tellBestRank queues a window about a
 * new best rank as news, and tellSpoils opens separate screens for guild loot and a broken record.
 * RaidSummary is a panel on the result screen: its constructor builds it hidden with the old
 * progress drawn, and play reveals it and drives count until one second has passed.
 */
#include "screens/result/modepanels.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "core/writing.h"
#include "screens/announce/announcewindow.h"
#include "screens/result/countup.h"
#include "ui/layout/readnode.h"
#include "ui/news.h"
#include "ui/openscreen.h"
#include "ui/popwindow.h"
#include "ui/widget/richtext.h"

namespace qv::ui {

namespace {

// Progress is counted in ten-thousandths of the stage, so 1234 is 12.34 percent. Dividing by this
// gives the share for a bar, dividing by 100 the percentage for the text.
constexpr double wholeStage = 10000;

class BestRankWindow : public PopWindow {
 public:
  explicit BestRankWindow(const BestRankReward& reward) : PopWindow("bestRank", {.zooms = false}) {
    editorui(nodeList("stagedone", "pvpreward"), ui, container);
    setString(ui.get<Label>("reward"), formatNumWithComma(reward.reward));
    ui.control<RichText>("historyRank")
        ->setString(
            T(LSTR("STAGEDONE.TEXT_NORMALBUTTON_HISTORICAL_HIGH_RANK_ARTNUM_SMALL_PVP__D"), reward.bestRank));
    ui.control<RichText>("currentRank")
        ->setString(
            T(LSTR("STAGEDONE.TEXT_NORMALBUTTON_CURRENT_RANK_ARTNUM_SMALL_PVP__DTEXT_NORMALBUTTON__SPRITE_"
                   "UIALPHAHVGAPVPPVP_UPPNGTEXT_PRESSBUTTON__DTEXT_NORMALBUTTON__"),
              reward.currentRank, reward.bestRank - reward.currentRank));
    turnForever(ui["light"]);
    leaveBy("closeRewardInfo");
  }
};

}  // namespace

void tellBestRank(const BestRankReward& reward) {
  // The reward is captured by value, so the window can still be filled if the news is shown after
  // the caller has returned.
  tellNews(News::reward, [reward] { return openWindow<BestRankWindow>(reward); });
}

// The two parts are independent: either, both or neither screen may open. Loot is passed on as a
// table from id to amount.
void tellSpoils(const GuildInstanceData& data) {
  if (!data.specialLoots.empty()) {
    Value loots = Value::table();
    for (const auto& [id, amount] : data.specialLoots) loots.set(id, amount);
    openScreen("guildLoots", loots);
  }
  if (data.breakHistory) openScreen("guildHistoryRank", data.breakHistory->value());
}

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
  // A layout without this clip is passed over. The share is limited to 0 through 1, so the stencil
  // never grows beyond its full width.
  if (node) node->stencil()->setScale(std::clamp(share, 0.0, 1.0), 1);
}

std::string RaidSummary::progressText(int growth, double seconds) {
  const double whole = growth / 100.0;
  // In the end the hundredths are shown, too, however few they are.
  const double reached = seconds < 1 ? std::floor(whole * 2 * seconds) : whole;
  return "+" + percentText(textOf(Value(std::min(reached, whole))));
}

void RaidSummary::count(double seconds) {
  // Progress that went down counts as no growth, so the text stays at zero and the new bar rests
  // on the old one.
  const int growth = std::max(0, data.nowProgress - data.oldProgress);
  setString(ui.get<Label>("progressNum"), progressText(growth, seconds));
  setString(ui.get<Label>("damage"), formatNumWithComma(double(countedUp(data.damage, seconds))));
  setString(ui.get<Label>("goldMoney"), formatNumWithComma(double(countedUp(data.gold, seconds))));
  // The bar keeps pace with the percentage and is full grown after half a second, while damage and
  // gold take the whole second. From 2500 with a growth of 1000 it stands at 0.3 after 0.25
  // seconds.
  showProgress("clippingNodeNow", (data.oldProgress + growth * std::min(1.0, seconds * 2)) / wholeStage);
}

void RaidSummary::play() {
  screen.updateUntil("raidSummary", [this](double dt) {
    time += dt;
    // A start below zero works as a delay: the panel stays hidden until time reaches zero.
    if (time < 0) return false;
    root->setVisible(true);
    count(time);
    // Checked after count, so the last call has at least one full second and leaves the exact
    // totals. The step captures this, so the summary has to live until then.
    return time >= 1;
  });
}

}  // namespace qv::ui
