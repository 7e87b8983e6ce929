/*
 * Offers heroes in a scrolling list and passes the tapped one to the caller's callback.
 * heroesToChoose settles who is listed, createHero builds the icons, and choose checks the hero's
 * state before it accepts him. Icons and their scales are kept by hero id, which is also the
 * list's item number, with 0 for no hit. A canSplit function in the choice turns on the split
 * mode, with taller rows and a line for the time.
 */
#include "screens/choosers/herochooser.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"
#include "player/gamerules.h"
#include "player/readequip.h"
#include "screens/choosers/recallhero.h"
#include "ui/guide.h"
#include "ui/toast.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr double iconLength = 80, longestSplitTime = 94;
constexpr const char* selectStep = "EEselectHero";  // of the lesson in enchanting

// The split mode needs the extra 30 for the time line, which stands 58 below the middle of the
// icon.
double rowStep(const HeroChoice& choice) {
  return choice.canSplit ? 120 : 90;
}

}  // namespace

// A list from the caller replaces the player's own heroes altogether; noShowList is applied to
// either.
std::vector<OfferedHero> heroesToChoose(const HeroChoice& choice, const Player& player) {
  std::vector<OfferedHero> heroes;
  if (choice.heroList) {
    heroes = *choice.heroList;
  } else {
    for (const HeroPtr& hero : orderHeroes(player)) heroes.push_back({hero->tid()});
  }
  std::erase_if(heroes, [&](const OfferedHero& hero) {
    const auto& hidden = choice.noShowList;
    return std::find(hidden.begin(), hidden.end(), hero.id) != hidden.end();
  });
  return heroes;
}

// Both divisions round down, and a past end counts as 0. With 7199 s left it says 1 hour, with
// 1800 s it says 0.
std::string splitTimeLeft(std::int64_t endPoint, std::int64_t now) {
  constexpr std::int64_t hour = 3600;
  const std::int64_t left = std::max<std::int64_t>(0, endPoint - now);
  return left >= oneDay ? T(LSTR("TIME.DAY"), left / oneDay) : T(LSTR("TIME.HOUR"), left / hour);
}

HeroChooser::HeroChooser(const HeroChoice& choice)
    : SelectWindow(choice.explain), choice(choice), heroes(heroesToChoose(choice, player)) {
  draglist->hooks.doPressIn = [this](Point point) {
    const int hero = heroAt(point);
    // Icons are scaled to fit a length of 80, so the press multiplies their own scale, and release
    // restores that instead of 1.
    if (hero) icons[hero]->setScale(scales[hero] * pressedScale);
    return hero;
  };
  const auto release = [this](Point, int hero) { icons[hero]->setScale(scales[hero]); };
  draglist->hooks.cancelPressIn = release;
  draglist->hooks.cancelClickIn = release;
  draglist->hooks.doClickIn = [this](Point point, int hero) {
    if (containsPoint(icons[hero], point)) choose(hero);
  };
  const int count = static_cast<int>(heroes.size());
  draglist->initListHeight(heightOf(count, rowStep(choice)));
  loadByAndBy(count, 5, [this](int place) { createHero(place); });
}

void HeroChooser::createHero(int place) {
  const OfferedHero& hero = heroes[place];
  readhero::HeroIconOptions options{.len = iconLength};
  // Having been split goes before the other states. With withState set, the option is left alone
  // for other heroes.
  if (choice.canSplit && hero.splitTimes > 0) {
    options.state = "splited";
  } else if (!choice.withState) {
    options.state = "idle";
  }
  auto icon = readhero::createIconByID(hero.id, options);
  const Point position = placeOf(place, {200, 370}, rowStep(choice));
  draglist->addItem(icon, position);
  icons[hero.id] = icon;
  scales[hero.id] = icon->scale();
  if (choice.canSplit) addSplitTime(hero, position + Point{0, -58});
  if (readequip::canHeroItemsEnhance(player.getHero(hero.id))) {
    teach(selectStep, {.node = icon, .container = draglist->listLayer});
  }
}

void HeroChooser::addSplitTime(const OfferedHero& hero, Point position) {
  const auto sentence =
      sentenceParts(LSTR("ofhero.1.10.1.002"), {splitTimeLeft(hero.endPoint, player.now())});
  auto line = sentenceRow(sentence, {.size = 20, .words = {255, 218, 128}});
  line->setAnchor(0.5, 0.5);
  shrinkNodeToWidth(line, longestSplitTime);
  draglist->addItem(line, position);
}

int HeroChooser::heroAt(Point point) const {
  for (const auto& [id, icon] : icons) {
    if (containsPoint(icon, point)) return id;
  }
  return 0;
}

void HeroChooser::choose(int id) {
  // The lesson's step ends with the tap itself, even if the hero is refused below.
  endTeach(selectStep);
  // Comes before the other checks, since they read the hero's state through this pointer.
  HeroPtr hero = player.getHero(id);
  if (!hero) return showToast(LSTR("ofhero.1.10.1.003"));
  if (choice.withState && hero->state() == "hire") {
    return showToast(LSTR("HEROSELECT.THE_HERO_HAS_SENT_TO_GUARD_A_CAMP_"));
  }
  if (choice.withState && hero->state() == "mining") {
    return askToRecall(id);
  }
  if (choice.canSplit) {
    // Only the id is known here, so the offered entry is searched for its splitTimes. A hero
    // already split is refused before canSplit is asked.
    const bool gone = std::any_of(heroes.begin(), heroes.end(), [&](const OfferedHero& offered) {
      return offered.id == id && offered.splitTimes > 0;
    });
    if (gone) return showToast(LSTR("ofhero.1.10.1.004"));
    if (!choice.canSplit(id)) return showToast(LSTR("ofhero.1.10.1.005"));
  }
  // The callback may drop the last reference to this window; self keeps it alive until close has
  // returned.
  auto self = shared_from_this();
  if (choice.callback) choice.callback(id);
  close();
}

}  // namespace qv::ui
