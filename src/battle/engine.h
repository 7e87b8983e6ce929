#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "battle/buff.h"
#include "battle/npc.h"
#include "battle/pool.h"
#include "battle/projectile.h"
#include "battle/setup.h"
#include "battle/skill.h"
#include "battle/unit.h"
#include "battle/view.h"
#include "core/random.h"
#include "tables/battletables.h"

namespace qv::battle {

inline constexpr double tick_interval = 0.125;  // seconds

// What the player did by hand, with the tick at whose start it takes effect.
struct BattleOperation {
  int op = 0;  // 0: the ultimate of a unit, 5: an energy ball picked
  int wave = 0;
  std::int64_t tick = 0;
  int unit_index = 0;
  std::array<int, 2> ext{};  // op 5: ball, holding slot
};

// Living units as they stand now, the last added first. The walk goes over a copy, so units may die or be
// summoned meanwhile: who has died is left out, who is new is not met.
class AliveUnits {
 public:
  explicit AliveUnits(const std::vector<Unit*>& units);
  AliveUnits(const AliveUnits&) = delete;

  class Iterator {
   public:
    Unit* operator*() const { return *(place - 1); }
    Iterator& operator++() {
      --place;
      skipDead();
      return *this;
    }
    bool operator!=(const Iterator& other) const { return place != other.place; }

   private:
    friend class AliveUnits;
    Iterator(Unit* const* place, Unit* const* first) : place(place), first(first) { skipDead(); }
    void skipDead() {
      while (place != first && !(*(place - 1))->isAlive()) --place;
    }
    Unit* const* place;
    Unit* const* first;
  };
  Iterator begin() const { return {first + count, first}; }
  Iterator end() const { return {first, first}; }

 private:
  std::array<Unit*, 24> few;
  std::vector<Unit*> many;
  Unit* const* first;
  size_t count;
};

// One battle: its units, missiles and boss parts, its clock, its log of operations and its random source. The
// same set-up, seed and operations give the same battle, with or without a screen, and any number of battles
// can run side by side. After its end a battle stays readable until `enter` begins the next one.
//
// Headless:  engine.enter(setup); engine.run(); engine.exitReport(engine.result())
// On screen: set `view`, enter, then call `update` once a frame.
class BattleEngine {
 public:
  // Without tables of its own it fights by those of the package, as they are when a battle begins.
  explicit BattleEngine(std::shared_ptr<const BattleTables> own = nullptr);
  BattleEngine(const BattleEngine&) = delete;
  ~BattleEngine();

  // --- beginning ---
  // Seeds the random source and sets the battle up, ready for its first tick. Throws std::runtime_error when
  // the set-up names rows that no table has, or more than five heroes.
  void enter(const BattleSetup& setup);
  // The end of this battle shows the time-out screen and sends nothing. Dormant.
  void enterGmMode() { gmMode = true; }

  // --- running ---
  // A frame of the screen: at most one tick, so a slow device plays slower but never differently.
  void update(double dt);
  void tick();
  // Headless: ticks until the battle has ended.
  void run();
  void nextBattle();
  void battleSupply(bool supplyEnemy = false);

  // --- what the player does ---
  void manuallyCastSkill(Unit& unit);
  void manualTapBall(Unit& deliverer, int ball, int slot, bool nexttick);
  std::vector<std::int64_t> getOprationList() const;
  void setOperationList(const std::vector<std::int64_t>& packed);

  // --- ending ---
  void victory(bool skip = false);
  void exitStage(int result, bool exitFlag = false);
  // How a battle ended that nobody left.
  BattleResult result() const;
  BattleExit exitReport(int result) const;
  void getBattleResult(std::vector<EndState>& own, std::vector<EndState>& enemy,
                       std::vector<bool>& hired) const;
  std::array<int, 5> getEnemyHpInfo() const;  // ten-thousandths by monster slot
  struct SlotHealth {
    double HP = 0, SumHP = 0;
  };
  std::array<SlotHealth, 5> getEnemyFinalHpInfo() const;
  double getEnemyTotalHp() const;
  // The share of the wave's health that is gone, and how much that is.
  std::pair<double, double> getEenemyConsumePercent() const;
  std::int64_t getPlayerTotalDamage() const;
  int getMercenaryNum() const;

  // --- making things; they live until the next battle begins ---
  Unit& UnitCreate(const HeroRecord& proto, int camp, const UnitConfig& config = {},
                   const CarriedState* dyna = nullptr);
  Skill& SkillCreate(const SkillEntry& entry, Unit& caster, double level);
  Buff& BuffCreate(const BuffInfo& info, Unit& owner, Unit& caster);
  Projectile& ProjectileCreate(Skill& skill);
  Chain& ChainCreate(Skill& skill);
  // Keeps any object until the next battle begins: the state of a script, for example.
  template <typename Object>
  Object& keep(Object object) {
    auto owned = std::make_shared<Object>(std::move(object));
    kept.push_back(owned);
    return *owned;
  }

  // --- taking part ---
  void summonUnit(Unit& unit, Point position, Unit* summoner, std::string_view bornActionName = "Birth");
  void addProjectile(Projectile* projectile);  // none: nothing
  void addChain(Chain* chain);                 // none: nothing
  Npc* createNpc(int npcId, bool isFlipX, Unit* owner);
  void onUnitDie(Unit& unit, Unit* killer);
  void onNpcDie(Npc& npc);
  void freeze();
  void unfreeze(bool force = false);
  double rand() { return random.rand(); }

