/*
 * Shows one list of heroes at a time as icons in a clipped area that can be dragged, and reports
 * the hero that is clicked. Each hero gets a single icon, shared by all lists that contain him; a
 * refresh hides every icon and then places those of the current list. Icons are made in portions,
 * so makeMore has to be called until it returns true. A touch first stores the hero under it in
 * `pressed`, on which the click, the cancel and the long press then rely.
 */
#include "screens/prepare/herogrid.h"

#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"
#include "ui/basetouchnode.h"
#include "ui/widget/itemicon.h"
#include "ui/widget/rewardcard.h"
#include "view/geometry.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr Rect clip{104, 134, 520, 308};
constexpr int iconsAFrame = 11;
constexpr double titleHeight = 40, placeLength = 84;

// Hired heroes need room for what they cost.
struct Grid {
  int columns;
  double width, height;
};
Grid gridOf(HeroList list) {
  // Both widths fit into the 520 of the clip: three columns take 480, five take 500.
  return list == HeroList::mercenary ? Grid{3, 160, 167} : Grid{5, 100, 100};
}

}  // namespace

HeroGrid::HeroGrid(const NodePtr& parent, std::array<std::vector<HeroPtr>, heroLists> heroes,
                   MakeIcon makeIcon, std::function<void(const HeroPtr&)> pick)
    : lists(std::move(heroes)), makeIcon(std::move(makeIcon)), parent(parent) {
  DragListInfo info{.cliprect = clip, .message = false, .isFinal = true};
  info.hooks.doPressIn = [this](Point point) {
    pressed = heroAt(point);
    press(pressed, true);
    return pressed ? 1 : 0;
  };
  info.hooks.cancelPressIn = [this](Point, int) {
    press(pressed, false);
    hideCard();
  };
  // Both ways of cancelling restore the icon's size and close the card.
  info.hooks.cancelClickIn = info.hooks.cancelPressIn;
  // `last` and `time` live in the handler between clicks, hence `mutable`.
  info.hooks.doClickIn = [this, pick = std::move(pick), last = HeroPtr(), time = 0.0](Point, int) mutable {
    const double now = getMillionTime();
    // A second click on the same hero within the interval is dropped, so that he isn't toggled
    // twice; a click on another hero counts at once.
    if (!pressed || (pressed == last && now - time < toggleInterval)) return;
    last = pressed;
    time = now;
    pick(pressed);
  };
  list = DragList::create(info, parent, 1);
  list->registerLongPressHandler(
      "card", [this](Point) { showCard(pressed, iconOf(pressed)); }, holdTime);
}

bool HeroGrid::makeMore() {
  int made = 0;
  for (const auto& heroes : lists) {
    for (const HeroPtr& hero : heroes) {
      // A hero in several lists is met again here and must not get a second icon. This also lets
      // the next call go on where the last one stopped.
      if (icons.contains(hero)) continue;
      // Stops at the first missing icon beyond the portion. For 25 heroes the calls make 11, 11
      // and 3, and only the third returns true.
      if (made++ == iconsAFrame) {
        refresh();
        return false;
      }
      readhero::HeroIconPtr icon = makeIcon(hero);
      icon->setName("hero" + std::to_string(hero->tid()));
      // Hidden until a refresh gives it a position.
      icon->setVisible(false);
      list->addItem(icon);
      icons[hero] = icon;
    }
  }
  refresh();
  return true;
}

// Changes the data only: new heroes need makeMore for their icons, and the view follows with the
// next refresh.
void HeroGrid::setList(HeroList list, std::vector<HeroPtr> heroes) {
  lists[static_cast<size_t>(list)] = std::move(heroes);
}

void HeroGrid::show(HeroList list, const std::string& title) {
  current = list;
  // Comes before the refresh, which leaves room at the top only if there is a title.
  setTitle(title);
  refresh(true);
}

