// Every battle script fights: its unit stands on both sides of many battles, alone among others, is played by
// hand and by itself. No fault is reported, each battle can be fought again to the same end, and between them
// the battles reach every operation that a script replaces. They end as they always did, too: a file keeps a
// checksum of each end, and one of the tables by which they were fought.
#include <cxxabi.h>

#include <map>
#include <set>
#include <sstream>

#include "battle/fixture.h"
#include "battle/heroes/script.h"
#include "core/literal.h"
#include "host/codecs.h"
#include "host/files.h"
#include "tables/units.h"

namespace qv::battle {

namespace {

// A skill of a stranger: its name, and columns of its row that differ from those of the skill it was.
struct NewSkill {
  NewSkill(const char* name, std::map<std::string, std::string> columns = {})
      : name(name), columns(std::move(columns)) {}
  std::string name;
  std::map<std::string, std::string> columns;
};

// A unit for a script that no row of the table names, or that does more for the awakened: an awakened copy of
// another unit, some of whose skills go by the names that the script looks for.
struct Stranger {
  std::string script;
  std::string from;
  std::map<std::string, NewSkill> skills;
};

const Stranger strangers[] = {
    {"Bone", "Bone", {{"Bone_ult", "Bone_awake"}}},
    {"ExPhoenix",
     "Phoenix",
     {{"Phoenix_ult", "ExPhoenix_ult"},
      {"Phoenix_pasv", "ExPhoenix_pasv"},
      {"Phoenix_atk", "ExPhoenix_atk"},
      {"Phoenix_atk2", "ExPhoenix_atk2"},
      {"Phoenix_atk3", "ExPhoenix_atk3"}}},
    {"ExBossHuskar",
     "BossHuskar",
     {{"BossHuskar_atk2", "ExBossHuskar_atk2"},
      {"BossHuskar_atk3", "ExBossHuskar_atk3"},
      {"BossHuskar_atk5", "ExBossHuskar_atk5"}}},
    {"ExBossSpider",
     "BossHuskar",
     {{"BossHuskar_atk4", "ExBossSpider_atk2"}, {"BossHuskar_atk2", "ExBossSpider_atk4"}}},
    {"ExSilverDragon",
     "SilverDragon",
     {{"SilverDragon_atk_ice", "ExSilverDragon_atk_ice"},
      {"SilverDragon_atk2_ice", "ExSilverDragon_atk2_ice"},
      {"SilverDragon_atk3_ice", "ExSilverDragon_atk3_ice"},
      {"SilverDragon_atk4_ice", "ExSilverDragon_frozen"},
      {"SilverDragon_ice_mark", "ExSilverDragon_ice_mark"}}},
    {"ExLoz",
     "Zeus",
     {{"Zeus_ult", {"ExLoz_ult", {{"Track Type", "projectile"}, {"Tile XY Speed", "500"}}}},
      {"Zeus_atk2", {"ExLoz_atk2", {{"Buff ID", "14"}}}},
      {"Zeus_atk3", {"ExLoz_atk4", {{"Track Type", "projectile"}, {"Tile XY Speed", "500"}}}}}},
    {"SB", "ES", {{"ES_ult", "SB_ult"}, {"ES_atk2", "SB_awake"}, {"ES_atk3", "SB_atk2"}}},
    {"WD", "VS", {{"VS_ult", "WD_atk4"}, {"VS_atk2", "WD_atk3"}, {"VS_atk3", "WD_ult"}}},
    {"Lina", "Lina", {{"Lina_atk2", "Lina_atk4"}, {"Lina_atk3", "Lina_awake"}}},
    {"Ursa",
     "THD",
     {{"THD_ult", {"Ursa_ult", {{"Damage Type", "AD"}, {"Basic Num", "50"}}}},
      {"THD_atk2", "Ursa_awake"},
      {"THD_atk3", "Ursa_pasv3"},
      {"THD_atk", "Ursa_atk"}}},
    {"CM", "CM", {}},
    {"Naga", "Naga", {{"Naga_atk3", "Naga_awake"}}},
    {"OK", "OK", {}},
    {"TH", "TH", {}},
    {"Viper", "Viper", {}},
};
constexpr int firstStranger = 901;

// A packaged table as lines of cells, to which copies of its rows can be added.
class Sheet {
 public:
  explicit Sheet(const std::string& path) : path(path), text(host::readFile(path).value()) {
    size_t begin = 0;
    for (size_t end; (end = text.find('\n', begin)) != std::string::npos; begin = end + 1) {
      lines.push_back(cells(text.substr(begin, end - begin)));
    }
  }
  // Adds a copy of every row that has this value in this column, after a change.
  template <typename Change>
  void copyRows(const std::string& column, const std::string& value, Change change) {
    size_t count = lines.size();
    for (size_t i = 2; i < count; ++i) {
      if (lines[i][place(column)] != value) continue;
      std::vector<std::string> row = lines[i];
      change([&](const std::string& name) -> std::string& { return row[place(name)]; });
      for (size_t cell = 0; cell < row.size(); ++cell) text += (cell > 0 ? "," : "") + row[cell];
      text += '\n';
    }
  }
  std::string find(const std::string& column, const std::string& value, const std::string& wanted) const {
    for (const auto& line : lines) {
      if (line[place(column)] == value) return line[place(wanted)];
    }
    throw std::runtime_error("no " + value + " in " + path);
  }
  void provide(const std::string& name) const { provideDataTable(DataTable::parse(name, path, text)); }

