/*
 * Builds a reply with one treasure and its team, feeds it to the excavation data, and measures the
 * window that opens on it.
 */
#include "net/request.h"
#include "player/excavation.h"
#include "screens.h"
#include "screens/mines/team.h"

namespace bench {

// A defence point that five heroes hold, over an empty map.
void mines() {
  setUpAdvancedPlayer();
  qv::Message reply = qv::downmsg("query_excavate_data_reply");
  qv::Message treasure = reply["_excavate"].add();
  treasure["_id"] = 7;
  treasure["_type_id"] = 4;
  treasure["_owner"] = "mine";
  qv::Message team = treasure["_team"].add();
  team["_team_id"] = qv::getUserid();
  for (int hero : {1, 2, 3, 4, 5}) team["_hero_bases"].add(qv::player.getHero(hero)->data);
  qv::excavation::initData(qv::player, reply);
  measureScreen("mines.defence_point", 300, [] {
    auto map = std::make_shared<qv::ui::BaseScene>("map");
    // The point opens as the map is entered, and 7 and the user's id must match the treasure and
    // team filled in above.
    map->registerOnEnterHandler("openPoint", [] { qv::ui::openTeam(7, qv::getUserid()); });
    return map;
  });
}

}  // namespace bench
