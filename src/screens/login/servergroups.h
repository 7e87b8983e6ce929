#pragma once

#include <string>
#include <vector>

#include "screens/login/servers.h"

// The list of servers in groups of ten. Servers are numbered from the end of the list, so that the oldest
// one, which comes last, is number 1.
namespace qv::servergroups {

struct Group {
  int first = 1;
  int last = 1;

  // Such as "001--010".
  std::string label() const;
  // Such as "1-10" behind its fixed word.
  std::string header() const;
};

// The highest group first.
std::vector<Group> groupsOf(int servers);
const ServerRecord& serverOfNumber(const ServerList& list, int number);
// The server of that name, else the first.
const ServerRecord& lastServer(const ServerList& list, const std::string& name);

}  // namespace qv::servergroups
