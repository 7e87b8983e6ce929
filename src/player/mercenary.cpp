/*
 * Keeps for each player the list of heroes on offer and the one hired for each of two modes. Guild
 * replies enter at takeReply, which either refills the list or carries out a hire; a mode's own
 * data enters through the set functions. The list and the mode's pointer share one hero object, so
 * a change made through one shows in the other until a new list of offers comes.
 */
#include "player/mercenary.h"

#include <algorithm>

#include "core/stringutil.h"

namespace qv::mercenary {

namespace {

struct State {
  std::vector<HeroPtr> offers;
  HeroPtr crusade, excavate;
};
State& state(Player& player) {
  return player.remembered<State>();
}

const battle::CarriedState fresh{battle::wholeShare, 0, {}};

HeroPtr makeHero(const Message& record, MercenaryData data) {
  auto hero = std::make_shared<Hero>(record);
  hero->mercenaryData = std::move(data);
  return hero;
}

void tell(Player& player, std::string_view event, std::vector<Value> values = {}) {
  if (player.announce) player.announce(event, std::move(values));
}

void carry(Hero& hero, CarryMode mode, std::optional<battle::CarriedState> carried) {
  (mode == CarryMode::crusade ? hero.crusadeData : hero.excavateData) = std::move(carried);
}

// The hired hero of a mode's own data. He takes the place of his offer.
HeroPtr setMercenary(Player& player, const Message& data, CarryMode mode) {
  // This local hides the function state(), hence the qualified mercenary::state below.
  const Field state = data["_hero"];
  HeroPtr hero = makeHero(state["_base"].record(),
                          {data["_uid"].integer(), stringutil::foreignName(data["_name"].text()), 0, ""});
  if (state["_dyna"].present()) carry(*hero, mode, carriedState(state["_dyna"].record()));
  std::vector<HeroPtr>& offers = mercenary::state(player).offers;
  // getMercenaryHero gives null when this lender and kind are not on the list. No entry is null,
  // so the search then ends at end() and the hero is added.
  auto offer = std::find(offers.begin(), offers.end(),
                         getMercenaryHero(player, hero->mercenaryData->uid, hero->tid()));
  if (offer != offers.end()) {
    *offer = hero;
  } else {
    offers.push_back(hero);
  }
  return hero;
}

void takeOffers(Player& player, const Message& reply) {
  std::vector<HeroPtr>& offers = state(player).offers;
  // Cleared before the test for `_users`: a reply without it leaves an empty list and fires no
  // event. Hired heroes live on through the pointers in State.
  offers.clear();
  if (!reply.has("_users")) return;
  std::vector<std::int64_t> lent = reply["_hire_uids"].integers();
  std::string from = reply["_from"].text();
  for (const Message& user : reply["_users"].records()) {
    std::int64_t uid = user["_uid"].integer();
    if (uid == player.record()["_userid"].integer()) continue;
    bool hired = std::find(lent.begin(), lent.end(), uid) != lent.end();
    for (const Message& entry : user["_heroes"].records()) {
      HeroPtr hero = makeHero(entry["_hero"].record(), {uid, stringutil::foreignName(user["_name"].text()),
                                                        entry["_cost"].int32(), hired ? "bHired" : "cHired"});
      // Overrides the mark from above: a hero over the player's level is "bLevel" even if his
      // lender is among `_hire_uids`.
      if (hero->level() > player.getLevel()) hero->mercenaryData->sort = "bLevel";
      if (from == "tbc") carry(*hero, CarryMode::crusade, fresh);
      if (from == "excav") carry(*hero, CarryMode::excavate, fresh);
      offers.push_back(hero);
    }
  }
  tell(player, "MercenaryAlready");
}

void takeHire(Player& player, const Message& reply) {
  if (!(reply["_result"] == "success")) {
    bool stage = reply["_result"] == "stage_invalid";
    const char* text = stage ? "mercenary.1.10.1.001" : "MERCENARY.RECRUITING_HERO_FAILED";
    tell(player, "HireMercenaryFailed", {text});
    return;
  }
  HeroPtr hero = getMercenaryHero(player, reply["_uid"].integer(), reply["_hero"]["_tid"].int32());
  // Success for a hero who is not on the list takes no gold and fires nothing.
  if (!hero) return;
  hero->setup(reply["_hero"].record());
  // The battle that starts at the event reports the gold that is left.
  player.addMoney(-hero->mercenaryData->cost);
  std::string from = reply["_from"].text();
  // With another `_from` he keeps his cost and is found through the list alone.
  if (from == "tbc" || from == "excav") {
    CarryMode mode = from == "tbc" ? CarryMode::crusade : CarryMode::excavate;
    carry(*hero, mode, fresh);
    // Zeroed only after the gold was taken above; done earlier, nothing would be paid.
    hero->mercenaryData->cost = 0;
    (mode == CarryMode::crusade ? state(player).crusade : state(player).excavate) = hero;
  }
  tell(player, "HireMercenarySuccess");
}

}  // namespace

const std::vector<HeroPtr>& offers(Player& player) {
  return state(player).offers;
}

HeroPtr getMercenaryHero(Player& player, std::int64_t uid, int tid) {
  for (const HeroPtr& hero : state(player).offers) {
    if (hero->mercenaryData->uid == uid && hero->tid() == tid) return hero;
  }
  return nullptr;
}

HeroPtr getCrusadeMercenary(Player& player) {
  return state(player).crusade;
}
HeroPtr getExcavateMercenary(Player& player) {
  return state(player).excavate;
}

// Without data the pointer is dropped, while his entry in the list stays.
void setCrusadeMercenary(Player& player, const std::optional<Message>& data) {
  state(player).crusade = data ? setMercenary(player, *data, CarryMode::crusade) : nullptr;
}
void setExcavateMercenary(Player& player, const std::optional<Message>& data) {
  state(player).excavate = data ? setMercenary(player, *data, CarryMode::excavate) : nullptr;
}
void clearExcavateMercenary(Player& player) {
  state(player).excavate = nullptr;
}

void takeReply(Player& player, const Message& reply) {
  // A reply with both parts is read as a list of offers only.
  if (reply.has("_query_hires")) {
    takeOffers(player, reply["_query_hires"].record());
  } else if (reply.has("_hire_hero")) {
    takeHire(player, reply["_hire_hero"].record());
  }
}

}  // namespace qv::mercenary
