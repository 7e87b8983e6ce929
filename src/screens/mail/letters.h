#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "core/packing.h"
#include "player/player.h"

// What the mailbox shows of the player's mail, and in which order.
namespace qv::ui::mail {

// Something that comes with a letter: an "Item", or an amount of "Gold", "Diamond", "CrusadeMoney",
// "PvpMoney", "GuildMoney" or "SkillPoint".
struct Attachment {
  std::string type;
  std::int64_t amount = 0;
  int id = 0;

  bool isItem() const { return type == "Item"; }
};

struct Letter {
  std::int64_t id = 0;
  bool unread = false;
  std::string date;
  int day = 0;  // grows with the date
  std::string title, from;
  // The text as it was written, or the row of `Maillist` with it and what goes into its gaps.
  std::string text;
  std::optional<int> templateId;
  std::vector<Message> params;
  // Currencies first. What the player already has as often as he can is not among them.
  std::vector<Attachment> attachments;

  bool attached() const { return !attachments.empty(); }
  // The item by which the letter is known in the list; 0 for the picture of a letter.
  int iconItem() const;
};

// Nothing when the letter has expired.
std::optional<Letter> formatMailData(const Player& player, const Message& mail);
// The letters to show: those that were not read first, and the latest of them on top.
std::vector<Letter> orderMailData(const Player& player, const std::vector<Message>& mails);
// Whether a letter that was read goes below the other one.
bool standsAbove(const Letter& one, const Letter& other);

// The items that the bag has no room for, and how many of each would be lost.
std::vector<ItemAmount> overfullItems(const Player& player, const std::vector<Attachment>& attachments);

}  // namespace qv::ui::mail
