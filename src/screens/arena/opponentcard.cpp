/*
 * Fills the popup card that describes one opponent, from a single message. The constructor reads
 * the layout into `ui` first, then writes the labels, the rank figure, the heroes and the guild
 * into the nodes found there. `showHeroInfo` is the way in for other screens, and `showPlayerHead`
 * also serves the rows of the fight records.
 */
#include "screens/arena/opponentcard.h"

#include "core/localstring.h"
#include "core/stringutil.h"
#include "core/text.h"
#include "core/writing.h"
#include "player/account.h"
#include "screens/arena/ladder.h"
#include "ui/layout/readnode.h"
#include "ui/widget/heroicon.h"
#include "view/headicon.h"
#include "view/numbers.h"

namespace qv::ui {

namespace {

// The layout names its holders "hero1" to "hero5", so this must match it.
constexpr int places = 5;
constexpr double opponentHeadScale = 0.8, opponentHeroLength = 58;

}  // namespace

OpponentCard::OpponentCard(const Message& opponent) : PopWindow("opponentcard", {.shade = noShade}) {
  NodeReader(container, &ui).addNode(nodeList("arena", "opponentcard"));
  const Message summary = opponent["_summary"].record();
  showPlayerHead(ui["head"], summary, opponentHeadScale);
  const auto write = [this](const char* label, std::int64_t number) {
    setString(ui.get<Label>(label), formatNumWithComma(number));
  };
  setString(ui.get<Label>("name"), nameOfPlayer(summary["_name"].text()));
  write("level", summary["_level"].integer());
  write("wins", ladder::winsOf(opponent));
  write("power", opponent["_gs"].integer());
  const std::string rank = formatNumWithComma(opponent["_rank"].integer());
  // The digits are drawn into the node first, as their width is known only then.
  const double width = createNumbers(ui["rank"], rank, -2, false, "small_pvp").width;
  ui["rank"]->setContentSize({width, 0});
  showHeroes(opponent);
  // Without a guild the hint says so and the name label is left blank.
  const std::string guild = stringutil::foreignName(summary["_guild_name"].text());
  setString(ui.get<Label>("guildHint"),
            T(LSTR(guild.empty() ? "CRUSADE.NOT_IN_GUILDS" : "CRUSADE.FROM_THE_GUILD")));
  setString(ui.get<Label>("guildName"), guild);
  leaveBeside(ui["card"], [this] { destroy({}, true); });
}

// Heroes fill the holders in message order. A sixth hero ends the loop, and with fewer than five
// the remaining holders get no icon.
void OpponentCard::showHeroes(const Message& opponent) {
  int place = 0;
  for (const Message& hero : opponent["_heros"].records()) {
    if (++place > places) return;
    const auto number = [&](FieldName field) { return hero[field].int32(); };
    ui["hero" + std::to_string(place)]->addChild(readhero::createIcon({.id = number("_tid"),
                                                                       .rank = number("_rank"),
                                                                       .level = number("_level"),
                                                                       .stars = number("_stars"),
                                                                       .length = opponentHeroLength}));
  }
}

void showHeroInfo(const Message& opponent) {
  openWindow<OpponentCard>(opponent);
}

// Replaces whatever the holder contained, so it can be called again for the same holder. When
// there is no head or no holder, it returns before clearing, and the old content stays.
void showPlayerHead(const NodePtr& holder, const Message& summary, double scale) {
  const FramedHead head =
      getHeroIconByID({.id = summary["_avatar"].int32(), .vip = summary["_vip"].integer() > 0});
  if (!head.node || !holder) return;
  holder->removeAllChildren();
  head.node->setScale(scale);
  holder->addChild(head.node);
}

}  // namespace qv::ui
