/*
 * Draws crests, heads and posts alike for the guild's pages, and finds and updates the rows of
 * members in their lists. The functions keep no state of their own. showCount and updateRow read
 * guilds::own, so the guild has to be brought up to date before they are called.
 */
#include "screens/guild/guildlooks.h"

#include <array>

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/text.h"
#include "ui/dialog.h"
#include "view/headicon.h"

namespace qv::ui::guild {

namespace {

constexpr double headScale = 0.6;
constexpr double looksNameWidth = 116;  // on its plate
constexpr int shields = 24;
constexpr const char* unknownPicture = "UI/ITEM/s72.jpg";

using TypeTexts = std::array<const char*, 4>;
constexpr TypeTexts captions = {"", "GUILDCONFIG.JOIN_IN_INSTANTLY", "GUILDCONFIG.APPLY_TO_JOIN",
                                "GUILDCONFIG.NO_APPLICATION_ALLOWED"};
constexpr TypeTexts settings = {"", "GUILDCONFIG.ALL_PLAYERS_CAN_JOIN", "GUILDCONFIG.NEED_VERIFICATION_FIRST",
                                "GUILDCONFIG.APPLICATION_DENIED"};

// The type's own value is the index and nothing checks it, so a new JoinType needs an entry in
// both arrays.
std::string textOfType(const TypeTexts& texts, guilds::JoinType type) {
  return type == guilds::JoinType::unknown ? "" : T(LSTR(texts[static_cast<size_t>(type)]));
}

}  // namespace

NodePtr guildCrest(int icon) {
  const std::string picture = lookupDataTable("GuildAvatar", "Picture", icon).text();
  auto crest = make<Node>();
  addPicture(crest, picture.empty() ? unknownPicture : picture, {});
  // The 24 shields repeat: icon 5 and icon 29 both stand in shield 5, and icon 24 takes shield 0.
  addPicture(crest, fillPatterns("UI/alpha/HVGA/guild/guild_crest_%d.png", {icon % shields}), {});
  return crest;
}

void setGuildIcon(const Named<Node>& slot, int icon) {
  slot->removeAllChildren();
  slot->addChild(guildCrest(icon));
}

void setMemberIcon(const Named<Node>& place, const guilds::Member& member) {
  place->removeAllChildren();
  const auto head = getHeroIconByID({.id = member.avatar, .vip = member.vip}).node;
  // Without a head the place stays empty, as the old one is gone already.
  if (!head) return;
  head->setScale(headScale);
  place->addChild(head);
}

NodePtr memberHead(const guilds::Member& member) {
  WholeHeadIcon head;
  head.id = member.avatar;
  head.vip = member.vip;
  head.scale = headScale;
  head.name = member.name;
  head.nameWidth = looksNameWidth;
  head.level = member.level;
  return getWholeHeadIcon(head);
}

std::string jobText(guilds::Post post) {
  if (post == guilds::Post::member) return "";
  return T(LSTR(post == guilds::Post::chairman ? "GUILDCONFIG.HOST" : "guild.1.10.003"));
}

void showJob(const Named<Label>& label, guilds::Post post) {
  label->setVisible(post != guilds::Post::member);
  setString(label, jobText(post));
}

void showCount(const std::shared_ptr<Label>& label) {
  setString(label, fillPatterns("%d/%d", {guilds::own(player).members.size(), guilds::maxGuildMember}));
}

ListRow* rowOf(ListView& list, std::int64_t uid) {
  // Places in the list count from 1, so the last one is getListDataNum() itself.
  for (int place = 1; place <= list.getListDataNum(); ++place) {
    ListRow* row = list.getListData(place);
    if (static_cast<std::int64_t>(row->extraData["playerId"].number()) == uid) return row;
  }
  return nullptr;
}

void updateRow(ListView& list, std::int64_t uid) {
  const ListRow* row = rowOf(list, uid);
  if (!row) return;
  // Whoever is still a member keeps his row and gets his post drawn; only a uid that guilds::own
  // no longer knows goes on to the removal.
  if (const auto* member = guilds::own(player).member(uid))
    return showJob(row->controllers.get<Label>("job"), member->post);
  list.removeItem(row->index);
}

void askForConsent(const std::string& question, std::function<void()> agreed) {
  ConfirmInfo info;
  info.text = question;
  info.leftText = T(LSTR("CHATCONFIG.CANCEL"));
  info.rightText = T(LSTR("CHATCONFIG.CONFIRM"));
  // Only the right button carries a handler; cancelling calls nothing of the caller's.
  info.rightHandler = std::move(agreed);
  showConfirmDialog(info);
}

std::string joinTypeCaption(guilds::JoinType type) {
  return textOfType(captions, type);
}
std::string joinTypeText(guilds::JoinType type) {
  return textOfType(settings, type);
}

}  // namespace qv::ui::guild