void HeroGrid::setTitle(const std::string& text) {
  if (title) title->removeFromParent();
  title = nullptr;
  if (text.empty()) return;
  title = createLabelWithFontInfo(text, "title_yellow");
  shrinkNodeToWidth(title, clip.width - 20);
  title->setPosition(clip.x + clip.width / 2, clip.y + clip.height - titleHeight / 2);
  list->addItem(title);
}

void HeroGrid::refresh(bool toTop) {
  for (const auto& [hero, icon] : icons) icon->setVisible(false);
  const Grid grid = gridOf(current);
  const double left = clip.x + (clip.width - grid.columns * grid.width) / 2;
  const double top = clip.y + clip.height - (title ? titleHeight : 0);
  // Gives the centre of a place, counted by rows from the top left. With five columns and a title,
  // left is 114 and top is 402, so place 7 is row 1, column 2, at (364, 252).
  const auto positionOf = [&](int place) {
    const int row = place / grid.columns, column = place % grid.columns;
    return Point{left + (column + 0.5) * grid.width, top - (row + 0.5) * grid.height};
  };
  int place = 0;
  for (const HeroPtr& hero : heroes(current)) {
    // The place is counted even if the icon isn't made yet, so the others don't shift when it
    // arrives.
    const Point position = positionOf(place++);
    auto found = icons.find(hero);
    if (found == icons.end()) continue;
    found->second->setVisible(true);
    found->second->setPosition(position);
  }
  // Those of hired heroes are cards with a price, of which one more is no place to fill.
  const int taken = current == HeroList::mercenary ? 0 : place;
  const int rowsInSight = static_cast<int>((top - clip.y) / grid.height);
  emptyPlaces.show(list, taken, {grid.columns, rowsInSight, placeLength, positionOf});
  // Rounds up: 11 heroes in five columns need three rows.
  const int rows = (place + grid.columns - 1) / grid.columns;
  list->initListHeight(rows * grid.height + (title ? titleHeight : 0), toTop);
  if (place == 0) list->sayWhenEmpty(T(LSTR("BATTLEPREPARE.NO_HEROES_HERE")));
}

readhero::HeroIconPtr HeroGrid::iconOf(const HeroPtr& hero) const {
  auto found = icons.find(hero);
  return found == icons.end() ? nullptr : found->second;
}

Point HeroGrid::placeOf(const HeroPtr& hero, const NodePtr& space) const {
  const readhero::HeroIconPtr icon = iconOf(hero);
  // Without an icon the middle of the clip serves as the place; unlike the other result, it is not
  // converted to `space`.
  if (!icon) return {clip.x + clip.width / 2, clip.y + clip.height / 2};
  return space->convertToNode(icon->convertToWorld(getCenterPos(icon)));
}

HeroPtr HeroGrid::heroAt(Point screen) const {
  // Only the current list is searched, because hidden icons of other lists keep their old
  // positions and could be hit.
  for (const HeroPtr& hero : heroes(current)) {
    const readhero::HeroIconPtr icon = iconOf(hero);
    if (icon && containsPoint(icon->offerCard ? icon->offerCard : icon, screen)) return hero;
  }
  return nullptr;
}

void HeroGrid::press(const HeroPtr& hero, bool pressed) const {
  if (const readhero::HeroIconPtr icon = hero ? iconOf(hero) : nullptr) icon->setScale(pressed ? 0.95 : 1);
}

void HeroGrid::showCard(const HeroPtr& hero, const NodePtr& icon) {
  // Closes the previous card first, so that at most one is open; with no hero under the finger it
  // stays closed.
  hideCard();
  if (!hero) return;
  card =
      readequip::getDetailCard(hero->tid(), {.level = hero->level(), .rank = hero->rank(), .isUnit = true});
  readequip::showCardAbove(card, icon, parent, 20);
}

void HeroGrid::hideCard() {
  if (card) card->removeFromParent();
  card = nullptr;
}

}  // namespace qv::ui
