/*
 * Builds the board that shows an item's icon, name, effects and amount. What depends on the item
 * hangs on content, which fill makes anew, while frame and the amount title stay through a change
 * of item. show swaps the item, lets the old content fade away and fades in the new. refreshAmount
 * writes the figures and copes with either label missing, so it serves boards with a level, brief
 * boards and those of whole items alike.
 */
#include "screens/items/itemboard.h"

#include <algorithm>
#include <vector>

#include "core/localstring.h"
#include "core/text.h"
#include "core/writing.h"
#include "player/player.h"
#include "player/readequip.h"
#include "tables/attributetexts.h"
#include "tables/items.h"
#include "ui/popwindow.h"
#include "ui/widget/itemicon.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr double itemBoardFadeTime = 0.1;
constexpr Point itemBoardIconPlace{56, 322};
constexpr double itemBoardNameLeft = 102, itemBoardNameWidth = 160, widestName = 210;
constexpr double itemBoardTextWidth = 252, textTop = 272, lineHeight = 21;
constexpr size_t fewestLines = 5;
constexpr double amountLine = 104, briefAmountLine = 270;
constexpr Color3 gainGreen{24, 102, 0};

std::shared_ptr<Label> text(const std::string& words, double size, Color3 color = brown) {
  auto label = createLabelTTF(words, size);
  setLabelColor(label, color);
  label->setAnchor(0, 0.5);
  return label;
}

}  // namespace

ItemBoard::ItemBoard(int id, const Options& options)
    : frame(createSprite(art + "equip_detail_bg.png")), item(id), options(options) {
  frame->setCascadeOpacity(true);
  fill();
  // With a level there is no amount title; amountTitle stays null, which refreshAmount checks for.
  if (options.level) return;
  amountTitle = text("", 20, {255, 236, 190});
  amountTitle->setAnchor(0.5, 0.5);
  amountTitle->setPosition(size.width / 2, options.isBrief ? briefAmountLine : amountLine);
  frame->addChild(amountTitle, 2);
  refreshAmount();
}

void ItemBoard::show(int id) {
  // Must come before fill and refreshAmount, which both read the item from here.
  item = id;
  // Queued on the old node before fill points content at the new one; the old node then removes
  // itself.
  if (content) content->run(engine::sequence({engine::fadeOut(itemBoardFadeTime), engine::removeSelf()}));
  fill();
  content->setOpacity(0);
  content->run(engine::fadeIn(itemBoardFadeTime));
  refreshAmount();
}

void ItemBoard::fill() {
  content = make<Node>();
  content->setCascadeOpacity(true);
  frame->addChild(content, 1);
  // The label belonged to the previous content. Unless it is dropped here, refreshAmount would go
  // on writing to it after a change to an item that is no fragment.
  fragmentAmount = nullptr;
  addTitle();
  if (!options.isBrief) addAttributes();
}

void ItemBoard::addTitle() {
  const std::optional<int>& level = options.level;
  auto icon =
      level.value_or(0) > 0 ? readequip::createIconWithLevel(item, *level) : readequip::createIcon(item);
  icon->setPosition(itemBoardIconPlace);
  content->addChild(icon);
  auto profile = itemProfile(item);
  auto name = text(profile ? T(LSTR(profile->name)) : "", 24, {255, 236, 190});
  name->setPosition(itemBoardNameLeft, level ? 334 : 322);
  // Two small lines read better than one tiny line, where there is room for them.
  if (!level && name->contentSize().width > widestName) {
    name->setDimensions({widestName, 0});
    name->setAlignment(HorizontalAlignment::Left);
  }
  shrinkNodeToWidth(name, itemBoardNameWidth);
  content->addChild(name);
  if (!level) return;
  std::string enchantment = baseres::enhanceLevelName(*level);
  // Level 0 gets a text of its own only for items that can be enchanted further.
  if (*level == 0 && readequip::getMaxLevel(item) > 1) enchantment = "EQUIPINFO.UNENCHANTED";
  auto line = text(enchantment.empty() ? "" : T(LSTR(enchantment)), 16, {160, 230, 120});
  line->setPosition(itemBoardNameLeft, 306);
  shrinkNodeToWidth(line, itemBoardNameWidth);
  content->addChild(line);
}

