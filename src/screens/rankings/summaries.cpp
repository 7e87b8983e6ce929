/*
 * Fills the cards that open when a row of the rankings is tapped, from the summary that the row
 * already holds, without asking the server again. SummaryCard reads the layout into `ui`, and the
 * derived constructors then write into its nodes. Both cards share one window name, which
 * RankList::clickRow looks for to ignore a second tap.
 */
#include "screens/rankings/summaries.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/stringutil.h"
#include "core/text.h"
#include "core/writing.h"
#include "player/account.h"
#include "screens/rankings/rows.h"
#include "ui/layout/readnode.h"
#include "view/headicon.h"

namespace qv::ui::rankings {

SummaryCard::SummaryCard(const std::string& layout) : PopWindow("usersummary", {.shade = noShade}) {
  // Has to come first, as the frame used in the next line is created by the layout.
  NodeReader(container, &ui).addNode(nodeList("rankings", layout));
  leaveBeside(ui["frame"]);
}

PlayerSummary::PlayerSummary(const Message& summary) : SummaryCard("player") {
  constexpr double headLength = 60;
  ui["head"]->addChild(playerHead(summary, headLength));
  ui["level"]->addChild(getLevelIcon(summary["_level"].int32(), summary["_vip"].integer() > 0).node);
  setString(ui.get<Label>("name"), nameOf(summary));
  const std::string guild = stringutil::foreignName(summary["_guild_name"].text());
  // An empty guild name means that the player is in no guild.
  setString(ui.get<Label>("guild"),
            guild.empty() ? T(LSTR("CRUSADE.NOT_IN_GUILDS")) : T(LSTR("USERCOMMONSUMMARY.COMEFROM"), guild));
}

GuildSummary::GuildSummary(int rank, const Message& summary) : SummaryCard("guild") {
  constexpr double iconLength = 60, lineHeight = 20;
  constexpr int longestSlogan = 140;
  ui["icon"]->addChild(guildIcon(summary["_avatar"].integer(), iconLength));
  const auto write = [this](const char* label, const std::string& text) {
    setString(ui.get<Label>(label), text);
  };
  write("name", stringutil::foreignName(summary["_name"].text()));
  write("rank", formatNumWithComma(rank));
  write("chairman", nameOfPlayer(summary["_president"]["_name"].text()));
  write("members", std::to_string(summary["_member_cnt"].integer()));
  const std::string slogan = stringutil::oneLine(summary["_slogan"].text(), longestSlogan);
  write("slogan", slogan.empty() ? T(LSTR("GUILDSUMMARY.NO")) : slogan);
  // A long slogan makes the card longer, and everything in it keeps its distance from the top.
  const double more = std::max(ui["slogan"]->contentSize().height - lineHeight, 0.0);
  const Size size = ui["frame"]->contentSize();
  ui["frame"]->setContentSize({size.width, size.height + more});
  ui["frame"]->setPosition(ui["frame"]->position() - Point{0, more / 2});
  ui["content"]->setPosition(0, more / 2);
}

}  // namespace qv::ui::rankings
