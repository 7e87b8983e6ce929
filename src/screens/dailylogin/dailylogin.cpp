/*
 * Draws a month of sign-in rewards as a scrolling grid and lets the player claim one. The
 * constructor builds the frame and asks for the server's time; the reply leads to createMonth,
 * which fills `cells`, so until then cellAt finds nothing. A press shrinks the icon, and a release
 * over the same cell goes to clickCell, which shows details or claims. A successful claim books
 * the reward, announces it and redraws its cell. Cells are numbered from 1 but stored from 0, and
 * a number is valid just for the month kept in `month`.
 */
#include "screens/dailylogin/dailylogin.h"

#include <map>

#include "core/localstring.h"
#include "core/text.h"
#include "core/writing.h"
#include "net/request.h"
#include "net/requestdata.h"
#include "player/account.h"
#include "screens/dailylogin/signinnotice.h"
#include "ui/confirmdialog.h"
#include "ui/draglist.h"
#include "ui/handydialog.h"
#include "ui/layout/readnode.h"
#include "ui/toast.h"
#include "ui/widget/itemicon.h"
#include "ui/widget/rewardcard.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr const char* signIn = "signIn";
constexpr int columns = 5;
constexpr Size cellStep = {103, 101};
// Five columns of 103 take 515 of the 527 in width, which leaves the margin of 6 on either side
// that createCell starts from.
constexpr Rect listArea = {136.5, 36, 527, 335};
const std::string calendarArt = "UI/alpha/HVGA/dailylogin/";

// Rounds up, so a last row that is not full still counts: 30 cells give 34 / 5 = 6 rows, 31 give
// 35 / 5 = 7.
int rowsOf(int count) {
  return (count + columns - 1) / columns;
}

// Rewards that are no items have pictures of their own.
NodePtr createRewardIcon(const SignInReward& reward) {
  static const std::map<std::string, const char*> pictures = {
      {"PlayerEXP", "task_exp_icon"}, {"Diamond", "task_rmb_icon"}, {"Gold", "task_gold_icon"}};
  auto picture = pictures.find(reward.type);
  if (picture != pictures.end())
    return createSprite(std::string("UI/alpha/HVGA/") + picture->second + ".png");
  // An empty sprite stands in when there is no item to draw, so the caller can add the result as a
  // child in every case.
  if (reward.id <= 0) return make<Sprite>();
  return readequip::createIcon(reward.id);
}

// Past and future cells share the plain board; the check mark added in createCell tells them
// apart.
std::string boardOf(SignInState state) {
  if (state == SignInState::common) return calendarArt + "dailylogin_matrix_yellow.png";
  if (state == SignInState::vip) return calendarArt + "dailylogin_matrix_purple.png";
  return calendarArt + "dailylogin_matrix.png";
}

void showDescription() {
  auto window = popScrollDialog(" ");
  window->ui["title_bg"]->setVisible(false);
  auto text = createttf(
      T(LSTR(
          "DAILYLOGIN.\\N_PARTICIPATE_IN_MONTHLY_ATTENDANCE_TO_RECEIVE_CORRESPONDING_REWARDS\\194\\160\\N\\N_"
          "IN_PARTICULAR_DAYS_PLAYERS_AT_REQUIRED_VIP_LEVELS_CAN_RECEIVE_DOUBLE_REWARDS\\194\\160YOU_CAN_"
          "UPGRAD_VIP_LEVEL_AND_CLAIM_THE_REPLACEMENT_IN_THE_SAME_DAY\\194\\160\\N_\\N_NOTE__DAILY_"
          "ATTENDANCE_"
          "REWARDS_RESET_AT_05_00_THE_NEXT_DAY_EXPIRED_REWARDS_CAN_NOT_BE_CLAIMED_THE_NEXT_DAY\\194\\160\\N_"
          "\\N")),
      18);
  const Rect area = window->draglist->cliprect;
  // The height is left open at 0 so that the wrapped text decides it; the list then takes its
  // length from the measured text.
  text->setDimensions({area.width - 20, 0});
  text->setAlignment(HorizontalAlignment::Left);
  text->setAnchor(0, 1);
  window->draglist->addItem(text, Point{area.x + 10, area.y + area.height});
  window->draglist->initListHeight(text->contentSize().height);
}

}  // namespace

DailyLoginWindow::DailyLoginWindow() : PopWindow("dailylogin", {.z = 200, .zooms = false}) {
  editorui(nodeList("dailylogin", "dailylogin"), ui, container);
  refreshCount(false);
  DragListInfo info{.cliprect = listArea};
  // Answers the number of the pressed cell, or 0 beside the cells. The other hooks receive such a
  // number and subtract 1 to reach `cells`.
  info.hooks.doPressIn = [this](Point point) {
    const int n = cellAt(point);
    if (n > 0 && cells[n - 1].icon) cells[n - 1].icon->setScale(0.95);
    return n;
  };
  info.hooks.cancelPressIn = info.hooks.cancelClickIn = [this](Point, int n) {
    if (cells[n - 1].icon) cells[n - 1].icon->setScale(1);
  };
  info.hooks.doClickIn = [this](Point point, int n) {
    // A finger that has slid to another cell before the release triggers nothing.
    if (cellAt(point) == n) clickCell(n);
  };
  draglist = DragList::create(info, container, 2);
  leaveBy("close", [this] { close(); });
  onTap("description", [] { showDescription(); });
  leaveBeside(ui["frame"], [this] { close(); });

  // Month and day are the server's.
  send(upmsg("get_svr_time"), "get_svr_time", lifetime, [this](const Reply&) { createMonth(); });
}

