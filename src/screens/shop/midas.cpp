/*
 * Lets the player pay for gold, one use or several at a time, and plays the results one after the
 * other. A click goes through askToPay to doUse, which sends the message, books the reply on the
 * player and hands the results to showUses. forbidUse blocks both buttons from the sending until
 * the last result has been shown or the request has brought nothing. The booking works without the
 * window, while drawing is tied to the window's lifetime. refresh() builds the counts and the
 * offer anew when the values that it follows change.
 */
#include "screens/shop/midas.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "core/writing.h"
#include "net/request.h"
#include "player/dailycounts.h"
#include "player/goldenhand.h"
#include "player/playerlimit.h"
#include "player/record.h"
#include "screens/frame/framework.h"
#include "ui/draglist.h"
#include "ui/followplayer.h"
#include "ui/layout/readnode.h"
#include "ui/openscreen.h"
#include "ui/payment.h"
#include "ui/toast.h"
#include "view/look.h"
#include "view/numbers.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr double useGap = 0.4;  // between two uses that are told of
constexpr Point costPlace{400, 262}, middle{400, 240};
constexpr double textEnd = 594;
constexpr double buttonY = 206;
constexpr Size buttonSize{150, 46};
constexpr double captionWidth = 123;
constexpr Rect historyArea{196, 32, 408, 112};
constexpr double historyRow = 28;
constexpr double wordSize = 18;
constexpr double coinsX = -60;  // of the gold that pops up, from its middle

// Kinds 2, 3 and 4 lead to the pictures for 2, 3 and 10. For another kind the path is empty, which
// tells the callers to show no badge.
std::string badgeOf(int kind) {
  const char* factor = kind == 2 ? "2" : kind == 3 ? "3" : kind == 4 ? "10" : nullptr;
  return factor ? art + "midas/midas_crip" + factor + ".png" : "";
}

// Adds parts side by side; answers where they end.
double addPart(const NodePtr& row, const NodePtr& part, double x, double gap = 6) {
  // With the anchor on the left edge, x is where the part begins. The width counts as scaled: an
  // icon 48 wide at scale 0.5, put at 0 with a gap of 6, answers 30.
  part->setAnchor(0, 0.5);
  part->setPosition(x, 0);
  row->addChild(part);
  return x + part->contentSize().width * part->scaleX() + gap;
}
NodePtr coin(const char* picture) {
  auto icon = createSprite(art + picture);
  scaleNodeByHeight(icon, 24);
  return icon;
}
NodePtr word(const std::string& text) {
  return addText(nullptr, text, {}, {.size = wordSize, .color = cream});
}

}  // namespace

Midas::Midas(std::function<void()> callback) : PopWindow("midas") {
  editorui(nodeList("shop", "midas"), ui, container);
  createButtons();
  leaveBy("close");
  followPlayer(
      container,
      [] {
        return std::tuple(getMidasTimes(player), getMidasMaxTimes(player), goldenhand::getAcquire(player));
      },
      [this] { refresh(); });
  // Whoever leaves early sees all of his gold at once.
  registerOnExitHandler("money", [] { player.addMoneySilent = false; });
  destroyCallback = std::move(callback);
}

void openMidas(std::function<void()> callback) {
  openWindow<Midas>(std::move(callback));
}

// --- what is offered ---

void Midas::createButtons() {
  const auto add = [this](const char* key, const char* text, ButtonColor color, std::function<void()> click) {
    TextButton button = addTextButton(container, T(LSTR(text)), {400, buttonY}, buttonSize, 3, color);
    button.normal->setName(key);
    // No click interval is given; forbidUse alone decides in the extra check whether a tap counts.
    onTap(key, std::move(click),
          {.button = button.normal,
           .press = button.press,
           .clickInterval = std::nullopt,
           .extraCheckHandler = [this](Point) { return !forbidUse; }});
    return button;
  };
  use = add("use_button", "MIDAS.USE", ButtonColor::gold, [this] { clickUse(); });
  multiUse = add("multi_use", "midas.1.10.1.002", ButtonColor::blue, [this] { clickMultiUse(); });
}

