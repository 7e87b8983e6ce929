#pragma once

#include <functional>

#include "core/value.h"

namespace qv::ui::chat {

// Shows who has said something, as his row remembers him, with buttons that write to him or block him.
void openMemberCard(const Value& speaker, const std::function<void()>& onTargetChat);

}  // namespace qv::ui::chat
