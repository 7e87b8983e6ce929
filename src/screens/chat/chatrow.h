#pragma once

#include <string>

#include "core/message.h"
#include "ui/controllers/listview.h"

namespace qv::ui::chat {

// Adds a message to the list of its channel: who said it to whom, when, and what. The words of other people
// are shown as they are and keep to their place, whatever they are made of. Kinds of messages that this
// client does not know are left out.
void addChatRow(ListView& list, const std::string& channel, const Message& message);

// The head of a player, with his level; nullptr for an unknown avatar.
NodePtr headOf(const Message& summary, double scale);

}  // namespace qv::ui::chat
