#pragma once

#include "core/message.h"
#include "ui/popwindow.h"

namespace qv::ui {

// Who an opponent is: his head, his rank and his defenders. A tap beside it closes it.
class OpponentCard : public PopWindow {
 public:
  // A `ladder_opponent`, as the server describes every player of the ladder.
  explicit OpponentCard(const Message& opponent);

 private:
  void showHeroes(const Message& opponent);
};

void showHeroInfo(const Message& opponent);

// Puts the head of a player into the holder, in gold when he has a VIP level.
void showPlayerHead(const NodePtr& holder, const Message& summary, double scale);

}  // namespace qv::ui