 private:
  static std::vector<std::string> cells(const std::string& line) {
    std::vector<std::string> found(1);
    for (char letter : line) letter == ',' ? void(found.emplace_back()) : found.back().push_back(letter);
    return found;
  }
  size_t place(const std::string& column) const {
    const std::vector<std::string>& names = lines[1];
    const auto found = std::find(names.begin(), names.end(), column);
    if (found == names.end()) throw std::runtime_error("no column " + column + " in " + path);
    return found - names.begin();
  }

  std::string path;
  std::string text;
  std::vector<std::vector<std::string>> lines;
};

std::shared_ptr<const BattleTables> tablesWithStrangers() {
  clearDataTable();  // another test's
  Sheet units("data/tables/Unit.csv"), ranks("data/tables/UnitRank.csv");
  Sheet skills("data/tables/SkillGroup.csv"), rows("data/tables/Skill.csv");
  int id = firstStranger;
  int group = 90000;
  for (const Stranger& stranger : strangers) {
    std::string from = units.find("Name", stranger.from, "ID");
    std::string own = std::to_string(id++);
    units.copyRows("ID", from, [&](auto cell) {
      cell("ID") = own;
      cell("Name") = "Stranger" + own;
      cell("Script") = "battle/heroes/" + stranger.script;
      cell("Period Group") = "";
    });
    ranks.copyRows("Unit ID", from, [&](auto cell) { cell("Unit ID") = own; });
    skills.copyRows("Caster ID", from, [&](auto cell) {
      cell("Caster ID") = own;
      auto renamed = stranger.skills.find(cell("Skill Name"));
      if (renamed == stranger.skills.end()) return;
      cell("Skill Name") = renamed->second.name;
      if (renamed->second.columns.empty()) return;
      std::string copied = std::exchange(cell("Skill Group ID"), std::to_string(++group));
      rows.copyRows("Skill Group ID", copied, [&](auto column) {
        column("Skill Group ID") = std::to_string(group);
        for (const auto& [name, value] : renamed->second.columns) column(name) = value;
      });
    });
  }
  units.provide("Unit");
  skills.provide("SkillGroup");
  rows.provide("Skill");
  ranks.provide("UnitRank");
  std::shared_ptr<const BattleTables> tables = BattleTables::read();
  clearDataTable();
  return tables;
}

std::string checksumOf(std::string_view text) {
  return host::md5(text).substr(0, 8);
}

// Of what the fighters are made of: here they wear no items and fight on no stage.
std::string checksumOf(const BattleTables& tables) {
  static const std::set<std::string> unused = {"equip", "hero_equip", "enhancement",
                                               "Stage", "Battle",     "Raid"};
  std::string text;
  for (const auto& table : tables.dataTables()) {
    if (unused.contains(table->name())) continue;
    text += table->name();
    for (const DataRow* row : table->rows()) {
      for (const std::string& column : row->columns().names) text += serialize((*row)[column]) + ",";
    }
  }
  return checksumOf(text);
}

class AllScriptsTest : public BattleTest {
 protected:
  static HeroRecord fighter(int tid, int seed) {
    HeroRecord record = hero(tid, 30 + 10 * (seed % 5), 1 + seed % 5, 4 + seed % 8);
    record.skill_levels = std::vector<int>(13, 20);
    record.awakened = tid >= firstStranger;
    return record;
  }

