/*
 * Turns the rows of the data tables into typed records for battles and finds them by id.
 * `battleTables` hands out one shared set, which `BattleTables::read` creates and `Reader` fills.
 * Figures come first, then buffs, units, stages and items, because later records point at earlier
 * ones or copy them. Those pointers and spans lead into the set itself, so its entries must stay
 * in place once others refer to them. A skill keeps its base values and its growths apart, and
 * `getSkillInfo` joins them for a given level.
 */
#include "tables/battletables.h"

#include <algorithm>
#include <cmath>

#include "host/fromfiles.h"
#include "host/protect.h"

namespace qv {

namespace {

// A number of a skill's info under the name of its column.
struct NumberColumn {
  ColumnName name;
  // Gives a reference, so that one entry serves to fill the field from a row, to read its first
  // value and to write the grown one.
  double& (*field)(SkillInfo&);
};

// Used both to read a skill's row and to find the column that a growth names, so a column added
// here can be read and can grow at once. "CD" is not among them, as it comes from the row of the
// skill group. The script arguments are stored from place 1, as their columns count.
constexpr NumberColumn skillNumbers[] = {
    {"Init CD", [](SkillInfo& info) -> double& { return info.initCd; }},
    {"Global CD", [](SkillInfo& info) -> double& { return info.globalCd; }},
    {"Cost MP", [](SkillInfo& info) -> double& { return info.costMp; }},
    {"Gain MP", [](SkillInfo& info) -> double& { return info.gainMp; }},
    {"Max Range", [](SkillInfo& info) -> double& { return info.maxRange; }},
    {"Min Range", [](SkillInfo& info) -> double& { return info.minRange; }},
    {"Plus Ratio", [](SkillInfo& info) -> double& { return info.plusRatio; }},
    {"Basic Num", [](SkillInfo& info) -> double& { return info.basicNum; }},
    {"CRIT%", [](SkillInfo& info) -> double& { return info.critPercent; }},
    {"LFS%", [](SkillInfo& info) -> double& { return info.lfsPercent; }},
    {"Knock Up", [](SkillInfo& info) -> double& { return info.knockUp; }},
    {"Knock Back", [](SkillInfo& info) -> double& { return info.knockBack; }},
    {"Move Forward", [](SkillInfo& info) -> double& { return info.moveForward; }},
    {"Shape Arg1", [](SkillInfo& info) -> double& { return info.shapeArg1; }},
    {"Shape Arg2", [](SkillInfo& info) -> double& { return info.shapeArg2; }},
    {"X Shift", [](SkillInfo& info) -> double& { return info.xShift; }},
    {"Tile Distance", [](SkillInfo& info) -> double& { return info.tileDistance; }},
    {"Tile XY Speed", [](SkillInfo& info) -> double& { return info.tileXYSpeed; }},
    {"Tile Z Speed", [](SkillInfo& info) -> double& { return info.tileZSpeed; }},
    {"Tile Gravity", [](SkillInfo& info) -> double& { return info.tileGravity; }},
    {"Tile OTT Height", [](SkillInfo& info) -> double& { return info.tileOTTHeight; }},
    {"Chain Jumps", [](SkillInfo& info) -> double& { return info.chainJumps; }},
    {"Chain Gap", [](SkillInfo& info) -> double& { return info.chainGap; }},
    {"Point Zorder", [](SkillInfo& info) -> double& { return info.pointZorder; }},
    {"Impact Zorder", [](SkillInfo& info) -> double& { return info.impactZorder; }},
    {"Script Arg1", [](SkillInfo& info) -> double& { return info.scriptArg[1]; }},
    {"Script Arg2", [](SkillInfo& info) -> double& { return info.scriptArg[2]; }},
    {"Script Arg3", [](SkillInfo& info) -> double& { return info.scriptArg[3]; }},
    {"Script Arg4", [](SkillInfo& info) -> double& { return info.scriptArg[4]; }},
    {"Script Arg5", [](SkillInfo& info) -> double& { return info.scriptArg[5]; }},
    {"Script Arg6", [](SkillInfo& info) -> double& { return info.scriptArg[6]; }},
};

// The place of a text in a list, or the number of entries when it is not there.
template <size_t count>
size_t placeOf(const std::array<std::string_view, count>& list, std::string_view text) {
  return std::find(list.begin(), list.end(), text) - list.begin();
}

// The place of a name is cast to `ControlEffect`, so this order must be that of the enum. Names
// are compared letter for letter, so the spelling here has to be the one in the table.
constexpr std::array<std::string_view, 16> effectNames = {
    "frozen",       "stun",         "immoblilize",  "silence",        "disarm",    "disableAI",
    "imprisonment", "untargetable", "invulnerable", "uncontrollable", "enchanted", "building",
    "stable",       "fix",          "unheal",       "noHPR"};

// The names start one above `None`: "active" at place 0 becomes the value 1. A text that is not
// listed, an empty one too, gives `None`.
ActiveType activeTypeOf(std::string_view text) {
  static constexpr std::array<std::string_view, 4> names = {"active", "passive", "aura", "negative_aura"};
  size_t place = placeOf(names, text);
  return place < names.size() ? static_cast<ActiveType>(place + 1) : ActiveType::None;
}

// Here the empty cell has a place of its own, so place and value are the same and "AD" is 1. A
// text that is not listed comes out as 5, the number of names.
DamageType damageTypeOf(std::string_view text) {
  static constexpr std::array<std::string_view, 5> names = {"", "AD", "AP", "Holy", "Heal"};
  return static_cast<DamageType>(placeOf(names, text));
}

TrackType trackTypeOf(std::string_view text) {
  static constexpr std::array<std::string_view, 3> names = {"", "projectile", "chain"};
  return static_cast<TrackType>(placeOf(names, text));
}

// Shifted by one like the active types: "self" at place 0 becomes the value 1, and what is not
// listed becomes `Unknown`.
TargetType targetTypeOf(std::string_view text) {
  static constexpr std::array<std::string_view, 11> names = {"self",      "target",  "random",   "weakest",
                                                             "strongest", "nearest", "farthest", "maxmp",
                                                             "minmp",     "maxint",  "minhp"};
  size_t place = placeOf(names, text);
  return place < names.size() ? static_cast<TargetType>(place + 1) : TargetType::Unknown;
}

// Only "self" is compared; whatever else stands in the cell means the target.
AreaOrigin areaOriginOf(std::string_view text) {
  if (text.empty()) return AreaOrigin::None;
  return text == "self" ? AreaOrigin::Self : AreaOrigin::Target;
}

AreaShape areaShapeOf(std::string_view text) {
  static constexpr std::array<std::string_view, 4> names = {"rectangle", "circle", "halfcircle",
                                                            "quartercircle"};
  size_t place = placeOf(names, text);
  return place < names.size() ? static_cast<AreaShape>(place + 1) : AreaShape::Unknown;
}

// Columns that come in a numbered row, such as "Monster 2 ID".
std::string numbered(std::string_view before, int number, std::string_view after = "") {
  return std::string(before) + std::to_string(number) + std::string(after);
}

// A percentage whose empty cell means a value of its own.
double percentOf(const DataRow& row, ColumnName column, double ifEmpty) {
  // A written 0 cannot be told from an empty cell, so both give `ifEmpty`. A table cannot ask for
  // 0 percent this way.
  double percent = row.number(column);
  return percent == 0 ? ifEmpty : percent;
}

}  // namespace

// The prefix lets one row carry several sets: without one, strength comes from "STR", with "E."
// from "E.STR" and with "+" from "+STR".
AttributeValues attributesOf(const DataRow& row, std::string_view prefix) {
  AttributeValues values;
  for (size_t i = 0; i < attributeCount; ++i) {
    values.values[i] = row.optional(std::string(prefix) + std::string(attrib_names[i])).number();
  }
  return values;
}

// Takes as many attributes as `StarGrowth` has places, from the front of their common order, out
// of columns such as "+STR1" to "+STR5". Stars index the inner list directly, so its place 0 is
// not filled from the row.
StarGrowth growthOf(const DataRow& row) {
  StarGrowth growth{};
  for (size_t attribute = 0; attribute < growth.size(); ++attribute) {
    for (int stars = 1; stars <= 5; ++stars) {
      growth[attribute][stars] = row.number(numbered("+" + std::string(attrib_names[attribute]), stars));
    }
  }
  return growth;
}

// Slots count from 1 in the columns and from 0 in `items`: "Equip1 ID" goes to place 0.
RankPlan::RankPlan(const DataRow& row) : levelRequirement(row.number("LvReq")) {
  for (int slot = 1; slot <= equipSlots; ++slot)
    items[slot - 1] = row.integer(numbered("Equip", slot, " ID"));
}

// Each price is what one step costs, not a sum from the start. With prices 10, 20, 30 and 35
// points, the first two steps leave 25 and 5, the third would go below 0, and the level is 2.
// Exactly 30 points also reach level 2, since 0 left over is enough. A price of 0 ends the levels
// that can be reached.
int enhancementLevel(const std::array<double, 5>& prices, double exp) {
  int level = 0;
  for (double price : prices) {
    exp -= price;
    if (price == 0 || exp < 0) break;
    ++level;
  }
  return level;
}

const Phase* PuppetInfo::action(std::string_view name) const {
  for (const Phase& phase : actions) {
    if (phase.action_name == name) return &phase;
  }
  return nullptr;
}

bool BuffInfo::lists(ControlEffect effect) const {
  return std::find(controlEffects.begin(), controlEffects.end(), effect) != controlEffects.end();
}

// Starts from fresh copies of the base values, so calls for different levels do not build on each
// other. Without a buff, `buffInfo` is left as the caller passed it.
void SkillEntry::getSkillInfo(double level, SkillInfo& info, BuffInfo& buffInfo) const {
  info = base;
  if (buff) {
    buffInfo = *buff;
    // Points at the caller's own buff, which therefore has to live as long as `info` is used and
    // must not move.
    info.buff_info = &buffInfo;
  }
  // Every entry grows the value of the row, so a later one for the same column takes the place of an earlier.
  for (const Growth& growth : growths) {
    // Level 1 gives the value of the row itself: with 100 at first and 20 more per level, level 3
    // gives 140.
    double value = growth.first + (level - 1) * growth.more;
    if (growth.skillField) {
      growth.skillField(info) = value;
    } else if (growth.buffField) {
      growth.buffField(buffInfo) = value;
    } else {
      // Read without a check because `findGrowingColumn` lets through only growths that have one
      // of the three targets, and those of a buff only where the skill has one.
      buffInfo.attributes[*growth.buffAttribute] = value;
    }
  }
}

// Fills the tables in the order in which they need each other.
struct BattleTables::Reader {
  BattleTables& to;

