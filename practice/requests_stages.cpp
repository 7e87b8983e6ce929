/*
 * Serves the requests for entering, leaving and sweeping stages, and for renewing the limits of
 * elite stages. Entering checks the player, takes a part of the vitality, and rolls the loots
 * before the fight; stage, seed and loots then wait in "_battle" of the stored account. Leaving
 * reads and clears that record, and a won stage is fought again from the stored seed before its
 * reward is paid. "_stage_dice" holds a record for each stage that is not yet won, so that
 * entering again meets the same rolls. A sweep skips the battle but shares the entrance checks,
 * the loot rolls and the merchants.
 */
#include <algorithm>

#include "core/datatable.h"
#include "core/message.h"
#include "player/playerlimit.h"
#include "player/shops.h"
#include "player/stages.h"
#include "practice/fights.h"
#include "practice/goods.h"
#include "practice/shops.h"
#include "practice/visit.h"
#include "tables/parameter.h"
#include "tables/stages.h"

namespace practice {

namespace {

// Whether an elite stage cannot be won so many times more today.
bool isUsedUp(Visit& visit, int stage, int times = 1) {
  // The times asked for count on top of those already used: with a limit of 3 and 2 used, one more
  // gives 3 and passes, two more give 4 and do not.
  return qv::stageType(stage) == "elite" &&
         qv::getStageLimit(visit.player, stage) + times > qv::stageProfile(stage)->dailyLimit;
}

// Whether a stage may be fought now, and whether its cost is there.
void checkEntrance(Visit& visit, int stage, int times = 1) {
  const auto profile = qv::stageProfile(stage);
  std::string_view type = qv::stageType(stage);
  visit.need(profile->id != 0 && visit.player.getLevel() >= profile->unlockLevel, "not_in_stage");
  if (type == "elite") visit.needArea("Elite");
  if (type == "normal") {
    visit.need(stage <= qv::getStageProgress(visit.player), "not_in_stage");
  } else if (type == "elite") {
    // An elite stage asks for a star in the stage that its group names, and also in the stage
    // numbered one below it. Stage 10001 is let off the second condition.
    visit.need(qv::getStageStar(visit.player, profile->group) > 0, "not_in_stage");
    visit.need(stage == 10001 || qv::getStageStar(visit.player, stage - 1) > 0, "not_in_stage");
    visit.need(!isUsedUp(visit, stage, times));
  } else {
    visit.need(type == "act", "not_in_stage");
    visit.need(qv::mayEnterAct(visit.player, profile->group));
  }
  // The whole cost has to be there, although enter() takes only a part of it at once. Ten sweeps
  // at a cost of 6 ask for 60.
  visit.need(visit.player.getVitality() >= profile->vitalityCost * times, "excav_vitality_not_enough");
}

// The dice of a stage stay as they have fallen until the player has won: he could enter until he likes them
// otherwise.
Message diceOf(Visit& visit, int stage) {
  // The message given back stands for the stored record, not for a copy: exitStage() clears
  // "_rseed" through it, and that has to reach the account.
  Field all = visit.account.stored["_stage_dice"];
  for (const Message& dice : all.records()) {
    if (dice["_stage"].integer() == stage) return dice;
  }
  Message dice = all.add();
  dice["_stage"] = stage;
  return dice;
}
void forgetDice(Visit& visit, int stage) {
  visit.account.stored["_stage_dice"].removeIf(
      [stage](const Message& dice) { return dice["_stage"].integer() == stage; });
}

// What a won fight drops: the first time everything that the stage shows, later each item sometimes, and its
// hero never again. Whoever has the hero gets soul stones.
std::vector<int> rollLoots(Visit& visit, int stage) {
  std::vector<int> loots;
  const std::string_view type = qv::stageType(stage);
  // An act stage has no first time here, so its loots are rolled at every win.
  const bool isFirst = type != "act" && qv::getStageStar(visit.player, stage) == 0;
  std::mt19937_64 dice;
  // At a first win the rolls decide nothing, so the dice keep their default seed and "_spoils" is
  // left alone.
  if (!isFirst) dice.seed(static_cast<std::uint64_t>(seedOfFight(visit, diceOf(visit, stage)["_spoils"])));
  const int percent = type == "normal" ? 30 : 45;
  const auto profile = qv::stageProfile(stage);
  for (const int id : profile->rewards) {
    if (id == 0) continue;
    const bool isHero = qv::itemType(id) == "hero";
    // Rolled before anything is skipped, so a hero uses up a roll as well, and the items behind it
    // keep their places in the sequence.
    const bool falls = std::uniform_int_distribution<int>(1, 100)(dice) <= percent;
    if (!isFirst && (isHero || !falls)) continue;
    if (isHero && visit.player.getHero(id)) {
      const ItemAmount stones = stonesFor(id);
      // Loots are a plain list of ids without amounts, so seven stones become seven equal entries.
      loots.insert(loots.end(), static_cast<size_t>(stones.amount), stones.id);
    } else {
      loots.push_back(id);
    }
  }
  return loots;
}

// Lets the monsters of the stage carry the loots.
std::vector<std::int64_t> lootWords(Visit& visit, int stage, const std::vector<int>& loots) {
  // Collects a place for each slot of a wave that has a monster; slots run from 1 to 5 and so fit
  // into three bits.
  std::vector<std::int64_t> places;
  auto battles = qv::getDataTable("Battle");
  if (const qv::DataLevel* waves = battles->level(stage)) {
    for (const auto& [wave, entry] : waves->entries) {
      for (int slot = 1; entry.row && slot <= 5; ++slot) {
        if (entry.row->integer("Monster " + std::to_string(slot) + " ID") > 0) {
          places.push_back(qv::makebits(3, wave.number, 3, slot));
        }
      }
    }
  }
  std::vector<std::int64_t> words;
  for (int id : loots) {
    // Without a monster there is nobody to carry anything, and the roll below would get the range
    // 0 to -1. Several loots may fall to the same monster.
    if (places.empty()) break;
    // The id fills the lowest ten bits and the place lies above them: place 9 and id 100 give 9 *
    // 1024 + 100 = 9316. An id of 1024 or more would run into the place.
    words.push_back(places[static_cast<size_t>(visit.roll(0, static_cast<int>(places.size()) - 1))] << 10 |
                    id);
  }
  return words;
}

void enter(Visit& visit, int stage) {
  checkEntrance(visit, stage);
  const auto profile = qv::stageProfile(stage);
  // Takes the cost less the part that is due after a win. With a cost of 6 and a return of 5,
  // entering takes 1 and winning takes the other 5, so a lost battle costs 1.
  visit.player.addVitality(profile->vitalityReturn - profile->vitalityCost);
  std::vector<std::int64_t> words = lootWords(visit, stage, rollLoots(visit, stage));
  Message battle = visit.account.stored["_battle"].makeRecord();
  battle["_stage"] = stage;
  battle["_loots"] = words;
  // The same seed goes into the stored battle and into the reply, because exitStage() repeats the
  // fight from the stored one and both have to run alike.
  const std::int64_t seed = seedOfFight(visit, diceOf(visit, stage)["_rseed"]);
  battle["_rseed"] = seed;
  visit.reply["_enter_stage_reply"]["_rseed"] = seed;
  visit.reply["_enter_stage_reply"]["_loots"] = words;
}

void enterStage(Visit& visit, const Request& request) {
  enter(visit, static_cast<int>(request.id("_stage_id")));
}
void enterActStage(Visit& visit, const Request& request) {
  enter(visit, static_cast<int>(request.id("_stage")));
}

// A won stage sometimes attracts a merchant.
void maybeMerchant(Visit& visit, Message reply, int runs) {
  // Three percent for each run, up to 30: a single win gives 3, ten sweeps give 30.
  int percent = std::min(3 * runs, 30);
  for (int shop : {qv::specialShop, qv::soSpecialShop}) {
    bool open = qv::playerlimit::checkAreaUnlock(visit.player, shop == qv::specialShop ? "sshop" : "ssshop");
    // A shop that is still there is passed over without a roll. The first merchant who comes ends
    // the search, so the star trader gets his chance only when neither of them came.
    if (!open || qv::checkShopValid(visit.player, shop) || !visit.chance(percent)) continue;
    reply["_shop"] = inviteMerchant(visit, shop);
    return;
  }
  bool traders = qv::playerlimit::checkAreaUnlock(visit.player, "sshop");
  if (traders && !qv::checkShopValid(visit.player, qv::starShop) && visit.chance(percent)) {
    reply["_sshop"] = inviteStarTrader(visit);
  }
}

// Lets the verification workers check the battle, too, when there are any.
void askForStageCheck(Visit& visit, const battle::BattleExit& exit, std::int64_t seed,
                      const std::vector<qv::HeroPtr>& team) {
  // The callback may be empty, and then no record is put together.
  if (!visit.accounts.fought) return;
  Message record("bcdown", "pve_check_msg");
  record["_userid"] = visit.account.userId();
  record["_rseed"] = seed;
  record["_stageid"] = exit.stage_id;
  record["_result"] = exit.result;
  record["_stars"] = exit.stars;
  record["_oprations"] = exit.operations;
  for (const qv::HeroPtr& hero : team) record["_heroes"].add(hero->data);
  visit.accounts.fought(qv::CheckMode::stage, record);
}

void exitStage(Visit& visit, const Request& request) {
  Message reply = visit.reply["_exit_stage_reply"].makeRecord();
  Message& stored = visit.account.stored;
  // A copy, because "_battle" is cleared below while its seed and loots are still needed.
  const Message begun = stored["_battle"].record().copy();
  const int stage = begun["_stage"].int32();
  const int result = request.number("_result", battle::resultVictory, battle::resultTimeOut);
  const bool won = result == battle::resultVictory;
  // The opening battle is fought without entering it, and pays nothing.
  reply["_result"] = stage != 0 || !won || qv::getStageProgress(visit.player) == 1 ? "known" : "unknown";
  // Cleared before anything is paid: leaving a second time finds stage 0 and ends early, without a
  // reward.
  stored.clear("_battle");
  // A defeat or a timeout drops the seed of the battle but leaves "_spoils", so losing does not
  // change which items fall. Quitting leaves both.
  if (stage != 0 && !won && result != battle::resultQuit) diceOf(visit, stage).clear("_rseed");
  if (stage == 0 || !won) return stored.clear("_lent");

  // The player may have asked for other things since he entered.
  const auto profile = qv::stageProfile(stage);
  visit.need(visit.player.getVitality() >= profile->vitalityReturn, "excav_vitality_not_enough");
  visit.need(!isUsedUp(visit, stage));
  battle::BattleSetup setup;
  setup.seed = begun["_rseed"].integer();
  setup.stage_id = stage;
  // The stars for the reward come from this exit report. The lent heroes have to stay stored until
  // the fight is over, which is why "_lent" is cleared after it.
  const auto [team, exit] = fightAgain(visit, setup, request, stored["_lent"]);
  askForStageCheck(visit, exit, setup.seed, team);
  stored.clear("_lent");

  qv::Player& player = visit.player;
  visit.record.successFarmStage(stage);
  if (qv::stageType(stage) == "elite") qv::addStageLimit(player, stage);
  if (qv::stageType(stage) == "act") {
    qv::addActTimes(player, qv::stageProfile(stage)->group);
    qv::refreshActResetTime(player);
  }
  // getStageLoots() gets nothing but the player, so the loots of the entrance are laid there for
  // the reward and cleared afterwards. For the stars below, 3 with one hired hero make 2, and 2
  // with two hired heroes still make 1.
  player.loots = begun["_loots"].integers();
  // Each hired hero costs a star, but not the last one.
  qv::takeStageReward(player, stage, std::max(exit.stars - exit.hired_heroes, 1), team,
                      qv::getStageLoots(player));
  // The rest of the cost, which enter() left open.
  player.addVitality(-profile->vitalityReturn);
  player.loots.clear();
  forgetDice(visit, stage);
  // The common shop goes before a wandering merchant, as both would be written to "_shop" of the
  // reply.
  if (std::optional<Message> shop = openCommonShop(visit)) {
    reply["_shop"] = *shop;
  } else {
    maybeMerchant(visit, reply, 1);
  }
}

void sweep(Visit& visit, const Request& request) {
  int stage = static_cast<int>(request.id("_stageid"));
  int times = request.number("_times", 1, 10);
  visit.needArea(times > 1 ? "Raid Ten Function" : "Raid One Function");
  // Three stars also mean that rollLoots() does not take a run for the first win, so no hero falls
  // in a sweep.
  visit.need(qv::getStageStar(visit.player, stage) == 3 && qv::stageType(stage) != "act");
  checkEntrance(visit, stage, times);
  if (request.text("_type") == "sweep_with_rmb") {
    visit.payDiamonds(static_cast<std::int64_t>(times) * qv::parameter::pay_sweep_unit_price);
  } else {
    visit.payItem(qv::parameter::sweep_coin_id, times);
  }
  const auto profile = qv::stageProfile(stage);
  Message reply = visit.reply["_sweep_stage_reply"].makeRecord();
  // The dice are forgotten after each run, or all runs would bring the same loots. The first run
  // still uses the rolls that an earlier entrance has left for this stage.
  for (int run = 0; run < times; ++run) {
    Message loot = reply["_loot"].add();
    loot["_exp"] = profile->exp;
    loot["_money"] = profile->money;
    visit.player.addExp(profile->exp, "sweep");
    visit.player.addMoney(profile->money);
    for (int id : rollLoots(visit, stage)) {
      visit.player.addGood(id);
      loot["_items"].add(qv::packItem(id, 1));
    }
    forgetDice(visit, stage);
  }
  // A sweep brings experience items for the heroes, who do not fight.
  constexpr int expForAPotion = 300;
  // Rounded down, but one at least: 60 experience in 10 runs make 600 / 300 = 2 potions, and a
  // single run makes 0, raised to 1.
  const int potions = std::max(profile->heroExp * times / expForAPotion, 1);
  visit.player.addEquip(qv::parameter::experience_potion_id, potions);
  reply["_items"].add(qv::packItem(qv::parameter::experience_potion_id, potions));
  // There is no second step as in a battle, so the whole cost of all runs goes at once.
  visit.player.addVitality(-profile->vitalityCost * times);
  if (qv::stageType(stage) == "elite") qv::addStageLimit(visit.player, stage, times);
  visit.record.successFarmStage(stage, times);
  maybeMerchant(visit, reply, times);
}

void resetElite(Visit& visit, const Request& request) {
  qv::Player& player = visit.player;
  // Type 0 renews all elite stages, once the day has turned since the last reset. Type 1 renews a
  // single stage for diamonds, and checks that it may be renewed before anything is paid.
  if (request.number("_type", 0, 1) == 0) {
    visit.need(player.dayTurned(qv::getEliteResetTime(player)), "wanna_reset_again_in_the_same_day");
    qv::resetEliteLimit(player);
  } else {
    int stage = static_cast<int>(request.id("_stageid"));
    visit.need(qv::stageType(stage) == "elite");
    visit.need(!qv::checkStageLimitResetTimesMax(player, stage));
    visit.payDiamonds(qv::getResetEliteCost(player, stage));
    qv::refreshStageEliteLimit(player, stage);
  }
  qv::refreshEliteResetTime(player);
  visit.reply["_reset_elite_reply"]["_result"] = "success";
}

}  // namespace

std::span<const RequestKind> stageRequests() {
  // Static, because the span that is given back points into this array.
  static constexpr RequestKind requests[] = {
      {"enter_stage", enterStage, everywhere}, {"enter_act_stage", enterActStage, everywhere},
      {"exit_stage", exitStage, everywhere},   {"sweep_stage", sweep, everywhere},
      {"reset_elite", resetElite, everywhere},
  };
  return requests;
}

}  // namespace practice
