#pragma once

namespace qv::network {

// Makes the room ready for a new start of the client: an empty player, no notices, and everyone who listens
// to the server's replies.
void load();

}  // namespace qv::network
