#include <algorithm>

#include "core/datatable.h"
#include "core/message.h"
#include "host/log.h"
#include "player/playerlimit.h"
#include "player/shops.h"
#include "player/stages.h"
#include "practice/visit.h"
#include "tables/parameter.h"

namespace practice {

namespace {

const qv::DataRow& stageRow(int stage) {
  const qv::DataRow* row = qv::getDataTable("Stage")->row(stage);
  Visit::need(row, "not_in_stage");
  return *row;
}

// Whether a stage may be fought now, and whether its cost is there.
void checkEntrance(Visit& visit, int stage, int times = 1) {
  const qv::DataRow& row = stageRow(stage);
  std::string_view type = qv::stageType(stage);
  visit.need(visit.player.getLevel() >= row.integer("Unlock Level"), "not_in_stage");
  if (type == "normal") {
    visit.need(stage <= qv::getStageProgress(visit.player), "not_in_stage");
  } else if (type == "elite") {
    visit.need(qv::getStageStar(visit.player, row.integer("Stage Group")) > 0, "not_in_stage");
    visit.need(stage == 10001 || qv::getStageStar(visit.player, stage - 1) > 0, "not_in_stage");
    visit.need(qv::getStageLimit(visit.player, stage) + times <= row.integer("Daily Limit"));
  } else {
    visit.need(type == "act", "not_in_stage");
    int limit = qv::lookupDataTable("ActStageGroup", "DailyLimit", row.integer("Stage Group")).integer();
    visit.need(qv::getActTimes(visit.player, row.integer("Stage Group")) < limit);
  }
  visit.player.refreshVitality();
  visit.need(visit.player.getVitality() >= row.integer("Vitality Cost") * times, "excav_vitality_not_enough");
}

// What a won fight drops: each of the items that the stage shows, sometimes, and its hero at the first win.
std::vector<int> rollLoots(Visit& visit, int stage) {
  std::vector<int> loots;
  const qv::DataRow& row = stageRow(stage);
  int percent = qv::stageType(stage) == "normal" ? 30 : 45;
  for (int i = 1; i <= 7; ++i) {
    int id = row.integer("UI reward" + std::to_string(i));
    if (id == 0) continue;
    bool hero = qv::itemType(id) == "hero";
    if (hero ? qv::getStageStar(visit.player, stage) == 0 && !visit.player.getHero(id)
             : visit.chance(percent)) {
      loots.push_back(id);
    }
  }
  return loots;
}

// Lets the monsters of the stage carry the loots.
std::vector<std::int64_t> lootWords(Visit& visit, int stage, const std::vector<int>& loots) {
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
    if (places.empty()) break;
    words.push_back(places[static_cast<size_t>(visit.roll(0, static_cast<int>(places.size()) - 1))] << 10 |
                    id);
  }
  return words;
}

void enter(Visit& visit, int stage) {
  checkEntrance(visit, stage);
  const qv::DataRow& row = stageRow(stage);
  visit.player.addVitality(row.integer("Vit Return") - row.integer("Vitality Cost"));
  std::vector<std::int64_t> words = lootWords(visit, stage, rollLoots(visit, stage));
  Message battle = visit.account.stored["_battle"].makeRecord();
  battle["_stage"] = stage;
  battle["_loots"] = words;
  std::int64_t seed = visit.seed();
  battle["_rseed"] = seed;
  visit.reply["_enter_stage_reply"]["_rseed"] = seed;
  visit.reply["_enter_stage_reply"]["_loots"] = words;
}

void enterStage(Visit& visit, const Message& request) {
  enter(visit, static_cast<int>(request["_stage_id"].integer()));
}
void enterActStage(Visit& visit, const Message& request) {
  enter(visit, static_cast<int>(request["_stage"].integer()));
}

// A won stage sometimes attracts a merchant.
void maybeMerchant(Visit& visit, Message reply, int runs) {
  int percent = std::min(3 * runs, 30);
  for (int shop : {2, 3}) {
    bool open = qv::playerlimit::checkAreaUnlock(visit.player, shop == 2 ? "sshop" : "ssshop");
    if (!open || qv::checkShopValid(visit.player, shop) || !visit.chance(percent)) continue;
    reply["_shop"] = inviteMerchant(visit, shop);
    return;
  }
  bool traders = qv::playerlimit::checkAreaUnlock(visit.player, "sshop");
  if (traders && !qv::checkStarShopValid(visit.player) && visit.chance(percent)) {
    reply["_sshop"] = inviteStarTrader(visit);
  }
}

// Has the battle fought again, when somebody checks and all who fought are the player's own.
void askForCheck(Visit& visit, const Message& battle, const Message& request,
                 const std::vector<qv::HeroPtr>& team) {
  if (!visit.accounts.fought) return;
  Message record("bcdown", "pve_check_msg");
  record["_userid"] = visit.account.userId();
  record["_rseed"] = battle["_rseed"].integer();
  record["_stageid"] = battle["_stage"].integer();
  record["_result"] = request["_result"].integer();
  record["_stars"] = request["_stars"].integer();
  record["_oprations"] = request["_oprations"];
  for (const qv::HeroPtr& hero : team) {
    if (hero->mercenaryData) return;
    record["_heroes"].add(hero->data.value());
  }
  visit.accounts.fought(qv::CheckMode::stage, record);
}

void exitStage(Visit& visit, const Message& request) {
  Message reply = visit.reply["_exit_stage_reply"].makeRecord();
  Message battle = visit.account.stored["_battle"].record().copy();
  int stage = static_cast<int>(battle["_stage"].integer());
  std::vector<qv::HeroPtr> team =
      fighters(visit, request["_heroes"], visit.account.stored["_lent"].integer());
  visit.account.stored.clear("_battle");
  visit.account.stored.clear("_lent");
  bool won = request["_result"].integer() == 0;
  // The opening battle is fought without entering it, and pays nothing.
  reply["_result"] = stage != 0 || !won || qv::getStageProgress(visit.player) == 1 ? "known" : "unknown";
  if (stage == 0 || !won) return;
  askForCheck(visit, battle, request, team);

  qv::Player& player = visit.player;
  visit.record.successFarmStage(stage);
  if (qv::stageType(stage) == "elite") qv::addStageLimit(player, stage);
  if (qv::stageType(stage) == "act") {
    qv::addActTimes(player, stageRow(stage).integer("Stage Group"));
    qv::refreshActResetTime(player);
  }
  player.loots = battle["_loots"].integers();
  // Each hired hero costs a star, but not the last one.
  auto hired = std::count_if(team.begin(), team.end(),
                             [](const qv::HeroPtr& hero) { return hero->mercenaryData.has_value(); });
  std::int64_t stars = std::clamp<std::int64_t>(request["_stars"].integer() - hired, 1, 3);
  qv::takeStageReward(player, stage, static_cast<int>(stars), team, qv::getStageLoots(player));
  player.addVitality(-stageRow(stage).integer("Vit Return"));
  player.loots.clear();
  maybeMerchant(visit, reply, 1);
}

void sweep(Visit& visit, const Message& request) {
  int stage = static_cast<int>(request["_stageid"].integer());
  int times = static_cast<int>(request["_times"].integer(1));
  visit.need(times >= 1 && times <= 10 && qv::getStageStar(visit.player, stage) == 3);
  checkEntrance(visit, stage, times);
  if (request["_type"] == "sweep_with_rmb") {
    visit.payDiamonds(static_cast<std::int64_t>(times) * qv::parameter::pay_sweep_unit_price);
  } else {
    visit.payItem(qv::parameter::sweep_coin_id, times);
  }
  const qv::DataRow& row = stageRow(stage);
  Message reply = visit.reply["_sweep_stage_reply"].makeRecord();
  for (int run = 0; run < times; ++run) {
    Message loot = reply["_loot"].add();
    loot["_exp"] = row.integer("Exp Reward");
    loot["_money"] = row.integer("Money Reward");
    visit.player.addExp(row.integer("Exp Reward"), "sweep");
    visit.player.addMoney(row.integer("Money Reward"));
    for (int id : rollLoots(visit, stage)) {
      visit.player.addGood(id);
      loot["_items"].add(qv::packItem(id, 1));
    }
  }
  // A sweep brings experience items for the heroes, who do not fight.
  int potions = std::max(row.integer("Heroexp Reward") * times / 300, 1);
  visit.player.addEquip(169, potions);
  reply["_items"].add(qv::packItem(169, potions));
  visit.player.addVitality(-row.integer("Vitality Cost") * times);
  if (qv::stageType(stage) == "elite") qv::addStageLimit(visit.player, stage, times);
  visit.record.successFarmStage(stage, times);
  maybeMerchant(visit, reply, times);
}

void resetElite(Visit& visit, const Message& request) {
  qv::Player& player = visit.player;
  if (request["_type"].integer() == 0) {
    visit.need(player.dayTurned(qv::getEliteResetTime(player)), "wanna_reset_again_in_the_same_day");
    qv::resetEliteLimit(player);
  } else {
    int stage = static_cast<int>(request["_stageid"].integer());
    visit.need(!qv::checkStageLimitResetTimesMax(player, stage));
    visit.payDiamonds(qv::getResetEliteCost(player, stage).value_or(0));
    qv::refreshStageEliteLimit(player, stage);
  }
  qv::refreshEliteResetTime(player);
  visit.reply["_reset_elite_reply"]["_result"] = "success";
}

constexpr RequestKind requests[] = {
    {"enter_stage", enterStage}, {"enter_act_stage", enterActStage}, {"exit_stage", exitStage},
    {"sweep_stage", sweep},      {"reset_elite", resetElite},
};

}  // namespace

std::span<const RequestKind> stageRequests() {
  return requests;
}

}  // namespace practice
