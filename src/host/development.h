#pragma once

// Who builds the game needs tools that would spoil it for those who play it. One switch decides for the
// client and the servers: a build for players (`cmake -DFOR_PLAYERS=ON`) holds none of the tools, and any
// other build offers them while the setting `development` is on.
namespace host {

// False in a build for players, whatever the setting says.
bool isDevelopment();

}  // namespace host
