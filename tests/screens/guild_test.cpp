#include "player/account.h"
#include "player/guilds.h"
#include "screens/guild/guildscene.h"
#include "screens/roomforwords.h"
#include "support/touches.h"

namespace qv::ui::guild {
namespace {

constexpr const char* longName = "MWMWMWMWMW";

Message memberRecord(std::int64_t uid, const char* job, int level) {
  Message member = downmsg("guild_member");
  member["_uid"] = uid;
  member["_job"] = job;
  member["_summary"].makeRecord().set(
      Value::record({{"_name", longName}, {"_level", level}, {"_avatar", 1}, {"_vip", uid % 2}}));
  return member;
}

// The guild of a player with that post.
Message queryOf(const char* job) {
  Message query = downmsg("guild_query");
  Message info = query["_info"].makeRecord();
  info["_summary"].makeRecord().set(Value::record({{"_id", 2001},
                                                   {"_name", longName},
                                                   {"_slogan", "WMWMWM WMWMWM WMWMWM WMWMWM WM"},
                                                   {"_avatar", 7},
                                                   {"_join_type", "verify"},
                                                   {"_join_limit", 20}}));
  info["_members"].add(memberRecord(3, "member", 90));
  info["_members"].add(memberRecord(player.record()["_userid"].integer(), job, 40));
  info["_members"].add(memberRecord(4, "elder", 50));
  info["_members"].add(memberRecord(5, "elder", 60));
  info["_vitality"] = 1234567;
  info["_self_vitality"] = 1234;
  Message applier = info["_appliers"].add();
  applier["_uid"] = 6;
  applier["_user_summary"] = memberRecord(6, "member", 80)["_summary"].record();
  return query;
}

std::shared_ptr<GuildScene> openGuild(const char* job = "chairman") {
  const auto scene = std::make_shared<GuildScene>();
  pushScene(scene);
  scene->showGuild(queryOf(job));
  return scene;
}

class GuildTest : public RoomForWords {};

// Whatever a layer holds under a name for the code, and the function of every control. A new layer adds a
// line.
TEST_F(GuildTest, EveryLayerOpensWithAllItsParts) {
  const std::pair<const char*, std::vector<const char*>> layers[] = {
      {"joinLayer",
       {"uiBg", "buttonBg", "joinGuild", "createGuild", "findGuild", "joinTab", "createTab", "findTab",
        "noJoinGuild", "guildListView", "findListView", "createInput", "input", "guildIcon", "createCost"}},
      {"mainLayer", {"uiBg",       "managerGuild", "herosCamp",    "guildInstance", "worship",   "guildShop",
                     "worshipTag", "managerTag",   "guildIcon",    "name",          "uiGuidId",  "uiMembers",
                     "slogan",     "vitality",     "vitalityInfo", "explain_1",     "explain_2", "explain_3",
                     "explain_4",  "selfVitality", "memberList"}},
      {"memberLayer", {"memberName", "job", "memberIcon", "memberLevel", "worship", "chat"}},
      {"managerLayer",
       {"managerSelect", "applyTab", "applyInfo", "merberNum", "applyDesc", "applyList", "adviceInfo",
        "sloganInput", "settingInfo", "guildIcon", "guildType", "guildLimit"}},
      {"memberManagerLayer", {"merberNum", "membersList", "closeMemberManager"}},
      {"jobChangeLayer",
       {"memberName", "memberIcon", "memberLevel", "elder", "disElder", "promotion", "discharge"}},
      {"iconLayer", {"iconList", "closeIcon"}},
  };
  const auto scene = openGuild();
  std::map<std::string, PanelLayer*> found;
  for (GuildTheme* theme : scene->themes()) {
    for (const LayerElement& element : theme->layers())
      found[element.layerName] = &theme->layer(element.layerName);
  }
  for (const auto& [name, parts] : layers) {
    ASSERT_TRUE(found.contains(name)) << name;
    for (const char* part : parts)
      EXPECT_TRUE(found[name]->ui.entries().contains(part)) << name << " has no " << part;
    found.erase(name);
  }
  for (const auto& [name, layer] : found) ADD_FAILURE() << name << " is not in the list above";
  for (const std::string& line : device.log)
    EXPECT_EQ(line.find("nobody handles"), std::string::npos) << line;
}

}  // namespace
}  // namespace qv::ui::guild
