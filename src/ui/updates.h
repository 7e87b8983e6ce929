#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "ui/handlerlist.h"
#include "view/resources.h"

namespace qv::ui {

// What a screen or a window does every frame: the functions that it registered, and the animations that it
// moves.
class Updates {
 public:
  // Called every frame while the screen or window is in sight, from the next frame on, until it is removed or
  // another takes its key. Both count from the end of the frame, in the order in which they were asked for.
  void registerUpdateHandler(const std::string& key, std::function<void(double dt)> handler);
  void removeUpdateHandler(const std::string& key);
  // The same until the function returns true; `then` is called once after it. Once it is removed or replaced
  // it is not called again, not even at the end of that frame.
  void updateUntil(const std::string& key, std::function<bool(double dt)> isOver,
                   std::function<void()> then = {});

  // Moves an animation every frame; with a duration it is removed from the screen after so many seconds.
  void addFca(const std::shared_ptr<AnimationPlayer>& animation,
              std::optional<double> duration = std::nullopt);
  // Removes it from the screen when it has ended.
  void addFcaOnce(const std::shared_ptr<AnimationPlayer>& animation);
  void delayPauseFca(const std::shared_ptr<AnimationPlayer>& animation, double delay = 0.1);

  // Dormant: animations end by themselves or with their screen, and rest only after `delayPauseFca`.

  void removeFca(const std::shared_ptr<AnimationPlayer>& animation);
  void pauseFca(const std::shared_ptr<AnimationPlayer>& animation);
  void resumeFca(const std::shared_ptr<AnimationPlayer>& animation);
  void clearFca() { fcaList.clear(); }

 protected:
  void runUpdates(double dt);

 private:
  struct Fca {
    std::weak_ptr<AnimationPlayer> animation;
    bool once = false;
    bool isPause = false;
    std::optional<double> pauseDelayTime;
  };
  Fca* findFca(const std::shared_ptr<AnimationPlayer>& animation);
  void updateFcaList(double dt);
  bool isOutdated(const std::string& key) const;
  void applyPendingHandlers();

  HandlerList<double> updateHandlerList;
  std::vector<std::pair<std::string, std::function<void(double)>>> pendingHandlers;  // an empty one removes
  std::vector<Fca> fcaList;
  int fcaCacheIndex = 0;
};

}  // namespace qv::ui
