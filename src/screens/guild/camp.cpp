/*
 * Shows the guild's mercenary camp: the player's own stationed heroes with their earnings on one
 * page, everybody's on the other. open asks the server, and showCamp rebuilds both lists from the
 * reply. Sending goes from sendHero through the chooser and confirmSending to station; calling
 * back goes from OnSelfMercenaryClick through a question to recall. slots runs parallel to the
 * rows of the player's own list, so the two must change together. moving holds the heroes whose
 * request is under way and keeps a second one from starting.
 */
#include "screens/guild/camp.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"
#include "core/writing.h"
#include "player/account.h"
#include "player/camp.h"
#include "player/herostates.h"
#include "player/record.h"
#include "screens/choosers/herochooser.h"
#include "screens/guild/guildlooks.h"
#include "screens/guild/guildscene.h"
#include "screens/heroes/herodetail.h"
#include "tables/units.h"
#include "ui/followplayer.h"
#include "ui/payment.h"
#include "ui/toast.h"
#include "ui/widget/heroicon.h"
#include "view/placement.h"

namespace qv::ui::guild {

namespace {

constexpr double iconLength = 76, campNameWidth = 140;
// In seconds, as the server's times are.
constexpr int minute = 60, hour = 3600;

// What shows on the row of a stationed hero only.
constexpr const char* recallParts[] = {"returnHero", "back",   "returnDes", "glodIcon",
                                       "time",       "income", "returnTime"};

// Keys of the texts, looked up when the list is filled and shown in this order.
constexpr const char* rules[] = {
    "GUILD.TEXT_DARK_WHITE_1_ANY_HERO_CAN_BE_SENT_TO_MERCENARY_CAMP_BUT_NOT_ALL_HEROES_WILL_BE_HIRED",
    "GUILD.TEXT_DARK_WHITE_2_STATIONED_MERCENARIES_WILL_BE_PAID_HARD_COSTS_BY_MERCENARY_CAMP_THE_LONGER_THE_"
    "TIME_THE_MORE_REVENUE_",
    "GUILD.TEXT_DARK_WHITE_3_MERCENARIES_SENT_OUT_HAS_TO_GUIDE_CAMPS_FOR_MINIMUM_30_MINUTES_AND_THEY_CAN_NOT_"
    "BE_RECALLED_DURING_THIS_PERIOD",
    "GUILD.TEXT_DARK_WHITE_4_GUILD_MEMBERS_CAN_PAY_FOR_GOLD_TO_BORROW_MERCENARIES_FROM_THE_MERCENARY_CAMP_",
    "GUILD.TEXT_DARK_WHITE_5_YOU_CAN_ONLY_HIRE_A_MERCENARY_FROM_THE_SAME_MERCENARY_CAMP_PER_DAY",
    "GUILD.TEXT_DARK_WHITE_6_THE_PRICE_WILL_BE_VALUED_BY_MERCENARYS_POWER",
    "GUILD.TEXT_DARK_WHITE_7_PART_OF_THE_PAYMENT_TURNS_MERCENARY_CAMP_THE_REST_CAN_BE_BROUGHT_BACK",
    "GUILD.TEXT_DARK_WHITE_8_THE_HIGHER_THE_CLANS_VIP_LEVEL_IS_THE_MORE_MERCENARIES_HE_CAN_SEND_OUT",
    "GUILD.TEXT_DARK_WHITE_9_MERCENARY_CAN_PARTICIPATE_IN_THE_BATTLE_OF_MERCENARY_EXPEDITION_CAVERNS_OF_TIME_"
    "THE_HERO_OF_THE_BATTLE_TRIALS_",
    "GUILD.TEXT_DARK_WHITE_10_YOU_CAN_ONLY_HIRE_ONE_MERCENARY_FOR_EACH_BATTLE_THE_COMMISSION_WILL_NOT_BE_"
    "REFUNDED_REGARDLESS_THE_OUTCOME",
    "GUILD.TEXT_DARK_WHITE_11_YOU_CAN_ONLY_HIRE_ONE_MERCENARY_FOR_EXPEDITION_HE_WILL_FIGHT_FOR_YOU_IN_THE_"
    "END_",
    "GUILD.TEXT_DARK_WHITE_12_HIRED_HERO_CAN_NOT_FIGHT_TOGETHER_WITH_A_SAME_NAMED_HERO_FROM_THE_CLAN"};

// Turns a row between its two faces: hero with pay and way back, or the hint to send somebody.
void showRecall(const ListRow& row, bool visible) {
  for (const char* part : recallParts) row.controllers[part]->setVisible(visible);
  for (const char* part : {"sendHint", "sendHint2"}) row.controllers[part]->setVisible(!visible);
}

std::string stayText(std::int64_t seconds) {
  // A start that lies slightly ahead of the clock counts as no time at all. Otherwise 5430 seconds
  // give 1 hour and 1830 / 60 = 30 minutes.
  seconds = std::max<std::int64_t>(0, seconds);
  return T(LSTR("GUILD.GUILD_D_HOURS__D_MINUTES"), seconds / hour, seconds % hour / minute);
}

// Both the server's users and the player himself are put into this form, so a tap on a row of
// everybody's list can read them the same way.
Value ownerRecord(std::int64_t uid, const std::string& name, std::int64_t level, std::int64_t avatar) {
  return Value::record(
      {{"playerId", uid}, {"playerName", name}, {"playerLevel", level}, {"playerAvatar", avatar}});
}

}  // namespace

Camp::Camp(GuildScene& scene) : GuildTheme(scene) {
  build("guildcamp", "CampRes", logic());
  // Comes after build, because followPlaces writes into the panel.
  followPlayer(scene.mainLayer, [this] { followPlaces(); });
}

PanelLogic Camp::logic() {
  PanelLogic logic;
  logic.on("showHeroPage", [this](int page) { showHeroPage(page); });
  logic.on("showRule", [this](int) { showRule(); });
  logic.leaveBy("closeRuleInfo", [this] { hide("ruleLayer"); });
  logic.on("sendHero", [this](int) { sendHero(); });
  // The row handlers are given the tapped row: its index leads to the slot, or its extraData to
  // the owner and the hero.
  logic.onRow("OnSelfMercenaryClick",
              [this](ListRow& row, Point point, int) { OnSelfMercenaryClick(row, point); });
  logic.onRow("OnMercenaryListClick", [this](ListRow& row, Point, int) { OnMercenaryListClick(row); });
  logic.leaveBy("closeCampInfo", [this] { hide("herosCampLayer"); });
  logic.leaveBy("conformReward", [this] { hide("rewardLayer"); });
  return logic;
}

void Camp::open() {
  askGuild("_query_hires", Value::record({{"_from", "guild"}}),
           {.owner = lifetime, .handler = [this](const Reply& reply) {
              // The reply may come when the player has already gone to another scene, and then it
              // is dropped.
              if (getCurrentScene().get() == &scene) showCamp(reply.record);
            }});
}

void Camp::showCamp(const Message& reply) {
  const NodeTable& ui = layer("herosCampLayer").ui;
  // Slots and rows are emptied together, or the indices would no longer match.
  slots.clear();
  ui.control<ListView>("selfMercenaryList")->clear();
  ui.control<ListView>("heroList")->clear();
  // fillSlot needs a free slot to begin with; after that followPlaces adds the next one whenever
  // all are taken. Three heroes with five places end as four rows, with three places as three.
  addSlot();
  for (const Message& user : reply["_users"].records()) {
    const std::int64_t uid = user["_uid"].integer();
    const Value owner =
        ownerRecord(uid, user["_name"].text(), user["_level"].integer(), user["_avatar"].integer());
    for (const Message& stationed : user["_heroes"].records()) {
      const Message hero = stationed["_hero"].record();
      // Only the filling of a slot is for the player's own heroes. They appear in everybody's list
      // as well.
      if (uid == getUserid())
        fillSlot(std::make_shared<Hero>(hero), stationed["_hire_ts"].integer(), stationed["_income"].int32());
      addMercenary(hero, owner);
    }
  }
  // Needed for a player who has nobody stationed, as no fillSlot has then written the count.
  showCount();
  showHeroPage(1);
  show("herosCampLayer");
}

void Camp::showHeroPage(int page) {
  const NodeTable& ui = layer("herosCampLayer").ui;
  for (int one : {1, 2}) {
    const auto tab = ui.control<Button>("page" + std::to_string(one));
    // The tab of the open page stays pressed, which marks it as the chosen one.
    one == page ? tab->press() : tab->cancelPress();
  }
  ui["selfHeros"]->setVisible(page == 1);
  ui["allHeros"]->setVisible(page == 2);
}

void Camp::showRule() {
  const auto list = layer("ruleLayer").ui.control<ListView>("listview");
  // Filled at the first opening only, so the rules don't pile up when it is opened again.
  if (list->isEmpty()) {
    for (const char* rule : rules) list->addItem({T(LSTR(rule))});
    list->addItem({"<text|normalButton| >"});
  }
  show("ruleLayer");
}

// --- the player's own ---

int Camp::stationed() const {
  // A tid of 0 marks a free slot.
  return static_cast<int>(
      std::count_if(slots.begin(), slots.end(), [](const Slot& slot) { return slot.tid; }));
}

void Camp::showCount() {
  setString(layer("herosCampLayer").ui.get<Label>("sendNum"),
            fillPatterns("%d/%d", {stationed(), guilds::campPlaces(player)}));
}

// A higher VIP level has more of them.
void Camp::followPlaces() {
  showCount();
  const int taken = stationed();
  // Adds a row only when all are taken and the VIP level allows more. Without `taken > 0` the
  // empty list before the first showCamp would pass as full, 0 of 0, and get a row too early.
  if (taken > 0 && taken == static_cast<int>(slots.size()) && taken < guilds::campPlaces(player)) addSlot();
}

void Camp::addSlot() {
  // The slot and its row are added as a pair: slots[0] belongs to row 1.
  slots.push_back({});
  layer("herosCampLayer").ui.control<ListView>("selfMercenaryList")->addItem({});
}

void Camp::fillSlot(const HeroPtr& hero, std::int64_t since, int income) {
  const auto free = std::find_if(slots.begin(), slots.end(), [](const Slot& slot) { return !slot.tid; });
  // With no free row the hero is left out of the player's own list.
  if (free == slots.end()) return;
  *free = {hero->tid(), since};
  // Rows count from 1 and slots from 0, so the third slot is row 3.
  const int place = static_cast<int>(free - slots.begin()) + 1;
  const ListRow* row = layer("herosCampLayer").ui.control<ListView>("selfMercenaryList")->getListData(place);
  showRecall(*row, true);
  row->controllers["heroIcon"]->addChild(
      readhero::createIconByHero(hero, {.len = iconLength, .hmMode = std::nullopt, .state = "idle"}));
  setString(row->controllers.get<Label>("returnTime"), stayText(getServerTime() - since));
  setString(row->controllers.get<Label>("income"), formatNumWithComma(income));
  // Comes last because it may add to slots, after which `free` is no longer valid.
  followPlaces();
}

void Camp::emptySlot(int tid) {
  const auto slot = std::find_if(slots.begin(), slots.end(), [&](const Slot& one) { return one.tid == tid; });
  // The slot may be gone or refilled by the time the reply arrives, for instance when the camp was
  // loaded anew.
  if (slot == slots.end()) return;
  *slot = {};
  // The row isn't removed but turned back into a free one, so the rows after it keep their indices
  // and the next hero sent takes the first gap.
  const int place = static_cast<int>(slot - slots.begin()) + 1;
  const auto list = layer("herosCampLayer").ui.control<ListView>("selfMercenaryList");
  list->cancelTouch();  // a second tap on the way back is no wish to send somebody else
  const ListRow* row = list->getListData(place);
  showRecall(*row, false);
  row->controllers["heroIcon"]->removeAllChildren();
}

void Camp::OnSelfMercenaryClick(const ListRow& row, Point point) {
  // A copy, since the question and the recall use it later, when slots may have changed.
  const Slot slot = slots[row.index - 1];
  if (!slot.tid) return sendHero();
  // On a taken row only the way back reacts; a tap elsewhere on it does nothing.
  if (!containsPoint(row.controllers["returnHero"], point)) return;
  const auto question = [slot](int) { return T(LSTR("GUILDCONFIG.CALL__S_BACK"), unitName(slot.tid)); };
  askToPay({.question = question,
            .asksOnlyHaste = true,
            .pay = lifetime.guard([this, slot](int) { recall(slot); })});
}

void Camp::sendHero() {
  if (stationed() >= guilds::campPlaces(player))
    return showToast(T(LSTR("GUILD.THE_DISPATCHED_HEROES_HAVE_REACHED_THE_UPPER_LIMIT")));
  HeroChoice choice{.withState = true, .callback = lifetime.guard([this](int tid) { confirmSending(tid); })};
  // Heroes who are already stationed aren't offered again.
  for (const Slot& slot : slots) {
    if (slot.tid) choice.noShowList.push_back(slot.tid);
  }
  openWindow<HeroChooser>(choice);
}

void Camp::confirmSending(int tid) {
  // A hero whose request is still running is in no slot yet, so the chooser's list doesn't keep
  // him out. This check does.
  if (moving.contains(tid)) return showToast(T(LSTR("GUILD.THIS_HERO_HAS_ALREADY_BEEN_SENT_OUT")));
  askForConsent(
      T(LSTR("GUILD.HEROES_SENT_OUT_HAS_TO_GUIDE_CAMPS_FOR_MINIMUM_30_MINUTES_THUS_HE_CAN_NOT_BE_SENT_TO_"
             "BATTLEFIELD_DURING_THIS_PERIOD"),
        unitName(tid)),
      lifetime.guard([this, tid] { station(tid); }));
}

void Camp::station(int tid) {
  // Noted before the request goes out and erased in `ended`, so he can't be sent twice in between.
  moving.insert(tid);
  askGuild("_add_hire", Value::record({{"_heroid", tid}}),
           {.owner = lifetime,
            .apply =
                [tid](const Reply& reply) {
                  // This step changes only the player's data and captures no `this`, so it doesn't
                  // depend on the camp's panel. What shows on the panel is left to the handler.
                  if (!reply.success) return;
                  record.refreshCommonRecord("sendMercenary");
                  if (const HeroPtr hero = player.getHero(tid)) hero->setState("hire");
                },
            .handler =
                [this, tid](const Reply& reply) {
                  const HeroPtr hero = player.getHero(tid);
                  if (!reply.success || !hero) return;
                  // His stay is counted from the present server time, so the row can be filled
                  // without asking for the whole camp again.
                  fillSlot(hero, getServerTime(), reply.record["_income"].int32());
                  addMercenary(hero->data, ownerRecord(getUserid(), getName(player), player.getLevel(),
                                                       getAvatar(player)));
                },
            .ended = [this, tid](bool) { moving.erase(tid); }});
}

void Camp::recall(const Slot& slot) {
  const std::int64_t left = guilds::untilRecall(slot.since, getServerTime());
  // Rounded so that it doesn't show 0 while time is left: 59 seconds give 1 minute, 90 give 2. An
  // exact 60 also gives 2.
  if (left > 0) return showToast(T(LSTR("GUILD.THE_HERO_STILL_HAS__D_MINUTES_TO_REJOIN"), left / minute + 1));
  // insert tells whether he was new in the set, so a repeated tap during the request sends nothing
  // more.
  if (!moving.insert(slot.tid).second) return;
  askGuild(
      "_del_hire", Value::record({{"_heroid", slot.tid}}),
      {.owner = lifetime,
       .apply =
           [tid = slot.tid](const Reply& reply) {
             if (!reply.success) return;
             // The pay for being hired and the pay for the stay are booked as one sum; showIncome
             // lists them apart.
             player.addMoney(reply.record["_hire_reward"].integer() + reply.record["_stay_reward"].integer());
             cancelMercenary(player, tid);
           },
       .handler =
           [this, tid = slot.tid](const Reply& reply) {
             if (!reply.success) return;
             emptySlot(tid);
             showIncome(reply.record);
           },
       .ended = [this, tid = slot.tid](bool) { moving.erase(tid); }});
}

void Camp::showIncome(const Message& reply) {
  const std::int64_t hire = reply["_hire_reward"].integer(), stay = reply["_stay_reward"].integer();
  // Without earnings a short message takes the place of the reward panel.
  if (hire + stay <= 0) return showToast(T(LSTR("GUILD.SUCCESSFUL_OPERATION")));
  const NodeTable& ui = layer("rewardLayer").ui;
  setString(ui.get<Label>("income1"), formatNumWithComma(hire));
  setString(ui.get<Label>("income2"), formatNumWithComma(stay));
  show("rewardLayer");
}

// --- everybody's ---

void Camp::addMercenary(const Message& hero, const Value& owner) {
  // A copy, because the same owner record serves all heroes of one user and each row needs its own
  // heroId.
  Value extraData = owner;
  extraData.set("heroId", hero["_tid"].integer());
  const auto icon = readhero::createIconByHero(std::make_shared<Hero>(hero),
                                               {.len = iconLength, .hmMode = std::nullopt, .state = "idle"});
  layer("herosCampLayer")
      .ui.control<ListView>("heroList")
      ->addItem({icon, owner["playerName"].text()}, extraData,
                [](ListRow& row) { shrinkNodeToWidth(row.controllers["name"], campNameWidth); });
}

void Camp::OnMercenaryListClick(const ListRow& row) {
  const Value& clicked = row.extraData;
  // Taken from the row now and captured by value, so the handler doesn't need the row when the
  // reply comes. The avatar is raised to at least 1.
  const HeroOwner owner{clicked["playerLevel"].integer(), clicked["playerName"].text(),
                        std::max(1, clicked["playerAvatar"].integer())};
  askGuild(
      "_query_hh_detail", Value::record({{"_uid", clicked["playerId"]}, {"_heroid", clicked["heroId"]}}),
      {.owner = lifetime,
       .handler =
           [this, owner](const Reply& reply) {
             // Nothing opens when the reply has no hero in it or the player has left the guild's
             // scene.
             if (!reply.record.has("_hero") || getCurrentScene().get() != &scene) return;
             openHeroDetail({.hero = std::make_shared<Hero>(reply.record["_hero"].record()), .owner = owner});
           },
       .purpose = "hero"});
}

}  // namespace qv::ui::guild
