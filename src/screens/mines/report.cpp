/*
 * Fills the rows of a board with battles, one row for each. A row is read from one layout and each
 * of its two sides from another, into which the fighter's head, level, name and heroes are put.
 * The button of a row asks the server for the record of that battle, and the replay opens when the
 * answer brings one.
 */
#include "screens/mines/report.h"

#include <algorithm>

#include "core/localstring.h"
#include "net/request.h"
#include "player/account.h"
#include "screens/battle/replay.h"
#include "ui/layout/readnode.h"
#include "ui/widget/heroicon.h"
#include "view/headicon.h"

namespace qv::ui {

namespace {

// Heroes beyond the fifth are passed over; with fewer, the remaining holders stay empty.
constexpr size_t heroesASide = 5;

// Anchored at its lower left corner, the node grows from the origin of its holder.
void addInto(const Named<Node>& holder, const NodePtr& node) {
  node->setAnchor(0, 0);
  holder->addChild(node);
}

void addHeroes(const NodeTable& names, const Message& side) {
  const std::vector<Message> heroes = side["_hero"].records();
  for (size_t place = 0; place < std::min(heroes.size(), heroesASide); ++place) {
    const Message base = heroes[place]["_base"].record();
    const Message state = heroes[place]["_dyna"].record();
    const auto holder = names["hicon_container_" + std::to_string(place + 1)];
    const auto number = [&](FieldName field) { return base[field].int32(); };
    // Without "_dyna" nothing is known of how the hero came out, so his health is drawn whole.
    const bool known = heroes[place].has("_dyna");
    addInto(holder, readhero::createIcon({.id = number("_tid"),
                                          .rank = number("_rank"),
                                          .level = number("_level"),
                                          .stars = number("_stars"),
                                          .length = holder->contentSize().width,
                                          .hp = known ? state["_hp_perc"].number() : battle::wholeShare,
                                          .mp = static_cast<double>(state["_mp_perc"].integer())}));
  }
}

void showSide(const NodePtr& container, const Message& side, bool won) {
  // Each side has a table of its own, because both are read from the same layout and their names
  // would clash.
  NodeTable names;
  NodeReader(container, &names).addNode(nodeList("mines", "battleplayer"));
  names["tag_win"]->setVisible(won);
  names["tag_lose"]->setVisible(!won);
  addHeroes(names, side);
  const Message fighter = side["_player"].record();
  const double length = names["icon_container"]->contentSize().width;
  auto head = getTeamHead({.id = fighter["_avatar"].int32(), .length = length});
  // An avatar that yields no picture gets that of number 1, as addInto needs a node.
  if (!head) head = getTeamHead({.id = 1, .length = length});
  addInto(names["icon_container"], head);
  addInto(names["level_container"],
          getLevelIcon(fighter["_level"].int32(), fighter["_vip"].integer() > 0).node);
  setString(names.get<Label>("name_label"), nameOfPlayer(fighter["_name"].text()));
}

}  // namespace

// The first row lies at 325 and the second at 325 - 151.5625 = 173.4375. An area 485 high shows a
// little more than three rows.
ExcavateBattleReport::ExcavateBattleReport(std::vector<Message> battles)
    : RowBoard("excavatebattlereport",
               {.area = BZRectMake(110, 30, 1024, 485),
                .shades = std::nullopt,
                .first = BZccp(107, 325),
                .height = 151.5625,
                .margin = 0,
                .barShift = -5},
               std::move(battles)) {}

void ExcavateBattleReport::createRow(const Message& battle, size_t number, const NodePtr& row) {
  NodeTable names;
  NodeReader(row, &names).addNode(nodeList("mines", "battlerow"));
  setString(names.get<Label>("title_label"), T(LSTR("EXCAVATEBATTLEREPORT.THE"), number));
  // Told from the side on the right: "victory" gives it the winner's tag, and whatever else is
  // sent gives that tag to the left.
  const bool held = battle["_result"] == "victory";
  showSide(names["left_container"], battle["_oppo_team"].record(), !held);
  showSide(names["right_container"], battle["_self_team"].record(), held);
  // The number keeps the keys apart: "replay1", "replay2" and so on.
  registerRowButton("replay" + std::to_string(number), names, "replay_button",
                    [this, battle] { watch(battle); });
}

void ExcavateBattleReport::watch(const Message& battle) {
  Message message = upmsg("query_replay");
  message["_record_index"] = battle["_record_id"].integer();
  message["_record_svrid"] = battle["_record_svrid"].integer();
  send(std::move(message), "query_replay",
       {.owner = lifetime,
        .handler = whileHere([](const Reply& reply) {
          // An answer without a record opens nothing.
          if (reply.record.has("_record")) showReplay(reply.record["_record"].record(), ReplayKind::excavate);
        }),
        .purpose = "replay"});
}

}  // namespace qv::ui