  std::shared_ptr<const DataTable> table(TableName name) {
    // The result holds on to each table it was read from. `lists` is keyed by the addresses of
    // rows, which stay unique only while the tables live.
    to.sources.push_back(getDataTable(name));
    return to.sources.back();
  }

  // Buffs, units, stages and items look back, never ahead. Buffs, units and NPCs look up figures,
  // and a figure not yet read would be reported as missing. Skills copy their buff, and would be
  // left without one if units came before buffs.
  void readAll() {
    readPuppets();
    readBuffs();
    readUnits();
    readStages();
    readItems();
  }

  void readPuppets() {
    auto durations = table("AnimDuration");
    auto frames = table("AnimAtkFrame");
    for (const auto& [key, entry] : table("Puppet")->levels().entries) {
      const DataRow* row = entry.row;
      PuppetInfo& puppet = to.puppets[key.text];
      puppet.name = key.text;
      puppet.resource = row->text("Resource");
      puppet.scale = percentOf(*row, "Scale", 1);
      puppet.scaleXInverse = row->flag("ScaleX Inverse");
      // The figure stays in the table with its name and scale, just without actions, so a later
      // lookup of the name still finds it.
      if (puppet.resource.empty()) {
        host::reportFailure("nil resourceName in table Puppet puppet -> " + puppet.name);
        continue;
      }
      // Both animation tables are keyed by the resource with ".cha" behind it, then by the action.
      readActions(puppet, durations->level(puppet.resource + ".cha"),
                  frames->level(puppet.resource + ".cha"));
    }
  }

