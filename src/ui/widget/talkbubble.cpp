/*
 * Shows a text in a box that hangs from its upper left corner and grows downwards with the words.
 * `say` leaves it standing, `speak` builds on it and lets the box fade after a second. `say` and
 * `hide` stop earlier actions first, or an old fade would hide a new text.
 */
#include "ui/widget/talkbubble.h"

#include <algorithm>

#include "view/placement.h"

namespace qv::ui {

namespace {
constexpr double margin = 10, smallest = 44;
constexpr double shownTime = 1, fadeTime = 0.2;
}  // namespace

TalkBubble::TalkBubble(const NodePtr& parent, Point corner, double width, double z)
    : width(width),
      board(createScale9Sprite("UI/alpha/HVGA/herodetail_skill_bg_1.png", Rect{15, 15, 30, 30})),
      words(addText(board, "", {}, {.size = 15, .color = {78, 44, 20}, .anchor = {0, 1}})) {
  board->setAnchor(0, 1);
  board->setPosition(corner);
  board->setCascadeOpacity(true);
  board->setVisible(false);
  words->setDimensions({width - 2 * margin, 0});
  words->setAlignment(HorizontalAlignment::Left);
  parent->addChild(board, z);
  board->setContentSize({width, smallest});
  keepInWindow(board);
}

void TalkBubble::say(const std::string& text) {
  board->stopAllActions();
  // A fade that was stopped halfway leaves the box partly transparent.
  board->setOpacity(255);
  setString(words, text);
  // Words 20 high still get the smallest box of 44; at 60 the box is 80 high.
  const double height = std::max(words->contentSize().height + 2 * margin, smallest);
  board->setContentSize({width, height});
  words->setPosition(margin, height - margin);
  board->setVisible(true);
}

void TalkBubble::speak(const std::string& text) {
  say(text);
  board->run(engine::sequence({engine::delay(shownTime), engine::fadeOut(fadeTime), engine::hide()}));
}

void TalkBubble::hide() {
  board->stopAllActions();
  board->setVisible(false);
}

}  // namespace qv::ui