  // The unit and four companions on one side, it alone among others on the other side.
  static BattleSetup setupFor(int tid, int seed) {
    BattleSetup setup;
    setup.mode = seed % 2 == 0 ? BattleMode::Arena : BattleMode::Crusade;
    setup.stage_id = -1;
    setup.seed = seed;
    for (int i = 0; i < 4; ++i) {
      setup.heroes.push_back(fighter(1 + (tid + 11 * i + seed) % 54, seed));
      setup.enemies.push_back(fighter(1 + (tid + 7 * i + 3 * seed) % 54, seed));
    }
    setup.heroes.push_back(fighter(tid, seed));
    setup.enemies.push_back(fighter(tid, seed));
    // Monsters and bosses get their strength from their level alone.
    setup.hero_is_bot = !isHeroId(tid);
    setup.enemy_is_bot = setup.hero_is_bot || seed % 3 == 0;
    return setup;
  }

  // In every third fight all have health for a long time, so that skills that come late have their turn.
  void toughen() {
    for (Unit* unit : simulation.unit_list) {
      unit->config.hp_mod = 30;
      unit->rebuild();
      unit->hp = unit->attribs[Attribute::HP];
    }
  }

  // Taps a portrait that is ready, and now and then one that waits for a second tap.
  void playByHand() {
    for (Unit* unit : simulation.alive(emCampPlayer)) {
      if (unit->ai.will_cast_manual_skill) continue;
      bool secondTap = simulation.ticks % 16 == 0 && unit->current_skill && unit->current_skill->canTrigger();
      if (!unit->can_cast_manual && !secondTap) continue;
      simulation.manuallyCastSkill(*unit);
      return;
    }
  }

  BattleExit fight(const BattleSetup& setup) {
    simulation.enter(setup);
    if (setup.seed % 3 == 0) toughen();
    while (simulation.running) {
      if (!setup.operations) playByHand();
      simulation.tick();
    }
    return simulation.exitReport(resultVictory);
  }

  // The end of the last battle. Where even one random number more was drawn, something else has happened.
  std::string checksumOfEnd() {
    std::ostringstream text;
    text << endOf(simulation) << simulation.rand();
    for (std::int64_t operation : simulation.getOprationList()) text << " " << operation;
    return checksumOf(text.str());
  }

  // What scripts have replaced, but no battle has called.
  static std::set<std::string> unreached() {
    std::set<std::string> found;
    for (const HookUse* use = HookUse::first; use; use = use->next) {
      char* name = abi::__cxa_demangle(use->replacement, nullptr, nullptr, nullptr);
      if (!use->reached && std::string_view(name).find("battle::heroes::") != std::string_view::npos)
        found.insert(name);
      free(name);
    }
    return found;
  }

  std::shared_ptr<const BattleTables> tables = tablesWithStrangers();
  BattleEngine simulation{tables};
};

TEST_F(AllScriptsTest, FightWithoutFaultAndReplay) {
  constexpr int seeds = 10;
  std::set<heroes::Script> fought;
  std::string ends;
  for (int tid = 1; tid < firstStranger + static_cast<int>(std::size(strangers)); ++tid) {
    const UnitInfo* info = tables->unit(tid);
    heroes::Script script = info ? heroes::findScript(info->script) : nullptr;
    if (!script) continue;
    fought.insert(script);
    for (int seed = 1; seed <= seeds; ++seed) {
      SCOPED_TRACE(info->name + ", seed " + std::to_string(seed));
      BattleSetup setup = setupFor(tid, seed);
      BattleExit first = fight(setup);
      ends += info->name + ", seed " + std::to_string(seed) + ": " + checksumOfEnd() + "\n";
      setup.operations = first.operations;
      BattleExit again = fight(setup);
      EXPECT_EQ(again.self_heroes, first.self_heroes);
      EXPECT_EQ(again.oppo_heroes, first.oppo_heroes);
      EXPECT_TRUE(faults.empty()) << faults.front();
      faults.clear();
    }
  }
  for (const heroes::NamedScript& script : heroes::allScripts()) {
    EXPECT_TRUE(fought.contains(script.script)) << script.name << " has never fought";
  }
  for (const std::string& replacement : unreached()) ADD_FAILURE() << replacement << " was never reached";

  constexpr const char* file = "tests/battle/allscripts.txt";
  const std::string tablesLine = "tables: " + checksumOf(*tables) + "\n";
  const std::string recorded = host::readFile(file).value_or("");
  if (recordsBattles() || recorded.starts_with(tablesLine)) {
    expectRecorded(file, tablesLine + ends);
  } else if (!recorded.ends_with("\n" + ends)) {
    ADD_FAILURE()
        << "Battles end otherwise than recorded, because heroes, monsters or skills have changed: record "
           "them anew, before any change of the code, by RECORD_BATTLES=1 build/test_battle";
  }
}

}  // namespace
}  // namespace qv::battle