void Midas::refresh() {
  shownUses = {getMidasTimes(player), getMidasMaxTimes(player)};
  const bool isLeft = shownUses.first < shownUses.second;
  for (const NodePtr& old : {timesBoard, costBoard}) {
    // On the first refresh there are no boards yet.
    if (old) old->removeFromParent();
  }
  timesBoard = createTimes();
  timesBoard->setPosition(getRightSidePos(ui["name"]) + Point{6, 0});
  container->addChild(timesBoard, 3);
  // When no use is left an empty node takes the place of the offer, so the lines below and the
  // next refresh can treat it like any other board.
  costBoard = isLeft ? createCost() : make<Node>();
  costBoard->setPosition(costPlace);
  container->addChild(costBoard, 3);
  const bool isLast = playerlimit::hasHighestVip(player);
  ui["prompt"]->setVisible(!isLeft);
  if (isLast) setString(ui.get<Label>("prompt"), T(LSTR("midas.1.10.1.001")));
  // clickUse decides by the same two conditions, so caption and click must change together: with
  // no use left below the highest VIP level, the button speaks of VIP and opens the recharge
  // screen.
  setString(use.caption, T(LSTR(isLeft || isLast ? "MIDAS.USE" : "MIDAS.VIEW_VIP")));
  refreshMultiUseButton();
}

void Midas::refreshMultiUseButton() {
  const bool several = playerlimit::checkAreaUnlock(player, "Multiple Midas");
  const auto place = [](const TextButton& button, double x) {
    for (const NodePtr& part : {NodePtr(button.normal), NodePtr(button.press), NodePtr(button.caption)})
      part->setPosition(x, part->position().y);
  };
  // Two buttons stand at 316 and 484, each 84 from the place at 400 that a single one takes.
  place(use, several ? 316 : 400);
  place(multiUse, 484);
  multiUse.normal->setVisible(several);
  multiUse.caption->setVisible(several);
  // The room set by an earlier refresh is cleared first, so that both captions are measured at
  // full size before they shrink together.
  for (const auto& caption : {use.caption, multiUse.caption}) caption->setRoom({});
  shrinkAlike({use.caption, multiUse.caption}, captionWidth);
}

NodePtr Midas::createTimes() const {
  const int most = getMidasMaxTimes(player);
  // If the limit is below the uses already made, the row shows 0 and not a negative number.
  const int left = std::max(most - getMidasTimes(player), 0);
  // The row may reach from 6 behind the title to 594: a title that ends at 300 leaves 288.
  const double room = textEnd - getRightSidePos(ui["name"]).x - 6;
  auto row = sentenceRow(sentenceParts(LSTR("MIDAS.AVAILABLE_TODAY"), {T("%d/%d", left, most)}),
                         {.size = wordSize, .words = cream, .values = red, .room = room});
  row->setAnchor(0, 0.5);
  return row;
}

NodePtr Midas::createCost() const {
  auto row = make<Node>();
  double x = addPart(row, coin("shop_token_icon.png"), 0);
  x = addPart(row, word(formatNumWithComma(goldenhand::getCost(player).value_or(0))), x, 14);
  x = addPart(row, coin("equip_craft_arrow.png"), x, 14);
  x = addPart(row, coin("goldicon_small.png"), x);
  x = addPart(row, word(formatNumWithComma(goldenhand::getAcquire(player).value_or(0))), x, 0);
  // Its parts stand around its middle.
  auto centred = make<Node>();
  // The last part was added with a gap of 0, so x is the exact width: a row of 200 begins at -100.
  row->setPosition(-x / 2, 0);
  centred->addChild(row);
  return centred;
}

// --- using it ---

void Midas::clickUse() {
  if (getMidasTimes(player) >= getMidasMaxTimes(player)) {
    if (playerlimit::hasHighestVip(player)) return showToast(T(LSTR("midas.1.10.1.001")));
    return openScreen("recharge");
  }
  // The payment may be confirmed when this window is already gone; the guard keeps doUse from
  // running on it then.
  askToPay({.price = [] { return goldenhand::getCost(player); },
            .pay = lifetime.guard([this](int) { doUse(1); })});
}

