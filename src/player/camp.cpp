/*
 * Works out the camp's limits from data tables: places by VIP level, and the shortest stay.
 */
#include "player/camp.h"

#include "core/datatable.h"

namespace qv::guilds {

int campPlaces(const Player& player) {
  return lookupDataTable("VIP", "Guild Hero Dispatch Limit", player.vipLevel()).integer();
}

// With a minimum of 1800, a hero stationed at 1000 has 800 left at 2000.
std::int64_t untilRecall(std::int64_t stationed, std::int64_t now) {
  return stationed + lookupDataTable("GuildHirePrice", "Min Legal Recall Duration", 1).integer() - now;
}

}  // namespace qv::guilds
