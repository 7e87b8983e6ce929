#include <algorithm>

#include "core/message.h"
#include "player/gamerules.h"
#include "practice/visit.h"
#include "tables/parameter.h"
#include "tables/skillgroups.h"

namespace practice {

const RequestKind* findRequest(std::string_view type) {
  for (auto theme :
       {accountRequests,    stageRequests,   itemRequests,    heroRequests,     shopRequests,
        taskRequests,       guildRequests,   campRequests,    raidRequests,     spoilRequests,
        arenaRequests,      crusadeRequests, chatRequests,    activityRequests, offerRequests,
        excavationRequests, robberyRequests, paymentRequests, rankingRequests,  developmentRequests}) {
    for (const RequestKind& kind : theme()) {
      if (kind.type == type) return &kind;
    }
  }
  return nullptr;
}

std::vector<ItemAmount> itemsWorth(int value, qv::ConsumeType type) {
  std::vector<std::pair<int, int>> worth;
  for (int id : qv::itemsOf(qv::ItemCategory::CONSUMABLES)) {
    auto item = qv::itemProfile(id);
    if (item->consumeType != type) continue;
    worth.emplace_back(type == qv::ConsumeType::EXPERIENCE_PILL ? item->exp : item->enhanceValue, id);
  }
  std::sort(worth.rbegin(), worth.rend());
  std::vector<ItemAmount> items;
  for (auto [each, id] : worth) {
    if (each <= 0 || value < each) continue;
    items.push_back({id, std::min(value / each, qv::parameter::max_item_amount)});
    value %= each;
  }
  return items;
}

void summarize(const Message& hero, Message summary) {
  for (const FieldName field : FieldNames{"_tid", "_level", "_rank", "_stars", "_gs"})
    summary[field] = hero[field].integer();
}

int powerOf(const qv::Hero& hero) {
  double power = 5 + (hero.level() - 1) * hero.powerOfLevel() + (hero.rank() - 1) * 20;
  // A rank keeps what the items gave that were used up for it.
  for (int rank = 1; rank < hero.rank(); ++rank) {
    auto plan = qv::rankPlan(hero.tid(), rank);
    for (int slot = 0; plan && slot < qv::equipSlots; ++slot) {
      if (auto item = qv::itemProfile(plan->items[slot])) power += item->score;
    }
  }
  const std::vector<std::int64_t> skills = hero.skillLevels();
  for (size_t slot = 1; slot <= skills.size(); ++slot) {
    auto skill = qv::skillSlot(hero.tid(), static_cast<int>(slot));
    const std::int64_t first = skill ? skill->initLevel : 1;
    power += 4 * static_cast<double>(std::max<std::int64_t>(skills[slot - 1] - first, 0));
  }
  for (int slot = 1; slot <= qv::equipSlots; ++slot) {
    auto item = qv::itemProfile(hero.getEquipid(slot));
    if (item) power += item->score + item->gainedScore * qv::equipLvFromExp(item->id, hero.getEquipExp(slot));
  }
  return static_cast<int>(power);
}

}  // namespace practice
