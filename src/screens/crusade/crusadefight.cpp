/*
 * Supplies what is particular to a crusade fight: who may join, which team is offered, the start
 * request and what the heroes carry away. The remembered CrusadeTeam links one fight to the next:
 * keepTeam writes the heroes, pressedGo the place of the hired one, and lastTeam puts the two
 * together again. After the battle, `ended` stores the state of each hero it finds and then tells
 * the map.
 */
#include "screens/crusade/crusadefight.h"

#include "core/localstring.h"
#include "core/text.h"
#include "event/event.h"
#include "player/mercenary.h"
#include "player/record.h"
#include "screens/prepare/savedteams.h"

namespace qv::ui {

namespace {

constexpr int lowestHeroLevel = 20;

struct CrusadeTeam {
  std::vector<int> heroes;
  size_t hired = 0;  // his place, from 1; 0 without a hired hero
};

CrusadeTeam& crusadeTeam() {
  return player.remembered<CrusadeTeam>();
}

}  // namespace

// The stages of the crusade are -3, -4 and so on.
CrusadeFight::CrusadeFight(int number, Opponents opponents)
    : Fight({.heroLimit = {"level", lowestHeroLevel},
             .wounds = CarryMode::crusade,
             .hiring = Hiring{.from = "tbc", .stays = mercenary::getCrusadeMercenary(player)}},
            battle::BattleMode::Crusade, -2 - number),
      opponents(std::move(opponents)) {}

PickAnswer CrusadeFight::checkHero(const Hero& hero) const {
  if (!hero.hp_perc() || hero.level() >= lowestHeroLevel) return {};
  return {PickAnswer::Kind::refuse,
          T(LSTR("BATTLEPREPARE.LESS_THAN__D_LEVEL_HERO_CAN_NOT_PARTICIPATE"), lowestHeroLevel)};
}

std::string CrusadeFight::listTitle(HeroList list, int /*secondsLeft*/) const {
  return T(LSTR(list == HeroList::mercenary
                    ? "BATTLEPREPARE.YOU_CAN_CHOOSE_TO_HIRE_A_HERO_DURING_EVERY_EXPEDITION"
                    : "BATTLEPREPARE.LEVEL_20+_HEROES_CAN_PARTICIPATE_IN_THE_EXPEDITION"));
}

std::vector<HeroPtr> CrusadeFight::lastTeam() const {
  // The team of the campaign loses whoever is too weak for the crusade, too.
  storedTeam("common", terms.heroLimit);
  const CrusadeTeam& last = crusadeTeam();
  std::vector<HeroPtr> team = heroesOf(last.heroes);
  // The hired hero is put back by his place: `hired` = 2 replaces team[1]. A place beyond the end
  // of the team is ignored.
  if (last.hired > 0 && last.hired <= team.size()) team[last.hired - 1] = terms.hiring->stays;
  return team;
}

void CrusadeFight::keepTeam(const Lineup& lineup) const {
  // Leaves `hired` as it was; pressedGo writes that when the player starts.
  crusadeTeam().heroes = lineup.tids();
}

// A start without a team forgets who was hired, too.
void CrusadeFight::pressedGo(const Lineup& lineup) const {
  const Lineup::Member* hired = lineup.hired();
  // The place is stored one higher, so that 0 can mean nobody: a hired hero in the first place is
  // kept as 1.
  crusadeTeam().hired = hired ? *lineup.placeOf(hired->tid()) + 1 : 0;
}

std::optional<StartRefusal> CrusadeFight::checkStart(const Lineup& lineup) const {
  // A StartRefusal with nothing in it still holds the start back; only nullopt lets it go on.
  return lineup.empty() ? std::optional(StartRefusal{}) : std::nullopt;
}

StartMessage CrusadeFight::startMessage(const Lineup& lineup) const {
  StartMessage start{.message = upmsg("tbc"), .withDigest = true};
  start.message["_start_bat"]["_heroids"] = lineup.ids();
  start.message["_start_bat"]["_use_hire"] = lineup.hired() ? 1 : 0;
  return start;
}

void CrusadeFight::complete(battle::BattleSetup& setup, const Message& /*reply*/) const {
  // The enemies are those handed over when the fight was prepared; the server's reply is not read
  // for them.
  meet(setup, opponents);
}

// Heroes keep their wounds for the next fight.
void CrusadeFight::ended(const battle::BattleExit& exit) const {
  for (size_t i = 0; i < exit.self_heroes.size(); ++i) {
    const battle::EndState& end = exit.self_heroes[i];
    // `hired` and `self_heroes` run side by side, so index i means the same fighter in both. The
    // hired one is looked up as the crusade's mercenary, not among the player's own heroes.
    const HeroPtr hero = exit.hired[i] ? mercenary::getCrusadeMercenary(player) : player.getHero(end.heroid);
    if (hero)
      hero->crusadeData = battle::CarriedState{double(end.hp_perc), double(end.mp_perc), end.custom_data};
  }
  // Fired after the states are written. The map listens for it and then knows that an answer from
  // the server is due.
  FireEvent("CrusadeFightEnded");
}

}  // namespace qv::ui
