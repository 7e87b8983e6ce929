#pragma once

namespace qv::ui::mainui {

// Files the hub and the windows around it under their names.
void load();

}  // namespace qv::ui::mainui
