/*
 * Draws the rows of the rankings from shared pieces: a rank mark, a head or icon, a name on a
 * plate and a line with the value. drawRow fills a cell that the list hands it, while ownRank
 * creates a node of its own and adds the change since the former rank. Both use the same columns,
 * so the own line stands in step with the rows below it. A kind's text for the value comes from
 * infoOf, except for guild rows, which have a text of their own.
 */
#include "screens/rankings/rows.h"

#include <cstdlib>

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/stringutil.h"
#include "core/text.h"
#include "core/writing.h"
#include "player/account.h"
#include "ui/widget/itemicon.h"
#include "view/headicon.h"
#include "view/look.h"
#include "view/numbers.h"
#include "view/placement.h"

namespace qv::ui::rankings {

namespace {

const std::string unknownPicture = "UI/ITEM/s72.jpg";
constexpr double middle = rowSize.height / 2, upperLine = 48, lowerLine = 19;
constexpr double rankPlace = 46, headPlace = 124, textPlace = 168, headLength = 56;
constexpr double textEnd = rowSize.width - 14;
constexpr double changeRoom = 62;  // at the end of the own row

// Each kind knows the player by what its entries carry: ladders by user id, guilds by guild id,
// the rest by name alone. A guild id of 0 means no guild and an empty name means none chosen, so
// neither may match an entry.
bool isOwn(Kind kind, const Ranked& entry) {
  if (infoOf(kind).isLadder) return entry.userId == getUserid();
  if (kind == Kind::guilds)
    return getGuildId(player) != 0 && entry.summary["_id"].integer() == getGuildId(player);
  const std::string name = getName(player);
  return !name.empty() && entry.summary["_name"] == name;
}

void addRankMark(const NodePtr& parent, int rank) {
  // Centred at 46, a mark of the full 70 reaches from 11 to 81; longer numbers are shrunk to that.
  constexpr double room = 70;
  const NodePtr mark = rankMark(rank);
  shrinkNodeToWidth(mark, room);
  mark->setPosition(rankPlace, middle);
  parent->addChild(mark, 1);
}

void addHead(const NodePtr& parent, const NodePtr& head, double x) {
  head->setPosition(x, middle);
  parent->addChild(head, 1);
}

// The level, for players alone, and the name on its plate.
void addName(const NodePtr& parent, const Message& summary, const std::string& name, Point place) {
  constexpr double plateWidth = 200, badgeRoom = 24;
  addPicture(parent, art + "task_name_bg.png", {place.x + plateWidth / 2, place.y}, 1);
  // Without a badge the name has 200 - 38 = 162 from 16 on; with one it has 138 from 40 on. Both
  // end at 178, inside the plate of 200.
  double room = plateWidth - 38, x = place.x + 16;
  // Asks whether this type of message has a level at all, which tells players from guilds.
  if (summary.knows("_level")) {
    const auto badge = getLevelIcon(summary["_level"].int32(), summary["_vip"].integer() > 0).node;
    badge->setPosition(place.x + 16, place.y);
    parent->addChild(badge, 2);
    room -= badgeRoom;
    x += badgeRoom;
  }
  shrinkNodeToWidth(addText(parent, name, {x, place.y}, {.size = 17, .z = 2}), room);
}

void addValue(const NodePtr& parent, Kind kind, const std::string& label, const std::string& value,
              Point place, double end = textEnd) {
  std::vector<Placed> parts;
  const auto addWords = [&](const std::string& words) {
    const auto text = createttf(words, 16);
    setLabelColor(text, brown);
    // The number is the gap before a part: none before the first, 6 before later words.
    parts.push_back({text, parts.empty() ? 0.0 : 6.0});
  };
  addWords(label);
  if (kind == Kind::stars) {
    const auto star = createSprite(art + "detail_star.png");
    star->setScale(0.5);
    parts.push_back({star, 4});
  }
  if (!value.empty()) addWords(value);
  // The line has to fit between its start and `end`: 486 - 168 = 318 in a row of the list, but 424
  // - 168 = 256 in the own line, where the change takes the last 62.
  const auto line = horizontalArrange(parts, {.max_width = end - place.x});
  line->setAnchor(0, 0.5);
  line->setPosition(place);
  parent->addChild(line, 1);
}

void addChange(const NodePtr& parent, int former, int rank) {
  // Ranks count from 1, so zero or less on either side means there is nothing to compare. An
  // unchanged rank shows no arrow either.
  if (former <= 0 || rank <= 0 || former == rank) return;
  constexpr double x = rowSize.width - changeRoom / 2 - 12, besideArrow = 33;
  // A smaller number is the better rank: from 12 to 9 the arrow points up, beside a 3.
  addPicture(parent, art + (former > rank ? "pvp/pvp_up.png" : "pvp/pvp_down.png"), {x - 14, 26}, 1);
  const auto change = addText(parent, formatNumWithComma(std::abs(former - rank)), {x, 26},
                              {.size = 16, .color = brown, .z = 1});
  change->setName("change");
  shrinkNodeToWidth(change, besideArrow);
  const auto words = addText(parent, T(LSTR("RANKLIST.COMPAREYESTERDAY")), {x, 50},
                             {.size = 13, .color = brown, .anchor = middleAnchor, .z = 1});
  shrinkNodeToWidth(words, changeRoom);
}

}  // namespace

NodePtr rankMark(int rank) {
  static const char* const medals[] = {"1st", "2nd", "3rd"};
  NodePtr mark;
  if (rank >= 1 && rank <= 3) {
    mark = createSprite(art + "pvp/pvp_rank_" + medals[rank - 1] + ".png");
  } else {
    mark = getNumberNode(formatNumWithComma(rank), {.folder = "big_pvp"});
  }
  // Medals and numbers are both centred, so callers can place them alike.
  mark->setAnchor(0.5, 0.5);
  return mark;
}

NodePtr playerHead(const Message& summary, double length) {
  // Without a head for this avatar the unknown picture is used, so callers can add the result
  // without a check.
  if (auto head = getTeamHead({.id = summary["_avatar"].int32(), .length = length})) return head;
  return getTeamHead({.res = unknownPicture, .length = length});
}

NodePtr guildIcon(std::int64_t icon, double length) {
  // An icon number without a picture in the table gives an empty text, which the next line
  // replaces by the unknown picture.
  const std::string picture = lookupDataTable("GuildAvatar", "Picture", icon).text();
  return readequip::createIcon({}, length, 1, {.fres = picture.empty() ? unknownPicture : picture});
}

std::string nameOf(const Message& summary) {
  return nameOfPlayer(summary["_name"].text());
}

void drawRow(const NodePtr& row, Kind kind, int rank, const Ranked& entry) {
  const bool isGuild = kind == Kind::guilds;
  const auto background = createScale9Sprite(
      art + (isOwn(kind, entry) ? "ranklist/ranklist_me_bg.png" : "pvp/pvp_rank_bg_high.png"));
  background->setContentSize(rowSize);
  background->setAnchor(0, 0);
  row->addChild(background);
  addRankMark(row, rank);
  addHead(row,
          isGuild ? guildIcon(entry.summary["_avatar"].integer(), headLength)
                  : playerHead(entry.summary, headLength),
          headPlace);
  // Decides where the name stands: on the upper line when a value follows below, else in the
  // middle, as for ladder rows.
  const bool hasValue = isGuild || entry.value;
  addName(row, entry.summary, nameOf(entry.summary), {textPlace, hasValue ? upperLine : middle});
  if (isGuild) {
    const Field liveness = entry.summary["_liveness"];
    // A count of 0 is shown as a number; only a field that is absent gives the word.
    const std::string value = liveness.present() ? formatNumWithComma(liveness.integer()) : "Unknown";
    // The number is already worked into the label, so the value stays empty and addValue adds no
    // second part.
    addValue(row, kind, T(LSTR("RANKLIST.LASTTHREELIVENESS"), value), "", {textPlace, lowerLine});
  } else if (entry.value) {
    addValue(row, kind, T(LSTR(infoOf(kind).value)), formatNumWithComma(static_cast<double>(*entry.value)),
             {textPlace, lowerLine});
  }
}

NodePtr ownRank(Kind kind, const Board& board) {
  // With nullptr the list gets the full height, because initListLayer reserves room only for a
  // line that exists.
  if (board.rank < 0 || kind == Kind::dailyArena) return nullptr;
  auto line = make<Node>();
  line->setName("ownRank");
  line->setContentSize(rowSize);
  line->setAnchor(0, 0);
  // Has to stay the first child, since RankList::pressList fades whatever child comes first.
  const auto background = addPicture(line, art + "ranklist/ranklist_my_bg.png", {rowSize.width / 2, middle});
  scaleNodeByWidth(background, rowSize.width);
  background->setOpacity(0);
  background->run(engine::fadeIn(0.2));
  addRankMark(line, board.rank);
  addChange(line, board.former, board.rank);
  const bool isGuild = kind == Kind::guilds;
  addHead(line,
          isGuild ? guildIcon(board.guild ? (*board.guild)["_avatar"].integer() : 1, headLength)
                  : playerHead(board.self, headLength),
          headPlace);
  const Point text{textPlace, upperLine};
  if (isGuild) {
    // The empty guild summary is passed only because its type has no level, so no badge is drawn.
    // The guild's name comes from the player's own summary.
    addName(line, downmsg("guild_summary"), stringutil::foreignName(board.self["_guild_name"].text()), text);
  } else {
    addName(line, board.self, nameOf(board.self), text);
  }
  if (board.value) {
    addValue(line, kind, T(LSTR(infoOf(kind).value)), formatNumWithComma(static_cast<double>(*board.value)),
             {text.x, lowerLine}, textEnd - changeRoom);
  }
  return line;
}

}  // namespace qv::ui::rankings