// How many uses, what they cost and what they bring at least.
static ConfirmWindowInfo multiUseQuestion(const goldenhand::Batch& batch) {
  auto text = make<Sprite>();
  text->setContentSize({280, 90});
  const auto addLine = [&text](double y, const std::vector<NodePtr>& parts) {
    auto row = make<Node>();
    double x = 0;
    for (const NodePtr& part : parts) x = addPart(row, part, x);
    // A row wider than 280 is scaled down and begins at the left edge; a narrower one is centred,
    // so that 200 begins at 40.
    if (x > 280) row->setScale(280 / x);
    row->setPosition(std::max(0.0, (280 - x) / 2), y);
    text->addChild(row);
  };
  addLine(75, {sentenceRow(sentenceParts(LSTR("midas.1.10.1.003"), {batch.count}),
                           {.size = wordSize, .words = cream, .values = red})});
  addLine(45, {word(T(LSTR("midas.1.10.1.004"))), coin("shop_token_icon.png"),
               word("x" + formatNumWithComma(batch.count * batch.cost))});
  addLine(15, {word(T(LSTR("midas.1.10.1.005"))), coin("goldicon_small.png"),
               word("x" + formatNumWithComma(batch.acquire))});
  return {.node = text, .widthMax = true};
}

void Midas::clickMultiUse() {
  // The price is that of the whole batch: 10 uses at 50 make 500. If no use is left, the player is
  // told why and askToPay receives no price.
  const auto price = []() -> std::optional<int> {
    const goldenhand::Batch batch = goldenhand::getMultiCost(player);
    if (batch.count > 0) return batch.count * batch.cost;
    showToast(T(LSTR("midas.1.10.1.001")));
    return std::nullopt;
  };
  // The batch is worked out anew for the price, for the question and for the payment, so the count
  // sent is the one that holds when the player pays.
  askToPay({.price = price,
            .window = [](int) { return multiUseQuestion(goldenhand::getMultiCost(player)); },
            .pay = lifetime.guard([this](int) { doUse(goldenhand::getMultiCost(player).count); })});
}

void Midas::doUse(int times) {
  // The buttons check forbidUse at the tap, but the question about the payment comes after that,
  // so it is checked once more before anything is sent.
  if (forbidUse) return;
  // This is the cost of a single use at the time of sending. The booking multiplies it by the
  // number of uses, and the history shows it for each of them.
  const int cost = goldenhand::getCost(player).value_or(0);
  setUseButtonEnabled(false);
  Message message = upmsg("midas");
  message["_times"] = times;
  // Both are filled when the reply is booked and read when the request has ended. They are shared
  // because doUse has returned long before that.
  auto used = std::make_shared<std::vector<Use>>();
  auto before = std::make_shared<std::int64_t>(0);
  // What the server has granted is booked also when the window has closed.
  send(std::move(message), "midas",
       {.apply =
            [life = lifetime.watch(), cost, times, used, before](const Reply& reply) {
              std::int64_t sum = 0;
              for (const Message& result : reply.record["_acquire"].records()) {
                used->push_back({cost, result["_money"].integer(), result["_type"].int32(1)});
                sum += used->back().acquire;
              }
              *before = player.money();
              // The gold from before this booking has been kept, because showUses counts up from
              // it. While the window lives the gold is added silently, so that the number above
              // can climb with each use and not jump to the end.
              player.subrmb(static_cast<std::int64_t>(cost) * times);
              player.addMoney(sum, !life.expired());
              useMidasTimes(player, times);
              record.refreshCommonRecord("midasUse");
            },
        .ended = lifetime.guard([this, used, before](bool answered) {
          // Without results no animation would run to free the buttons, so they are freed here.
          if (!answered || used->empty()) return setUseButtonEnabled(true);
          showUses(*used, *before);
        }),
        .pays = true});
}

// One after the other, and the gold above rises with them.
void Midas::showUses(const std::vector<Use>& uses, std::int64_t before) {
  if (!history) createHistory();
  for (size_t i = 0; i < uses.size(); ++i) {
    // Only the last animation frees the buttons, so no new use can start while results are still
    // to come.
    playGetAcquireAnim(uses[i], useGap * i, i + 1 == uses.size());
    // The total is added up while the loop runs, not when the action plays, so each action carries
    // its own: 100 and 300 on top of 1000 show 1100 at once and 1400 after 0.4 seconds.
    container->run(engine::sequence(
        {engine::delay(useGap * i), engine::call([this, use = uses[i], gold = before += uses[i].acquire] {
           if (auto frame = currentFramework()) frame->updateMRV("money", gold);
           addHistory(use);
         })}));
  }
}