void DailyLoginWindow::close() {
  destroy({}, true);
}

void DailyLoginWindow::refreshCount(bool jumps) {
  auto count = ui.get<Label>("count");
  // The text comes first because its width changes with the digits; then the number is placed by
  // its caption, and "count_times" by the number.
  setString(count, std::to_string(getCheckinNumber(player)));
  right2(count, ui["count_text"], 8);
  right2(ui["count_times"], count, 8);
  if (!jumps) return;
  // Centred, so that the number swells to 1.5 and shrinks back around its own middle.
  setNodeAnchor(count, {0.5, 0.5});
  count->run(engine::sequence(
      {engine::easeSineOut(engine::scaleTo(0.2, 1.5)), engine::easeSineIn(engine::scaleTo(0.2, 1))}));
}

// Cells.

void DailyLoginWindow::createMonth() {
  month = getDate().month;
  setString(ui.get<Label>("title"), T(LSTR("DAILYLOGIN._D_MONTHLY_ATTENDANCE_AWARDS"), monthName(month)));
  draglist->clearList();
  // The old cells must go before new ones are made: after a month of 31 rewards, one of 30 would
  // otherwise keep a stale cell 31 that cellAt could still find.
  cells.clear();
  createCells();
}

// Callers must drop their cell number when this answers true, since `cells` has been rebuilt and
// the number meant a reward of the old month.
bool DailyLoginWindow::hasMonthTurned() {
  if (getDate().month == month) return false;
  refreshCount(false);
  createMonth();
  return true;
}

void DailyLoginWindow::createCells() {
  const int count = rewardCount();
  if (count == 0) return;
  // The 14 is a margin of 7 above and below the rows, the upper one being the 7 in createCell. 31
  // rewards make 7 * 101 + 14 = 721.
  const double height = rowsOf(count) * cellStep.height + 14;
  auto board = createScale9Sprite(calendarArt + "dailylogin_reward_bg.png");
  board->setContentSize({listArea.width, height});
  board->setAnchor(0, 1);
  // The background goes in before the cells, which are laid over it.
  draglist->addItem(board, Point{listArea.x, listArea.y + listArea.height});
  for (int n = 1; n <= count; ++n) createCell(n);
  draglist->initListHeight(height);
}

// Builds cell n, or replaces it when it exists, so it serves both the first filling and the redraw
// after a claim. It reads the state from the player each time. n must lie between 1 and
// rewardCount(), because the reward is dereferenced unchecked.
void DailyLoginWindow::createCell(int n) {
  // Growing comes before the reference is taken, since a resize may move the elements and leave
  // the reference dangling.
  if (static_cast<int>(cells.size()) < n) cells.resize(n);
  Cell& cell = cells[n - 1];
  if (cell.container) cell.container->removeFromParent();
  const SignInReward reward = *getRewardAt(n);
  const SignInState state = getRewardStatus(player, n);
  // Cell 7 lands in column 6 % 5 = 1 and row 6 / 5 = 1, the second place of the second row.
  const int column = (n - 1) % columns;
  const int row = (n - 1) / columns;

  auto board = createSprite(boardOf(state));
  board->setName("day" + std::to_string(n));
  const Point middle = getCenterPos(board);
  // Layers from back to front: glow 1, icon 2, VIP band and its words 3, amount 4, check mark 5.
  auto add = [&](const NodePtr& node, double z) {
    node->setPosition(middle);
    board->addChild(node, z);
  };
  if (reward.type == "Hero" && (state == SignInState::future || state == SignInState::vip)) {
    auto glow = createSprite("UI/alpha/HVGA/tavern_get_item_bg_light_orange.png");
    glow->run(engine::repeatForever(engine::rotateBy(5, 360)));
    add(glow, 1);
  }
  // The icon gets a node of its own because the press hooks scale it; board, amount and marks keep
  // their size.
  auto holder = make<Node>();
  holder->addChild(createRewardIcon(reward));
  add(holder, 2);
  auto amount = createttf(fillPatterns("x%d", {reward.amount}), 22);
  setLabelStroke(amount, {40, 20, 10}, 2);
  amount->setAnchor(1, 0);
  amount->setPosition(board->contentSize().width - 11, 6);
  board->addChild(amount, 4);
  if (reward.vip > 0) addVipMark(board, reward.vip);
  if (state == SignInState::past) add(createSprite(calendarArt + "dailylogin_checked.png"), 5);

  // Positions are cell centres, counted down from the top edge. Cell 1 sits at x = 136.5 + 6 +
  // 51.5 = 194 and y = 371 - 7 - 50.5 = 313.5.
  board->setPosition(listArea.x + 6 + (column + 0.5) * cellStep.width,
                     listArea.y + listArea.height - 7 - (row + 0.5) * cellStep.height);
  draglist->addItem(board);
  cell = {board, holder};
}

