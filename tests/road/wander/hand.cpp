/*
 * Turns throws of the dice into touches and key strokes on the running scene. Visible nodes that
 * are buttons or bear a name become targets with a middle point, and one of them, or a random
 * point, is then pressed, held or dragged. How often a target was chosen is remembered for the
 * whole run, which steers later choices to what is still untried. A step is told before its
 * touches are sent, since these may change the screen that it names.
 */
#include <algorithm>

#include "core/text.h"
#include "engine/director.h"
#include "engine/menu.h"
#include "engine/textinput.h"
#include "road/wander/wanderer.h"
#include "ui/back.h"
#include "view/geometry.h"

namespace qv {

namespace {

bool isButton(const engine::Node& node) {
  return node.isButton() || dynamic_cast<const engine::MenuItem*>(&node);
}

// Whatever has a name or is a button, from below.
void gather(const engine::NodePtr& node, std::vector<engine::NodePtr>& found) {
  // A hidden node hides all below it. A parent comes before its children in the list, so later
  // entries lie deeper or further on top; nameAt and pressOpen count on this order.
  if (!node->visible()) return;
  if (isButton(*node) || !node->name().empty()) found.push_back(node);
  for (const auto& child : node->children()) gather(child, found);
}

std::string textOf(engine::Point point) {
  return T("%d %d", int(point.x), int(point.y));
}

}  // namespace

std::vector<Wanderer::Target> Wanderer::targets() {
  std::vector<engine::NodePtr> nodes;
  if (const auto scene = engine::director().runningScene()) gather(scene, nodes);
  std::vector<Target> all;
  for (const auto& node : nodes) {
    const auto area = getNodeSize(node, true);
    // What spans more than 700 of the 800 units in width is taken for background and left out.
    if (!area || area->width > 700 || engine::director().touches().isCovered(*node)) continue;
    const engine::Point middle{area->x + area->width / 2, area->y + area->height / 2};
    if (engine::Rect{0, 0, 800, 480}.contains(middle)) all.push_back({node, middle});
  }
  return all;
}

// Mostly a button, and of four the one tapped least so far. What leads out again is tapped less.
std::optional<Wanderer::Target> Wanderer::choose() {
  std::vector<Target> all = targets();
  // Four times of five only buttons stay. Without a button this leaves nothing, even if named
  // nodes were there, and useHand takes a random point.
  if (below(5)) std::erase_if(all, [](const Target& target) { return !isButton(*target.node); });
  if (all.empty()) return std::nullopt;
  const auto timesTapped = [&](const Target& target) -> int& {
    return tapped[place() + "/" + target.node->name()];
  };
  // A way out never tapped weighs 6, like another target after six taps; after two taps it weighs
  // 12.
  const auto weight = [&](const Target& target) {
    return ui::hasWayOut(target.node) ? 6 + 3 * timesTapped(target) : timesTapped(target);
  };
  // The draws may hit the same target twice, and a tie keeps the earlier one: of the weights 4, 2,
  // 2, 6 the second wins.
  Target best = all[below(int(all.size()))];
  for (int draw = 1; draw < 4; ++draw) {
    const Target& other = all[below(int(all.size()))];
    if (weight(other) < weight(best)) best = other;
  }
  ++timesTapped(best);
  return best;
}

std::string Wanderer::nameAt(engine::Point point) {
  std::string name = "-";
  // No break here: the last hit wins, which is the deepest or the one gathered latest.
  for (const Target& target : targets()) {
    const auto area = getNodeSize(target.node, true);
    if (area->contains(point) && !target.node->name().empty()) name = target.node->name();
  }
  return name;
}

// Without `tap`, which looks before it taps: here a second click may come too early.
void Wanderer::press(engine::Point point) {
  tell("taps " + textOf(point) + " " + place() + "/" + nameAt(point));
  drag(point, point, 0);
}

bool Wanderer::press(const std::string& name) {
  const auto area = find(name);
  if (area) press(engine::Point{area->x + area->width / 2, area->y + area->height / 2});
  return area.has_value();
}

bool Wanderer::pressOpen(std::initializer_list<const char*> names) {
  const std::vector<Target> all = targets();
  for (const char* name : names) {
    const auto found = std::find_if(all.rbegin(), all.rend(),
                                    [&](const Target& target) { return target.node->name() == name; });
    if (found == all.rend()) continue;
    tap(found->middle);
    return true;
  }
  return false;
}

void Wanderer::useHand() {
  const auto aimed = [this] {
    const auto target = below(4) ? choose() : std::nullopt;
    return target ? target->middle : somewhere();
  };
  const engine::Point point = aimed();
  const int kind = below(20);
  if (kind < 14) {
    // Kinds 0 to 8 click once; 9 to 13 click twice, or three times in one case of four. The later
    // clicks keep the point, though the screen beneath may have changed by then.
    press(point);
    // Many people click everything twice, some more often.
    for (int more = kind < 9 ? 0 : 1 + oneIn(4); more > 0; --more) {
      play(0.05 * (1 + below(16)));
      press(point);
    }
  } else if (kind < 16) {
    tell("holds " + textOf(point) + " " + place() + "/" + nameAt(point));
    drag(point, point, 0.3 + 0.1 * below(40));
  } else {
    const engine::Point other = aimed();
    tell((kind < 18 ? "drags " : "uses two fingers at ") + textOf(point) + ", " + textOf(other) + " " +
         place() + "/" + nameAt(point));
    kind < 18 ? drag(point, other, 0.05 * below(20)) : useTwoFingers(point, other);
  }
}

// The second one may be the wheel of a mouse.
void Wanderer::useTwoFingers(engine::Point one, engine::Point other) {
  using engine::TouchPhase;
  const bool isWheel = oneIn(2);
  const auto touch = [&](TouchPhase phase, int finger) {
    engine::director().touch({phase, finger == 0 ? one : other, finger, isWheel && finger == 1});
    // A frame follows about half of the touches, so that both fingers may change within one frame
    // or in separate ones.
    if (oneIn(2)) frame();
  };
  touch(TouchPhase::Began, 0);
  touch(TouchPhase::Began, 1);
  for (int moves = below(8); moves > 0; --moves) {
    for (engine::Point* point : {&one, &other})
      *point = *point + engine::Point{double(below(9) - 4), double(below(60) - 30)};
    touch(TouchPhase::Moved, 0);
    touch(TouchPhase::Moved, 1);
  }
  const int first = below(2);
  for (int finger : {first, 1 - first})
    touch(isWheel && finger == 1 ? TouchPhase::Cancelled : TouchPhase::Ended, finger);
  frame();
}

void Wanderer::useKeys() {
  using engine::EditBox;
  tell("uses the keyboard");
  switch (below(10)) {
    case 0:
      EditBox::typeText("a<b|c>{d|e} %s %d");
      break;
    case 1:
      // In UTF-8 the letters with dots take two bytes, the gem four and each Korean syllable
      // three, so cutting by bytes would split a character.
      EditBox::typeText("Ünï 💎 한글");
      break;
    case 2:
      EditBox::typeText(std::string(300, 'x'));
      break;
    case 3:
      EditBox::typeText(oneIn(2) ? "anna@example.org" : "secret");
      break;
    case 4:
      EditBox::typeText("12");
      EditBox::typeReturn();
      break;
    case 5:
      EditBox::typeBackspace();
      break;
    case 6:
      EditBox::typeStep(engine::CaretStep::wordBack, true);
      break;
    case 7:
      EditBox::typeErase(engine::CaretStep::wordOn);
      break;
    case 8:
      EditBox::composeText("한");
      break;
    default:
      EditBox::markAll();
      EditBox::cut();
  }
  frame();
}

}  // namespace qv
