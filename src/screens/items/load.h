#pragma once

// The screens on which items are looked at, used and improved.
namespace qv::ui::items {

void load();

}  // namespace qv::ui::items
