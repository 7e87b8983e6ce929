#pragma once

#include <string>

#include "screens/story/storytable.h"
#include "ui/nodetable.h"
#include "view/resources.h"

namespace qv::ui {

// A talk between heroes and enemies in a strip at the bottom of the screen, one line at a time. A tap
// anywhere leads on, and so does the back key. A battle beneath it stands still.
class StoryLayer : public engine::ColorLayer {
 public:
  StoryLayer(std::string name, Story story);

  void open();
  void close();

 private:
  void tap();
  void showNext();
  void showSpeaker(const StoryLine& line);
  void place(bool onTheRight);

  const std::string name;
  const Story story;
  size_t next = 0;
  NodeTable ui;
};

// Tells the story of that name over the current screen, and fires "StoryEnd" with the name when it has been
// read. Does nothing when there is none, or when it is told only once and has been.
void showStory(const std::string& name);

// Whether stories are told at all, as they are from each start on.
bool& storiesAreTold();

}  // namespace qv::ui
