/*
 * Turns server messages about a raid into rows of three list windows. In each window open() files
 * the close handler and opens the layout, and show() clears the list and builds it again from the
 * message. Because show() returns at once while there is no panel, open() has to come first. The
 * damage list sorts its entries itself; the reward record and the stage ranking keep the order in
 * which the message brings them.
 */
#include "screens/raids/lists.h"

#include <algorithm>

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/stringutil.h"
#include "core/text.h"
#include "core/time.h"
#include "core/writing.h"
#include "player/account.h"
#include "screens/guild/guildlooks.h"
#include "screens/rankings/rows.h"
#include "tables/stages.h"
#include "ui/widget/heroicon.h"
#include "ui/widget/richtext.h"

namespace qv::ui::raidwindows {

namespace {

// Ranks 1 to 3 may show a team; from rank 4 on the plain row is used even if the message brings
// one.
constexpr int ranksWithTeam = 3;

NodePtr headOf(const Message& summary) {
  return guild::memberHead(guilds::readSummary(summary));
}

// The icons stand in one row from x = 0, 52 apart: three heroes stand at 0, 52 and 104. The step
// is not scaled along with the icons, so a new scale needs a new step as well.
NodePtr teamIcons(const Message& team) {
  constexpr double scale = 0.6, step = 52;
  auto row = make<Node>();
  double x = 0;
  for (const Message& hero : team["_heros"].records()) {
    const auto number = [&](FieldName field) { return hero[field].int32(); };
    const auto icon = readhero::createIcon({.id = number("_tid"),
                                            .rank = number("_rank"),
                                            .level = number("_level"),
                                            .stars = number("_stars")});
    icon->setScale(scale);
    icon->setPosition(x, 0);
    row->addChild(icon);
    x += step;
  }
  return row;
}

}  // namespace

// --- the damage of the members ---

void DamageList::open() {
  logic.leaveBy("close", [this] { close(); });
  OpenPanel::open("raids", "damage");
}

void DamageList::show(const Message& damages) {
  if (!panel) return;
  std::vector<Message> entries = damages["_damages"].records();
  // Greatest damage first. The sort is stable, so members with equal damage keep their order from
  // the message and still get successive ranks.
  std::stable_sort(entries.begin(), entries.end(), [](const Message& one, const Message& other) {
    return one["_damage"].integer() > other["_damage"].integer();
  });
  const auto list = panel->control<ListView>("damageList");
  list->clear();
  // This relies on the sort above: the first entry holds the maximum against which the bars are
  // measured.
  const double most = entries.empty() ? 0 : entries.front()["_damage"].number();
  int rank = 0;
  for (const Message& entry : entries) {
    const Message summary = entry["_challenger"]["_summary"].record();
    const double damage = entry["_damage"].number();
    const ListRow& row =
        list->addItem({summary["_avatar"].int32(1), std::to_string(summary["_level"].integer()),
                       nameOfPlayer(summary["_name"].text()), formatNumWithComma(damage),
                       fillPatterns("<artnum|white|%d>", {++rank})});
    const std::string name = getName(player);
    // The player's row is recognised by name. While his own name is empty no row counts as his,
    // otherwise an entry without a name would be marked.
    const bool own = !name.empty() && summary["_name"] == name;
    row.controllers["bg"]->setVisible(!own);
    row.controllers["bg2"]->setVisible(own);
    const auto bar = row.controllers["percent"];
    // The bar's scale in the fresh row stands for the full length: with a maximum of 200, a damage
    // of 50 leaves a quarter of it. If nobody has done damage the bar gets 0, which also avoids a
    // division by zero.
    bar->setScale(most > 0 ? bar->scaleX() * damage / most : 0, bar->scaleY());
  }
  list->dragList->sayWhenEmpty(T(LSTR("guildinstance.no_damage")));
}

// --- what has been given away ---

void RewardRecord::open() {
  logic.leaveBy("close", [this] { close(); });
  OpenPanel::open("raids", "record");
}

void RewardRecord::show(const Message& history) {
  constexpr double longestLine = 310;
  if (!panel) return;
  const auto list = panel->control<ListView>("recordList");
  list->clear();
  for (const Message& one : history["_item_historys"].records()) {
    const CalendarTexts time = time2YMDHMS(deviceDate(one["_send_time"].integer()));
    // The names go into rich text, so markup signs in them are escaped; otherwise a name could
    // change how the line is drawn.
    const auto name = [&](FieldName field) {
      return escapeMarkup(stringutil::foreignName(one[field].text()));
    };
    const std::string receiver = T(LSTR("guildrewardrecord.1.10.001"), name("_receiver_name"), time.month,
                                   time.day, time.hour, time.minute);
    // An entry without a sender gets a sentence of its own that takes no name.
    const std::string sender = one.has("_sender_name")
                                   ? T(LSTR("guildrewardrecord.1.10.002"), name("_sender_name"))
                                   : T(LSTR("guildrewardrecord.1.10.003"));
    // The width can be fitted only on the controls of the finished row, so this is done in the
    // function that receives the row.
    list->addItem({fillPatterns("<item|%d|0.7>", {one["_item_id"].integer()}), receiver, sender}, {},
                  [](ListRow& row) {
                    for (const char* line : {"hint1", "hint2"})
                      row.controllers.control<RichText>(line)->fitWidth(longestLine);
                  });
  }
  list->dragList->sayWhenEmpty(T(LSTR("guildrewardrecord.nothing")));
}

// --- the records of a stage ---

void StageRank::open() {
  logic.leaveBy("close", [this] { close(); });
  OpenPanel::open("raids", "stageRank");
}

// The template has to be chosen before the row is added. Kind 1 uses template 0, the other kinds
// the template of their own number: a heading takes 0, a caption 2, a hint 6. There is no check
// for the panel here, so callers must have made it.
void StageRank::add(int kind, const std::vector<ListValue>& values) {
  const auto list = panel->control<ListView>("rankList");
  list->changeItemConfig(kind == 1 ? 0 : kind);
  list->addItem(values);
}

// The rows come in a fixed order: the fastest guild under its chapter, then the stage with its
// first victory, then the damage ranking. The first block is left out when the message has no
// `_fast_pass`, while the other two put a hint in place of missing entries.
void StageRank::show(const Message& ranking) {
  enum { heading = 1, caption, victory, guild, damage, hint };
  if (!panel) return;
  panel->control<ListView>("rankList")->clear();
  const std::int64_t stage = ranking["_stage_id"].integer();
  const std::int64_t chapter = stageProfile(stage)->chapter;
  if (const Message fast = ranking["_fast_pass"].record(); ranking.has("_fast_pass")) {
    add(heading, {T(LSTR("guildinstancerank.1.10.001"),
                    LSTR(lookupDataTable("Chapter", "Chapter Name", chapter).text()))});
    add(caption, {T(LSTR("guildinstancerank.1.10.002"))});
    // The enumerator `guild` does not hide the namespace here, since a name before `::` is looked
    // up only among namespaces and types.
    add(guild, {guild::guildCrest(fast["_icon"].int32()), stringutil::foreignName(fast["_name"].text()),
                std::to_string(fast["_id"].integer()), getdhmsCString(fast["_time"].integer())});
  }
  add(heading, {LSTR(stageProfile(stage)->name)});
  add(caption, {T(LSTR("guildinstancerank.1.10.004"))});
  if (ranking.has("_first_pass")) {
    const Message first = ranking["_first_pass"].record(), summary = first["_summary"].record();
    add(victory, {headOf(summary), stringutil::foreignName(summary["_guild_name"].text()),
                  dateText(deviceDate(first["_pass_time"].integer()))});
  } else {
    add(hint, {T(LSTR("guildinstancerank.1.10.006"))});
  }
  add(caption, {T(LSTR("guildinstancerank.1.10.007"))});
  int rank = 0;
  // The rank is raised before the call, so the first entry gets 1 and a rank still at 0 after the
  // loop means that there were no entries.
  for (const Message& entry : ranking["_dps_rank"].records()) addDamage(++rank, entry);
  if (rank == 0) add(hint, {T(LSTR("guildinstancerank.1.10.008"))});
}

// The best come with their teams.
void StageRank::addDamage(int rank, const Message& entry) {
  // 5 and 7 are template numbers for add(); 5 is the same as `damage` in the enum of show().
  constexpr int plain = 5, withTeam = 7;
  const Message summary = entry["_dps_user"].record();
  std::vector<ListValue> values = {rankings::rankMark(rank), headOf(summary),
                                   stringutil::foreignName(summary["_guild_name"].text()),
                                   formatNumWithComma(entry["_dps"].number())};
  const bool team = rank <= ranksWithTeam && entry.has("_array");
  // The team is a fifth value, which goes with template 7. Both depend on the same condition and
  // must change together.
  if (team) values.emplace_back(teamIcons(entry["_array"].record()));
  add(team ? withTeam : plain, values);
}

}  // namespace qv::ui::raidwindows
