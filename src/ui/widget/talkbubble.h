#pragma once

#include <string>

#include "view/resources.h"

namespace qv::ui {

// What somebody beside it says. The bubble grows with the text, and there is one text at a time.
class TalkBubble {
 public:
  // Its upper left corner stays where it is.
  TalkBubble(const NodePtr& parent, Point corner, double width, double z = 0);

  // Until another text comes.
  void say(const std::string& text);
  // For a moment.
  void speak(const std::string& text);
  void hide();

 private:
  const double width;
  std::shared_ptr<NineSlice> board;
  std::shared_ptr<Label> words;
};

}  // namespace qv::ui
