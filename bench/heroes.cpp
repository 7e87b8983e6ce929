#include "player/player.h"
#include "screens.h"
#include "screens/heroes/herodetail.h"
#include "screens/heroes/heropackage.h"

namespace bench {

// The roster of a player with every hero, while it fills and while it is scrolled, and the page of a hero
// over it with each of its side panels.
void heroes() {
  using namespace qv::ui;
  setUpAdvancedPlayer();
  measureScreen("heroes.roster", 120, [] { return std::make_shared<HeroPackage>(); });

  auto roster = std::make_shared<HeroPackage>();
  qv::pushScene(roster);
  for (int i = 0; i < 60; ++i) {
    roster->update(1.0 / 60);
    ::engine::director().step(1.0 / 60);
  }
  Scrolled scrolled{*roster};
  measureFrames("heroes.roster_scroll", scrolled, 480);
  for (const char* mode : {"card", "att", "skill", "equip"}) {
    const std::string name = std::string("heroes.page_") + mode;
    const double seconds = secondsOf([&] {
      openHeroDetail({.hero = qv::player.getHero(1), .openMode = mode});
      ::engine::director().step(0);
    });
    report(name + ".create", seconds * 1000, "ms");
    measureFrames(name, *roster, 120);
    getPopWindow("herodetail")->destroy();
  }
  ::engine::director().reset();
}

}  // namespace bench
