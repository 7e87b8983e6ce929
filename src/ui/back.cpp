#include "ui/back.h"

#include <set>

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
  static const std::set<std::string, std::less<>> names = {
      "close",       "close_button", "closeRewardInfo", "cExit", "cancel",
      "dialog_left", "dialog_ok",    "ok_button",       "back",  "backbtn"};
  if (node.tag() == wayOutTag) return true;
  // A word such as "back" may stand on a button that leads elsewhere.
  return node.visible() && names.contains(node.name()) && !dynamic_cast<const engine::Label*>(&node);
}

void tap(Point point) {
  for (TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended})
    engine::director().touch({phase, point, keyFinger});
}

// Looks from the top of the picture downwards. Answers whether something there has taken the key.
bool pressWayOut(const NodePtr& node) {
  if (leadsOut(*node)) {
    const Size size = node->contentSize();
    // Without a picture it is a zone that closes by a tap beside it.
    tap(size.width > 0 ? node->convertToWorld({size.width / 2, size.height / 2}) : beside);
    return true;
  }
  if (!node->visible()) return false;
  const auto children = node->children();
  for (auto child = children.rbegin(); child != children.rend(); ++child) {
    if (pressWayOut(*child)) return true;
  }
  // A window without such a button closes by a tap beside it, or not at all.
  const bool covers = isOnTop(node) || std::dynamic_pointer_cast<PopWindow>(node);
  if (covers) tap(beside);
  return covers;
}

void askToQuit() {
  ConfirmInfo question;
  question.text = T(LSTR("tools.exitgame"));
  question.leftText = T(LSTR("CHATCONFIG.CANCEL"));
  question.rightText = T(LSTR("CHATCONFIG.CONFIRM"));
  question.rightHandler = [] {
    if (playerServices().beforeExit) playerServices().beforeExit();
    host::KorvaxExit();
  };
  showConfirmDialog(question);
}

}  // namespace

void markWayOut(const NodePtr& button) {
  if (button) button->setTag(wayOutTag);
}

void goBack() {
  const auto scene = engine::director().runningScene();
  if (!scene || pressWayOut(scene) || !currentBaseScene()) return;
  if (getSceneCount() > 0 && hubBelow()) {
    popScene();
  } else {
    askToQuit();
  }
}

}  // namespace qv::ui