  // Calls `read(number, row)` for every row of a table that is keyed by a number alone.
  template <typename Read>
  void readNumbered(TableName name, Read read) {
    for (const auto& [key, entry] : table(name)->levels().entries) {
      if (!key.isText && entry.row) read(static_cast<int>(key.number), *entry.row);
    }
  }

  static void readActions(PuppetInfo& puppet, const DataLevel* durations, const DataLevel* frames) {
    // Without durations the figure has no actions at all; without frames, further down, an action
    // keeps its duration and has no events.
    if (!durations) return;
    for (const auto& [key, entry] : durations->entries) {
      Phase& phase = puppet.actions.emplace_back();
      phase.action_name = key.text;
      phase.duration = entry.row->number("Duration");
      const DataLevel* events = frames ? frames->level(key) : nullptr;
      if (!events) continue;
      for (const auto& [time, event] : events->entries) {
        phase.event_list.push_back(
            {event.row->number("X"), event.row->number("Y"), event.row->number("Time")});
      }
      // Puts the events in order of time, whatever order the table gives. Those at the same time
      // keep the order in which they were read.
      std::stable_sort(phase.event_list.begin(), phase.event_list.end(),
                       [](const AttackFrame& a, const AttackFrame& b) { return a.Time < b.Time; });
    }
  }

