// What the map tells the player when he comes to it.

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/text.h"
#include "player/excavation.h"
#include "screens/announce/announce.h"
#include "screens/mines/map.h"
#include "tables/treasures.h"
#include "ui/dialog.h"
#include "ui/toast.h"

namespace qv::ui {

namespace {

// A kind of treasure by what it yields, in the words of the notice.
struct Yield {
  const char* reward;  // as the server names it
  const char* shown;   // as a row of rewards does
  const char* produce;
};
constexpr Yield yields[] = {
    {"gold", "Gold", "TASK.GOLD"},
    {"diamond", "Diamond", "RECHARGE.DIAMOND"},
    {"item", "item", "EQUIP.EXPERIENCE_CREAMS"},
};

const Yield& yieldNamed(const std::string& reward) {
  for (const Yield& yield : yields) {
    if (reward == yield.reward) return yield;
  }
  return yields[0];
}

}  // namespace

void ExcavateMap::showSearchText(const std::string& owner, int kind) {
  if (owner != "others" && owner != "monster") return;
  const auto found = treasureProfile(kind);
  if (found->id) showToast(T(LSTR(owner == "others" ? found->foundWithPlayers : found->foundWithMonsters)));
}

// A treasure was won. The notice leads on to its new garrison.
bool ExcavateMap::showBattleReward() {
  const auto reward = excavation::getBattleReward(player);
  if (!reward) return false;
  const int won = page ? page->treasure["_type_id"].int32() : 0;
  std::string kind = (*reward)["_type"].text();
  if (kind.empty()) {
    const std::string yield = mines::yieldOf(won);
    kind = yield == "exp" ? "item" : yield;
  }
  const Yield& yield = yieldNamed(kind);
  // Closer than usual, so that all of it is seen at once.
  constexpr double closer = -8;
  announcement::Reward plunder{
      .type = yield.shown, .alignment = announcement::RowAlignment::leftSide, .offsety = closer};
  if (kind == "item") plunder.id = (*reward)["_param1"].int32();
  plunder.amount = (*reward)[kind == "item" ? FieldName("_param2") : "_param1"].int32();

  announcement::GetProp notice{.title = T(LSTR("MAP.SUCCESSFUL_OCCUPATION")),
                               .buttonText = T(LSTR("MAP.DISPATCH_HERO"))};
  std::string gain = T(LSTR("MAP.YOU_DEFEAT_THE_ENEMY_CAPTURED_THE__S"), T(LSTR(treasureProfile(won)->name)));
  if (plunder.amount > 0) gain += " " + T(LSTR("MAP.AND_PLUNDER_TO_THE_FOLLOWING_RESOURCES_"));
  notice.items.push_back({.explain = gain});
  if (plunder.amount > 0) notice.items.push_back(plunder);
  notice.items.push_back(
      {.explain = T(LSTR("MAP.PLEASE_SEND_HEROES_TO_GUARD_THIS__S_YOU_WILL_CONTINUE_TO_OUTPUT__S"),
                    T(LSTR(yield.produce))),
       .offsety = closer,
       .bottomy = 15});
  notice.callback = lifetime.guard([this] {
    if (const auto treasure = excavation::getData(player, currentid)) openTeam(*treasure, getUserid(), true);
  });
  announce(notice);
  return true;
}

void ExcavateMap::tellTimeout() {
  showAlertDialog({.text = T(LSTR("MAP.COMBAT_HAS_TIMED_OUT_FAILED_TO_CAPTURE")),
                   .handler = lifetime.guard([this, failed = currentid] {
                     excavation::removeExcavate(player, failed);
                     initMap();
                   })});
}

}  // namespace qv::ui
