#pragma once

#include "ui/popwindow.h"

namespace qv::ui {

// Invites the player to follow the page of the game, and shows the reward. The server sends that by mail,
// once.
class FbAttention : public PopWindow {
 public:
  // The function runs when the server knows that the player follows.
  explicit FbAttention(std::function<void()> followed = {});
};

}  // namespace qv::ui