// Works in two passes: first it collects the lines and sums their heights, then it sizes the board
// by that sum and places the rows downward from textTop. A description takes the place of the
// attribute lines.
void ItemBoard::addAttributes() {
  auto profile = itemProfile(item);
  // Each line is a row of labels.
  std::vector<std::vector<std::shared_ptr<Label>>> lines;
  double height = 0;
  const auto add = [&](std::vector<std::shared_ptr<Label>> line) {
    // An empty line is a gap of one line height. The first label decides the height of its line,
    // and the second pass must reckon the same way or the rows would not fit the board.
    height += line.empty() ? lineHeight : std::max(lineHeight, line[0]->contentSize().height);
    lines.push_back(std::move(line));
  };
  if (profile && !profile->description.empty()) {
    auto story = text(T(LSTR(profile->description)), 16);
    story->setDimensions({itemBoardTextWidth, 0});
    story->setAlignment(HorizontalAlignment::Left);
    add({story});
  } else {
    for (const readequip::AttributeLine& line : readequip::getDescription(item, options.level.value_or(0))) {
      add({text(line.text, 16), text(line.bonus, 16, gainGreen), text(line.suffix, 16)});
    }
  }
  if (readequip::getFragmentAmount(player, item).isFragment) {
    // A gap sets the fragment count apart from the lines above. The label is kept in
    // fragmentAmount so that refreshAmount can rewrite it.
    add({});
    fragmentAmount = text(fragmentFigure(), 16, gainGreen);
    add({text(T(LSTR("EQUIPINFO.SYNTHESIS_REQUIRES_FRAGMENT_")), 16), fragmentAmount});
  } else if (lines.empty()) {
    return;
  } else if (lines.size() < fewestLines) {
    add({});
  }

  auto board = createScale9Sprite(art + "herodetail_skill_bg_1.png", Rect{15, 15, 30, 30});
  board->setAnchor(0.5, 1);
  board->setContentSize({size.width - 18, height + 12});
  board->setPosition(size.width / 2, textTop + 6);
  content->addChild(board, -1);
  double top = textTop;
  for (const auto& line : lines) {
    const double high = line.empty() ? lineHeight : std::max(lineHeight, line[0]->contentSize().height);
    auto row = make<Node>();
    double x = 0;
    for (const auto& label : line) {
      label->setPosition(x, 0);
      x += label->contentSize().width;
      row->addChild(label);
    }
    row->setCascadeOpacity(true);
    row->setPosition((size.width - itemBoardTextWidth) / 2, top - high / 2);
    // The row shrinks as a whole, so its labels stay aligned: 300 wide gives a scale of 0.84.
    if (x > itemBoardTextWidth) row->setScale(itemBoardTextWidth / x);
    content->addChild(row);
    top -= high;
  }
}

// Owned over needed, such as 3/20.
std::string ItemBoard::fragmentFigure() const {
  return formatNumWithComma(player.getEquipAmount(item)) + "/" +
         std::to_string(readequip::getFragmentAmount(player, item).need);
}

int ItemBoard::refreshAmount() {
  const int amount = player.getEquipAmount(item);
  if (amountTitle) setString(amountTitle, T(LSTR("EQUIPINFO.HAVE"), amount));
  if (fragmentAmount) setString(fragmentAmount, fragmentFigure());
  return amount;
}

void addCloseButton(PopWindow& window, const ItemBoard& board, std::function<void()> close) {
  const Point corner{ItemBoard::size.width - 6, ItemBoard::size.height - 6};
  auto button = addPicture(board.frame, art + "herodetail-detail-close.png", corner, 5);
  auto press = addPicture(board.frame, art + "herodetail-detail-close-p.png", corner, 6);
  press->setVisible(false);
  // Both pictures are entered under their names before leaveBy is told to use "close".
  window.ui.set("close", button);
  window.ui.set("close_press", press);
  window.leaveBy("close", std::move(close));
}

}  // namespace qv::ui
