/*
 * Shows what a composition takes, yields and costs, and sends it to the server once the price is
 * settled. openComposeWindow works out the plan, and the window keeps its own copy, which does not
 * change while it is open. The button goes through askToPay, which gets price() for the amount and
 * doCompose() for the payment. A success closes the window, a failure leaves it open, and the
 * composed function hears of both.
 */
#include "screens/items/composewindow.h"

#include "core/localstring.h"
#include "core/text.h"
#include "net/requestdata.h"
#include "player/stages.h"
#include "tables/items.h"
#include "tables/units.h"
#include "ui/followplayer.h"
#include "ui/guide.h"
#include "ui/handydialog.h"
#include "ui/layout/readnode.h"
#include "ui/payment.h"
#include "ui/report.h"
#include "ui/toast.h"
#include "ui/widget/itemicon.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr Point fragmentPlace{300, 288}, composeProductPlace{500, 288};
constexpr double titleWidth = 360;

std::string nameOf(int product) {
  if (itemType(product) == "hero") return unitName(product);
  auto item = itemProfile(product);
  return item ? T(LSTR(item->name)) : "";
}

}  // namespace

// The caller's handler stays in the request; only data and pays are set here. The message names
// the product and the ordinary fragments, while the universal ones and the cost go only into the
// request data.
void composeFragments(const ComposePlan& plan, Request request) {
  Message message = upmsg("fragment_compose");
  message["_fragment"] = plan.makeId;
  message["_frag_amount"] = plan.fragmentsUsed();
  request.data = FragmentCompose{plan.id, plan.fragmentsUsed(), plan.universalUsed(), plan.cost, plan.makeId};
  request.pays = true;
  send(std::move(message), "fragment_compose", std::move(request));
}

ComposeWindow::ComposeWindow(const ComposePlan& plan, std::function<void(bool success)> composed)
    : PopWindow("fragmentcompose", {.z = 120}), plan(plan), composed(std::move(composed)) {
  editorui(nodeList("bag", "compose"), ui, container);
  setString(ui.get<Label>("name"), T(LSTR("EQUIPCRAFT.SYNTHESIS_S"), nameOf(plan.makeId)));
  shrinkNodeToWidth(ui["name"], titleWidth);
  addIcons();
  ui["universal"]->setVisible(plan.lackAmount() > 0);
  cost = addPriceLine(ui["cost_bg"], T(LSTR("EQUIPCRAFT.SYNTHESIS_COST_")), plan.cost, {0, 16});
  // The end of the amount is the width of the whole row, which is then centred: a row of 120 on a
  // ground of 200 starts at 40.
  const double width = cost.amount->position().x + cost.amount->contentSize().width;
  cost.row->setPosition((ui["cost_bg"]->contentSize().width - width) / 2, 16);
  followPlayer(container, [this] { refreshCostColor(); });
  onTap("ok", [this] {
    askToPay({.price = lifetime.guard([this] { return price(); }),
              .pay = lifetime.guard([this](int) { doCompose(); }),
              .coin = "gold"});
  });
  leaveBy("close", [this] { close(); });
  leaveBeside(
      ui["frame"], [this] { close(); }, 10);
}

void openComposeWindow(int fragment, std::function<void(bool success)> composed) {
  const std::optional<ComposePlan> plan = composePlan(player, fragment);
  if (!plan) return;
  report("fragmentcompose", "createWindow");
  openWindow<ComposeWindow>(*plan, std::move(composed));
}

void ComposeWindow::addIcons() {
  auto fragment = readequip::createFragment(plan.id);
  fragment->setPosition(fragmentPlace);
  container->addChild(fragment, 2);
  auto product = readequip::createIcon(plan.makeId);
  product->setPosition(composeProductPlace);
  container->addChild(product, 2);
  setString(ui.get<Label>("amount_label"), std::to_string(plan.fragmentAmount));
  setLabelColor(ui.get<Label>("amount_label"), plan.lackAmount() > 0 ? red : cream);
  setString(ui.get<Label>("amount_need_label"), "/" + std::to_string(plan.needAmount));
}

void ComposeWindow::refreshCostColor() {
  setLabelColor(cost.amount, plan.cost > player.money() ? red : cream);
}

// The plan is fixed but the player is not, so it is checked again at the payment. Lack of
// fragments and a hero already owned are told here; any other result yields the cost, and too
// little gold is not turned away here.
std::optional<int> ComposeWindow::price() const {
  switch (plan.check(player)) {
    case ComposeObstacle::fragments:
      showToast(T(LSTR("FRAGMENTCOMPOSE.INSUFFICIENT_FRAGMENT_SYNTHESIS_FAILED")));
      return std::nullopt;
    case ComposeObstacle::heroOwned:
      showToast(T(LSTR("FRAGMENTCOMPOSE.YOU_HAVE_ALREADY_GOT_THIS_HERO")));
      return std::nullopt;
    default:
      return plan.cost;
  }
}

void ComposeWindow::doCompose() {
  // Only close is tied to the window's lifetime. composed is a copy held by the handler, so it can
  // be called after the window has gone, even when close() has just run.
  composeFragments(plan, {.handler = [close = lifetime.guard([this] { close(); }),
                                      composed = composed](const Reply& reply) mutable {
                     if (reply.success) endLesson("composeFragment");
                     if (reply.success) close();
                     if (composed) composed(reply.success);
                   }});
}

void ComposeWindow::close() {
  report("fragmentcompose", "closeWindow");
  destroy();
}

}  // namespace qv::ui
