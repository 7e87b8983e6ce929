/*
 * Turns what the engine reports over a unit into popups on one layer. `add` sorts by style: damage
 * is summed and shown at once, words are collected until `showWords` merges them, and the rest
 * goes through `showInTurn`. That one asks `spacing` for a slot and a delay, so popups over the
 * same unit follow each other. All of them end in `show`, which passes the health bars along when
 * the popup is made.
 */
#include "screens/battle/floatingtexts.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "screens/battle/unitfigure.h"

namespace qv::ui {

FloatingTexts::FloatingTexts(const battle::BattleEngine& fight, std::shared_ptr<Layer> layer,
                             const std::vector<std::shared_ptr<FieldFigure>>& figures)
    : fight(fight), layer(std::move(layer)), figures(figures) {}

void FloatingTexts::add(battle::Unit& over, std::string_view text, std::string_view colour, bool critical,
                        std::string_view style) {
  const auto* figure = dynamic_cast<const UnitFigure*>(over.actor.get());
  if (!figure) return;
  if (style == "text") {
    words.push_back({&over, std::string(text), std::string(colour)});
  } else if (style == "damage") {
    // The sign is dropped here because `showDamage` puts its own minus before the sum. The text
    // has to begin with a number, or `std::stoi` throws.
    showDamage(over, std::abs(std::stoi(std::string(text))), colour, critical);
  } else {
    showInTurn(over, {std::string(text), std::string(colour), critical, std::string(style),
                      figure->shownPosition(), figure->shownHeight()});
  }
}

NodePtr FloatingTexts::show(const Popup& popup, std::function<void()> after) {
  // Clock, markers and portraits stay readable whatever rises from the field.
  constexpr double behindThem = -2;
  const NodePtr node = createPopup(popup, places, healthBars(), std::move(after));
  layer->addChild(node, behindThem);
  return node;
}

void FloatingTexts::showInTurn(battle::Unit& over, const Popup& popup) {
  const PopupSpacing::Turn turn = spacing.take(over, fight.ticks);
  // The slot is taken now but given back only when the popup has ended, through the callback
  // handed to `show`.
  auto begin = lifetime.guard([this, popup, &over, slot = turn.slot] {
    show(popup, lifetime.guard([this, &over, slot] { spacing.ended(over, slot); }));
  });
  // The delay counts battle ticks, so it is multiplied by the tick's length to get seconds for the
  // layer's action. With none, the popup begins within this call.
  if (turn.delay == 0) return begin();
  layer->run(
      engine::sequence({engine::delay(double(turn.delay) * battle::tick_interval), engine::call(begin)}));
}

void FloatingTexts::showDamage(battle::Unit& over, int amount, std::string_view colour, bool critical) {
  constexpr double slightShare = 0.03;
  const auto& figure = dynamic_cast<const UnitFigure&>(*over.actor);
  DamageSums::Sum& sum = sums.add(over, amount, colour, critical, fight.ticks);
  // The running sum is measured, not the single hit: with 2000 HP, anything below 60 is slight,
  // and further hits added to the same sum can lift it over that.
  const bool slight = sum.amount < slightShare * over.attribs[Attribute::HP];
  sum.shown = show({"-" + std::to_string(sum.amount), sum.colour, sum.critical, "damage",
                    figure.shownPosition(), figure.shownHeight(), slight},
                   [] {});
}

void FloatingTexts::showWords() {
  constexpr int most = 3;
  std::vector<Word> due = std::exchange(words, {});
  while (!due.empty()) {
    // A copy, since the partition and the erase below move the elements of `due` while `alike`
    // still compares with this word.
    const Word word = due.front();
    const auto alike = [&](const Word& other) {
      return other.text == word.text && other.colour == word.colour && other.over->camp == word.over->camp;
    };
    const auto rest = std::stable_partition(due.begin(), due.end(), alike);
    // Three or more equal words on one side become one popup; one or two rise over their own
    // units.
    const bool once = rest - due.begin() >= most;
    std::vector<Popup> popups;
    for (auto one = due.begin(); one != rest; ++one) {
      const auto* figure = dynamic_cast<const UnitFigure*>(one->over->actor.get());
      if (!figure) continue;
      const Popup popup{
          word.text, word.colour, false, "text", figure->shownPosition(), figure->shownHeight()};
      if (once) {
        popups.push_back(popup);
      } else {
        showInTurn(*one->over, popup);
      }
    }
    if (!popups.empty()) {
      Popup middle = popups.front();
      middle.over = {};
      // The mean of the shown positions: x of 100, 200 and 300 gives 200. Height comes from the
      // first popup, and the turn is taken on the first unit of the group.
      for (const Popup& popup : popups)
        middle.over = battle::qvpAdd(middle.over, battle::qvpMult(popup.over, 1.0 / double(popups.size())));
      showInTurn(*word.over, middle);
    }
    due.erase(due.begin(), rest);
  }
}

std::vector<Rect> FloatingTexts::healthBars() const {
  std::vector<Rect> bars;
  for (const auto& figure : figures) {
    const auto* fighter = dynamic_cast<const UnitFigure*>(figure.get());
    if (!fighter) continue;
    if (const auto bar = fighter->barBox()) bars.push_back(*bar);
  }
  return bars;
}

}  // namespace qv::ui
