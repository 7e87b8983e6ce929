#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "battle/engine.h"
#include "core/lifetime.h"
#include "screens/battle/field.h"
#include "screens/battle/popups.h"

namespace qv::ui {

// The numbers and words that rise over the fighters of one wave. It adds up and spreads out what the engine
// tells of them, so that it can be read.
class FloatingTexts {
 public:
  // They rise on that layer, beside the health bars of those figures if they can.
  FloatingTexts(const battle::BattleEngine& fight, std::shared_ptr<Layer> layer,
                const std::vector<std::shared_ptr<FieldFigure>>& figures);

  // Damage shows at once; so does healing or gold, unless another of them has just begun there. A word waits
  // for the next `showWords`. Nothing rises over whoever is not on the screen.
  void add(battle::Unit& over, std::string_view text, std::string_view colour, bool critical,
           std::string_view style);
  // Once a frame. A word for most of a side stands once in their middle.
  void showWords();

 private:
  struct Word {
    battle::Unit* over;
    std::string text, colour;
  };

  void showDamage(battle::Unit& over, int amount, std::string_view colour, bool critical);
  void showInTurn(battle::Unit& over, const Popup& popup);
  NodePtr show(const Popup& popup, std::function<void()> after);
  std::vector<Rect> healthBars() const;

  const battle::BattleEngine& fight;
  const std::shared_ptr<Layer> layer;
  const std::vector<std::shared_ptr<FieldFigure>>& figures;
  PopupSpacing spacing;
  DamageSums sums;
  PopupPlaces places;
  std::vector<Word> words;  // of the present frame
  Lifetime lifetime;
};

}  // namespace qv::ui
