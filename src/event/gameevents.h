#pragma once

namespace qv::gameevents {

// While it is 2, the event "ShowStory" tells its listeners of the new player's story, once.
int& testData();

// Opens the events that the game itself keeps. They sleep until somebody listens, and nobody does yet.
void load();

}  // namespace qv::gameevents
