/*
 * Shows officers the members in a chosen order and lets them give or take posts and expel. rank
 * rebuilds the list from the player's guild data and stores a uid in each row. Pressing a row
 * copies that member into selected and opens the job menu, whose buttons act on the copy. Changes
 * ask for consent, go to the server, are written into the guild data by apply and then drawn
 * through the scene's memberChanged.
 */
#include "screens/guild/posts.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"
#include "screens/guild/guildlooks.h"
#include "screens/guild/guildscene.h"
#include "ui/toast.h"

namespace qv::ui::guild {

namespace {

// A row shrinks to this while pressed and goes back to 1 on release.
constexpr double pressedPostScale = 0.98;

}  // namespace

// Gives a clock time for a login of today and a number of days for an older one. A lastLogin of 0
// takes the clock form too.
std::string lastLoginText(std::int64_t lastLogin, std::int64_t now) {
  const CalendarTime then = deviceDate(lastLogin);
  const std::int64_t passed = now - lastLogin;
  // Both tests are needed. The day alone would match the 5th of last month with the 5th of this
  // one; the span alone would call 23:00 yesterday today when it is 01:00 now.
  if (lastLogin == 0 || (passed < oneDay && then.day == deviceDate(now).day)) {
    const CalendarTexts texts = time2YMDHMS(then);
    return T(LSTR("guild.1.10.010"), texts.hour, texts.minute);
  }
  // Rounds up to whole days: two hours that cross midnight give 1, exactly one day gives 1, a day
  // and a half gives 2.
  return T(LSTR("guild.1.10.011"), (passed + oneDay - 1) / oneDay);
}

Posts::Posts(GuildScene& scene) : GuildTheme(scene) {
  build("guild", "PostsRes", logic());
}

PanelLogic Posts::logic() {
  PanelLogic logic;
  logic.leaveBy("closeMemberManager", [this] { hide("memberManagerLayer"); });
  logic.on("rankByTime", [this](int) { rank(Order::lastLogin); });
  logic.on("rankByactive", [this](int) { rank(Order::active); });
  logic.on("rankByGuildInstance", [this](int) { rank(Order::raids); });
  logic.on("scaleDownMember", [this](int index) { scaleMember(index, pressedPostScale); });
  logic.on("scaleUpMember", [this](int index) { scaleMember(index, 1); });
  logic.on("onMemberManager", [this](int index) { onMemberManager(index); });
  logic.leaveBy("closeJobChange", [this] { hide("jobChangeLayer"); });
  // The three post buttons differ in the post asked for and in the question; changePost does the
  // rest.
  logic.on("onElder", [this](int) { changePost(guilds::Post::elder, "guild.1.10.017"); });
  logic.on("onDisElder", [this](int) { changePost(guilds::Post::member, "guild.1.10.018"); });
  logic.on("OnPromotion",
           [this](int) { changePost(guilds::Post::chairman, "GUILD.CONFIRM_TO_UPGRADE__S_TO_HOST"); });
  logic.on("OnDischarge", [this](int) { OnDischarge(); });
  return logic;
}

void Posts::open() {
  // Filled before it is shown, and ordered by last login again whatever order was chosen before.
  rank(Order::lastLogin);
  show("memberManagerLayer");
}

void Posts::showGuild(const Message&) {
  showCount(layer("memberManagerLayer").ui.get<Label>("merberNum"));
}

void Posts::rank(Order order) {
  // One number stands for each order, so a single comparison serves all three.
  const auto keyOf = [order](const guilds::Member& member) -> std::int64_t {
    if (order == Order::lastLogin) return member.lastLogin;
    return order == Order::active ? member.active : member.raidFights;
  };
  // A copy, so that sorting leaves the guild's own order alone.
  std::vector<guilds::Member> members = guilds::own(player).members;
  // Highest first, which puts the latest login on top. Equal members keep the guild's order: with
  // 5, 9, 5 the result is 9 and then the two fives as they stood.
  std::stable_sort(
      members.begin(), members.end(),
      [&](const guilds::Member& one, const guilds::Member& other) { return keyOf(one) > keyOf(other); });
  const auto list = layer("memberManagerLayer").ui.control<ListView>("membersList");
  list->clear();
  for (const guilds::Member& member : members) {
    // A last login is told in words against the server's time; the other two orders print the
    // number they sort by.
    const std::string info =
        order == Order::lastLogin
            ? lastLoginText(member.lastLogin, getServerTime())
            : T(LSTR(order == Order::active ? "guild.2.0.0.001" : "guild.2.0.0.002"), keyOf(member));
    const ListRow& row = list->addItem({memberHead(member), info}, Value::record({{"playerId", member.uid}}));
    showJob(row.controllers.get<Label>("job"), member.post);
  }
}

void Posts::scaleMember(int index, double scale) {
  // There may be no row at this index, and then nothing is scaled.
  const ListRow* row = layer("memberManagerLayer").ui.control<ListView>("membersList")->getListData(index);
  if (row) row->controllers["parent"]->setScale(scale);
}

// Brings the count and one row up to date without sorting again.
void Posts::memberChanged(std::int64_t uid) {
  const NodeTable& ui = layer("memberManagerLayer").ui;
  showCount(ui.get<Label>("merberNum"));
  updateRow(*ui.control<ListView>("membersList"), uid);
}

// --- a member's posts ---

void Posts::onMemberManager(int index) {
  const ListRow* row = layer("memberManagerLayer").ui.control<ListView>("membersList")->getListData(index);
  // The row holds just the uid, and the member is looked up anew. He may have left since the list
  // was drawn, which gives nullptr.
  const auto* member =
      row ? guilds::own(player).member(static_cast<std::int64_t>(row->extraData["playerId"].number()))
          : nullptr;
  // The player's own row opens no menu.
  if (!member || member->uid == getUserid()) return;
  // Kept by value, because the questions asked later need the name, the uid and the post.
  selected = *member;
  const NodeTable& ui = layer("jobChangeLayer").ui;
  setString(ui.get<Label>("memberName"), member->name);
  setString(ui.get<Label>("memberLevel"), std::to_string(member->level));
  setMemberIcon(ui["memberIcon"], *member);
  const guilds::Post own = guilds::ownPost(player);
  const bool appoints = guilds::mayAppoint(own), isElder = member->post == guilds::Post::elder;
  // The two buttons take turns. Who may appoint sees disElder for an elder and elder for others;
  // who may not sees elder, greyed out, in both cases.
  ui.control<Button>("disElder")->setVisible(appoints && isElder);
  ui.control<Button>("elder")->setVisible(!appoints || !isElder);
  ui.control<Button>("elder")->enable(appoints);
  ui.control<Button>("promotion")->enable(appoints);
  // A chairman is told why he cannot expel an elder.
  ui.control<Button>("discharge")->enable(appoints || guilds::mayKick(own, member->post));
  show("jobChangeLayer");
}

void Posts::changePost(guilds::Post post, const char* question) {
  if (!guilds::mayAppoint(guilds::ownPost(player))) return showToast(T(LSTR("guild.1.10.016")));
  // The uid is taken along now, so choosing another member later does not change whom the consent
  // is for.
  askForConsent(T(LSTR(question), selected.name), lifetime.guard([this, post, uid = selected.uid] {
    hide("jobChangeLayer");
    askGuild("_set_job", Value::record({{"_uid", uid}, {"_job", guilds::wordOf(post)}}),
             {.owner = lifetime,
              .apply =
                  [=](const Reply& reply) {
                    if (reply.success) guilds::appoint(player, uid, post);
                  },
              .handler =
                  [this, uid](const Reply& reply) {
                    if (!reply.success) return;
                    scene.page.markManagement(false);
                    scene.management.hideApplyTab();
                    scene.memberChanged(uid);
                    // The player's own row is drawn again too, so that it agrees with the guild
                    // data after the change.
                    scene.memberChanged(getUserid());
                    showToast(T(LSTR("GUILD.SUCCESSFUL_OPERATION")));
                  }});
  }));
}

void Posts::OnDischarge() {
  const guilds::Post own = guilds::ownPost(player);
  // Who may appoint but not expel this member is told to take the elder's post away first; others
  // learn that their post does not allow it.
  if (!guilds::mayKick(own, selected.post))
    return tell(guilds::mayAppoint(own) ? "GUILD.DISMISS_THE_ELDER_FIRST" : "guild.1.10.016");
  const char* question =
      "GUILD.DETERMINE_THE__S_KICKED_GUILD_HE_WILL_NOT_BE_ABLE_TO_JOIN_ANY_GUILD_IN_1_HOUR_UNABLE_TO_RETURN_"
      "TO_"
      "THE_ASSOCIATION_WITHIN_48_HOURS";
  askForConsent(T(LSTR(question), selected.name), lifetime.guard([this, uid = selected.uid] {
    hide("jobChangeLayer");
    askGuild("_kick", Value::record({{"_uid", uid}}),
             {.owner = lifetime,
              .apply =
                  [uid](const Reply& reply) {
                    // The member is removed on success alone. handler redraws after a failure as
                    // well, from data that has not changed.
                    if (reply.success) guilds::dismiss(player, uid);
                  },
              .handler = [this, uid](const Reply&) { scene.memberChanged(uid); }});
  }));
}

}  // namespace qv::ui::guild
