/*
 * Builds the engine scene of a full screen and passes what happens to it on to lists of handlers.
 * Entering and leaving arrive through a bare layer, touches through the main layer and the time of
 * each frame through `update`. When the screen is popped, its handlers run and its event scope
 * closes.
 */
#include "ui/basescene.h"

#include "core/memory.h"
#include "engine/director.h"
#include "ui/back.h"
#include "ui/followplayer.h"
#include "ui/popwindow.h"

namespace qv::ui {

PlayerServices& playerServices() {
  return duringGame<PlayerServices>();
}

std::shared_ptr<BaseScene> currentBaseScene() {
  return std::dynamic_pointer_cast<BaseScene>(getCurrentScene());
}

BaseScene::BaseScene(const std::string& identity, const ScreenOptions& options)
    : SceneObject(identity, options.place), scene(make<engine::Scene>()), mainLayer(make<Layer>()) {
  // The first child of the scene hears its events before the layers that screens build on.
  auto baseLayer = make<Layer>();
  // The guard ties the function to the life of this object, since others can hold the scene for
  // longer.
  baseLayer->setNodeEventHandler(lifetime.guard([this](engine::NodeEvent event) {
    (event == engine::NodeEvent::Enter ? onEnterHandlerList : onExitHandlerList).run();
  }));
  scene->addChild(baseLayer);
  mainLayer->setTouchHandler(btGetMainTouchHandler(), options.touchPriority, false);
  scene->addChild(mainLayer, options.z);
  setKeyBack(scene, goBack);
}

BaseScene::~BaseScene() = default;

bool BaseScene::checkRunning() const {
  return engine::director().runningScene() == scene;
}

bool BaseScene::comeBack() {
  // The windows close only after the return has worked; a screen that is not open is left as it
  // was.
  if (!returnToScene(*this)) return false;
  closeWindows();
  return true;
}

void BaseScene::registerOnEnterHandler(const std::string& key, std::function<void()> handler) {
  onEnterHandlerList.set(key, std::move(handler));
}

void BaseScene::registerOnExitHandler(const std::string& key, std::function<void()> handler) {
  onExitHandlerList.set(key, std::move(handler));
}

void BaseScene::registerOnPopSceneHandler(const std::string& key, std::function<void()> handler) {
  onPopSceneHandlerList.set(key, std::move(handler));
}

void BaseScene::OnPopScene() {
  // The handlers run while the scope is still open, so its events are still listened to.
  onPopSceneHandlerList.run();
  CloseScope(visibleEventScope);
}

void BaseScene::update(double dt) {
  vitalityTime += dt;
  if (vitalityTime > 1) {
    // One second is taken off and the rest kept: 0.9 and then 0.2 leaves 0.1. A frame gives one
    // call at most, so after a frame of 3.5 seconds the following frames catch up one by one.
    vitalityTime -= 1;
    if (playerServices().everySecond) playerServices().everySecond();
  }
  runUpdates(dt);
  updateFollowers();
}

}  // namespace qv::ui
