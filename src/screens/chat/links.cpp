/*
 * Follows the links in chat messages: it asks the server for what a link carries and opens a
 * replay card or the screen of a treasure. The type of the answer chooses the path, and each path
 * checks its data before a window opens. Both kinds of replay go through openReplay, which refuses
 * unfitting teams, so the card can rely on at most five known heroes a side. Tapping replay on the
 * card closes it and starts the battle.
 */
#include "screens/chat/links.h"

#include <algorithm>
#include <utility>

#include "core/datatable.h"
#include "core/stringutil.h"
#include "net/request.h"
#include "player/chat.h"
#include "player/excavationrules.h"
#include "player/player.h"
#include "screens/battle/replay.h"
#include "screens/chat/chatpanel.h"
#include "ui/closedarea.h"
#include "ui/layout/readnode.h"
#include "ui/openscreen.h"
#include "ui/popwindow.h"
#include "ui/widget/heroicon.h"
#include "view/headicon.h"
#include "view/placement.h"

namespace qv::ui::chat {

namespace {

constexpr double heroLength = 46, linkHeadScale = 0.6, linkLongestName = 130;
constexpr size_t heroesASide = 5;

// Both sides of a stored battle, and a button that fights it again.
class ReplayCard : public PopWindow {
 public:
  // The card keeps its own copy of the record, because the one passed in may be gone when the
  // button is tapped.
  ReplayCard(const Message& record, ReplayKind kind) : PopWindow("replaycard"), record(record.copy()) {
    editorui(nodeList("chat", "replaycard"), ui, container);
    // Nobody wins a battle that ran out of time.
    showSide("left", "_", "_username", "_self_heroes", record["_result"] == "victory");
    showSide("right", "_oppo_", "_oppo_name", "_oppo_heroes", record["_result"] == "defeat");
    onTap("replay", [this, kind] {
      // The record is copied once more for the callback, which must not reach into the card that
      // is being destroyed.
      destroy([stored = this->record.copy(), kind] { showReplay(stored, kind); }, true);
    });
    leaveBy("closePvp");
  }

 private:
  void showSide(const std::string& side, const std::string& fields, FieldName name, FieldName heroes,
                bool won) {
    const auto number = [&](const char* field) {
      // The prefix and the field make the key: "_oppo_" and "level" read "_oppo_level", "_" and
      // "level" read "_level". Clamping comes before the cast, so an oversized number ends at
      // 99999 instead of wrapping.
      return static_cast<int>(std::clamp<std::int64_t>(record.at(fields + field).integer(), 0, 99999));
    };
    // Avatar ids start at 1 here; a missing or negative one is shown as 1.
    const FramedHead head = getHeroIconByID({.id = std::max(number("avatar"), 1), .vip = number("vip") > 0});
    if (head.node) {
      head.node->setScale(linkHeadScale);
      ui[side + "Icon"]->addChild(head.node);
    }
    setString(ui.get<Label>(side + "Level"), std::to_string(number("level")));
    setString(ui.get<Label>(side + "Name"), stringutil::foreignName(record[name].text()));
    shrinkNodeToWidth(ui[side + "Name"], linkLongestName);
    initSpriteWithFrame(ui.get<Sprite>(side + "Result"),
                        won ? "UI/alpha/HVGA/pvp/pvp_win.png" : "UI/alpha/HVGA/pvp/pvp_lose.png");
    const std::vector<Message> team = record[heroes].records();
    for (size_t place = 0; place < team.size(); ++place) {
      const auto value = [&](FieldName field) { return team[place][field].int32(); };
      const auto icon = readhero::createIcon({.id = value("_tid"),
                                              .rank = value("_rank"),
                                              .level = value("_level"),
                                              .stars = value("_stars"),
                                              .length = heroLength});
      // Slots are named from 1, so the first hero on the left goes to "leftHero1". There are no
      // slots beyond the fifth, which hasFittingTeams has to ensure beforehand. A hero without an
      // icon leaves his slot empty.
      if (icon) ui[side + "Hero" + std::to_string(place + 1)]->addChild(icon);
    }
  }

  const Message record;
};

// Records come from other players' battles: teams that nobody can have are not shown.
bool hasFittingTeams(const Message& record) {
  // One unknown hero or a sixth one on either side rejects the whole record. An empty team passes.
  for (const FieldName side : FieldNames{"_self_heroes", "_oppo_heroes"}) {
    const std::vector<Message> team = record[side].records();
    const auto isKnown = [](const Message& hero) {
      return getDataTable("Unit")->row(hero["_tid"].int32()) != nullptr;
    };
    if (team.size() > heroesASide || !std::all_of(team.begin(), team.end(), isKnown)) return false;
  }
  return true;
}

void openReplay(const Message& record, ReplayKind kind) {
  if (!hasFittingTeams(record)) return;
  openWindow<ReplayCard>(record, kind);
}

// A fight in the crusade or the mines. Guards of the wild are called by their name in the reader's language.
void openCarriedReplay(Message record) {
  // A negative _param1 marks the crusade. Otherwise an empty opponent name means wild guards,
  // whose name, avatar and level are worked out from _oppo_userid and written into the record,
  // where showSide finds them like those of a player.
  const bool ofCrusade = record["_param1"].integer() < 0;
  if (!ofCrusade && record["_oppo_name"].text().empty()) {
    const excavation::Guards guards = excavation::wildGuards(record["_oppo_userid"].integer());
    record["_oppo_name"] = guards.name;
    record["_oppo_avatar"] = guards.avatar;
    record["_oppo_level"] = guards.level;
  }
  openReplay(record, ofCrusade ? ReplayKind::tbc : ReplayKind::excavateReply);
}

void openTreasure(const DefendLink& link) {
  // If the area is closed, the player has been told why and nothing opens.
  if (tellWhyClosed("Excavate")) return;
  openScreen("excavatelink", Value::record({{"owner", link.uid}, {"treasure", link.treasure}}));
}

}  // namespace

void fetchLink(const std::string& channel, std::int64_t chatId) {
  Message message = upmsg("chat");
  message["_fetch"]["_channel"] = channel;
  message["_fetch"]["_chat_id"] = chatId;
  send(std::move(message), "chat",
       {.handler =
            [](const Reply& reply) {
              // The answer may come after the player has closed the chat; then it is dropped, so
              // no window appears over another screen.
              if (getChatPanel().isOpen()) showLink(reply.record["_accessory"].record());
            },
        .purpose = "link"});
}

void showLink(const Message& accessory) {
  const std::string type = accessory["_type"].text();
  if (type == arenaReplay && accessory.has("_replay")) {
    openReplay(accessory["_replay"].record(), ReplayKind::pvp);
  } else if (type == carriedReplay && accessory.has("_replay")) {
    // openCarriedReplay writes into its record, so it gets a copy and the accessory stays as it
    // was.
    openCarriedReplay(accessory["_replay"].record().copy());
  } else if (type == defendCall) {
    // Text that can't be parsed gives no link, and nothing opens.
    if (const auto link = parseDefendLink(accessory["_binary"].text())) openTreasure(*link);
  }
}

}  // namespace qv::ui::chat
