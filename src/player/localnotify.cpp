/*
 * Hands the device a fresh set of reminders, each dated from a fixed hour or from the moment a
 * store fills up. A stored list of numbers says which are switched on. A changed switch is saved
 * first and then calls refresh, which drops what was registered and adds the reminders again by
 * that list.
 */
#include "player/localnotify.h"

#include <algorithm>
#include <array>

#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"
#include "host/notifications.h"
#include "player/choices.h"
#include "player/dailycounts.h"
#include "player/player.h"
#include "player/playerlimit.h"
#include "tables/parameter.h"

namespace qv::localnotify {

namespace {

struct Reminder {
  const char* key;
  const char* time;  // of the server's day; "" for the others
  const char* text;
};
// A reminder's number is its place here plus 1, and the stored switches hold those numbers, so
// reordering the rows would move players' choices to other reminders.
constexpr std::array<Reminder, 7> reminders = {{
    {"am_vit", "12:00", "LOCALNOTIFY.TIME_FOR_LUNCH_SMELLS_GOOD"},
    {"pm_vit", "18:00", "LOCALNOTIFY.TIME_FOR_SUPPER_SMELLS_GOOD"},
    {"vit_full", "", "LOCALNOTIFY.YOUR_HERO_IS_READY_TO_FIGHT"},
    {"am_shop", "9:00", "LOCALNOTIFY.SINAS_SHOP_IS_RELOADED_PLEASE_COME_AND_SHOP"},
    {"night_vit", "21:00", "LOCALNOTIFY.TIME_FOR_NIGHT_SMELLS_GOOD"},
    {"skill_full", "", "LOCALNOTIFY.SKILL_POINTS_ARE_AVAILABLE_CHOOSE_A_HERO"},
    {"pm_arena", "20:55", "LOCALNOTIFY.ARENA_REWARD_PUSH_TEXT"},
}};

// When a store that takes one more each `gap` seconds, the next in `next`, will be full.
std::int64_t fullDate(int most, int held, std::int64_t next, int gap) {
  if (most <= held) return 0;
  // With 57 of 60 held, 100 seconds to the next and a gap of 360, this is now + 100 + 360 * 2:
  // only the first missing one comes sooner than a full gap.
  return getServerTime() + next + gap * (most - held - 1);
}

}  // namespace

std::int64_t getNotifyDate(Player& player, int number) {
  // Throws for a number outside 1 to 7.
  const Reminder& reminder = reminders.at(number - 1);
  if (*reminder.time) return getSecondsUntil(hmsNString2HMS(reminder.time));
  // Two rows have no hour: 3 is vitality, and 6, which falls through, is skill points.
  if (number == 3) {
    return fullDate(playerlimit::maxVitality(player), player.getVitality(), player.getVitalityNextUpdate(),
                    parameter::sync_vitality_gap);
  }
  return fullDate(getMaxSkillChance(player), getSkillLvupChance(player).points, getSkillLvupNextCount(player),
                  parameter::skill_level_up_chance_cd);
}

bool getSwitch(int reminder) {
  NotificationData stored = loadNotificationData();
  if (!stored.saved) {
    stored.numbers = {1, 2, 3, 4, 5, 6, 7};
    saveNotificationData(stored.numbers);
  }
  return std::find(stored.numbers.begin(), stored.numbers.end(), reminder) != stored.numbers.end();
}

void setSwitch(Player& player, int reminder) {
  // Goes first because it saves the full list when none is stored; the load after it then has
  // something to remove from.
  bool on = getSwitch(reminder);
  std::vector<int> numbers = loadNotificationData().numbers;
  if (on) {
    std::erase(numbers, reminder);
  } else {
    numbers.push_back(reminder);
  }
  saveNotificationData(numbers);
  refresh(player);
}

void refresh(Player& player) {
  host::KorvaxCancelNotification();
  for (int number = 1; number <= static_cast<int>(reminders.size()); ++number) {
    std::int64_t date = getNotifyDate(player, number);
    if (date <= 0 || !getSwitch(number)) continue;
    const Reminder& reminder = reminders[number - 1];
    host::KorvaxAddNotification(reminder.key, T(LSTR(reminder.text)), *reminder.time ? "day" : "", date);
  }
}

}  // namespace qv::localnotify
