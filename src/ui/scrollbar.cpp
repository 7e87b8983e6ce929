/*
 * Draws a track and a bar beside a list and moves the bar as the list moves. The bar has no length
 * until refresh() has worked it out, so that comes before follow(). show() starts the fade in,
 * follow() places the bar frame by frame and starts the fade out, and hide() makes both pictures
 * invisible at once.
 */
#include "ui/scrollbar.h"

#include "ui/draglist.h"

namespace qv::ui {

namespace {

constexpr double fadeTime = 0.5;

// The pictures stand upright; a lying bar turns them inside a node of its own.
std::shared_ptr<Sprite> barPicture(const std::string& path, bool horizontal) {
  auto picture = createSprite(path);
  if (!horizontal) return picture;
  auto wrapper = make<Sprite>();
  // The outer node takes the turned size: a turn leaves the picture's own size as it was, and
  // stretch() reckons with the size as seen.
  wrapper->setContentSize(swapSizewh(picture->contentSize()));
  wrapper->setCascadeOpacity(true);
  picture->setRotation(90);
  picture->setPosition(wrapper->contentSize().width / 2, wrapper->contentSize().height / 2);
  wrapper->addChild(picture);
  return wrapper;
}

void stretch(const std::shared_ptr<Sprite>& sprite, double width, double height) {
  const Size& size = sprite->contentSize();
  if (size.width > 0 && size.height > 0) sprite->setScale(width / size.width, height / size.height);
}

void fade(const std::shared_ptr<Sprite>& sprite, int opacity) {
  sprite->stopAllActions();
  sprite->run(engine::fadeTo(fadeTime, opacity));
}

}  // namespace

ScrollBar::ScrollBar(DragList& list, const ScrollBarInfo& info)
    : list(list),
      info(info),
      track(barPicture(info.bgres, info.horizontal)),
      bar(barPicture(info.barres, info.horizontal)),
      trackLength(info.bglen) {
  if (trackLength <= 0) trackLength = info.horizontal ? list.cliprect.width : list.cliprect.height;
  track->setPosition(info.bgpos);
  if (info.horizontal) {
    stretch(track, trackLength, info.bgthick);
  } else {
    stretch(track, info.bgthick, trackLength);
  }
  list.addChild(track);
  list.addChild(bar);
  hide();
}

void ScrollBar::refresh() {
  double view = info.horizontal ? list.cliprect.width : list.cliprect.height;
  double content = std::max(info.horizontal ? list.listWidth() : list.listHeight(), view);
  // With a track of 200, a view of 300 and content of 600 the bar is 100 long. Content shorter
  // than the view counts as the view, so the bar never outgrows its track.
  barLength = trackLength * view / content;
}

void ScrollBar::hide() {
  shown = false;
  for (const auto& sprite : {track, bar}) {
    sprite->stopAllActions();
    sprite->setOpacity(0);
  }
}

void ScrollBar::show() {
  const DragAxis& axis = info.horizontal ? list.horizontal : list.vertical;
  if (!axis.canDrag || shown) return;
  shown = true;
  stillFrames = 0;
  fade(track, 255);
  fade(bar, 255);
}

void ScrollBar::follow(bool held) {
  if (!shown) return;
  Point position = list.getListPos();
  double along = info.horizontal ? position.x : position.y;
  stillFrames = along == lastPosition ? stillFrames + 1 : 0;
  lastPosition = along;
  // That is the sixth frame in a row at one place. The count goes on under a resting finger, so
  // the fade can start in the first frame after it lifts.
  if (stillFrames > 5 && !held) {
    shown = false;
    fade(track, 0);
    fade(bar, 0);
  }
  const DragAxis& axis = info.horizontal ? list.horizontal : list.vertical;
  // Pulled past an end, the bar shrinks against that end of its track.
  double beyond = std::max({axis.low - along, along - axis.high, 0.0});
  // Pulled 30 past the end of a view of 300, a bar of 100 shrinks to 90. A pull longer than the
  // view gives 0, not a negative length.
  double length = barLength * std::max(1 - beyond / axis.view, 0.0);
  double travel =
      axis.high > axis.low ? (std::clamp(along, axis.low, axis.high) - axis.low) / (axis.high - axis.low) : 0;
  if (info.horizontal) {
    // The list moves left to show what is right.
    double start = info.bgpos.x - trackLength / 2 + (1 - travel) * (trackLength - length);
    bar->setPosition(start + length / 2, info.bgpos.y);
    stretch(bar, length, info.barthick);
  } else {
    // At the low end the bar touches the top of the track, at the high end the bottom.
    double top = info.bgpos.y + trackLength / 2 - travel * (trackLength - length);
    bar->setPosition(info.bgpos.x, top - length / 2);
    stretch(bar, info.barthick, length);
  }
}

}  // namespace qv::ui
