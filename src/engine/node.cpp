/*
 * Keeps the tree of nodes and passes entering, leaving, actions and drawing through it. A parent
 * owns its children by shared pointers, while a child knows its parent by a plain one that is
 * cleared when they part. Entering goes from the top down and leaving from the bottom up, and the
 * running flag decides whether added children enter and whether actions advance. Handlers and
 * actions may change the tree in the middle of a walk, so those walks use copies or indices and
 * check the state again after such calls. Drawing hands a state down from parent to child, with
 * the transforms multiplied on the way.
 */
#include "engine/node.h"

#include <cmath>
#include <numbers>
#include <utility>

#include "engine/action.h"
#include "engine/actionrunner.h"
#include "engine/director.h"
#include "host/protect.h"

namespace engine {

namespace {

// Numbers children in the order of adding, which decides between equal z.
long lastArrival = 0;

// Clamping comes first, so the half added for rounding gives at most 255.5, which still fits;
// 127.5 becomes 128.
uint8_t channel(double value) {
  return static_cast<uint8_t>(std::clamp(value, 0.0, 255.0) + 0.5);
}

}  // namespace

Color4 DrawState::color() const {
  return {channel(red), channel(green), channel(blue), channel(opacity)};
}

KeepAlive::KeepAlive(Node* node) {
  for (; node; node = node->parent()) {
    // A node that no shared pointer owns, such as one being destroyed, gives an empty lock and is
    // passed over; the walk goes on to its parents.
    if (NodePtr alive = node->weak_from_this().lock()) held.push_back(std::move(alive));
  }
}

Node::Node() = default;

Node::~Node() {
  if (runnerSlot != noSlot) director().actions().remove(*this);
  // Children that others still hold outlive this node and must not keep a pointer to it.
  for (const NodePtr& child : below) child->above = nullptr;
}

// The tree.

void Node::addChild(const NodePtr& child, double z) {
  addChild(child, z, child ? child->tag() : 0);
}

void Node::addChild(const NodePtr& child, double z, int tag) {
  if (!child || child.get() == this) return;
  // Must come before the new parent is set, since removal works on the old one. Exit handlers run
  // here if the child was in the running scene.
  if (child->above) child->removeFromParent(false);
  child->above = this;
  child->depth = z;
  child->arrival = ++lastArrival;
  child->label = tag;
  // The newcomer has the highest arrival number, so at the end it is out of order just when the
  // last child has a greater z: after 0 and 5, adding 3 calls for a sort and adding 5 does not.
  if (!below.empty() && below.back()->depth > z) orderChanged = true;
  below.push_back(child);
  if (running) child->onEnter();
}

void Node::setZ(double z) {
  if (depth == z) return;
  depth = z;
  if (above) above->orderChanged = true;
}

const std::vector<NodePtr>& Node::children() const {
  // Sorting waits until the order is asked for, so many additions cost one sort. The result is the
  // live list itself, which is why callers that run handlers copy it.
  if (orderChanged) {
    orderChanged = false;
    std::sort(below.begin(), below.end(),
              [](const NodePtr& left, const NodePtr& right) { return left->precedes(*right); });
  }
  return below;
}

void Node::removeFromParent(bool cleanUp) {
  if (!above) return;
  // The parent's list may hold the last reference, so this one keeps the node alive to the end.
  // The node must be owned by a shared pointer, or shared_from_this throws.
  NodePtr self = shared_from_this();
  if (running) onExit();
  if (cleanUp) cleanUpSubtree();
  // The exit handler may have removed the node by itself.
  if (!above) return;
  std::erase(above->below, self);
  above = nullptr;
}

void Node::removeAllChildren(bool cleanUp) {
  // A copy, since exit handlers may change the list.
  std::vector<NodePtr> leaving = below;
  for (const NodePtr& child : leaving) {
    // An exit handler of an earlier child may have removed this one or given it to another parent,
    // which then decides about it.
    if (child->above != this) continue;
    if (child->running) child->onExit();
    if (cleanUp) child->cleanUpSubtree();
    if (child->above == this) child->above = nullptr;
  }
  // Goes by the parent pointer rather than emptying the list, so children that handlers added
  // meanwhile stay.
  std::erase_if(below, [this](const NodePtr& child) { return child->above != this; });
}

void Node::cleanUpSubtree() {
  stopAllActions();
  for (const NodePtr& child : below) child->cleanUpSubtree();
}

bool Node::precedes(const Node& sibling) const {
  return depth != sibling.depth ? depth < sibling.depth : arrival < sibling.arrival;
}

// Climbs from both nodes until two ancestors share a parent, and compares those. If one node holds
// the other, both climbs meet in the same node, which does not precede itself. Nodes of separate
// trees give false.
bool Node::liesBehind(const Node& other) const {
  for (const Node* mine = this; mine->above; mine = mine->above) {
    for (const Node* theirs = &other; theirs->above; theirs = theirs->above) {
      if (mine->above == theirs->above) return mine->precedes(*theirs);
    }
  }
  return false;
}

NodePtr Node::childByTag(int tag) const {
  for (const NodePtr& child : children()) {
    if (child->label == tag) return child;
  }
  return nullptr;
}

// Searches depth first: what lies below a child is looked through before its next sibling.
NodePtr Node::childByName(std::string_view name) const {
  for (const NodePtr& child : children()) {
    if (child->givenName == name) return child;
    if (NodePtr found = child->childByName(name)) return found;
  }
  return nullptr;
}

bool Node::visibleInTree() const {
  const Node* node = this;
  while (node && node->shown) node = node->above;
  return !node;
}

// Spaces.

Transform Node::toParent() const {
  Point pivot{anchorPoint.x * size.width, anchorPoint.y * size.height};
  Transform result{scaling.x, 0, 0, scaling.y, place.x, place.y};
  if (turn != 0) {
    double radians = turn * std::numbers::pi / 180;
    double cosine = std::cos(radians);
    double sine = std::sin(radians);
    result.a = cosine * scaling.x;
    // At 90 degrees the x axis maps to (0, -1), so positive angles turn clockwise with y pointing
    // up.
    result.b = -sine * scaling.x;
    result.c = sine * scaling.y;
    result.d = cosine * scaling.y;
  }
  // Shifts the origin so that the anchor lands on the position. With size 100 by 50, anchor (0.5,
  // 0.5), scale 2 and position (300, 200), the origin comes to (200, 150).
  result.tx -= result.a * pivot.x + result.c * pivot.y;
  result.ty -= result.b * pivot.x + result.d * pivot.y;
  // Adds the unscaled pivot back: the lower left corner stands at the position at scale 1, and
  // scaling and turning still go around the anchor.
  if (cornerPlaced) {
    result.tx += pivot.x;
    result.ty += pivot.y;
  }
  return result;
}

Transform Node::toWorld() const {
  Transform result = toParent();
  for (const Node* node = above; node; node = node->above) result = node->toParent() * result;
  return result;
}

// The running scene.

void Node::onEnter() {
  // Set before the handler runs, so children it adds enter at once through addChild and the loop
  // below skips them.
  running = true;
  notify(NodeEvent::Enter);
  if (below.empty()) return;
  // A copy, since handlers may add and remove; what they added has entered already.
  std::vector<NodePtr> entering = children();
  for (const NodePtr& child : entering) {
    if (!running) return;
    if (child->above == this && !child->running) child->onEnter();
  }
}

void Node::onExit() {
  if (!below.empty()) {
    std::vector<NodePtr> leaving = children();
    for (const NodePtr& child : leaving) {
      if (child->above == this && child->running) child->onExit();
    }
  }
  // Cleared before the handler runs, so children it adds do not enter a scene that is being left.
  running = false;
  notify(NodeEvent::Exit);
}

void Node::notify(NodeEvent event) {
  if (!eventHandler) return;
  KeepAlive keep(this);
  // A copy, since the handler may put another in its place.
  auto handler = eventHandler;
  host::protect([&] { handler(event); });
}

// Actions.

void Node::run(const ActionPtr& action) {
  if (!action) return;
  stopAction(action);
  // The frame number lets stepActions pass over the action until a later frame.
  actions.push_back({action, director().actions().frame()});
  if (runnerSlot == noSlot) director().actions().add(*this);
}

void Node::stopAction(const ActionPtr& action) {
  for (RunningAction& entry : actions) {
    if (!entry.action || entry.action != action) continue;
    action->stop();
    // Emptied and not erased, because stepActions may be walking this list by index.
    entry.action = nullptr;
  }
}

void Node::stopAllActions() {
  for (RunningAction& entry : actions) {
    // The entry is empty before stop runs, so a stop that leads back here finds nothing to stop
    // twice.
    if (ActionPtr action = std::exchange(entry.action, nullptr)) action->stop();
  }
}

int Node::runningActions() const {
  return static_cast<int>(std::count_if(actions.begin(), actions.end(),
                                        [](const RunningAction& entry) { return entry.action != nullptr; }));
}

void Node::stepActions(double dt, long frame) {
  // By index and with copies: callbacks add actions, stop them and remove the node.
  size_t count = actions.size();
  // The count is taken beforehand, so actions added by callbacks wait for the next call; a
  // callback that takes the node out of the scene ends the loop.
  for (size_t i = 0; i < count && running; i++) {
    ActionPtr action = actions[i].action;
    if (!action || actions[i].addedIn >= frame) continue;
    if (action->isIdle() && director().rests(*this)) continue;
    double time = dt;
    if (!actions[i].started) {
      actions[i].started = true;
      time = 0;
      action->start(*this);
    }
    // A result of 0 or more means that the action is over. The entry is looked up by index again,
    // since the step may have made the vector grow and move.
    if (action->step(*this, time) >= 0) actions[i].action = nullptr;
  }
  std::erase_if(actions, [](const RunningAction& entry) { return !entry.action; });
}

// Drawing.

DrawState Node::ownState(const DrawState& inherited) const {
  // Opacity multiplies down the tree in doubles and is rounded in color() alone: 128 under 128
  // gives about 64.25.
  return {inherited.transform * toParent(), inherited.opacity * alpha / 255, inherited.red * tint.r / 255,
          inherited.green * tint.g / 255, inherited.blue * tint.b / 255};
}

DrawState Node::stateForChildren(const DrawState& own) const {
  // Begins at full opacity and white, so without cascading the children of a faint node are drawn
  // at full strength.
  DrawState state;
  state.transform = own.transform;
  if (cascadeOpacity) state.opacity = own.opacity;
  if (cascadeColor) {
    state.red = own.red;
    state.green = own.green;
    state.blue = own.blue;
  }
  return state;
}

void Node::visit(Renderer& renderer, const DrawState& inherited) {
  if (!shown) return;
  DrawState own = ownState(inherited);
  if (below.empty()) {
    draw(renderer, own);
    return;
  }
  DrawState handedDown = stateForChildren(own);
  // This is the live list, so nothing drawn here may add or remove children of this node.
  const std::vector<NodePtr>& order = children();
  size_t next = 0;
  for (; next < order.size() && order[next]->depth < 0; next++) order[next]->visit(renderer, handedDown);
  draw(renderer, own);
  for (; next < order.size(); next++) order[next]->visit(renderer, handedDown);
}

void Node::draw(Renderer&, const DrawState&) {}

}  // namespace engine
