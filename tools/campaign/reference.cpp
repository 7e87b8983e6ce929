#include "tools/campaign/reference.h"

#include <algorithm>

#include "core/datatable.h"

namespace campaign {

using qv::battle::HeroRecord;

namespace {

int starsAt(int level) {
  return level < 20 ? 1 : level < 50 ? 2 : 3;
}

}  // namespace

const std::vector<std::vector<int>> teams = {{1, 2, 30, 17, 12}, {14, 4, 28, 5, 22},  {15, 3, 8, 16, 10},
                                             {23, 11, 19, 7, 6}, {29, 9, 42, 26, 45}, {30, 10, 34, 31, 35}};

HeroRecord referenceHero(int id, int level) {
  HeroRecord hero;
  hero.tid = id;
  hero.level = level;
  hero.stars = starsAt(level);
  auto plans = qv::getDataTable("hero_equip");
  int rank = 1;
  while (rank < 12 && plans->row(id, rank + 1) && plans->row(id, rank + 1)->integer("LvReq") <= level) ++rank;
  hero.rank = rank;
  if (const qv::DataRow* plan = plans->row(id, rank)) {
    for (const qv::ColumnName slot : qv::ColumnNames{"Equip2 ID", "Equip4 ID", "Equip6 ID"}) {
      const qv::DataRow* item = qv::getDataTable("equip")->row(plan->integer(slot));
      if (item && item->integer("Level Requirement") <= level) hero.items.push_back({plan->integer(slot), 0});
    }
  }
  hero.skill_levels.emplace();
  for (int slot = 1; slot <= 4; ++slot) {
    int first = qv::getDataTable("SkillGroup")->row(id, slot)->integer("Init Level");
    hero.skill_levels->push_back(std::max(first, level - 3));
  }
  return hero;
}

std::vector<HeroRecord> referenceTeam(const std::vector<int>& ids, int level) {
  std::vector<HeroRecord> team;
  for (int id : ids) team.push_back(referenceHero(id, std::min(heroLevelCap, level)));
  return team;
}

}  // namespace campaign
