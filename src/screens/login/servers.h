#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "view/resources.h"

// The game servers among which a player chooses, and the rules by which they are read, shown and preselected.
namespace qv {

struct ServerRecord {
  std::string id;
  std::string name;
  std::string ip;
  std::optional<int> port;
  std::optional<int> state;  // 0 busy, 1 recommended, 2 full
  std::optional<int> order;
  std::optional<int> color;  // in place of the colour of the state
};
using ServerList = std::vector<ServerRecord>;

// The servers that the host named last. They stay for the in-game switch when the sign-in screen has gone.
ServerList& serverListData();

// Reads the host's text, "id_name_ip_port_state_order" joined by ":". An entry with other than six fields
// ends the list before it, and the list is then not `whole`.
struct ParsedServers {
  ServerList list;
  bool whole = true;
};
ParsedServers parseServerString(std::string_view text);

// Reads the fallback file: a JSON list of records with the fields above. A text that is none gives an empty
// list; records without a name or an address are left out.
ServerList parseServerFile(const std::string& text);

// What a state is called and how it is coloured; unknown ones count as recommended.
struct ServerState {
  const char* textKey;
  Color3 color;
};
const ServerState& serverState(std::optional<int> state);
const ServerState& serverStateById(const ServerList& list, const std::string& id);

// The first server of that name, or nullptr.
const ServerRecord* findServer(const ServerList& list, std::string_view name);

// The name of the server to begin with: the one entered last, else the host's choice, else the last of the
// list. "" without servers.
std::string chooseServer(const ServerList& list, const std::string& lastName, const std::string& defaultId);

}  // namespace qv
