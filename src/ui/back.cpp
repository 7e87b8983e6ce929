/*
 * Answers the back key by searching the running scene for something to leave by. The search goes
 * from the top of the picture down, and what it finds is pressed by a made-up touch sent through
 * the director, so that the button's own handler does the leaving. When nothing takes the key, the
 * current screen is left if a hub lies below, or else a dialog asks whether to quit.
 */
#include "ui/back.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "engine/director.h"
#include "host/application.h"
#include "ui/dialog.h"
#include "ui/ontop.h"
#include "ui/popwindow.h"

namespace qv::ui {

namespace {

constexpr int wayOutTag = 0x6f7574;
constexpr int keyFinger = 1000;
constexpr Point beside{1, 1};  // a corner that no window covers

bool leadsOut(const Node& node) {
  return node.tag() == wayOutTag;
}

void tap(Point point) {
  for (TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended})
    engine::director().touch({.phase = phase, .point = point, .finger = keyFinger, .key = true});
}

// Looks from the top of the picture downwards. Answers whether something there has taken the key.
bool pressWayOut(const NodePtr& node) {
  if (!node->visible()) return false;
  if (leadsOut(*node)) {
    // Without a picture it is a zone that closes by a tap beside it.
    node->contentSize().width > 0 ? pressByKey(node) : tap(beside);
    return true;
  }
  const auto children = node->children();
  for (auto child = children.rbegin(); child != children.rend(); ++child) {
    if (pressWayOut(*child)) return true;
  }
  // Reached when no child has taken the key. A window that swallows touches ends the search even
  // if it cannot be left by a tap, so the key does not reach what it covers. Other windows let the
  // search go on.
  const auto window = std::dynamic_pointer_cast<PopWindow>(node);
  if (!window) return isOnTop(node);
  if (window->leavesBeside()) tap(beside);
  return window->swallows || window->leavesBeside();
}

void askToQuit() {
  ConfirmInfo question;
  question.text = T(LSTR("tools.exitgame"));
  question.leftText = T(LSTR("CHATCONFIG.CANCEL"));
  question.rightText = T(LSTR("CHATCONFIG.CONFIRM"));
  question.rightHandler = [] {
    // The function may be unset. It has to run first, as the next call ends the program.
    if (playerServices().beforeExit) playerServices().beforeExit();
    host::KorvaxExit();
  };
  showConfirmDialog(question);
}

}  // namespace

void pressByKey(const NodePtr& button) {
  const Size size = button->contentSize();
  tap(button->convertToWorld({size.width / 2, size.height / 2}));
}

void markWayOut(const NodePtr& button) {
  // The mark takes the place of the node's tag, so a marked button cannot carry another tag.
  if (button) button->setTag(wayOutTag);
}

// Hidden nodes count here, while the search for the key passes them by.
bool hasWayOut(const NodePtr& node) {
  return leadsOut(*node) || std::any_of(node->children().begin(), node->children().end(), hasWayOut);
}

void goBack() {
  const auto scene = engine::director().runningScene();
  if (!scene || pressWayOut(scene)) return;
  const auto screen = currentBaseScene();
  if (!screen) return;
  if (getSceneCount() > 0 && hubBelow()) {
    leaveScene(*screen);
  } else {
    askToQuit();
  }
}

}  // namespace qv::ui
