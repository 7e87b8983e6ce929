#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "practice/visit.h"

// Letters whose words the client knows, so that everybody reads them in his own language:
//
//     sendLetter(visit, Letter::madeElder, {words(qv::getName(visit.player))});
namespace practice {

// The rows of the table `Maillist`, and what stands in their gaps.
enum class Letter {
  // The treasure, who took it; icon and amount of what was mined, of what the enemy took and of what came
  // home; five heroes; the way to the history. In the first one the number of friends stands in front.
  lostWithFriends = 1,
  lostAlone = 3,
  // The treasure and five heroes. In the first one the number of friends stands in front.
  minedOutWithFriends = 2,
  minedOutAlone = 4,
  raidShareGiven = 5,   // guild, who gave it, icon, amount
  raidShare = 6,        // guild, icon, amount
  bestRank = 7,         // rank, places gained
  arenaPrize = 8,       // rank
  welcome = 9,          // the player
  joinedGuild = 10,     // guild
  purchase = 11,        // diamonds
  monthlyCard = 12,     // days left
  guildLostMine = 13,   // treasure, who took it
  lostMine = 14,        // treasure, who took it
  madeElder = 15,       // by whom
  relievedOfPost = 16,  // by whom
  newChairman = 17,     // who
  leftGuild = 18,       // guild
  guildRefused = 19,    // guild
  raidOpened = 20,      // raid
  raidWon = 21,         // raid
  mercenaryBack = 22,   // hero, gold
  worshipped = 23,      // by whom
  packagePrize = 24,    // rank
  newFollower = 25,
  heroSplit = 26,
  // 27 and 28 lie in old mailboxes.
};

// What fills a gap. An empty one leaves it out.
struct Gap {
  std::string type, value;
};
Gap words(std::string_view text);         // a name that somebody has chosen
Gap textOfKey(std::string_view textKey);  // whatever the tables name
Gap number(std::int64_t value);
Gap itemIcon(int item);
Gap mineIcon(std::int64_t treasure);  // what a kind of treasure yields
Gap heroIcon(std::int64_t hero);      // the reader's own
Gap historyButton();                  // to the history of his mines

using Attached = std::vector<std::pair<std::string, qv::Value>>;  // {{"_money", 100}}
// One that was written while nobody was there bears that time.
void sendLetter(Visit& visit, Letter letter, const std::vector<Gap>& gaps, const Attached& attached = {},
                std::optional<std::int64_t> written = std::nullopt);

// Throws away what is too old or too much, and answers what the mailbox holds then. Gifts wait for whoever was
// away, as long as there is room; all else is old news after a month.
std::vector<Message> tidyLetters(Visit& visit);
void keepLetters(Visit& visit, const std::vector<Message>& letters);

}  // namespace practice
