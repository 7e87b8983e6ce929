#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "core/message.h"

// The crusade's fights, one after another, as the server keeps them, and what the map makes of that. Fights
// and fog gates count from 1.
namespace qv::ui::crusade {

inline constexpr int fights = 15;
inline constexpr int gates = 4, fightsToAGate = 3;

enum class Status { unpassed, passed, rewarded };

class Chain {
 public:
  // From a `tbc_info`, and how many new beginnings the player has a day.
  Chain(const Message& info, int resetsADay);

  // The first fight that is not won yet; beyond the last one when all are.
  int currentStage = 1;
  int leftTime = 0;  // new beginnings left today

  Status status(int fight) const { return stages[static_cast<size_t>(fight - 1)].status; }
  // What the chest of a fight is known to hold.
  const std::vector<Message>& preview(int fight) const {
    return stages[static_cast<size_t>(fight - 1)].rewards;
  }
  void winCurrent();
  void openChest(int fight) { stages[static_cast<size_t>(fight - 1)].status = Status::rewarded; }

  // A fight opens once the chest of the one before has been drawn.
  bool isOpen(int fight) const;
  // Chests beyond the next gate keep their secret.
  bool showsPreview(int fight) const;
  bool isGateOpen(int gate) const { return currentStage > gate * fightsToAGate; }

  // What the player has to do next.
  struct Step {
    int fight = 1;
    bool chest = false;  // open its chest
    bool operator==(const Step&) const = default;
  };
  std::optional<Step> next() const;

  // How far the map goes to the left, and where it stands at first.
  double maxRight() const;
  double startPosition() const;

 private:
  struct Stage {
    Status status = Status::unpassed;
    std::vector<Message> rewards;
  };
  std::array<Stage, fights> stages;
};

}  // namespace qv::ui::crusade
