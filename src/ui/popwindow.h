#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/scheduler.h"
#include "ui/basescene.h"

namespace qv::ui {

class DragList;

// How dark the screen behind a window gets, and whether it keeps the touches. What is absent comes from the
// identity.
struct WindowOptions {
  bool noShade = false;
  std::optional<Color4> shadeColor = std::nullopt;
  std::optional<bool> swallow = std::nullopt;
};

// A window over the running screen. It is the shade itself, a full-screen layer, and holds a container with
// the content, which zooms in when the window opens and out when it closes, the lists in it included. It
// takes every touch that nothing in it wants.
//
// A window derives from it, builds its nodes into `container` and keeps them by name in `ui`:
//
//     auto window = makeWindow<ExplainWindow>(text);
//     window->popWindow();
//     window->show();
class PopWindow : public engine::ColorLayer, public TouchNode, public Updates {
 public:
  explicit PopWindow(const std::string& identity, const WindowOptions& options = {});
  ~PopWindow() override;

  // Adds the window to the current screen, above every window that is open there.
  void popWindow(double z = 300);
  // Opens with a zoom; the function runs when it is open.
  void show(std::function<void()> callback = {}, bool skipAnim = false);
  // Closes with a zoom and removes the window; the function runs just before. Nothing in the window can be
  // tapped any more.
  void destroy(std::function<void()> callback = {}, bool skipAnim = false);
  void setContainer(const std::shared_ptr<Layer>& container, double z = 0);

  // The button that a layout made under this name calls the function.
  void registerButton(const std::string& name, std::function<void()> clickHandler);

  void registerOnEnterHandler(const std::string& key, std::function<void()> handler);
  void registerOnExitHandler(const std::string& key, std::function<void()> handler);

  const std::string identity;
  std::shared_ptr<Layer> container;
  NodeTable ui;
  bool isSkipShowAnim = false;
  bool isSkipDestroyAnim = false;
  std::function<void()> showCallback;
  std::function<void()> destroyCallback;

 private:
  void zoom(double from, double to, const ActionPtr& action, std::function<void()> after);

  HandlerList<> onEnterHandlers, onExitHandlers;
  ActionPtr zooming;
  engine::Scheduler::Id updater = 0;  // while it is on the screen
  bool closing = false;
};

// Makes a window and files it under its identity.
void registerWindow(const std::shared_ptr<PopWindow>& window);
template <typename Window, typename... Arguments>
std::shared_ptr<Window> makeWindow(Arguments&&... arguments) {
  auto window = std::make_shared<Window>(std::forward<Arguments>(arguments)...);
  registerWindow(window);
  return window;
}

// The window last made with that identity, while it lives.
std::shared_ptr<PopWindow> getPopWindow(const std::string& identity);

}  // namespace qv::ui
