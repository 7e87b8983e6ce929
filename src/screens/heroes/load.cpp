/*
 * Registers, under fixed names, the functions that open the hero screens. Each takes what it needs
 * from the arguments by key.
 */
#include "screens/announce/popherocard.h"
#include "screens/heroes/eatexplist.h"
#include "screens/heroes/herodetail.h"
#include "screens/heroes/heropackage.h"
#include "screens/heroes/popherotask.h"
#include "screens/heroes/splitwindow.h"
#include "ui/openscreen.h"

namespace qv::ui {

void loadHeroes() {
  registerScreen("popheroawake",
                 [](const Value& arguments) { openWindow<PopHeroAwake>(arguments["hero"].integer()); });
  registerScreen("popherotask", [](const Value& arguments) { openHeroTask(arguments["hero"].integer()); });
  registerScreen("herosplit", [](const Value&) { openHeroSplit(); });
  registerScreen("eatexp", [](const Value& arguments) { openEatExpList(arguments["item"].integer()); });
  // The roster is a whole scene, so the caller chooses whether it replaces the present one or lies
  // on top of it.
  registerScreen("heroPackage", [](const Value& arguments) {
    auto roster = std::make_shared<HeroPackage>();
    arguments["replace"].flag() ? replaceScene(roster) : pushScene(roster);
  });
  // For a hero the player does not own, nothing opens.
  registerScreen("herodetail", [](const Value& arguments) {
    if (HeroPtr hero = player.getHero(arguments["hero"].integer())) {
      openHeroDetail({.hero = hero, .openMode = arguments["mode"].text()});
    }
  });
}

}  // namespace qv::ui
