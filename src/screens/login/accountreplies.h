#pragma once

#include <string>

namespace qv::ui {

// What the player reads when a reply of the account server, such as "login_reply", brings that code; "" for
// nothing.
std::string textOfReply(const std::string& reply, int code);

}  // namespace qv::ui
