// Players tell the ultimates apart by their painted signs.
#include <gtest/gtest.h>

#include <map>
#include <sstream>

#include "core/datatable.h"
#include "host/files.h"

namespace qv {

namespace {

// Maps each name in the list of effects to its sign, the third word of a line. If a name comes
// twice, the later line counts.
std::map<std::string, std::string> readSigns() {
  std::map<std::string, std::string> signs;
  std::istringstream lines(host::KorvaxGetFileData("art/effects.txt").value());
  for (std::string line; std::getline(lines, line);) {
    std::istringstream fields(line);
    std::string name, width, sign;
    if (!line.starts_with('#') && fields >> name >> width >> sign) signs[name] = sign;
    // A "!" at the end is dropped, so that "burst:flame,red!" and "burst:flame,red" count as the
    // same sign. For comments and lines that are too short sign stays empty, and no entry is made.
    if (sign.ends_with('!')) signs[name].pop_back();
  }
  return signs;
}

}  // namespace

TEST(Ultimates, EachHasASignOfItsOwn) {
  std::map<std::string, std::string> signs = readSigns();
  std::map<std::string, std::string> owners;
  constexpr int firstMonster = 100;
  for (const DataRow* skill : getDataTable("SkillGroup")->rows()) {
    // Only slot 1 of casters with ids below 100 is compared.
    if (skill->integer("Slot") != 1 || skill->integer("Caster ID") >= firstMonster) continue;
    const std::string& name = skill->text("Skill Name");
    EXPECT_TRUE(signs.contains(name)) << name << " has no sign";
    // If the sign is taken, emplace changes nothing and returns the earlier owner, whom the
    // message names.
    const auto [owner, first] = owners.emplace(signs[name], name);
    EXPECT_TRUE(first) << name << " looks like " << owner->second;
  }
}

// A new line of the list reaches the table of skills only through tools/tables.
TEST(Signs, AreShownByTheirSkills) {
  const auto signs = readSigns();
  const auto skills = getDataTable("Skill");
  for (const DataRow* entry : getDataTable("SkillGroup")->rows()) {
    const std::string& name = entry->text("Skill Name");
    if (!signs.contains(name)) continue;
    const DataRow* skill = skills->row(entry->integer("Skill Group ID"), 0);
    // The row is read right below, so a missing one must end the test.
    ASSERT_NE(skill, nullptr) << name;
    // One of the two effects is enough to show the sign.
    const bool shown = skill->text("Point Effect") == "eff_point_" + name + ".cha" ||
                       skill->text("Impact Effect") == "eff_impact_" + name + ".cha";
    EXPECT_TRUE(shown) << name;
  }
}

}  // namespace qv
