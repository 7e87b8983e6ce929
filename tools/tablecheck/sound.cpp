// The lists in data/sound: how sounds and pieces of music are made.

#include "view/sound.h"

#include <filesystem>
#include <regex>

#include "check.h"
#include "engine/moving.h"
#include "engine/sound/soundbook.h"
#include "host/files.h"
#include "host/listfile.h"
#include "host/spelling.h"

namespace {

using qv::DataRow;
using qv::getDataTable;

// Tells of each missing sound once, with the first place that plays it. Faulty lines have been told before.
class Sounds {
 public:
  explicit Sounds(Report& report) : report(report), told(wordsIn("sound/effects.txt")) {
    told.merge(wordsIn("sound/music.txt"));
  }

  void expect(const std::string& name, const std::string& place) {
    if (name.empty() || engine::sound::makerOf(qv::getSoundPath(name)) || !told.insert(name).second) return;
    report.mistake(place + host::notKnown(name, "sound of data/sound", engine::sound::soundNames()));
  }

 private:
  Report& report;
  std::set<std::string> told;
};

// The game plays some sounds by a group and an entry that its code names, and music by the chapter.
void checkEntries(Report& report) {
  std::set<std::pair<std::string, std::string>> played;
  for (const DataRow* chapter : getDataTable("Chapter")->rows())
    played.emplace("music", "chapter" + std::to_string(chapter->integer("Chapter ID")));
  static const std::regex call("\\bsound\\(\"(\\w+)\", \"(\\w+)\"\\)");
  for (const auto& file : std::filesystem::recursive_directory_iterator("src")) {
    if (!file.is_regular_file()) continue;
    const std::string code = host::readFile(file.path()).value_or("");
    for (std::sregex_iterator found(code.begin(), code.end(), call), end; found != end; ++found)
      played.emplace((*found)[1], (*found)[2]);
  }
  for (const auto& [group, entry] : played)
    report.expect(!qv::sound(group, entry).empty(), "Sound", group + ", " + entry, "is missing, but played");
}

}  // namespace

void checkSound(Report& report) {
  checkEntries(report);
  Sounds sounds(report);
  for (const DataRow* row : getDataTable("Sound")->rows())
    sounds.expect(row->text("Name"), rowOf(*row) + ", Name: ");
  for (const DataRow* unit : getDataTable("Unit")->rows()) {
    const auto figure = engine::movingPicture(unit->text("Puppet"));
    for (const char* action : {"atk", "Damaged", "Death"})
      sounds.expect(figure->soundOf(action).name, rowOf(*unit) + ", who sounds like his looks: ");
  }
  for (host::ListFile list("art/effects.txt"); list.next();) {
    const std::string name = list.word();
    if (const auto sign = engine::spellPicture("eff_point_" + name))
      sounds.expect(sign->soundOf("").name,
                    "data/art/effects.txt, " + name + ", which sounds like its sign: ");
  }
}
