#pragma once

#include "ui/popwindow.h"

namespace qv::ui {

// Reveals the card of a hero that the player has just received. A tap leads on: for a new hero to the
// window with its name, for one that he had already to what became of the card, which are soul stones; then
// the card closes. It is opened through `announce(announcement::PopHeroCard{...})`.
class PopHeroCard : public PopWindow {
 public:
  // An amount above 1 is that of the soul stones. The handler runs once, just before the card goes.
  PopHeroCard(int id, int amount, std::function<void()> handler);

 private:
  void addBackground(const std::string& color);
  void addCard(const std::string& color);
  void doClickLayer();
  void showStonePrompt();
  void introduceHero();
  void finish();

  const int id;
  const int amount;
  std::function<void()> handler;
  bool hasShowStone = false;
  bool introducing = false;
};

}  // namespace qv::ui
