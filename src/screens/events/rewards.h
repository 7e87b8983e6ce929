#pragma once

#include <vector>

#include "core/message.h"

namespace qv::activitys {

// What the server gives for an event, as the list in its reply. The player gets it when the reply arrives,
// wherever he is then.
void bookRewards(const std::vector<Message>& rewards);
// Shows it, as what comes out of that kind of box.
void showRewards(const std::vector<Message>& rewards, const char* box);

}  // namespace qv::activitys
