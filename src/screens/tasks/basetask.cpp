/*
 * Builds a window with a list of tasks and books what a claim brings. A subclass supplies the
 * tasks through entries() and claims one in completeTask(). getTaskList() makes a board for each
 * entry, and the hooks of the drag list find a board again by its place in `tasks`, so `tasks` and
 * the list have to be filled and cleared together.
 */
#include "screens/tasks/basetask.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "core/writing.h"
#include "net/request.h"
#include "player/tasks.h"
#include "screens/announce/announce.h"
#include "screens/tasks/fastentry.h"
#include "tables/items.h"
#include "ui/draglist.h"
#include "ui/followplayer.h"
#include "ui/guide.h"
#include "ui/layout/readnode.h"
#include "ui/report.h"
#include "ui/toast.h"
#include "ui/widget/itemicon.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr Rect listArea{155, 47, 490, 346};
constexpr double rowStep = 100;
constexpr Size detailRoom{284, 30};
constexpr double nameWidth = 300, iconLength = 75, rewardHeight = 20, rewardWidth = 300;
constexpr Color3 quiet{110, 74, 44}, darkGreen{24, 102, 0};

// The large picture of a reward on its board, and the small one in its row.
struct RewardArt {
  const char* type;
  const char* board;
  const char* row;
};
constexpr RewardArt rewardArt[] = {{"Coin", "task_gold_icon", "task_gold_icon_2"},
                                   {"Diamond", "task_rmb_icon", "task_rmb_icon_2"},
                                   {"Vitality", "task_vit_icon", "task_vit_icon_2"},
                                   {"PlayerEXP", "task_exp_icon", "task_exp_icon_2"},
                                   {"GuildCoin", "money_guildtoken_small", "money_guildtoken_small"}};

// Items get the icon of their id, the types in the table their picture. An unknown type gives an
// empty sprite instead of null, so that the callers can place it without a check.
NodePtr rewardIcon(const TaskReward& reward, double length, bool small) {
  if (reward.type == "Item") return readequip::createIcon(reward.id, length);
  for (const RewardArt& own : rewardArt) {
    if (reward.type != own.type) continue;
    auto icon = createSprite(art + (small ? own.row : own.board) + ".png");
    fixNodeSize(icon, {length, length});
    return icon;
  }
  return make<Sprite>();
}

}  // namespace

BaseTask::BaseTask(const std::string& identity, const char* title, std::function<void()> callback)
    : PopWindow(identity, {.z = 101}) {
  editorui(nodeList("tasks", "frame"), ui, container);
  setString(ui.get<Label>("title"), T(LSTR(title)));
  shrinkNodeToWidth(ui["title"], 220);
  createList();
  leaveBy("close", [this] {
    report("task", "clickClose");
    report("task", "closeWindow");
    destroy();
  });
  // Kept for later because entries() and onList() are virtual: called from this constructor, they
  // would not reach the subclass.
  showCallback = [this] {
    followPlayer(
        container, [this] { return entries(); }, [this] { getTaskList(); });
    onList();
  };
  registerOnEnterHandler("onList", [this] {
    // Not yet while it opens.
    if (!tasks.empty()) onList();
  });
  destroyCallback = std::move(callback);
  report("task", "createWindow");
}

// --- the list ---

void BaseTask::createList() {
  // The hooks name what is pressed by one signed number: 3 is the third board, -3 the button on
  // it, and 0 nothing. Places count from 1 because a 0 could not carry the sign.
  DragListInfo info{.cliprect = {0, 45, 800, 348}, .rect = listArea};
  info.bar = ScrollBarInfo{.bglen = 320, .bgpos = {145, 218}};
  info.hooks.doPressIn = [this](Point point) {
    for (size_t i = 0; i < tasks.size(); ++i) {
      const int place = static_cast<int>(i) + 1;
      // The button lies on its board and so has to be tried first, or the board would take the
      // press. Boards without a button have no `go.normal`.
      if (tasks[i].go.normal && containsPoint(tasks[i].go.normal, point)) {
        tasks[i].go.press->setVisible(true);
        return -place;
      }
      if (!containsPoint(tasks[i].node, point)) continue;
      report("task", "pressTaskBoard");
      tasks[i].node->setScale(0.98);
      return place;
    }
    return 0;
  };
  info.hooks.cancelPressIn = [this](Point, int place) {
    const size_t index = static_cast<size_t>(std::abs(place)) - 1;
    // The list may have become shorter since the press, hence the check against its size. Place 0
    // has to be caught as well, as its index wraps round to a huge number.
    if (place == 0 || index >= tasks.size()) return;
    if (place > 0) {
      tasks[index].node->setScale(1);
    } else {
      tasks[index].go.press->setVisible(false);
    }
  };
  info.hooks.doClickIn = [this](Point point, int place) { click(point, place); };
  list = DragList::create(info, container, 2);
}

