#pragma once

// The fights beside the campaign, measured with reference teams. Each prints what came of them.
namespace campaign {

// The arena, the wild guards, the guild raids and the crusade.
void measureModes(int seeds);
// How often each hero is on the winning side when teams are drawn by lot.
void measureHeroes(int seeds);

}  // namespace campaign
