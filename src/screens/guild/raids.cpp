/*
 * Lists the guild's raids with their progress and time left, and lets officers open them or open
 * them anew with the guild's vitality. open sends a query; showRaids, registered for news of
 * raids, builds the list, and refreshRaids later redraws its rows in place. offerOf decides which
 * button a row shows. Three ids are kept between calls: managed for the raid whose menu is open,
 * selected for the one awaiting confirmation, and fresh for the one opened last.
 */
#include "screens/guild/raids.h"

#include <utility>

#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"
#include "core/writing.h"
#include "player/stages.h"
#include "screens/campaign/raidstage.h"
#include "screens/guild/guildscene.h"
#include "tables/stages.h"
#include "ui/closedarea.h"
#include "ui/openscreen.h"
#include "ui/payment.h"
#include "ui/toast.h"
#include "ui/widget/richtext.h"
#include "view/app.h"

namespace qv::ui::guild {

namespace {

constexpr double longestHint = 300;
// Both ends are included, giving the texts guild.1.10.019 to guild.1.10.038. The key is put
// together without padding, so the numbers need two digits.
constexpr int firstRule = 19, lastRule = 38;
constexpr const char* vitalityIcon = "UI/alpha/HVGA/guild/money_guildactive_small.png";

int costOf(int id) {
  return raidProfile(id)->cost;
}

std::string nameOf(int id) {
  return LSTR(raidProfile(id)->name);
}

// Progress counts hundredths of a percent: 2550 is 25.5.
double percent(int progress) {
  return progress / 100.0;
}

// A cost equal to the vitality can still be paid and is not red: 300 of 300 is normal, 301 of 300
// is red.
std::string costMarkup(int cost, int vitality) {
  return fillSentence("<sprite|%s|0.8><text|%s| %d>",
                      {vitalityIcon, cost <= vitality ? "guild_join_list_description" : "normal_red", cost});
}

void setMarkup(const NodeTable& ui, const char* name, const std::string& markup, double longest) {
  const auto text = ui.control<RichText>(name);
  // The text is set first, since the fitting depends on it.
  text->setString(markup);
  text->fitWidth(longest);
}

}  // namespace

// The order of the tests matters: a raid already open is offered whatever its id. With
// currentInstanceId at 3 and neither raid open, raid 4 is locked, and raid 2 can be opened by an
// officer while a member gets no button.
RaidOffer offerOf(const raids::Raids& raids, int id, guilds::Post post) {
  const bool officer = guilds::mayManage(post);
  if (raids.raid(id)) return officer ? RaidOffer::manage : RaidOffer::go;
  if (id > raids.currentInstanceId) return RaidOffer::locked;
  return officer ? RaidOffer::open : RaidOffer::nothing;
}

std::string raidTimeText(const raids::OpenRaid& raid, std::int64_t now) {
  // A finished raid names its reward, however much time is left.
  if (raid.RaidProgress == raids::wholePercent)
    return T(LSTR("guild.1.10.040"), raidProfile(raid.id)->fastReward);
  constexpr int day = 24;
  const ClockTime left = second2hms(raids::secondsLeft(raid, now));
  // The two largest units are told: 50 hours become 2 days and 2 hours, and 5 hours 20 minutes
  // leave out the seconds. Exactly 24 hours become 1 day and 0 hours.
  if (left.h >= day) return T(LSTR("guild.1.10.041"), left.h / day, left.h % day);
  if (left.h > 0) return T(LSTR("guild.1.10.042"), left.h, left.m);
  // Below one minute there is no text at all.
  return left.m > 0 ? T(LSTR("guild.1.10.043"), left.m, left.s) : "";
}

Raids::Raids(GuildScene& scene) : GuildTheme(scene) {
  build("guildraids", "raids", logic());
  // Entering the scene redraws the rows that exist; news of raids builds the list from the start.
  scene.registerOnEnterHandler("raids", [this] { refreshRaids(); });
  whenToldOfRaids(scene, [this] { showRaids(); });
}

PanelLogic Raids::logic() {
  PanelLogic logic;
  logic.leaveBy("closeInstance", [this] { hide("guildInstanceLayer"); });
  logic.on("reqRewardRecord", [this](int) {
    askGuild("_items_history", Value::table(),
             {.owner = lifetime, .handler = whileHere([](const Reply& reply) {
                                   openScreen("guildRewardRecord", reply.record.value());
                                 })});
  });
  logic.on("openRule", [this](int) { openRule(); });
  logic.leaveBy("closeInstanceRule", [this] { hide("instanceRuleLayer"); });
  logic.on("showInstanceDetail", [this](int index) {
    openScreen("guildInstanceReward", Value::record({{"raid", raidOfRow(index)}}));
  });
  // The button stands in the rows and in the menu of one of them.
  logic.on("goInstance", [this](int index) { goInstance(managed ? managed : raidOfRow(index)); });
  logic.on("showInstanceManager", [this](int index) { showInstanceManager(index); });
  logic.leaveBy("closeInstanceMangaer", [this] { closeInstanceMangaer(); });
  logic.on("openInstance", [this](int index) { openInstance(raidOfRow(index)); });
  logic.on("selectInstance", [this](int) { selectInstance(managed); });
  logic.leaveBy("cancelOpen", [this] { hide("instanceConformLayer"); });
  // Asks mayOpenAnew again, because the vitality or the raid may have changed while the question
  // stood open. It goes by selected, as managed was set to 0 when the menu closed.
  logic.on("conformOpen", [this](int) {
    hide("instanceConformLayer");
    if (mayOpenAnew(selected)) sendOpening(selected);
  });
  return logic;
}

// --- the list ---

void Raids::open() {
  if (tellWhyClosed("Guild")) return;
  // No handler is given here; the list appears through showRaids.
  askGuild("_instance_query");
}

// The open raids first, then the others.
void Raids::showRaids() {
  // A rebuilt list marks no raid as just opened.
  fresh = 0;
  // From now on refreshRaids has rows to work on.
  listed = true;
  const auto list = layer("guildInstanceLayer").ui.control<ListView>("instanceList");
  list->clear();
  std::vector<int> ids;
  const raids::Raids& known = raids::own(player);
  for (const raids::OpenRaid& raid : known.open) ids.push_back(raid.id);
  // Ids run from 1 without gaps, and a profile with the id 0 marks the end.
  for (int id = 1; raidProfile(id)->id != 0; ++id) {
    // Those already open were added above, so a raid gets one row.
    if (!known.raid(id)) ids.push_back(id);
  }
  for (const int id : ids) {
    const std::string icon = raidProfile(id)->icon;
    refreshRow(
        list->addItem({fillPatterns("<sprite|%s|0.75>", {icon}), nameOf(id)}, Value::record({{"raid", id}})));
  }
  show("guildInstanceLayer");
}

// Fights may have changed what the list says.
void Raids::refreshRaids() {
  if (!listed) return;
  const auto list = layer("guildInstanceLayer").ui.control<ListView>("instanceList");
  // Places in the list count from 1, so the last one is the count itself.
  for (int place = 1; place <= list->getListDataNum(); ++place) refreshRow(*list->getListData(place));
}

// Sets the controls both ways, shown and hidden, because the same row is drawn again when its raid
// changes state. A raid that is not open has no record and counts as progress 0.
void Raids::refreshRow(const ListRow& row) {
  const int id = row.extraData["raid"].integer();
  const NodeTable& ui = row.controllers;
  const raids::OpenRaid* raid = raids::own(player).raid(id);
  const RaidOffer offer = offerOf(raids::own(player), id, guilds::ownPost(player));
  const int progress = raid ? raid->RaidProgress : 0;
  setMarkup(ui, "progress",
            raid ? "<text|guild_join_list_guildname|" + percentText(percent(progress), 2) + ">"
                 : T(LSTR("guild.1.10.044")),
            longestHint);
  std::string hint = raid ? raidTimeText(*raid, getServerTime()) : "";
  // Takes the place of the time left for the raid that was just opened.
  if (id == fresh) hint = T(LSTR("guild.1.10.045"));
  setMarkup(ui, "leftTime", hint, longestHint);
  // Stretches the stencil sideways to the share that is done. The cast keeps the fraction: half of
  // wholePercent gives 0.5.
  ui.get<ClippingNode>("clippingNode")->stencil()->setScale(double(progress) / raids::wholePercent, 1);
  ui["battle"]->setVisible(raid && raid->fighting);
  ui["mask"]->setVisible(offer == RaidOffer::locked);
  ui.control<Button>("goInstance")->setVisible(offer == RaidOffer::go);
  ui.control<Button>("select")->setVisible(offer == RaidOffer::manage);
  ui.control<Button>("openInstance")->setVisible(offer == RaidOffer::open);
  // Emptied when the raid cannot be opened, or the old price would stay after an opening.
  ui.control<RichText>("openCost")
      ->setString(offer == RaidOffer::open ? costMarkup(costOf(id), guilds::own(player).vitality) : "");
}

int Raids::raidOfRow(int index) {
  const ListRow* row = layer("guildInstanceLayer").ui.control<ListView>("instanceList")->getListData(index);
  // 0 means no raid, as it does in managed.
  return row ? row->extraData["raid"].integer() : 0;
}

void Raids::openRule() {
  const auto list = layer("instanceRuleLayer").ui.control<ListView>("listview");
  // The rules are filled in at the first opening and reused afterwards.
  if (list->isEmpty()) {
    for (int rule = firstRule; rule <= lastRule; ++rule)
      list->addItem({T(LSTR("guild.1.10.0" + std::to_string(rule)))});
    for (const char* end : {"<text|dark_white|>", "<text|dark_white| >"}) list->addItem({end});
  }
  show("instanceRuleLayer");
}

// --- one raid ---

void Raids::showInstanceManager(int index) {
  // While this is not 0, goInstance goes to this raid and not to the one of a row.
  managed = raidOfRow(index);
  show("instanceManagerLayer");
}

void Raids::closeInstanceMangaer() {
  // Has to be reset, or the buttons in the rows would go on leading to this raid.
  managed = 0;
  hide("instanceManagerLayer");
}

void Raids::goInstance(int id) {
  // The id came by value, so it outlives the reset of managed.
  closeInstanceMangaer();
  const int chapter = raidProfile(id)->chapter;
  if (chapter == 0) return;
  // The player's own progress has to have reached the raid's chapter: at chapter 4, a raid in
  // chapter 6 gives a message with the number 6.
  if (chapter > stageProfile(getStageProgress(player))->chapter)
    return showToast(T(LSTR("guild.1.10.001"), chapter));
  openScreen("stageselect", Value::record({{"chapter", chapter}, {"mode", "guild"}}));
}

// The guild pays with its vitality.
void Raids::openInstance(int id) {
  // Gives the cost, or tells the reason and gives nullopt. A locked raid is told as locked even if
  // the vitality would not suffice either.
  const auto price = [id]() -> std::optional<int> {
    const int cost = costOf(id);
    const bool locked = id > raids::own(player).currentInstanceId;
    if (!locked && cost <= guilds::own(player).vitality) return cost;
    showToast(locked ? T(LSTR("guild.1.10.004")) : T(LSTR("guild.2.0.0.003"), cost));
    return std::nullopt;
  };
  askToPay({.price = price,
            .question = [id](int cost) { return T(LSTR("guild.2.0.0.004"), cost, nameOf(id)); },
            .pay = lifetime.guard([this, id](int) { sendOpening(id); }),
            .coin = "",
            .rightText = T(LSTR("CHATCONFIG.CONFIRM"))});
}

// One that has begun. Otherwise the player is told why not.
bool Raids::mayOpenAnew(int id) {
  // Says nothing while a payment is under way. After that come the reasons in turn: not open or
  // locked, no progress yet, too little vitality. The missing raid is tested first because the
  // next test reads its progress.
  if (isPaying()) return false;
  const raids::OpenRaid* raid = raids::own(player).raid(id);
  const int cost = costOf(id);
  if (!raid || id > raids::own(player).currentInstanceId) {
    showToast(T(LSTR("guild.1.10.004")));
  } else if (raid->RaidProgress == 0) {
    showToast(T(LSTR("guild.1.10.005")));
  } else if (cost > guilds::own(player).vitality) {
    showToast(T(LSTR("guild.1.10.006"), cost));
  } else {
    return true;
  }
  return false;
}

void Raids::selectInstance(int id) {
  closeInstanceMangaer();
  if (!mayOpenAnew(id)) return;
  selected = id;
  // Cannot be null here, since mayOpenAnew refuses a raid that is not open.
  const raids::OpenRaid* raid = raids::own(player).raid(id);
  const int cost = costOf(id), vitality = guilds::own(player).vitality;
  const NodeTable& ui = layer("instanceConformLayer").ui;
  ui.control<RichText>("opened")->setString(T(LSTR("guild.1.10.007"), percent(raid->RaidProgress)));
  ui.control<RichText>("leftTime")->setString(T(LSTR("guild.1.10.008"), cost));
  ui.control<RichText>("time")->setString(T(LSTR("guild.1.10.009"), vitality));
  show("instanceConformLayer");
}

// Serves a first opening and a repeated one alike; the callers have checked the conditions.
void Raids::sendOpening(int id) {
  askGuild("_instance_open", Value::record({{"_raid_id", id}}),
           {.owner = lifetime,
            .apply =
                [](const Reply& reply) {
                  if (reply.success) raids::takeOpening(player, reply.record);
                },
            .handler =
                [this, id](const Reply& reply) {
                  if (!reply.success) return;
                  // Set before the rows are redrawn, so this raid's row shows the new hint. It
                  // stays until showRaids builds the list again.
                  fresh = id;
                  scene.page.refreshVitality();
                  refreshRaids();
                },
            .pays = true});
}

}  // namespace qv::ui::guild
