#include "screens/tutorial/stepdialog.h"

#include <algorithm>
#include <utility>

#include "core/localstring.h"
#include "core/text.h"
#include "engine/director.h"
#include "engine/font.h"
#include "view/geometry.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::tutorial {

namespace {

constexpr double dialogTextSize = 18;
constexpr Color3 ink{62, 36, 16};
constexpr double paperEdge = 3, textMargin = 20;
constexpr double faceSize = 106;

Point slideStart(Step::Side from) {
  switch (from) {
    case Step::Side::top:
      return {0, 580};
    case Step::Side::bottom:
      return {0, -100};
    case Step::Side::left:
      return {-600, 0};
    case Step::Side::right:
      return {600, 0};
    default:
      return {};
  }
}

// The narrowest width at which the words take no line more, so that none stands alone in the last one. Words
// that must shrink need all the room.
double evenWidth(const Label& words, Size room) {
  const auto layOut = [&](double width) {
    return engine::layOutText(words.text(), words.font(), words.fontSize(), width);
  };
  const engine::TextLayout widest = layOut(room.width);
  constexpr double step = 4;
  double width = room.width;
  if (widest.size.height > room.height) return width;
  for (; width > step; width -= step) {
    const engine::TextLayout narrower = layOut(width - step);
    if (narrower.lines.size() > widest.lines.size() || narrower.splitsWord) break;
  }
  return width;
}

}  // namespace

StepDialog::StepDialog(const Step& step, const TeachTarget& target)
    : StepLayer(step, StepTarget(target)), content(make<Node>()) {
  setName("assistant");
  addChild(content);
  const DisplayVertex shown = getDisplayVertex();
  constexpr double stripTop = 1.2;  // above her feet, as a share of its height
  const double highest = shown.top - stripTop * step.headWidth;
  const Point head{shown.left + (shown.right - shown.left) * step.headPosition.x,
                   std::min(highest, shown.bottom + (shown.top - shown.bottom) * step.headPosition.y)};
  const auto face = createAnimation("tutorial_head_cm", 1, AnimationKind::Spine);
  face->setPosition(head + Point{faceSize / 2, faceSize / 2});
  face->setAction("Loop");
  content->addChild(face, 1);
  addStrip(head);
  parts.push_back({head.x, head.y, faceSize, faceSize});
  for (const NodePtr& part : content->children()) parts.push_back(getNodeSize(part).value_or(Rect{}));
  slideIn();
  hearTaps(step.dialogLock);
}

void StepDialog::addStrip(Point head) {
  const double size = step.headWidth, width = step.talkWidth;
  const Point corner = head + Point{step.headAtTheRight ? 0.6 * size - width : 1.4 * size, 0.2 * size};
  const auto strip = createScale9Sprite("UI/alpha/HVGA/dialogmask.png", Rect{14, 14, 772, 12});
  strip->setAnchor(0, 0);
  strip->setContentSize({width, size});
  strip->setPosition(corner);
  strip->setFlipX(step.dialogFlipped);
  content->addChild(strip);
  const double underFace = step.headAtTheRight ? 0.6 * size : std::max(0.0, faceSize - 1.4 * size);
  const Size room{width - underFace - 2 * textMargin, size - 2 * paperEdge};
  const auto words =
      addText(content, T(LSTR(step.dialogText)), {}, {.size = dialogTextSize, .color = ink, .z = 2});
  const double taken = evenWidth(*words, room);
  const double left = textMargin + (step.headAtTheRight ? 0 : underFace) + (room.width - taken) / 2;
  words->setPosition(corner + Point{left, 0.5 * size});
  words->setAlignment(HorizontalAlignment::Left);
  words->setDimensions({taken, 0});
  words->setRoom({0, room.height});
}

void StepDialog::slideIn() {
  if (step.popFrom == Step::Side::none) return;
  content->setPosition(slideStart(step.popFrom));
  content->run(
      engine::sequence({engine::delay(step.popDelay), engine::easeBackOut(engine::moveTo(slideTime, {}))}));
}

bool StepDialog::covers(const Rect& area) const {
  const Rect moved{area.x - aside.x, area.y - aside.y, area.width, area.height};
  return std::any_of(parts.begin(), parts.end(), [&](const Rect& part) {
    const Rect common = part.intersection(moved);
    return common.width > 0 && common.height > 0;
  });
}

bool StepDialog::hidesWords(const NodePtr& node) const {
  if (!node->visible() || std::dynamic_pointer_cast<StepLayer>(node)) return false;
  const auto label = std::dynamic_pointer_cast<Label>(node);
  if (label && !label->text().empty() && covers(getNodeSize(label).value_or(Rect{}))) return true;
  return std::ranges::any_of(node->children(), [this](const NodePtr& child) { return hidesWords(child); });
}

// Her place is that of the screen, wherever the layer below has been dragged.
void StepDialog::follow() {
  if (!parent()) return;
  if (visible() && heard) {
    if (step.dialogTimes > 0 && hidesWords(engine::director().topScene())) return removeFromParent();
    std::exchange(heard, nullptr)();
  }
  if (hidesTarget()) {
    const DisplayVertex shown = getDisplayVertex();
    const Rect& face = parts.front();
    const Point before = aside;
    const Point otherEdge{0, shown.top + shown.bottom - 2 * face.y - face.height};
    aside = aside == Point{} ? otherEdge : Point{};
    if (hidesTarget()) aside = before;
  }
  setPosition(parent()->convertToNode(aside));
}

}  // namespace qv::tutorial
