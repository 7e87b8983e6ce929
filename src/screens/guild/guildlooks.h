#pragma once

#include <functional>
#include <string>

#include "player/guilds.h"
#include "ui/controllers/listview.h"
#include "ui/nodetable.h"
#include "view/resources.h"

// How guilds and their members look wherever they are shown.
namespace qv::ui::guild {

// An announcement stands in one line of this width in the list of guilds.
constexpr double longestSlogan = 390;

// A guild icon as a crest: its picture in a shield. One that nobody knows gets a picture of its own.
NodePtr guildCrest(int icon);
// Puts it into a slot, in place of what was there.
void setGuildIcon(const Named<Node>& slot, int icon);

// A member's head with level and name.
NodePtr memberHead(const guilds::Member& member);
// The framed head alone, in place of what was there.
void setMemberIcon(const Named<Node>& place, const guilds::Member& member);
// The name of a post; empty for a plain member.
std::string jobText(guilds::Post post);
void showJob(const Named<Label>& label, guilds::Post post);

// "3/50".
void showCount(const std::shared_ptr<Label>& label);

// The row of a player in a list whose rows remember the `playerId`; nullptr when he has none.
ListRow* rowOf(ListView& list, std::int64_t uid);
// Shows his present post there, or takes out the row of somebody who is no member any more.
void updateRow(ListView& list, std::int64_t uid);

// Asks before something that cannot be taken back.
void askForConsent(const std::string& question, std::function<void()> agreed);

// What the button to join says, and what the settings say; empty for a type that nobody knows.
std::string joinTypeCaption(guilds::JoinType type);
std::string joinTypeText(guilds::JoinType type);

}  // namespace qv::ui::guild
