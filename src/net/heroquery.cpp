#include "net/heroquery.h"

#include <vector>

#include "event/event.h"
#include "net/request.h"
#include "player/player.h"

namespace qv::heroquery {

namespace {

constexpr const char* name = "queryHeroes";

struct GrownHeroes {
  std::vector<int> ids;  // one for each level
};

void ask() {
  std::vector<int> heroes = std::exchange(player.remembered<GrownHeroes>().ids, {});
  if (heroes.empty()) return;
  Message query = upmsg("query_data");
  query["_type"].add("hero");
  for (int hero : heroes) query["_query_heroes"].add(hero);
  send(std::move(query), "query_data");
}

}  // namespace

void load() {
  ListenEvent("heroLevelup", [](const EventArguments& hero) {
    player.remembered<GrownHeroes>().ids.push_back(hero[0].integer());
    // A hero seldom gains one level alone, so the wait begins anew with each.
    CloseTimer(name);
    Timer timer = Timer::Once(2);
    timer.Name = name;
    ListenTimer(timer, ask);
  });
}

}  // namespace qv::heroquery
