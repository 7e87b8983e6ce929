/*
 * Places the assistant's head and strip on the screen and moves them when something changes. The
 * constructor builds both under one content node and records their rectangles relative to her
 * place, and the search for a position works on those rectangles alone. follow() runs each frame:
 * it keeps the layer at the screen's origin, calls comeIn() when she becomes visible, and
 * stepAside() when the window changes size or her subject moves under her. Both get their position
 * from clearestPlace(), which weighs what she would hide against the distance from where the step
 * wants her.
 */
#include "screens/tutorial/stepdialog.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"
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

// An offset that comeIn() adds to her final place. Without a side it is zero, so she starts where
// she ends.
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
  // Stops before the width at which a line is added or a word is split: if 200 and 196 give two
  // lines and 192 gives three, the result is 196.
  for (; width > step; width -= step) {
    const engine::TextLayout narrower = layOut(width - step);
    if (narrower.lines.size() > widest.lines.size() || narrower.splitsWord) break;
  }
  return width;
}

}  // namespace

StepDialog::StepDialog(const Step& step, const TeachTarget& target, StepTarget subject)
    : StepLayer(step, StepTarget(target)), subject(std::move(subject)), content(make<Node>()) {
  setName("assistant");
  addChild(content);
  const auto face = createAnimation("tutorial_head_cm", 1, AnimationKind::Spine);
  face->setPosition(faceSize / 2, faceSize / 2);
  face->setAction("Loop");
  content->addChild(face, 1);
  addStrip();
  hearTaps(step.dialogLock);
}

void StepDialog::addStrip() {
  const double size = step.headWidth, width = step.talkWidth;
  // Relative to her place. With a head width of 60 and a talk width of 320 the strip begins at x =
  // 84, or at -284 when the head is at the right, and at y = 12 either way.
  const Point corner{step.headAtTheRight ? 0.6 * size - width : 1.4 * size, 0.2 * size};
  const auto strip = createScale9Sprite("UI/alpha/HVGA/dialogmask.png", Rect{14, 14, 772, 12});
  strip->setAnchor(0, 0);
  strip->setContentSize({width, size});
  strip->setPosition(corner);
  strip->setFlipX(step.dialogFlipped);
  content->addChild(strip);
  const Rect face{12, 0, 86, 70}, hat{22, 70, 50, 36};
  parts = {face, hat, {corner.x, corner.y, width, size}};
  // How much of the strip lies under the head. For a size of 60 that is 36 at the right, or 106 -
  // 84 = 22 at the left; a large strip begins beyond the face there, hence the lower bound of 0.
  const double underFace = step.headAtTheRight ? 0.6 * size : std::max(0.0, faceSize - 1.4 * size);
  const Size room{width - underFace - 2 * textMargin, size - 2 * paperEdge};
  const auto words =
      addText(content, T(LSTR(step.dialogText)), {}, {.size = dialogTextSize, .color = ink, .z = 2});
  const double taken = evenWidth(*words, room);
  // The lines are aligned left, but the block as a whole is centered in the room: with 258 of room
  // and 200 taken, 29 stays free on each side.
  const double left = textMargin + (step.headAtTheRight ? 0 : underFace) + (room.width - taken) / 2;
  words->setPosition(corner + Point{left, 0.5 * size});
  words->setAlignment(HorizontalAlignment::Left);
  words->setDimensions({taken, 0});
  words->setRoom({0, room.height});
}

// Measured at her final place, even while content is still sliding there.
double StepDialog::hiddenShare(const Rect& area) const {
  double hidden = 0;
  for (const Rect& part : parts) {
    const Rect common = Rect{place.x + part.x, place.y + part.y, part.width, part.height}.intersection(area);
    hidden += common.width * common.height;
  }
  return hidden / (area.width * area.height);
}

Point StepDialog::wantedPlace() const {
  constexpr double stripTop = 1.2;  // above her feet, as a share of its height
  const DisplayVertex shown = getDisplayVertex();
  // The strip begins 0.2 of its height above her place, so its top is at 1.2. With a height of 60
  // and the screen's top at 480 she stands no higher than 408.
  const double highest = shown.top - stripTop * step.headWidth;
  return {shown.left + (shown.right - shown.left) * step.headPosition.x,
          std::min(highest, shown.bottom + (shown.top - shown.bottom) * step.headPosition.y)};
}

