#pragma once

#include <optional>
#include <string>

#include "player/player.h"
#include "screens/campaign/stageselectres.h"

// The rules of the campaign map: which page each mode shows, how far it goes, and what a stage looks like to
// this player.
namespace qv::ui {

// `guild` shows the raids of the player's guild; their stages stand on the key stages.
enum class MapMode { normal, elite, guild };

// The frame around the map or the details of a stage, and what its title stands on.
struct FrameLook {
  std::string frame, title;
};
FrameLook frameLook(MapMode mode);
// Puts a title, or what it stands on, over the upper edge of the frame. In flat windows the status bar comes
// down, and the title with it.
void putAsTitle(const NodePtr& node);

enum class MarkState { locked, current, passed };
struct MarkLook {
  MarkState type = MarkState::locked;
  std::string res;
  std::string mask;  // pulses under the picture; key stages that are open have one
};
// In normal and in elite mode; `raidmap.h` knows the looks of raid stages.
MarkLook getStageRes(const Player& player, const stageselectres::StageMark& mark, int tag, MapMode mode);

class CampaignMap {
 public:
  explicit CampaignMap(Player& player, MapMode mode = MapMode::normal);

  // Each mode keeps its own page.
  struct Info {
    int progress = 1;  // the next stage to play
    int chapter = 1;   // the page shown, or shown last
    int maxChapter = 1;
  };
  Info normalInfo, eliteInfo;
  Info guildInfo;  // without a progress of its own
  MapMode mode;
  Info& info() {
    return mode == MapMode::elite ? eliteInfo : mode == MapMode::guild ? guildInfo : normalInfo;
  }
  const Info& info() const { return const_cast<CampaignMap*>(this)->info(); }

  // Raid mode turns to the highest chapter within the player's reach that has an open raid.
  void getGuildInstanceChapter();

  // The team level for which the next page waits, when it is missing.
  std::optional<int> nextOpensAt() const;
  // A page forwards (1) or back (-1). `unlockLevel` is the team level that the page needs, when it is
  // missing.
  struct Step {
    bool changed = false;
    std::optional<int> unlockLevel;
  };
  Step doChangeChapter(int direction);

  // The buttons that lead to other pages; nothing when they stay as they are.
  struct Arrows {
    bool previous = false;
    bool next = false;
    bool operator==(const Arrows&) const = default;
  };
  std::optional<Arrows> arrows() const;

  // The last page is shown, and this mode's last stage is won.
  bool isAtTheEnd() const;

  // The player has come back to the map. True when there is a new chapter, which is shown then.
  bool refresh();

 private:
  void getInformation();
  int firstPage() const;
  int nextPage() const;
  int reached() const;  // the chapter of the next stage to play

  Player& player;
};

// Whether the player may open the stage there, and how he is told that he may not.
struct StageChoice {
  int stage = 0;
  std::string refusal;
};
// Nothing for a stage that takes no tap.
bool canPress(const stageselectres::StageMark& mark, MarkState state, MapMode mode);
StageChoice chooseStage(const Player& player, const stageselectres::StageMark& mark, MapMode mode);

// What a tap on a stage that takes none is answered with; empty when there is nothing to say.
std::string whyClosed(const Player& player, const stageselectres::StageMark& mark, MarkState state,
                      MapMode mode);

// Whether a finger that lifts there has moved across the page, which is no tap.
bool isStroke(Point from, Point to);
// A quick stroke: 1 to the next one, -1 to the one before, 0 for none. Times are in seconds.
int swipeDirection(Point from, Point to, double pressed, double released);

}  // namespace qv::ui
