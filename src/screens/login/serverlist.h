#pragma once

#include "screens/login/servers.h"

// The panel of all game servers in groups of ten, over whatever screen is open. A choice makes the server the
// current one of the sign-in screen and closes the panel; there is no other way out.
namespace qv::serverlist {

// Does nothing without servers, or while the panel is open.
void create(const ServerList& list);

}  // namespace qv::serverlist
