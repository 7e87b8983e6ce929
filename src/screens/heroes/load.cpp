#include "screens/heroes/load.h"

#include "screens/heroes/herodetail.h"
#include "ui/openscreen.h"

namespace qv::ui::heroes {

void load() {
  registerScreen("herodetail", [](const Value& arguments) {
    if (HeroPtr hero = player.getHero(static_cast<int>(arguments["hero"].integer()))) {
      openHeroDetail({.hero = hero, .openMode = arguments["mode"].text()});
    }
  });
}

}  // namespace qv::ui::heroes
