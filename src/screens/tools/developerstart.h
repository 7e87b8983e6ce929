#pragma once

#include <string>
#include <vector>

namespace qv::ui {

// For developers: goes through the sign-in by itself, and opens screens by name as soon as the hub is there.
// A name may have arguments: "stagedetail:stage=7". Stories and lessons keep away until the next start.
void openAfterSignIn(const std::vector<std::string>& screens);

}  // namespace qv::ui
