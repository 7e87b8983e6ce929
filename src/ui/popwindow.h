#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/scheduler.h"
#include "ui/basescene.h"

namespace qv::ui {

class DragList;

// How dark the screen behind a window gets, whether the window takes every touch, and how high it lies when
// nothing else is open.
struct WindowOptions {
  Color4 shade{0, 0, 0, 150};
  bool swallow = true;
  double z = 300;
  bool zooms = true;  // into sight; others stand there at once
};
inline constexpr Color4 noShade{0, 0, 0, 0};

// A window over the running screen. It is the shade itself, a full-screen layer, and holds a container with
// the content, which zooms in when the window opens and out when it closes, the lists in it included. It
// takes every touch that nothing in it wants.
//
// A window derives from it, builds its nodes into `container` and says how the player leaves:
//
//     class RuleWindow : public PopWindow {
//       explicit RuleWindow(const std::string& text) : PopWindow("rulewindow") {
//         editorui(nodeList("mode", "rules"), ui, container);
//         leaveBy("close");
//       }
//     };
//     openWindow<RuleWindow>(text);
class PopWindow : public engine::ColorLayer, public Surface, public Updates {
 public:
  explicit PopWindow(const std::string& identity, const WindowOptions& options = {});
  ~PopWindow() override;

  // Adds the window to the current screen, above every window that is open there.
  void popWindow();
  // Opens with a zoom; the function runs when it is open.
  void show(std::function<void()> callback = {}, bool skipAnim = false);
  // Closes with a zoom and removes the window; the function runs just before, or when another screen comes
  // first. Nothing in the window can be tapped any more.
  void destroy(std::function<void()> callback = {}, bool skipAnim = false);
  // Dormant: no window changes its content as a whole.
  void setContainer(const std::shared_ptr<Layer>& container, double z = 0);

  // The button by which the player leaves closes the window, unless a function says otherwise.
  using Surface::leaveBy;
  void leaveBy(const ButtonName& name) {
    leaveBy(name, [this] { destroy(); });
  }
  // So does a tap beside the node, which is asked for after what has a lower level.
  void leaveBeside(const NodePtr& node, std::function<void()> act = {}, int level = 0) {
    leaveBeside({.area = node, .clickHandler = std::move(act)}, level);
  }
  void leaveBeside(OutClick beside, int level = 0);

  // What the back key finds here: a way out beside the window, or a window that keeps it from what lies
  // below.
  bool leavesBeside() const { return closesBeside; }
  const bool swallows;

  void registerOnEnterHandler(const std::string& key, std::function<void()> handler);
  void registerOnExitHandler(const std::string& key, std::function<void()> handler);

  const std::string identity;
  std::shared_ptr<Layer> container;
  bool isSkipShowAnim = false;
  bool isSkipDestroyAnim = false;
  std::function<void()> showCallback;
  std::function<void()> destroyCallback;

 private:
  void zoom(double from, double to, const ActionPtr& action, std::function<void()> after);
  void expectWayOut();
  void finishClosing();

  HandlerList<> onEnterHandlers, onExitHandlers;
  bool closesBeside = false;
  double opened = 0;
  const double height;
  ActionPtr zooming;
  std::shared_ptr<Layer> shield;      // while it zooms
  engine::Scheduler::Id updater = 0;  // while it is on the screen
  bool complete = false;              // with its first frame
  bool closing = false;
  std::function<void()> closed;  // what is left to do then
};

// Makes a window and files it under its identity.
void registerWindow(const std::shared_ptr<PopWindow>& window);
template <typename Window, typename... Arguments>
std::shared_ptr<Window> makeWindow(Arguments&&... arguments) {
  auto window = std::make_shared<Window>(std::forward<Arguments>(arguments)...);
  registerWindow(window);
  return window;
}

// Makes a window and opens it over the current screen.
template <typename Window, typename... Arguments>
std::shared_ptr<Window> openWindow(Arguments&&... arguments) {
  auto window = makeWindow<Window>(std::forward<Arguments>(arguments)...);
  window->popWindow();
  window->show();
  return window;
}

// Closes all that are open on the current screen, at once.
void closeWindows();
// The window last made with that identity, while it lives.
std::shared_ptr<PopWindow> getPopWindow(const std::string& identity);

}  // namespace qv::ui
