/*
 * Shows the gear list as a book, twelve entries to a spread, and turns spreads by arrow or swipe.
 * Both ways go through setPage to createPage, which keeps the page in range, builds the new spread
 * and fades the old one out before the new one in. The touch handlers share state: equipElements
 * holds what can be tapped on the current spread, and isChangePage lets a swipe cancel the tap
 * that began with it. A tap on an open entry leads to the craft panel, on a closed one to a
 * message about the level.
 */
#include "screens/items/handbook.h"

#include <algorithm>
#include <cmath>

#include "core/localstring.h"
#include "core/memory.h"
#include "core/text.h"
#include "core/time.h"
#include "player/player.h"
#include "screens/items/craftpanel.h"
#include "ui/closedarea.h"
#include "ui/guide.h"
#include "ui/layout/readnode.h"
#include "ui/report.h"
#include "ui/widget/itemicon.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr int slots = 12, slotsOnPage = 6;
constexpr Point handbookFirstSlot{152, 346};
constexpr double handbookColumnStep = 146, handbookRowStep = 113, pageStep = 350;
constexpr double handbookFadeTime = 0.2, handbookCaptionWidth = 114;
constexpr double swipeWay = 100, swipeTime = 1, arrowPause = 0.5;

// Of the last turn by an arrow, in whichever handbook.
struct ArrowTurn {
  // Starts one pause in the past, so the arrows need not wait at the start of the game.
  double time = -arrowPause;
};
bool canArrowsAct() {
  return getMillionTime() - duringGame<ArrowTurn>().time > arrowPause;
}

// Slots run left to right, then down, first on the left page and then on the right. Slot 4 lies at
// 152, 120, in the third row; slot 7 at 648, 346, in the top row of the right page.
Point getIconPosition(int slot) {
  return handbookFirstSlot + Point{pageStep * (slot / slotsOnPage) + handbookColumnStep * (slot % 2),
                                   -handbookRowStep * (slot % slotsOnPage / 2)};
}

}  // namespace

Handbook::Handbook()
    : BaseScene("handbook"), list(readequip::classifyEquip(player).at("ALL")), content(make<Node>()) {
  mainLayer->addChild(content);
  NodeReader(content, &ui).addNode(nodeList("bag", "handbook"));
  leaveBy("back", [this] {
    report("handbook", "clickBack");
    leaveScene(*this);
  });
  // The swipe comes first: the others ask whether there was one.
  registerSwipe();
  registerElements();
  registerArrow("left_arrow", -1);
  registerArrow("right_arrow", 1);
  createPage(1);
  tellTeach("aboutHandbook", mainLayer);
  endTeach("aboutHandbook");
}

// --- the spreads ---

int Handbook::pageAmount() const {
  // Rounds up, so 25 entries make three spreads. An empty list still counts as one, which keeps
  // the clamp in createPage valid.
  return std::max<int>(1, (list.size() + slots - 1) / slots);
}

// createPage leaves pageid alone when the turn goes past either end, so comparing it before and
// after tells whether the page turned.
void Handbook::setPage(int page) {
  const int before = pageid;
  createPage(page);
  report("handbook", pageid == before ? "tuenPageFailed" : "turnPage");
}

void Handbook::createPage(int page) {
  page = std::clamp(page, 1, pageAmount());
  // pageid starts at 0, which the clamp never yields, so the first call from the constructor
  // always builds a spread.
  if (page == pageid) return;
  pageid = page;
  setString(ui.get<Label>("pages"), T("· %d / %d ·", pageid, pageAmount()));
  // createList also refills equipElements, so taps go to the new spread from here on, even while
  // the old one is still fading.
  NodePtr old = std::exchange(pageLayer, createList(page));
  pageLayer->setOpacity(0);
  content->addChild(pageLayer, 20);
  // Whatever spread is open by then: the player may leaf on while the old one fades.
  const auto appear = [this] { pageLayer->run(engine::fadeIn(handbookFadeTime)); };
  if (!old) return appear();
  // The old spread may still be fading in; that action would work against the fade out.
  old->stopAllActions();
  old->run(engine::sequence({engine::fadeOut(handbookFadeTime), engine::call(appear), engine::removeSelf()}));
}

NodePtr Handbook::createList(int page) {
  auto spread = make<Node>();
  spread->setCascadeOpacity(true);
  equipElements.clear();
  // Page 2 starts at entry 12. With 20 entries the loop then stops after entry 19 and leaves four
  // slots empty.
  const size_t first = slots * (page - 1);
  for (size_t i = first; i < std::min(list.size(), first + slots); ++i) {
    Element element = createIcon(list[i]);
    element.icon->setPosition(getIconPosition(static_cast<int>(i - first)));
    spread->addChild(element.icon);
    equipElements.push_back(std::move(element));
  }
  return spread;
}

