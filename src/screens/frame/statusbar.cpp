/*
 * Reads the bar's layouts into sb_ui, hangs taps on their nodes, and from then on redraws a figure
 * when the player's value differs from the one drawn last. update walks through barFigures,
 * updateMRV makes the new digits, and alignFigures fits together all figures that share the board.
 * bar_config keeps the last value and digits of each figure by its name. Nodes are found in sb_ui
 * by name, so a layout has to be read before buttons or figures use it. The vitality card is
 * separate: it lives from press to lift and renews its own text meanwhile.
 */
#include "screens/frame/statusbar.h"

#include <algorithm>

#include "net/clientstate.h"
#include "player/account.h"
#include "player/rewardcalendar.h"
#include "screens/frame/framework.h"
#include "screens/frame/headblock.h"
#include "screens/frame/uires.h"
#include "screens/offers/activities.h"
#include "ui/back.h"
#include "ui/handydialog.h"
#include "ui/layout/readnode.h"
#include "view/numbers.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr int barPriority = -16;
constexpr double digitPadding = -3;
constexpr double figuresBegin = 28;  // right of the button for more vitality

// There is no default case, so a compiler that checks switches over enums can point out a new type
// that has no layout here.
const char* layoutOf(InfoBarType type) {
  switch (type) {
    case InfoBarType::crusadeShop:
      return "crusadebar";
    case InfoBarType::pvpShop:
      return "pvpbar";
    case InfoBarType::guildShop:
      return "guildbar";
    case InfoBarType::common:
      break;
  }
  return "commonbar";
}

// Null for an unknown name. The pointer may be kept, because the list behind it is built once and
// stays.
const BarFigure* figureOf(const std::string& name) {
  for (const BarFigure& figure : barFigures()) {
    if (figure.name == name) return &figure;
  }
  return nullptr;
}

}  // namespace

StatusBar::StatusBar(Framework& frame) : frame(frame) {
  if (frame.options.isHub) head = std::make_unique<HeadBlock>(frame);
  sbCreateTitle();
  if (frame.options.isHub) {
    sbCreateTitleButton();
  } else {
    sbCreateBack();
  }
}

// Defined here because HeadBlock is only declared in the header, and unique_ptr needs the whole
// type to delete it.
StatusBar::~StatusBar() = default;

// Expects the pressed look under the node's name with "_press" added, as "money_bg_press" for
// "money_bg".
void StatusBar::addButton(const std::string& key, const std::string& node, std::function<void()> action) {
  frame.onTap({key, barPriority}, std::move(action),
              {.button = sb_ui[node], .press = sb_ui[node + "_press"]});
}

void StatusBar::sbCreateTitle() {
  const InfoBarType type = sbGetInfoBarType(frame.identity, frame.addition["shopName"].text());
  NodeReader(frame.titleLayer, &sb_ui).addNode(nodeList("frame", layoutOf(type)));
  // The shop bars end here; the buttons below stand on nodes of the common bar.
  if (type != InfoBarType::common) return;
  addButton("add_money", "money_bg", [this] { frame.doClickMidas(); });
  addButton("add_rmb", "rmb_bg", [this] { frame.doClickrmb(); });
  addVitalityButtons();
}

void StatusBar::addVitalityButtons() {
  constexpr double plusRadius = 30;
  // The plus lies on the board and is asked first.
  const auto plus = sb_ui["add_vitality"];
  // Held weakly, so the press handlers neither keep the picture alive nor touch it after it is
  // gone.
  std::weak_ptr<Node> press = sb_ui["add_vitality_press"];
  auto show = [press](bool pressed) {
    if (auto node = press.lock()) node->setVisible(pressed);
  };
  frame.btRegisterCircleClick(
      {.key = "add_vitality", .priority = barPriority - 1},
      {.center = plus->position(),
       .radius = plusRadius,
       .parent = sb_ui["vit_bg"],
       .clickHandler = [](Point) { showHandyDialog(HandyDialog::buyVitality, {.active = true}); },
       .pressHandler = [show] { show(true); },
       .cancelPressHandler = [show] { show(false); }});
  // The whole board answers to press and lift instead of a click, so the card goes as soon as the
  // finger does.
  frame.btRegisterButtonClick({.key = "vit_board", .priority = barPriority},
                              {.button = sb_ui["vit_bg"],
                               .clickInterval = std::nullopt,
                               .pressHandler = [this] { createPromptCard(); },
                               .liftHandler = [this](Point, bool) { destroyPromptCard(); }});
}

