#pragma once

#include <memory>
#include <string>
#include <vector>

#include "screens/frame/framework.h"
#include "screens/tavern/tavernboard.h"

namespace qv::ui {

// The tavern sells draws from its boxes, for gold, for diamonds, or for nothing when one has waited long
// enough. It is also where the first lessons lead: while these last, only the button that they point at
// reacts.
class Tavern : public Framework {
 public:
  Tavern();

 private:
  void createBoards();
  void listen(TavernBoard& board, Surface& touches);
  // The magic box is shown to those who have its VIP level, or nearly so.
  void refreshItemLayer();
  void refreshCosts();
  TavernBoard& board(const std::string& box);

  void doClickCheck(const std::string& box);
  void doClickBuy(const std::string& box, bool ten);
  void doDraw(const std::string& box, bool ten);
  void sendDraw(const std::string& box, bool ten, int price);
  void showLoots(const std::string& box, bool ten, const std::vector<std::int64_t>& words);

  // Asks which heroes the magic box holds now. The answer also starts the clocks of all boxes.
  void refreshMagicHeroIcon();
  void showMagicHeroes(const std::vector<std::int64_t>& ids);
  void createMagicHeroDetail(Point point);
  void destroyMagicHeroDetail();

  // Lessons.
  void createFirstTeach();
  void endFirstTeach();
  void liftLimit();
  void teachButton(const std::string& step);
  void teachSingleDraw(const std::string& box);
  // What follows once the player has seen what came out.
  std::function<void()> lessonAfterDraw(const std::string& box, bool ten);
  bool allowsButton(const std::string& box, const std::string& button) const;

  NodePtr boardLayer;
  std::vector<std::unique_ptr<TavernBoard>> boards;
  NodePtr magicHeroCard;
  bool showsCosts = false;     // the server has answered or refused
  std::string teachLimitType;  // the step whose button alone reacts
  std::shared_ptr<Layer> teachLayer;
  Surface teachTouches;
};

}  // namespace qv::ui
