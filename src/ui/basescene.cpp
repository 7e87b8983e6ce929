#include "ui/basescene.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "engine/director.h"
#include "host/application.h"
#include "host/device.h"
#include "ui/dialog.h"

namespace qv::ui {

namespace {

int mainLayerPriority(const std::string& identity) {
  return identity == "debuglogin" || identity == "newbie" ? -129 : 0;
}

double mainLayerZ(const std::string& identity) {
  return identity == "pvp" || identity == "crusade" ? 30 : 0;
}

void askToQuit() {
  ConfirmInfo question;
  question.text = T(LSTR("tools.exitgame"));
  question.leftText = T(LSTR("CHATCONFIG.CANCEL"));
  question.rightText = T(LSTR("CHATCONFIG.CONFIRM"));
  question.rightHandler = [] {
    if (playerServices().beforeExit) playerServices().beforeExit();
    host::KorvaxExit();
  };
  showConfirmDialog(question);
}

// Back from any screen leads to the hub; where none lies below, the player is asked whether to quit.
void goBack() {
  if (playerServices().closeChat && playerServices().closeChat()) return;
  int count = getSceneCount();
  if (count == 0 || !hubBelow()) {
    // The key may be pressed again before the player has answered.
    if (!isDialogOpen()) askToQuit();
    return;
  }
  for (int i = 0; i < count && getSceneCount() > 0; ++i) popScene();
}

}  // namespace

PlayerServices& playerServices() {
  static PlayerServices services;
  return services;
}

std::shared_ptr<BaseScene> currentBaseScene() {
  return std::dynamic_pointer_cast<BaseScene>(getCurrentScene());
}

BaseScene::BaseScene(const std::string& identity)
    : SceneObject(identity), scene(make<engine::Scene>()), mainLayer(make<Layer>()) {
  // The first child of the scene hears its events before the layers that screens build on.
  auto baseLayer = make<Layer>();
  baseLayer->setNodeEventHandler(lifetime.guard([this](engine::NodeEvent event) {
    (event == engine::NodeEvent::Enter ? onEnterHandlerList : onExitHandlerList).run();
  }));
  scene->addChild(baseLayer);
  mainLayer->setTouchHandler(btGetMainTouchHandler(), mainLayerPriority(identity), false);
  scene->addChild(mainLayer, mainLayerZ(identity));
  setKeyBack(scene, goBack);
}

BaseScene::~BaseScene() = default;

bool BaseScene::checkRunning() const {
  return engine::director().runningScene() == scene;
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

void BaseScene::registerRefreshHandler(const std::string& key, std::function<void()> handler) {
  refreshHandlerList.set(key, std::move(handler));
}

void BaseScene::OnPopScene() {
  onPopSceneHandlerList.run();
  CloseScope(visibleEventScope);
}

void BaseScene::registerUpdateHandler(const std::string& key, std::function<void(double dt)> handler) {
  pendingHandlers.emplace_back(key, std::move(handler));
}

void BaseScene::removeUpdateHandler(const std::string& key) {
  pendingRemovals.push_back(key);
}

void BaseScene::update(double dt) {
  vitalityTime += dt;
  if (vitalityTime > 1) {
    vitalityTime -= 1;
    if (playerServices().everySecond) playerServices().everySecond();
  }
  updateHandlerList.run(dt);
  updateFcaList(dt);
  applyPendingHandlers();
}

void BaseScene::applyPendingHandlers() {
  for (auto& [key, handler] : std::exchange(pendingHandlers, {})) {
    if (handler) {
      updateHandlerList.set(key, std::move(handler));
    } else {
      updateHandlerList.remove(key);
    }
  }
  for (const std::string& key : std::exchange(pendingRemovals, {})) updateHandlerList.remove(key);
}

void BaseScene::addFca(const std::shared_ptr<AnimationPlayer>& animation, std::optional<double> duration) {
  fcaList.push_back({animation});
  if (!duration) return;
  std::string key = "fca" + std::to_string(++fcaCacheIndex);
  std::weak_ptr<AnimationPlayer> weak = animation;
  registerUpdateHandler(key, [this, key, weak, duration, passed = 0.0](double dt) mutable {
    passed += dt;
    if (passed <= *duration) return;
    if (auto node = weak.lock()) node->removeFromParent();
    removeUpdateHandler(key);
  });
}

void BaseScene::addFcaOnce(const std::shared_ptr<AnimationPlayer>& animation) {
  fcaList.push_back({animation, true});
}

BaseScene::Fca* BaseScene::findFca(const std::shared_ptr<AnimationPlayer>& animation) {
  auto found = std::find_if(fcaList.begin(), fcaList.end(),
                            [&](const Fca& entry) { return entry.animation.lock() == animation; });
  return found == fcaList.end() ? nullptr : &*found;
}

void BaseScene::removeFca(const std::shared_ptr<AnimationPlayer>& animation) {
  if (Fca* entry = findFca(animation)) fcaList.erase(fcaList.begin() + (entry - fcaList.data()));
}

void BaseScene::pauseFca(const std::shared_ptr<AnimationPlayer>& animation) {
  if (Fca* entry = findFca(animation)) entry->isPause = true;
}

void BaseScene::resumeFca(const std::shared_ptr<AnimationPlayer>& animation) {
  if (Fca* entry = findFca(animation)) entry->isPause = false;
}

void BaseScene::delayPauseFca(const std::shared_ptr<AnimationPlayer>& animation, double delay) {
  if (Fca* entry = findFca(animation)) entry->pauseDelayTime = delay;
}

void BaseScene::updateFcaList(double dt) {
  // An animation may add others while it moves, so the list is walked by place.
  for (size_t i = 0; i < fcaList.size(); ++i) {
    auto animation = fcaList[i].animation.lock();
    if (!animation) continue;
    if (fcaList[i].once && animation->isTerminated()) {
      animation->removeFromParent();
      fcaList[i].animation.reset();
      continue;
    }
    if (!fcaList[i].isPause) host::protect([&] { animation->update(dt); });
    if (i >= fcaList.size()) break;
    Fca& entry = fcaList[i];
    if (!entry.pauseDelayTime) continue;
    *entry.pauseDelayTime -= dt;
    if (*entry.pauseDelayTime < 0) {
      entry.pauseDelayTime.reset();
      entry.isPause = true;
    }
  }
  std::erase_if(fcaList, [](const Fca& entry) { return entry.animation.expired(); });
}

}  // namespace qv::ui
