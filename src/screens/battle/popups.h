#pragma once

#include <cstdint>
#include <map>
#include <string_view>

#include "battle/unit.h"
#include "screens/battle/field.h"

// Numbers and words that rise over units: damage, healing, gold, and what happened to them.
namespace qv::ui {

// Keeps the popups over one unit two ticks apart and lets them rise at its right and left by turns, so that
// many hits read as separate numbers. Units never wait for each other.
class PopupSpacing {
 public:
  struct Turn {
    std::int64_t slot = 0;
    std::int64_t delay = 0;  // in ticks
    bool left = false;
  };
  Turn take(const battle::Unit& over, std::int64_t now);
  // The popup of that slot has ended.
  void ended(const battle::Unit& over, std::int64_t slot);
  void clear() { latest.clear(); }

 private:
  std::map<const battle::Unit*, Turn> latest;
};

struct Popup {
  std::string_view text;
  std::string_view colour;
  bool critical = false;
  std::string_view style;  // "damage", "heal", "gold" or "text"
  bool left = false;
};

// A popup ready to be added, which moves and then removes itself; `after` runs last.
NodePtr createPopup(const Popup& popup, battle::Point place, double height, std::function<void()> after);

}  // namespace qv::ui
