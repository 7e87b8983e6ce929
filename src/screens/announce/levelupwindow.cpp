/*
 * Shows the lines of a level rise on a board that grows with their number. create() settles the
 * two levels, gets the lines from getUnlockDesc and builds the window, or returns nullptr if there
 * is nothing to tell. The constructor sets the lines from top to bottom and then sizes the board.
 */
#include "screens/announce/levelupwindow.h"

#include "core/writing.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr double levelUpBoardWidth = 420;
constexpr double lineHeight = 40;
constexpr double left = 90;

}  // namespace

std::shared_ptr<LevelupWindow> LevelupWindow::create(const announcement::PlayerLevelup& param,
                                                     const AnnounceOptions& options) {
  // Both defaults come from the player: at level 12 and without given levels, the window tells of
  // 11 to 12. A given pair of 12 and 12 yields no window.
  const int level = param.level.value_or(player.getLevel());
  const int preLevel = param.preLevel.value_or(player.getLevel() - 1);
  if (param.preLevel && level <= preLevel) return nullptr;
  return make<LevelupWindow>(getUnlockDesc(player, preLevel, level), options);
}

LevelupWindow::LevelupWindow(const std::vector<LevelupLine>& lines, const AnnounceOptions& options)
    : NoticeWindow(options) {
  // Four lines make a board of 4 * 40 + 65 = 225 with rows at 160, 120, 80 and 40. Whatever their
  // number, the last row stands at 40. Bands alternate, beginning with the first row.
  const double height = lineHeight * double(lines.size()) + 65;
  double y = height - 65;
  bool banded = true;
  for (const LevelupLine& line : lines) {
    if (banded) addBand("blue", {levelUpBoardWidth / 2, y}, {levelUpBoardWidth, lineHeight});
    addChange(line, y);
    banded = !banded;
    y -= lineHeight;
  }
  setBoard({levelUpBoardWidth, height}, "player_levelup_title.png");
  addCloseButton(board, {levelUpBoardWidth, height - 25}, "herodetail-detail-close.png",
                 "herodetail-detail-close-p.png");
}

void LevelupWindow::addChange(const LevelupLine& line, double y) {
  auto title = createLabelWithFontInfo(line.title, "ui_normal_button");
  setLabelColor(title, titleColor);
  std::vector<Placed> parts{{title}};
  // A line carries either a pair of values, set with an arrow between them, or a text.
  if (line.change) {
    parts.push_back({linePart(formatNumWithComma(line.change->pre)), 15});
    parts.push_back({arrowPart(), 15});
    parts.push_back({linePart(formatNumWithComma(line.change->now)), 15});
  } else {
    parts.push_back({linePart(line.text), 5});
  }
  addLine(parts, {left, y}, levelUpBoardWidth);
}

}  // namespace qv::ui
