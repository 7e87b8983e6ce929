#pragma once

#include <array>
#include <string_view>

namespace qv::battle {

class Skill;
class Unit;

// The three holding slots of the energy-ball hero. A ball put into one ripens, and once all three are ripe an
// element skill uses them up.
class EnergyBallManager {
 public:
  enum class BallStatus { Empty, Born, Available };
  struct Slot {
    std::string_view ballType;  // "ice", "fire", "lightning"; "" when empty
    BallStatus ballStatus = BallStatus::Empty;
    double ballCDTime = 0;
    double cdTime = 0;
    bool occupied = false;  // a ball is on its way here
    int myslotidx = 0;
    void slotReset();
  };
  // What an element skill needs.
  struct Mix {
    int ice = 0, fire = 0, lightning = 0;
  };

  explicit EnergyBallManager(Unit& unit);

  // The first free slot, or none. With checkOccupied, one that no ball is on its way to.
  Slot* getEmptySlot(bool checkOccupied);
  bool isSlotsFull() const;  // dormant
  bool isSlotsAvailable() const;
  // Puts a ball into the slot of that index, whatever it holds, or into the first free one when it is 0.
  void addEnergyBall(std::string_view ballType, int myslotidx = 0);
  void consumeEnergyBall();
  void update(double dt);
  // The balls held, packed as 2 bits for each kind.
  int getAvailableBalls() const;
  bool canCastSkill(const Mix* required) const;  // dormant
  void clear();

  std::array<Slot, 3> slots;
  double skillCastCDTime = 0;
  // Shows the balls on the field, to be picked. Nothing turns it on so far: three balls in hand would cut the
  // hero's ultimate short.
  bool displayBall = false;

 private:
  static constexpr double slotCD = 0, ballCD = 0, skillCastCD = 0;  // seconds

  Unit& unit;
};

}  // namespace qv::battle
