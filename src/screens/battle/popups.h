#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "battle/unit.h"
#include "screens/battle/field.h"

// Numbers and words that rise over units: damage, healing, gold, and what happened to them.
namespace qv::ui {

// Keeps the popups over one unit two ticks apart, so that many hits read as separate numbers. Units never
// wait for each other.
class PopupSpacing {
 public:
  struct Turn {
    std::int64_t slot = 0;
    std::int64_t delay = 0;  // in ticks
  };
  Turn take(const battle::Unit& over, std::int64_t now);
  // The popup of that slot has ended.
  void ended(const battle::Unit& over, std::int64_t slot);

 private:
  std::map<const battle::Unit*, std::int64_t> latest;
};

// Adds up the damage that strikes one fighter in quick succession, as nobody can read a row of numbers.
class DamageSums {
 public:
  struct Sum {
    std::int64_t begin = 0, latest = 0;  // ticks
    std::string colour;
    int amount = 0;
    bool critical = false;
    std::weak_ptr<engine::Node> shown;
  };
  // The sum with that blow; what shows the one before it goes.
  Sum& add(const battle::Unit& over, int amount, std::string_view colour, bool critical, std::int64_t now);

 private:
  std::map<const battle::Unit*, Sum> sums;
};

// Where popups are read. Fighters stand close together; what rises over one gives way to what is still read
// over his neighbours, and stays as near to him as it can.
class PopupPlaces {
 public:
  // The best place for a box whose middle should be there, beside health bars if it can be. Nobody else gets
  // it while the answer is held.
  using Place = std::shared_ptr<const Rect>;
  Place take(Size box, Point middle, const std::vector<Rect>& bars);

 private:
  std::vector<std::weak_ptr<const Rect>> taken;
};

struct Popup {
  std::string text;
  std::string colour;
  bool critical = false;
  std::string style;  // "damage", "heal", "gold" or "text"
  battle::Point over;
  double height = 0;
  bool slight = false;  // damage that hardly counts
};

// A popup ready to be added, which moves and then removes itself; `after` runs last.
NodePtr createPopup(const Popup& popup, PopupPlaces& places, const std::vector<Rect>& bars,
                    std::function<void()> after);

}  // namespace qv::ui
