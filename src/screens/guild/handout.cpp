/*
 * Lets the player give pieces away in two steps. The server's answer fills members, damages and
 * pieces anew and lists the pieces by raid; a tap there sets chosen and ranks the members for that
 * piece; a tap on a member asks for consent and sends the gift. Rows of the first list remember a
 * piece's number, rows of the second a uid, and both are looked up in these shared fields without
 * another query.
 */
#include "screens/guild/handout.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"
#include "core/writing.h"
#include "player/guilds.h"
#include "screens/guild/guildlooks.h"
#include "screens/guild/guildscene.h"
#include "tables/items.h"
#include "tables/stages.h"
#include "ui/toast.h"
#include "ui/widget/richtext.h"

namespace qv::ui::guild {

HandOut::HandOut(GuildScene& scene) : GuildTheme(scene) {
  build("guildraids", "handout", logic());
}

PanelLogic HandOut::logic() {
  PanelLogic logic;
  logic.on("distributeItem", [this](int row) { distributeItem(row); });
  logic.on("selectMember", [this](int row) { selectMember(row); });
  logic.leaveBy("closeRewarInfoLayer", [this] { hide("rewardInfoLayer"); });
  logic.leaveBy("closeRewarDetailLayer", [this] { hide("rewardDetailLayer"); });
  return logic;
}

void HandOut::open() {
  askGuild("_drop_info", Value::table(), {.owner = lifetime, .handler = [this](const Reply& reply) {
                                            if (!reply.record.has("_items"))
                                              return showToast(T(LSTR("guild.1.10.049")));
                                            showPieces(reply.record);
                                          }});
}

// --- the pieces ---

void HandOut::showPieces(const Message& info) {
  scene.management.hideAll();
  layer("rewardInfoLayer").ui.control<ListView>("rewardList")->clear();
  members.clear();
  // Piece numbers come from the size of pieces, so the map and the rows that remember them must be
  // emptied together.
  pieces.clear();
  damages.clear();
  for (const Message& member : info["_members"].records()) members.push_back(guilds::readMember(member));
  std::vector<Message> raids = info["_items"].records();
  std::stable_sort(raids.begin(), raids.end(), [](const Message& one, const Message& other) {
    return one["_raid_id"].integer() < other["_raid_id"].integer();
  });
  const auto list = layer("rewardInfoLayer").ui.control<ListView>("rewardList");
  for (const Message& raid : raids) {
    if (!raid.has("_item_info")) continue;
    const int id = raid["_raid_id"].int32();
    for (const Message& damage : raid["_dps_list"].records())
      damages[id][damage["_uid"].integer()] = damage["_dps"].integer();
    // Layout 2 is the caption of a raid, which is given no number; the list has to be back at 0
    // before the pieces are added.
    list->changeItemConfig(2);
    list->addItem({LSTR(raidProfile(id)->name)});
    list->changeItemConfig(0);
    for (const Message& item : raid["_item_info"].records())
      addPiece({item["_item_id"].int32(), id, item["_time_out_end"].integer(), item["_user_id"].integers()});
  }
  show("rewardInfoLayer");
}

void HandOut::addPiece(const Piece& piece) {
  constexpr double longestTime = 188;
  const std::int64_t now = getServerTime();
  // A time of 0 means no end. A piece whose end has come gets neither number nor row.
  if (piece.timeOut != 0 && piece.timeOut <= now) return;
  // With 7500 seconds left h is 2 and m is 5, so the text with hours is taken; below an hour only
  // the minutes are told, 0 in the last one. The max keeps a piece without an end from giving a
  // negative time.
  const ClockTime left = second2hms(std::max<std::int64_t>(0, piece.timeOut - now));
  const std::string time = piece.timeOut == 0 ? ""
                           : left.h > 0       ? T(LSTR("guild.1.10.046"), left.h, left.m)
                                              : T(LSTR("guild.1.10.047"), left.m);
  // Numbers begin at 1, and nothing is taken out of pieces until the next answer, so size plus one
  // is always new.
  const int number = static_cast<int>(pieces.size()) + 1;
  pieces[number] = piece;
  const ListRow& row = layer("rewardInfoLayer")
                           .ui.control<ListView>("rewardList")
                           ->addItem({fillPatterns("<item|%d|0.8>", {piece.item}), time,
                                      T(LSTR("guild.1.10.048"), piece.wantedBy.size())},
                                     number);
  row.controllers.control<RichText>("time")->fitWidth(longestTime);
}

// --- the members ---

void HandOut::distributeItem(int row) {
  if (guilds::own(player).leftDistributeTime < 1) return showToast(T(LSTR("guild.1.10.013")));
  const ListRow* tapped = layer("rewardInfoLayer").ui.control<ListView>("rewardList")->getListData(row);
  if (!tapped || !pieces.contains(tapped->extraData.integer())) return;
  chosen = tapped->extraData.integer();
  const Piece& piece = pieces[chosen];
  Damages& done = damages[piece.raid];
  std::vector<guilds::Member> ranked = members;
  std::stable_sort(ranked.begin(), ranked.end(), [&](const guilds::Member& one, const guilds::Member& other) {
    // Whoever has dealt no damage is entered with 0 by the [] and sinks to the end; equals keep
    // their order.
    return done[one.uid] > done[other.uid];
  });
  // Both steps are stable, so the ranking survives the split. With damages A 300, B 500, C 100 and
  // a piece wanted by A and C, the order is A, C, then B.
  const auto others = std::stable_partition(ranked.begin(), ranked.end(), [&](const guilds::Member& member) {
    return std::count(piece.wantedBy.begin(), piece.wantedBy.end(), member.uid) > 0;
  });
  layer("rewardDetailLayer").ui.control<ListView>("rewardList")->clear();
  if (!piece.wantedBy.empty()) addMembers("guild.1.10.014", {ranked.begin(), others}, done);
  if (others != ranked.end()) addMembers("guild.1.10.015", {others, ranked.end()}, done);
  show("rewardDetailLayer");
}

void HandOut::addMembers(const char* caption, const std::vector<guilds::Member>& group, const Damages& done) {
  const auto list = layer("rewardDetailLayer").ui.control<ListView>("rewardList");
  std::int64_t most = 0;
  // The best of the whole raid is the measure for both groups, so their bars can be compared.
  for (const auto& [uid, damage] : done) most = std::max(most, damage);
  list->changeItemConfig(2);
  list->addItem({T(LSTR(caption))});
  list->changeItemConfig(0);
  for (const guilds::Member& member : group) {
    const auto known = done.find(member.uid);
    const std::int64_t damage = known == done.end() ? 0 : known->second;
    const ListRow& row = list->addItem({member.avatar, std::to_string(member.level), member.name,
                                        formatNumWithComma(static_cast<double>(damage))},
                                       Value::record({{"playerId", member.uid}}));
    const auto bar = row.controllers["percent"];
    // Half of the top damage halves the width: 250 of 500 turns a scale of 0.8 into 0.4. When
    // nobody has dealt damage the scale is 0, which avoids dividing by zero.
    bar->setScale(most > 0 ? bar->scaleX() * double(damage) / double(most) : 0, bar->scaleY());
  }
}

void HandOut::selectMember(int row) {
  const ListRow* tapped = layer("rewardDetailLayer").ui.control<ListView>("rewardList")->getListData(row);
  if (!tapped) return;
  const auto uid = static_cast<std::int64_t>(tapped->extraData["playerId"].number());
  const auto member = std::find_if(members.begin(), members.end(),
                                   [uid](const guilds::Member& one) { return one.uid == uid; });
  const auto item = itemProfile(pieces[chosen].item);
  if (member == members.end() || !item) return;
  // The dialog answers later, so only the uid is kept and not the iterator, which a new showPieces
  // would make invalid.
  askForConsent(T(LSTR("guild.1.10.012"), LSTR(item->name), member->name),
                lifetime.guard([this, uid] { give(uid); }));
}

// One at a time: a hasty second choice would give away another piece.
void HandOut::give(std::int64_t uid) {
  const Piece& piece = pieces[chosen];
  askGuild("_drop_give",
           Value::record({{"_item_id", piece.item},
                          {"_raid_id", piece.raid},
                          {"_user_id", uid},
                          {"_time_out_end", piece.timeOut}}),
           {.owner = lifetime,
            .apply =
                [](const Reply& reply) {
                  // Booked in apply, so that the count is right even if the guild has been closed
                  // by then.
                  if (reply.success) --guilds::own(player).leftDistributeTime;
                },
            .handler =
                [this, number = chosen](const Reply& reply) {
                  if (!reply.success) return showToast(T(LSTR("guild.1.10.051")));
                  showToast(T(LSTR("guild.1.10.050")));
                  hide("rewardDetailLayer");
                  const auto list = layer("rewardInfoLayer").ui.control<ListView>("rewardList");
                  // From the bottom up, so that a removal doesn't move the places still to be
                  // visited.
                  for (int place = list->getListDataNum(); place > 0; --place) {
                    // The number was copied when the gift was sent, as chosen may belong to
                    // another piece by now.
                    if (list->getListData(place)->extraData.integer() == number) list->removeItem(place);
                  }
                  list->dragList->reset();
                },
            .purpose = "handOut"});
}

}  // namespace qv::ui::guild
