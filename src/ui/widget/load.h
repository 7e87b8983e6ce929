#pragma once

// Makes the shared widgets ready, and hands them to those who ask for them from rooms below.
namespace qv::ui::widget {

void load();

}  // namespace qv::ui::widget
