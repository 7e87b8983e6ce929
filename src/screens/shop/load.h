#pragma once

// The screens on which gold, diamonds and goods change hands.
namespace qv::ui::shop {

void load();

}  // namespace qv::ui::shop