void StatusBar::sbCreateBack() {
  NodeReader(frame.titleLayer, &sb_ui).addNode(nodeList("frame", "back"));
  const auto back = sb_ui["back"];
  // The layout's own place is remembered once. Each time the edges are applied they are added to
  // that place and not to one that was already shifted.
  keepAtEdges(back, [place = back->position()](const DisplayVertex& edges) {
    return place + Point{edges.left, 0};
  });
  addButton("back_button", "back", [this] { frame.doClickBack(); });
  markWayOut(back);
}

void StatusBar::sbCreateTitleButton() {
  NodeReader reader(frame.titleLayer, &sb_ui);
  reader.addNode(nodeList("frame", "titlebuttons"));
  sb_ui["dailylogin"]->setPosition(uires::dailylogin.position);
  sb_ui["recharge"]->setPosition(uires::recharge.position);
  sb_ui["activity"]->setPosition(uires::activity.position);
  addButton("dailylogin", "dailylogin", [this] { frame.showDailyLogin(); });
  addButton("recharge", "recharge", [this] { frame.doClickrmb(); });
  addButton("activity", "activity", [this] { frame.showActivity(); });
  if (clientState().apprIsVisiable) {
    reader.addNode(nodeList("frame", "appremark"));
    keepAtEdges(sb_ui["appremark"], [](const DisplayVertex& edges) {
      return uires::appremark + Point{edges.left, 0};
    });
    addButton("appremark", "appremark", [this] { frame.showAppremark(); });
  }
  // Has to follow the reading of the layout, since it looks for the sign-in button in sb_ui.
  sbRefreshDailyloginTag();
}

void StatusBar::sbRefreshDailyloginTag() {
  const auto button = sb_ui["dailylogin"];
  // Without the hub's buttons there is nothing to mark.
  if (!button) return;
  activities::refesh(button);
  // The old mark goes before the question whether a reward is due, so it vanishes once the reward
  // is taken and is not doubled while it is still due.
  if (NodePtr tag = sb_ui["dlTag"]) tag->removeFromParent();
  if (!isSignInDue(player)) return;
  auto tag = createSprite("UI/alpha/HVGA/main_deal_tag.png");
  tag->setPosition(button->contentSize().width - 8, button->contentSize().height - 8);
  button->addChild(tag, 5);
  tag->setName("dlTag");
  sb_ui.set("dlTag", tag);
}

void StatusBar::sbRefreshHead() {
  if (head) head->refresh();
}

// Figures.

void StatusBar::sbInitBarConfig() {
  // Values and digits stay as they are, so this alone redraws nothing.
  for (auto& [name, drawn] : bar_config) drawn.hasInit = false;
}

void StatusBar::update(bool force) {
  if (!player.initialized) return;
  for (const BarFigure& figure : barFigures()) {
    // preValue is empty until the first drawing and then differs from every number, so a figure of
    // 0 is drawn too.
    if (bar_config[figure.name].preValue == figure.value(player)) continue;
    const bool waits =
        (figure.name == "money" && player.addMoneySilent) || (figure.name == "rmb" && player.addrmbSilent);
    if (waits && !force) continue;
    updateMRV(figure.name);
  }
  if (head) head->update();
}

// A given value is drawn in place of the player's, for instance a step in counting up. It also
// becomes preValue, so the next update that doesn't wait sees the difference and draws the true
// value.
void StatusBar::updateMRV(const std::string& name, std::optional<std::int64_t> value) {
  const BarFigure* figure = figureOf(name);
  if (!figure) return;
  Drawn& drawn = bar_config[name];
  // Noted before the board is looked for. A figure without a board on this bar thus counts as
  // settled and isn't tried again until its value changes.
  drawn.preValue = value.value_or(figure->value(player));
  const auto board = sb_ui[figure->bgNode];
  if (!board) return;
  if (drawn.textNode) drawn.textNode->removeFromParent();
  const bool jumps = std::exchange(drawn.hasInit, true);
  drawn.textNode = getNumberNode(figureText(*figure, *drawn.preValue),
                                 {.padding = digitPadding, .folder = figureDigits(*figure, player)});
  board->addChild(drawn.textNode);
  // Must come before the jump, which is measured by this scale: at 0.8 the digits grow to 1.2 and
  // return to 0.8.
  const double scale = alignFigures(figure->bgNode);
  if (!jumps) return;
  drawn.textNode->run(engine::sequence({engine::scaleTo(0.2, uires::mrv_scale_large * scale),
                                        engine::scaleTo(0.2, uires::mrv_scale * scale)}));
}

