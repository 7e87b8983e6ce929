/*
 * Builds the node of one treasure: its picture, then a button for each defence point, and a
 * pointer at the one that is marked. Held points get a waving flag, and the others a still
 * picture, with a word if their state has one. Buttons and flags are kept in lists, in the order
 * of the points, for whoever shows the page.
 */
#include "screens/mines/treasurepage.h"

#include "core/datatable.h"
#include "tables/treasures.h"
#include "ui/layout/readnode.h"
#include "view/placement.h"

namespace qv::ui::mines {

namespace {

const std::string mineArt = "UI/alpha/HVGA/excavate/";

// By the number of points.
const std::vector<qv::Point>& placesFor(size_t points) {
  static const std::vector<qv::Point> places[] = {
      {BZccp(510, 275)},
      {BZccp(394, 276), BZccp(612, 276)},
      {BZccp(510, 280), BZccp(315, 240), BZccp(695, 240)},
  };
  // Valid for 1 to 3 points. A treasure with none never gets here, as the constructor asks only
  // inside its loop.
  return places[points - 1];
}

const char* pictureOf(PointState state) {
  return state == PointState::empty ? "excavate_flag_empty.png" : "excavate_flag_available.png";
}

const char* wordOf(PointState state) {
  switch (state) {
    case PointState::send:
      return "excavate_flag_available_text_send.png";
    case PointState::invite:
      return "excavate_flag_available_text_invite.png";
    case PointState::finished:
      return "excavate_flag_available_text_finished.png";
    default:
      // No word is hung over such a point; callers test for null.
      return nullptr;
  }
}

}  // namespace

TreasurePage::TreasurePage(const Message& treasure, std::int64_t player, bool captured)
    : treasure(treasure), container(make<Node>()) {
  const auto kind = treasureProfile(treasure["_type_id"].int32());
  // A kind that isn't in the table has id 0 and gets the empty picture.
  addPicture(container, kind->id ? kind->picture : mineArt + "excavate_empty.jpg", BZccp(510, 285));
  const std::vector<DefencePoint> found = defencePoints(treasure, player);
  for (const DefencePoint& point : found) {
    const NodePtr button = createPoint(point);
    // The size is still that of the points before this one, so it serves as the index of the
    // place; after push_back it gives the name, counted from 1.
    button->setPosition(placesFor(found.size())[points.size()]);
    container->addChild(button);
    points.push_back({point, button});
    button->setName("defense_point_" + std::to_string(points.size()));
    if (captured && point.state == PointState::held) {
      raiseFlag(button);
      // Cleared so that only the first held point has its flag raised.
      captured = false;
    }
  }
  // The index refers to found, and points has the same order.
  if (const auto marked = markedPoint(treasure, found)) createPointer(points[*marked]);
}

NodePtr TreasurePage::createPoint(const DefencePoint& point) {
  if (point.state != PointState::held) {
    const NodePtr button = createSprite(mineArt + pictureOf(point.state));
    if (const char* word = wordOf(point.state)) addPicture(button, mineArt + word, BZccp(62, 90));
    return button;
  }
  const NodePtr button = make<Node>();
  button->setAnchor(middleAnchor);
  // A bare node has no size of its own, and createPointer reckons with this height.
  button->setContentSize(BZSizeMake(136, 130));
  const bool own = treasure["_owner"] == "mine";
  const auto flag = createFcaNode(own ? "eff_UI_excavate_flag_blue" : "eff_UI_excavate_flag_red");
  flag->setAction("Loop");
  flag->setLoop(true);
  flag->setPosition(BZccp(68, 40));
  button->addChild(flag);
  flags.push_back(flag);
  if (point.partner) addPicture(button, "UI/alpha/HVGA/heroselect_tag_hire.png", BZccp(95, 35), 1);
  return button;
}

void TreasurePage::raiseFlag(const NodePtr& button) {
  // Takes the flag added last, so this must follow createPoint directly. The reference is weak, so
  // the actions don't keep the flag alive.
  const std::weak_ptr<AnimationPlayer> flag = flags.back();
  const auto play = [flag](const char* action, bool loop) {
    return engine::call([flag, action, loop] {
      const auto raised = flag.lock();
      if (!raised) return;
      raised->setAction(action);
      raised->setLoop(loop);
    });
  };
  button->setVisible(false);
  // Hidden for 0.2, then shown while the flag rises; 0.5 later it begins to wave for good.
  button->run(engine::sequence(
      {engine::delay(0.2), engine::show(), play("Start", false), engine::delay(0.5), play("Loop", true)}));
}

// It stands on the point, or on the word above it, and bobs.
void TreasurePage::createPointer(const Point& marked) {
  constexpr double wordHeight = 25;
  // Over a flag 130 high it rises 65 from the middle; a word adds 25.
  const double rise = marked.button->contentSize().height / 2 + (wordOf(marked.point.state) ? wordHeight : 0);
  const qv::Point top = marked.button->position() + qv::Point{0, rise};
  const auto pointer = addPicture(container, "UI/alpha/HVGA/stagepointer.png", top + qv::Point{-4, -15}, 5);
  pointer->setName("pointer");
  pointer->setAnchor(0.5, 0);
  // Up by 10 and down by 10, so the pointer doesn't drift.
  pointer->run(
      engine::repeatForever(engine::sequence({engine::moveBy(1, {0, 10}), engine::moveBy(1, {0, -10})})));
}

}  // namespace qv::ui::mines
