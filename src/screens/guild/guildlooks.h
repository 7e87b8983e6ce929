#pragma once

#include <string>

#include "player/guilds.h"
#include "view/resources.h"

// How guilds and their members look wherever they are shown.
namespace qv::ui::guild {

// An announcement stands in one line of this width in the list of guilds.
constexpr double longestSlogan = 390;

// The picture of a guild icon, and the one of the lists for an icon that nobody knows.
std::string guildPicture(int icon);
// Puts it into a slot, in place of what was there.
void setGuildIcon(const NodePtr& slot, int icon);

// A member's head with level and name; the name has so much room.
NodePtr memberHead(const guilds::Member& member, double nameWidth);
// The framed head alone, in place of what was there.
void setMemberIcon(const NodePtr& place, const guilds::Member& member);
// The name of a post; empty for a plain member.
std::string jobText(guilds::Post post);
void showJob(const std::shared_ptr<Label>& label, guilds::Post post);

// What the button to join says, and what the settings say; empty for a type that nobody knows.
std::string joinTypeCaption(guilds::JoinType type);
std::string joinTypeText(guilds::JoinType type);

}  // namespace qv::ui::guild
