#pragma once

#include <vector>

#include "player/readequip.h"
#include "ui/basescene.h"

namespace qv::ui {

// A book of all the gear that heroes wear, in the order in which the levels of the team open it. The player
// leafs through it by arrows and swipes, and a tap on a thing shows how it is made.
class Handbook : public BaseScene {
 public:
  Handbook();

 private:
  struct Element {
    std::shared_ptr<Sprite> icon;
    int id = 0;
    bool isOpen = false;  // the team's level is high enough
  };

  int pageAmount() const;
  // Shows a spread, or the one at that end of the book.
  void createPage(int page);
  void setPage(int page);
  NodePtr createList(int page);
  Element createIcon(const readequip::HandbookEntry& entry) const;

  void registerSwipe();
  void registerElements();
  void registerArrow(const char* name, int direction);
  void clickElement(const Element& element);

  const std::vector<readequip::HandbookEntry> list;
  NodePtr content, pageLayer;
  std::vector<Element> equipElements;  // of the spread on show
  int pageid = 0;                      // from 1
  bool isChangePage = false;           // the touch that ends now was a swipe
};

}  // namespace qv::ui
