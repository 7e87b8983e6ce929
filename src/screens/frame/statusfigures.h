#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "player/player.h"

// What the status bar shows: which figures, how they are written, and what the card over the vitality tells.
namespace qv::ui {

// The shops of the crusade, the arena and the guild show their own coin in place of the rest.
enum class InfoBarType { common, crusadeShop, pvpShop, guildShop };
InfoBarType sbGetInfoBarType(const std::string& identity, const std::string& shopName);

struct BarFigure {
  std::string name;
  std::string bgNode;                        // the board that it stands on
  std::int64_t (*value)(const Player& who);  // what is true now
  double rightPoint = 0;                     // where it ends on its board
  std::string rightNode = "";                // or the figure that it ends at
};
const std::vector<BarFigure>& barFigures();

// 1234567 gold is "1,234,567", and the most vitality there can be "/120".
std::string figureText(const BarFigure& figure, std::int64_t value);
// The folder of its digits: vitality above the maximum is blue.
std::string figureDigits(const BarFigure& figure, const Player& who);

// Clock, purchases of today, and how long until the vitality is back.
std::string getVitalityPromptText(const Player& who);

}  // namespace qv::ui
