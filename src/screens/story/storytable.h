#pragma once

#include <string>
#include <vector>

#include "battle/engine.h"

namespace qv {

// One line of a story and who says it: a fighter of the running battle, or the picture and name given here
// when there is none.
struct StoryLine {
  bool onTheRight = false;
  std::string text;  // text keys
  std::string name;
  std::string icon;
  int playIndex = 0;     // among the player's living heroes, from 1
  int monsterIndex = 0;  // in the wave, from 1; counts only without the other
};

struct Story {
  std::vector<StoryLine> lines;
  bool showOnce = false;  // on one device, whoever plays there
};

// Without lines when there is none of that name.
Story findStory(const std::string& name);

// Who says the line in that battle; nullptr when nobody there does. Of a team with fewer heroes the last one
// speaks, and a hero who also speaks for the enemies leaves the word to another one.
const battle::Unit* speakerOf(const Story& story, const StoryLine& line, const battle::BattleEngine& fight);

}  // namespace qv