void BaseTask::getTaskList() {
  // Read before the list is cleared, to be put back once the new boards are in.
  const Point place = list->getListPos();
  list->clearList();
  tasks.clear();
  for (const TaskEntry& entry : entries()) {
    tasks.push_back(createTask(entry));
    // The boards run downward from y 343 in steps of 100, so the third is at 143. The new board is
    // counted already, hence the - 1.
    list->addItem(tasks.back().node, Point{400, 318 + 25 - rowStep * (tasks.size() - 1)});
  }
  list->initListHeight(rowStep * tasks.size() + 20);
  // The old position may lie beyond the end of a list that has become shorter, so it is held
  // between 0 and the new end.
  list->setListPos({place.x, std::clamp(place.y, 0.0, list->endPosition().y)});
  ui["empty_prompt"]->setVisible(tasks.empty());
  if (!tasks.empty() && tasks.front().claim) onClaim(tasks.front().claim);
}

void BaseTask::click(Point point, int place) {
  const size_t index = static_cast<size_t>(std::abs(place)) - 1;
  if (place == 0 || index >= tasks.size()) return;
  // A copy, since what follows may rebuild `tasks`, and a reference into it would then dangle.
  const Board board = tasks[index];
  // The finger has to be lifted over the same part that it pressed, the button or the board;
  // sliding off calls the tap back.
  if (!containsPoint(place > 0 ? NodePtr(board.node) : NodePtr(board.go.normal), point)) return;
  report("task", "clickTaskBoard");
  if (place < 0) return openFastEntry(board.entry.type, board.entry.progressId);
  if (!board.entry.isCompleted()) return showToast(T(LSTR("TASK.THE_TASK_HAS_NOT_BEEN_COMPLETED")));
  // While a claim is under way another tap claims nothing, so one task is not claimed twice at
  // once.
  if (!isAsking(claim)) completeTask(board.entry);
  endTeach("firstTaskClickComplete");
}

void BaseTask::takeRewards(const TaskEntry& entry, std::function<void()> callback) {
  announcement::GetProp shown{.title = T(LSTR("TASK.COMPLETION_")) + T(LSTR(entry.name)),
                              .callback = std::move(callback),
                              .identity = "task"};
  // Taken before the loop, since the rewards may raise the level. The rise is announced after the
  // rewards, with the level from before them.
  const int level = player.getLevel();
  for (const TaskReward& reward : entry.rewards) {
    shown.items.push_back({.type = reward.type, .id = reward.id, .amount = reward.amount});
    takeReward(player, reward.type, reward.id, reward.amount);
  }
  announce(shown);
  if (player.getLevel() > level) announce(announcement::PlayerLevelup{.preLevel = level});
}

// --- boards ---

BaseTask::Board BaseTask::createTask(const TaskEntry& entry) {
  const bool done = entry.isCompleted();
  Board board{entry, createSprite(art + (done ? "task_board_finished.png" : "task_board.png")), {}, {}};
  board.node->setName("task" + std::to_string(entry.line) + "_" + std::to_string(entry.id));
  shrinkNodeToWidth(addText(board.node, T(LSTR(entry.name)), {96, 75}, {.size = 20, .color = brown, .z = 1}),
                    nameWidth);
  // A long one takes two lines.
  auto detail = addText(board.node, "", {96, 48}, {.size = 16, .color = quiet, .z = 1});
  detail->setAlignment(HorizontalAlignment::Left);
  setLabelDimensions(detail, {detailRoom.width, 0});
  detail->setRoom(detailRoom);
  setString(detail, T(LSTR(entry.detail)));
  addIcon(board);
  addRewards(board);
  addProgress(board);
  return board;
}

