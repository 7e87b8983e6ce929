/*
 * Supplies the battle tables, the one-line summary of a finished battle and the check against
 * recorded summaries. The tables are read from disk on first use and shared from then on. A test
 * fights its battles, turns the engine into a line with endOf, joins the lines and hands them to
 * expectRecorded. That function first overwrites the file if the environment asks for recording,
 * and then compares the whole texts.
 */
#include "battle/fixture.h"

#include <cstdlib>
#include <filesystem>
#include <set>
#include <sstream>

#include "host/files.h"
#include "support/tables.h"

namespace qv::battle {

namespace {

std::string statesText(const std::vector<EndState>& states) {
  std::ostringstream text;
  for (const EndState& state : states) {
    text << " " << state.heroid << ":" << state.hp_perc << "/" << state.mp_perc;
    // An absent value leaves the field out instead of printing a zero, so the two cases stay
    // distinct in a recording.
    if (state.custom_data) text << "/" << *state.custom_data;
  }
  return text.str();
}

// The lines of a text that another text lacks.
std::string linesWithout(const std::string& text, const std::string& other) {
  // Lines count by content alone; their place and how often they occur play no part here.
  std::set<std::string> known;
  std::string line, found;
  for (std::istringstream lines(other); std::getline(lines, line);) known.insert(line);
  for (std::istringstream lines(text); std::getline(lines, line);) {
    if (!known.contains(line)) found += "  " + line + "\n";
  }
  return found;
}

}  // namespace

const std::shared_ptr<const BattleTables>& smallTables() {
  static const std::shared_ptr<const BattleTables> tables = [] {
    // The path is relative, so the tests must be started from the directory that holds tests/.
    for (const auto& file : std::filesystem::directory_iterator("tests/battle/tables")) {
      provideTable(file.path().stem().string(), host::readFile(file.path()).value());
    }
    return BattleTables::read();
  }();
  return tables;
}

std::string endOf(const BattleEngine& engine) {
  // The same result is passed for every battle, so lines differ by the engine's state and not by
  // this argument.
  const BattleExit exit = engine.exitReport(resultVictory);
  std::ostringstream line;
  line << engine.ticks << " ticks, " << engine.result_stars << " stars, damage "
       << engine.getPlayerTotalDamage() << ", " << exit.operations.size() << " taps |"
       << statesText(exit.self_heroes) << " |" << statesText(exit.oppo_heroes);
  return line.str();
}

void expectRecorded(const std::string& file, const std::string& ends) {
  if (recordsBattles()) {
    // A failed write ends this function here, before the comparison.
    ASSERT_TRUE(host::writeFile(file, ends));
  }
  // A missing file reads as empty, so every end is then listed as new. After a recording this
  // reads back what was just written.
  const std::string recorded = host::readFile(file).value_or("");
  EXPECT_TRUE(ends == recorded) << "These battles end otherwise than they did:\n"
                                << linesWithout(ends, recorded) << "In " << file << " they are:\n"
                                << linesWithout(recorded, ends)
                                << "If that is meant: RECORD_BATTLES=1 build/test_battle";
}

bool recordsBattles() {
  // Only the presence of the variable counts: RECORD_BATTLES=0 records too.
  return std::getenv("RECORD_BATTLES") != nullptr;
}

}  // namespace qv::battle
