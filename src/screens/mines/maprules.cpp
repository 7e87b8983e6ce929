/*
 * Turns a treasure's message and the player's excavation data into plain values that a screen can
 * draw: defence points, the point to mark, picture names, the range of page icons and lines of
 * text. A list of points starts in defencePoints, which takes its length from pointsOf, and then
 * goes to markedPoint, which reads the states set there. The texts come together in informationOf,
 * where timeText works out the remaining time and leaves the wording of mining times to
 * miningTime. An empty string stands for a line with nothing to say.
 */
#include "screens/mines/maprules.h"

#include <algorithm>

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"
#include "net/request.h"
#include "player/excavation.h"
#include "screens/mines/defencepoint.h"
#include "tables/treasures.h"
#include "ui/guide.h"

namespace qv::ui::mines {

namespace {

constexpr size_t mostIcons = 5;

bool isMine(const Message& treasure) {
  return treasure["_owner"] == "mine";
}

// The battle state is looked at before ownership, so the countdown of a fight also appears for
// treasures of others. The mining times below it are for the player's own.
std::string timeText(const Message& treasure) {
  const Field state = treasure["_state"];
  const std::int64_t id = treasure["_id"].integer();
  if (state == "battle") {
    if (!treasure.has("_state_end_ts")) return "";
    // An end that has already passed counts as zero, so the countdown does not turn negative.
    const std::int64_t left = std::max<std::int64_t>(treasure["_state_end_ts"].integer() - player.now(), 0);
    return T(LSTR("MAP.AFTER_THE_FIGHTING_ENDED__S"), gethmsCString(left));
  }
  if (!isMine(treasure)) return "";
  if (state == "protect") return T(LSTR("MAP.THIS_TREASURE_IS_ABOUT_TO_FINISH_MINING"));
  if (state != "occupy") return "";
  // The wait before digging is turned into the yield it would have brought, so that miningTime can
  // divide one sum by the speed. With 100 in store, a speed of 2 a minute and 300 seconds to wait,
  // missed is 10, and 110 / 2 gives 55 minutes: 50 of digging and 5 of waiting.
  const double speed = excavation::getProduceSpeed(player, id);
  // As if it dug at once, and had more to dig.
  const double missed = speed * static_cast<double>(excavation::untilProduction(player, id)) / 60;
  return miningTime(excavation::getStorage(player, id) + missed, speed);
}

}  // namespace

// Defence points

// As many as are held already, for a kind that nobody knows.
size_t pointsOf(const Message& treasure) {
  const auto kind = treasureProfile(treasure["_type_id"].int32());
  const size_t points = kind->id ? kind->places : treasure["_team"].size();
  // The lower bound gives a treasure of unknown kind without teams one point still, and the upper
  // one holds for the table's number too.
  return std::clamp<size_t>(points, 1, mostPoints);
}

std::vector<DefencePoint> defencePoints(const Message& treasure, std::int64_t player) {
  const std::vector<Message> teams = treasure["_team"].records();
  const bool defends = std::any_of(teams.begin(), teams.end(), [player](const Message& team) {
    // The parameter hides the global player of the same name here; it is an id to compare with the
    // teams.
    return team["_team_id"].integer() == player;
  });
  std::vector<DefencePoint> points(pointsOf(treasure));
  for (size_t i = 0; i < points.size(); ++i) {
    DefencePoint& point = points[i];
    // Teams fill the points in the order of the message, and teams beyond the number of points are
    // left out. On a treasure of somebody else the points after the last team stay empty, since
    // sending and inviting are for the player's own.
    if (i < teams.size()) {
      point.team = teams[i]["_team_id"].integer();
      point.partner = isMine(treasure) && point.team != player;
      point.state =
          isMine(treasure) || defencepoint::isHeld(teams[i]) ? PointState::held : PointState::finished;
    } else if (isMine(treasure)) {
      point.state = defends ? PointState::invite : PointState::send;
    }
  }
  return points;
}

std::string lessonFor(size_t points) {
  return points > 1 ? "clickExcavatePoint" + std::to_string(points) : "";
}

std::optional<size_t> markedPoint(const Message& treasure, const std::vector<DefencePoint>& points) {
  const bool own = isMine(treasure);
  const std::string lesson = lessonFor(points.size());
  // Small treasures have an empty lesson and pass this test, so their first held point is marked
  // without one.
  if (!own && !lesson.empty() && !canTeach(lesson)) return std::nullopt;
  // On an own treasure the send state exists just while the player has no team there, so the arrow
  // goes once he defends it.
  const PointState wanted = own ? PointState::send : PointState::held;
  const auto found = std::find_if(points.begin(), points.end(),
                                  [wanted](const DefencePoint& point) { return point.state == wanted; });
  if (found == points.end()) return std::nullopt;
  return found - points.begin();
}

// Pictures

std::string yieldOf(int kind) {
  return kind <= 3 ? "diamond" : kind <= 6 ? "gold" : "exp";
}

std::string titleArt(int kind) {
  // Kinds come in threes, one for each size: kind 5 is gold, and (5 - 1) % 3 + 1 makes it size 2.
  return "UI/alpha/HVGA/excavate/excavate_name_" + yieldOf(kind) + "_" + std::to_string((kind - 1) % 3 + 1) +
         ".png";
}

PageRange shownPages(size_t pages, size_t current) {
  if (pages <= mostIcons) return {1, pages};
  // Keeps the current page in the middle except near the ends. Of 7 pages, page 4 gives 2 to 6,
  // page 1 is raised to 3 and gives 1 to 5, and page 7 is lowered to 5 and gives 3 to 7. The
  // bounds are in order because more than five pages are left here.
  const size_t first = std::clamp<size_t>(current, 3, pages - 2) - 2;
  return {first, first + mostIcons - 1};
}

// Information

std::string miningTime(double storage, double speed) {
  if (speed <= 0) return "";
  const double minutes = storage / speed;
  if (minutes <= 1) return T(LSTR("MAP.THIS_TREASURE_IS_ABOUT_TO_FINISH_MINING"));
  // Fractions of a minute are dropped: 150 at a speed of 2 is 75 minutes, so 1 hour and 15
  // minutes.
  const int hours = static_cast<int>(minutes / 60), rest = static_cast<int>(minutes) % 60;
  if (hours == 0) return T(LSTR("MAP.AFTER_MINING_APPROXIMATELY__D_MINUTES"), rest);
  if (rest == 0) return T(LSTR("MAP.AFTER_MINING_APPROXIMATELY__D_HOURS"), hours);
  return T(LSTR("MAP.ABOUT__D_HOURS__D_MINUTES_AFTER_THE_COMPLETION_OF_MINING"), hours, rest);
}

Information informationOf(std::int64_t id) {
  const auto treasure = excavation::getData(player, id);
  if (!treasure) return {};
  Information information{.own = isMine(*treasure), .time = timeText(*treasure)};
  std::optional<std::int64_t> team;
  // For an own treasure the amount and the speed are asked for the player's team; otherwise the
  // team stays unset.
  if (information.own) team = getUserid();
  const double produced = excavation::getProduced(player, id, team);
  if (information.own) {
    information.stockTitle = T(LSTR("MAP.MY_ACCUMULATED_RESOURCES_"));
    information.stock = T("x%d", static_cast<int>(produced));
  } else if ((*treasure)["_owner"] != "monster") {
    information.stockTitle = T(LSTR("MAP.YOU_CAN_PLUNDER_"));
    information.stock = T("x%d", excavation::robbersShare(*excavation::getKind(player, id), produced));
  }
  information.speedTitle =
      T(LSTR(information.own ? "MAP.MY_PRODUCTION_SPEED_" : "EXCAVATEMAP.PRODUCTION_SPEED_"));
  information.speed = defencepoint::speedText(excavation::getProduceSpeed(player, id, team));
  return information;
}

}  // namespace qv::ui::mines
