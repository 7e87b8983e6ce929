#pragma once

#include "ui/popwindow.h"

namespace qv::ui {

// A hero's card that appears before a ground of the hero's colour. Taps count from then on.
class CardReveal : public PopWindow {
 protected:
  CardReveal(const std::string& identity, int id, std::function<void()> handler);

  // The light and the card; a fresh one shows the hero as he was on his first day.
  void showCardui(bool fresh);
  virtual void doClickLayer() = 0;
  // The hero steps out of the card.
  void leaveCard();
  // The handler runs once, just before the window goes.
  void finish();

  const int id;

 private:
  std::string color;
  std::function<void()> handler;
};

// Reveals the card of a hero that the player has just received. A tap leads on: for a new hero to the
// window with its name, for one that he had already to what became of the card, which are soul stones; then
// the card closes. It is opened through `announce(announcement::PopHeroCard{...})`.
class PopHeroCard : public CardReveal {
 public:
  // An amount above 1 is that of the soul stones.
  PopHeroCard(int id, int amount, std::function<void()> handler);

 private:
  void doClickLayer() override;
  void showStonePrompt();
  void introduceHero();

  const int amount;
  bool hasShowStone = false;
  bool introducing = false;
};

// Reveals the card of a hero who has awakened, once that has been announced. A tap closes it.
class PopHeroAwake : public CardReveal {
 public:
  explicit PopHeroAwake(int id, std::function<void()> handler = {});

 private:
  void doClickLayer() override;
};

}  // namespace qv::ui
