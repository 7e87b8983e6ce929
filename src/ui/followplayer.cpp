#include "ui/followplayer.h"

#include <memory>
#include <utility>
#include <vector>

#include "host/protect.h"
#include "player/player.h"

namespace qv::ui {

namespace {

struct Follower {
  std::weak_ptr<Node> node;
  std::function<void()> draw;
  std::int64_t seen = 0;  // the state of the player that it has drawn
};

std::vector<std::shared_ptr<Follower>>& followers() {
  // Outlives every screen: some go only as the program ends.
  static auto& all = *new std::vector<std::shared_ptr<Follower>>;
  return all;
}

struct LastLook {
  std::int64_t time = 0;
};

// At the turn of the day counts begin anew though no answer has come.
void noticeNewDay() {
  if (!player.initialized) return;
  std::int64_t& lastLook = player.remembered<LastLook>().time;
  const std::int64_t now = player.now();
  if (lastLook == now) return;
  if (player.dayTurned(lastLook)) player.markChanged();
  lastLook = now;
}

}  // namespace

void followPlayer(const NodePtr& node, std::function<void()> draw) {
  draw();
  followers().push_back(std::make_shared<Follower>(Follower{node, std::move(draw), player.changes()}));
}

void onNewDay(const NodePtr& node, std::function<void()> ask) {
  followPlayer(node, [ask = std::move(ask), last = player.now()]() mutable {
    if (player.dayTurned(std::exchange(last, player.now()))) ask();
  });
}

void updateFollowers() {
  noticeNewDay();
  std::erase_if(followers(), [](const auto& follower) { return follower->node.expired(); });
  // What is drawn anew may bring followers of its own, which are up to date.
  for (size_t i = 0, count = followers().size(); i < count; ++i) {
    if (followers()[i]->seen == player.changes()) continue;
    const auto follower = followers()[i];
    const NodePtr node = follower->node.lock();
    if (!node || !node->isRunning()) continue;
    follower->seen = player.changes();
    host::protect(follower->draw);
  }
}

}  // namespace qv::ui
