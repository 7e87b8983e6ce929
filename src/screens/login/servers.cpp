/*
 * Turns the host's joined text or a JSON fallback file into the same kind of records, and answers
 * what is asked of such a list: how a state looks, which server has a name, which one to begin
 * with. A number that is absent, or unreadable in the joined text, stays empty and does not cost
 * the server its place. Lookups take the first match in list order, so a later duplicate is not
 * found.
 */
#include "screens/login/servers.h"

#include <algorithm>
#include <array>
#include <charconv>

#include "core/literal.h"
#include "core/memory.h"
#include "core/text.h"
#include "host/log.h"

namespace qv {

namespace {

constexpr size_t fieldsOfAnEntry = 6;

std::optional<int> readNumber(std::string_view text) {
  int number = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  // The whole text has to be a number: "12a" stops before its end and "" fails at once, and both
  // give nothing.
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return number;
}

std::optional<int> numberOf(const Value& value) {
  if (value.isNil()) return std::nullopt;
  return value.integer();
}

}  // namespace

ServerList& serverListData() {
  return duringGame<ServerList>();
}

ParsedServers parseServerString(std::string_view text) {
  ParsedServers result;
  for (const std::string& entry : SplitEx(text, ":")) {
    const std::vector<std::string> fields = SplitEx(entry, "_");
    if (fields.size() != fieldsOfAnEntry) {
      host::KorvaxLog("error----------------");
      result.whole = false;
      break;
    }
    result.list.push_back({fields[0], fields[1], fields[2], readNumber(fields[3]), readNumber(fields[4]),
                           readNumber(fields[5]), std::nullopt});
  }
  return result;
}

ServerList parseServerFile(const std::string& text) {
  Value records;
  try {
    records = readJson(text);
  } catch (const std::exception& failure) {
    host::KorvaxLog(std::string("the list of servers cannot be read: ") + failure.what());
    return {};
  }
  ServerList list;
  // Records count from 1, and the first gap ends the reading.
  for (int place = 1; !records[place].isNil(); ++place) {
    const Value& record = records[place];
    if (record["name"].text().empty() || record["ip"].text().empty()) continue;
    // The login at the proxy needs an id in any case.
    const std::string id = record["id"].isNil() ? "0" : textOf(record["id"]);
    list.push_back({id, record["name"].text(), record["ip"].text(), numberOf(record["port"]),
                    numberOf(record["state"]), numberOf(record["order"]), numberOf(record["color"])});
  }
  return list;
}

const ServerState& serverState(std::optional<int> state) {
  static const std::array<ServerState, 3> states{{{"SERVERLOGIN.BUSY", {255, 225, 20}},
                                                  {"SERVERLOGIN.RECOMMEND", {20, 255, 59}},
                                                  {"SERVERLOGIN.FULL", {255, 81, 20}}}};
  // An empty state equals neither 0 nor 2, so it takes the middle entry just as an unknown number
  // does.
  return states[state == 0 ? 0 : state == 2 ? 2 : 1];
}

const ServerState& serverStateById(const ServerList& list, const std::string& id) {
  const auto found =
      std::find_if(list.begin(), list.end(), [&](const auto& server) { return server.id == id; });
  return serverState(found == list.end() ? std::nullopt : found->state);
}

const ServerRecord* findServer(const ServerList& list, std::string_view name) {
  const auto found =
      std::find_if(list.begin(), list.end(), [&](const auto& server) { return server.name == name; });
  // The pointer leads into the caller's list and holds only until that list changes or goes.
  return found == list.end() ? nullptr : &*found;
}

std::string chooseServer(const ServerList& list, const std::string& lastName, const std::string& defaultId) {
  if (list.empty()) return "";
  std::string name = lastName;
  // The host's choice counts only without a last name, and an id that is not listed leaves the
  // name empty for the next rule. With servers A, B and C, a last name X that has gone gives A,
  // while no last name and no known id give C.
  if (name.empty() && !defaultId.empty()) {
    const auto found =
        std::find_if(list.begin(), list.end(), [&](const auto& server) { return server.id == defaultId; });
    if (found != list.end()) name = found->name;
  }
  if (name.empty()) name = list.back().name;
  // A server may leave the list.
  if (!name.empty() && !findServer(list, name)) name = list.front().name;
  return name;
}

}  // namespace qv
