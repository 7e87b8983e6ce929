#pragma once

namespace qv::ui::mail {

void load();

}  // namespace qv::ui::mail
