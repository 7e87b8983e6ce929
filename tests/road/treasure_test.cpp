// The mines: from the hub to a treasure that is found, won, held and lost.
#include "player/account.h"
#include "player/excavation.h"
#include "road.h"

namespace qv {
namespace {

class TreasureRoad : public Road {
 protected:
  void enterMines() {
    enterHub();
    setName(theirs(), "Digger");
    theirs().record()["_level"] = 60;
    theirs().record()["_money"] = 50000;
    theirs().record()["_vitality"]["_current"] = 100;
    for (int hero : {2, 3, 4, 5, 12}) {
      if (!theirs().getHero(hero)) theirs().addHero(hero);
      theirs().getHero(hero)->data["_level"] = 60;
    }
    enterHub();
    drag({700, 200}, {100, 200});
    play(1);
    tap("excavate");
  }
};

TEST_F(TreasureRoad, ASearchLeadsToYield) {
  enterMines();
  arrive("excavatesearch");
  tap("search_button");
  arrive("excavatemap");
  play(2);
  tap("research_button");
  play(2.5);
  look("fog");
  play(5);
  look("found");
}

}  // namespace
}  // namespace qv
