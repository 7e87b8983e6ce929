/*
 * Finds the entry that handles a request by searching the tables of the themes one after another.
 */
#include "practice/visit.h"

namespace practice {

const RequestKind* findRequest(std::string_view type) {
  for (auto theme : {accountRequests, stageRequests, itemRequests, heroRequests, shopRequests, taskRequests,
                     guildRequests, campRequests, raidRequests, spoilRequests, arenaRequests, crusadeRequests,
                     chatRequests, activityRequests, excavationRequests, robberyRequests, paymentRequests,
                     rankingRequests, developmentRequests}) {
    for (const RequestKind& kind : theme()) {
      // The first match wins. Callers get a pointer into the theme's own table, so that table must
      // outlive the call.
      if (kind.type == type) return &kind;
    }
  }
  return nullptr;
}

}  // namespace practice
