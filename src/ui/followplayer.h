#pragma once

#include <functional>
#include <optional>
#include <type_traits>
#include <utility>

#include "view/resources.h"

// What a screen shows follows from the player model, whoever changed it.
//
//   followPlayer(mainLayer, [this] { showPrice(); });
//
// draws it at once, and anew after each answer of the server and at the turn of the day, as long as the node
// lives. What is not on the screen meanwhile catches up when it comes back. So no screen has to know who else
// may change what it shows, and a page that was left open overnight is right in the morning.
//
// Most answers change nothing here. What is dear to draw, moves or fades says what it is drawn from, and is
// left alone while that stays the same:
//
//   followPlayer(bar, [] { return player.vipLevel(); }, [this](int level) { showPrivileges(level); });
namespace qv::ui {

void followPlayer(const NodePtr& node, std::function<void()> draw);

template <typename Look, typename Draw>
void followPlayer(const NodePtr& node, Look look, Draw draw) {
  using Seen = std::decay_t<std::invoke_result_t<Look>>;
  followPlayer(node,
               [look = std::move(look), draw = std::move(draw), seen = std::optional<Seen>()]() mutable {
                 Seen now = look();
                 if (seen == now) return;
                 seen = std::move(now);
                 if constexpr (std::is_invocable_v<Draw, const Seen&>) {
                   draw(*seen);
                 } else {
                   draw();
                 }
               });
}

// For what the server alone knows: at the turn of the day the page asks for it anew.
void onNewDay(const NodePtr& node, std::function<void()> ask);

// Lets all that are on the screen draw what has changed. The screen on top calls it every frame.
void updateFollowers();

}  // namespace qv::ui
