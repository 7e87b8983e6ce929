#pragma once

#include <string>

namespace qv {

// What the login tells the screens about this player's client.
struct ClientState {
  bool apprIsVisiable = false;  // the status bar offers to rate the game
  std::string praise_url;       // where
  bool fb_flag = false;  // the player does not follow the social page; settings hide their support button
};
ClientState& clientState();

}  // namespace qv