Handbook::Element Handbook::createIcon(const readequip::HandbookEntry& entry) const {
  Element element{createSprite(art + "handbook_equip_bg.png"), entry.id, player.getLevel() >= entry.lr};
  const Size size = element.icon->contentSize();
  const Point iconPlace{size.width / 2, size.height - 44}, captionPlace{size.width / 2, 14};
  element.icon->setCascadeOpacity(true);
  element.icon->setName("page" + std::to_string(entry.id));
  if (element.isOpen) {
    auto icon = readequip::createIcon(entry.id);
    icon->setPosition(iconPlace);
    element.icon->addChild(icon);
  } else {
    addPicture(element.icon, art + "handbook_icon_bg.png", iconPlace);
    addPicture(element.icon, art + "handbook_icon_lock.png", iconPlace, 1);
  }
  const std::string caption =
      element.isOpen ? T(LSTR(entry.name)) : T(LSTR("HANDBOOK.LV_D_ACTIVATED"), entry.lr);
  shrinkNodeToWidth(
      addText(element.icon, caption, captionPlace, {.size = 15, .color = brown, .anchor = middleAnchor}),
      handbookCaptionWidth);
  return element;
}

// --- touches ---

void Handbook::registerSwipe() {
  btRegisterHandler(
      {.key = "swipe"}, [this, start = Point(), time = 0.0](const Touch& touch, bool pressed) mutable {
        if (touch.phase == TouchPhase::Began) {
          // Cleared as each touch begins, or the swipe before it would still block the tap.
          isChangePage = false;
          start = touch.point;
          time = getMillionTime();
          return !touch.wheel && containsPoint(ui["book_page"], touch.point);
        }
        if (touch.phase != TouchPhase::Ended || !pressed) return false;
        const Point way = touch.point - start;
        // A swipe must go more than 100 sideways, further sideways than up or down, and be quick.
        // Moving 120 left and 40 down counts and leads to the next page; 120 left and 130 down
        // does not. The flag is set even at the end of the book, where no page turns.
        isChangePage =
            std::abs(way.x) > std::max(std::abs(way.y), swipeWay) && getMillionTime() - time < swipeTime;
        if (isChangePage) setPage(pageid + (way.x > 0 ? -1 : 1));
        return false;
      });
}

void Handbook::registerElements() {
  // Shared by the two handlers below. It holds a copy, because a swipe can refill equipElements
  // between press and lift, and the copy keeps the pressed icon alive.
  const auto pressed = std::make_shared<Element>();
  BaseClick click;
  click.pressHandler = [this, pressed](Point point) {
    auto found = std::find_if(equipElements.begin(), equipElements.end(),
                              [&](const Element& element) { return containsPoint(element.icon, point); });
    if (found == equipElements.end()) return false;
    *pressed = *found;
    pressed->icon->setScale(pressedScale);
    return true;
  };
  click.liftHandler = [this, pressed](Point point, bool refused) {
    // Taking the element out leaves nothing behind that would hold on to its icon.
    const Element element = std::exchange(*pressed, {});
    element.icon->setScale(1);
    if (!refused && !isChangePage && containsPoint(element.icon, point)) clickElement(element);
  };
  btRegisterHandler({.key = "elements"}, btGetBaseClickHandler(std::move(click)));
}

// The pause is checked at the press and again at the lift, since another arrow may have turned the
// page in between. The time is noted after setPage, whether or not the page changed.
void Handbook::registerArrow(const char* name, int direction) {
  const auto arrow = ui[name];
  BaseClick click;
  click.pressHandler = [arrow](Point point) {
    if (!canArrowsAct() || !containsPoint(arrow, point)) return false;
    arrow->setScale(pressedScale);
    return true;
  };
  // Wherever the finger lifts.
  click.liftHandler = [this, arrow, direction](Point, bool refused) {
    arrow->setScale(1);
    if (refused || !canArrowsAct()) return;
    report("handbook", "clickArrow");
    setPage(pageid + direction);
    duringGame<ArrowTurn>().time = getMillionTime();
  };
  btRegisterHandler({.key = name}, btGetBaseClickHandler(std::move(click)));
}

void Handbook::clickElement(const Element& element) {
  if (!element.isOpen) {
    return tellLevelTooLow(T(LSTR("HANDBOOK.NOT_YET_UNLOCKED_PLEASE_UPGRADE_YOURSELF")));
  }
  report("handbook", "clickElement");
  openCraftPanel({.item = element.id});
}

}  // namespace qv::ui
