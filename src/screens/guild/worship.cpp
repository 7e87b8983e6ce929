/*
 * Runs the guild's worship windows: one holds the gold that others' bows have brought the player,
 * one offers three ways to bow to a member, and one shows the vitality gained. showGuild sets
 * today's count and the waiting mark from the server's query. A bow runs from worship through
 * showKinds to a button, then through pay to ask, with the member's uid kept in chosen on the way.
 * Both requests book into the player's record in one callback and change the windows in another.
 */
#include "screens/guild/worship.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "core/writing.h"
#include "screens/announce/announce.h"
#include "screens/guild/guildscene.h"
#include "ui/payment.h"
#include "ui/toast.h"

namespace qv::ui::guild {

using guilds::WorshipKind;

namespace {

// The kinds are counted from 1 and cast to WorshipKind, and the same number goes to the server as
// the id.
constexpr int kinds = 3;
// Where the cards of the kinds stand on their board, and how far the first ones move when the last one is
// hidden.
constexpr double firstCard = 100, cardStep = 150, cardShift = 50;

// Only gold and diamonds are booked; a record of another type is passed over.
void bookRewards(const Message& reply) {
  for (const Message& reward : reply["_rewards"].records()) {
    const std::int64_t amount = reward["_param1"].integer();
    if (reward["_type"] == "gold") player.addMoney(amount);
    if (reward["_type"] == "diamond") player.addrmb(amount);
  }
}

// A free bow meets neither price branch and only adds vitality. Gold is spent by adding a negative
// amount.
void bookWorship(WorshipKind kind, const guilds::WorshipOffer& offer) {
  player.addVitality(offer.vitality);
  if (kind == WorshipKind::gold) player.addMoney(-offer.price);
  if (kind == WorshipKind::diamonds) player.subrmb(offer.price);
}

}  // namespace

Worship::Worship(GuildScene& scene) : GuildTheme(scene) {
  build("guildworship", "WorshipRes", logic());
}

PanelLogic Worship::logic() {
  PanelLogic logic;
  logic.leaveBy("closeWorshInfo", [this] { hide("worshihInfoLayer"); });
  logic.on("reqWorshReward", [this](int) { reqWorshReward(); });
  logic.on("freeWorship", [this](int) { pay(WorshipKind::free); });
  logic.on("goldWorship", [this](int) { pay(WorshipKind::gold); });
  // Diamonds go through rmbWorship first, because they need a VIP level; the other two kinds are
  // paid for directly.
  logic.on("rmbWorship", [this](int) { rmbWorship(); });
  logic.leaveBy("closeWorshipType", [this] { hide("worshihTypeLayer"); });
  logic.leaveBy("conformWorshipReward", [this] { hide("worshipRewardLayer"); });
  return logic;
}

// --- being worshipped ---

void Worship::showGuild(const Message& query) {
  const Field record = query["_worship"];
  timesToday = record["_use_times"].int32();
  showTimes();
  // Several records may carry gold, so they are summed: 300 and 200 show as 500. Diamonds are left
  // out of this label.
  std::int64_t gold = 0;
  for (const Message& reward : record["_rewards"].records()) {
    if (reward["_type"] == "gold") gold += reward["_param1"].integer();
  }
  setString(layer("worshihInfoLayer").ui.get<Label>("worshTime"), formatNumWithComma(gold));
  // Any record makes the rewards wait, even when the gold label reads 0.
  markRewards(record["_rewards"].size() > 0);
}

void Worship::showTimes() {
  const int all = guilds::worshipsADay(player);
  // Held at zero, in case more bows were used than the limit now allows: 4 used of 3 shows "0/3".
  setString(layer("worshihInfoLayer").ui.get<Label>("leftTime"),
            fillPatterns("%d/%d", {std::max(0, all - timesToday), all}));
}

// Keeps the flag, the mark on the page and the tag in the window in step; change them through
// here.
void Worship::markRewards(bool wait) {
  rewardsWait = wait;
  scene.page.markWorship(wait);
  layer("worshihInfoLayer").ui["getRewardTag"]->setVisible(wait);
}

void Worship::open() {
  // Looking is enough to clear the mark on the page. rewardsWait stays as it is, so the rewards
  // can still be taken.
  scene.page.markWorship(false);
  show("worshihInfoLayer");
}

void Worship::reqWorshReward() {
  if (!rewardsWait) return showToast(T(LSTR("GUILD.CURRENTLY_NO_AVAILABLE_REWARDS")));
  // Cleared before the request goes out, so a second tap meets the toast above instead of sending
  // another request.
  markRewards(false);
  askGuild("_worship_withdraw", Value::table(),
           {.owner = lifetime,
            .apply = [](const Reply& reply) { bookRewards(reply.record); },
            .handler = [this](const Reply& reply) { takeRewards(reply.record); }});
}

// Only shows what came, since bookRewards does the booking. Each gold or diamond record gets its
// own entry, and without any the window stays as it is.
void Worship::takeRewards(const Message& reply) {
  announcement::GetProp gained{.title = T(LSTR("GUILDCONFIG.WORSHIPMENT_AWARDS"))};
  for (const Message& reward : reply["_rewards"].records()) {
    const int amount = reward["_param1"].int32();
    if (reward["_type"] == "gold")
      gained.items.push_back({.type = "Gold", .amount = amount, .title = T(LSTR("GUILD.GAIN_GOLD_"))});
    if (reward["_type"] == "diamond")
      gained.items.push_back({.type = "Diamond", .amount = amount, .title = T(LSTR("GUILD.GAIN_DIAMOND_"))});
  }
  if (gained.items.empty()) return;
  setString(layer("worshihInfoLayer").ui.get<Label>("worshTime"), "0");
  announce(gained);
}

// --- worshipping ---

void Worship::worship(const guilds::Member& member) {
  // Both checks come before anything is stored or hidden, so a refused bow leaves the member
  // window open.
  if (timesToday >= guilds::worshipsADay(player))
    return showToast(T(LSTR("GUILD.WORSHIPMENT_TIMES_HAVE_ALREADY_BEEN_USED_UP_FOR_TODAY")));
  if (!guilds::looksUpTo(player.getLevel(), member.level))
    return showToast(T(LSTR("GUILD.YOU_CAN_ONLY_WORSHIP_5_LEVEL_HIGHER_PLAYER_THAN_YOURS")));
  // Only the uid is kept; the name is looked up again when the question is asked.
  chosen = member.uid;
  scene.page.hide("memberLayer");
  showKinds();
}

void Worship::showKinds() {
  const NodeTable& ui = layer("worshihTypeLayer").ui;
  const bool all = guilds::seesDiamondWorship(player);
  for (int kind = 1; kind <= kinds; ++kind) {
    const std::string number = std::to_string(kind);
    const int vitality = guilds::worshipOffer(static_cast<WorshipKind>(kind)).vitality;
    setString(ui.get<Label>("exp" + number), std::to_string(vitality));
    const auto card = ui["worship" + number];
    // With all three cards they stand at 100, 250 and 400. Without the third, the first moves by
    // 50 and the second by 100, to 150 and 350.
    card->setPosition(firstCard + (kind - 1) * cardStep + (all ? 0 : kind * cardShift), card->position().y);
  }
  ui["worship3"]->setVisible(all);
  const int level = guilds::diamondWorshipLevel();
  const bool isClosed = player.vipLevel() < level;
  // The window is used again, so the grey must also be taken back once the VIP level is high
  // enough.
  isClosed ? setSpriteGray(ui.get<Sprite>("kind3")) : resetSpriteShader(ui.get<Sprite>("kind3"));
  ui["rmbLock"]->setVisible(isClosed);
  setString(ui.get<Label>("rmbLevel"), fillPatterns("VIP %d", {level}));
  setString(ui.get<Label>("goldCost"), formatNumWithComma(guilds::worshipOffer(WorshipKind::gold).price));
  setString(ui.get<Label>("rmbCost"), formatNumWithComma(guilds::worshipOffer(WorshipKind::diamonds).price));
  show("worshihTypeLayer");
}

void Worship::rmbWorship() {
  const int level = guilds::diamondWorshipLevel();
  // The same comparison that draws the lock in showKinds, made again at the tap.
  if (player.vipLevel() < level)
    return showToast(T(LSTR("GUILD.VIP_LEVEL_REACHES__D_CAN_BE_UNLOCKED"), level));
  pay(WorshipKind::diamonds);
}

// Whoever is not in haste is asked only for diamonds.
void Worship::pay(WorshipKind kind) {
  const auto offer = guilds::worshipOffer(kind);
  const bool inDiamonds = kind == WorshipKind::diamonds;
  // The uid is copied here, so a later change of chosen cannot turn this question or payment to
  // another member.
  const auto question = [=, uid = chosen](int price) {
    constexpr const char* text = "GUILD.SPEND__D_DIAMONDS_TO_GAIN__D_ENERGYIS_CONTINUE";
    if (inDiamonds) return T(LSTR(text), price, offer.vitality);
    // The member may have left the guild by now, so the lookup can give null. Then, as with a bow
    // for gold, the text is empty.
    const guilds::Member* member = guilds::own(player).member(uid);
    return price == 0 && member ? T(LSTR("GUILD.BOW_TO__S"), member->name) : "";
  };
  askToPay({.price = [=] { return std::optional(kind == WorshipKind::free ? 0 : offer.price); },
            .question = question,
            .asksOnlyHaste = !inDiamonds,
            .pay = lifetime.guard([this, kind, uid = chosen](int) { ask(kind, uid); }),
            .coin = inDiamonds ? "diamond" : "gold",
            .asksThePoor = false,
            .rightText = T(LSTR("CHATCONFIG.CONFIRM"))});
}

void Worship::ask(WorshipKind kind, std::int64_t uid) {
  // Hidden before the answer comes, so the kinds are not on offer while the request is under way.
  hide("worshihTypeLayer");
  // Read once for both callbacks, so the vitality booked and the vitality shown are the same.
  const auto offer = guilds::worshipOffer(kind);
  askGuild("_worship_req", Value::record({{"_id", static_cast<int>(kind)}, {"_uid", uid}}),
           {.owner = lifetime,
            .apply =
                [=](const Reply& reply) {
                  // A refused bow costs nothing and gives nothing.
                  if (reply.success) bookWorship(kind, offer);
                },
            .handler =
                [this, offer](const Reply& reply) {
                  if (!reply.success) return;
                  // Counted here so that worship and the label are right before the next query
                  // brings the server's number.
                  ++timesToday;
                  showTimes();
                  setString(layer("worshipRewardLayer").ui.get<Label>("income1"),
                            std::to_string(offer.vitality));
                  show("worshipRewardLayer");
                },
            .pays = true});
}

}  // namespace qv::ui::guild