void Midas::createHistory() {
  isSkipDestroyAnim = true;
  auto board = createScale9Sprite(art + "main_vit_tips.png", Rect{17, 17, 46, 15});
  board->setContentSize({historyArea.width + 24, historyArea.height + 20});
  board->setPosition(historyArea.x + historyArea.width / 2, historyArea.y + historyArea.height / 2);
  container->addChild(board, 1);
  DragListInfo info{.cliprect = historyArea};
  info.noshade = true;
  info.bar = ScrollBarInfo{.bglen = historyArea.height,
                           .bgpos = {historyArea.x - 4, historyArea.y + historyArea.height / 2}};
  history = DragList::create(info, container, 2);
}

void Midas::addHistory(const Use& use) {
  auto row = make<Node>();
  double x = addPart(row, word(T(LSTR("MIDAS.SPENT"))), 0);
  x = addPart(row, word(formatNumWithComma(use.cost)), x);
  x = addPart(row, coin("shop_token_icon.png"), x);
  x = addPart(row, word(T(LSTR("MIDAS.GAINED"))), x);
  x = addPart(row, coin("goldicon_small.png"), x);
  x = addPart(row, word(formatNumWithComma(use.acquire)), x);
  // coin() puts the art folder in front of the name itself, so the folder is cut off the badge's
  // path here.
  if (const std::string badge = badgeOf(use.kind); !badge.empty())
    x = addPart(row, coin(badge.substr(art.size()).c_str()), x);
  if (x > historyArea.width - 20) row->setScale((historyArea.width - 20) / x);
  // The row is placed by the number of rows before it, so the count may rise only afterwards: with
  // historyRows at 0 its middle is at 130, and the next one's at 102.
  history->addItem(
      row, Point{historyArea.x + 10, historyArea.y + historyArea.height - historyRow * (historyRows + 0.5)});
  ++historyRows;
  history->initListHeight(historyRow * historyRows, false);
  // While the player holds the list it is not scrolled away from him. Otherwise the move still
  // running is stopped first, so that two moves do not pull at the list together.
  if (history->isPressing()) return;
  history->listLayer->stopAllActions();
  history->listLayer->run(engine::easeBackOut(engine::moveTo(useGap, history->endPosition())));
}

void Midas::playGetAcquireAnim(const Use& use, double delay, bool isLast) {
  // The node waits unseen at three times its size, lands at its own size within 0.2 seconds,
  // rests, and then rises by 120 while it fades and removes itself. "after" runs between the rest
  // and the rise: for gold with a delay of 0.4 that is after 0.8 seconds, so the buttons are free
  // before the number has gone.
  const auto pop = [this, delay](const NodePtr& node, double rest, std::function<void()> after) {
    node->setCascadeOpacity(true);
    node->setVisible(false);
    node->setScale(3);
    node->run(engine::sequence(
        {engine::delay(delay), engine::show(), engine::easeBackOut(engine::scaleTo(0.2, 1)),
         engine::delay(rest), engine::call(std::move(after)),
         engine::spawn({engine::moveBy(1, {0, 120}), engine::fadeOut(1)}), engine::removeSelf()}));
    container->addChild(node, 10);
  };
  auto gold = make<Sprite>();
  addPicture(gold, art + "midas/midas_get_money.png", {coinsX, 0});
  auto digits = getNumberNode(formatNumWithComma(use.acquire));
  digits->setAnchor(0, 0.5);
  digits->setPosition(4, 0);
  digits->setName("won");
  gold->addChild(digits);
  gold->setPosition(middle);
  pop(gold, 0.2, [this, isLast] {
    if (isLast) setUseButtonEnabled(true);
  });
  const std::string badge = badgeOf(use.kind);
  if (badge.empty()) return;
  auto lucky = createSprite(badge);
  // Above the coins: the digits beside them rise earlier than it does.
  lucky->setPosition(middle + Point{coinsX, 40});
  lucky->setName("luck");
  pop(lucky, 0.5, [] {});
}

void Midas::setUseButtonEnabled(bool enabled) {
  // This flag is what stops a use; the grey below only shows it.
  forbidUse = !enabled;
  for (const TextButton& button : {use, multiUse}) {
    button.normal->setColor(enabled ? white : grey);
    setLabelColor(button.caption, enabled ? white : grey);
  }
}

}  // namespace qv::ui
