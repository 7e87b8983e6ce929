/*
 * Turns ladder data into the text that the arena's boards and cards show. Numbers come out as win
 * counts and ages, while the rules come out as one markup string per row of the rules board. For
 * those, fixed text keys are combined with the reward table, and the player's own reward and the
 * top brackets go through the same `rewardText`. Nothing here keeps state between calls.
 */
#include "screens/arena/ladder.h"

#include <algorithm>

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/text.h"
#include "core/writing.h"
#include "player/arena.h"

namespace qv::ui::ladder {

namespace {

// The keys in the order of display. Long ones are split into adjacent literals that the compiler
// joins, so a comma ends a key and a line break doesn't.
constexpr const char* ruleKeys[] = {
    "",
    "PVP.TEXT_DARK_WHITE_ARENA_COMBAT_RULES_",
    "PVP.TEXT_NORMALBUTTON_1_IN_AUTOMATIC_ARENA_COMBAT_PLAYERS_CAN_NOT_CAST_SPELLS_MANUALLY",
    "PVP.TEXT_NORMALBUTTON_2_IN_ARENA_COMBAT_ALL_HEROS_HEALTH_AND_CURE_EFFECTS_WILL_BE_INCREASED_AT_THE_SAME_"
    "WIDTH_",
    "PVP.TEXT_NORMALBUTTON_3_IF_YOU_WON_AND_THE_DEFENSE_IS_RANKED_HIGHER_THAN_THE_OFFENSIVE_SIDE_THE_"
    "RANKINGS_"
    "WILL_SWAP_SIDES",
    "PVP.TEXT_NORMALBUTTON_4_IF_THE_BATTLE_TIMED_OUT_THEN_THE_OFFENSIVE_SIDE_WILL_BE_TREATED_AS_LOSE_",
    "PVP.TEXT_NORMALBUTTON_5_EACH_PLAYER_HAS_5_FREE_COMBAT_TIMES_PER_DAY_FREE_TIME_WILL_BE_RESET_AT_5AM_",
    "PVP.TEXT_NORMALBUTTON_6_AFTER_EACH_BATTLE_THE_OFFENSIVE_SIDE_WILL_RECEIVE_A_10MINUTE_COOL_DOWN",
    "PVP.TEXT_NORMALBUTTON_7_ENEMY_WHO_IS_IN_A_FIGHTING_CAN_NOT_BE_SELECTED_AS_THE_OPPONENT",
    "PVP.TEXT_NORMALBUTTON_8_THE_WHOLE_SETTLEMENT_RANK_AND_RANK_AWARDS_ISSUED_THROUGH_THE_MAIL_AT_9PM_EVERY_"
    "DAY",
    "",
    "PVP.TEXT_DARK_WHITE_HISTORY_HIGHEST_RANKING_AWARD_RULES_",
    "PVP.TEXT_NORMALBUTTON_WHEN_A_PLAYER_SUCCESSFULLY_ROSE_TO_HISHER_HIGHEST_RANK_WILL_BE_AWARDED_A_ONETIME_"
    "DIAMOND_REWARDS",
    "PVP.TEXT_NORMALBUTTON_HIGHEST_RANKING_AWARD_VARIES_ON_THE_RATE_OF_PROGRESS_AT_LEAST_ONE_DIAMOND",
    "PVP.TEXT_NORMALBUTTON_HIGHEST_RANKING_AWARD_ISSUED_BY_MAIL",
    "",
    "PVP.TEXT_DARK_WHITE_DAILY_RANK_REWARD_RULES_",
    "PVP.TEXT_NORMALBUTTON_AN_AWARDMAIL_WILL_BE_SENT_OUT_ACCORDING_TO_THE_RANKING_OF_THE_SETTLEMENT_DETAILED_"
    "REWARD_RULES_FOLLOWS_",
    ""};
// Holds a space of text, as the rules board makes a row from each string, blank ones included.
constexpr const char* emptyLine = "<text|normalButton| >";
constexpr size_t bracketsShown = 6;

// Reads the five numbered slots of a reward row and strings together a picture and an amount for
// each. A slot whose type is none of the four adds nothing, so gaps between slots do no harm.
// Diamonds and gold show the bare amount, arena points and items put "×" before it, and an item
// also needs the "Reward ID" of its slot.
std::string rewardText(const DataRow& row) {
  std::string markup;
  for (int slot = 1; slot <= 5; ++slot) {
    const std::string number = std::to_string(slot);
    const std::string& type = row.text("Reward Type " + number);
    const std::string amount = formatNumWithComma(row.integer("Reward Amount " + number));
    const auto pay = [&](const std::string& picture, const std::string& count) {
      markup += picture + "<text|pressButton| " + count + " >";
    };
    if (type == "Diamond") pay("<sprite|UI/alpha/HVGA/rmbicon.png|0.5>", amount);
    if (type == "Gold") pay("<sprite|UI/alpha/HVGA/goldicon.png|0.5>", amount);
    if (type == "ArenaPoint") pay("<sprite|UI/alpha/HVGA/money_arenatoken_small.png>", "×" + amount);
    if (type == "Item") {
      pay("<item|" + std::to_string(row.integer("Reward ID " + number)) + "|0.5>", "×" + amount);
    }
  }
  return markup;
}

}  // namespace

// A robot's count is made up from its level and the first and last bytes of its name, so it stays
// the same whenever it is shown. For "Bob" at level 30 the bytes are 66 and 98, which gives 30 +
// 164 / 2 = 112. The bytes are taken as unsigned so that letters outside ASCII can't lower the
// count, and an empty name adds 0 because it has no first or last byte to read.
std::int64_t winsOf(const Message& opponent) {
  if (!opponent["_is_robot"].flag()) return opponent["_win_cnt"].integer();
  const std::string name = opponent["_summary"]["_name"].text();
  const int ends =
      name.empty() ? 0 : static_cast<unsigned char>(name.front()) + static_cast<unsigned char>(name.back());
  return opponent["_summary"]["_level"].integer() + ends / 2;
}

// Takes the largest unit that fits and rounds down: 7500 seconds are 2 hours. From a full day on
// the text is the same however old the fight is. A negative age, from a fight stamped later than
// the server time at hand, reads as 0 seconds.
std::string ageOf(std::int64_t seconds) {
  constexpr std::int64_t minute = 60, hour = 60 * minute, day = 24 * hour;
  if (seconds >= day) return T(LSTR("PVP.1_DAY_AGO"));
  if (seconds >= hour) return T(LSTR("PVP._D_HOURS_AGO"), seconds / hour);
  if (seconds >= minute) return T(LSTR("PVP._D_MINUTES_AGO"), seconds / minute);
  return T(LSTR("PVP._D_SECONDS_AGO"), std::max<std::int64_t>(seconds, 0));
}

std::vector<std::string> rulesFor(int rank) {
  std::vector<std::string> lines;
  // A rank without a reward row simply starts with the general rules.
  if (const DataRow* own = arena::rewardOf(rank)) {
    lines = {
        T(LSTR("PVP.TEXT_NORMALBUTTON_MAINTAIN_AT_THIS_RANK__S_YOU_CAN_CLAIM___"), arena::bracketOf(*own)),
        rewardText(*own)};
  }
  // A key without characters stands for a blank line and is not looked up.
  for (const char* key : ruleKeys) lines.push_back(*key ? T(LSTR(key)) : emptyLine);
  const auto& brackets = getDataTable("PVPRankReward")->rows();
  // The table may have fewer rows than `bracketsShown`, hence the smaller of the two.
  for (size_t i = 0; i < std::min(bracketsShown, brackets.size()); ++i) {
    lines.push_back("<text|normalButton|" + arena::bracketOf(*brackets[i]) + ": >" +
                    rewardText(*brackets[i]));
  }
  lines.push_back("<text|normalButton| .....>");
  return lines;
}

}  // namespace qv::ui::ladder
