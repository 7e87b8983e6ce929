#pragma once

#include <array>
#include <functional>
#include <optional>
#include <vector>

#include "core/message.h"
#include "player/arena.h"
#include "screens/frame/framework.h"

namespace qv::ui {

// The arena: the player's place on the ladder and his defenders, three opponents to fight for theirs, and
// the ways to the ranks, the rules, the latest fights and the shop.
class Arena : public Framework {
 public:
  // With what the server says of it, a `ladder_panel`.
  explicit Arena(const Message& panel);

  void initPanel(const Message& panel);

 private:
  void listenHere();
  void createBoard();
  void createCard(size_t place);
  void onEnterWork();

  void initEnemyList(std::vector<Message> opponents);
  void initDefandHeroList(const std::vector<std::int64_t>& heroes);
  // The rest after a fight, and what the large button offers.
  void updateLastTime();
  void countSeconds(double dt);

  void changeEnemy();
  void resetCD();
  void buyPvpTime();
  // Of what the large button offers, while it does.
  std::optional<int> priceOf(arena::Offer::Kind kind) const;
  void challengeEnemy(size_t place);
  void adjustHero();
  void reqRankData();
  void reqRecordBoard();
  void showRewardInfo();
  void pvpShop();

  using Handler = std::function<void(const Message& reply)>;
  // What the server grants for diamonds is paid, even when the player has left.
  void ask(FieldName part, Handler handler, int price = 0);
  void openPanel();

  NodePtr content;                 // 800 wide, in the middle of the screen
  std::array<NodeTable, 3> cards;  // of the opponents
  std::vector<Message> opponents;
  std::vector<int> defenders;
  arena::Day day;
  arena::Offer offer;
  int currentRank = 0;
  double tick = 0;
  std::optional<EventScope> enteredScope;
  bool hasEntered = false;
};

}  // namespace qv::ui
