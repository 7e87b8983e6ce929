#pragma once

namespace qv::ui::recharge {

void load();

}  // namespace qv::ui::recharge
