/*
 * Describes each figure of the bar as a row of data, with its board, a function that reads its
 * value from the player and the place where it ends, so the bar can treat them all alike. The
 * other functions choose the bar for a screen, write a value as text, pick its digits and compose
 * the vitality card. Nothing here keeps state apart from the table of figures, which is built
 * once.
 */
#include "screens/frame/statusfigures.h"

#include <algorithm>

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"
#include "core/writing.h"
#include "player/dailycounts.h"
#include "player/playerlimit.h"
#include "screens/frame/uires.h"

namespace qv::ui {

namespace {

// The figures end just left of the coin on their board.
constexpr double wideBoardEnd = 134;
constexpr double vitalityBoardEnd = 106;

std::int64_t vitality(const Player& who) {
  return who.getVitality();
}
std::int64_t maxVitality(const Player& who) {
  return playerlimit::maxVitality(who);
}

}  // namespace

// The shop's name counts only on a shop screen, and a shop not named here gets the common bar.
InfoBarType sbGetInfoBarType(const std::string& identity, const std::string& shopName) {
  if (identity != "shop") return InfoBarType::common;
  if (shopName == "crusade") return InfoBarType::crusadeShop;
  if (shopName == "pvp") return InfoBarType::pvpShop;
  if (shopName == "guild") return InfoBarType::guildShop;
  return InfoBarType::common;
}

const std::vector<BarFigure>& barFigures() {
  // The maximum comes before the current vitality, which ends where it begins.
  static const std::vector<BarFigure> figures = {
      {"money", "money_bg", [](const Player& who) { return who.money(); }, wideBoardEnd},
      {"rmb", "rmb_bg", [](const Player& who) { return who.rmb(); }, wideBoardEnd},
      {"crusadeMoney", "crusade_money_bg", [](const Player& who) { return who.getPoint("crusadepoint"); },
       wideBoardEnd},
      {"pvpMoney", "pvp_money_bg", [](const Player& who) { return who.getPoint("arenapoint"); },
       wideBoardEnd},
      {"guildMoney", "guild_money_bg", [](const Player& who) { return who.getPoint("guildpoint"); },
       wideBoardEnd},
      {"maxVit", "vit_bg", maxVitality, vitalityBoardEnd},
      {"vitality", "vit_bg", vitality, 0, "maxVit"}};
  // The same list at each call, so pointers and references to its entries stay good.
  return figures;
}

std::string figureText(const BarFigure& figure, std::int64_t value) {
  std::string text = formatNumWithComma(static_cast<double>(value));
  return figure.name == "maxVit" ? "/" + text : text;
}

std::string figureDigits(const BarFigure& figure, const Player& who) {
  // Only more than the maximum counts: 120 of 120 is white, 121 of 120 is blue.
  return figure.name == "vitality" && vitality(who) > maxVitality(who) ? "main_blue" : "white";
}

std::string getVitalityPromptText(const Player& who) {
  const int most = lookupDataTable("VIP", "Buy Vit Max", who.vipLevel()).integer();
  std::string text = T(LSTR("FRAMEWORK.CURRENT_TIME"), serverTime2HMS()) + "\n" +
                     T(LSTR("FRAMEWORK.BOUGHT_ENERGY_TIMES___D_D"), getVitalityBuyTimes(who), most) + "\n";
  const std::int64_t missing = maxVitality(who) - vitality(who);
  // At or above the maximum there is no countdown to show.
  if (missing <= 0) return text + T(LSTR("FRAMEWORK.ALREADY_BACK_TO_FULL_STRENGTH"));
  const std::int64_t next = who.getVitalityNextUpdate();
  // The next point comes after `next` seconds and each further one takes a whole gap. With 3
  // missing, a gap of 300 and 100 left, that is 300 * 2 + 100 = 700 seconds.
  const std::int64_t whole = parameter::sync_vitality_gap * std::max<std::int64_t>(missing - 1, 0) + next;
  return text + T(LSTR("FRAMEWORK.ENERGY_BACKS_IN__"), gethmsNString(next)) + "\n" +
         T(LSTR("FRAMEWORK.RESTORE_FULL_STRENGTH_"), gethmsNString(whole)) + "\n" +
         T(LSTR("FRAMEWORK.RECOVERY_INTERVAL_"), T(LSTR("TIME.MINUTE"), uires::vit_gap));
}

}  // namespace qv::ui
