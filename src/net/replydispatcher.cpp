/*
 * Takes a message from the server apart and applies each field to the global player, the farming
 * record, the clock and the screens. dispatch first brings the clock and all that grows with time
 * up to date, then pairs each field with the request waiting for it, wraps both in an Answer, runs
 * the function that the table holds for that field, and delivers the answer. Large modes go
 * through answerParts as well, which does the same for each part, under keys such as
 * "_guild_reply._list". The functions mostly read results from the record, but prices and chosen
 * items from the data that the request carried.
 */
#include <cmath>
#include <map>

#include "core/packing.h"
#include "core/time.h"
#include "event/event.h"
#include "host/device.h"
#include "host/log.h"
#include "host/preferences.h"
#include "host/protect.h"
#include "net/clientstate.h"
#include "net/errorinfo.h"
#include "net/networkhooks.h"
#include "net/replykeys.h"
#include "net/requestdata.h"
#include "net/requestentry.h"
#include "player/account.h"
#include "player/dailycounts.h"
#include "player/dailyjobs.h"
#include "player/excavation.h"
#include "player/gamerules.h"
#include "player/guilds.h"
#include "player/hero.h"
#include "player/herostates.h"
#include "player/localnotify.h"
#include "player/mercenary.h"
#include "player/player.h"
#include "player/raids.h"
#include "player/record.h"
#include "player/shops.h"
#include "player/stages.h"
#include "player/tavern.h"
#include "tables/parameter.h"

// What each reply changes in the player model: a function for each field of a `down_msg` that changes
// something, and their list at the end. Whoever sent the request is answered in any case.
namespace qv {

namespace {

// One reply on its way through the dispatcher: its record, and the request that it answers, if any.
class Answer {
 public:
  // Turns the record's _result into success. The words "success", "0" and "true" count as
  // agreement; anything else, such as "known" or "victory", counts as refusal until a function
  // below decides otherwise. A record that knows no _result keeps the default of true.
  Answer(const Message& record, RequestEntryPtr entry) : record(record), entry(std::move(entry)) {
    if (!record.knows("_result")) return;
    std::string result = textOf(record["_result"].value());
    success = result == "success" || result == "0" || result == "true";
  }

  // What the request carries for the model, or nullptr.
  template <typename Data>
  const Data* data() const {
    return entry ? entry->data<Data>() : nullptr;
  }
  // The data, when the server has agreed.
  template <typename Data>
  const Data* granted() const {
    // Null when the server refused, and also when no request is attached, so one test in the
    // caller covers both. Functions that must act whatever the result says use data or the record
    // instead.
    return success ? data<Data>() : nullptr;
  }

  bool isAsked() const { return entry != nullptr; }

  // Seconds since the request was sent; 0 when there was none.
  double age() const { return entry ? entry->age() : 0; }

  // Hands the reply to whoever asked. The dispatcher does so at the latest after the function below has run.
  void deliver() {
    // This can run twice for one reply: functions such as onSweep and onHeroEquipUpgrade call it
    // midway, and the dispatcher calls it again after them. Whoever asked sees success as it
    // stands at the moment of the call, so a function that changes success has to do so before.
    if (entry) entry->answer({record, success});
  }

  // The reply's own record, to be told apart from the global named record, which counts farmed
  // stages and common feats. Functions below use both, as reply.record and as plain record.
  const Message record;
  // Overwritten by functions whose replies express agreement in another way: onExitStage looks for
  // "known", onLadderEnd for "victory", and onConsumeItem for the presence of _hero. They set it
  // before they call granted, which reads it.
  bool success = true;

