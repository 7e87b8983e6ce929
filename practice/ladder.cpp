/*
 * Runs a ladder on which one player moves among robots that are made from their numbers when
 * needed. The arena record stores seats only for robots that have changed places; for the others
 * the rank is the number. opponentRanks chooses whom to challenge by the power of the team and by
 * trial fights, while letRivalsAttack fights a robot's attack out on the spot. A fight starts in
 * ladderFight, gets its teams and result, and then goes to keepRecord, which needs that result.
 * Prizes are caught up on separately, one letter for each evening.
 */
#include "practice/ladder.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>

#include "battle/engine.h"
#include "core/datatable.h"
#include "core/time.h"
#include "host/fromfiles.h"
#include "player/arena.h"
#include "practice/fights.h"
#include "practice/letters.h"
#include "tables/parameter.h"

namespace practice {

namespace {

constexpr int prizeHour = 21;
// Robots up to this number draw on a table of their own and may get more stars, and rankOfEquals
// is more careful among them.
constexpr int bestRobots = 50;
constexpr size_t keptRecords = 10;
// Between two attacks on the player.
constexpr std::int64_t betweenAttacks = 8 * 3600;

// Of the robot with that number.
double levelOf(int number) {
  constexpr double highest = qv::parameter::team_level_max, lowest = 8, newcomers = 2;
  // 1 at the foot, so the formula below runs from the highest level down to 8.
  const double height = std::log(number) / std::log(lowestRank());  // 0 at the top
  const double level = highest - (highest - lowest) * height * height;
  // The last third has only just begun.
  return std::min(level, newcomers * std::pow(1.0 * lowestRank() / number, 3));
}

// Kept, since making a robot takes long, and whoever looks for opponents asks for hundreds.
int powerOfRobot(int number) {
  static host::FromFiles<std::unordered_map<int, int>> powers;
  // 0 marks a power that has not been worked out. The reference stays good, since an unordered_map
  // does not move its elements.
  int& power = powers.get()[number];
  if (power == 0) power = ladderRobot(number).power();
  return power;
}

// The best rank around which teams are no stronger than so.
int rankOfPower(int power) {
  // One robot may be off the trend, so the mean of eight neighbours stands for a place.
  constexpr int looked = 8;
  const auto powerAt = [](int number) {
    int sum = 0;
    for (int next = 0; next < looked; ++next) sum += powerOfRobot(number + next);
    return sum / looked;
  };
  int first = 1, last = lowestRank();
  // Halving works because power falls as numbers rise. The search ends within 2 percent: a range
  // of 20 will do from 1000 on, while below 50 the division gives 0 and the search is exact.
  while (last - first > first / 50) {
    const int middle = (first + last) / 2;
    if (powerAt(middle) > power) {
      first = middle + 1;
    } else {
      last = middle;
    }
  }
  return last;
}

int rankOfEquals(const std::vector<Message>& team) {
  int power = 0;
  for (const Message& hero : team) power += powerOf(qv::Hero(hero));
  // A team of 10000 is matched with robots of 9800 and, if that leads among the best, with robots
  // of 9500, who stand further down.
  const int equals = rankOfPower(power * 98 / 100);
  // The best teams are better than their power tells.
  return equals < bestRobots ? rankOfPower(power * 95 / 100) : equals;
}

// Luck decides a single fight, so it takes a row of them.
bool beats(const std::vector<Message>& team, const Robot& robot) {
  constexpr int trials = 8;
  battle::BattleSetup setup{.mode = battle::BattleMode::Arena};
  for (const Message& hero : team) setup.heroes.push_back(qv::battleHero(hero));
  for (const Message& hero : robot.heroes) setup.enemies.push_back(qv::battleHero(hero));
  battle::BattleEngine engine;
  // The seeds are fixed, not rolled, and a single fight that is not won settles the answer.
  for (setup.seed = 1; setup.seed <= trials; ++setup.seed) {
    engine.enter(setup);
    engine.run();
    if (engine.result() != battle::resultVictory) return false;
  }
  return true;
}

Message seatOf(const Message& arena, FieldName field, std::int64_t value) {
  // Stays empty when no seat fits, so that callers read their own fallback from it.
  Message found("practice", "seat");
  for (const Message& seat : arena["_seats"].records()) {
    if (seat[field].integer() == value) found = seat;
  }
  return found;
}

int numberAt(const Message& arena, int rank) {
  // A rank without a seat still has the robot it began with.
  return seatOf(arena, "_rank", rank)["_robot"].int32(rank);
}

// Somebody from just below tries his luck.
void attack(Visit& visit, Message arena) {
  const int rank = arena["_rank"].int32();
  // From rank 100 the attacker comes from 101 to 106. At the foot nobody is below, and the next
  // line gives up.
  const int from = std::min(rank + 1 + visit.roll(0, rank / 20), lowestRank());
  if (from <= rank) return;
  // Looked up before changePlaces, which moves this robot to another rank.
  const Robot robot = holderOf(arena, from);
  Message fight = ladderFight(visit, robot, true);
  for (const Message& hero : robot.heroes) fight["_self_heroes"].add(hero);
  for (std::int64_t tid : arena["_lineup"].integers()) fight["_oppo_heroes"].add(visit.hero(tid).data);
  battle::BattleEngine engine;
  engine.enter(qv::replaySetup(fight, qv::ReplayKind::pvp));
  engine.run();
  fight["_result"] = resultWord(engine.result());
  checkLadderFight(visit, fight);
  // The robot is the attacker here, so its victory is the player's defeat.
  const bool lost = engine.result() == battle::resultVictory;
  if (lost) changePlaces(arena, from);
  // Falling from 100 to 103 is kept as -3.
  keepRecord(visit, arena, fight, robot, lost ? rank - from : 0);
  arena["_attacked"] = true;
  // Lets tellOfAttack speak again in a session that has already heard of an earlier attack.
  arena.clear("_told");
}

// Three ranks a little further up than this one, as far as there are any.
std::vector<std::int64_t> ranksAbove(int from, int own, const Dice& roll) {
  std::vector<std::int64_t> ranks;
  int last = from;
  for (int share : {99, 97, 95}) {
    // From 1000 the first lies between 968 and 990. Each is at least one rank above the one
    // before, but not above 1; where they meet there, or hit the player's own rank, the loop steps
    // down to a free one.
    int other = std::max(std::min(from * share / 100 - roll(0, from / 50 + 2), last - 1), 1);
    while (other == own || std::ranges::find(ranks, other) != ranks.end()) other += 1 + roll(0, 2);
    ranks.push_back(last = other);
  }
  return ranks;
}

// What the rank earns in an evening.
void payRank(Visit& visit, int rank, std::int64_t evening) {
  const qv::DataRow* row = qv::arena::rewardOf(rank);
  if (!row) return;
  Attached attached;
  for (int i = 1; i <= 5; ++i) {
    std::string number = std::to_string(i);
    const std::string& type = row->text("Reward Type " + number);
    int amount = row->integer("Reward Amount " + number);
    if (type == "Gold") attached.emplace_back("_money", amount);
    if (type == "Diamond") attached.emplace_back("_diamonds", amount);
    if (type == "ArenaPoint") {
      attached.emplace_back(
          "_points", qv::Value::list({qv::Value::record({{"_type", "arenapoint"}, {"_value", amount}})}));
    }
    if (type == "Item") {
      attached.emplace_back("_items",
                            qv::Value::list({qv::packItem(row->integer("Reward ID " + number), amount)}));
    }
  }
  // Dated to the evening that earned it, not to the visit.
  sendLetter(visit, Letter::arenaPrize, {number(rank)}, attached, evening);
}

}  // namespace

int lowestRank() {
  // Takes the last row for the bottom one, so the table must run from the top rank down.
  return qv::getDataTable("PVPRankReward")->rows().back()->integer("Floor Rank");
}

Robot ladderRobot(int number) {
  const double level = levelOf(number);
  // Newcomers begin with three heroes, and gather the others on their way.
  const int heroes = std::clamp(2 + static_cast<int>(level / 2), 3, 5);
  Robot robot = makeRobot(static_cast<std::uint64_t>(number), static_cast<int>(std::lround(level)), heroes,
                          number <= bestRobots ? qv::TableName("PVPTeams") : "Bots");
  // One hero after the other reaches the next level, so that no rank is much stronger than the one below it.
  for (size_t place = 0; place < robot.heroes.size(); ++place) {
    // With five heroes this is 0.1, 0.3, 0.5, 0.7 and 0.9, so at level 40.4 three of them get 40
    // and two get 41.
    const double ahead = (static_cast<double>(place) + 0.5) / static_cast<double>(robot.heroes.size());
    robot.heroes[place]["_level"] = static_cast<int>(level + ahead);
  }
  train(robot);
  // The best have raised one hero after the other further than others of their level.
  const int raised = std::max(bestRobots - number, 0) / 10;
  for (size_t place = 0; place < static_cast<size_t>(raised); ++place) {
    qv::Message& hero = robot.heroes[place];
    hero["_stars"] = hero["_stars"].integer() + 1;
    // The star changes the power, so the stored figure is worked out again.
    hero["_gs"] = powerOf(qv::Hero(hero));
  }
  return robot;
}

Robot holderOf(const Message& arena, int rank) {
  return ladderRobot(numberAt(arena, rank));
}

int ladderRankOf(const Message& arena, std::int64_t uid) {
  if (uid <= firstRobot || uid > firstRobot + lowestRank()) return 0;
  const std::int64_t number = uid - firstRobot;
  // A robot without a seat has not moved, so its number is its rank.
  return seatOf(arena, "_robot", number)["_rank"].int32(number);
}

void changePlaces(Message arena, int rank) {
  const int robot = numberAt(arena, rank);
  // The old seat goes first, since seatOf expects no more than one for a rank or a robot.
  arena["_seats"].removeIf([&](const Message& seat) {
    return seat["_rank"].integer() == rank || seat["_robot"].integer() == robot;
  });
  Message seat = arena["_seats"].add();
  seat["_robot"] = robot;
  // When the player goes from 100 to 90, robot 90 gets a seat at 100.
  seat["_rank"] = arena["_rank"].integer();
  // Whom he may challenge, he still may.
  std::vector<std::int64_t> opponents = arena["_opponents"].integers();
  // The list holds ranks, not robots, so the entry has to follow the robot to his new rank.
  std::replace(opponents.begin(), opponents.end(), std::int64_t{rank}, arena["_rank"].integer());
  arena["_opponents"] = opponents;
  // Written last, because the seat and the opponents above still need the old rank.
  arena["_rank"] = rank;
}

std::vector<std::int64_t> opponentRanks(const Message& arena, const std::vector<Message>& team,
                                        const Dice& roll) {
  const int own = arena["_rank"].int32(), equals = rankOfEquals(team);
  const auto isBeatable = [&](std::int64_t rank) {
    return rank != own && beats(team, holderOf(arena, static_cast<int>(rank)));
  };
  std::vector<std::int64_t> ranks;
  for (int rolls = 0; rolls < 5; ++rolls) {
    // Whoever stands lower than his strength starts from his equals, everybody else from his own
    // rank.
    ranks = ranksAbove(std::min(own, equals), own, roll);
    if (isBeatable(ranks.front())) return ranks;
  }
  // Whoever has come further than his strength finds his equals below.
  int below = std::max(equals, static_cast<int>(std::ranges::max(ranks)));
  do {
    // From 100 the next try is 101 to 105. The foot ends the search, even if nobody there can be
    // beaten.
    below = std::min(below + 1 + roll(0, below / 25), lowestRank());
  } while (below < lowestRank() && !isBeatable(below));
  // They are equal only when the player himself stands at the foot; then the first rank from above
  // stays.
  if (below != own) ranks.front() = below;
  return ranks;
}

Message ladderFight(Visit& visit, const Robot& robot, bool attacked) {
  Message fight = qv::downmsg("battle_record");
  // Two digits of chance follow the second, so that fights of one second seldom share an id.
  fight["_checkid"] = visit.now() * 100 + visit.roll(0, 99);
  const Message player = summaryOf(visit.player), other = robot.summary();
  const std::int64_t own = visit.account.userId();
  // Fields without "oppo" belong to the attacker, the others to the defender.
  fight["_userid"] = attacked ? robot.uid : own;
  fight["_oppo_userid"] = attacked ? own : robot.uid;
  writeCard(fight, "_", "_username", attacked ? other : player);
  writeCard(fight, "_oppo_", "_oppo_name", attacked ? player : other);
  fight["_rseed"] = visit.seed();
  fight["_param1"] = qv::arena::stage;
  return fight;
}

void keepRecord(Visit& visit, Message arena, const Message& fight, const Robot& robot, int change) {
  const bool attackerWon = fight["_result"] == "victory";
  const bool defended = fight["_oppo_userid"].integer() == visit.account.userId();
  Message record = qv::downmsg("ladder_record");
  record["_summary"] = robot.summary();
  // A fight holds the attacker's result, which is turned round when the player was the defender.
  record["_bt_result"] = defended ? (attackerWon ? "defeat" : "victory") : fight["_result"].text();
  record["_deta_rank"] = change;
  record["_bt_time"] = visit.now();
  record["_replay_id"] = fight["_checkid"].integer();
  const auto keepNewest = [&](FieldName field, const Message& newest) {
    std::vector<std::string> kept = arena[field].texts();
    kept.insert(kept.begin(), newest.serialize());
    // The newest stands in front, so cutting the end drops the oldest.
    kept.resize(std::min(kept.size(), keptRecords));
    arena.clear(field);
    for (const std::string& one : kept) arena[field].add(one);
  };
  keepNewest("_records", record);
  keepNewest("_replays", fight);
}

// In the arena nobody takes a hand in it, so they need to know no more than who fought.
void checkLadderFight(Visit& visit, const Message& fight) {
  if (!visit.accounts.fought) return;
  Message record("bcdown", "pvp_check_msg");
  for (const FieldName field :
       FieldNames{"_userid", "_rseed", "_self_heroes", "_oppo_heroes", "_oppo_userid"})
    record[field] = fight[field];
  visit.accounts.fought(qv::CheckMode::arena, record);
}

void letRivalsAttack(Visit& visit) {
  if (!visit.account.stored["_arena"]["_rank"].present()) return;
  Message arena = visit.account.stored["_arena"].makeRecord();
  const std::int64_t next = arena["_next_attack"].integer(visit.now() + betweenAttacks);
  // Nobody disturbs a fight for another rank.
  const bool fights =
      arena["_fighting"].integer() > 0 && visit.now() < arena["_last_fight"].integer() + qv::arena::coolDown;
  // Written before the return, so that the first call already fixes when the eight hours are over.
  arena["_next_attack"] = next;
  // During a fight the attack stays due, and a later call makes it.
  if (visit.now() < next || fights) return;
  arena["_next_attack"] = visit.now() + betweenAttacks;
  attack(visit, arena);
}

void tellOfAttack(Visit& visit) {
  const std::int64_t session = visit.player.record()["_sessionid"].integer();
  const Field stored = visit.account.stored["_arena"];
  // Told once in a session; a new session hears of it again as long as _attacked is set.
  if (!stored["_attacked"].flag() || stored["_told"].integer() == session) return;
  visit.account.stored["_arena"]["_told"] = session;
  Message news = qv::downmsg("down_msg");
  Message notice = news["_notify_msg"].makeRecord();
  notice["_ladder_notify"]["_is_attacked"] = 1;
  addNews(visit.account, notice);
  visit.tell(visit.account, news);
}

void payArenaPrizes(Visit& visit) {
  if (!visit.account.stored["_arena"].record().has("_rank")) return;
  constexpr std::int64_t mostDays = 30;  // of a longer absence only the last ones count
  Message arena = visit.account.stored["_arena"].makeRecord();
  // The latest 21 o'clock that has passed: at 20:00 it is now + 1 h - 24 h, yesterday evening, and
  // at 22:00 it is now + 23 h - 24 h, today.
  const std::int64_t last =
      visit.now() + qv::getSecondsUntil(qv::ClockTime{prizeHour}, visit.now()) - qv::oneDay;
  // Without a stored time it begins at last, so a newcomer is paid nothing for earlier evenings.
  std::int64_t paid = std::max(arena["_prize_time"].integer(last), last - mostDays * qv::oneDay);
  // Each evening is paid by the rank held now. If the last payment was three days before last,
  // three letters go out.
  for (; paid < last; paid += qv::oneDay) payRank(visit, arena["_rank"].int32(), paid + qv::oneDay);
  arena["_prize_time"] = last;
}

}  // namespace practice
