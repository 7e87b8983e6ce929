/*
 * Draws the main page out of guilds::own and sends taps on to the other themes of the scene.
 * showGuild fills everything; later changes come through the refresh methods and memberChanged,
 * which expect guilds::own to be changed first and don't alter it. A tap on a row goes either
 * straight to worship or to the member's card, and selectMemberId carries the choice from there to
 * the card's buttons.
 */
#include "screens/guild/guildpage.h"

#include "core/localstring.h"
#include "core/text.h"
#include "core/writing.h"
#include "player/shops.h"
#include "screens/chat/chatpanel.h"
#include "screens/guild/guildlooks.h"
#include "screens/guild/guildscene.h"
#include "ui/closedarea.h"
#include "ui/openscreen.h"
#include "ui/widget/richtext.h"
#include "view/app.h"
#include "view/headicon.h"

namespace qv::ui::guild {

namespace {

constexpr double vitalityEnd = 115;
constexpr double chatDelay = 0.1;
// How far above the player somebody has to be before his row offers worship.
constexpr int worshipLevelDif = 1;

}  // namespace

GuildPage::GuildPage(GuildScene& scene) : GuildTheme(scene) {
  build("guild", "GuildRes", logic());
  fixExplain();
}

// The page is built before management, worship, camp and raids, which the scene declares after it,
// so these functions may reach for them when tapped but not while the logic is put together.
PanelLogic GuildPage::logic() {
  PanelLogic logic;
  logic.leaveBy("closeGuildPanel", [this] { leaveScene(scene); });
  logic.on("manageGuild", [this](int) { scene.management.open(); });
  logic.on("worship", [this](int) { scene.worship.open(); });
  logic.on("herosCamp", [this](int) { scene.camp.open(); });
  logic.on("guildInstance", [this](int) { scene.raids.open(); });
  logic.on("guildShop", [this](int) { openShop(); });
  logic.on("showVitalityInfo", [this](int) { part("vitalityInfo")->setVisible(true); });
  logic.on("hideVitalityInfo", [this](int) { part("vitalityInfo")->setVisible(false); });
  logic.onRow("OnMemberClick", [this](ListRow& row, Point point, int) { OnMemberClick(row, point); });
  logic.leaveBy("closeMemberInfo", [this] { hide("memberLayer"); });
  logic.on("OnWorship", [this](int) {
    if (const auto* member = guilds::own(player).member(selectMemberId)) scene.worship.worship(*member);
  });
  logic.on("onChat", [this](int) {
    // The member is looked up again by his id, since he may have left the guild while his card was
    // open.
    const auto* member = guilds::own(player).member(selectMemberId);
    if (!member) return;
    chat::getChatPanel().setTarget(member->uid, member->name);
    chat::getChatPanel().expectPrivateMessage();
    leaveScene(scene);
    // The hub closes the chat when it comes.
    ListenTimer(Timer::Once(chatDelay), whileHere([](const EventArguments&) {
                  if (!chat::getChatPanel().isOpen()) openScreen("chat");
                }));
  });
  return logic;
}

// Stacks the explanations of the vitality from below, as high as their words need.
void GuildPage::fixExplain() {
  const NodeTable& ui = layer("mainLayer").ui;
  constexpr double first = 50, line = 24, gap = 8;
  // If explain_2 is 30 high and explain_1 40, explain_3 stands at 50, explain_4 at 74, explain_2
  // at 90 and explain_1 at 128, and the frame becomes 184 high.
  double top = first;
  for (const char* name : {"explain_3", "explain_4"}) {
    ui.control<RichText>(name)->setPosition({20, top});
    top += line;
  }
  top -= gap;
  for (const char* name : {"explain_2", "explain_1"}) {
    ui[name]->setPosition(20, top);
    top += ui[name]->contentSize().height + gap;
  }
  const auto frame = ui["vitalityInfo"];
  frame->setContentSize({frame->contentSize().width, top + gap});
}

void GuildPage::showGuild(const Message&) {
  refreshVitality();
  refreshSummary();
  // The new day leads here again with the page still open, so the old rows have to go or each
  // member would stand there twice.
  layer("mainLayer").ui.control<ListView>("memberList")->clear();
  for (const guilds::Member& member : guilds::own(player).members) addMember(member);
  refreshCount();
  markManagement(guilds::mayManage(guilds::ownPost(player)) && !guilds::own(player).appliers.empty());
  show("mainLayer");
}

void GuildPage::refreshVitality() {
  const NodeTable& ui = layer("mainLayer").ui;
  const guilds::Guild& guild = guilds::own(player);
  const auto vitality = ui.control<RichText>("vitality");
  vitality->setString(fillPatterns("<artnum|white|%s>", {formatNumWithComma(guild.vitality)}));
  // Right-aligned: x is 115 minus the width, so a number 40 wide starts at 75. The string has to
  // be set before its size is asked.
  vitality->setPosition({vitalityEnd - vitality->getSize().width, vitality->node()->position().y});
  ui.control<RichText>("selfVitality")->setString(T(LSTR("guild.1.10.002"), guild.selfVitality));
}

void GuildPage::refreshSummary() {
  const NodeTable& ui = layer("mainLayer").ui;
  const guilds::Guild& guild = guilds::own(player);
  setString(ui.get<Label>("name"), guild.name);
  setString(ui.get<Label>("uiGuidId"), T(LSTR("GUILDCONFIG.GUILD_ID_")) + std::to_string(guild.id));
  setString(ui.get<Label>("slogan"), guild.slogan.empty()
                                         ? T(LSTR("GUILD.THE_HOST_IS_TOO_LAZY_TO_WRITE_ANYTHING_HERE"))
                                         : guild.slogan);
  setGuildIcon(ui["guildIcon"], guild.settings.icon);
}

void GuildPage::refreshCount() {
  const NodeTable& ui = layer("mainLayer").ui;
  setString(ui.get<Label>("uiMembers"),
            T(LSTR("GUILDCONFIG.MEMBERS_"), guilds::own(player).members.size(), guilds::maxGuildMember));
  // The player's own post may have changed along with the members, so the button is settled here,
  // where memberChanged passes too.
  ui.control<Button>("managerGuild")->setVisible(guilds::mayManage(guilds::ownPost(player)));
}

void GuildPage::addMember(const guilds::Member& member) {
  const ListRow& row = layer("mainLayer")
                           .ui.control<ListView>("memberList")
                           ->addItem({memberHead(member)}, Value::record({{"playerId", member.uid}}));
  const int level = player.getLevel();
  // At level 50 the offer stands for members from 51 on, and for those whom looksUpTo adds; the
  // player himself never gets it.
  const bool worship = member.uid != getUserid() &&
                       (member.level >= level + worshipLevelDif || guilds::looksUpTo(level, member.level));
  row.controllers["worship"]->setVisible(worship);
  row.controllers["worshipLabel"]->setVisible(worship);
  showJob(row.controllers.get<Label>("job"), member.post);
}

void GuildPage::memberChanged(std::int64_t uid) {
  ListView& list = *layer("mainLayer").ui.control<ListView>("memberList");
  const auto* member = guilds::own(player).member(uid);
  // A member without a row has joined and gets one, a member with a row gets his post redrawn, and
  // a row without a member is removed. With neither, the list stays as it is.
  if (member && !rowOf(list, uid)) {
    addMember(*member);
  } else {
    updateRow(list, uid);
  }
  refreshCount();
}

void GuildPage::openShop() {
  if (tellWhyClosed("GuildShop")) return;
  openScreen("shop", Value::record({{"id", guildShop}}));
}

// --- a member ---

void GuildPage::OnMemberClick(const ListRow& row, Point point) {
  const auto* member =
      guilds::own(player).member(static_cast<std::int64_t>(row.extraData["playerId"].number()));
  if (!member || member->uid == getUserid()) return;
  selectMemberId = member->uid;
  const auto worship = row.controllers["worship"];
  // The tap is reported for the row, so the point decides whether the button was meant; a hidden
  // button doesn't count, and the tap opens the card.
  if (worship->visible() && containsPoint(worship, point)) return scene.worship.worship(*member);
  showMember(*member);
}

void GuildPage::showMember(const guilds::Member& member) {
  const NodeTable& ui = layer("memberLayer").ui;
  showJob(ui.get<Label>("job"), member.post);
  setString(ui.get<Label>("memberName"), member.name);
  setString(ui.get<Label>("memberLevel"), std::to_string(member.level));
  setMemberIcon(ui["memberIcon"], member);
  show("memberLayer");
}

}  // namespace qv::ui::guild
