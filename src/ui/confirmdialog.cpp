/*
 * Builds two windows on PopWindow: a question with two buttons, whose frame is measured from its
 * content, and a titled frame around a drag list. Both read their nodes from a layout into `ui`
 * first, since the later steps look them up there by name. The two functions at the end create and
 * show them.
 */
#include "ui/confirmdialog.h"

#include "core/localstring.h"
#include "core/text.h"
#include "ui/draglist.h"
#include "ui/layout/readnode.h"

namespace qv::ui {

namespace {

constexpr double windowZ = 1000;
constexpr double questionWidth = 385;  // on the authoring grid, as the widths below
constexpr double leastWidth = 500;
constexpr double mostWidth = 600;

}  // namespace

ConfirmWindow::ConfirmWindow(const ConfirmWindowInfo& info) : PopWindow("confirmdialog", {.z = windowZ}) {
  editorui(nodeList("dialogs", "confirmdialog"), ui, container);
  fitContent(info);
  // Copies the handler and the flag into the closure, because `info` is only a reference and the
  // tap comes later.
  auto closeWith = [this, skip = info.skipDestroyAnim](const std::function<void()>& handler) {
    return [this, skip, handler] { destroy(handler, skip); };
  };
  onTap("right_button", closeWith(info.rightHandler), {.isFinal = true});
  leaveBy("left_button", closeWith(info.leftHandler));
}

void ConfirmWindow::fitContent(const ConfirmWindowInfo& info) {
  if (!info.leftText.empty()) setString(ui.get<Label>("left_button_label"), info.leftText);
  if (!info.rightText.empty()) setString(ui.get<Label>("right_button_label"), info.rightText);
  // When both a text and a node are given, the text wins.
  NodePtr content = info.node;
  if (!info.text.empty()) {
    auto label = createLabelTTF(info.text, 20);
    // Only a label that is too wide gets wrapped; height 0 lets it grow with its lines. A short
    // one keeps its own width, which the frame is measured from.
    if (label->contentSize().width > BZLen(questionWidth)) label->setDimensions(BZSizeMake(questionWidth, 0));
    label->setAlignment(HorizontalAlignment::Left);
    content = label;
  }
  if (!content) return;
  const Size& size = content->contentSize();
  // Content 300 wide gives 464 and is raised to 500; 400 gives 592; 450 gives 656 and is cut to
  // 600.
  double width = info.widthMax ? mostWidth : std::clamp(size.width * 1.28 + 80, leastWidth, mostWidth);
  const auto frame = ui["frame"];
  frame->setContentSize(BZSizeMake(width, 180 + size.height * 1.28));
  ui["left_button"]->setPosition(BZccp(width * 2 / 7, 58));
  ui["right_button"]->setPosition(BZccp(width * 5 / 7, 58));
  const auto line = ui["delimeter"];
  // The line is stretched in proportion to the least width: a frame of 600 makes it 1.2 times as
  // long.
  line->setScale(line->scaleX() * width / leastWidth, line->scaleY());
  line->setPosition(BZccp(width / 2, 100));
  // Anchored at its bottom edge, the content grows upwards from 135 and stays clear of the line at
  // 100 and the buttons at 58.
  content->setAnchor(0.5, 0);
  content->setPosition(BZccp(width / 2, 135));
  frame->addChild(content);
}

ScrollWindow::ScrollWindow(const std::string& title)
    : PopWindow("scrolldialog", {.z = windowZ, .zooms = false}) {
  editorui(nodeList("dialogs", "scrolldialog"), ui, container);
  auto caption = createLabelTTF(title.empty() ? T(LSTR("scrolldialog.1.10.1.001")) : title, 20);
  setLabelColor(caption, {255, 208, 18});
  caption->setPosition(BZccp(372, 482));
  ui["frame"]->addChild(caption, 10);
  DragListInfo info{.cliprect = BZRectMake(188, 150, 648, 340)};
  info.noshade = true;
  info.bar = ScrollBarInfo{.bglen = BZLen(335), .bgpos = BZccp(170, 315)};
  draglist = std::make_shared<DragList>(info);
  addChild(draglist, 10);
  isSkipShowAnim = isSkipDestroyAnim = true;
  leaveBy("ok_button");
}

}  // namespace qv::ui

namespace qv {

void popConfirmDialog(const ui::ConfirmWindowInfo& info) {
  ui::openWindow<ui::ConfirmWindow>(info);
}

// Hands back the window already shown, so that the caller can fill its draglist.
std::shared_ptr<ui::ScrollWindow> popScrollDialog(const std::string& title) {
  auto window = ui::makeWindow<ui::ScrollWindow>(title);
  window->popWindow();
  return window;
}

}  // namespace qv