 private:
  RequestEntryPtr entry;
};

// Listeners get a Message of their own behind a shared pointer, so they may keep it after the
// Answer and its record are gone.
void fire(std::string_view event, const Message& record) {
  FireEvent(event, {}, std::make_shared<Message>(record));
}

void consume(const std::vector<ItemAmount>& items) {
  for (const ItemAmount& item : items) player.consumeEquip(item.id, item.amount);
}

// Each integer packs an item's id together with its amount; analyzeItem splits the two. An empty
// list adds nothing.
void addItems(const Field& words) {
  for (std::int64_t word : words.integers()) {
    ItemAmount item = analyzeItem(word);
    player.addGood(item.id, item.amount);
  }
}

// Session

// Takes a whole record from the server.
void setupPlayer(Message user) {
  // A different user id means another account, so the old model is thrown away before setup. The
  // tutorial is carried over only for the same account, and only while its own request is still
  // delayed. dispatch calls endDelayed for a _tutorial_reply before any function runs, so a
  // message that brings both is judged with that already done.
  if (player.initialized && player.record()["_userid"].integer() != user["_userid"].integer()) {
    // The account begins anew on this server, and has nothing of what this client knows.
    player = Player();
  } else if (player.initialized && isDelayed("tutorial")) {
    // What the player has learnt since the server wrote this down.
    user["_tutorial"] = player.record()["_tutorial"];
  }
  // The id and the last login are read first because setup below takes the record by move, after
  // which user must not be read.
  setUserid(user["_userid"].integer());
  serverClock().last_login = user["_last_login"].integer();
  player.setup(std::move(user));
  player.dailyJobClock = player.now();  // the server has counted them for today
  host::protect([] { localnotify::refresh(player); });
}

// A login whose _result is "fail" does not come here, since dispatch ends that message itself. The
// order matters: the clock and time zone are set before setupPlayer, which asks the player for the
// present time, and the request is answered before LoginSuc is fired, so its listeners find both
// the model and the asker up to date.
void onLogin(Answer& reply) {
  const Field user = reply.record["_user"];
  serverClock().serverTimeZone = reply.record["_time_zone"].int32();
  // Somebody has played on this device.
  std::string flag = std::to_string(getUserid());
  if (host::preferences().text(flag).empty()) host::preferences().setText(flag, "no");
  // Only a positive id replaces the session key; with 0 the key already in use stays.
  if (user["_sessionid"].integer() > 0) setSessionKey(std::to_string(user["_sessionid"].integer()));
  serverClock().setServerTime(user["_last_login"].integer());
  setupPlayer(user.record());
  std::string praise = user["_praise"].text();
  // An empty _praise hides the invitation but leaves the earlier praise_url in place, so the flag
  // has to be checked before the address is used.
  clientState().apprIsVisiable = !praise.empty();
  if (!praise.empty()) clientState().praise_url = praise;
  clientState().fb_flag = user["_facebook_follow"].integer() == 0;
  reply.deliver();
  FireEvent("LoginSuc");
  if (networkHooks().checkLanguageUpdate) networkHooks().checkLanguageUpdate();
}

void onSystemSetting(Answer& reply) {
  fire("SystemSettingReply", reply.record);
}

void onReset(Answer& reply) {
  host::KorvaxLog("Client data reset by server!");
  setupPlayer(reply.record["_user"].record());
}

void onServerTime(Answer& reply) {
  // The answer may have been on its way for long. A clock that agrees with it knows better.
  const std::int64_t then = reply.record["_svr_time"].integer();
  // Corrects a clock that runs ahead; one that is behind was already moved forward by dispatch.
  // For a request sent 3.2 seconds ago the allowance is 4 seconds: with a server time of 1000, a
  // clock at 1004 is kept and one at 1005 is set to 1000. Without a request the age is 0 and any
  // lead is corrected.
  if (getServerTime() - then > std::ceil(reply.age())) serverClock().setServerTime(then);
}

void onErrorInfo(Answer& reply) {
  std::string text = errorText(reply.record["_info"].text());
  if (networkHooks().showErrorInfo) networkHooks().showErrorInfo(text, reply.record["_exit"] == "force");
}

void onSuperLink(Answer& reply) {
  std::string text = errorText(reply.record["_info"].text());
  if (networkHooks().showSuperLink) networkHooks().showSuperLink(text, reply.record["_addr"].text());
}

void onBattleCheckFail(Answer& reply) {
  std::string log = networkHooks().battleLog ? networkHooks().battleLog() : "";
  // With no battleLog hook, or an empty log, no report is sent, but the player still hears of the
  // failed check.
  if (!log.empty()) {
    Message report = upmsg("report_battle");
    report["_id"] = reply.record["_checkid"].integer();
    report["_data"] = log;
    send(std::move(report), "report_battle");
  }
  if (networkHooks().showBattleCheckFailed) networkHooks().showBattleCheckFailed();
}

void onSyncVitality(Answer& reply) {
  if (!reply.record.has("_vitality")) return;
  player.record()["_vitality"] = reply.record["_vitality"].record();
  // The new vitality comes ready from the server and replaces the old record. Only the price is
  // taken here, and only if the request was a purchase; a plain synchronisation carries no
  // BuyVitality and costs nothing. onSkillPoints works the same way.
  if (const BuyVitality* bought = reply.data<BuyVitality>()) player.subrmb(bought->cost);
}

void onSdkLogin(Answer& reply) {
  if (reply.record.has("_uin")) setDeviceId(reply.record["_uin"].text());
  if (host::device().KorvaxPlatformFLAG == PlatformCode::PLATFORM_ANDROID) {
    setAccessToken(reply.record["_access_token"].text());
  }
  FireEvent("SDKLoginRsp", {reply.record["_result"].text()});
}

void onChangeServer(Answer& reply) {
  const NetworkHooks& hooks = networkHooks();
  if (reply.record["_result"] == "get_ok" && hooks.updateServerList) hooks.updateServerList(reply.record);
  if (reply.record["_result"] == "change_ok" && hooks.restartApplication) hooks.restartApplication();
  if (reply.record["_result"] == "fail" && hooks.showAlert) hooks.showAlert("SELECT.SERVER.CHANGE.FAILED");
}

void onNotify(Answer& reply) {
  fire("NotifyMsgRsp", reply.record);
  setNewMailAmount(player, reply.record["_new_mail"].int32());
  setExcavateHistoryAmount(player, reply.record["_excav_record"].int32());
  std::vector<std::int64_t> released = reply.record["_release_heroes"].integers();
  releaseHeroes(player, {released.begin(), released.end()});
}

void onActivities(Answer& reply) {
  fire("getActivities", reply.record);
}

// Stages and the arena

void onEnterStage(Answer& reply) {
  // The battle is set up here, from the seed in the reply; only then does it know its loots.
  reply.deliver();
  player.loots = reply.record["_loots"].integers();
}

// Shops that the battle brought up are taken in whatever its result. Then success is set anew from
// "known", so a finished battle that the server accepted counts as a try even if it was lost; only
// a battle result of 0 counts as a win too.
void onExitStage(Answer& reply) {
  if (reply.record.has("_shop")) {
    Message shop = reply.record["_shop"].record();
    refreshShopData(player, shop, shop["_id"].integer() > commonShop);
  }
  if (reply.record.has("_sshop")) refreshStarShopData(player, reply.record["_sshop"].record(), true);
  reply.success = reply.record["_result"] == "known";
  if (const ExitStage* battle = reply.granted<ExitStage>()) {
    record.chaosFarmStage(battle->stage);
    if (battle->result == 0) record.successFarmStage(battle->stage);
  }
}

void onLadder(Answer& reply) {
  fire("pvpRsp", reply.record);
}

void onLadderEnd(Answer& reply) {
  reply.success = reply.record["_result"] == "victory";
  // The arena has no stage of its own, so its fights are counted under stage -1: each end of
  // battle as a try, and a victory as a success as well.
  record.chaosFarmStage(-1);
  if (reply.success) record.successFarmStage(-1);
}

// Whoever asked for the ranks shows them; others are the arena's.
void onLadderRanks(Answer& reply) {
  if (!reply.isAsked()) fire("PvpRankList", reply.record);
}

// The loot of every run is added first, then the items given on top, and this does not depend on a
// request being attached. What the sweep cost is known only to the request, so without one nothing
// is taken.
void onSweep(Answer& reply) {
  for (const Message& run : reply.record["_loot"].records()) {
    player.addExp(run["_exp"].int32(), "sweep");
    player.addMoney(run["_money"].integer());
    addItems(run["_items"]);
  }
  addItems(reply.record["_items"]);
  if (const Sweep* sweep = reply.data<Sweep>()) {
    // The cost in vitality is for all runs together: a power of 6 swept 10 times adds -60. A free
    // sweep uses up sweep times instead of rmb, but pays this vitality all the same.
    player.addVitality(-sweep->power * sweep->times);
    if (sweep->free) {
      useSweepTimes(player, sweep->times);
    } else {
      player.subrmb(sweep->cost);
    }
    // Only elite stages have their runs counted against a limit, and they count once for each run,
    // not once for each sweep.
    if (stageType(sweep->stage) == "elite") addStageLimit(player, sweep->stage, sweep->times);
    record.successFarmStage(sweep->stage, sweep->times);
  }
  // Whoever asked is answered before the shops are refreshed and a lesson about a new shop may
  // start.
  reply.deliver();
  auto teach = [](const char* step) {
    if (networkHooks().teach) networkHooks().teach(step);
  };
  if (reply.record.has("_shop")) {
    Message shop = reply.record["_shop"].record();
    refreshShopData(player, shop, shop["_id"].integer() > commonShop);
    if (hasTriggerShop(player)) {
      if (getLastTriggerShopid(player) == std::to_string(specialShop)) teach("unlockSpecialShop");
      if (getLastTriggerShopid(player) == std::to_string(soSpecialShop)) teach("unlockSoSpecialShop");
    }
  }
  if (reply.record.has("_sshop")) {
    refreshStarShopData(player, reply.record["_sshop"].record());
    teach("unlockStarShop");
  }
}

// A paid reset renews the limit of one stage and takes its price. Otherwise, also when no request
// is attached, the elite limits are reset without naming a stage. The time of the reset is renewed
// in both cases.
void onResetElite(Answer& reply) {
  if (!reply.success) return;
  refreshEliteResetTime(player);
  const ResetElite* reset = reply.data<ResetElite>();
  if (reset && reset->isPay) {
    refreshStageEliteLimit(player, reset->stage);
    player.subrmb(reset->cost);
  } else {
    resetEliteLimit(player);
  }
}

// Items

void onConsumeItem(Answer& reply) {
  // This reply is judged by whether it brings the hero back. The hero's new state is taken whole
  // from the server, so the experience gained is not worked out here; only the eaten items are
  // removed.
  reply.success = reply.record.has("_hero");
  const EatExp* eaten = reply.granted<EatExp>();
  if (!eaten) return;
  player.consumeEquip(eaten->id, eaten->amount);
  player.resetHero(reply.record["_hero"].record());
}

void onEquipSynthesis(Answer& reply) {
  const EquipCraft* craft = reply.granted<EquipCraft>();
  if (!craft) return;
  player.addMoney(-craft->expense);
  consume(craft->components);
  player.addEquip(craft->id);
}

void onWearEquip(Answer& reply) {
  const PutOn* worn = reply.granted<PutOn>();
  // The hero is looked up before anything is taken, so an unknown hero leaves the item in the bag.
  // The new gs comes from the server and is not computed here.
  HeroPtr hero = worn ? player.getHero(worn->hid) : nullptr;
  if (!hero) return;
  player.consumeEquip(worn->eid);
  hero->equip(worn->sid);
  hero->resetgs(reply.record["_gs"].int32());
}

void onSellItem(Answer& reply) {
  const SellItem* sold = reply.granted<SellItem>();
  if (!sold) return;
  player.addMoney(sold->income);
  consume(sold->items);
}

void onFragmentCompose(Answer& reply) {
  const FragmentCompose* composed = reply.granted<FragmentCompose>();
  if (!composed) return;
  player.addMoney(-composed->cost);
  player.consumeEquip(composed->id, composed->fragmentAmount);
  // Universal fragments may stand in for some of the item's own. They are a separate item and are
  // consumed separately, and only if the request used any.
  if (composed->universalAmount > 0) {
    player.consumeEquip(parameter::universal_fragment_id, composed->universalAmount);
  }
  player.addGood(composed->makeId);
}

void onHeroEquipUpgrade(Answer& reply) {
  reply.success = reply.success && reply.record.has("_hero");
  if (const EquipUpgrade* upgrade = reply.granted<EquipUpgrade>()) {
    // The item and its level are noted before resetHero overwrites the hero, and the hero is
    // fetched again afterwards so that the new experience is read. Only a rise in level is
    // recorded, once for each reply: from level 2 to 4 counts one time, and more experience within
    // level 2 does not count.
    HeroPtr hero = player.getHero(upgrade->hid);
    int item = hero ? hero->getEquipid(upgrade->slot) : 0;
    int before = hero ? equipLvFromExp(item, hero->getEquipExp(upgrade->slot)) : 0;
    player.resetHero(reply.record["_hero"].record());
    hero = player.getHero(upgrade->hid);
    if (hero && equipLvFromExp(item, hero->getEquipExp(upgrade->slot)) > before) {
      record.refreshCommonRecord("enhanceLevelup");
    }
  }
  // The screen shows what it costs before it is taken.
  reply.deliver();
  if (const EquipUpgrade* upgrade = reply.granted<EquipUpgrade>()) {
    // An upgrade paid with rmb takes neither money nor materials; any other takes both.
    if (upgrade->rmb) {
      player.subrmb(upgrade->cost);
    } else {
      player.addMoney(-upgrade->cost);
      consume(upgrade->mts);
    }
  }
}

// Heroes

void onHeroUpgrade(Answer& reply) {
  if (!reply.success) return;
  addItems(reply.record["_items"]);
  player.resetHero(reply.record["_hero"].record());
}

void onHeroEvolve(Answer& reply) {
  const Evolve* evolved = reply.granted<Evolve>();
  if (!evolved) return;
  player.addMoney(-evolved->cost);
  player.consumeEquip(evolved->id, evolved->amount);
  // The same reply serves for a hero that is already owned and for one that is gained only now.
  // Either way the hero exists before the server's record is laid over it, so that record has the
  // last word on its state.
  if (HeroPtr hero = player.getHero(evolved->hid)) {
    hero->evolve();
  } else {
    player.addHero(evolved->hid);
  }
  player.resetHero(reply.record["_hero"].record());
}

void onSkillPoints(Answer& reply) {
  if (!reply.record.has("_skill_level_up")) return;
  player.record()["_skill_level_up"] = reply.record["_skill_level_up"].record();
  if (const BuySkillPoints* bought = reply.data<BuySkillPoints>()) player.subrmb(bought->cost);
}

// Tavern and shops

void onTavernDraw(Answer& reply) {
  // Drawn items and heroes are added before the request is looked at, so they arrive even when
  // nobody asked. Everything after that is about paying and counting, which a draw of type "stone"
  // skips.
  addItems(reply.record["_item_ids"]);
  for (const Message& hero : reply.record["_new_heroes"].records()) player.resetHero(hero);
  const TavernDraw* draw = reply.data<TavernDraw>();
  if (!draw || draw->type == "stone") return;
  // A free draw uses up the free turn and touches no money. A paid one takes money or rmb and then
  // renews the mark for the first draw of its type, kept separately for single and tenfold draws.
  if (draw->isFree) {
    useFreeTavern(player, draw->type);
  } else {
    if (draw->gold) {
      player.addMoney(-draw->cost);
    } else {
      player.subrmb(draw->cost);
    }
    refreshFirstTavern(player, draw->type, draw->ten);
  }
  // A tenfold draw counts as 10, except for the type "magic", where it counts as 1 like a single
  // draw. Free draws count too.
  record.refreshCommonRecord("tavernGroupUse", draw->ten && draw->type != "magic" ? 10 : 1);
}

void onOpenShop(Answer& reply) {
  if (reply.record.has("_shop")) refreshShopData(player, reply.record["_shop"].record());
  if (const OpenShop* summoned = reply.granted<OpenShop>()) player.subrmb(summoned->cost);
}

void onShopRefresh(Answer& reply) {
  const int shop = reply.record["_id"].int32();
  const ShopRefresh* asked = reply.data<ShopRefresh>();
  // The old record still knows the price that the player was shown.
  if (asked && asked->paid) player.addPoint(getRefreshCoinType(shop), -getShopRefreshCost(player, shop));
  refreshShopData(player, reply.record);
}

void onShopConsume(Answer& reply) {
  // The item, the price and the kind of points to pay with all come from the request; the reply
  // only has to agree. The slot is then marked as bought in that shop.
  const ShopPurchase* bought = reply.granted<ShopPurchase>();
  if (!bought) return;
  player.addEquip(bought->item, bought->amount);
  player.addPoint(bought->pay, -bought->cost);
  buyShopGoods(player, bought->shop, bought->slot);
}

// Account

void onVipGift(Answer& reply) {
  if (const VipGift* gift = reply.granted<VipGift>()) addvipGift(player, gift->vip);
}

void onDailyLogin(Answer& reply) {
  if (const DailyLogin* claimed = reply.granted<DailyLogin>())
    recievedDailyLoginReward(player, claimed->type);
}

void onQueryData(Answer& reply) {
  for (const Message& hero : reply.record["heroes"].records()) player.resetHero(hero);
  if (reply.record.has("recharge_limit"))
    syncRechargeLimit(player, reply.record["recharge_limit"].integers());
  for (const Message& card : reply.record["_month_card"].records()) refreshMonthCardData(player, card);
  // setrmb replaces the balance instead of adding to it, so it is done only when charge_sum is
  // present. A reply that carries just heroes or month cards leaves the balance as it was.
  if (reply.record.has("charge_sum")) {
    player.setRechargeSum(reply.record["charge_sum"].integer());
    player.setrmb(reply.record["rmb"].integer());
    fire("QueryDataRsp", reply.record);
  }
}

void onCharge(Answer& reply) {
  fire("chargeRsp", reply.record);
}

void onSetName(Answer& reply) {
  const SetName* renamed = reply.granted<SetName>();
  if (!renamed) return;
  setName(player, renamed->name);
  player.subrmb(renamed->cost);
  refreshSetNameTime(player);
}

void onSetAvatar(Answer& reply) {
  if (const SetAvatar* chosen = reply.granted<SetAvatar>()) setAvatar(player, chosen->id);
}

void onMailList(Answer& reply) {
  refreshMailData(player, reply.record["_sys_mail_list"].records());
}

void onReadMail(Answer& reply) {
  if (const ReadMail* opened = reply.granted<ReadMail>()) readMail(player, opened->id);
}

// The large modes: their screens hear of every reply.
void onCrusade(Answer& reply) {
  fire("CrusadeRsp", reply.record);
}
void onGuild(Answer& reply) {
  // The server may send the list of raids unasked.
  if (reply.record.has("_instance_query")) raids::takeQuery(player, reply.record["_instance_query"].record());
  // The mercenaries are brought up to date before the event, so a screen that hears it reads the
  // new state. The parts of the same reply, such as the list of guilds to join, are handled after
  // this by answerParts.
  mercenary::takeReply(player, reply.record);
  fire("GuildRsp", reply.record);
}
// What the player is told of his guild, or of those that he may join because he has none.
void onOwnGuild(Answer& reply) {
  if (reply.record.has("_info")) guilds::enter(player, reply.record["_info"].record());
}
void onGuildsToJoin(Answer&) {
  guilds::leave(player);
}
void onChat(Answer& reply) {
  fire("ChatRsp", reply.record);
}

// The mines. The model knows of a reply before the screen that asked does.

void onTreasures(Answer& reply) {
  excavation::initData(player, reply.record);
}
void onSearch(Answer& reply) {
  excavation::takeSearch(player, reply.record);
}

void onTreasureFight(Answer& reply) {
  excavation::takeBattleEnd(player, reply.record);
  // The result still counts the hired hero, who then goes home.
  reply.deliver();
  if (reply.record.has("_excavate")) mercenary::clearExcavateMercenary(player);
}

void onGarrison(Answer& reply) {
  const SetGarrison* change = reply.data<SetGarrison>();
  if (!change) return;
  // The two steps exclude each other, because neither "expired" nor "fall" counts as agreement.
  // The change of heroes needs success; a treasure that is lost is removed although the request
  // was refused.
  if (reply.success) excavation::changeGarrison(player, change->treasure, change->heroes);
  const Field result = reply.record["_result"];
  if (result == "expired" || result == "fall") excavation::removeExcavate(player, change->treasure);
}

void onInvitation(Answer& reply) {
  if (reply.record.has("_excavate")) excavation::takeInvitation(player, reply.record["_excavate"].record());
}

void onAttackCalledOff(Answer& reply) {
  if (reply.success) excavation::removeAttackData(player);
}

void onWithdrawal(Answer& reply) {
  if (const WithdrawHero* called = reply.granted<WithdrawHero>())
    excavation::releaseHeroes(player, {called->hero});
}

void onDefenceReward(Answer& reply) {
  if (reply.success) player.addVitality(reply.record["_draw_vitality"].int32());
}

void onGiveUp(Answer& reply) {
  // Removing the treasure needs a granted request, but a reward in the reply is taken in any case,
  // after the removal.
  if (const GiveUpTreasure* left = reply.granted<GiveUpTreasure>())
    excavation::removeExcavate(player, left->treasure);
  if (reply.record.has("_reward")) excavation::takeReward(player, reply.record["_reward"].record());
}

// By field. A reply that is not here changes nothing but what its request sees to.
const std::map<std::string_view, void (*)(Answer& reply)> changes = {
    {"_login_reply", onLogin},
    {"_system_setting_reply", onSystemSetting},
    {"_reset", onReset},
    {"_svr_time", onServerTime},
    {"_enter_stage_reply", onEnterStage},
    {"_exit_stage_reply", onExitStage},
    {"_consume_item_reply", onConsumeItem},
    {"_equip_synthesis_reply", onEquipSynthesis},
    {"_wear_equip_reply", onWearEquip},
    {"_sell_item_reply", onSellItem},
    {"_fragment_compose_reply", onFragmentCompose},
    {"_hero_equip_upgrade_reply", onHeroEquipUpgrade},
    {"_hero_upgrade_reply", onHeroUpgrade},
    {"_open_shop_reply", onOpenShop},
    {"_shop_refresh_reply", onShopRefresh},
    {"_shop_consume_reply", onShopConsume},
    {"_error_info", onErrorInfo},
    {"_super_link", onSuperLink},
    {"_battle_check_fail", onBattleCheckFail},
    {"_sync_vitality_reply", onSyncVitality},
    {"_get_vip_gift_reply", onVipGift},
    {"_reset_elite_reply", onResetElite},
    {"_sweep_stage_reply", onSweep},
    {"_sync_skill_stren_reply", onSkillPoints},
    {"_tavern_draw_reply", onTavernDraw},
    {"_ask_daily_login_reply", onDailyLogin},
    {"_query_data_reply", onQueryData},
    {"_charge_reply", onCharge},
    {"_hero_evolve_reply", onHeroEvolve},
    {"_ladder_reply", onLadder},
    {"_tbc_reply", onCrusade},
    {"_set_name_reply", onSetName},
    {"_set_avatar_reply", onSetAvatar},
    {"_get_maillist_reply", onMailList},
    {"_read_mail_reply", onReadMail},
    {"_sdk_login_reply", onSdkLogin},
    {"_change_server_reply", onChangeServer},
    {"_notify_msg", onNotify},
    {"_guild_reply", onGuild},
    {"_chat_reply", onChat},
    {"_ask_activity_info_reply", onActivities},
};

// The same for the parts of the large modes.
const std::map<std::string_view, void (*)(Answer& reply)> partChanges = {
    {"_ladder_reply._end_battle", onLadderEnd},
    {"_ladder_reply._query_rankborad", onLadderRanks},
    {"_guild_reply._list", onGuildsToJoin},
    {"_guild_reply._query", onOwnGuild},
    {"_excavate_reply._query_excavate_data_reply", onTreasures},
    {"_excavate_reply._search_excavate_reply", onSearch},
    {"_excavate_reply._excavate_end_battle_reply", onTreasureFight},
    {"_excavate_reply._set_excavate_team_reply", onGarrison},
    {"_excavate_reply._query_excavate_def_reply", onInvitation},
    {"_excavate_reply._clear_excavate_battle_reply", onAttackCalledOff},
    {"_excavate_reply._withdraw_excavate_hero_reply", onWithdrawal},
    {"_excavate_reply._draw_excavate_def_rwd_reply", onDefenceReward},
    {"_excavate_reply._drop_excavate_reply", onGiveUp},
};

// Hands every part of a large mode's reply to the request that asked for it.
bool answerParts(const std::string& field, const Message& record, const Message& message) {
  // Becomes true as soon as one part finds its request. A single reply may settle several
  // requests, since each part looks for its own.
  bool answered = false;
  for (const std::string& part : record.fieldNames()) {
    // Taken on a line of its own, so that every part claims its request even when answered is
    // already true.
    RequestEntryPtr entry = takeEntry(replyKeyOfPart(field, part), message);
    answered = answered || entry;
    Answer reply(record.at(part).record(), entry);
    if (auto change = partChanges.find(field + "." + part); change != partChanges.end())
      host::protect([&] { change->second(reply); });
    // Also reached by parts that have no function in the table: their requests are answered
    // although the model does not change.
    reply.deliver();
    if (field == "_ladder_reply" && part == "_start_battle") FireEvent("StartPVPBattle");
  }
  return answered;
}

}  // namespace

// The order of the steps is the point here: clock first, then growth over time, then the end of
// delayed requests, and only then the fields one by one. The functions rely on this, for instance
// setupPlayer when it asks whether the tutorial is still delayed.
void dispatch(const Message& message) {
  // A picture for each star of a hero from who knows where would take for ever.
  holdHeroesToLimits(message);
  // In the order of the schema's numbers.
  const std::vector<std::string> fields = message.fieldNames();
  std::string names;
  for (const std::string& field : fields) names += " " + field;
  host::KorvaxLog("[replydispatcher.cpp|dispatch]:" + names);

  // A clock that is behind would take the moments in a record for the future.
  const std::int64_t time = message["_svr_time"].integer();
  // Only moves the clock forward. A clock that is ahead is left to onServerTime, which knows the
  // age of the request and can allow for the journey. A message without a later time changes
  // nothing here.
  if (time > getServerTime()) serverClock().setServerTime(time);
  // What is due by now goes by the limits from before the answer.
  if (player.initialized) growWithTime(player);
  if (message.has("_tutorial_reply")) endDelayed("tutorial");
  if (message.has("_sync_vitality_reply")) endDelayed("sync_vitality");
  if (message.has("_login_reply")) endCatchUp();
  bool answered = false;
  for (const std::string& field : fields) {
    // The server's time is a number, not a record.
    Message record = field == "_svr_time" ? message : message.at(field).record();
    // takeEntry is also told whether an earlier field of this message has already found its
    // request.
    RequestEntryPtr entry = takeEntry(field, message, answered);
    answered = answered || entry;
    Answer reply(record, entry);
    // A failed login ends the whole message: later fields are not looked at and the player is not
    // marked as changed. The request is answered as refused before LoginFail is fired.
    if (field == "_login_reply" && record["_result"] == "fail") {
      reply.success = false;
      reply.deliver();
      FireEvent("LoginFail");
      return;
    }
    if (auto change = changes.find(field); change != changes.end())
      host::protect([&] { change->second(reply); });
    reply.deliver();
    // answerParts has to stand on the left of the ||. With answered first, a message already
    // matched to a request would skip the parts altogether, and neither their changes nor their
    // answers would happen.
    if (hasParts(field)) answered = answerParts(field, record, message) || answered;
  }
  // An error that matched no request names none, so the one that has waited longest is taken to be
  // the one it refers to and is dropped. If any field or part was matched, the queue is left
  // alone.
  if (message.has("_error_info") && !answered) dropOldestEntry();
  // Done once for each message, whether or not a field changed anything, and after all the
  // functions, so whoever watches the mark finds the model complete.
  player.markChanged();
}

}  // namespace qv
