#include "engine/textinput.h"

#include <algorithm>
#include <utility>

namespace engine {

namespace {

constexpr double margin = 4;

// The box that the keyboard writes to.
std::weak_ptr<EditBox> openBox;

bool continuesCharacter(char byte) {
  return (static_cast<unsigned char>(byte) & 0xC0) == 0x80;
}

int characterCount(std::string_view text) {
  return static_cast<int>(
      std::count_if(text.begin(), text.end(), [](char c) { return !continuesCharacter(c); }));
}

size_t firstCharacterLength(std::string_view text) {
  size_t length = std::min<size_t>(1, text.size());
  while (length < text.size() && continuesCharacter(text[length])) length++;
  return length;
}

}  // namespace

EditBox::EditBox(Size size, std::shared_ptr<NineSlice> background) : background(std::move(background)) {
  setAnchor(0.5, 0.5);
  label = make<Label>();
  label->setAnchor(0, 0.5);
  if (this->background) {
    this->background->setAnchor(0, 0);
    addChild(this->background, -1);
  }
  addChild(label);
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
  typed = std::move(text);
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

std::string EditBox::shownText() const {
  std::string text = typed + composed;
  if (password) text.assign(static_cast<size_t>(characterCount(text)), '*');
  if (isOpen()) return text + "|";
  return text.empty() ? placeholder : text;
}

void EditBox::refresh() {
  bool hint = typed.empty() && !isOpen();
  label->setColor(fontColor);
  label->setOpacity(hint ? 128 : 255);
  std::string text = shownText();
  label->setText(text);
  double room = contentSize().width - 2 * margin;
  // A hint is shown whole, and of a text that is too long its end, where the player types.
  label->setScale(hint && label->contentSize().width > room ? room / label->contentSize().width : 1);
  while (!hint && !text.empty() && label->contentSize().width > room) {
    text.erase(0, firstCharacterLength(text));
    label->setText(text);
  }
}

bool EditBox::isOpen() const {
  return openBox.lock().get() == this;
}

void EditBox::openKeyBoard() {
  if (isOpen()) return;
  if (auto other = openBox.lock()) other->closeKeyBoard();
  openBox = std::static_pointer_cast<EditBox>(shared_from_this());
  refresh();
}

void EditBox::closeKeyBoard() {
  if (!isOpen()) return;
  // Whoever goes on elsewhere has read it as written.
  typeText(std::exchange(composed, ""));
  openBox.reset();
  refresh();
}

void EditBox::onExit() {
  closeKeyBoard();
  Node::onExit();
}

void EditBox::typeText(std::string_view text) {
  auto box = openBox.lock();
  if (!box) return;
  std::string before = box->typed;
  while (!text.empty() && (box->maxLength <= 0 || characterCount(box->typed) < box->maxLength)) {
    std::string_view character = text.substr(0, firstCharacterLength(text));
    text.remove_prefix(character.size());
    bool control = static_cast<unsigned char>(character[0]) < ' ' || character[0] == '\x7f';
    if (!control && !(box->emailMode && character == " ")) box->typed += character;
  }
  if (box->typed == before) return;
  box->refresh();
}

void EditBox::typeBackspace() {
  auto box = openBox.lock();
  if (!box || box->typed.empty()) return;
  while (box->typed.size() > 1 && continuesCharacter(box->typed.back())) box->typed.pop_back();
  box->typed.pop_back();
  box->refresh();
}

void EditBox::typeReturn() {
  if (auto box = openBox.lock()) box->closeKeyBoard();
}

void EditBox::composeText(std::string text) {
  auto box = openBox.lock();
  if (!box) return;
  box->composed = std::move(text);
  box->refresh();
}

}  // namespace engine
