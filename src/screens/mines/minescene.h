#pragma once

#include <functional>
#include <string>

#include "screens/mines/minerequests.h"
#include "ui/basescene.h"

namespace qv::ui::mines {

// What the two screens of the mines share: the way back, the history of the defence, the rules, and a search
// that costs gold. What each of them adds stands in the layouts with its name.
class MineScene : public BaseScene {
 public:
  explicit MineScene(const std::string& identity);

  // Shows whether there is news of the defence.
  void refreshHistoryTag();

 protected:
  // Its words light up with it.
  void searchButton(const std::string& name, std::function<void()> clickHandler);
  // What keeps the player from a search tells him so, and the answer is no.
  static bool checkSearchesLeft();
  // Begins a search that the player can pay, after the question if there is one.
  void paySearch(std::function<std::string(int price)> question, std::function<void()> search);
  // The magnifier circles once around its place.
  void lookAround(std::function<void()> ended);
  // Asks the server what is found. Without an answer nobody knows that, nor what the next search costs, so
  // the treasures are asked for again as soon as the line stands.
  void askForTreasure(std::function<void(const SearchResult&)> ended);
  // They are known now.
  virtual void showTreasures() = 0;

 private:
  void catchUp();
  // The price of the next search, in red while the player cannot pay it.
  void refreshCostLabel();

  Point magnifierPlace;
  bool behind = false;  // the server may know more of the treasures
};

}  // namespace qv::ui::mines
