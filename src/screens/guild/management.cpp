/*
 * Runs the officers' menu, where applications are decided, the announcement and the entry settings
 * changed, and the guild dissolved. Its pages share one layer, and showPage switches between them.
 * Requests follow one pattern: apply writes the server's answer into the player's guild data, and
 * handler then draws from that data. Settings are changed in the copy called edited and reach the
 * guild after a successful reply, while deciding holds the applications whose answer is still
 * awaited.
 */
#include "screens/guild/management.h"

#include <algorithm>

#include "core/dirtyword.h"
#include "core/localstring.h"
#include "core/text.h"
#include "screens/guild/guildlooks.h"
#include "screens/guild/guildscene.h"
#include "ui/controllers/editbox.h"
#include "ui/dialog.h"
#include "ui/toast.h"

namespace qv::ui::guild {

Management::Management(GuildScene& scene) : GuildTheme(scene) {
  build("guild", "ManagementRes", logic());
}

PanelLogic Management::logic() {
  PanelLogic logic;
  logic.on("changeApply", [this](int) { changeApply(); });
  logic.on("changeAdvertise", [this](int) { changeAdvertise(); });
  logic.on("changeSetting", [this](int) { changeSetting(); });
  logic.on("dismissGuild", [this](int) { dismissGuild(); });
  logic.on("distributeReward", [this](int) { scene.handOut.open(); });
  logic.on("showMemberManager", [this](int) {
    // The member manager is a layer of its own, so this one is closed first.
    showPage("");
    scene.posts.open();
  });
  for (const char* close : {"CloseManager", "closeApplyInfo", "closeAdviceInfo", "closeSettingInfo"})
    logic.leaveBy(close, [this] { showPage(""); });
  logic.onRow("OnGuildApplyClick", [this](ListRow& row, Point point, int) { OnGuildApplyClick(row, point); });
  logic.on("applyAdvice", [this](int) { applyAdvice(); });
  logic.on("applySetting", [this](int) { applySetting(); });
  logic.on("subType", [this](int) { stepType(-1); });
  logic.on("addType", [this](int) { stepType(1); });
  logic.on("subLimit", [this](int) { stepLimit(-1); });
  logic.on("addLimit", [this](int) { stepLimit(1); });
  logic.on("changeIcon", [this](int) {
    scene.icons.choose([this](int icon) {
      // Changes the edited copy; the guild keeps its icon until applySetting succeeds.
      edited.icon = icon;
      showSettings();
    });
  });
  return logic;
}

void Management::showPage(const std::string& page) {
  // Sets the four pages in one pass, so at most one of them is visible.
  for (const char* one : {"managerSelect", "applyInfo", "adviceInfo", "settingInfo"})
    part(one)->setVisible(page == one);
  const auto input = layer("managerLayer").ui.control<EditBox>("sloganInput");
  input->setVisible(page == "adviceInfo");
  page.empty() ? hide("managerLayer") : show("managerLayer");
}

void Management::open() {
  showPage("managerSelect");
}

// Draws from the player's guild data and not from the message, so that data has to be up to date
// before the call.
void Management::showGuild(const Message&) {
  const NodeTable& ui = layer("managerLayer").ui;
  // The rows are made anew with their buttons showing. Emptying the set keeps a request still
  // under way from touching them when it ends.
  deciding.clear();
  const auto list = ui.control<ListView>("applyList");
  list->clear();
  for (const guilds::Member& applier : guilds::own(player).appliers)
    list->addItem({memberHead(applier)}, Value::record({{"playerId", applier.uid}}));
  ui["applyDesc"]->setVisible(list->isEmpty());
  ui["applyTab"]->setVisible(!list->isEmpty());
  refreshCount();
}

void Management::refreshCount() {
  showCount(layer("managerLayer").ui.get<Label>("merberNum"));
}

// --- applications ---

void Management::changeApply() {
  // Opening the applications takes away both marks that point to them.
  scene.page.markManagement(false);
  hideApplyTab();
  showPage("applyInfo");
}

void Management::OnGuildApplyClick(const ListRow& row, Point point) {
  const auto uid = static_cast<std::int64_t>(row.extraData["playerId"].number());
  const auto hits = [&](const char* face) {
    // A hidden button does not count. showDecision hides both at once, so a second click on a
    // decided row sends nothing.
    return row.controllers[face]->visible() && containsPoint(row.controllers[face], point);
  };
  if (hits("refuse")) return decide(uid, false);
  if (!hits("agree")) return;
  // The limit matters for accepting alone; a refusal has been sent off above even when the guild
  // is full.
  if (guilds::own(player).members.size() >= guilds::maxGuildMember)
    return tell("GUILD.THIS_GUILD_HAS_ALREADY_REACHED_THE_MAXIMUM_NUMBERS");
  decide(uid, true);
}

// Shows the outcome at once, before the server has answered, and takes it back if the request
// fails. The uid stays in deciding meanwhile. Success erases it in handler; if it is still there
// in ended, the buttons return. This counts on handler running before ended.
void Management::decide(std::int64_t uid, bool accept) {
  showDecision(uid, accept ? "GUILDCONFIG.APPLICATION_APPROVED" : "GUILD.APPLICATION_DENIED");
  deciding.insert(uid);
  askGuild("_join_confirm", Value::record({{"_type", accept ? "accept" : "reject"}, {"_uid", uid}}),
           {.owner = lifetime,
            .apply =
                [uid](const Reply& reply) {
                  if (reply.result() != "fail")
                    guilds::decide(player, uid, reply.record["_new_man"].record());
                },
            .handler =
                [this, uid](const Reply& reply) {
                  // Leaves the uid in the set on purpose, so that ended puts the buttons back.
                  if (reply.result() == "fail") return;
                  deciding.erase(uid);
                  scene.memberChanged(uid);
                },
            .ended =
                [this, uid](bool) {
                  // erase gives 1 if the uid was still waiting, and 0 if handler took it out or
                  // showGuild emptied the set.
                  if (deciding.erase(uid)) showDecision(uid, nullptr);
                }});
}

// What has become of an application. Without a text it waits for an answer again.
void Management::showDecision(std::int64_t uid, const char* textKey) {
  ListRow* row = rowOf(*layer("managerLayer").ui.control<ListView>("applyList"), uid);
  // The list may have been rebuilt without this applier while the answer was on its way.
  if (!row) return;
  for (const char* face : {"agree", "refuse", "agreeLabel", "refuseLabel"})
    row->controllers[face]->setVisible(!textKey);
  row->controllers["result"]->setVisible(textKey);
  if (textKey) setString(row->controllers.get<Label>("result"), T(LSTR(textKey)));
}

// --- the announcement ---

void Management::changeAdvertise() {
  const NodeTable& ui = layer("managerLayer").ui;
  const auto input = ui.control<EditBox>("sloganInput");
  // Starts from the present announcement, so a text left over from an earlier visit is replaced.
  input->setString(guilds::own(player).slogan);
  input->confirmBy(ui.control("applyAdvice")->node());
  showPage("adviceInfo");
}

void Management::applyAdvice() {
  const std::string slogan = layer("managerLayer").ui.control<EditBox>("sloganInput")->getString();
  // Tested before the page closes, so the player can correct what he wrote.
  if (dirtyword_check(slogan)) return tell("CHAT.CONTAINING_ILLEGAL_TERMS_PLEASE_REENTER");
  showPage("");
  askGuild("_set", Value::record({{"_slogan", slogan}}),
           {.owner = lifetime,
            .apply =
                [slogan](const Reply& reply) {
                  if (reply.success) guilds::own(player).slogan = slogan;
                },
            .handler = [this](const Reply& reply) { onSettingChange(reply); }});
}

// Serves both the announcement and the settings. The summary is drawn from the guild data, so
// apply has to have stored the change by then.
void Management::onSettingChange(const Reply& reply) {
  if (!reply.success) return;
  tell("GUILD.MODIFY_SETTINGS_SUCCESSFULLY");
  scene.page.refreshSummary();
}

// --- the settings ---

void Management::changeSetting() {
  // A fresh copy at each opening drops steps that were made earlier but not sent.
  edited = guilds::own(player).settings;
  showSettings();
  showPage("settingInfo");
}

void Management::showSettings() {
  const NodeTable& ui = layer("managerLayer").ui;
  setGuildIcon(ui["guildIcon"], edited.icon);
  setString(ui.get<Label>("guildType"), joinTypeText(edited.joinType));
  setString(ui.get<Label>("guildLimit"), std::to_string(edited.limit));
}

void Management::stepType(int by) {
  // Stops at the ends instead of going round: from 3 a step up gives 4 and is held at 3, from 1 a
  // step down gives 0 and is held at 1.
  edited.joinType = static_cast<guilds::JoinType>(std::clamp(static_cast<int>(edited.joinType) + by, 1, 3));
  showSettings();
}

void Management::stepLimit(int by) {
  // Held between minLevel and maxLevel in the same way.
  edited.limit = std::clamp(edited.limit + by, guilds::minLevel, guilds::maxLevel);
  showSettings();
}

void Management::applySetting() {
  showPage("");
  askGuild("_set",
           Value::record({{"_avatar", edited.icon},
                          {"_join_type", static_cast<int>(edited.joinType)},
                          {"_join_limit", edited.limit}}),
           {.owner = lifetime,
            .apply =
                [settings = edited](const Reply& reply) {
                  // Stores the copy taken when the request was sent. Steps made in edited while
                  // waiting do not slip in.
                  if (reply.success) guilds::own(player).settings = settings;
                },
            .handler = [this](const Reply& reply) { onSettingChange(reply); }});
}

// --- the end ---

void Management::dismissGuild() {
  // The chairman himself is a member, so a count of 1 is a guild with nobody else in it. This is
  // tested before the post, so in a larger guild everybody gets this message.
  if (guilds::own(player).members.size() > 1)
    return tell("GUILD.THERE_ARE_OTHER_CURRENT_MEMBERS_IN_THIS_GUILD_SO_IT_CAN_NOT_BE_DISBAND");
  if (guilds::ownPost(player) != guilds::Post::chairman) return tell("guild.1.10.016");
  // The request goes out after the player has consented; until then nothing has changed.
  askForConsent(T(LSTR("GUILD.CONFIRM_TO_DISBAND")), lifetime.guard([this] {
    askGuild("_dismiss", Value::table(),
             {.owner = lifetime,
              .apply =
                  [](const Reply& reply) {
                    // Membership is ended in the data first; handler then closes the scene that
                    // showed it.
                    if (reply.success) guilds::leave(player);
                  },
              .handler =
                  [this](const Reply& reply) {
                    if (!reply.success) return;
                    leaveScene(scene);
                    tell("GUILD.DISBAND_GUILD_SUCCESSFULLY");
                  }});
  }));
}

}  // namespace qv::ui::guild