  // The figure of that name, or none for an empty name.
  const PuppetInfo* puppet(const std::string& name) {
    // An empty name is a normal case and is not reported; the caller decides what none means.
    if (name.empty()) return nullptr;
    auto found = to.puppets.find(name);
    if (found != to.puppets.end()) return &found->second;
    host::reportFailure("nil resourceName in table Puppet puppet -> " + name);
    // An empty figure takes the place of the missing one, so the caller gets no null and the same
    // name is found, and not reported, the next time. The pointer is kept by buffs, units, periods
    // and NPCs, so adding figures must not move the ones already there.
    PuppetInfo& empty = to.puppets[name];
    empty.name = name;
    return &empty;
  }

  void readBuffs() {
    for (const DataRow* row : table("Buff")->rows()) {
      int id = row->integer("ID");
      BuffInfo& buff = to.buffs[id];
      buff.id = id;
      buff.name = row->text("Name");
      // Should two buffs share a name, the later row wins the lookup by name, while both can still
      // be found by id.
      to.buffNames[buff.name] = id;
      buff.time = row->number("Time");
      buff.attributes = attributesOf(*row);
      // The buff holds only a span; the list itself lies in the tables under the same id and must
      // not grow after this.
      buff.casterShares = readCasterShares(*row, to.casterShares[id]);
      buff.controlEffects = readControlEffects(*row, to.controlEffects[id]);
      buff.shieldValue = row->number("Shield Value");
      const std::string& shield = row->text("Shield Type");
      // A cell that is empty or says anything but "AD" or "AP" makes the shield one of type `All`.
      buff.shieldType = shield == "AD" ? ShieldType::AD : shield == "AP" ? ShieldType::AP : ShieldType::All;
      // The column is asked for with the space at its end; without it, this would ask for another
      // name.
      buff.clearOnDeath = row->flag("Clear On Death ");
      buff.resistAttribute = attributeOf(row->text("Resist Attribute"));
      buff.levelCheckDice = row->number("Level Check Dice");
      buff.puppet = puppet(row->text("Puppet"));
      buff.effect = row->text("Effect");
      buff.effectZorder = row->number("Effect Zorder");
      buff.impactEffect = row->text("Impact Effect");
      buff.impactEffectZorder = row->number("Impact Effect Zorder");
      buff.shader = row->text("Shader");
      buff.popupText = row->text("Popup Text");
    }
  }

