#pragma once

#include <vector>

#include "core/message.h"

namespace qv::activitys {

// Shows what the server gives for an event, as the list in its reply, as what comes out of that kind of box.
void showRewards(const std::vector<Message>& rewards, const char* box);

}  // namespace qv::activitys
