// Shows one cast of a skill in 15 pictures on one sheet, to look at it before and after a change.
//
//   build/cast SKILL...
//
// Skills have their names of the table SkillGroup, as "Vare_ult" or "BossVare_atk2"; the sheets lie in
// build/casts. A hero casts among four comrades at five enemies who are nearly dead and never fall, a monster
// where it lives.
#include <algorithm>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <stdexcept>
#include <string>

#include "core/datatable.h"
#include "engine/director.h"
#include "engine/pixelrenderer.h"
#include "game/developers.h"
#include "game/game.h"
#include "host/device.h"
#include "host/log.h"
#include "player/dueteam.h"
#include "player/player.h"
#include "screens/battle/practicebattle.h"
#include "tables/stages.h"
#include "view/app.h"

namespace {

using qv::battle::BattleEngine;
using qv::battle::Skill;
using qv::battle::Unit;

// Caster ids below this are taken for heroes, the others for monsters that have to be found in a
// wave.
constexpr int firstMonster = 100;
constexpr int columns = 3, rows = 5;
constexpr int width = 560, height = 336;
// Each picture is drawn 336 high, but only its upper 236 rows go onto the sheet, which thus
// measures 1680 by 1180.
constexpr int shownHeight = 236;  // without the portraits
constexpr int framesASecond = 30;

qv::battle::BattleSetup heroSetup(int caster) {
  qv::battle::BattleSetup setup;
  setup.mode = qv::battle::BattleMode::Arena;
  const auto add = [](std::vector<qv::battle::HeroRecord>& team, int tid) {
    constexpr int level = 80;
    team.push_back(qv::battleHero(qv::heroInStep(tid, level)));
  };
  add(setup.heroes, caster);
  // Five are listed so that four remain when the caster is one of them: caster 12 gets 8, 2, 4 and
  // 1, while a caster who is not listed gets 8, 12, 2 and 4.
  for (int tid : {8, 12, 2, 4, 1}) {
    if (tid != caster && setup.heroes.size() < 5) add(setup.heroes, tid);
  }
  for (int tid : {3, 9, 10, 13, 14}) add(setup.enemies, tid);
  return setup;
}

// The first wave where that monster lives.
qv::battle::BattleSetup monsterSetup(int caster) {
  for (const qv::DataRow* wave : qv::getDataTable("Battle")->rows()) {
    for (const qv::ColumnName monster :
         qv::ColumnNames{"Monster 1 ID", "Monster 2 ID", "Monster 3 ID", "Monster 4 ID", "Monster 5 ID"}) {
      if (wave->integer(monster) != caster) continue;
      auto setup = qv::ui::practiceSetup(wave->integer("Stage ID"));
      setup.wave = wave->integer("Wave");
      return setup;
    }
  }
  throw std::invalid_argument("nobody who casts it lives anywhere");
}

const qv::DataRow& groupOf(const std::string& skill) {
  for (const qv::DataRow* row : qv::getDataTable("SkillGroup")->rows()) {
    if (row->text("Skill Name") == skill) return *row;
  }
  throw std::invalid_argument("there is no skill " + skill);
}

// Nobody falls, and of all skills only the one that is looked at is cast, once.
void hold(BattleEngine& fight, Unit& caster, Skill& shown, bool& wasCast) {
  constexpr std::int64_t castTick = 24;
  constexpr double nearlyDead = 0.3;
  constexpr double fullMana = 1000;
  for (Unit* unit : fight.unit_list) {
    // The dead are left as they are; the living get their health set anew each time, before a tick
    // can use up what they have.
    if (!unit->isAlive()) continue;
    const double whole = unit->attribs[qv::Attribute::HP];
    unit->hp = unit->camp == caster.camp ? whole : whole * nearlyDead;
    // Without mana, nobody but the caster can pay for a skill that needs it.
    unit->mp = unit == &caster ? fullMana : 0;
    for (Skill* skill : unit->skill_list) {
      // Basic attacks go on. The other skills get their waiting time renewed at each call, so it
      // never runs out.
      if (skill != unit->basic_skill && skill != &shown) skill->cd_remaining = 100;
    }
  }
  // Once the cast has been seen, this stays true, and the branch below holds the skill back for
  // the rest of the fight.
  wasCast = wasCast || shown.casting;
  if (wasCast || fight.ticks < castTick) {
    shown.cd_remaining = 100;
    return;
  }
  // Done again at each call until the cast begins, since the caster may be busy at the first
  // attempt.
  shown.resume();
  shown.cd_remaining = 0;
  caster.global_cd = 0;
  // A manual skill does not start by itself when its waiting time is over; it has to be asked for,
  // and only when the fight allows it.
  if (&shown == caster.manual_skill && caster.can_cast_manual) fight.manuallyCastSkill(caster);
}

// The game's clock goes with the frames.
void step() {
  // Static, so that the time runs on from one skill to the next instead of jumping back, and so
  // that the clock below can read it after this function has returned.
  static double now = host::KorvaxTime().million;
  now += 1.0 / framesASecond;
  host::device().clock = [] { return now; };
  engine::director().step(1.0 / framesASecond);
}

// Pictures fill the sheet row by row from the left: number 4 lies in the second row and second
// column, so its corner is at x 560, y 236.
void copyInto(engine::Image& sheet, const engine::Image& picture, int number) {
  for (int y = 0; y < shownHeight; ++y) {
    std::memcpy(sheet.row(number / columns * shownHeight + y) + number % columns * width, picture.row(y),
                size_t(width) * 4);
  }
}

void show(const std::string& name, const std::string& file) {
  const int owner = groupOf(name).integer("Caster ID");
  const auto setup = owner < firstMonster ? heroSetup(owner) : monsterSetup(owner);
  qv::ui::preparePracticePlayer(setup);
  const auto scene = qv::ui::startBattle(setup, {.practice = true});
  BattleEngine& fight = scene->simulation();
  // The id alone is not enough: the unit must also have the skill under this name. The first such
  // unit is taken.
  const auto caster = std::ranges::find_if(
      fight.unit_list, [&](const Unit* unit) { return unit->tid == owner && unit->skill(name); });
  if (caster == fight.unit_list.end()) throw std::runtime_error("nobody there can cast it");
  Skill& skill = *(*caster)->skill(name);
  // The lambda is mutable because it keeps wasCast from one tick to the next; each shown skill
  // begins with its own.
  fight.beforeTick = [&fight, &unit = **caster, &skill, wasCast = false]() mutable {
    hold(fight, unit, skill, wasCast);
  };

  engine::PixelRenderer renderer(width, height);
  engine::Image sheet(columns * width, rows * shownHeight);
  constexpr int longestWait = 20 * framesASecond;
  // Runs the fight undrawn until the cast begins, and gives up after 600 frames, which are 20
  // seconds of the game.
  for (int frame = 0; !skill.casting; ++frame) {
    if (frame == longestWait) throw std::runtime_error("it is not cast");
    step();
  }
  constexpr double afterLastBlow = 1.8;
  // Takes the last event of the phase that is running now, so it must come after the wait above,
  // and the phase must have at least one event.
  const double seconds = skill.current_phase->event_list.back().Time + afterLastBlow;
  // Spreads the 15 pictures evenly over that time, rounded to whole frames. A last event at 1.2
  // seconds makes 3 seconds, or 90 frames, hence 6 frames a picture.
  const int framesAPicture = int(seconds * framesASecond / (columns * rows) + 0.5);
  for (int picture = 0; picture < columns * rows; ++picture) {
    // The frames come before the drawing, so the first picture already shows the cast a little way
    // in.
    for (int frame = 0; frame < framesAPicture; ++frame) step();
    engine::director().draw(renderer);
    copyInto(sheet, renderer.frame(), picture);
  }
  if (!engine::writeImage(sheet, file)) throw std::runtime_error("cannot write " + file);
}

}  // namespace

int main(int count, char** words) {
  if (count < 2) {
    std::fputs("usage: build/cast SKILL...\n", stderr);
    return 1;
  }
  host::setLogSink([](std::string_view) {});
  // The sheets go beside the program, wherever it is called from: build/cast writes into
  // build/casts.
  const std::filesystem::path folder = std::filesystem::path(words[0]).parent_path() / "casts";
  std::filesystem::create_directories(folder);
  engine::director().setFrameSize({width, height});
  qv::chooseLoadFiles();
  const auto first = [] { return qv::developers::openGallery(0); };
  qv::start({first, first});
  int failures = 0;
  for (int index = 1; index < count; ++index) {
    const std::string file = folder / (std::string(words[index]) + ".png");
    // A skill that fails is named and counted, and the others still get their sheets; the exit
    // status is then 1.
    try {
      show(words[index], file);
      std::puts(file.c_str());
    } catch (const std::exception& failure) {
      std::fprintf(stderr, "%s: %s\n", words[index], failure.what());
      ++failures;
    }
  }
  return failures > 0;
}
