/*
 * Runs a draw for diamonds: the page shows balance and price, takes the payment, and lets five
 * wheels of digits run out on the sum won. A draw goes from startDraw() to answer(), which starts
 * the wheels and a timer, and from there to congratulate(), which shows the result. While drawing
 * is set, no price is given for another draw. The booking of diamonds and the display are kept
 * apart, so that the new balance is not told before the wheels stand.
 */
#include "screens/events/lotto.h"

#include <algorithm>
#include <utility>

#include "core/localstring.h"
#include "core/text.h"
#include "core/writing.h"
#include "net/request.h"
#include "player/player.h"
#include "ui/dialog.h"
#include "ui/payment.h"
#include "ui/toast.h"
#include "view/look.h"

namespace qv::activitys {

namespace {

// One wheel for each decimal place, so the wheels can show at most 99999.
constexpr int wheelCount = 5;
constexpr Size wheelSize{72, 92};
constexpr double wheelGap = 84, wheelsLeft = 66, wheelsBottom = 164;
constexpr double turnTime = 1.5;
constexpr Rect tickerArea{16, 14, 230, 100};
constexpr double tickerTime = 10;

std::string lottoText(const char* key) {
  return T(LSTR("ACTIVITY.BIGLOTTO_" + std::string(key)));
}

Message lottoRequest(const char* type) {
  Message message = upmsg(type);
  message["_activity_id"] = 1;
  message["_group_id"] = "NearActivity";
  return message;
}

// A part of the page in which something moves.
std::shared_ptr<engine::ClipLayer> addOpening(const NodePtr& parent, const Rect& area) {
  auto opening = make<engine::ClipLayer>();
  // The clip rectangle is in the layer's own coordinates, so it starts at 0, 0 and the position
  // alone moves it into place.
  opening->setClipRect({0, 0, area.width, area.height});
  opening->setPosition(area.origin());
  parent->addChild(opening, 1);
  return opening;
}

}  // namespace

LottoPage::LottoPage() {
  ask();
}

void LottoPage::ask() {
  send(lottoRequest("activity_lotto_info"), "activity_lotto_info", lifetime,
       [this](const Reply& reply) { show(reply.record); });
}

void LottoPage::show(const Message& reply) {
  showLayout("ActiveLotoPage");
  current = reply["_diamond_num"].integer();
  need = reply["_need_diamond_num"].int32();
  write("mGold", formatNumWithComma(current));
  write("mNeedNum", formatNumWithComma(need));
  countDown("mCD", reply["_remain_time"].integer());
  onTap("mEnterBtn", [this] {
    const auto refuse = [this] {
      showToast(lottoText("DIAMONDNOTENOUGH"));
      ask();
    };
    // No price while a draw is running, so that a second tap cannot start another one.
    askToPay({.price = lifetime.guard([this] { return drawing ? std::nullopt : std::optional(need); }),
              .pay = lifetime.guard([this](int) { startDraw(); }),
              .tellTooPoor = lifetime.guard(refuse)});
  });
  addWheels();
  addTicker();
}

void LottoPage::addWheels() {
  wheels.clear();
  for (int wheel = 0; wheel < wheelCount; ++wheel) {
    const Rect area{wheelsLeft + wheelGap * wheel, wheelsBottom, wheelSize.width, wheelSize.height};
    auto frame = createScale9Sprite(art + "main_vit_tips.png", Rect{17, 17, 46, 15});
    frame->setContentSize({area.width + 8, area.height + 8});
    frame->setPosition(area.x + area.width / 2, area.y + area.height / 2);
    addChild(frame);
    wheels.push_back(make<Node>());
    addOpening(shared_from_this(), area)->addChild(wheels.back());
    // No turns: the strip is a single 0 standing still.
    initScrollNumText(0, 0, wheel);
  }
}

// What can be won passes by, line after line.
void LottoPage::addTicker() {
  auto lines = make<Node>();
  double height = 0;
  for (const std::string& line : SplitEx(lottoText("REWARD_CONTENT"), "_")) {
    // Each line hangs below the one before, so the first top is at 0 and the text starts out of
    // sight under the opening.
    auto label = addText(lines, line, {tickerArea.width / 2, -height}, {.anchor = {0.5, 1}});
    label->setRoom({tickerArea.width, 0});
    height += label->contentSize().height + 5;
  }
  addOpening(shared_from_this(), tickerArea)->addChild(lines);
  // The way is the text's height plus the opening's 100 and 5 more, so the last line has left at
  // the top before the jump back. The plain pointer keeps the node from owning itself through its
  // own action.
  lines->run(engine::repeatForever(
      engine::sequence({engine::call([lines = lines.get()] { lines->setPosition(0, 0); }),
                        engine::moveTo(tickerTime, {0, height + tickerArea.height + 5})})));
}

// --- a draw ---

void LottoPage::startDraw() {
  // Set before sending, so that the page is busy from the tap on and not just from the answer.
  setDrawing(true);
  send(lottoRequest("activity_lotto_reward"), "activity_lotto_reward",
       {.owner = lifetime,
        .apply =
            [price = need](const Reply& reply) {
              if (reply.record["_status"].integer() == 1)
                player.addrmb(reply.record["_reward_diamon_num"].integer() - price);
            },
        .handler = [this](const Reply& reply) { answer(reply.record); },
        .ended =
            [this](bool answered) {
              // After an answer, the handler and the wheels see to the button themselves.
              if (answered) return;
              setDrawing(false);
              ask();
            },
        .pays = true});
}

// The button is off until the wheels have told.
void LottoPage::setDrawing(bool now) {
  drawing = now;
  for (const char* part : {"mEnterBtn", "mEnterBtn_label"}) ui[part]->setOpacity(now ? 130 : 255);
}

void LottoPage::answer(const Message& reply) {
  const std::int64_t status = reply["_status"].integer();
  const std::pair<int, const char*> refusals[] = {{0, "DIAMONDNOTENOUGH"}, {3, "ONMORE"}, {4, "SERVERWRONG"}};
  for (const auto& [code, key] : refusals) {
    if (status != code) continue;
    setDrawing(false);
    showToast(lottoText(key));
    // Perhaps the price is no longer the one that the page shows.
    ask();
  }
  if (status != 1) return;
  const int won = reply["_reward_diamon_num"].int32();
  player.addrmbSilent = true;
  // Must come before need is replaced, as must isLucky: with 1000 diamonds in the reply, 130 won
  // and a price of 100, the page will show 1030.
  current = reply["_diamond_num"].integer() + won - need;
  const bool isLucky = won > need;
  need = reply["_need_diamond_num"].int32();
  ui["mPayGoldNode"]->setVisible(false);
  spin(won);
  // The first wheel takes longest, 5 turns of 1.5 seconds; with the half second added, the result
  // comes after 8 seconds.
  const double longest = wheelCount * turnTime;
  run(engine::sequence({engine::delay(longest + 0.5),
                        engine::call([this, won, isLucky, next = reply["_have_next_round"].flag()] {
                          congratulate(won, isLucky, next);
                        })}));
}

// The last digit stands first.
void LottoPage::spin(int won) {
  // For 1234 the last wheel gets 4 and one turn, the one before it 3 and two turns, and the first
  // wheel 0 and five turns.
  for (int wheel = wheelCount; wheel > 0; --wheel, won /= 10)
    initScrollNumText(wheelCount + 1 - wheel, won % 10, wheel - 1);
}

// The digits run down through the opening, so many turns and on to the last one.
void LottoPage::initScrollNumText(int circleNum, int stopNum, size_t wheel) {
  const NodePtr& strip = wheels[wheel];
  // An old move must end first, or it would go on pulling the new strip.
  strip->stopAllActions();
  strip->removeAllChildren();
  strip->setPosition(0, 0);
  // Two turns and a stop at 7 make 27, so the strip carries the digits 0 to 27 and moves 27 steps.
  const int last = 10 * circleNum + stopNum;
  double step = 0;
  for (int digit = 0; digit <= last; ++digit) {
    auto picture = addPicture(
        strip, art + "activity/Activity_Lotto/Activity_Lotto_Num_" + std::to_string(digit % 10) + ".png", {});
    // Half of both heights puts the neighbours just outside the opening at rest: with a picture 60
    // high the step is 76, and the next digit begins at 46 + 76 - 30 = 92, the upper edge.
    step = (wheelSize.height + picture->contentSize().height) / 2;
    picture->setPosition(wheelSize.width / 2, wheelSize.height / 2 + digit * step);
  }
  if (circleNum > 0) strip->run(engine::moveTo(circleNum * turnTime, {0, -last * step}));
}

void LottoPage::congratulate(int won, bool isLucky, bool haveNextRound) {
  setDrawing(false);
  player.addrmbSilent = false;
  write("mGold", formatNumWithComma(current));
  write("mNeedNum", formatNumWithComma(haveNextRound ? need : won));
  ui["mPayGoldNode"]->setVisible(true);
  showAlertDialog(
      {.text = (isLucky ? lottoText("LUCK") + "\n" : "") + T(LSTR("ACTIVITY.BIGLOTTO_CONGRATULATION"), won),
       .buttonText = lottoText("OK")});
}

}  // namespace qv::activitys
