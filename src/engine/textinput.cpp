/*
 * Edits go to a TextLine, and refresh() then derives from it what is seen: the stops with the
 * measured width up to each character, and the piece of text that the label shows. Drawing and
 * placing the caret read these stops, so a change of line, font or composed text needs a refresh
 * before they are right again. The keys arrive at static functions, which ask typing() for the one
 * open box and do nothing when there is none. The open box is held weakly, so it does not outlive
 * its owners.
 */
#include "engine/textinput.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <utility>

#include "engine/director.h"
#include "engine/font.h"
#include "engine/renderer.h"
#include "host/protect.h"

namespace engine {

namespace {

constexpr double margin = 4;
constexpr double caretWidth = 1.5;
constexpr double caretGap = 0.5;  // from the letter before it
constexpr uint8_t markOpacity = 90;

// The box that the keyboard writes to.
std::weak_ptr<EditBox> openBox;

}  // namespace

EditBox::EditBox(Size size, std::shared_ptr<NineSlice> background) : background(std::move(background)) {
  setAnchor(0.5, 0.5);
  label = make<Label>();
  label->setAnchor(0, 0.5);
  // The parameter of the same name has been moved from, so the member is asked.
  if (this->background) {
    this->background->setAnchor(0, 0);
    addChild(this->background, -1);
  }
  addChild(label);
  // Comes last, as it places the label and refreshes what it shows.
  setContentSize(size);
}

EditBox::~EditBox() = default;

void EditBox::setContentSize(Size contentSize) {
  Node::setContentSize(contentSize);
  if (background) background->setContentSize(contentSize);
  label->setPosition(margin, contentSize.height / 2);
  refresh();
}

void EditBox::setText(std::string text) {
  line.setText(std::move(text));
  refresh();
}

void EditBox::suggestText(std::string text) {
  line.setText(std::move(text));
  line.markAll();
  refresh();
}

void EditBox::setPlaceholder(std::string text) {
  placeholder = std::move(text);
  refresh();
}

void EditBox::setFont(const std::string& font, double size) {
  label->setFont(font, size);
  refresh();
}

void EditBox::setFontColor(Color3 color) {
  fontColor = color;
  refresh();
}

void EditBox::setPassword(bool hidden) {
  password = hidden;
  refresh();
}

// What is shown.

void EditBox::refresh() {
  label->setColor(fontColor);
  // An open box goes on even when empty: it then has the single stop at 0, where the caret is
  // drawn.
  if (text().empty() && !isOpen()) return showHint();
  label->setOpacity(255);
  label->setScale(1);
  std::string shown = text();
  // Only the shown copy holds what is being composed; text() stays without it until it is done.
  shown.insert(line.caret(), composed);
  stops = {{0, 0}};
  while (stops.back().place < shown.size()) {
    const size_t next = nextCharacter(shown, stops.back().place);
    // Measures the whole beginning each time, not letter by letter. The text "aé" gets stops at
    // bytes 0, 1 and 3; as a password their widths are those of nothing, "*" and "**".
    const std::string before = password ? std::string(stops.size(), '*') : shown.substr(0, next);
    stops.push_back({next, drawnWidth(before, label->font(), label->fontSize())});
  }
  scroll(shown);
}

// Whole, however small the box.
void EditBox::showHint() {
  // Without stops, no caret is drawn and none can be placed.
  stops.clear();
  label->setOpacity(128);
  label->setText(placeholder);
  const double room = contentSize().width - 2 * margin;
  // With room for 100, a hint 200 wide is shown at scale 0.5. A short hint is not enlarged, and an
  // empty one does not divide by zero.
  label->setScale(std::min(1.0, room / std::max(1.0, label->contentSize().width)));
}

// Keeps the caret in sight, and no room empty while there is text for it.
void EditBox::scroll(const std::string& shown) {
  const double room = contentSize().width - 2 * margin;
  const size_t end = stops.size() - 1;
  const size_t caretPlace = line.caret() + composed.size();
  const size_t caret =
      size_t(std::find_if(stops.begin(), stops.end(), [&](Stop stop) { return stop.place >= caretPlace; }) -
             stops.begin());
  // The value stays from the last refresh and may lie beyond a text that became shorter, so it is
  // brought back to the caret before it is used as an index. Then it goes back while all to the
  // end fits, and on until the caret fits. Ten letters of width 10, room for 50 and the caret at
  // the end give 5.
  firstStop = std::min(firstStop, caret);
  while (firstStop > 0 && stops[end].x - stops[firstStop - 1].x <= room) --firstStop;
  while (firstStop < caret && stops[caret].x - stops[firstStop].x > room) ++firstStop;
  // Drops letters from the end until the rest fits, so none is cut by the border.
  size_t last = end;
  while (last > firstStop && stops[last].x - stops[firstStop].x > room) --last;
  label->setText(password ? std::string(last - firstStop, '*')
                          : shown.substr(stops[firstStop].place, stops[last].place - stops[firstStop].place));
}

// From the left edge of the box, and never beyond its borders.
double EditBox::xOf(size_t place) const {
  // The last stop is left out of the search, so it is the answer when no earlier one fits. There
  // must be at least one stop.
  const auto stop =
      std::find_if(stops.begin(), stops.end() - 1, [&](const Stop& one) { return one.place >= place; });
  return std::clamp(margin + stop->x - stops[firstStop].x, margin, contentSize().width - margin);
}

void EditBox::draw(Renderer& renderer, const DrawState& state) {
  if (typing().get() != this || stops.empty()) return;
  const double high = label->fontSize() * 1.2;
  const double bottom = (contentSize().height - high) / 2;
  const auto fill = [&](Rect rect, uint8_t opacity) {
    // The mark fades with the box: 90 in a box at 128 gives 45.
    const auto shown = uint8_t(state.opacity * opacity / 255);
    renderer.fillRect(rect, state.transform, {fontColor.r, fontColor.g, fontColor.b, shown});
  };
  const double caret = xOf(line.caret() + composed.size());
  // Composed text shifts all that follows the caret, so places of the line match the shown text
  // only up to there. It gets a thin line, and no mark is drawn.
  if (!composed.empty()) {
    const double from = xOf(line.caret());
    fill({from, bottom, caret - from, 1}, 255);
  } else if (line.markedFrom() < line.markedTo()) {
    const double from = xOf(line.markedFrom());
    fill({from, bottom, xOf(line.markedTo()) - from, high}, markOpacity);
  }
  fill({caret + caretGap, bottom, caretWidth, high}, 255);
}

// The keyboard.

bool EditBox::isOpen() const {
  return openBox.lock().get() == this;
}

// Unlike isOpen(), this also asks whether keys may reach the box now. A box that waits stays in
// openBox and gets them again without being opened anew.
std::shared_ptr<EditBox> EditBox::typing() {
  auto box = openBox.lock();
  return box && box->visibleInTree() && !director().touches().isCovered(*box) ? box : nullptr;
}

void EditBox::openKeyBoard() {
  if (isOpen()) return;
  // The other box closes first, which also writes down what it was still composing.
  if (auto other = openBox.lock()) other->closeKeyBoard();
  // Needs a box that a shared pointer already owns.
  openBox = std::static_pointer_cast<EditBox>(shared_from_this());
  refresh();
}

void EditBox::closeKeyBoard() {
  if (!isOpen()) return;
  // Whoever goes on elsewhere has read it as written.
  if (!composed.empty()) insert(std::exchange(composed, ""));
  line.place(text().size(), false);
  // Before the refresh, which shows the hint only for a box that is no longer open.
  openBox.reset();
  refresh();
}

void EditBox::onExit() {
  closeKeyBoard();
  Node::onExit();
}

void EditBox::placeCaret(Point point, bool marks) {
  // While something is composed, the stops count bytes that the line does not have.
  if (stops.empty() || !composed.empty()) return;
  // Adds what is scrolled out on the left: a touch at 24 with 50 out of sight is at 24 - 4 + 50 =
  // 70 in the text.
  const double x = convertToNode(point).x - margin + stops[firstStop].x;
  const auto nearest = std::min_element(stops.begin(), stops.end(), [x](const Stop& left, const Stop& right) {
    return std::fabs(left.x - x) < std::fabs(right.x - x);
  });
  line.place(nearest->place, marks);
  refresh();
}

CaretStep EditBox::allowed(CaretStep step) const {
  if (password && step == CaretStep::wordBack) return CaretStep::start;
  return password && step == CaretStep::wordOn ? CaretStep::end : step;
}

// As much of a text as the box takes in place of what is marked.
std::string EditBox::accepted(std::string_view text) const {
  // What is marked will be replaced, so its room counts as free. With a limit of 5 and two letters
  // of "hello" marked, "abc" is taken as "ab".
  int room = maxLength - characterCount(line.text()) + characterCount(line.marked());
  std::string taken;
  for (size_t place = 0; place < text.size() && (maxLength <= 0 || room > 0);) {
    const size_t next = nextCharacter(text, place);
    const std::string_view character = text.substr(place, next - place);
    place = next;
    // Line breaks and tabs are dropped without using up room. The cast keeps the bytes of letters
    // beyond ASCII from counting as negative and so as control characters.
    const bool control = static_cast<unsigned char>(character[0]) < ' ' || character[0] == '\x7f';
    if (control || (emailMode && character == " ")) continue;
    taken += character;
    --room;
  }
  return taken;
}

void EditBox::insert(std::string_view text) {
  // What cannot be taken leaves alone what is marked.
  if (const std::string taken = accepted(text); !taken.empty()) line.insert(taken);
}

// True means that a box was there for the text, even if it took none of it.
bool EditBox::typeText(std::string_view text) {
  const auto box = typing();
  if (!box) return false;
  box->insert(text);
  box->refresh();
  return true;
}

void EditBox::typeErase(CaretStep step) {
  const auto box = typing();
  if (!box) return;
  box->line.erase(box->allowed(step));
  box->refresh();
}

void EditBox::typeStep(CaretStep step, bool marks) {
  const auto box = typing();
  if (!box) return;
  box->line.move(box->allowed(step), marks);
  box->refresh();
}

void EditBox::typeReturn() {
  const auto box = typing();
  if (!box) return;
  if (!box->confirm) return box->closeKeyBoard();
  // A copy, so that the handler may set another one while it runs.
  const auto handler = box->confirm;
  host::protect(handler);
}

void EditBox::typeTab(bool back) {
  const auto box = typing();
  if (!box) return;
  std::vector<std::shared_ptr<EditBox>> form;
  // Goes through parents before children; a hidden node hides all below it.
  const std::function<void(const NodePtr&)> gather = [&](const NodePtr& node) {
    if (!node->visible()) return;
    if (auto one = std::dynamic_pointer_cast<EditBox>(node); one && !director().touches().isCovered(*one))
      form.push_back(std::move(one));
    for (const NodePtr& child : node->children()) gather(child);
  };
  gather(director().runningScene());
  // Reversed, the way back is also a step to the next. From the last of A, B and C, Tab goes round
  // to A, and back goes to B.
  if (back) std::ranges::reverse(form);
  auto next = std::ranges::find(form, box) + 1;
  if (next == form.end()) next = form.begin();
  // Marked, a text that stands alone would be lost to the next letter.
  if (*next == box) return;
  (*next)->openKeyBoard();
  // Reaches the box just opened, as typing() now finds that one.
  markAll();
}

void EditBox::markAll() {
  const auto box = typing();
  if (!box) return;
  box->line.markAll();
  box->refresh();
}

void EditBox::markWord(Point point) {
  const auto box = typing();
  if (!box) return;
  const Point place = box->convertToNode(point);
  const Size size = box->contentSize();
  // The point only tells whether the box was hit. The word is taken at the caret, which must have
  // been placed there before.
  if (place.x < 0 || place.y < 0 || place.x > size.width || place.y > size.height) return;
  box->password ? box->line.markAll() : box->line.markWord();
  box->refresh();
}

std::string EditBox::copy() {
  const auto box = typing();
  return box && !box->password ? box->line.marked() : "";
}

std::string EditBox::cut() {
  const std::string text = copy();
  // With nothing marked, erasing would take the letter before the caret.
  if (!text.empty()) typeErase(CaretStep::letterBack);
  return text;
}

void EditBox::composeText(std::string text) {
  // What ends was begun before the box had to wait.
  const auto box = text.empty() ? openBox.lock() : typing();
  if (!box) return;
  // It will take the place of what is marked.
  if (!text.empty()) box->line.insert("");
  // Goes through the same limits as typed text, and replaces what was composed so far; an empty
  // text ends it.
  box->composed = box->accepted(text);
  box->refresh();
}

}  // namespace engine
