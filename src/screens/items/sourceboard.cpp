/*
 * Draws a row for one stage where an item drops, and leads from there to the map.
 * createSourceBoard builds the fixed parts and a title without entries; refreshLimit replaces that
 * title by one that fits the player's present state. openSource needs no row, only the number of
 * the stage.
 */
#include "screens/items/sourceboard.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "player/itemsources.h"
#include "player/stages.h"
#include "screens/campaign/stageselectres.h"
#include "tables/stages.h"
#include "ui/closedarea.h"
#include "ui/openscreen.h"
#include "ui/toast.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr Size sourceBoardSize{250, 46};
constexpr double textLeft = 68, textRoom = 168;  // inside the frame
constexpr Color3 darkRed{190, 20, 10};

}  // namespace

SourceBoard createSourceBoard(int stage) {
  SourceBoard board{stage, make<Sprite>(), nullptr};
  board.node->setContentSize(sourceBoardSize);
  board.node->setCascadeOpacity(true);
  auto background = createScale9Sprite("UI/alpha/HVGA/herodetail_skill_bg_1.png", Rect{15, 15, 30, 30});
  background->setContentSize(sourceBoardSize);
  background->setPosition(sourceBoardSize.width / 2, sourceBoardSize.height / 2);
  board.node->addChild(background, -1);
  board.icon = addPicture(board.node, stageselectres::getStageIcon(stage), {35, sourceBoardSize.height / 2});
  // The smaller factor wins, so the picture fits both ways and keeps its shape: 108 by 100 gives
  // 0.5 and 0.4, and becomes 43 by 40.
  board.icon->setScale(std::min(54 / board.icon->contentSize().width, 40 / board.icon->contentSize().height));

  shrinkNodeToWidth(
      addText(board.node, T(LSTR(stageProfile(stage)->name)), {textLeft, 14}, {.size = 15, .color = brown}),
      textRoom);
  board.showTitle({});
  return board;
}

void SourceBoard::showTitle(const std::vector<TitlePart>& more) {
  std::vector<TitlePart> parts = {{T(LSTR("EQUIPCRAFT._CHAPTER__D"), stageProfile(stage)->chapter), brown}};
  if (stageType(stage) == "elite") parts.push_back({T(LSTR("EQUIPCRAFT.ELITE")), darkRed, 5});
  parts.insert(parts.end(), more.begin(), more.end());
  std::vector<Placed> labels;
  for (const TitlePart& part : parts) {
    auto label = createttf(part.text, 15);
    setLabelColor(label, part.color);
    labels.push_back({label, part.gap});
  }
  // The title is replaced as a whole, because the parts are arranged by their widths. The first
  // time there is none to remove.
  if (title) title->removeFromParent();
  title = horizontalArrange(labels, {.max_width = textRoom});
  title->setAnchor(0, 0.5);
  title->setPosition(textLeft, 33);
  node->addChild(title);
}

void SourceBoard::refreshLimit() {
  // A closed stage says only that, even if it has a daily limit.
  if (!isSourceOpen(player, stage)) {
    showTitle({{T(LSTR("STONEDETAIL.NOT_YET_OPEN")), darkRed, 5}});
  } else if (const int most = stageProfile(stage)->dailyLimit; most > 0) {
    // A limit of 3 with 1 from getStageLimit shows "(2/3)". At 0 the number turns red.
    const int left = most - getStageLimit(player, stage);
    showTitle(
        {{"(", brown, 5}, {std::to_string(left), left > 0 ? brown : darkRed}, {T("/%d)", most), brown}});
  } else {
    showTitle({});
  }
}

void openSource(int stage) {
  const std::string_view type = stageType(stage);
  // A stage of another type ends here without a word to the player.
  if (type != "normal" && type != "elite") return;
  // The level is tested first, so that a player who is too low learns which level he needs and not
  // just that the chapter is closed.
  if (const int level = stageProfile(stage)->unlockLevel; level > player.getLevel()) {
    return tellLevelTooLow(T(LSTR("BATTLEPREPARE.REACH_LEVEL__D_TO_ENTER_THIS_CHAPTER"), level));
  }
  if (!isSourceOpen(player, stage)) return showToast(T(LSTR("EQUIPCRAFT.CHAPTER_YET_TO_OPEN")));
  openScreen("stageselect", Value::record({{"stage", stage}}));
}

}  // namespace qv::ui
