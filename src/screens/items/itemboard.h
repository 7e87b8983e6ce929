#pragma once

#include <optional>
#include <string>

#include "view/resources.h"

namespace qv::ui {

// The framed board about one item that several windows share: icon and name, what it gives or does, and how
// many the player has. Its host places `frame` and puts its own buttons on it, below the amount.
class ItemBoard {
 public:
  // With an enchant level the item is one that a hero wears: it shows its stars and gains, but no amount.
  explicit ItemBoard(int id, std::optional<int> level = std::nullopt);

  int id() const { return item; }
  // Shows another item; the old one fades away.
  void show(int id);
  // Writes the player's amount anew, and answers it.
  int refreshAmount();

  static constexpr Size size{285, 375};
  const std::shared_ptr<Sprite> frame;

 private:
  void fill();
  void addTitle();
  void addAttributes();
  std::string fragmentFigure() const;

  int item;
  const std::optional<int> level;
  NodePtr content;
  std::shared_ptr<Label> amountTitle, fragmentAmount;
};

}  // namespace qv::ui