  static std::span<const CasterShare> readCasterShares(const DataRow& row, std::vector<CasterShare>& shares) {
    for (size_t i = 0; i < attributeCount; ++i) {
      std::string name(attrib_names[i]);
      // The ".x" cell names a second attribute and ".a" its number: "INT" in "AD.x" with 0.5 in
      // "AD.a" gives the entry AD, INT, 0.5. Where ".x" names no attribute, nothing is added.
      auto source = attributeOf(row.text(name + ".x"));
      if (source) shares.push_back({static_cast<Attribute>(i), *source, row.number(name + ".a")});
    }
    return shares;
  }

  static std::span<const ControlEffect> readControlEffects(const DataRow& row,
                                                           std::vector<ControlEffect>& effects) {
    for (const std::string& name : row.texts("Control Effects")) {
      size_t place = placeOf(effectNames, name);
      // Names that are not in the list are left out without a report.
      if (place < effectNames.size()) effects.push_back(static_cast<ControlEffect>(place));
    }
    return effects;
  }

  // Joins five tables. Ranks and skill groups are found by the unit's id, periods by the group
  // that the unit names, so units may share them. Each slot of the skill group leads to a row of
  // the skill table, which several units may share as well.
  void readUnits() {
    auto ranks = table("UnitRank");
    auto groups = table("SkillGroup");
    auto skills = table("Skill");
    auto periods = table("Period");
    for (const DataRow* row : table("Unit")->rows()) {
      int id = row->integer("ID");
      UnitInfo& unit = to.units[id];
      unit.id = id;
      readUnit(*row, unit);
      readRanks(ranks->level(id), unit);
      readPeriods(periods->level(row->integer("Period Group")), unit);
      if (const DataLevel* slots = groups->level(id)) {
        for (const auto& [slot, entry] : slots->entries) {
          if (entry.row) readSkill(*entry.row, skills->row(entry.row->integer("Skill Group ID"), 0), unit);
        }
      }
      // The range comes straight from the skill table, so the basic skill need not be among the
      // unit's slots. Without a row it is 0.
      const DataRow* basic = skills->row(unit.basicSkill, 0);
      unit.basicRange = basic ? basic->number("Max Range") : 0;
    }
  }

  void readUnit(const DataRow& row, UnitInfo& unit) {
    unit.name = row.text("Name");
    unit.hero = row.text("Unit Type") == "Hero";
    unit.puppet = puppet(row.text("Puppet"));
    // From here on a unit has a figure in any case: an empty name falls back to "none", and
    // `puppet` gives no null for a name that is not empty.
    if (!unit.puppet) unit.puppet = puppet("none");
    unit.collideRadius = row.number("Collide Radius");
    unit.walkSpeed = row.number("Walk Speed");
    // An empty cell stands for 0.08, a share and not a percentage like the other columns read this
    // way for waves.
    unit.interruptHpRatio = percentOf(row, "Interrupt HP Ratio", 0.08);
    unit.mpGainRate = row.number("MP Gain Rate");
    unit.dpsStatisticsRatio = row.number("DPS Statistics Ratio", 1);
    unit.hpLayers = row.integer("HP Layers");
    unit.bossPortrait = row.text("Boss Portrait");
    unit.gender = row.text("Gender");
    unit.positionType = row.text("Position Type");
    unit.rage = row.text("MP Type") == "Rage";
    unit.canFly = row.flag("Can Fly");
    unit.script = row.text("Script");
    unit.mainAttrib = attributeOf(row.text("Main Attrib"));
    unit.attributes = attributesOf(row);
    unit.growth = growthOf(row);
    unit.basicSkill = row.integer("Basic Skill");
  }

  // Reads ranks from 1 up to the first that is missing, so rank 3 is at place 2 and rows behind a
  // gap are not read.
  static void readRanks(const DataLevel* rows, UnitInfo& unit) {
    for (int rank = 1; rows; ++rank) {
      const DataRow* row = rows->row(rank);
      if (!row) break;
      unit.ranks.push_back({attributesOf(*row), attributesOf(*row, "E.")});
    }
  }

