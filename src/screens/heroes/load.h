#pragma once

// The screens on which heroes are looked at and raised.
namespace qv::ui::heroes {

void load();

}  // namespace qv::ui::heroes
