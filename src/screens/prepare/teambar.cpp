/*
 * Shows the team as a row of icons whose index in the vector is their place, and animates each
 * change of it. flyIn and flyOut change the vector first and then let closeRanks move the icons
 * behind the change. A leaving icon is no longer in the vector, so its tid is remembered apart
 * until it has faded. Touches find no place while an icon of the row moves.
 */
#include "screens/prepare/teambar.h"

#include "view/geometry.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr Point firstPlace{564, 62};
constexpr double gap = 100;
constexpr double moveTime = 0.2;
constexpr double leaveTime = 0.3;

// Places run from right to left: place 0 is at x 564, place 2 at 364.
Point placeOf(size_t place) {
  return firstPlace - Point{gap * static_cast<double>(place), 0};
}

}  // namespace

TeamBar::TeamBar(const NodePtr& parent) : parent(parent) {
  for (size_t place = 0; place < halos.size(); ++place) {
    fixNodeSize(addPicture(parent, art + "handbook_icon_bg.png", placeOf(place), 1), {84, 84});
    halos[place] = addPicture(parent, art + "main_button_press.png", placeOf(place), 2);
    fixNodeSize(halos[place], {110, 110});
    halos[place]->setOpacity(0);
  }
}

void TeamBar::put(const readhero::HeroIconPtr& icon) {
  // The size before the push is the index that the icon is about to get.
  icon->setPosition(placeOf(icons.size()));
  parent->addChild(icon, 3);
  icons.push_back(icon);
}

void TeamBar::flyIn(const readhero::HeroIconPtr& icon, size_t place, Point from) {
  icons.insert(icons.begin() + static_cast<std::ptrdiff_t>(place), icon);
  icon->setPosition(from);
  parent->addChild(icon, 4);
  icon->run(engine::easeSineOut(engine::moveTo(moveTime, placeOf(place))));
  // Starts behind the new icon, because closeRanks stops running actions and would cut off its
  // flight.
  closeRanks(place + 1);
  flash(place);
}

void TeamBar::flyOut(size_t place, Point to) {
  const readhero::HeroIconPtr icon = icons[place];
  // Read now, because the tid is still needed when the icon has left the vector and the animation
  // ends.
  const int tid = icon->info.id;
  icons.erase(icons.begin() + static_cast<std::ptrdiff_t>(place));
  leaving.insert(tid);
  icon->setScale(1);
  // The icon travels only half of the way to the list and fades out while it does.
  const Point middle = (icon->position() + to) * 0.5;
  icon->run(engine::sequence(
      {engine::spawn({engine::easeSineIn(engine::moveTo(leaveTime, middle)), engine::fadeOut(leaveTime)}),
       engine::call(lifetime.guard([this, tid] { leaving.erase(tid); })), engine::removeSelf()}));
  closeRanks(place);
}

void TeamBar::closeRanks(size_t from) {
  for (size_t place = from; place < icons.size(); ++place) {
    // A former move may still be running; without the stop, two moves would pull at the same icon.
    icons[place]->stopAllActions();
    icons[place]->run(engine::easeBackInOut(engine::moveTo(moveTime, placeOf(place))));
  }
}

void TeamBar::flash(size_t place) {
  halos[place]->run(engine::sequence({engine::fadeIn(moveTime), engine::fadeOut(moveTime)}));
}

void TeamBar::flashAll() {
  for (size_t place = 0; place < halos.size(); ++place) flash(place);
}

std::optional<size_t> TeamBar::placeAt(Point screen) const {
  std::optional<size_t> found;
  for (size_t place = 0; place < icons.size(); ++place) {
    // One moving icon is enough to answer nothing, even if the finger was already found on an
    // earlier one.
    if (icons[place]->runningActions() > 0) return std::nullopt;
    if (containsPoint(icons[place], screen)) found = place;
  }
  return found;
}

}  // namespace qv::ui
