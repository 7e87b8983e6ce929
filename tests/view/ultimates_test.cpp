// Players tell the ultimates apart by their painted signs.
#include <gtest/gtest.h>

#include <map>
#include <sstream>

#include "core/datatable.h"
#include "host/files.h"

namespace qv {

TEST(Ultimates, EachHasASignOfItsOwn) {
  std::map<std::string, std::string> signs;
  std::map<std::string, std::string> owners;
  std::istringstream lines(host::KorvaxGetFileData("art/effects.txt").value());
  for (std::string line; std::getline(lines, line);) {
    std::istringstream fields(line);
    std::string name, width, sign;
    if (line.starts_with('#') || !(fields >> name >> width >> sign)) continue;
    signs[name] = sign;
    const auto [owner, first] = owners.emplace(sign, name);
    EXPECT_TRUE(first) << name << " looks like " << owner->second;
  }
  constexpr int firstMonster = 100;
  for (const DataRow* skill : getDataTable("SkillGroup")->rows()) {
    if (skill->integer("Slot") != 1 || skill->integer("Caster ID") >= firstMonster) continue;
    EXPECT_TRUE(signs.contains(skill->text("Skill Name"))) << skill->text("Skill Name") << " has no sign";
  }
}

}  // namespace qv
