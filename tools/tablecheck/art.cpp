// The lists in data/art: what pictures, figures and skills look like.

#include <algorithm>
#include <set>

#include "check.h"
#include "engine/art/person.h"
#include "engine/moving.h"
#include "engine/paint.h"
#include "host/listfile.h"
#include "host/spelling.h"
#include "view/resources.h"

namespace {

using qv::DataRow;
using qv::getDataTable;

// Items and skills without a line would get a picture by lot.
void checkPictures(Report& report) {
  engine::checkPictureList(qv::isPictureText);
  for (host::ListFile list("art/pictures.txt"); list.next();) {
    // The three calls to word() run from left to right, so a line is read as size, look and path.
    // The look is not judged here, but it has to be read to get to the path behind it.
    const std::string size = list.word(), look = list.word(), path = list.word();
    // The size is compared as text, and only for paths below UI/ITEM/; pictures elsewhere may have
    // any size.
    if (path.starts_with("UI/ITEM/") && size != "62x62")
      list.complain("icons of items and skills are 62x62, not " + size);
  }
  const std::set<std::string> listed = wordsIn("art/pictures.txt");
  for (const qv::TableName table : {qv::TableName("equip"), qv::TableName("SkillGroup")}) {
    for (const DataRow* row : getDataTable(table)->rows()) {
      const std::string& picture = row->text("Icon");
      // Read this as "if the icon lies below UI/ITEM/, it must be listed". Icons from other
      // folders pass without a line.
      report.expect(!picture.starts_with("UI/ITEM/") || listed.contains(picture),
                    rowOf(*row) + ", Icon: no line of data/art/pictures.txt says what " + picture + " shows");
    }
  }
}

// What screens show by name has a line, too. They know the ends of some paths only.
void checkShownPictures(Report& report) {
  const std::vector<std::string> listed = engine::listedPictures();
  for (const std::string& text : textsInCode("src/screens")) {
    // A text with a % is a pattern that is filled in at run time, such as "icon_%d.png", so it
    // can't be compared with a finished path.
    const bool isPicture = (text.ends_with(".png") || text.ends_with(".jpg")) && text.find('%') == text.npos;
    // Comparing ends lets "gold.png" in a screen match "UI/alpha/HVGA/gold.png" in the list.
    const auto isEnd = [&](const std::string& path) { return path.ends_with(text); };
    if (!isPicture || std::any_of(listed.begin(), listed.end(), isEnd)) continue;
    report.expect(engine::isListedPicture(text) || engine::isListedPicture("UI/alpha/HVGA/" + text),
                  "data/art/pictures.txt: no line is for " + text + ", which a screen shows");
  }
}

// Everybody in a battle has a line, and each line belongs to somebody.
void checkFigures(Report& report) {
  // These are the names that a line may carry: first those of the units, then the Resources of all
  // puppets, so that a figure without a unit of its own may be described, too.
  std::vector<std::string> units;
  const std::set<std::string> described = wordsIn("art/figures.txt");
  for (const DataRow* unit : getDataTable("Unit")->rows()) {
    units.push_back(unit->text("Name"));
    // The line is sought by the person behind the puppet, not by the name of the unit, so units
    // whose puppets lead to the same person share one line.
    report.expect(
        described.contains(engine::art::personOf(unit->text("Puppet")).name),
        rowOf(*unit) + ": no line of data/art/figures.txt says what " + units.back() + " looks like");
  }
  for (const DataRow* puppet : getDataTable("Puppet")->rows()) units.push_back(puppet->text("Resource"));
  for (host::ListFile list("art/figures.txt"); list.next();) {
    const std::string name = list.word(), number = list.word();
    // A line may also describe somebody who is no unit but has a listed picture of that name in
    // one of these two folders.
    const bool onPicture = engine::isListedPicture("UI/alpha/HVGA/" + name + ".png") ||
                           engine::isListedPicture("spine/" + name + ".png");
    const std::string mistake = host::notKnown(name, "unit of data/tables/Unit.csv", units);
    if (!onPicture && !mistake.empty()) list.complain(mistake);
    const DataRow* unit = getDataTable("Unit")->row(name);
    // Without a unit of that name there is no ID to compare, so the number of the line stands in
    // for it and the test below passes.
    const std::string id = unit ? qv::textOf((*unit)["ID"]) : number;
    if (id != number) list.complain(name + " has the ID " + id + " in data/tables/Unit.csv, not " + number);
  }
}

// Each sign belongs to a skill, and skills that show a sign have one.
void checkSigns(Report& report) {
  engine::spellPicture("eff_point_");  // reads the list
  std::vector<std::string> skills;
  const std::set<std::string> signs = wordsIn("art/effects.txt");
  for (const DataRow* entry : getDataTable("SkillGroup")->rows()) {
    const std::string& name = entry->text("Skill Name");
    skills.push_back(name);
    const DataRow* skill = getDataTable("Skill")->row(entry->integer("Skill Group ID"), 0);
    for (const std::string place : {"Launch", "Point", "Impact"}) {
      // Only an effect named after the skill itself counts: for "CM_atk2" it must end in
      // "_CM_atk2.cha". A skill that borrows the effect of another needs no sign of its own.
      const bool shows = skill && skill->optional(place + " Effect").text().ends_with("_" + name + ".cha");
      report.expect(!shows || signs.contains(name),
                    "data/art/effects.txt: no line says what the skill " + name + " looks like");
    }
  }
  // Effects that the battle code names outright; a sign for one of them needs no skill behind it.
  std::vector<std::string> scripted;
  for (const std::string& text : textsInCode("src/battle")) {
    if (text.starts_with("eff_") && text.ends_with(".cha")) scripted.push_back(text);
  }
  for (host::ListFile list("art/effects.txt"); list.next();) {
    std::string name = list.word();
    const auto shows = [&](const std::string& effect) { return effect.ends_with("_" + name + ".cha"); };
    // This comes before the prefix is cut off, because the name in the code has it, too: "buff_x"
    // fits "eff_buff_x.cha".
    if (std::any_of(scripted.begin(), scripted.end(), shows)) continue;
    // A sign may be for one place of a skill only. "impact_CM_atk2" becomes "CM_atk2", which can
    // be looked up among the skills.
    for (const std::string place : {"launch_", "impact_", "point_", "buff_"}) {
      if (name.starts_with(place)) name = name.substr(place.size());
    }
    const std::string mistake = host::notKnown(name, "skill of data/tables/SkillGroup.csv", skills);
    if (!mistake.empty()) list.complain(mistake);
  }
}

}  // namespace

void checkArt(Report& report) {
  checkPictures(report);
  checkShownPictures(report);
  checkFigures(report);
  checkSigns(report);
}
