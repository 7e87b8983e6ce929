#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ui/nodetable.h"
#include "ui/surface.h"

namespace qv::ui {

// A box of the tavern on its board, of which a window shows one page at a time: above, the chest, what the
// next draw costs and when it will be free; below, the buttons that draw. The magic box has but one, and
// shows the heroes whose soul stones it holds.
class TavernBoard {
 public:
  TavernBoard(const std::string& box, const NodePtr& parent);

  // What its buttons do. A lesson may want one of them alone: "check", "one_buy" or "ten_buy".
  struct Handlers {
    std::function<void()> view;
    std::function<void(bool ten)> draw;
    std::function<bool(const std::string& button)> allows;
  };
  void listen(Surface& touches, const Handlers& handlers);
  // On the window, where its nodes can be seen and touched.
  bool contains(Point point) const;

  void showBuyPage(bool buying);
  // The prices above are shown from the first call on; later ones follow the clock.
  void refresh();
  void refreshFirstDrawAd();

  // Of the magic box: today's heroes, and that of the week.
  void showHeroes(const std::vector<int>& today, int week);
  struct Icon {
    std::shared_ptr<Node> node;
    int hero = 0;
  };
  const std::vector<Icon>& heroIcons() const { return icons; }

  const std::string box;
  NodePtr container;
  NodeTable ui;

 private:
  // Words in the middle, or how long it takes: words and a clock beside them.
  struct CountLine {
    std::shared_ptr<Label> words, suffix, clock;

    void show(bool counting, const std::string& text) const;
  };
  bool isMagic() const { return box == "magic"; }
  void dress();
  CountLine addCountLine(const NodePtr& page, double y) const;
  std::shared_ptr<Label> addPrice(const char* frame, bool ten);
  void addCost();
  void addHeroRow(const char* frame, const std::vector<int>& heroes, double y);

  NodePtr window, scrollBoard, top, buy;
  CountLine countLine, oneCountLine;
  std::shared_ptr<Label> costLabel, cost, nextPrice;
  NodePtr costIcon;
  std::string shown;  // what the lines tell now
  std::vector<Icon> icons;
};

}  // namespace qv::ui
