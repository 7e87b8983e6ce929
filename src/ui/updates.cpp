/*
 * Runs a screen's registered functions and moves its animations, once for each call of
 * runUpdates(). Handlers are not changed at once: requests gather in a pending list that is
 * applied after the functions and the animations have had their turn. Timed work such as an
 * animation with a duration is built on updateUntil(), which registers a handler that takes itself
 * out.
 */
#include "ui/updates.h"

#include <algorithm>

namespace qv::ui {

void Updates::registerUpdateHandler(const std::string& key, std::function<void(double dt)> handler) {
  pendingHandlers.emplace_back(key, std::move(handler));
}

void Updates::removeUpdateHandler(const std::string& key) {
  // An empty function marks a removal. It waits in the same list as the registrations, so the last
  // request for a key wins.
  pendingHandlers.emplace_back(key, nullptr);
}

void Updates::updateUntil(const std::string& key, std::function<bool(double dt)> isOver,
                          std::function<void()> then) {
  registerUpdateHandler(key, [this, key, isOver = std::move(isOver), then = std::move(then)](double dt) {
    if (isOutdated(key) || !isOver(dt)) return;
    // At once, so that whatever was registered under the key meanwhile stays.
    updateHandlerList.remove(key);
    if (then) then();
  });
}

// Something else was asked for under the key since, and what it worked on may have gone.
bool Updates::isOutdated(const std::string& key) const {
  return std::ranges::any_of(pendingHandlers, [&](const auto& asked) { return asked.first == key; });
}

void Updates::runUpdates(double dt) {
  updateHandlerList.run(dt);
  updateFcaList(dt);
  applyPendingHandlers();
}

void Updates::applyPendingHandlers() {
  // The list is emptied before the walk, so a request made while handlers are being replaced goes
  // into the new list and waits for the next frame.
  for (auto& [key, handler] : std::exchange(pendingHandlers, {})) {
    if (handler) {
      updateHandlerList.set(key, std::move(handler));
    } else {
      updateHandlerList.remove(key);
    }
  }
}

void Updates::addFca(const std::shared_ptr<AnimationPlayer>& animation, std::optional<double> duration) {
  fcaList.push_back({animation});
  if (!duration) return;
  std::string key = "fca" + std::to_string(++fcaCacheIndex);
  std::weak_ptr<AnimationPlayer> weak = animation;
  // The sum has to exceed the duration: with a duration of 1 and frames of 0.25 the animation goes
  // in the fifth frame. The timer holds it weakly and does nothing if it has gone before.
  updateUntil(
      key, [duration, passed = 0.0](double dt) mutable { return (passed += dt) > *duration; },
      [weak] {
        if (auto node = weak.lock()) node->removeFromParent();
      });
}

void Updates::addFcaOnce(const std::shared_ptr<AnimationPlayer>& animation) {
  fcaList.push_back({animation, true});
}

Updates::Fca* Updates::findFca(const std::shared_ptr<AnimationPlayer>& animation) {
  auto found = std::find_if(fcaList.begin(), fcaList.end(),
                            [&](const Fca& entry) { return entry.animation.lock() == animation; });
  return found == fcaList.end() ? nullptr : &*found;
}

void Updates::removeFca(const std::shared_ptr<AnimationPlayer>& animation) {
  if (Fca* entry = findFca(animation)) fcaList.erase(fcaList.begin() + (entry - fcaList.data()));
}

void Updates::pauseFca(const std::shared_ptr<AnimationPlayer>& animation) {
  if (Fca* entry = findFca(animation)) entry->isPause = true;
}

void Updates::resumeFca(const std::shared_ptr<AnimationPlayer>& animation) {
  if (Fca* entry = findFca(animation)) entry->isPause = false;
}

void Updates::delayPauseFca(const std::shared_ptr<AnimationPlayer>& animation, double delay) {
  if (Fca* entry = findFca(animation)) entry->pauseDelayTime = delay;
}

void Updates::updateFcaList(double dt) {
  // An animation may add others while it moves, so the list is walked by place.
  for (size_t i = 0; i < fcaList.size(); ++i) {
    // Keeps the animation alive through its own step, even if that step takes it off the screen.
    auto animation = fcaList[i].animation.lock();
    if (!animation) continue;
    if (fcaList[i].once && animation->isTerminated()) {
      animation->removeFromParent();
      // Somebody else may still hold the animation, so the entry is emptied here for the sweep at
      // the end to find.
      fcaList[i].animation.reset();
      continue;
    }
    if (!fcaList[i].isPause && !animation->rests()) host::protect([&] { animation->update(dt); });
    // The step may have removed entries, so the place is checked again. The reference is taken
    // only now because an added entry can move the whole vector.
    if (i >= fcaList.size()) break;
    Fca& entry = fcaList[i];
    if (!entry.pauseDelayTime) continue;
    *entry.pauseDelayTime -= dt;
    // A delay of 0.1 with frames of 0.04 pauses the animation after its third step.
    if (*entry.pauseDelayTime < 0) {
      entry.pauseDelayTime.reset();
      entry.isPause = true;
    }
  }
  // Swept after the walk, so that the places do not shift during it.
  std::erase_if(fcaList, [](const Fca& entry) { return entry.animation.expired(); });
}

}  // namespace qv::ui
