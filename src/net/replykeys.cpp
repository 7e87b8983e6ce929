/*
 * Builds one matching key from two sides: from a request as it is sent, and from a reply's field
 * and part. Both sides must yield the same string, because open entries are found by comparing
 * keys for equality. Constant tables hold the names that break the usual pattern.
 */
#include "net/replykeys.h"

#include <algorithm>
#include <array>
#include <map>
#include <set>

namespace qv {

namespace {

// Requests whose reply is not called after them.
const std::map<std::string_view, std::string_view> otherNames = {
    {"enter_act_stage", "_enter_stage_reply"},
    {"buy_vitality", "_sync_vitality_reply"},
    {"buy_skill_stren_point", "_sync_skill_stren_reply"},
    {"get_svr_time", "_svr_time"},
    {"query_replay", "_query_replay"},
    {"activity_bigpackage_reward_info", "_activity_bigpackage_reward_reply"},
    {"gm_cmd", "_reset"},
};

// None of these may get an entry in otherNames, since hasParts rebuilds the reply field from the
// plain pattern.
const std::set<std::string_view> modes = {"ladder", "tbc", "excavate", "guild", "chat"};

// Parts of replies that are not called after the part that they answer.
struct PartName {
  std::string_view field, part, request;
};
constexpr std::array<PartName, 7> otherParts = {{
    {"_guild_reply", "_list", "_open_pannel"},
    {"_guild_reply", "_query", "_open_pannel"},
    {"_guild_reply", "_guild_members", "_guild_query_member"},
    {"_ladder_reply", "_apply_oppo", "_apply_opponent"},
    {"_ladder_reply", "_query_rankborad", "_query_rankboard"},
    {"_chat_reply", "_chat_borad_say", "_chat_broad_say"},
    {"_chat_reply", "_chat_blacklist", "_chat_fetch_bl"},
}};

}  // namespace

std::string replyKeyOf(std::string_view type, const Message& request) {
  auto other = otherNames.find(type);
  std::string field =
      other != otherNames.end() ? std::string(other->second) : "_" + std::string(type) + "_reply";
  // With an empty key, send() transmits the request without an entry or a wait.
  if (!modes.contains(type)) return downmsg("down_msg").knows(field) ? field : "";
  std::vector<std::string> parts = request.fieldNames();
  return parts.empty() ? "" : field + "." + parts.front();
}

bool hasParts(std::string_view replyField) {
  return std::any_of(modes.begin(), modes.end(),
                     [&](std::string_view mode) { return replyField == "_" + std::string(mode) + "_reply"; });
}

std::string replyKeyOfPart(std::string_view replyField, std::string_view part) {
  for (const PartName& other : otherParts) {
    // The loop runs on with the new name, so no request name here may also be a part of the same
    // field.
    if (other.field == replyField && other.part == part) part = other.request;
  }
  // The parts of an excavation reply end in "_reply", those of its request do not.
  if (replyField == "_excavate_reply" && part.ends_with("_reply")) part.remove_suffix(6);
  // For example, "_excavate_reply" with "_drop_excavate_reply" gives
  // "_excavate_reply._drop_excavate".
  return std::string(replyField) + "." + std::string(part);
}

}  // namespace qv
