#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "player/readhero.h"

namespace qv::ui {

// The team that is being put together: up to five heroes in the order in which they will stand, whoever has
// the shortest reach in front. One of them may be hired.
class Lineup {
 public:
  struct Member {
    HeroPtr hero;
    double maxRange = 0;

    int tid() const { return hero->tid(); }
    bool isHired() const { return hero->mercenaryData.has_value(); }
  };
  static constexpr size_t most = 5;

  enum class Refusal { none, full, sameName, onlyOneHired };
  Refusal check(const HeroPtr& hero) const;

  // Puts the hero where his reach belongs, and answers the place, from 0.
  size_t insert(const HeroPtr& hero);
  // Puts him at the end, whatever his reach.
  void append(const HeroPtr& hero);
  // Answers the place that he had; nothing when he is no member.
  std::optional<size_t> remove(int tid);

  const std::vector<Member>& members() const { return team; }
  bool empty() const { return team.empty(); }
  std::optional<size_t> placeOf(int tid) const;
  std::vector<int> tids() const;
  std::vector<int> ownTids() const;       // without who is hired
  std::vector<std::int64_t> ids() const;  // as messages name them
  const Member* hired() const;
  int gs() const;  // the power of all

 private:
  size_t placeFor(double range) const;

  std::vector<Member> team;
};

// A hero's wounds in fights that carry them on; none where everybody comes sound. Those of the crusade stay
// in the crusade.
std::optional<battle::CarriedState> woundsOf(const Hero& hero, std::optional<CarryMode> wounds);
// True for a hero who has fallen earlier.
bool isDead(const Hero& hero, std::optional<CarryMode> wounds);

// The lists of the preparation, by their tabs.
enum class HeroList { all, front, middle, back, mercenary };
inline constexpr size_t heroLists = 5;

}  // namespace qv::ui
