#pragma once

#include <cstdint>

#include "ui/nodetable.h"

namespace qv::ui::mines {

// The box in which the map tells about a treasure: what there is to plunder or was dug up, how fast it grows,
// and how long something takes. It is as large as its rows need.
class InfoBox {
 public:
  explicit InfoBox(const NodeTable& ui) : ui(ui) {}

  void refreshBaseRecord(std::int64_t treasure);
  // The last row alone, which changes from second to second, and the size that goes with it.
  void refreshCountTime(std::int64_t treasure);

 private:
  const NodeTable& ui;
};

}  // namespace qv::ui::mines
