// Every skill that somebody casts by himself does something to somebody, from near and from as far as it
// reaches, also when only one foe is left. What it does is found by comparison with the same time without it.
#include <algorithm>
#include <set>

#include "battle/duel.h"

namespace qv::battle {

namespace {

class EverySkillTest : public DuelTest {
 protected:
  struct Place {
    std::string skill;
    double share = 0;  // of the way from the shortest to the longest range
  };

  static void standStill(Unit& unit) {
    unit.ai.operations().findSkillToCast = [] { return nullptr; };
    unit.ai.operations().walkTo = [&unit](Destination) { unit.idle(); };
  }

  // The unit beside a wounded friend and a fresh corpse, before a foe.
  void enter(int tid) {
    BattleSetup setup;
    setup.mode = BattleMode::Excavation;
    setup.stage_id = -3;
    for (int id : {tid, tid == 14 ? 1 : 14, tid == 30 ? 1 : 30}) {
      setup.heroes.push_back(hero(id, 60, 3, 10));
      setup.heroes.back().skill_levels = std::vector<int>(13, 60);
    }
    setup.enemies = {hero(28, 60, 3, 10)};
    setup.hero_is_bot = !isHeroId(tid);
    simulation.enter(setup);
    unit = simulation.findHero(tid);
    foe = simulation.alive(emCampEnemy)[0];
    for (Unit* each : simulation.unit_list) {
      standStill(*each);
      each->config.hp_mod = 100;
      each->rebuild();
      each->hp = 0.25 * each->attribs[Attribute::HP];
      each->mp = 500;
    }
    simulation.findHero(tid == 30 ? 1 : 30)->die();
    for (int tick = 0; tick < 12; ++tick) simulation.tick();
  }

  void stand(const Skill& skill, double share) {
    const double longest = skill.info->maxRange == 0 ? 600 : skill.info->maxRange;
    const double way = std::max(20.0, std::lerp(skill.info->minRange, longest, share));
    unit->position = unit->previous_position = {100, 0};
    foe->position = foe->previous_position = {100 + way, 0};
    unit->ai.target = foe;
  }

  void cast(Skill& skill) {
    unit->mp = 1000;
    skill.cd_remaining = 0;
    skill.can_cast_tick = -1;
    const CastAnswer answer = skill.canCastWithTarget(foe);
    EXPECT_TRUE(answer) << answer.reason;
    unit->castSkill(skill, foe);
  }

  // What a skill may change, after the time that the longest one takes.
  std::vector<double> stateLater() {
    std::set<const Buff*> buffs;
    size_t most = 0;
    for (int tick = 0; tick < 64; ++tick) {
      simulation.tick();
      most = std::max(most, simulation.unit_list.size());
      for (const Unit* each : simulation.unit_list)
        buffs.insert(each->buff_list.begin(), each->buff_list.end());
    }
    std::vector<double> state = {static_cast<double>(most), static_cast<double>(buffs.size()),
                                 unit->config.dps_mod};
    for (const Unit* each : simulation.unit_list) {
      if (each->config.is_summoned) continue;
      state.push_back(each->hp);
      if (each != unit) state.push_back(each->mp);
    }
    return state;
  }

  // Some are thrown by dice or strike another place each time, so three casts are granted.
  bool doesSomething(int tid, const Place& place) {
    // He can do this in his true shape alone.
    const char* before = place.skill == "BossTB_atk3" ? "BossTB_atk6" : nullptr;
    for (int casts = 1; casts <= 3; ++casts) {
      std::vector<double> states[2];
      for (bool casting : {false, true}) {
        enter(tid);
        Skill& skill = *unit->skill(place.skill);
        if (before) {
          stand(skill, place.share);
          cast(*unit->skill(before));
          stateLater();
        }
        stand(skill, place.share);
        for (int i = 1; i <= casts; ++i) {
          if (casting || i < casts) cast(skill);
          states[casting] = stateLater();
        }
      }
      if (states[0] != states[1]) return true;
    }
    return false;
  }
};

TEST_F(EverySkillTest, DoesSomething) {
  constexpr int lastId = 999;
  constexpr double onlyByScript = 999;  // seconds before it could be cast first
  for (int tid = 1; tid <= lastId; ++tid) {
    if (!packagedTables()->unit(tid)) continue;
    enter(tid);
    std::vector<std::string> skills;
    for (const Skill* skill : unit->skill_list) {
      if (skill->info->initCd < onlyByScript) skills.emplace_back(skill->info->skillName);
    }
    for (const std::string& skill : skills) {
      for (double share : {0.2, 0.95}) {
        SCOPED_TRACE(skill + " from " + std::to_string(share));
        EXPECT_TRUE(doesSomething(tid, {skill, share}));
      }
    }
  }
}

}  // namespace
}  // namespace qv::battle
