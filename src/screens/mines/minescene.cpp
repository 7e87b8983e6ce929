/*
 * Builds the frame that the mine screens have in common and runs a paid search from the price to
 * the answer. A derived screen calls paySearch, whose search function can then call lookAround and
 * askForTreasure. If an answer is lost or the day turns meanwhile, behind is set, and catchUp,
 * which runs with the updates, fetches the treasures again and hands over to showTreasures.
 */
#include "screens/mines/minescene.h"

#include "core/localstring.h"
#include "core/text.h"
#include "core/writing.h"
#include "player/excavation.h"
#include "player/herostates.h"
#include "ui/followplayer.h"
#include "ui/handydialog.h"
#include "ui/layout/readnode.h"
#include "ui/openscreen.h"
#include "ui/payment.h"
#include "ui/readaction.h"
#include "ui/toast.h"
#include "view/placement.h"

namespace qv::ui::mines {

namespace {

constexpr Color3 affordable{255, 174, 53}, tooDear{255, 0, 0};
constexpr double circleRadius = 20;

}  // namespace

MineScene::MineScene(const std::string& identity) : BaseScene(identity) {
  editorui(nodeList("mines", "frame"), ui, mainLayer);
  editorui(nodeList("mines", identity), ui, mainLayer);
  // The order of the layouts matters: info_layer has to be in ui before the nodes of the
  // information can be put into it.
  editorui(nodeList("mines", identity + "_info"), ui, ui.get<Layer>("info_layer"));
  // Kept before anything moves the icon, since lookAround needs its resting place.
  magnifierPlace = ui["search_icon"]->position();
  leaveBy("back_button", [this] { leaveScene(*this); });
  shrinkAlike({ui["history_button_label"], ui["explain_button_label"]}, 100);
  onTap("histroy_button", [] { openScreen("excavatehistory"); });
  onTap("explain_button", [] { openScreen("excavateexplain"); });
  followPlayer(mainLayer, [this] {
    refreshHistoryTag();
    refreshCostLabel();
  });
  registerUpdateHandler("catch_up", [this](double) { catchUp(); });
  ListenEvent(
      "excavateBeAttacked", [this] { refreshHistoryTag(); }, visibleEventScope);
}

void MineScene::searchButton(const std::string& name, std::function<void()> clickHandler) {
  onTap(name, std::move(clickHandler),
        {.morePresses = {ui["search_label_press"], ui["research_label_press"]}});
}

void MineScene::refreshHistoryTag() {
  ui["history_red_tag"]->setVisible(checkUnreadExcavateHistory(player));
}

void MineScene::refreshCostLabel() {
  const int cost = excavation::getExcavateSearchCost(player);
  const auto label = ui.get<Label>("cost_label");
  setString(label, formatNumWithComma(cost));
  // A price equal to the player's gold can still be paid, so red begins one coin above it.
  setLabelColor(label, cost > player.money() ? tooDear : affordable);
}

bool MineScene::checkSearchesLeft() {
  if (!excavation::checkSearchTimeMax(player)) return true;
  showToast(T(LSTR("MAP.TODAY_THE_SEARCH_HAS_REACHED_THE_MAXIMUM_NUMBER_OF_TIMES_")));
  return false;
}

void MineScene::paySearch(std::function<std::string(int price)> question, std::function<void()> search) {
  // A function rather than a number, so that the daily limit and the cost are read when the
  // payment asks for them. At the limit the toast has been shown and there is no price.
  const auto price = []() -> std::optional<int> {
    if (!checkSearchesLeft()) return std::nullopt;
    return excavation::getExcavateSearchCost(player);
  };
  askToPay({.price = price,
            .question = std::move(question),
            .pay = lifetime.guard([search = std::move(search)](int) { search(); }),
            .coin = "gold"});
}

void MineScene::lookAround(std::function<void()> ended) {
  // The circle is drawn around the remembered place and not the present position, so repeated
  // searches do not let the icon drift.
  updateUntil("iconMoveCircle", getMoveCircleAction({.node = ui["search_icon"],
                                                     .center = magnifierPlace,
                                                     .radius = circleRadius,
                                                     .target = 1,
                                                     .callback = std::move(ended)}));
}

void MineScene::askForTreasure(std::function<void(const SearchResult&)> ended) {
  searchTreasure(lifetime, [this, ended = std::move(ended), asked = player.now()](const SearchResult& found) {
    // The time of asking is captured with the request. An answer from across the change of day
    // also counts as behind, because searches are counted by day. The flag is set before the
    // caller hears the result.
    behind = !found.answered || player.dayTurnedMeanwhile(asked);
    ended(found);
  });
}

void MineScene::catchUp() {
  // Waits until the line stands and no request is open, so the flag may stay set for many updates.
  if (!behind || isDisconnected() || openRequests() > 0) return;
  // Cleared before asking, or the next updates could ask again for the same reason.
  behind = false;
  refreshMines(lifetime, [this] { showTreasures(); });
}

}  // namespace qv::ui::mines
