#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/geometry.h"

namespace engine {

class Action;
class Node;
class Renderer;

using NodePtr = std::shared_ptr<Node>;
using ActionPtr = std::shared_ptr<Action>;

enum class NodeEvent { Enter, Exit };

// How something is drawn: the state that a parent hands to its children, and, in `draw`, the node's own with
// its transform, opacity and colour applied.
struct DrawState {
  Transform transform;  // from the node's space to the screen
  double opacity = 255;
  double red = 255, green = 255, blue = 255;

  Color4 color() const;
};

// A thing on the screen with a place, a size and children. Nodes are held by their parent; screens keep weak
// handles and ask `lock()` before each use. Everything that is drawn derives from it.
//
// The position says where the anchor stands in the parent's space; the anchor is a fraction of the content
// size, (0, 0) for plain nodes. The content size knows nothing of the scale.
class Node : public std::enable_shared_from_this<Node> {
 public:
  Node();
  virtual ~Node();
  Node(const Node&) = delete;
  Node& operator=(const Node&) = delete;

  Point position() const { return place; }
  virtual void setPosition(Point position) { place = position; }
  void setPosition(double x, double y) { setPosition(Point{x, y}); }
  Point anchor() const { return anchorPoint; }
  void setAnchor(Point anchor) { anchorPoint = anchor; }
  void setAnchor(double x, double y) { anchorPoint = {x, y}; }
  // True for nodes that stand by their lower left corner, whatever the anchor: layers and scenes.
  bool standsByCorner() const { return cornerPlaced; }
  const Size& contentSize() const { return size; }
  virtual void setContentSize(Size contentSize) { size = contentSize; }
  double scaleX() const { return scaling.x; }
  double scaleY() const { return scaling.y; }
  // The horizontal scale, for nodes that scale evenly.
  double scale() const { return scaling.x; }
  void setScale(double factor) { setScale(factor, factor); }
  virtual void setScale(double x, double y) { scaling = {x, y}; }
  double rotation() const { return turn; }
  void setRotation(double degrees) { turn = degrees; }
  bool visible() const { return shown; }
  virtual void setVisible(bool visible) { shown = visible; }
  // Visible together with everything above it.
  bool visibleInTree() const;
  int tag() const { return label; }
  void setTag(int tag) { label = tag; }

  // Opacity and colour affect the node alone unless they cascade.
  int opacity() const { return alpha; }
  virtual void setOpacity(int opacity) { alpha = std::clamp(opacity, 0, 255); }
  Color3 color() const { return tint; }
  virtual void setColor(Color3 color) { tint = color; }
  void setCascadeOpacity(bool cascade) { cascadeOpacity = cascade; }
  bool cascadesOpacity() const { return cascadeOpacity; }
  void setCascadeColor(bool cascade) { cascadeColor = cascade; }

  // An area for touches in place of the content size; without width or height it is not set.
  const Rect& messageRect() const { return touchArea; }
  void setMessageRect(const Rect& rect) { touchArea = rect; }
  // Whether a finger can press it, for whoever looks for everything that can be pressed.
  bool isButton() const { return pressable; }
  void markButton() { pressable = true; }

  // Lower z is drawn first, equal z in the order of adding; children below 0 lie behind the node's own
  // picture. A child that has another parent leaves it first, and its actions go on.
  void addChild(const NodePtr& child, double z = 0);
  void addChild(const NodePtr& child, double z, int tag);
  double z() const { return depth; }
  void setZ(double z);
  // Clean-up stops the actions of the subtree for good; without it they go on when the node is added again.
  void removeFromParent(bool cleanUp = true);
  void removeAllChildren(bool cleanUp = true);
  // Whether it is drawn before the other node; neither lies behind what it holds.
  bool liesBehind(const Node& other) const;
  // Children in drawing order.
  const std::vector<NodePtr>& children() const;
  Node* parent() const { return above; }
  NodePtr childByTag(int tag) const;
  // The child in this subtree that was named so, or nullptr.
  NodePtr childByName(std::string_view name) const;
  const std::string& name() const { return givenName; }
  void setName(std::string name) { givenName = std::move(name); }

  // From the node's own space to its parent's, and to the screen.
  Transform toParent() const;
  Transform toWorld() const;
  Point convertToWorld(Point point) const { return toWorld().apply(point); }
  Point convertToNode(Point world) const { return toWorld().inverse().apply(world); }

  // Actions start one frame after `run`, their first step counts no time, and they advance only while the
  // node is part of the running scene.
  void run(const ActionPtr& action);
  void stopAction(const ActionPtr& action);
  void stopAllActions();
  int runningActions() const;

  // True while the node is part of the running scene.
  bool isRunning() const { return running; }
  // Hears when the node joins the running scene (when added, and each time its scene is uncovered) and leaves
  // it.
  void setNodeEventHandler(std::function<void(NodeEvent)> handler) { eventHandler = std::move(handler); }

  // Draws the node with everything below it; `inherited` is what the parent hands down.
  virtual void visit(Renderer& renderer, const DrawState& inherited);

 protected:
  // Draws the node's own picture. Opacity and colour of the node are part of the state.
  virtual void draw(Renderer& renderer, const DrawState& state);
  // Joining and leaving the running scene; overriders call the base.
  virtual void onEnter();
  virtual void onExit();
  // The node's own state under what the parent hands down, and what it hands down itself.
  DrawState ownState(const DrawState& inherited) const;
  DrawState stateForChildren(const DrawState& own) const;
  void standByCorner() { cornerPlaced = true; }

 private:
  friend class ActionRunner;
  friend class ClippingNode;
  friend class Director;

  struct RunningAction {
    ActionPtr action;  // empty once it is over
    long addedIn;      // the frame of `run`
    bool started = false;
  };

  bool precedes(const Node& sibling) const;
  void notify(NodeEvent event);
  void stepActions(double dt, long frame);
  void cleanUpSubtree();

  Point place;
  Point anchorPoint;
  Size size;
  Point scaling{1, 1};
  double turn = 0;
  double depth = 0;
  long arrival = 0;
  Rect touchArea;
  Node* above = nullptr;
  mutable std::vector<NodePtr> below;
  mutable bool orderChanged = false;
  std::vector<RunningAction> actions;
  size_t runnerSlot = noSlot;
  std::function<void(NodeEvent)> eventHandler;
  std::string givenName;
  int label = -1;
  int alpha = 255;
  Color3 tint;
  bool shown = true;
  bool pressable = false;
  bool running = false;
  bool cornerPlaced = false;
  bool cascadeOpacity = false;
  bool cascadeColor = false;

  static constexpr size_t noSlot = ~size_t{0};
};

// Keeps a node and everything above it alive while game code runs that may remove them.
class KeepAlive {
 public:
  explicit KeepAlive(Node* node);

 private:
  std::vector<NodePtr> held;
};

// A node of any kind, ready to be added.
template <typename Kind, typename... Arguments>
std::shared_ptr<Kind> make(Arguments&&... arguments) {
  return std::make_shared<Kind>(std::forward<Arguments>(arguments)...);
}

}  // namespace engine
