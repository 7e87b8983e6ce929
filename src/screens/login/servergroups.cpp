/*
 * Splits a server list into numbered groups and turns such a number, or a saved name, back into a
 * record.
 */
#include "screens/login/servergroups.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"

namespace qv::servergroups {

namespace {
constexpr int groupSize = 10;
}

std::string Group::label() const {
  return fillPatterns("%03d--%03d", {first, last});
}

std::string Group::header() const {
  return "服务器 " + std::to_string(first) + "-" + std::to_string(last);
}

std::vector<Group> groupsOf(int servers) {
  std::vector<Group> groups;
  // With 23 servers this gives 1-10, 11-20 and 21-23, which the reversal puts in front; 0 servers
  // give no group.
  for (int first = 1; first <= servers; first += groupSize)
    groups.push_back({first, std::min(first + groupSize - 1, servers)});
  std::reverse(groups.begin(), groups.end());
  return groups;
}

const ServerRecord& serverOfNumber(const ServerList& list, int number) {
  // In a list of 23, number 1 is index 22 and number 23 is index 0.
  return list.at(list.size() - number);
}

const ServerRecord& lastServer(const ServerList& list, const std::string& name) {
  const ServerRecord* found = findServer(list, name);
  // The fallback needs a list that is not empty.
  return found ? *found : list.front();
}

}  // namespace qv::servergroups
