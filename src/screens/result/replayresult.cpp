/*
 * Builds the window that ends a replay, from the record of the fight. The constructor loads the
 * nodes and runs initPlayer once for each player; a Side bundles the panel's place with the names
 * of the record's fields, so that one routine fills both. The buttons then lead to the same fight
 * again, to the figures or out. Replaying and leaving both take down the scene that was current
 * when the window was built, which is why it is held in battle.
 */
#include "screens/result/replayresult.h"

#include "screens/battle/battlescene.h"
#include "screens/battle/replay.h"
#include "screens/result/battlestatist.h"
#include "ui/layout/readnode.h"
#include "ui/widget/heroicon.h"
#include "view/headicon.h"
#include "view/sound.h"

namespace qv::ui {

namespace {

constexpr double headScale = 0.7, heroLength = 56;
constexpr int places = 5;

}  // namespace

// Where a player stands on the panel, and the fields of the record that tell of him.
struct ReplayResult::Side {
  Point position;
  FieldName name, level, avatar, vip, heroes;
  bool won;
};

ReplayResult::ReplayResult(const Message& record)
    : PopWindow("vcdLayer", {.z = 400}), battle(getCurrentScene()) {
  NodeReader(container, &ui).addNode(nodeList("arena", "replayresult"));
  const std::string result = record["_result"].text();
  // The two results are tested apart: "victory" gives the win picture to the left panel, "defeat"
  // to the right one, and any other text to neither.
  initPlayer(record,
             {{210, 268}, "_username", "_level", "_avatar", "_vip", "_self_heroes", result == "victory"});
  initPlayer(record, {{590, 268},
                      "_oppo_name",
                      "_oppo_level",
                      "_oppo_avatar",
                      "_oppo_vip",
                      "_oppo_heroes",
                      result == "defeat"});
  const auto listen = [this](const char* name, std::function<void()> handler) {
    onTap({name, -1}, std::move(handler));
  };
  listen("replay", [this] { showReplayAgain(); });
  listen("data", [] { battleStatist::create(clientEngine()->unit_list, true); });
  leaveBy({"exit", -1}, [this] { closePvp(); });
}

void ReplayResult::initPlayer(const Message& record, const Side& side) {
  // Both panels are read from the same node list and so carry the same names. A table for each
  // call keeps them from getting in each other's way.
  NodeTable names;
  NodeReader(container, &names).addNode(nodeList("arena", "replayplayer"));
  names["box"]->setPosition(side.position);
  const auto number = [](const Field& field) { return static_cast<int>(field.integer()); };
  const int avatar = number(record[side.avatar]);
  // An avatar of 0 is looked up as 1. Where no head comes back, the panel is filled all the same.
  const FramedHead head =
      getHeroIconByID({.id = avatar == 0 ? 1 : avatar, .vip = record[side.vip].integer() > 0});
  if (head.node) {
    head.node->setScale(headScale);
    names["head"]->addChild(head.node);
  }
  setString(names.get<Label>("name"), record[side.name].text());
  setString(names.get<Label>("level"), std::to_string(record[side.level].integer()));
  initSpriteWithFrame(names.get<Sprite>("result"),
                      std::string("UI/alpha/HVGA/pvp/") + (side.won ? "pvp_win.png" : "pvp_lose.png"));
  int place = 0;
  for (const Message& hero : record[side.heroes].records()) {
    // The panel is used up to hero5, so a longer team is cut off there before a sixth place is
    // asked for.
    if (++place > places) return;
    names["hero" + std::to_string(place)]->addChild(readhero::createIcon({.id = number(hero["_tid"]),
                                                                          .rank = number(hero["_rank"]),
                                                                          .level = number(hero["_level"]),
                                                                          .stars = number(hero["_stars"]),
                                                                          .length = heroLength}));
  }
}

void ReplayResult::showReplayAgain() {
  // A copy, so that record and kind stay at hand whatever leaving the scene does to the replay
  // that is kept.
  const ReplayData replay = *lastReplay();
  leaveScene(*battle);
  showReplay(replay.record, replay.kind);
}

void ReplayResult::closePvp() {
  leaveScene(*battle);
  playMusic(music("map"));
}

void openReplayResult() {
  if (!lastReplay()) return;
  openWindow<ReplayResult>(lastReplay()->record);
}

}  // namespace qv::ui
