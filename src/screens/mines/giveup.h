#pragma once

#include <cstdint>
#include <functional>

namespace qv::ui {

// Why a player gives a treasure up: he asked for it, or left it without a garrison.
enum class GiveUpReason { asked, noGarrison };

// Asks whether the treasure shall be given up, and tells what the player keeps of its yield. The function
// runs once the server has agreed, while the screen that asked is open.
void openGiveUp(std::int64_t treasure, GiveUpReason reason, std::function<void()> done);

}  // namespace qv::ui
