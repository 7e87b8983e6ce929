#pragma once

// The power of a hero is the server's to say. Soon after heroes have gained levels the client asks for their
// records.
namespace qv::heroquery {

void load();

}  // namespace qv::heroquery
