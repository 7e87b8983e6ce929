#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/actionrunner.h"
#include "engine/scene.h"
#include "engine/scheduler.h"
#include "engine/touchdispatcher.h"

namespace engine {

class Renderer;

// The scene stack, the screen and the frame. There is one, `director()`.
//
// Changes of the stack are made at once, but scenes leave and enter at the end of the frame, so that a scene
// can be filled after it was pushed. A covered scene keeps its nodes; its actions stand still.
class Director {
 public:
  void push(const std::shared_ptr<Scene>& scene);
  // With one scene left: a log line, nothing else.
  void pop();
  void replace(const std::shared_ptr<Scene>& scene);
  // What is shown, or nullptr.
  std::shared_ptr<Scene> runningScene() const { return running; }
  // What is shown once this frame is over, or nullptr. Whatever opens now belongs there.
  std::shared_ptr<Scene> topScene() const { return stack.empty() ? nullptr : stack.back(); }
  size_t sceneCount() const { return stack.size(); }

  Scheduler& scheduler() { return timers; }
  ActionRunner& actions() { return actionRunner; }
  TouchDispatcher& touches() { return touchDispatcher; }

  // Windows of nearly the screen's shape crop it evenly: this much at the left and right, and at the bottom
  // and top. Others show it whole, with borders.
  Point visibleOrigin() const { return origin; }
  // Calls the function now and after each change of the window's size, for as long as the node lives.
  void followWindow(const NodePtr& node, std::function<void(Node&)> place);
  // The window in pixels.
  Size frameSize() const { return frame; }
  void setFrameSize(Size pixels);
  // From points (y up) to pixels of the window (y down); its inverse turns places of a finger into points.
  const Transform& toPixels() const { return pixelTransform; }
  // Picture pixels a point; 1 until the game sets its own.
  double contentScale() const { return pixelsAPoint; }
  void setContentScale(double scale) { pixelsAPoint = scale; }

  // For a game that is seen all the time: what only idles behind a window stands still, so that nothing has
  // to be drawn there. Without it a run gives the same pictures, whatever was open.
  void letShadedRest(bool rest) { shadedRests = rest; }
  bool rests(const Node& node) const { return shadedRests && touchDispatcher.isShaded(node); }

  // Whether another scene takes the place of the one that is shown once this frame is over.
  bool changesScene() const { return topScene() != running; }
  // Feeds one report of a finger, in points, or a key press. A scene that gives way hears of neither: what it
  // opened would lie on the next one, and call whoever has gone.
  void touch(const Touch& touch) {
    if (!changesScene()) touchDispatcher.dispatch(touch);
  }
  void backKey() {
    if (!changesScene()) touchDispatcher.key("backClicked");
  }

  // One frame without drawing: scheduler, actions, change of scene. At most 0.125 s pass.
  void step(double dt);
  void draw(Renderer& renderer);

  // Shakes the whole scene up and down: swings that shrink from the given height, each lasting the given
  // time.
  void shakeVertical(double height, double seconds, int count) { shake = {height, seconds, count}; }
  void stopShake() { shake = {}; }

  // Drops every scene and scheduler entry, for tests and a restart.
  void reset();

 private:
  struct Shake {
    double size = 0;
    double seconds = 0;
    int count = 0;
    double passed = 0;

    void step(double dt);
    Transform transform() const;
  };
  void switchScene();

  std::vector<std::shared_ptr<Scene>> stack;
  std::vector<std::shared_ptr<Scene>> dropped;  // popped or replaced in this frame
  std::shared_ptr<Scene> running;
  Scheduler timers;
  ActionRunner actionRunner;
  TouchDispatcher touchDispatcher;
  Point origin;
  Size frame = screenSize;
  Transform pixelTransform{1, 0, 0, -1, 0, 480};
  double pixelsAPoint = 1;
  bool shadedRests = false;
  struct Follower {
    std::weak_ptr<Node> node;
    std::function<void(Node&)> place;
  };
  std::vector<Follower> followers;
  Shake shake;
};

Director& director();

}  // namespace engine
