#pragma once

// The maps on which the trials stand.
namespace qv::ui::trials {

void load();

}  // namespace qv::ui::trials
