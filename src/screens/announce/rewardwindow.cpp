/*
 * Builds the window that lists rewards and sends the hero cards after it. Each row is made before
 * the board, because the heights of the rows decide the layout, the layout decides the height of
 * the board, and the list hangs on that board. The handler for closing is set in the constructor
 * and works on copies, so it can announce one card after another without the window. A window with
 * the identity "task" reports its opening and closing where others play a sound.
 */
#include "screens/announce/rewardwindow.h"

#include <map>
#include <stdexcept>

#include "core/localstring.h"
#include "core/writing.h"
#include "host/log.h"
#include "screens/announce/popherocard.h"
#include "screens/announce/rewardlayout.h"
#include "tables/units.h"
#include "ui/draglist.h"
#include "ui/layout/readnode.h"
#include "ui/report.h"
#include "ui/widget/itemicon.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

using announcement::Reward;
using announcement::RowAlignment;

constexpr double rewardBoardWidth = 400;
constexpr Color3 explainColor{238, 196, 117};
constexpr Color3 captionColor{197, 153, 79};
constexpr Color3 nameColor{238, 221, 197};
constexpr Color3 currencyColor{217, 161, 100};

bool goesWithId(const Reward& reward) {
  return reward.type == "item" || reward.type == "Item" || reward.type == "Hero";
}

// An explained reward is never a hero row, whatever its type. The spelling counts: "item" is a
// hero if its id is one, but "Item" never is.
bool isHeroRow(const Reward& reward) {
  return reward.explain.empty() && goesWithId(reward) &&
         (reward.type == "Hero" || (reward.type == "item" && isHeroId(reward.id)));
}

// Types without an id bring their own name. An item that the table doesn't know gets an empty
// name, and its row still shows icon and amount.
std::string nameOf(const Reward& reward) {
  if (!goesWithId(reward)) return reward.name;
  if (!isHeroRow(reward)) {
    auto item = itemProfile(reward.id);
    return item ? LSTR(item->name) : "";
  }
  return unitName(reward.id);
}

// An id below 1 throws, and the window is not built at all. An unknown type is only logged and
// gets an empty sprite, so its row still stands.
NodePtr iconOf(const Reward& reward) {
  if (goesWithId(reward)) {
    if (reward.id < 1) throw std::runtime_error("a reward without an id");
    return readequip::createIcon(reward.id, 35);
  }
  if (reward.type == "rand_soul") {
    auto icon = readequip::getUnknownHeroStone();
    scaleNodeByWidth(icon, 35);
    return icon;
  }
  static const std::map<std::string, const char*> pictures = {
      {"Gold", "task_gold_icon_2"},           {"Coin", "task_gold_icon_2"},
      {"Diamond", "task_rmb_icon_2"},         {"PlayerEXP", "task_exp_icon_2"},
      {"Vitality", "task_vit_icon_2"},        {"GuildCoin", "money_guildtoken_small"},
      {"MonthCard", "recharge_monthlycard_1"}};
  auto picture = pictures.find(reward.type);
  if (picture == pictures.end()) {
    host::KorvaxLog("wrong type of reward:" + reward.type);
    return make<Sprite>();
  }
  auto icon = createSprite(std::string("UI/alpha/HVGA/") + picture->second + ".png");
  scaleNodeByHeight(icon, reward.type == "PlayerEXP" ? 25 : 30);
  return icon;
}

NodePtr coloredText(const std::string& text, Color3 color) {
  auto label = createLabelTTF(text, 18);
  setLabelColor(label, color);
  return label;
}

// The reward's own anchor goes first. An explanation hangs from the middle of its upper edge,
// other rows are held at half their height, at the left or in the middle. The reward's own
// alignment goes before that of the list.
Point anchorOf(const Reward& reward, RowAlignment alignment) {
  if (reward.nodeAnchor) return *reward.nodeAnchor;
  if (!reward.explain.empty()) return {0.5, 1};
  return reward.alignment.value_or(alignment) == RowAlignment::center ? Point{0.5, 0.5} : Point{0, 0.5};
}

// One card after the other, and then the callback.
void showHeroCards(const std::vector<Reward>& heroes, size_t next, const std::function<void()>& callback) {
  // The end of the chain, and the whole of it when there are no heroes: then the callback runs at
  // once.
  if (next >= heroes.size()) {
    if (callback) callback();
    return;
  }
  // The next card is announced only from the callback of this one. With two heroes the calls are
  // for 0, 1 and 2, and the last finds no hero and runs the callback.
  announce(announcement::PopHeroCard{
      .id = heroes[next].id, .amount = heroes[next].amount, .callback = [heroes, next, callback] {
        showHeroCards(heroes, next + 1, callback);
      }});
}

// A line that only repeats the title says nothing.
announcement::GetProp withoutEcho(announcement::GetProp param) {
  std::erase_if(param.items, [&](const Reward& reward) {
    return !reward.explain.empty() && reward.explain == param.title;
  });
  return param;
}

}  // namespace

