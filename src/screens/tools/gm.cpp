/*
 * Lays out a scrolling grid of buttons with a number box and its key pad, and runs a button's
 * stored action when it is clicked. The constructor makes the drag list first, because addButton
 * and addNumberPad put their nodes into it. Presses travel as item numbers: find turns a point
 * into one, and the hooks use it to light the button or run its action. Actions get the console
 * itself, read the box through getInput and report through say.
 */
#include "screens/tools/gm.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "screens/tools/gmcommands.h"
#include "ui/layout/readnode.h"
#include "ui/toast.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr Rect gmListArea{50, 20, 700, 440};
constexpr double listWidth = 1600;
constexpr Point beginning{-110, 0};
constexpr Point cellStep{200, -60}, firstCell{600, 360};
constexpr Color3 commandColor{255, 234, 198}, padColor{255, 214, 17};
constexpr int boxItem = -1;

// Columns and rows count from 1, and rows go down the screen: column 2, row 3 is at 800, 240.
// Zero, negative and fractional columns work too, so column -1 lies at x 200, left of the first
// cell.
Point centerOf(double column, double row) {
  return {firstCell.x + cellStep.x * (column - 1), firstCell.y + cellStep.y * (row - 1)};
}

std::shared_ptr<NineSlice> face(const char* picture, Size size) {
  auto slice = createScale9Sprite(std::string("UI/alpha/HVGA/") + picture, Rect{10, 10, 148, 29});
  slice->setContentSize(size);
  return slice;
}

}  // namespace

// Without an identity, so that nothing takes the console for a part of the game.
Gm::Gm() : BaseScene("") {
  NodeReader(mainLayer, &ui).addNode(nodeList("gm", "console"));
  leaveBy("back", [this] { leaveScene(*this); });
  auto title = addText(mainLayer, "With great power, comes great responsibility.", {410, 440},
                       {.size = 26, .color = {255, 0, 0}, .anchor = middleAnchor, .z = 11});
  setLabelStroke(title, {255, 255, 255}, 3);

  DragListInfo info{.cliprect = gmListArea, .noshade = true};
  info.hooks.doPressIn = [this](Point point) {
    const int item = find(point);
    setPressed(item, true);
    return item;
  };
  info.hooks.cancelPressIn = info.hooks.cancelClickIn = [this](Point, int item) { setPressed(item, false); };
  info.hooks.doClickIn = [this](Point point, int item) {
    // Zero means that the press hit nothing. A finger that slid off to another item before it was
    // lifted runs neither of them.
    if (item == 0 || find(point) != item) return;
    if (item == boxItem) return number->openKeyBoard();
    // By a copy: the command may close the console.
    const auto press = buttons[static_cast<size_t>(item) - 1].press;
    press(*this);
  };
  draglist = DragList::create(info, mainLayer, 10);
  for (const GmButton& button : gmButtons()) {
    addButton(button, centerOf(button.column, button.row), commandColor);
  }
  addNumberPad();
  draglist->initListWidth(listWidth);
  draglist->setListPos(beginning);
}

void Gm::addButton(const GmButton& button, Point center, Color3 color) {
  auto node = face("herodetail-detail-n.png", button.size);
  auto pressed = face("herodetail-detail-pressed-n.png", button.size);
  const Point middle{button.size.width / 2, button.size.height / 2};
  pressed->setPosition(middle);
  pressed->setVisible(false);
  // The pressed face covers the normal one when shown; the label stays readable because its z of 1
  // puts it above both.
  node->addChild(pressed);
  auto label = addText(node, T(LSTR(button.label)), middle,
                       {.size = 20, .color = color, .anchor = middleAnchor, .z = 1});
  shrinkNodeToWidth(label, button.labelWidth);
  node->setName(button.label);
  draglist->addItem(node, center);
  buttons.push_back({node, pressed, button.press});
}

// Box and "<-" key share cell 1, 1: the box spans x 500 to 650, the key 650 to 700. The other keys
// hang below them down to y 161, so grid buttons must keep out of rows 1 to 4 of column 1.
void Gm::addNumberPad() {
  constexpr Size keySize{50, 50};
  constexpr double keyLabelWidth = 30;
  constexpr int longestNumber = 18;
  const Point cell = centerOf(1, 1);
  number = make<engine::EditBox>(Size{150, 50}, face("herodetail-detail-n.png", {150, 50}));
  number->setName("number");
  number->setFont(font, 16);
  number->setMaxLength(longestNumber);
  number->setFontColor(commandColor);
  number->setPlaceholder(T(LSTR("GM.PLEASE_ENTER_")));
  draglist->addItem(number, Point{cell.x - 25, cell.y});

  const auto add = [&](const char* key, Point center) {
    addButton({0, 0, key, [key](Gm& console) { console.press(key); }, keySize, keyLabelWidth}, center,
              padColor);
  };
  add("<-", {cell.x + 75, cell.y});
  int place = 0;
  for (const char* key : {"1", "2", "3", "4", "5", "6", "7", "8", "9", "C", "0", "M"}) {
    // Three keys to a row: "C" has place 9, so it starts the fourth row at 550, 186.
    add(key, {550 + 45.0 * (place % 3), 312 - 42.0 * (place / 3)});
    ++place;
  }
}

// Button numbers are their index plus one, which keeps 0 free for a miss. Where buttons overlap,
// the one added first wins.
int Gm::find(Point point) const {
  if (containsPoint(number, point)) return boxItem;
  const auto found = std::find_if(buttons.begin(), buttons.end(),
                                  [&](const Placed& button) { return containsPoint(button.node, point); });
  return found == buttons.end() ? 0 : static_cast<int>(found - buttons.begin()) + 1;
}

void Gm::setPressed(int item, bool pressed) {
  if (item > 0) buttons[static_cast<size_t>(item) - 1].pressed->setVisible(pressed);
}

std::optional<std::int64_t> Gm::getInput() const {
  return gm::numberIn(number->text());
}

int Gm::getInput(int first, int last) const {
  // The limits are applied in 64 bits, before the cast, so that a large number cannot wrap. With
  // limits 1 and 5, a typed 9 gives 5.
  return static_cast<int>(std::clamp<std::int64_t>(getInput(first), first, last));
}

void Gm::press(const char* padKey) {
  number->setText(gm::afterKey(number->text(), padKey));
}

void Gm::say(const std::string& text) const {
  showToast(text, Point{400, 430});
}

void gggggm() {
  pushScene(std::make_shared<Gm>());
}

}  // namespace qv::ui
