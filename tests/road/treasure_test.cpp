// The mines, by taps alone: a treasure is found, won and dug up, and one is lost to robbers and won back.
#include "net/request.h"
#include "player/account.h"
#include "player/digest.h"
#include "player/excavation.h"
#include "road.h"

namespace qv {
namespace {

class TreasureRoad : public Road {
 protected:
  // The player has six heroes, of whom five are strong enough for any guards.
  void raise(int level) {
    for (int hero : {1, 2, 3, 4, 5, 6}) {
      if (!theirs().getHero(hero)) theirs().addHero(hero);
      Message& data = theirs().getHero(hero)->data;
      data["_level"] = level;
      data["_rank"] = level / 10 + 1;
      data["_stars"] = std::max(level / 16, 1);
    }
    theirs().record()["_vitality"]["_current"] = 100;
  }
  void enterMines() {
    enterHub();
    drag({700, 200}, {100, 200});
    play(1);
    tap("excavate");
  }
  void winTreasure() {
    enterHub();
    setName(theirs(), "Digger");
    theirs().record()["_level"] = 60;
    theirs().record()["_money"] = 100000;
    raise(80);
    enterMines();
    arrive("excavatesearch");
    tap("search_button");
    tap("search_button");
    arrive("excavatemap");
    play(3);
    look("found");
    EXPECT_EQ(theirs().money(), 99000) << "a hasty player pays once";
    beatDefenders();
  }
  // One point after the other, each with the wounds of the last.
  void beatDefenders() {
    const std::int64_t id = excavation::getData().front()["_id"].integer();
    const size_t points = excavation::getData().front()["_team"].size();
    for (size_t point = 1; point <= points; ++point) {
      EXPECT_NE(excavation::getTagType(id), excavation::Tag::mine);
      tap("defense_point_" + std::to_string(point));
      play(0.5);
      tap("go_battle_button");
      arrive("battlePrepare");
      if (point == 1) {
        for (int hero : {1, 2, 3, 4, 5}) tap("hero" + std::to_string(hero));
      }
      play(0.5);
      tap("go");
      fightUntil("stagedone", 300);
      play(8);
      tap("next");
      arrive("excavatemap");
    }
    EXPECT_EQ(excavation::getTagType(id), excavation::Tag::mine);
    compare();
  }
  void compare() {
    theirs().refreshVitality();
    EXPECT_EQ(tomd5(theirs()), tomd5(player));
    EXPECT_EQ(theirs().money(), player.money());
    EXPECT_EQ(theirs().rmb(), player.rmb());
    EXPECT_EQ(theirs().equip_qunty(), player.equip_qunty());
    EXPECT_EQ(theirs().getVitality(), player.getVitality());
    for (const HeroPtr& hero : player.ownHeroes())
      EXPECT_EQ(hero->state(), theirs().getHero(hero->tid())->state()) << hero->tid();
  }
};

TEST_F(TreasureRoad, LeadsFromASearchToTheYield) {
  winTreasure();
  play(1);
  look("notice");
}

}  // namespace
}  // namespace qv