double StepDialog::hides(const ClearView& view, Point place) const {
  constexpr double air = 4;
  double hidden = 0;
  for (const Rect& part : parts)
    hidden += view.hiddenBy(
        {place.x + part.x - air, place.y + part.y - air, part.width + 2 * air, part.height + 2 * air});
  return hidden;
}

Point StepDialog::clearestPlace() const {
  constexpr double stride = 8;
  constexpr double far = 150;  // she would rather hide something than go there
  ClearView view;
  if (isThere()) view.addSubject(subject.area());
  const DisplayVertex shown = getDisplayVertex();
  // How far the parts reach to either side of her place. The search keeps that span on the screen;
  // if it is wider than the screen, the loop never runs and she gets the wanted place.
  double left = 0, right = 0;
  for (const Rect& part : parts) {
    left = std::min(left, part.x);
    right = std::max(right, part.x + part.width);
  }
  const Point wanted = wantedPlace();
  Point clearest = wanted;
  double least = hides(view, wanted);
  for (double x = shown.left - left; x <= shown.right - right; x += stride) {
    for (double y = shown.bottom; y <= shown.top - faceSize; y += stride) {
      // Distance costs the square of its share of 150: 75 away costs 0.25, so going there must
      // save more than that in hidden things.
      const double way = std::pow(distance({x, y}, wanted) / far, 2);
      // Distance alone already costs as much as the best place so far, so measuring is spared. If
      // the wanted place hides nothing, all others end here.
      if (way >= least) continue;
      const double cost = way + hides(view, {x, y});
      if (cost >= least) continue;
      least = cost;
      clearest = {x, y};
    }
  }
  return clearest;
}

// Whoever uses what she speaks of clicks on, and has not read a word yet.
void StepDialog::tapped() {
  constexpr double readingTime = 3;
  if (!target.isAnything() && isThere() && getMillionTime() - came < readingTime) return;
  StepLayer::tapped();
}

void StepDialog::comeIn() {
  came = getMillionTime();
  place = clearestPlace();
  content->stopAllActions();
  content->setPosition(place + slideStart(step.popFrom));
  content->run(engine::sequence(
      {engine::delay(step.popDelay), engine::easeBackOut(engine::moveTo(slideTime, place))}));
  // Lists fill and windows open while she comes.
  stopAllActions();
  // Runs on the layer and not on content, so that stopping the slide in stepAside() does not touch
  // it.
  run(engine::sequence({engine::delay(arrivalTime), engine::call([this] { stepAside(); })}));
}

void StepDialog::stepAside() {
  const Point clearest = clearestPlace();
  // An unchanged place leaves a slide that is under way alone.
  if (clearest == place) return;
  place = clearest;
  content->stopAllActions();
  content->run(engine::moveTo(slideTime, place));
}

// As one in a list that is scrolled.
bool StepDialog::subjectComesToHer() {
  if (!isThere() || content->runningActions() > 0) return false;
  // The new place is stored even when the answer is no, so each move is compared with the last
  // frame looked at. While she slides nothing is stored, and a move made meanwhile is noticed
  // afterwards.
  const Rect before = std::exchange(subjectPlace, subject.area());
  return before != subjectPlace && hiddenShare(subjectPlace) > 0;
}

void StepDialog::follow() {
  if (!parent()) return;
  // She stands on the screen, wherever the layer below has been dragged.
  setPosition(parent()->convertToNode({}));
  // An empty size stands for not visible. Each time she is hidden it is reset, so she slides in
  // again when she returns.
  const Size before = std::exchange(window, visible() ? engine::director().frameSize() : Size{});
  if (!visible()) return;
  if (before == Size{}) {
    comeIn();
  } else if (window != before || subjectComesToHer()) {
    stepAside();
  }
  // Reached only while visible, so a dialog waiting behind another step is not counted as heard.
  // The function is taken out before the call and thus runs once.
  if (heard) std::exchange(heard, nullptr)();
}

}  // namespace qv::tutorial
