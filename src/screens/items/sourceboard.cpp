#include "screens/items/sourceboard.h"

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/text.h"
#include "player/itemsources.h"
#include "player/stages.h"
#include "screens/campaign/stageselectres.h"
#include "ui/openscreen.h"
#include "ui/toast.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr Size boardSize{250, 46};
constexpr double textLeft = 68, nameWidth = 174, titleRoom = 178;
constexpr Color3 brown{78, 44, 20}, red{190, 20, 10};

double widthOf(const NodePtr& node) {
  return node->contentSize().width;
}

}  // namespace

SourceBoard createSourceBoard(int stage) {
  SourceBoard board{stage, make<Sprite>(), nullptr};
  board.node->setContentSize(boardSize);
  board.node->setCascadeOpacity(true);
  auto background = createScale9Sprite("UI/alpha/HVGA/herodetail_skill_bg_1.png", Rect{15, 15, 30, 30});
  background->setContentSize(boardSize);
  background->setPosition(boardSize.width / 2, boardSize.height / 2);
  board.node->addChild(background, -1);
  board.icon = addPicture(board.node, stageselectres::getStageIcon(stage), {35, boardSize.height / 2});
  fixNodeSize(board.icon, {54, 36});

  const DataRow* row = getDataTable("Stage")->row(stage);
  auto title = addText(board.node, T(LSTR("EQUIPCRAFT._CHAPTER__D"), row->integer("Chapter ID")),
                       {textLeft, 33}, {.size = 15, .color = brown});
  board.titleEnd = textLeft + widthOf(title);
  if (stageType(stage) == "elite") {
    auto elite = addText(board.node, T(LSTR("EQUIPCRAFT.ELITE")), {board.titleEnd + 5, 33},
                         {.size = 15, .color = red});
    board.titleEnd += 5 + widthOf(elite);
  }
  shrinkNodeToWidth(
      addText(board.node, T(LSTR(row->text("Stage Name"))), {textLeft, 14}, {.size = 15, .color = brown}),
      nameWidth);
  return board;
}

void SourceBoard::refreshLimit() {
  if (limit) limit->removeFromParent();
  limit = make<Node>();
  limit->setPosition(titleEnd + 5, 33);
  node->addChild(limit);
  double end = 0;
  const auto add = [&](const std::string& text, Color3 color) {
    end += widthOf(addText(limit, text, {end, 0}, {.size = 15, .color = color}));
  };
  if (!isSourceOpen(player, stage)) {
    add(T(LSTR("STONEDETAIL.NOT_YET_OPEN")), red);
  } else if (const int most = getDataTable("Stage")->row(stage)->integer("Daily Limit"); most > 0) {
    const int left = most - getStageLimit(player, stage);
    add("(", brown);
    add(std::to_string(left), left > 0 ? brown : red);
    add(T("/%d)", most), brown);
  }
  const double room = textLeft + titleRoom - limit->position().x;
  if (end > room && room > 0) limit->setScale(room / end);
}

void openSource(int stage) {
  const std::string_view type = stageType(stage);
  if (type != "normal" && type != "elite") return;
  if (!isSourceOpen(player, stage)) return showToast(T(LSTR("EQUIPCRAFT.CHAPTER_YET_TO_OPEN")));
  openScreen("stageselect", Value::record({{"stage", stage}}));
}

}  // namespace qv::ui