// The figures of a board share its room. Answers how much they shrink for it.
double StatusBar::alignFigures(const std::string& board) {
  // Widths are added unscaled, and the board's right end is the largest rightPoint, as a figure
  // that leans on another has 0 there. On the vitality board the room is 106 - 28 = 78. Digits 60
  // and 44 wide need 104, so both shrink to 0.75; with 70 in all they keep scale 1.
  double width = 0, end = 0;
  for (const BarFigure& figure : barFigures()) {
    const auto& node = bar_config[figure.name].textNode;
    if (figure.bgNode != board || !node) continue;
    width += node->contentSize().width;
    end = std::max(end, figure.rightPoint);
  }
  const double scale = std::min(1.0, (end - figuresBegin) / width);
  // Goes in the order of barFigures, because a figure that leans on another reads the position
  // just given to that one.
  for (const BarFigure& figure : barFigures()) {
    if (figure.bgNode == board) alignFigure(figure, scale);
  }
  return scale;
}

void StatusBar::alignFigure(const BarFigure& figure, double scale) {
  const auto& node = bar_config[figure.name].textNode;
  if (!node) return;
  node->setAnchor(0.5, 0.5);
  const double middle = sb_ui[figure.bgNode]->contentSize().height / 2;
  double end = figure.rightPoint;
  if (!figure.rightNode.empty()) {
    const auto& right = bar_config[figure.rightNode].textNode;
    // The neighbour isn't drawn yet. Its own drawing aligns the whole board again and places this
    // one too.
    if (!right) return;
    // The digits overlap by the padding, also where two figures meet.
    end = right->position().x - right->contentSize().width * scale / 2;
  }
  node->setScale(scale);
  node->setPosition(end - node->contentSize().width * scale / 2, middle);
}

// The card that tells when the vitality is back, as long as a finger rests on the board.

void StatusBar::createPromptCard() {
  // A second press replaces the card instead of laying another over it.
  destroyPromptCard();
  ppContainer = make<Node>();
  frame.infoLayer->addChild(ppContainer, 60);
  refreshPromptCard();
  // Renews the text about once a second. Subtracting 1 instead of starting from 0 keeps the
  // remainder, so 1.02 leaves 0.02 and the clock doesn't fall behind. It answers true once the
  // card is gone.
  frame.updateUntil("refreshVitalityPrompt", [this, passed = 0.0](double dt) mutable {
    passed += dt;
    if (ppContainer && passed > 1) {
      passed -= 1;
      refreshPromptCard();
    }
    return !ppContainer;
  });
}

void StatusBar::refreshPromptCard() {
  // Built anew each time, because the board is cut to the size of the text. ppContainer has to
  // exist, which both callers see to.
  ppContainer->removeAllChildren();
  auto label = createttf(getVitalityPromptText(player), 20);
  label->setAlignment(HorizontalAlignment::Left);
  setLabelShadow(label, {0, 0, 0}, {0, 2});
  const Size text = label->contentSize();
  auto board = createScale9Sprite("UI/alpha/HVGA/main_vit_tips.png", Rect{15, 20, 45, 15});
  board->setContentSize({text.width + 30, text.height + 28});
  board->setAnchor(0.5, 1);
  keepAtEdges(board, [](const DisplayVertex& edges) { return Point{400, 400 - edges.bottom}; });
  // For a text 100 high the board is 128 and the label's y is 128 - 62 = 66, a little above the
  // middle at 64.
  label->setPosition(board->contentSize().width / 2, board->contentSize().height - (text.height + 24) / 2);
  board->addChild(label);
  ppContainer->addChild(board);
}

// Does nothing without a card. Clearing the pointer is also what ends the refreshing.
void StatusBar::destroyPromptCard() {
  if (ppContainer) ppContainer->removeFromParent();
  ppContainer = nullptr;
}

}  // namespace qv::ui
