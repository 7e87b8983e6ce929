#pragma once

#include "player/player.h"
#include "screens/heroes/sidepanel.h"
#include "ui/widget/herocard.h"

namespace qv::ui {

// The card of a hero. A tap lays it across the whole screen, another one puts it back.
class CardPanel : public SidePanel {
 public:
  explicit CardPanel(const HeroPtr& hero);

 private:
  void popOut();
  void putBack();
  void turn(double scale, Point place, double degrees, std::function<void()> after);

  std::shared_ptr<engine::ColorLayer> backdrop;  // takes every touch while the card is out
  std::shared_ptr<readhero::HeroCard> card;
  bool isTurning = false;
};

}  // namespace qv::ui
