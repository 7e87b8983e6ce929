/*
 * Draws a row of icons, one for each treasure page near the current one, and moves the row when
 * the range changes. Both show and slide take the range from shownPages and rebuild the icons
 * through create, which replaces the previous clip. Show also sets the bar and its shades, while
 * slide runs the movement and leaves those as they are. Pages are counted from 1.
 */
#include "screens/mines/pagestrip.h"

#include "player/excavation.h"
#include "screens/mines/maprules.h"
#include "ui/layout/readnode.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::ui::mines {

namespace {

const std::string cycleArt = "UI/alpha/HVGA/excavate/excavate_cycle_";
constexpr double step = 50 * gridUnit;
constexpr double attackedScale = 1.1;

// Where the first icon stands when so many are centred.
double leftmost(const PageRange& range) {
  // Five icons are four steps apart from end to end, so the first stands two steps left of the
  // middle. The last page must not come before the first, as the difference is unsigned.
  return -static_cast<double>(range.last - range.first) / 2 * step;
}

}  // namespace

PageStrip::PageStrip(NodePtr bar, NodePtr leftShade, NodePtr rightShade)
    : bar(std::move(bar)), leftShade(std::move(leftShade)), rightShade(std::move(rightShade)) {}

void PageStrip::show(size_t page) {
  const size_t pages = excavation::getData(player).size();
  bar->setVisible(pages > 1);
  // With a single page there is nothing to choose, and without any the range would be empty.
  if (pages < 2) return;
  const PageRange range = shownPages(pages, page);
  create(range.first, range.last, page, leftmost(range));
  leftShade->setVisible(range.first > 1);
  rightShade->setVisible(range.last < pages);
}

void PageStrip::slide(size_t from, size_t to) {
  const size_t pages = excavation::getData(player).size();
  const PageRange before = shownPages(pages, from), after = shownPages(pages, to);
  // With up to five pages, or near either end, the range stays the same and the row stands still:
  // of 7 pages, going from 1 to 2 keeps 1 to 5.
  if (before == after) return;
  const bool forward = to > from;
  // Builds the icons of both ranges, so that the one leaving and the one arriving are there during
  // the movement. From page 3 to 4 of 7, icons 1 to 6 start two steps left of the middle and move
  // left by one. On the way back they start three steps left, with icon 1 outside the old range,
  // and move right. The shift is one step, so the pages should be neighbours.
  create(std::min(before.first, after.first), std::max(before.last, after.last), to,
         leftmost(before) - (forward ? 0 : step));
  icons->run(engine::easeSineOut(engine::moveBy(slideTime, {forward ? -step : step, 0})));
}

void PageStrip::create(size_t first, size_t last, size_t page, double left) {
  if (clip) clip->removeFromParent();
  const auto window = make<engine::ClipLayer>();
  // The window is centred on the bar and cuts off icons that slide past its edges.
  window->setClipRect(BZRectMake(-127, -30, 254, 60));
  clip = window;
  icons = make<Node>();
  clip->addChild(icons);
  bar->addChild(clip, 5);
  for (size_t shown = first; shown <= last; ++shown) {
    const NodePtr icon = createIcon(shown, shown == page);
    icon->setPosition(left + static_cast<double>(shown - first) * step, 0);
    icons->addChild(icon);
  }
}

NodePtr PageStrip::createIcon(size_t page, bool current) {
  // Pages begin at 1 and the treasures at 0.
  const Message& treasure = excavation::getData(player)[page - 1];
  const excavation::Tag tag = excavation::getTagType(player, treasure["_id"].integer());
  const std::string yield = yieldOf(treasure["_type_id"].int32());
  const bool attacked = tag == excavation::Tag::attack;
  const auto icon = createSprite(cycleArt + (yield == "exp" ? "potion" : yield) +
                                 (attacked  ? "_engage.png"
                                  : current ? "_current.png"
                                            : ".png"));
  if (attacked && current) icon->setScale(attackedScale);
  const Point corner = getCenterPos(icon) + BZccp(10, 0);
  if (tag == excavation::Tag::search) addPicture(icon, cycleArt + "search.png", corner);
  if (tag == excavation::Tag::revenge) addPicture(icon, cycleArt + "attention.png", corner);
  return icon;
}

}  // namespace qv::ui::mines
