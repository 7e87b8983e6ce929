#include <algorithm>

#include "core/message.h"
#include "practice/visit.h"
#include "tables/parameter.h"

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

}  // namespace practice