void BaseTask::addIcon(const Board& board) {
  const Point place{48, 49};
  NodePtr icon;
  std::string frame = "task_icon_bg.png";
  // A picture of the entry's own goes before that of its first reward. An item brings its icon
  // without the frame, and an entry with neither picture nor reward shows the bare frame.
  if (!board.entry.icon.empty()) {
    icon = createSprite(board.entry.icon);
    const Size size = icon->contentSize();
    // Brings the longer side to 75 and keeps the shape: 150 by 100 becomes 75 by 50. A picture
    // without size is left alone, as it would divide by zero.
    if (const double longer = std::max(size.width, size.height); longer > 0)
      icon->setScale(iconLength / longer);
  } else if (!board.entry.rewards.empty()) {
    const TaskReward& reward = board.entry.rewards.front();
    icon = rewardIcon(reward, 62, false);
    if (reward.type == "Item") frame = "";
  }
  if (!frame.empty()) fixNodeSize(addPicture(board.node, art + frame, place, 1), {80, 80});
  if (!icon) return;
  icon->setPosition(place);
  board.node->addChild(icon, 2);
}

void BaseTask::addRewards(const Board& board) {
  auto row = make<Node>();
  row->setPosition(96, 22);
  board.node->addChild(row, 1);
  auto title = addText(row, T(LSTR("EXERCISE.AWARDS_")), {}, {.size = 18, .color = darkGreen});
  // `x` is where the next reward begins. It moves on by the measured width of each amount, so long
  // numbers push the following rewards to the right instead of covering them.
  double x = title->contentSize().width + 4;
  for (const TaskReward& reward : board.entry.rewards) {
    auto icon = rewardIcon(reward, rewardHeight, true);
    icon->setPosition(x + rewardHeight / 2, 0);
    row->addChild(icon);
    auto amount = addText(row, "x" + formatNumWithComma(reward.amount), {x + rewardHeight + 2, 0},
                          {.size = 18, .color = brown});
    x = getRightSidePos(amount).x + 10;
  }
  // Shrinks the row as a whole: one that is 400 wide is scaled by 0.75, and up to 300 it stays as
  // it is.
  if (x > rewardWidth) row->setScale(rewardWidth / x);
}

void BaseTask::addProgress(Board& board) {
  const TaskEntry& entry = board.entry;
  // A finished task leaves here, so its `go` stays empty and each press on it goes to the board.
  // The claim picture has no press of its own: a tap anywhere on the board claims.
  if (entry.isCompleted()) {
    board.claim = addPicture(board.node, art + "task_get_reward_button.png", {434, 48}, 2);
    board.claim->setScale(0.9);  // so that it ends where the buttons of other tasks do
    shrinkNodeToWidth(addText(board.node, T(LSTR("TASK.CLAIM")), {434, 50}, {.anchor = middleAnchor, .z = 3}),
                      74);
    return;
  }
  std::string progress = formatNumWithComma(entry.progress) + "/" + formatNumWithComma(entry.target);
  if (entry.type == "Login") progress = T(LSTR("TASK.TIME_YET_TO_COME"));
  // Later texts replace earlier ones. A valid monthly card has its `cardDays`, so the test of the
  // type after it is left with the cards that are not valid.
  if (entry.cardDays) {
    progress = T(LSTR("TASK.CLAIMED_REMAINING_TIME___D_DAY"), *entry.cardDays);
  } else if (entry.type == "MonthlyCardPeriod") {
    progress = T(LSTR("TASK.NOT_PURCHASED"));
  }
  shrinkNodeToWidth(
      addText(board.node, progress, {438, 74}, {.size = 16, .color = brown, .anchor = middleAnchor, .z = 1}),
      86);
  if (!hasFastEntry(entry.type)) return;
  // A valid card that cannot be renewed gets no button. One that is not valid passes, and its
  // button leads to where it is bought.
  if (entry.cardDays && !entry.cardRenews) return;
  addFastButton(board, entry.cardRenews ? "TASK.RENEWALS" : "TASK.HEAD_TO");
}

void BaseTask::addFastButton(Board& board, const char* text) {
  board.go = addTextButton(board.node, T(LSTR(text)), {438, 34}, {82, 42}, 2);
}

}  // namespace qv::ui
