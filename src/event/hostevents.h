#pragma once

namespace qv {

// Fires what the device has told since the last frame, each under its own name. The frame loop calls it.
void deliverHostEvents();

}  // namespace qv
