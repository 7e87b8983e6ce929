/*
 * Shows a hero's card in a side panel and lets it turn on its side to fill the screen. A tap on
 * the card calls popOut, and a touch on the backdrop calls putBack. Both move the card through
 * turn, and isTurning keeps one from starting while the other runs.
 */
#include "screens/heroes/cardpanel.h"

#include "engine/tap.h"
#include "ui/guide.h"

namespace qv::ui {

namespace {

constexpr Point atRest{400, 240};
constexpr Point screenMiddle{400, 240};
constexpr double turnTime = 0.2;
constexpr double screenMargin = 25;
constexpr double frontZ = 20;
constexpr int beforeLessons = -310;  // their fingers lie beneath

}  // namespace

CardPanel::CardPanel(const HeroPtr& hero)
    : SidePanel("herodetailcard", false),
      backdrop(make<engine::ColorLayer>(Color4{0, 0, 0, 255}, Size{1200, 480})),
      card(readhero::getHeroCard(hero->tid())) {
  backdrop->setOpacity(0);
  backdrop->setTouchHandler(
      [this](const engine::Touch& touch) {
        if (touch.phase == TouchPhase::Ended) engine::runTap([this] { putBack(); });
        return true;
      },
      beforeLessons, true);
  // Off while the card rests, or the backdrop would take the taps meant for the card.
  backdrop->setTouchEnabled(false);
  container->addChild(backdrop);
  card->setPosition(atRest);
  container->addChild(card, 1);
  onTap("card", [this] { popOut(); }, {.button = card});
}

void CardPanel::popOut() {
  if (isTurning || isMoving() || isTeaching()) return;
  setZ(frontZ);
  backdrop->setTouchEnabled(true);
  const double aside = container->position().x;
  // The backdrop moves with the container, so the container's offset is taken off. On screen it
  // then reaches from -200 to 1000.
  backdrop->setPosition(-aside - 200, 0);
  const DisplayVertex shown = getDisplayVertex();
  // Turned by 90 degrees, the card's height lies along the screen's width. A width of 800 and a
  // height of 310 give 775 / 310 = 2.5.
  turn((shown.right - shown.left - screenMargin) / card->contentSize().height, screenMiddle - Point{aside, 0},
       -90, [this] { backdrop->setOpacity(255); });
}

void CardPanel::putBack() {
  if (isTurning) return;
  backdrop->setOpacity(0);
  turn(1, atRest, 0, [this] {
    // Touches stay caught until the card is back in its place.
    backdrop->setTouchEnabled(false);
    setZ(1);
  });
}

void CardPanel::turn(double scale, Point place, double degrees, std::function<void()> after) {
  isTurning = true;
  card->run(
      engine::sequence({engine::spawn({engine::scaleTo(turnTime, scale), engine::moveTo(turnTime, place),
                                       engine::rotateTo(turnTime, degrees)}),
                        engine::call([this, after = std::move(after)] {
                          isTurning = false;
                          after();
                        })}));
}

}  // namespace qv::ui
