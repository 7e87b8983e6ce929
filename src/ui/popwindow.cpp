#include "ui/popwindow.h"

#include <limits>
#include <map>
#include <utility>

#include "engine/director.h"
#include "host/log.h"
#include "ui/back.h"
#include "ui/draglist.h"
#include "ui/ontop.h"

namespace qv::ui {

namespace {

constexpr double zoomTime = 0.2;
// Within a screen, a window takes touches before the lists and buttons around it; one that lets them through
// stands among those.
constexpr int modalPriority = -130;

// Clip rectangles follow no scale by themselves.
void scaleClipRects(const NodePtr& node, double scale) {
  for (const NodePtr& child : node->children()) {
    if (auto list = std::dynamic_pointer_cast<DragList>(child)) {
      list->refreshClipRect(scale);
    } else {
      scaleClipRects(child, scale);
    }
  }
}

std::map<std::string, std::weak_ptr<PopWindow>>& windowStack() {
  static std::map<std::string, std::weak_ptr<PopWindow>> windows;
  return windows;
}

}  // namespace

PopWindow::PopWindow(const std::string& identity, const WindowOptions& options)
    : ColorLayer(options.shade),
      swallows(options.swallow),
      identity(identity),
      container(make<Layer>()),
      height(options.z) {
  host::KorvaxLog("popScene." + identity);
  addChild(container);
  isSkipShowAnim = !options.zooms;
  setTouchHandler(btGetMainTouchHandler(), options.swallow ? modalPriority : 0, options.swallow);
  setNodeEventHandler([this](engine::NodeEvent event) {
    auto& scheduler = engine::director().scheduler();
    scheduler.unschedule(updater);
    if (event == engine::NodeEvent::Enter) {
      updater = scheduler.schedule([this](double dt) {
        const auto self = shared_from_this();
        if (!std::exchange(complete, true)) expectWayOut();
        runUpdates(dt);
      });
      onEnterHandlers.run();
    } else {
      onExitHandlers.run();
      if (closing && zooming && engine::director().topScene()) finishClosing();
    }
  });
}

PopWindow::~PopWindow() {
  engine::director().scheduler().unschedule(updater);
}

// Nobody is to be caught in a window.
void PopWindow::expectWayOut() {
  if (swallows && !closesBeside && !hasWayOut(shared_from_this()))
    host::reportFailure("the window " + identity + " does not say how the player leaves it");
}

void PopWindow::popWindow() {
  opened = engine::director().touches().time();
  openOnTop(shared_from_this(), height);
}

void PopWindow::setContainer(const std::shared_ptr<Layer>& replacement, double z) {
  if (container) container->removeFromParent();
  container = replacement;
  addChild(container, z);
}

void PopWindow::leaveBeside(OutClick beside, int level) {
  if (!beside.clickHandler) beside.clickHandler = [this] { destroy(); };
  // Or whoever clicks twice would never get in.
  beside.extraCheckHandler = [this, check = std::move(beside.extraCheckHandler)](Point point) {
    return !isHastySince(opened) && (!check || check(point));
  };
  btRegisterOutClick({.key = "outside", .priority = level, .force = true}, std::move(beside));
  closesBeside = true;
}

void PopWindow::registerOnEnterHandler(const std::string& key, std::function<void()> handler) {
  onEnterHandlers.set(key, std::move(handler));
}

void PopWindow::registerOnExitHandler(const std::string& key, std::function<void()> handler) {
  onExitHandlers.set(key, std::move(handler));
}

void PopWindow::zoom(double from, double to, const ActionPtr& action, std::function<void()> after) {
  // What grows or shrinks lies elsewhere than its buttons answer, so no tap reaches it.
  if (!shield && (swallows || !closing)) {
    shield = make<Layer>();
    shield->setTouchHandler([](const engine::Touch&) { return true; }, std::numeric_limits<int>::min(), true);
    addChild(shield);
  }
  // A window that is closed while it opens turns back where it is.
  container->stopAction(zooming);
  container->setScale(from);
  scaleClipRects(container, from);
  updateUntil("refresh_cliprect", [this](double) {
    scaleClipRects(container, container->scale());
    return !zooming;
  });
  zooming = engine::sequence({action, engine::call([this, to, after] {
                                zooming = nullptr;
                                if (const auto done = std::exchange(shield, nullptr))
                                  done->removeFromParent();
                                container->setScale(to);
                                scaleClipRects(container, to);
                                after();
                              })});
  container->run(zooming);
}

void PopWindow::show(std::function<void()> callback, bool skipAnim) {
  if (!callback) callback = showCallback;
  auto opened = [callback] {
    if (callback) callback();
  };
  if (skipAnim || isSkipShowAnim) {
    opened();
    return;
  }
  zoom(0, 1, engine::easeBackOut(engine::scaleTo(zoomTime, 1)), opened);
}

void PopWindow::destroy(std::function<void()> callback, bool skipAnim) {
  if (closing) return;
  closing = true;
  leaveTop(shared_from_this());
  // The layer still holds touches back from what lies below, until it is gone.
  btClearMainTouchHandler();
  closed = callback ? std::move(callback) : destroyCallback;
  if (skipAnim || isSkipDestroyAnim || !isRunning()) return finishClosing();
  zoom(container->scale(), 0, engine::easeBackIn(engine::scaleTo(zoomTime, 0)), [this] { finishClosing(); });
}

void PopWindow::finishClosing() {
  const auto self = shared_from_this();
  zooming = nullptr;
  // A failing function must not leave a closed window that takes every touch.
  if (const auto callback = std::exchange(closed, nullptr)) host::protect(callback);
  removeFromParent();
  // It may be held for a while, but it is no open window any more.
  auto filed = windowStack().find(identity);
  if (filed != windowStack().end() && filed->second.lock() == self) windowStack().erase(filed);
}

void registerWindow(const std::shared_ptr<PopWindow>& window) {
  windowStack()[window->identity] = window;
}

void closeWindows() {
  const auto open = engine::director().topScene()->children();
  for (const NodePtr& child : open) {
    if (const auto window = std::dynamic_pointer_cast<PopWindow>(child)) window->destroy({}, true);
  }
}

std::shared_ptr<PopWindow> getPopWindow(const std::string& identity) {
  auto found = windowStack().find(identity);
  return found == windowStack().end() ? nullptr : found->second.lock();
}

}  // namespace qv::ui