  void readPeriods(const DataLevel* rows, UnitInfo& unit) {
    for (int stage = 1; rows; ++stage) {
      const DataRow* row = rows->row(stage);
      if (!row) break;
      PeriodInfo& period = unit.periods.emplace_back();
      period.endsByHealth = row->text("Trigger Type") == "HP";
      period.hpRatio = row->number("HP Ratio");
      period.puppet = puppet(row->text("Puppet ID"));
      period.basicSkill = row->integer("Basic Skill");
      // Ids come as a list of texts; one that is no number becomes 0.
      for (const std::string& skill : row->texts("Skill List"))
        period.skillList.push_back(std::atoi(skill.c_str()));
      period.enterAction = row->text("Enter Action");
    }
  }

  // What belongs to the unit's use of a skill, such as slot, unlock and cooldown, comes from the
  // group row; the rest comes from the skill row. Without a skill row the entry remains, with
  // neither buff nor growths.
  void readSkill(const DataRow& group, const DataRow* skill, UnitInfo& unit) {
    SkillEntry& entry = unit.skills.emplace_back();
    entry.unlock = group.integer("Unlock");
    entry.unlockForMonster = group.integer("Unlock For Monster");
    SkillInfo& info = entry.base;
    info.groupId = group.integer("Skill Group ID");
    info.slot = group.integer("Slot");
    info.skillName = group.text("Skill Name");
    info.displayName = group.text("Display Name");
    info.priority = group.number("Priority");
    info.cd = group.number("CD");
    info.interruptable = group.flag("Interruptable");
    info.skillTags = to.lists[&group] = group.texts("Skill Tags");
    if (!skill) return;
    readSkillRow(*skill, info);
    // Needs `buffId` from the skill row, and has to come before the growths, which look for their
    // columns in this buff as well.
    if (const BuffInfo* buff = to.buff(info.buffId)) entry.buff = *buff;
    readGrowths(group, entry);
  }

  void readSkillRow(const DataRow& row, SkillInfo& info) {
    for (const NumberColumn& column : skillNumbers) column.field(info) = row.number(column.name);
    info.activeType = activeTypeOf(row.text("Active Type"));
    info.manual = row.flag("Manual");
    info.passiveAttr = attributeOf(row.text("Passive Attr"));
    // Several units may share a skill, so a list that is there stays where it is.
    info.actions = to.lists.try_emplace(&row, row.texts("Action(s)")).first->second;
    info.targetType = targetTypeOf(row.text("Target Type"));
    info.targetCamp = row.integer("Target Camp");
    // These two kinds of target settle the camp themselves, whatever the row says: 0 for self, -1
    // for the target.
    if (info.targetType == TargetType::Self) info.targetCamp = 0;
    if (info.targetType == TargetType::Target) info.targetCamp = -1;
    info.affectedCamp = row.integer("Affected Camp");
    info.outsideScreen = row.flag("Outside Screen");
    info.noSpeeder = row.flag("No Speeder");
    info.damageType = damageTypeOf(row.text("Damage Type"));
    info.plusAttr = attributeOf(row.text("Plus Attr"));
    info.affectMp = row.flag("Affect MP");
    info.noDodge = row.flag("No Dodge");
    info.buffId = row.integer("Buff ID");
    info.trackType = trackTypeOf(row.text("Track Type"));
    info.aoeOrigin = areaOriginOf(row.text("AOE Origin"));
    info.aoeShape = areaShapeOf(row.text("AOE Shape"));
    info.tilePiercing = row.flag("Tile Piercing");
    info.aimTarget = row.flag("Aim Target");
    info.launchEffect = row.text("Launch Effect");
    info.pointEffect = row.text("Point Effect");
    info.impactEffect = row.text("Impact Effect");
    info.chainEffect = row.text("Chain Effect");
    info.tileArt = row.text("Tile Art");
  }

  // Needs the base values and the buff to be complete, since each growth remembers its first value
  // from them. A field found in neither is dropped.
  static void readGrowths(const DataRow& group, SkillEntry& entry) {
    for (int number = 1; number <= skillGrowths; ++number) {
      const std::string& field = group.text(numbered("Growth ", number, " Field"));
      // The first empty field ends the list, so a growth behind a gap is not read.
      if (field.empty()) return;
      SkillEntry::Growth growth;
      growth.more = group.number(numbered("Growth ", number, " Value"));
      if (findGrowingColumn(field, growth, entry)) entry.growths.push_back(growth);
    }
  }

