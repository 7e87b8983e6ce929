#pragma once

// The chat over the hub.
namespace qv::ui::chat {

void load();

}  // namespace qv::ui::chat
