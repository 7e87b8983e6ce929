#pragma once

#include "ui/explainwindow.h"

namespace qv::ui {

// The tale of the mines, and their rules.
class ExcavateExplain : public ExplainWindow {
 public:
  ExcavateExplain();
};

}  // namespace qv::ui