  // The skill's own columns come first; what it lacks is a column of its buff.
  static bool findGrowingColumn(std::string_view field, SkillEntry::Growth& growth, SkillEntry& entry) {
    for (const NumberColumn& column : skillNumbers) {
      if (column.name == field) growth.skillField = column.field;
    }
    // The cooldown is not in `skillNumbers`, so it is matched by hand.
    if (field == "CD") growth.skillField = [](SkillInfo& info) -> double& { return info.cd; };
    if (growth.skillField) {
      growth.first = growth.skillField(entry.base);
      return true;
    }
    // From here on the field can only belong to the buff, and without one there is nothing that
    // could grow.
    if (!entry.buff) return false;
    if (field == "Time") growth.buffField = [](BuffInfo& buff) -> double& { return buff.time; };
    if (field == "Shield Value")
      growth.buffField = [](BuffInfo& buff) -> double& { return buff.shieldValue; };
    growth.buffAttribute = attributeOf(field);
    if (growth.buffField) {
      growth.first = growth.buffField(*entry.buff);
    } else if (growth.buffAttribute) {
      // The first value is taken from the skill's buff, so in `getSkillInfo` level 1 writes back
      // what the buff had.
      growth.first = entry.buff->attributes[*growth.buffAttribute];
    }
    return growth.buffField || growth.buffAttribute;
  }

  void readStages() {
    for (const DataRow* row : table("Stage")->rows()) {
      StageInfo& stage = to.stages[row->integer("Stage ID")];
      stage.id = row->integer("Stage ID");
      stage.waves = row->integer("Waves");
      stage.mpBonus = row->number("MP Bonus");
      stage.mpsRestraint = row->number("Mps Restraint");
    }
    // This table has two keys, stage and then wave, and the pair becomes the key of the wave.
    for (const auto& [stage, waves] : table("Battle")->levels().entries) {
      if (!waves.level) continue;
      for (const auto& [wave, entry] : waves.level->entries) {
        if (entry.row) readWave(*entry.row, to.waves[{stage.number, wave.number}]);
      }
    }
    readNumbered("Raid", [&](int id, const DataRow& row) {
      to.raids[id] = {row.integer("Begin Stage ID"), row.integer("Stages Count")};
    });
    readNumbered("Levels", [&](int level, const DataRow& row) {
      to.arenaHpMults[level] = row.number("Arena HP Mult", 1);
    });
    for (const DataRow* row : table("NPC")->rows()) {
      int id = row->integer("ID");
      to.npcs[id] = {id, puppet(row->text("Puppet")), row->number("Position X"), row->number("Position Y")};
    }
  }

  static void readWave(const DataRow& row, WaveInfo& wave) {
    wave.wave_id = row.integer("Wave ID");
    for (int slot = 1; slot <= 5; ++slot) {
      WaveInfo::Monster& monster = wave.monsters[slot - 1];
      // An id below 0 counts as 0, the same as an empty place.
      monster.id = std::max(0, row.integer(numbered("Monster ", slot, " ID")));
      monster.level = row.number(numbered("Level ", slot));
      // An empty cell, or anything below 1, gives one star.
      monster.stars = std::max(1, row.integer(numbered("Stars ", slot)));
      monster.mp = row.number(numbered("MP ", slot));
      monster.money = row.number(numbered("Money Reward ", slot));
    }
    wave.bossPosition = row.integer("Boss Position");
    // Empty cells mean 100 percent for health and damage, but 120 for the size of the boss.
    wave.monsterHp = percentOf(row, "Monster HP%", 100);
    wave.monsterDps = percentOf(row, "Monster DPS%", 100);
    wave.bossHp = percentOf(row, "Boss HP%", 100);
    wave.bossDps = percentOf(row, "Boss DPS%", 100);
    wave.bossSize = percentOf(row, "BOSS SIZE%", 120);
    wave.raidWaveWeight = row.number("Raid Wave Weight");
  }

