// How battles begin: the modes, the teams and the waves; how their parts are made, and who is there.
#include "battle/engine.h"

#include <algorithm>
#include <cstdarg>
#include <stdexcept>

#include "battle/heroes/script.h"
#include "battle/stage.h"
#include "core/debug/qvebug.h"
#include "host/protect.h"

namespace qv::battle {

namespace {

constexpr double waveTime = 90;  // seconds
constexpr size_t teamSize = 5;
// The player's side takes these as they are, the enemies mirrored: place 2 stands at x = -80 or at
// 800 + 80 = 880.
constexpr std::array<Point, teamSize> startPositions = {
    {{0, 0}, {-80, -40}, {-160, 0}, {-240, -40}, {-320, 0}}};

}  // namespace

AliveUnits::AliveUnits(const std::vector<Unit*>& units) : count(units.size()) {
  // Up to 24 units are copied into the object itself, which spares an allocation for each walk.
  // `first` then points into this very object, so a copied walker would point into the old one;
  // that is why copying is deleted.
  if (count <= few.size()) {
    std::copy(units.begin(), units.end(), few.begin());
    first = few.data();
  } else {
    many = units;
    first = many.data();
  }
}

BattleEngine::BattleEngine(std::shared_ptr<const BattleTables> own)
    : tables(own ? own : battleTables()), hasOwnTables(own != nullptr) {
  // Where dropped energy balls lie, the same in every battle.
  BattleRandom places;
  // Slot 1 lies at x = 170 and slot 10 at 800; slots 11 to 20 repeat these columns further up the
  // y axis. Entry 0 stays unused, as slots are numbered from 1.
  for (int slot = 1; slot <= 10; ++slot) slotPositions[slot] = {100 + 70.0 * slot, 210 + 30 * places.rand()};
  for (int slot = 11; slot <= 20; ++slot) {
    slotPositions[slot] = {100 + 70.0 * (slot - 10), 400 + 50 * places.rand()};
  }
}

BattleEngine::~BattleEngine() = default;

void BattleEngine::enter(const BattleSetup& setup) {
  // Checked before anything is reset, so a team that is too large leaves the previous battle
  // readable. `initTeam` relies on this limit when it indexes `startPositions`.
  for (const std::vector<HeroRecord>* team : {&setup.heroes, &setup.enemies}) {
    if (team->size() > teamSize) throw std::runtime_error("a team of " + std::to_string(team->size()));
  }
  resetStage(setup);
  // Before the first unit is made, since scripts may draw while they are installed.
  random.srand(setup.seed);
  try {
    switch (setup.mode) {
      case BattleMode::Stage:
        enterStage(setup);
        break;
      case BattleMode::GuildRaid:
        enterGuildInstance(setup);
        break;
      default:
        enterTeams(setup);
    }
  } catch (...) {
    // `resetStage` has already set `running`, so a set-up that fails halfway has to take it back.
    running = false;
    throw;
  }
  // In the arena everybody fights by themselves.
  if (setup.operations && setup.mode != BattleMode::Arena) setOperationList(*setup.operations);
}

// --- resets ---

void BattleEngine::resetStage(const BattleSetup& setup) {
  enabled = true;
  stage_ended = false;
  stage_info = nullptr;
  // Must be set before `resetBattle`, which reads the mode to decide about the clock.
  mode = setup.mode;
  arena_replay = mode == BattleMode::Replay && setup.arena_replay;
  gmMode = false;
  enableMaxAttStrategy = setup.enableMaxAttStrategy;
  ticks = 0;
  operation_list.clear();
  next_operation_index = 0;
  log_is_wrong = false;
  // Emptied before `resetBattle`, which would otherwise carry the last battle's heroes over into
  // this one.
  unit_list.clear();
  // `resetBattle` leaves the clock alone in a guild raid, so a raid gets its time here, once.
  time_limit = waveTime;
  resetBattle();
  hero_list.clear();
  hero_id_list.clear();
  loot_count = gold_count = death_count = result_stars = 0;
  mp_bonus = 1;
  origin_enemy_team.clear();
  excavate_type_id = setup.excavate_type_id;
  raid_id = setup.raid_id;
  usedDeliveredBallSlots = {};
  ballCount = 0;
  playerKaelHero = enemyKaelHero = nullptr;

  // The pools go after the lists, because `unit_list`, `alive_units`, `projectile_list` and
  // `npc_list` hold bare pointers to what the pools own.
  units.clear();
  skills.clear();
  buffs.clear();
  projectiles.clear();
  chains.clear();
  npcs.clear();
  kept.clear();
  // The shared pointer keeps this battle on the tables it began with; rows such as `stage_info`
  // are bare pointers into them.
  if (!hasOwnTables) tables = battleTables();

  decideBattleLog();
}

void BattleEngine::decideBattleLog() {
  // Without debug mode and without a view the flag stays as the caller set it.
  if (errorHandling().debug_mode) {
    do_battle_log = true;
  } else if (view) {
    // Ten in a thousand battles on screen, about one in a hundred. The draw comes from the general
    // source, so logging doesn't shift the battle's own seeded numbers.
    do_battle_log = generalRandom().between(1, 1000) <= 10;
  }
  battleLog.clear();
  random.log = nullptr;
  // Passed through "%s" so that a percent sign in the line isn't taken for a format.
  if (do_battle_log) random.log = [this](const std::string& line) { btlog("%s", line.c_str()); };
}

void BattleEngine::resetBattle() {
  next_tick = 0;
  // The waves of a guild raid share one clock.
  if (mode != BattleMode::GuildRaid) time_limit = waveTime;
  projectile_list.clear();
  npc_list.clear();
  freeze_level = 0;
  supplied = false;
  running = true;
  // Player units are added again in their old order, fallen ones included, which renumbers
  // `index_in_engine` from 1. Enemies drop out of the lists, though their objects stay in the pool
  // until the next `enter`.
  std::vector<Unit*> old = std::move(unit_list);
  unit_list.clear();
  for (auto& list : alive_units) list.clear();
  for (Unit* unit : old) {
    if (unit->camp == emCampPlayer) addUnit(*unit);
  }
}

void BattleEngine::addUnit(Unit& unit) {
  unit.previous_position = unit.position;
  unit_list.push_back(&unit);
  // Taken after the push, so the first unit has index 1.
  unit.index_in_engine = static_cast<int>(unit_list.size());
  // A fallen unit stays in `unit_list` but not among the living. A living one is entered twice,
  // under its camp and under `emCampBoth`.
  if (unit.isAlive()) {
    alive_units[unit.camp + 1].push_back(&unit);
    alive_units[emCampBoth + 1].push_back(&unit);
  }
  unit.actor = nullptr;
}

// --- modes ---

void BattleEngine::requireStage(int id) {
  stage_info = tables->stage(id);
  if (!stage_info) throw std::runtime_error("no stage " + std::to_string(id));
}

const WaveInfo& BattleEngine::requireWave(int wave) const {
  // Needs `stage_info`, so `requireStage` has to come first.
  const WaveInfo* info = tables->wave(stage_info->id, wave);
  if (!info) {
    throw std::runtime_error("no wave " + std::to_string(wave) + " of stage " +
                             std::to_string(stage_info->id));
  }
  return *info;
}

void BattleEngine::enterStage(const BattleSetup& setup) {
  requireStage(setup.stage_id);
  mp_bonus = stage_info->mpBonus;
  const WaveInfo& wave = requireWave(setup.wave);
  // The heroes must be in `unit_list` before `setupBattle`, whose `resetBattle` picks the player's
  // units out of it.
  initSelfHero(setup);
  setupBattle(wave, nullptr);
}

void BattleEngine::enterGuildInstance(const BattleSetup& setup) {
  requireStage(setup.stage_id);
  const WaveInfo& wave = requireWave(setup.wave);
  initSelfHero(setup);
  setupBattle(wave, setup.hp_info ? &*setup.hp_info : nullptr);
}

void BattleEngine::enterTeams(const BattleSetup& setup) {
  requireStage(isArenaFight() ? -1 : setup.stage_id);
  wave_id = 1;
  if (mode == BattleMode::Excavation) {
    for (size_t i = 0; i < setup.enemies.size(); ++i) {
      CarriedState state = i < setup.enemy_states.size() ? setup.enemy_states[i] : CarriedState();
      // A guard without a carried state is noted with full health and no energy.
      origin_enemy_team.push_back({setup.enemies[i].tid, static_cast<int>(state.hp_perc.value_or(wholeShare)),
                                   static_cast<int>(state.mp_perc.value_or(0)), state.custom_data});
    }
  }
  initTeam(setup, emCampPlayer);
  initTeam(setup, emCampEnemy);
  // Runs when both teams stand in the lists. Going by index with the size read afresh stays valid
  // even if a reset appends units.
  for (size_t i = 0; i < unit_list.size(); ++i) unit_list[i]->reset();
}

// --- teams ---

bool BattleEngine::comesFirst(const HeroRecord& a, const HeroRecord& b) const {
  auto range = [&](const HeroRecord& record) {
    const UnitInfo* info = tables->unit(record.tid);
    return info ? info->basicRange : 0;
  };
  // The shortest range comes first and so gets the foremost place; equal ranges go by `tid`. A
  // hero without a row counts as range 0 here.
  return std::pair(range(a), a.tid) < std::pair(range(b), b.tid);
}

void BattleEngine::initSelfHero(const BattleSetup& setup) {
  hero_list = setup.heroes;
  std::stable_sort(hero_list.begin(), hero_list.end(),
                   [&](const HeroRecord& a, const HeroRecord& b) { return comesFirst(a, b); });
  UnitConfig config;
  config.estimate_max_rank = enableMaxAttStrategy;
  // The estimate for bots gives way to the maximum one, so the two are not set together.
  config.estimate_rank = config.estimate_skill = setup.hero_is_bot && !enableMaxAttStrategy;
  for (const HeroRecord& record : hero_list) {
    Unit& unit = UnitCreate(record, emCampPlayer, config);
    unit.ai.will_cast_manual_skill = setup.hero_is_bot;
    unit_list.push_back(&unit);  // the wave adds it properly
    hero_id_list.push_back(record.tid);
  }
}

void BattleEngine::initTeam(const BattleSetup& setup, int camp) {
  bool own = camp == emCampPlayer;
  const std::vector<HeroRecord>& records = own ? setup.heroes : setup.enemies;
  // Wounds of the crusade stay in the crusade.
  static const std::vector<CarriedState> unhurt;
  const std::vector<CarriedState>& states = setup.mode == BattleMode::Arena ? unhurt
                                            : own                           ? setup.hero_states
                                                                            : setup.enemy_states;
  bool isBot = own ? setup.hero_is_bot : setup.enemy_is_bot;

  std::vector<Fighter> team;
  for (size_t i = 0; i < records.size(); ++i) {
    // There may be fewer states than heroes; the rest are made without one.
    const CarriedState* state = i < states.size() ? &states[i] : nullptr;
    // Who fell in an earlier fight stays out of this one.
    if (state && state->hp_perc && *state->hp_perc <= 0) continue;
    // The place is noted before the sort and counts the fallen: if the second of three is left
    // out, the third still has place 3. It ends up in `index_in_team`, which thus leads back to
    // the records given.
    team.push_back({&records[i], state, static_cast<int>(i) + 1});
  }
  std::stable_sort(team.begin(), team.end(),
                   [&](const Fighter& a, const Fighter& b) { return comesFirst(*a.record, *b.record); });

  // In a replay with operations the ultimates come from that list, so the heroes must not cast
  // them by themselves as well.
  bool byLog = carriesWounds(mode) || (mode == BattleMode::Replay && setup.operations);
  for (size_t i = 0; i < team.size(); ++i) {
    const HeroRecord& record = *team[i].record;
    const UnitInfo* info = tables->unit(record.tid);
    UnitConfig config;
    config.hp_mod = tables->arenaHpMult(record.level);
    config.estimate_max_rank = enableMaxAttStrategy && info && info->hero;
    config.estimate_rank = config.estimate_skill = isBot && !config.estimate_max_rank;
    Unit& unit = UnitCreate(record, camp, config, team[i].state);
    unit.index_in_team = team[i].place;
    if (own) {
      if (byLog) unit.ai.will_cast_manual_skill = false;
      hero_list.push_back(record);
      hero_id_list.push_back(record.tid);
    }
    // `i` is the place after sorting, so the team closes up where a fallen hero was left out.
    Point start = startPositions[i];
    unit.position = own ? start : Point{stage_rect.maxX - start.x, start.y};
    addUnit(unit);
  }
}

// --- waves ---

void BattleEngine::setupBattle(const WaveInfo& wave, const std::vector<double>* hpInfo) {
  // Has to come before the monsters are added, as it drops the enemies of the wave before.
  resetBattle();
  wave_id = wave.wave_id;
  monsterNum = 0;
  int place = 0;
  for (int slot = 1; slot <= static_cast<int>(wave.monsters.size()); ++slot) {
    // An id of 0 marks an empty slot. A monster that fell in an earlier attempt is still counted
    // in `monsterNum`, but not made.
    if (wave.monsters[slot - 1].id == 0) continue;
    ++monsterNum;
    CarriedState state;
    if (hpInfo && slot <= static_cast<int>(hpInfo->size())) state.hp_perc = (*hpInfo)[slot - 1];
    if (state.hp_perc && *state.hp_perc <= 0) continue;
    // `place` grows with the monsters made, while `slot` keeps the number in the wave. With slot 2
    // fallen, the monster of slot 3 gets place 1 and stands at x = 880, yet keeps `monster_idx` 3.
    addMonster(wave, slot, hpInfo ? &state : nullptr, place++);
  }
  size_t hero = 0;
  // Living heroes close up from the front in list order; a fallen one takes no place.
  for (Unit* unit : alive(emCampPlayer)) {
    if (hero < startPositions.size()) unit->position = startPositions[hero++];
  }
  // Positions and both sides are settled before the resets; the stage script then finds a complete
  // field, and the view hears of it last.
  for (size_t i = 0; i < unit_list.size(); ++i) unit_list[i]->reset();
  runStageScript(*this);
  if (view) view->onEnterStage(stage_info->id, wave_id);
}

void BattleEngine::addMonster(const WaveInfo& wave, int slot, const CarriedState* state, int place) {
  const WaveInfo::Monster& monster = wave.monsters[slot - 1];
  if (monster.level <= 0) report("Monster level missing");
  UnitConfig config;
  config.is_monster = config.estimate_rank = config.estimate_skill = true;
  // The wave gives percentages, and a boss multiplies its own on top: `monsterHp` 150 and `bossHp`
  // 200 make 1.5 * 2 = 3 times the health.
  config.hp_mod = wave.monsterHp / 100;
  config.dps_mod = wave.monsterDps / 100;
  config.money = monster.money;
  if (slot == wave.bossPosition) {
    config.is_boss = true;
    config.hp_mod *= wave.bossHp / 100;
    config.dps_mod *= wave.bossDps / 100;
    config.size_mod = wave.bossSize / 100;
  }
  HeroRecord record;
  record.tid = monster.id;
  // A missing level is reported above, and the monster then fights at level 1.
  record.level = std::max(1.0, monster.level);
  record.stars = monster.stars;
  Unit& unit = UnitCreate(record, emCampEnemy, config, state);
  unit.mp = monster.mp;
  unit.position = {stage_rect.maxX - startPositions[place].x, startPositions[place].y};
  addUnit(unit);
  unit.monster_idx = slot;
}

void BattleEngine::nextBattle() {
  // `supplied` keeps the supply from being given twice; `resetBattle` clears it for the wave to
  // come.
  if (!supplied) battleSupply();
  // A missing wave throws here, before `setupBattle` has dropped the old one.
  setupBattle(requireWave(wave_id + 1), nullptr);
  // `resetBattle` doesn't free the ball places, so a new wave has to do it here.
  usedDeliveredBallSlots = {};
}

// --- making things ---

Unit& BattleEngine::UnitCreate(const HeroRecord& proto, int camp, const UnitConfig& config,
                               const CarriedState* dyna) {
  Unit& unit = units.make(*this, proto, camp, config, dyna);
  // The script is installed before the first `idle`, so what it replaces is already in force
  // there. The unit is in no list yet; the caller adds it.
  if (heroes::Script script = heroes::findScript(unit.info.script)) script(unit);
  unit.idle();
  return unit;
}

Skill& BattleEngine::SkillCreate(const SkillEntry& entry, Unit& caster, double level) {
  // As with the makers below, the pool owns the result and the reference holds until the next
  // `enter`. Making a thing doesn't enter it in the battle's lists.
  return skills.make(entry, caster, level);
}
Buff& BattleEngine::BuffCreate(const BuffInfo& info, Unit& owner, Unit& caster) {
  return buffs.make(info, owner, caster);
}
Projectile& BattleEngine::ProjectileCreate(Skill& skill) {
  return projectiles.make(skill);
}
Chain& BattleEngine::ChainCreate(Skill& skill) {
  return chains.make(skill);
}

Npc* BattleEngine::createNpc(int npcId, bool isFlipX, Unit* owner) {
  const NpcInfo* info = tables->npc(npcId);
  // An unknown id gives null instead of throwing, so callers have to check.
  if (!info) return nullptr;
  Npc& npc = npcs.make(*this, *info, isFlipX, owner);
  npc_list.push_back(&npc);
  return &npc;
}

// --- who is there ---

Unit* BattleEngine::getUnitByIndex(int index, int camp) const {
  const std::vector<Unit*>& units = alive(camp);
  // The index counts from 1 among the living of that camp; one out of range gives null.
  return index >= 1 && index <= static_cast<int>(units.size()) ? units[index - 1] : nullptr;
}

template <typename Matches>
Unit* BattleEngine::findUnit(int camp, Matches matches) const {
  // Walks `unit_list` and not the living, so a fallen unit can be found too. The earliest added
  // wins.
  for (Unit* unit : unit_list) {
    if (unit->camp == camp && matches(*unit)) return unit;
  }
  return nullptr;
}

Unit* BattleEngine::findHero(std::string_view name) const {
  return findUnit(emCampPlayer, [&](const Unit& unit) { return unit.name == name; });
}

Unit* BattleEngine::findHero(int id) const {
  return findUnit(emCampPlayer, [&](const Unit& unit) { return unit.tid == id; });
}

Unit* BattleEngine::findMonster(std::string_view name) const {
  auto matches = [&](const Unit& unit) { return unit.name == name; };
  Unit* first = findUnit(emCampEnemy, matches);
  // The second search leaves out the first match, so both no match and two matches end in the
  // report and null.
  Unit* other = findUnit(emCampEnemy, [&](const Unit& unit) { return matches(unit) && &unit != first; });
  if (first && !other) return first;
  report("WTF! One " + std::string(name) + " was expected among the enemies");
  return nullptr;
}

Unit* BattleEngine::findBoss() const {
  Unit* boss = findUnit(emCampEnemy, [](const Unit& unit) { return unit.config.is_boss; });
  if (!boss) report("Find Boss Error");
  return boss;
}

// --- telling ---

void BattleEngine::report(const std::string& fault) const {
  host::reportFailure(fault);
}

void BattleEngine::btlog(const char* format, ...) {
  char line[1024];
  va_list arguments;
  va_start(arguments, format);
  // Cuts a line to 1023 characters instead of running past the buffer.
  std::vsnprintf(line, sizeof line, format, arguments);
  va_end(arguments);
  battleLog += line;
  battleLog += '\n';
}

}  // namespace qv::battle
