/*
 * Builds the popup boards of the arena, each a title over a scrolling list. The shared constructor
 * creates the window and the list first, and the derived constructors then fill it from top to
 * bottom through `addRow`. Where rows can be tapped, the press hook answers with the row's number
 * counted from 1, or 0 for no row, and the click hook turns that number back into an index into
 * the vectors filled along with the rows. Such a click mostly ends in a "ladder" request whose
 * reply opens the next window.
 */
#include "screens/arena/boards.h"

#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"
#include "core/writing.h"
#include "net/request.h"
#include "player/account.h"
#include "screens/arena/ladder.h"
#include "screens/arena/opponentcard.h"
#include "screens/battle/replay.h"
#include "screens/chat/sharereplay.h"
#include "ui/layout/readnode.h"
#include "ui/widget/richtext.h"
#include "view/geometry.h"
#include "view/headicon.h"
#include "view/numbers.h"

namespace qv::ui {

namespace {

const std::string arenaArt = "UI/alpha/HVGA/pvp/";
constexpr Rect listArea{150, 36, 500, 356};
constexpr double rowWidth = 490, listMargin = 10;

}  // namespace

// The layout has to be read before the title can be looked up, because reading it fills `ui`. The
// list must exist by the end of this constructor, since the derived ones call `addRow` straight
// away. `title` is a text key, not the text itself.
ArenaBoard::ArenaBoard(const std::string& identity, const std::string& title)
    : PopWindow(identity, {.z = 100}) {
  NodeReader(container, &ui).addNode(nodeList("arena", "board"));
  setString(ui.get<Label>("title"), T(LSTR(title)));
  leaveBy({"close", -1});
  draglist = DragList::create({.cliprect = listArea}, container, 2);
}

// `height` is the running total of rows and gaps, and y grows upwards. The row's own height is
// added before placing it, so the point is its lower edge, and the gap is added only afterwards.
// The list's top is 36 + 356 = 392: a first row of 70 stands at 322, and after a gap of 8 a second
// one of 70 stands at 392 - 148 = 244.
void ArenaBoard::addRow(const NodePtr& row, double rowHeight, double gap) {
  height += rowHeight;
  draglist->addItem(row, Point{listArea.x + 5, listArea.y + listArea.height - height});
  height += gap;
  // The list's height is set again after each row, so rows can be added at any time without a
  // closing call.
  draglist->initListHeight(height + listMargin);
}

// --- the rules ---

RulesBoard::RulesBoard(int rank) : ArenaBoard("arenarules", "PVP.ARENA_RULE_DESCRIPTION") {
  constexpr double gap = 6;
  for (const std::string& markup : ladder::rulesFor(rank)) {
    RichText line;
    line.setString(markup);
    auto row = make<Node>();
    // The height depends on the text, so it can be measured only after the markup is set.
    const double rowHeight = line.getSize().height;
    line.setPosition({10, rowHeight / 2});
    row->addChild(line.node());
    addRow(row, rowHeight, gap);
  }
}

// --- the best ---

namespace {

// How a row looks, up to a rank.
struct Tier {
  // The last rank of the tier, inclusive. A tier begins where the one before it ends.
  int last;
  const char* background;
  // Null for tiers without a light behind the figure.
  const char* light;
  double height, headScale;
};
// Must stay sorted by `last`, because `tierOf` takes the first entry that reaches the rank.
constexpr Tier tiers[] = {{1, "pvp_rank_bg_1st.png", "pvp_rank_1st_light.png", 70, 0.8},
                          {2, "pvp_rank_bg_2nd.png", "pvp_rank_2nd_light.png", 70, 0.8},
                          {3, "pvp_rank_bg_3rd.png", "pvp_rank_3rd_light.png", 70, 0.8},
                          {10, "pvp_rank_bg_high.png", nullptr, 70, 0.8},
                          {50, "pvp_rank_bg_low.png", nullptr, 50, 0.6}};

// Rank 4 is past 1, 2 and 3 and gets the tier ending at 10; rank 51 is past them all and gets
// null.
const Tier* tierOf(int rank) {
  for (const Tier& tier : tiers) {
    if (rank <= tier.last) return &tier;
  }
  return nullptr;
}

}  // namespace

// The position in `ranks` is the rank; the messages are not asked for one. Each entry adds a user,
// but only ranks with a tier add a row. As the tiers run without a hole up to 50, `rows[i]` and
// `users[i]` still belong to the same player.
RankBoard::RankBoard(const std::vector<Message>& ranks) : ArenaBoard("arenaranks", "PVP.ARMORY") {
  for (const Message& entry : ranks) {
    users.push_back(entry["_user_id"].integer());
    addRank(static_cast<int>(users.size()), entry["_summary"].record());
  }
  draglist->hooks.doPressIn = [this](Point point) {
    for (size_t i = 0; i < rows.size(); ++i) {
      if (containsPoint(rows[i], point)) return static_cast<int>(i) + 1;
    }
    return 0;
  };
  draglist->hooks.doClickIn = [this](Point, int rank) { askForOpponent(rank); };
}

void RankBoard::addRank(int rank, const Message& summary) {
  const Tier* tier = tierOf(rank);
  // Ranks beyond the last tier are left off the board.
  if (!tier) return;
  constexpr double gap = 8, figurePlace = 56, headPlace = 146;
  auto row = createScale9Sprite(arenaArt + tier->background);
  row->setContentSize({rowWidth, tier->height});
  row->setAnchor(0, 0);
  row->setName("rank" + std::to_string(rank));
  const double middle = tier->height / 2;
  if (tier->light) addPicture(row, arenaArt + tier->light, {figurePlace, middle})->setScale(0.6);
  auto figure = make<Sprite>();
  const double width = createNumbers(figure, formatNumWithComma(rank), -2, false, "big_pvp1").width;
  figure->setContentSize({width, 0});
  figure->setPosition(figurePlace, middle);
  row->addChild(figure, 1);
  const auto number = [&](FieldName field) { return summary[field].int32(); };
  WholeHeadIcon head;
  head.id = number("_avatar");
  head.vip = number("_vip") > 0;
  head.scale = tier->headScale;
  head.name = nameOfPlayer(summary["_name"].text());
  head.nameWidth = 112;
  head.level = number("_level");
  // Without an icon the row is still added, which keeps `rows` in step with the ranks.
  if (auto icon = getWholeHeadIcon(head)) {
    icon->setPosition(headPlace, middle);
    row->addChild(icon, 1);
  }
  rows.push_back(row);
  addRow(row, tier->height, gap);
}

// `rank` is the number from the press hook, so 0 means that no row was hit, and rank 3 reads
// `users[2]`. The reply's user goes to the opponent card.
void RankBoard::askForOpponent(int rank) {
  if (rank == 0) return;
  Message message = upmsg("ladder");
  message["_query_oppo"]["_oppo_user_id"] = users[static_cast<size_t>(rank) - 1];
  send(std::move(message), "ladder",
       {.owner = lifetime,
        .handler = whileHere([](const Reply& reply) { showHeroInfo(reply.record["_user"].record()); }),
        .purpose = "opponent"});
}

// --- the latest fights ---

RecordBoard::RecordBoard(const std::vector<Message>& records)
    : ArenaBoard("arenarecords", "PVP.COMBAT_RECORD") {
  for (const Message& record : records) addRecord(record);
  draglist->sayWhenEmpty(T(LSTR("PVP.NO_FIGHTS_YET")));
  // A row is taken by either of its buttons.
  const auto release = [this](Point, int place) {
    // Nothing was pressed, so there is no highlight to take back.
    if (place == 0) return;
    const Row& row = rows[static_cast<size_t>(place) - 1];
    for (const NodePtr& press : {row.press, row.sharePress}) press->setVisible(false);
  };
  // Shows the pressed look of the button under the finger and answers with its row. Rows whose id
  // is 0 are passed over, because `addRecord` hides their buttons.
  draglist->hooks.doPressIn = [this](Point point) {
    for (size_t i = 0; i < rows.size(); ++i) {
      const Row& row = rows[i];
      const bool watches = containsPoint(row.replay, point);
      if (row.id == 0 || !(watches || containsPoint(row.share, point))) continue;
      (watches ? row.press : row.sharePress)->setVisible(true);
      return static_cast<int>(i) + 1;
    }
    return 0;
  };
  // Either way of cancelling clears both highlights, as the row number doesn't tell which button
  // was lit.
  draglist->hooks.cancelPressIn = draglist->hooks.cancelClickIn = release;
  // The number names only the row, so the point is tested again to tell watching from sharing. A
  // point on neither button does nothing.
  draglist->hooks.doClickIn = [this](Point point, int place) {
    if (place == 0) return;
    const Row& row = rows[static_cast<size_t>(place) - 1];
    if (containsPoint(row.replay, point)) {
      watch(row.id);
    } else if (containsPoint(row.share, point)) {
      chat::openShareReplay({.id = row.id}, row.opponent);
    }
  };
}

void RecordBoard::addRecord(const Message& record) {
  constexpr double rowHeight = 72, gap = 6, headScale = 0.75;
  auto holder = make<Node>();
  NodeTable names;
  NodeReader(holder, &names).addNode(nodeList("arena", "record"));
  const Message summary = record["_summary"].record();
  showPlayerHead(names["head"], summary, headScale);
  setString(names.get<Label>("name"), nameOfPlayer(summary["_name"].text()));
  setString(names.get<Label>("level"), std::to_string(summary["_level"].integer()));
  setString(names.get<Label>("time"), ladder::ageOf(getServerTime() - record["_bt_time"].integer()));
  // Any result other than "victory" is shown as lost. The arrow follows the result too, not the
  // sign of the rank change.
  const bool won = record["_bt_result"] == "victory";
  initSpriteWithFrame(names.get<Sprite>("result"), arenaArt + (won ? "pvp_win.png" : "pvp_lose.png"));
  initSpriteWithFrame(names.get<Sprite>("arrow"), arenaArt + (won ? "pvp_up.png" : "pvp_down.png"));
  const std::int64_t change = record["_deta_rank"].integer();
  setString(names.get<Label>("change"), formatNumWithComma(change));
  // A fight that moved nobody shows neither arrow nor number.
  names["arrow"]->setVisible(change != 0);
  names["change"]->setVisible(change != 0);
  const std::int64_t id = record["_replay_id"].integer();
  // The order must match the fields of `Row`. A row is stored for every record, also for one
  // without a replay, so that row numbers match what is on the list.
  rows.push_back({names["replay"], names["replay_press"], names["share"], names["share_press"], id,
                  nameOfPlayer(summary["_name"].text())});
  for (const char* button : {"replay", "share"}) {
    // This runs after the row is stored, so the names count from 1: the first row's buttons are
    // "replay1" and "share1".
    names[button]->setVisible(id != 0);
    names[button]->setName(button + std::to_string(rows.size()));
  }
  addRow(holder, rowHeight, gap);
}

// `id` is the replay id that `addRecord` stored, not the row number.
void RecordBoard::watch(std::int64_t id) {
  Message message = upmsg("ladder");
  message["_query_replay"]["_record_index"] = id;
  send(std::move(message), "ladder",
       {.owner = lifetime,
        .handler = whileHere([](const Reply& reply) { showReplay(reply.record["_record"].record()); }),
        .purpose = "replay"});
}

}  // namespace qv::ui
