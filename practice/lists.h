#pragma once

#include <vector>

#include "core/message.h"

// Lists of records in the players' files.
namespace practice {

// Drops the records for which the condition holds. The others stay in their order, but whoever holds one of
// them has to look it up again.
template <typename Condition>
void removeRecords(qv::Message holder, qv::FieldName list, Condition condition) {
  std::vector<qv::Message> kept;
  for (const qv::Message& record : holder[list].records()) {
    if (!condition(record)) kept.push_back(record.copy());
  }
  if (kept.size() == holder[list].size()) return;
  holder.clear(list);
  for (const qv::Message& record : kept) holder[list].add(record);
}

inline void keepLast(qv::Message holder, qv::FieldName list, size_t most) {
  const size_t size = holder[list].size();
  size_t surplus = size > most ? size - most : 0;
  removeRecords(holder, list, [&](const qv::Message&) { return surplus > 0 && surplus-- > 0; });
}

}  // namespace practice
