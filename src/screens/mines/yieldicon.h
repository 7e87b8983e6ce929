#pragma once

#include <string>

#include "tables/treasures.h"

namespace qv::ui {

// The small picture of what a kind of treasure yields.
inline std::string yieldIcon(const TreasureProfile& kind) {
  const std::string& type = kind.yield;
  return std::string("UI/alpha/HVGA/") + (type == "Gold"      ? "goldicon_small.png"
                                          : type == "Diamond" ? "shop_token_icon.png"
                                                              : "excavate/excavate_exp_icon.png");
}

}  // namespace qv::ui