RewardWindow::RewardWindow(const announcement::GetProp& param, const AnnounceOptions& options)
    : AnnounceWindow(options), param(withoutEcho(param)), ofTask(param.identity == "task") {
  // The layout has to be read first, since addRows looks up the board in ui. In this body param is
  // the argument, not the filtered member; the heroes are the same in both, because a removed line
  // has an explanation and so is no hero row.
  editorui(nodeList("announce", "getprop"), ui, container);
  addRows();
  if (!param.buttonText.empty()) setString(ui.get<Label>("ok_label"), param.buttonText);
  leaveBy("ok", [this] { dismiss(); });
  std::vector<Reward> heroes;
  if (!param.forbidPopHero) {
    std::copy_if(param.items.begin(), param.items.end(), std::back_inserter(heroes), isHeroRow);
  }
  closeHandler = [heroes, callback = param.callback] { showHeroCards(heroes, 0, callback); };
}

void RewardWindow::addRows() {
  std::vector<NodePtr> rows;
  std::vector<double> textHeights;
  for (const Reward& reward : param.items) {
    rows.push_back(makeRow(reward));
    // Taken for every row, not just for explanations, so that heights and items share their
    // indexes.
    textHeights.push_back(rows.back()->contentSize().height);
  }
  const RewardLayout layout = layOutRewards(param.items, param.alignment, textHeights);
  // The list begins 88 above the lower edge, which leaves 69 over it for the title. An area of 200
  // gives a board of 357, a list from 88 to 288 and a title at 315.
  addBoard(157 + layout.areaHeight);

  DragListInfo info{.cliprect = {listLeft, 88, listWidth, layout.areaHeight}};
  info.noshade = true;
  auto list = DragList::create(info, ui["board"], 20);
  for (size_t i = 0; i < rows.size(); ++i) {
    rows[i]->setAnchor(anchorOf(param.items[i], param.alignment));
    // Moves the first row from y 0 to its place below the top of the area. With an area of 200 and
    // firstRow 20 it comes to 268, which is 20 under the top at 288.
    list->addItem(rows[i], layout.points[i] + Point{0, 88 + layout.areaHeight - layout.firstRow});
  }
  list->initListHeight(layout.contentHeight);
}

void RewardWindow::addBoard(double height) {
  const auto board = ui["board"];
  board->setContentSize({rewardBoardWidth, height});
  if (param.hasCloseButton) addCloseButton(board, {390, height - 37});
  addTitle(height - 42);
}

// A title node from outside goes in as it is. Only the label made here is shrunk to 350, to keep
// within the board of 400.
void RewardWindow::addTitle(double y) {
  NodePtr title = param.titleNode;
  if (!title) {
    auto label = createLabelWithFontInfo(param.title.empty() ? LSTR("ANNOUNCE.GAIN_LOOTS") : param.title,
                                         "ui_normal_button");
    setLabelColor(label, {225, 208, 40});
    shrinkNodeToWidth(label, 350);
    title = label;
  }
  title->setPosition(rewardBoardWidth / 2, y);
  ui["board"]->addChild(title, 5);
}

NodePtr RewardWindow::makeRow(const Reward& reward) {
  if (!reward.explain.empty()) {
    auto label = createLabelTTF(reward.explain, 18);
    // The width is fixed and the height left open, so the text wraps and addRows can measure how
    // tall it became.
    label->setDimensions({280, 0});
    label->setAlignment(reward.horizontalAlignment, reward.verticalAlignment);
    setLabelColor(label, explainColor);
    return label;
  }
  std::vector<Placed> parts;
  if (!reward.title.empty()) parts.push_back({coloredText(reward.title, captionColor)});
  parts.push_back({iconOf(reward), 10});
  parts.push_back({coloredText(nameOf(reward), nameColor), 10});
  // displayAmount changes only what is written here; the hero card still gets the real amount.
  parts.push_back({coloredText("x" + formatNumWithComma(reward.displayAmount.value_or(reward.amount)),
                               goesWithId(reward) ? nameColor : currencyColor),
                   10});
  const RowAlignment alignment = reward.alignment.value_or(param.alignment);
  return horizontalArrange(parts, {.max_width = rowWidth(alignment)});
}

void RewardWindow::dismiss() {
  if (ofTask) report("task", "clickPopWindowok");
  close();
}

void RewardWindow::playOpenSound() {
  if (!ofTask) return AnnounceWindow::playOpenSound();
  report("task", "createPopWindow");
}

void RewardWindow::playCloseSound() {
  if (!ofTask) return AnnounceWindow::playCloseSound();
  report("task", "closePopWindow");
}

HeroCardWindow::HeroCardWindow(const announcement::PopHeroCard& param, const AnnounceOptions& options)
    : AnnounceWindow(options) {
  setName("hero_card");
  // The window closes first and the callback comes after it, because in a chain of heroes the
  // callback announces the next card.
  const auto done = [this, callback = param.callback] {
    close();
    if (callback) callback();
  };
  addChild(makeWindow<PopHeroCard>(param.id, param.amount, lifetime.guard(done)));
}

}  // namespace qv::ui
