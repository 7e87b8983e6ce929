#pragma once

namespace qv::network {

// Makes the room ready for a new start of the client, with everyone who listens to the server's replies.
void load();

}  // namespace qv::network