// Who gets the reward twice. Everybody else gets it once.
void DailyLoginWindow::addVipMark(const NodePtr& board, int vip) {
  constexpr double scale = 1.25;
  auto band = createSprite(calendarArt + "dailylogin_vip_bg.png");
  const Size size = band->contentSize() * scale;
  // Half the scaled size away from the left and top edges, so the band fits exactly into the upper
  // left corner of the board.
  const Point middle{size.width / 2, board->contentSize().height - size.height / 2};
  band->setScale(scale);
  band->setPosition(middle);
  board->addChild(band, 3);
  // One behind the other along the band.
  const auto write = [&](const NodePtr& word, double along) {
    // Moves both words off the band's middle, at right angles to its slope; `along` then shifts
    // them equally in x and y, up the 45 degree line. The picture at -13 ends up at (-20, -6) from
    // the middle, "x2" at 14 at (7, 21).
    constexpr Point line{-7, 7};
    word->setRotation(-45);
    word->setPosition(middle + line + Point{along, along});
    board->addChild(word, 3);
  };
  write(createSprite(calendarArt + fillPatterns("dailylogin_vip_%d.png", {vip})), -13);
  auto twice = createttf("x2", 14);
  setLabelStroke(twice, {63, 5, 0}, 2);
  write(twice, 14);
}

// Answers the cell's number, counted from 1, which leaves 0 free to mean that no cell was hit.
int DailyLoginWindow::cellAt(Point point) const {
  for (size_t place = 0; place < cells.size(); ++place) {
    if (containsPoint(cells[place].container, point)) return static_cast<int>(place) + 1;
  }
  return 0;
}

void DailyLoginWindow::clickCell(int n) {
  // Comes before any use of n: with a new month on display the tap was meant for a cell that is
  // gone.
  if (hasMonthTurned()) return;
  switch (getRewardStatus(player, n)) {
    case SignInState::past:
    case SignInState::future:
      return showDetail(n);
    case SignInState::common:
    case SignInState::vip:
      return claim(n);
  }
}

// What a cell holds. Any touch closes the card.
void DailyLoginWindow::showDetail(int n) {
  const SignInReward reward = *getRewardAt(n);
  // Diamonds are looked up by their name, everything else by its number.
  const Value id = reward.type == "Diamond" ? Value("Diamond") : Value(reward.id);
  auto card = readequip::getDetailCard(
      id, {.ps = T(LSTR("DAILYLOGIN.RECEIVE_THIS_AWARD_AT__D_ATTENDANCE_THIS_MONTH"), n)},
      {.anchor = {0.5, 0.5}});
  readequip::popCard(card, shared_from_this());
}

// Taking a reward.

void DailyLoginWindow::claim(int n) {
  // The request below carries the same purpose, so further taps do nothing while an answer is
  // pending.
  if (isAsking(signIn)) return;
  const auto claim = claimOf(player);
  // The cell can be open although the player has nothing to claim now. Then the dialog offers a
  // recharge and names the VIP level that this reward asks for.
  if (!claim) {
    const auto reward = getRewardAt(n);
    if (!reward) return;
    return showHandyDialog(
        HandyDialog::toRecharge,
        {.explaination = T(LSTR("DAILYLOGIN.TODAYS_ATTENDANCE_AWARDS_HAVE_BEEN_RECEIVED\\194\\160\\N_UPGRADE_"
                                "TO_VIP__D_CAN_RECEIVE_DOUBLE_REWARD_UPGRADE_NOW"),
                           reward->vip)});
  }
  auto message = upmsg("ask_daily_login");
  message["_status"] = claim->_status;
  // A copy, because `apply` captures it and may run after the window and its cells are gone.
  // `handler` touches the window through `this`, so it depends on the `lifetime` owner.
  const SignInReward reward = *getRewardAt(n);
  send(std::move(message), "ask_daily_login",
       {.owner = lifetime,
        .data = DailyLogin{claim->type},
        // The player has the reward and hears of it also when the window has closed meanwhile.
        .apply =
            [reward, shownAs = claim->shownAs](const Reply& reply) {
              if (!reply.success) return;
              // Booking comes first, as the notice needs the count it returns.
              const int heroes = takeSignInReward(player, reward, reply.record);
              announce(signInNotice(shownAs, reward, heroes));
            },
        .handler =
            [this, n](const Reply& reply) {
              if (!reply.success) return showToast(T(LSTR("DAILYLOGIN.FAILED_TO_RECEIVE")));
              // One cell is enough, since createCell asks for its state anew. If the month has
              // turned, the whole grid was rebuilt and n must not be used.
              if (!hasMonthTurned()) createCell(n);
              refreshCount(true);
            },
        .purpose = signIn});
}

}  // namespace qv::ui