  // --- who is there ---
  AliveUnits foreachAliveUnit(int camp) const { return AliveUnits(alive(camp)); }
  // The same units in the order of their addition, for walks that change nothing.
  const std::vector<Unit*>& alive(int camp) const { return alive_units[camp + 1]; }
  Unit* getUnitByIndex(int index, int camp) const;
  int getUnitNum(int camp) const { return static_cast<int>(alive(camp).size()); }
  Unit* findHero(std::string_view name) const;
  Unit* findHero(int id) const;                    // dormant
  Unit* findMonster(std::string_view name) const;  // none when several answer to the name; dormant
  Unit* findBoss() const;

  // --- places of energy balls ---
  // The log names balls by their number, so each battle counts its own.
  int increBall() { return ++ballCount; }
  int getDeliveredEmptySlot(double x);
  int getManualDeliveredEmptySlot(double x);
  EnergyBallManager::Slot* getAvailableBallSlot(const Unit& deliverer) const;
  void deliverBall(Unit& unit, Skill& skill, int eventIndex);
  std::array<bool, 21> usedDeliveredBallSlots{};  // [1] to [20]
  std::array<Point, 21> slotPositions;

  // --- battle log ---
  // Whether this battle keeps a log: a text trace of all that happens. It slows the battle down a lot;
  // whoever wants the log of a battle that is over can fight it again.
  bool do_battle_log = false;
  std::string battleLog;
  void btlog(const char* format, ...) __attribute__((format(printf, 2, 3)));
  // Writes the log to a file of the writable folder, named by the time of day.
  void saveBattleLog() const;

  // Tells the developer of a fault in data or in a log; the battle goes on.
  void report(const std::string& fault) const;

  // --- state, to be read ---
  std::shared_ptr<const BattleTables> tables;
  BattleView* view = nullptr;  // none: headless
  BattleRandom random;

  bool enabled = false;  // from the beginning of a battle to its end
  bool stage_ended = false;
  bool running = false;
  BattleMode mode = BattleMode::Stage;
  bool arena_replay = false;  // a Replay of an arena fight
  // Nobody casts by hand in the arena, nor where a fight of it is shown again.
  bool isArenaFight() const { return mode == BattleMode::Arena || arena_replay; }
  bool gmMode = false;
  const StageInfo* stage_info = nullptr;
  struct {
    double minX = 0, maxX = 800, minY = -120, maxY = 120;
  } stage_rect;

  std::int64_t ticks = 0;
  double next_tick = 0;
  double time_limit = 0;
  int wave_id = 0;
  int monsterNum = 0;
  double mp_bonus = 1;
  int freeze_level = 0;
  bool supplied = false;

  std::vector<Unit*> unit_list;
  std::vector<Entity*> projectile_list;
  std::vector<Npc*> npc_list;
  std::vector<BattleOperation> operation_list;
  size_t next_operation_index = 0;
  bool log_is_wrong = false;          // and that was reported
  std::vector<HeroRecord> hero_list;  // the player's team in its order on the field
  std::vector<int> hero_id_list;

  int result_stars = 0;
  int death_count = 0;
  int loot_count = 0, gold_count = 0;  // picked up on the screen, which counts them
  int raid_id = 0;
  int excavate_type_id = 0;
  Unit* playerKaelHero = nullptr;
  Unit* enemyKaelHero = nullptr;

  // Development: runs at the start of every tick.
  std::function<void()> beforeTick;

 private:
  // A hero of either side before it becomes a unit.
  struct Fighter {
    const HeroRecord* record;
    const CarriedState* state;
    int place;  // in the records given, from 1
  };

  void resetStage(const BattleSetup& setup);
  void decideBattleLog();
  void resetBattle();
  void enterStage(const BattleSetup& setup);
  void enterGuildInstance(const BattleSetup& setup);
  void enterTeams(const BattleSetup& setup);
  void initSelfHero(const BattleSetup& setup);
  void initTeam(const BattleSetup& setup, int camp);
  void setupBattle(const WaveInfo& wave, const std::vector<double>* hpInfo);
  void addMonster(const WaveInfo& wave, int slot, const CarriedState* state, int place);
  void addUnit(Unit& unit);
  void requireStage(int id);
  const WaveInfo& requireWave(int wave) const;
  bool comesFirst(const HeroRecord& a, const HeroRecord& b) const;

  void note(const BattleOperation& operation);
  void applyOperations();
  void perform(const BattleOperation& operation);
  void reportLog(const std::string& fault);
  void updateEntities();
  void checkEnd();
  void onBattleEnd();
  void logTick();
  void printStatistics() const;

  template <typename Matches>
  Unit* findUnit(int camp, Matches matches) const;
  int nearestEmptySlot(double x, int first) const;
  int getStageProgress() const;
  int getRaidProgress(int stageProgress) const;

  std::array<std::vector<Unit*>, 3> alive_units;  // by camp + 1
  std::vector<EndState> origin_enemy_team;        // excavation: the guards as they stood before the fight
  int ballCount = 0;
  bool enableMaxAttStrategy = false;
  const bool hasOwnTables;

  Pool<Unit> units;
  Pool<Skill> skills;
  Pool<Buff> buffs;
  Pool<Projectile> projectiles;
  Pool<Chain> chains;
  Pool<Npc> npcs;
  std::vector<std::shared_ptr<void>> kept;
};

}  // namespace qv::battle
