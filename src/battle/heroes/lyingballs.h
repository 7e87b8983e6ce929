#pragma once

#include "battle/heroes/script.h"

namespace qv::battle::heroes {

// The energy balls that lie on the field for Kael. One vanishes after its time, or is picked and then flies
// into one of his holding slots.
class LyingBalls {
 public:
  explicit LyingBalls(Unit& kael);

  struct Drop {
    Unit& deliverer;
    double lifetime = 6;
    bool isManual = false;   // dropped by his ultimate, which has places of its own
    Skill* skill = nullptr;  // from whose launch point it flies; none: from the deliverer's feet
  };
  // Lets a ball of a random kind fall.
  void deliverRandBall(const Drop& drop);
  // Lets the ball fall that an attack frame of a skill names, if it names one.
  void showBall(Unit& deliverer, const Skill& skill, int eventIndex);

  // Sends a ball on its way to a holding slot.
  void tapBall(int ball, int slot);
  // Picks whatever has lain for a moment, as far as slots are free.
  void autoTapBall();

  void update(double dt);
  void clear() { balls.clear(); }

 private:
  struct Ball {
    int idx;
    std::string_view balltype;
    double duration;        // seconds until it vanishes
    int deliveredSlotIdx;   // its place on the field
    double autoPick = 0.6;  // seconds before it is picked without a player
    double autoGet = 0.25;  // seconds of its flight
    bool startAutoGet = false;
    bool tapped = false;
    int myslotidx = 0;
  };

  void deliverBall(std::string_view kind, const Drop& drop);
  // One tick of a ball; false once it is gone.
  bool updateBall(Ball& ball, double dt);

  Unit& kael;
  std::vector<Ball> balls;
  bool aiMode;  // he picks by himself
};

}  // namespace qv::battle::heroes
