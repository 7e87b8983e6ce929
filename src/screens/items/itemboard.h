#pragma once

#include <functional>
#include <optional>
#include <string>

#include "view/resources.h"

namespace qv::ui {

class PopWindow;

// The framed board about one item that several windows share: icon and name, what it gives or does, and how
// many the player has. Its host places `frame` and puts its own buttons on it, below the amount.
class ItemBoard {
 public:
  struct Options {
    // The enchantment of an item that a hero wears: it shows its stars and gains, but no amount.
    std::optional<int> level = std::nullopt;
    bool isBrief = false;  // without what the item gives; the host needs the room
  };
  explicit ItemBoard(int id, const Options& options);
  explicit ItemBoard(int id) : ItemBoard(id, Options()) {}

  int id() const { return item; }
  // Shows another item; the old one fades away.
  void show(int id);
  // Writes the player's amount anew, and answers it.
  int refreshAmount();

  static constexpr Size size{285, 375};
  const std::shared_ptr<Sprite> frame;

 protected:
  std::shared_ptr<Label> amountTitle;

 private:
  void fill();
  void addTitle();
  void addAttributes();
  std::string fragmentFigure() const;

  int item;
  const Options options;
  NodePtr content;
  std::shared_ptr<Label> fragmentAmount;
};

// The button in the corner of the board of a window.
void addCloseButton(PopWindow& window, const ItemBoard& board, std::function<void()> close);

}  // namespace qv::ui
