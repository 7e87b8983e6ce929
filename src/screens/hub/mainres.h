#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "view/resources.h"

// The map of the hub in numbers: where every building stands, how it looks and where it takes a tap. Points
// are those of the layer that holds the building.
namespace qv::ui::mainres {

// The layers of the map, each drawn over the one before. The campaign floats on an island in the last.
enum class MapLayer { bottom, middle, top, sub };

// When an animation begins anew by itself: after a base time that varies by whole steps, and some more
// rounds.
struct IdleReplay {
  double gap_min = 0;
  double gap_max = 0;
  double loop_gap = 0;
  int loop_times_min = 0;
  int loop_times_max = 0;
};
// Seconds until the next time; the dice answer a whole number in a range.
double drawGap(const IdleReplay& replay, const std::function<int(int low, int high)>& dice);

struct Place {
  std::string key;  // "handbook" is the guild, "volcano" the crusade, "defence" the Time Rift
  std::string res;  // its animation
  Point pos;
  MapLayer layer = MapLayer::top;
  double scale = 1;
  Point touchCenter = {};  // this and all below from `pos`
  double touchRadius = 0;
  std::string title = "";  // a text key
  Point titlePos = {};
  Point lightPos = {};
  Size lightSize = {};
  std::optional<IdleReplay> replay = std::nullopt;
  AnimationKind aniType = AnimationKind::Spine;
  double fcaz = 5;
  std::string summonTitle = "";  // of a merchant whom the player may call
};

// The buildings that take taps, the ones in front first.
const std::vector<Place>& buildings();
// What stands there besides.
const std::vector<Place>& decorations();
// The building of that key, or nullptr.
const Place* building(const std::string& key);

inline const std::string titleres = "UI/alpha/HVGA/main_title_a.png";
inline const std::string titlePressres = "UI/alpha/HVGA/main_title_b.png";
inline const std::string summonTitleres = "UI/alpha/HVGA/main_title_summonsshop_a.png";
inline const std::string summonTitlePressres = "UI/alpha/HVGA/main_title_summonsshop_b.png";

// The ground reaches so far to the left of 0, which is also as far as the map can be pulled to the right.
inline constexpr double offset_x = 212;
// How far the other layers go with the top one.
inline constexpr double sky_coefficient = 0.3;
inline constexpr double sea_coefficient = 0.4;
inline constexpr double verytop_coefficient = 0.9;
// The squared way of a finger that makes a touch a drag.
inline constexpr double drag_mode_judge_range = 50;

inline constexpr Point campaign = {530, -30};  // the island, by its lower left corner
inline constexpr Point mainFog = {600, 0};
inline constexpr Point waterFall = {745, 175};

// Clouds go there and back, for ever.
struct Cloud {
  const char* picture;
  Point position;
  double move_duration;
  Point move_distance;
  double z;
};
inline constexpr Cloud clouds[] = {
    {"main_cloud_4.png", {305, 370}, 6, {0, 5}, -10},
    {"main_cloud_5.png", {195, 385}, 8, {0, 15}, -10},
    {"main_cloud_6.png", {270, 420}, 4, {0, -5}, 0},
};

}  // namespace qv::ui::mainres
