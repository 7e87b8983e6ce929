#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "screens/prepare/prepareinfo.h"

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
  const Member* hired() const;
  int gs() const;  // the power of all

 private:
  size_t placeFor(double range) const;

  std::vector<Member> team;
};

// What becomes of a tap on a hero in the list.
struct PickAnswer {
  enum class Kind { pick, refuse, askToRecall } kind = Kind::pick;
  std::string text = "";
};
PickAnswer checkCondition(const PrepareInfo& info, const Hero& hero);

// Which wounds count in this mode. Those of the crusade stay in the crusade.
std::optional<CarryMode> carryMode(PrepareMode mode);
std::optional<battle::CarriedState> woundsOf(const Hero& hero, PrepareMode mode);
// True for a hero who has fallen earlier.
bool isDead(const PrepareInfo& info, const Hero& hero);

// The lists of the screen, by their tabs.
enum class HeroList { all, front, middle, back, mercenary };
inline constexpr size_t heroLists = 5;
std::array<std::vector<HeroPtr>, heroLists> heroListsOf(const Player& player, const PrepareInfo& info);
// The offers that the mode admits, those that can be hired first.
std::vector<HeroPtr> mercenaryList(const std::vector<HeroPtr>& offers, const PrepareInfo& info);
bool hasMercenaryTab(const Player& player, const PrepareInfo& info);

// The line over a list; "" for none.
std::string listTitle(const PrepareInfo& info, HeroList list, int secondsLeft);

}  // namespace qv::ui