  void readItems() {
    for (const DataRow* row : table("equip")->rows()) {
      ItemInfo& item = to.items[row->integer("Item_ID")];
      item.attributes = attributesOf(*row);
      // The same row holds what the item gives, in "STR", and its growth, in "+STR".
      item.growth = attributesOf(*row, "+");
      item.levelRequirement = row->number("Level Requirement");
      item.quality = row->integer("Quality");
    }
    for (const auto& [hero, plans] : table("hero_equip")->levels().entries) {
      if (!plans.level) continue;
      for (const auto& [rank, entry] : plans.level->entries) {
        if (entry.row) to.rankPlans[{hero.number, rank.number}] = RankPlan(*entry.row);
      }
    }
    readNumbered("enhancement", [&](int quality, const DataRow& row) {
      auto& prices = to.enhancementPrices[quality];
      // "Price 1" goes to place 0, in the order in which `enhancementLevel` pays the steps.
      for (int level = 1; level <= 5; ++level) prices[level - 1] = row.number(numbered("Price ", level));
    });
  }
};

// Filled while it can still be changed, then handed out as const. The set points into itself, so a
// plain copy would still lead to the figures and lists of the first one.
std::shared_ptr<const BattleTables> BattleTables::read() {
  auto tables = std::make_shared<BattleTables>();
  Reader{*tables}.readAll();
  return tables;
}

// Whoever keeps pointers to units, buffs or waves for longer should copy the shared pointer too,
// as that keeps the set they lead into alive.
const std::shared_ptr<const BattleTables>& battleTables() {
  static host::FromFiles tables(BattleTables::read);
  return tables.get();
}

namespace {
// Gives a pointer into the table itself, or null for an unknown key, so the lookups below copy
// nothing and their callers have to check.
template <typename Rows, typename Key>
auto* find(const Rows& rows, const Key& key) {
  auto found = rows.find(key);
  return found == rows.end() ? nullptr : &found->second;
}
}  // namespace

const UnitInfo* BattleTables::unit(int id) const {
  return find(units, id);
}
const BuffInfo* BattleTables::buff(int id) const {
  return find(buffs, id);
}
const BuffInfo* BattleTables::buff(std::string_view name) const {
  // Goes from the name to the id and from there to the buff, so an unknown name ends in null.
  const int* id = find(buffNames, name);
  return id ? buff(*id) : nullptr;
}
const StageInfo* BattleTables::stage(int id) const {
  return find(stages, id);
}
const WaveInfo* BattleTables::wave(int stage, int wave) const {
  return find(waves, std::pair(stage, wave));
}
const RaidInfo* BattleTables::raid(int id) const {
  return find(raids, id);
}
const NpcInfo* BattleTables::npc(int id) const {
  return find(npcs, id);
}
const ItemInfo* BattleTables::item(int id) const {
  return find(items, id);
}
const RankPlan* BattleTables::rankPlan(int hero, int rank) const {
  return find(rankPlans, std::pair(hero, rank));
}

double BattleTables::arenaHpMult(double level) const {
  // Levels are cut to whole numbers, so 35.9 reads the row of 35. A level without a row leaves
  // health as it is, with a factor of 1.
  const double* factor = find(arenaHpMults, static_cast<int>(level));
  return factor ? *factor : 1;
}

int BattleTables::equipLvFromExp(const ItemInfo& item, double exp) const {
  const std::array<double, 5>* prices = find(enhancementPrices, item.quality);
  // A quality without prices cannot be enhanced and stays at level 0, whatever `exp` is.
  return prices ? enhancementLevel(*prices, exp) : 0;
}

// Adds up the weights of waves 1 to 3; a missing wave adds nothing. Weights of 30, 30 and 40 give
// 100, while an unknown stage gives 0.
double BattleTables::getStageTotalPercent(int stage) const {
  double total = 0;
  for (int number = 1; number <= 3; ++number) {
    if (const WaveInfo* row = wave(stage, number)) total += row->raidWaveWeight;
  }
  return total;
}

}  // namespace qv
