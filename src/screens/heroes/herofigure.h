#pragma once

#include <string>

#include "view/resources.h"

namespace qv::ui {

// The moving hero of a screen: he idles, and plays something else when he is tapped or has gained something.
class HeroFigure {
 public:
  explicit HeroFigure(int tid);

  struct Played {
    std::string action;  // empty when the figure knows none
    double duration = 0;
  };
  // Plays that action, or without a name one by chance, never the last one again. He idles when it has ended;
  // only a walk goes on.
  Played change(const std::string& name = "");

  // nullptr for a hero without a figure.
  const std::shared_ptr<AnimationPlayer> puppet;

 private:
  void play(const Played& chosen);

  const std::string cha;  // the key of its actions' lengths
  std::string preActor = "Idle";
  ActionPtr rest;  // leads back to idling
};

}  // namespace qv::ui
