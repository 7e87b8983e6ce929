/*
 * Reveals a hero's card in a window of its own and leads the player on by taps. CardReveal
 * supplies the coloured ground, the card with its effects and the ending; the derived classes
 * decide when the card appears and what a tap does. PopHeroCard shows it at once and then goes on
 * to the soul stones or to the new hero window. PopHeroAwake waits for its announcement first.
 * Both end in finish(), which calls the handler and destroys the window.
 */
#include "screens/announce/popherocard.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "screens/announce/announce.h"
#include "screens/announce/announcewindow.h"
#include "tables/units.h"
#include "ui/back.h"
#include "ui/report.h"
#include "ui/widget/herocard.h"
#include "view/look.h"

namespace qv::ui {

namespace {

constexpr Point cardMiddle{400, 240};
constexpr double revealTime = 0.4;

void tell(const char* key) {
  report("popherocard", key);
}

}  // namespace

CardReveal::CardReveal(const std::string& identity, int id, std::function<void()> handler)
    : PopWindow(identity, {.shade = noShade}), id(id), handler(std::move(handler)) {
  auto profile = unitProfile(id);
  // The colour is part of the file name of the ground and later of the card effect. Without a
  // profile, or with an empty colour in it, red is used.
  color = profile && !profile->bgColor.empty() ? profile->bgColor : "red";
  auto background = createSprite(art + "tavern_get_hero_bg_" + color + ".jpg");
  background->setPosition(cardMiddle);
  background->setOpacity(0);
  background->run(engine::fadeIn(revealTime));
  container->addChild(background);
  markWayOut(container);  // a tap anywhere goes on
}

// Ground and light fade in during the first 0.4 seconds, the card from 0.4 to 0.6, and then the
// bubble bursts in. Taps are registered right away, so doClickLayer can run while the card is
// still invisible.
void CardReveal::showCardui(bool fresh) {
  auto light = createSprite(art + "shine.png");
  light->setScale(6);
  light->setPosition(cardMiddle.x, 520);
  light->setOpacity(0);
  light->run(engine::fadeIn(revealTime));
  turnForever(light);
  container->addChild(light, 1);
  ui.set("light", light);

  auto card = readhero::getHeroCard(id, {.fresh = fresh});
  card->setPosition(cardMiddle);
  card->setOpacity(0);
  card->run(engine::sequence({engine::delay(revealTime), engine::fadeIn(0.2), engine::call([this] {
                                auto bubble = createFcaNode("eff_UI_tavern_bubble");
                                bubble->setScale(1.5);
                                bubble->setPosition(cardMiddle);
                                container->addChild(bubble, 3);
                                addFcaOnce(bubble);
                              })}));
  container->addChild(card, 2);
  ui.set("card", card);

  auto effect = createFcaNode("eff_UI_tavern_card_" + color);
  effect->setScale(1.5);
  effect->setPosition(cardMiddle);
  container->addChild(effect, 4);
  addFcaOnce(effect);
  tell("showCardAnim");
  tell("createCardLayer");
  btRegisterClick({.key = "click_layer"}, {.clickHandler = [this](Point) { doClickLayer(); }});
}

// Finds card and light by the names under which showCardui has entered them, so it must run after
// that.
void CardReveal::leaveCard() {
  tell("createGetNewHero");
  for (const char* name : {"card", "light"}) ui[name]->removeFromParent();
}

void CardReveal::finish() {
  // Keeps the window alive until the end of this method, even if the handler drops the last other
  // reference to it.
  auto self = shared_from_this();
  // The handler is taken out of the member before it is called, so a second finish() would find it
  // empty.
  if (auto last = std::exchange(handler, {})) last();
  tell("closeCardLayer");
  destroy({}, true);
}

// --- a hero received ---

PopHeroCard::PopHeroCard(int id, int amount, std::function<void()> handler)
    : CardReveal("popherocard", id, std::move(handler)), amount(amount) {
  showCardui(true);
}

// With an amount of 7, the first tap shows the stones and the second closes the window. With an
// amount of 0 or 1, the first tap opens the new hero window, and further taps are ignored until
// that one calls back.
void PopHeroCard::doClickLayer() {
  if (introducing) return;
  tell("clickCardLayer");
  if (hasShowStone) {
    finish();
  } else if (amount > 1) {
    hasShowStone = true;
    showStonePrompt();
  } else {
    introduceHero();
  }
}

void PopHeroCard::showStonePrompt() {
  tell("createStonePrompt");
  // The card may still be fading in.
  ui["card"]->run(
      engine::easeSineOut(engine::spawn({engine::scaleTo(0.2, 0.8), engine::moveBy(0.2, {0, 20})})));
  auto profile = unitProfile(id);
  // The two lines stand at 62 and 34, below the card. Without a profile the hero counts as one
  // with 1 star.
  double y = 62;
  for (const std::string& text :
       {T(LSTR("POPHEROCARD.YOU_HAVE_ALREADY_HAS_THIS_HERO__D_STAR_CARD_TO_CONVERT_TO__D_SOUL_STONES\\N"),
          profile ? profile->initialStars : 1, amount),
        T(LSTR("POPHEROCARD.SOUL_STONE_CAN_BE_USED_ON_HERO_EVOLUTION"))}) {
    auto label = createLabelTTF(text, 20);
    setLabelStroke(label, {0, 0, 0}, 2);
    label->setPosition(cardMiddle.x, y);
    label->setOpacity(0);
    label->run(engine::fadeIn(0.4));
    container->addChild(label, 5);
    y -= 28;
  }
}

void PopHeroCard::introduceHero() {
  // Set before anything else, so that no later tap can take the card away twice or announce the
  // hero again.
  introducing = true;
  leaveCard();
  // This window stays behind the new one and finishes when that has closed. atOnce is needed
  // because the announcement is part of the one still being shown.
  announce(announcement::GetNewHero{.id = id, .handler = lifetime.guard([this] { finish(); })},
           {.notshade = true, .atOnce = true});
}

// --- a hero awakened ---

PopHeroAwake::PopHeroAwake(int id, std::function<void()> handler)
    : CardReveal("popheroawake", id, std::move(handler)) {
  // The card, and with it the tap handler, comes with the callback. Until then there is just the
  // coloured ground.
  announce(announcement::HeroAwaken{.id = id, .handler = lifetime.guard([this] { showCardui(false); })},
           {.notshade = true, .atOnce = true});
}

void PopHeroAwake::doClickLayer() {
  tell("clickCardLayer");
  leaveCard();
  finish();
}

}  // namespace qv::ui
