#pragma once

#include <vector>

#include "view/resources.h"

namespace qv::tutorial {

// What should stay in sight while a lesson lies over the screen: words, buttons and icons. It holds them as
// they are when it is made.
class ClearView {
 public:
  ClearView();
  // What a lesson is about matters more than all the rest, and so does the mark around it.
  void addSubject(const Rect& area);
  // How much of them something there would hide: 1 for an icon.
  double hiddenBy(const Rect& area) const;
  double wordsHiddenBy(const Rect& area) const;

 private:
  struct Thing {
    Rect area;
    double worth;
    double lost;  // the surface that may be hidden before nothing is left of it
    bool isText = false;
    double hiddenBy(const Rect& area) const;
  };
  std::vector<Thing> things;
};

}  // namespace qv::tutorial
