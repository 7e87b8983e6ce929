#pragma once

#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "screens/rankings/kinds.h"
#include "ui/basescene.h"
#include "ui/controllers/scrollview.h"

namespace qv::ui::rankings {

// The rankings: on the left what is ranked, in groups that open one at a time; on the right the list, below
// the player's own rank. Another list slides in from the right once the server has sent it.
class RankList : public BaseScene {
 public:
  // Opens with a kind, counted from 1 over all groups.
  explicit RankList(int position);

 private:
  struct TreeButton {
    size_t group = 0;
    std::optional<Kind> kind;  // none: the button of the group itself
    std::shared_ptr<Sprite> button, press;
    std::shared_ptr<Label> label;
  };
  void createTree();
  void addTreeButton(size_t group, std::optional<Kind> kind, const char* name);
  // Shows each button by its state, and in its place.
  void layOutTree();
  void clickTree(const TreeButton& button);

  void doTurnPage();
  void doPushPage(Kind kind);
  void showBoard(Kind kind, const Board& board);
  void initListLayer();
  void pressList(bool pressed);
  void clickRow(size_t place);
  void askForPlayer(std::int64_t userId);

  std::shared_ptr<DragList> tree;
  std::vector<TreeButton> buttons;
  std::optional<Kind> selected;

  std::unique_ptr<PagedGrid> scrollView, leaving;
  NodePtr ownLine;
  Board current;                 // in the list
  std::vector<int> ranks;        // of its rows
  std::map<Kind, Board> boards;  // as they came
  std::optional<Kind> shown;
  std::deque<Kind> operations;  // kinds that were tapped, the oldest first
  bool lockTurnPage = false;    // one is on its way
};

}  // namespace qv::ui::rankings
