/*
 * Stacks labels downward in a scrolling list, and apart from that keeps one floating hint bubble.
 * Both methods that add a line build a label and hand it to `place`, which sets it at the running
 * `height` and tells the list how far the content now reaches. The bubble's state holds its root
 * layer only weakly, so an expired root shows that the bubble must be built again.
 */
#include "ui/explainwindow.h"

#include "core/memory.h"
#include "engine/director.h"
#include "ui/draglist.h"
#include "ui/layout/panel.h"
#include "ui/ontop.h"
#include "ui/widget/richtext.h"

namespace qv::ui {

namespace {
constexpr double listMargin = 20;
}  // namespace

ExplainWindow::ExplainWindow(const std::string& identity, const WindowOptions& options)
    : PopWindow(identity, options) {
  editorui(nodeList("dialogs", "explainwindow"), ui, container);
  auto close = [this] { destroy({}, true); };
  leaveBy({"close_button", -1}, close);
  leaveBeside(ui["frame"], close);
  DragListInfo info{.cliprect = BZRectMake(200, 98, 622, 362)};
  info.noshade = true;
  draglist = std::make_shared<DragList>(info);
  container->addChild(draglist, 20);
}

void ExplainWindow::place(const std::shared_ptr<Label>& label, Point anchor, double x, double gap) {
  label->setAnchor(anchor);
  // The next top edge follows from `height`: after a first label 40 high with a gap of 6 it is at
  // 350 - 46 = 304.
  draglist->addItem(label, Point{x, top_y - height});
  height += label->contentSize().height + gap;
  // The margin goes into the extent alone; added to `height` it would pile up between the lines.
  draglist->initListHeight(height + listMargin);
}

void ExplainWindow::addLine(const std::string& text, Color3 color, double size, double gap) {
  auto label = createLabelTTF(text, size);
  // The width must be set before `place` reads how high the label is.
  label->setDimensions(BZSizeMake(612, 0));
  label->setAlignment(HorizontalAlignment::Left);
  setLabelColor(label, color);
  place(label, {0, 1}, left_x, gap);
}

void ExplainWindow::addRightLine(const std::string& text, Color3 color, double size, double gap) {
  auto label = createLabelTTF(text, size);
  setLabelColor(label, color);
  place(label, {1, 1}, right_x, gap);
}

}  // namespace qv::ui

namespace qv {

namespace {

// The bubble stands on the scene on which it was shown and goes with it.
struct HintBubble {
  std::weak_ptr<Layer> root;
  std::unique_ptr<ui::Panel> panel;
};
HintBubble& hintBubble() {
  return duringGame<HintBubble>();
}

constexpr double hintZ = 500;

}  // namespace

void showHintText(const std::string& markup, Point position) {
  auto scene = engine::director().topScene();
  if (!scene) return;
  if (hintBubble().root.expired()) {
    auto root = make<Layer>();
    scene->addChild(root, heightOnTop(hintZ, scene));
    hintBubble().root = root;
    hintBubble().panel =
        std::make_unique<ui::Panel>(root, ui::layerList("hintbubble", "hintbubble"), ui::PanelLogic());
  }
  NodePtr board = hintBubble().panel->node("bg");
  auto text = hintBubble().panel->control<ui::RichText>("content");
  if (!board || !text) return;
  text->setString(markup);
  Size size = text->getSize();
  board->setPosition(position);
  board->setContentSize({size.width + 30, size.height + 30});
  text->setPosition({10, size.height + 15});
}

void closeHintText() {
  // The root may have gone with its scene already. Clearing the state also drops the panel, so the
  // next hint starts afresh.
  if (auto root = hintBubble().root.lock()) root->removeFromParent();
  hintBubble() = {};
}

}  // namespace qv
