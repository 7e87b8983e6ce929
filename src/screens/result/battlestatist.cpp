/*
 * Opens a window that compares the damage of the fighters on both sides. DamageList sorts the
 * units into sides and finds the largest damage, which sets the scale for all bars and numbers.
 * addRow builds each row, starts its bar and notes the number in counts; countUp then raises these
 * numbers frame by frame. The units are read only during construction, as the counting works with
 * copied values.
 */
#include "screens/result/battlestatist.h"

#include <algorithm>
#include <cmath>

#include "core/localstring.h"
#include "core/text.h"
#include "core/writing.h"
#include "ui/layout/readnode.h"
#include "ui/widget/heroicon.h"

namespace qv::ui {

namespace {

constexpr size_t rowsOfASide = 5;
constexpr double fullTime = 0.8;  // seconds that the largest damage takes to grow
constexpr Size troughSize{137, 15};
constexpr double firstRow = 262, rowGap = 51;

// Where the parts of a row stand: the icon, the trough from its left end, and the way that the bar grows.
struct Side {
  double icon, trough;
  const char* bar;
  double anchor, barStart;
};
// The two sides mirror each other. The left bar is anchored at its left end and starts 2 inside
// the trough; the right one is anchored at its right end at 135, which is 2 short of the trough's
// width of 137, and so grows to the left.
constexpr Side sides[] = {{38, 66, "stagedone_statistics_friend.png", 0, 2},
                          {382, 217, "stagedone_statistics_enemy.png", 1, 135}};

}  // namespace

DamageList::DamageList(const std::vector<battle::Unit*>& units) {
  for (const battle::Unit* unit : units) {
    // Taken before any unit is left out, so a unit that is not listed can hold the maximum. The
    // longest bar shown then stays short of the full width.
    largest = std::max(largest, unit->dmg_statistics);
    // Units of both camps belong to neither column. Of the rest, those not in the player's camp go
    // to the enemy's.
    if (unit->camp == battle::emCampBoth) continue;
    auto& side = sides[unit->camp == battle::emCampPlayer ? 0 : 1];
    if (side.size() < rowsOfASide) side.push_back(unit);
  }
}

BattleStatist::BattleStatist(const std::vector<battle::Unit*>& units, bool ofReplay)
    : PopWindow("battleStatist", {.shade = {0, 0, 0, 180}, .z = 500}), list(units) {
  // The layout has to be read first, since addRow looks up "hurtBg" in it.
  editorui(nodeList("battlestatistics", "battlestatistics"), ui, container);
  for (int side = 0; side < 2; ++side) {
    int place = 0;
    for (const battle::Unit* unit : list.sides[side]) addRow(*unit, side, place++);
  }
  if (ofReplay) {
    setLabelString(ui.get<Label>("self"), LSTR("battleStatistics.1.10.1.001"));
    setLabelString(ui.get<Label>("enemy"), LSTR("EXCAVATEBATTLEREPORT.DEFENDER"));
  }
  leaveBy("cExit");
  // countUp runs before the time is checked, so the last step already lies past fullTime and
  // leaves each number at its final value.
  updateUntil("countUp", [this](double dt) {
    countUp(dt);
    return time > fullTime;
  });
}

void BattleStatist::addRow(const battle::Unit& unit, int side, int place) {
  const Side& look = sides[side];
  const auto frame = ui["hurtBg"];
  // Rows go downwards from 262 in steps of 51, which puts the fifth at 58.
  const double y = firstRow - rowGap * place;
  readhero::IconInfo info{.id = unit.tid, .rank = unit.rank, .level = int(unit.level), .stars = unit.stars};
  info.length = 42;
  if (unit.isMercenary()) info.mercenary.emplace();
  auto icon = readhero::createIcon(info);
  icon->setPosition(look.icon, y);
  frame->addChild(icon);

  auto trough = createScale9Sprite("UI/alpha/HVGA/hp_black_small.png");
  trough->setContentSize(troughSize);
  trough->setAnchor(0, 0.5);
  trough->setPosition(look.trough, y - 10);
  frame->addChild(trough);
  // Twice as large as it is shown, as its picture is made for.
  auto bar = createScale9Sprite(std::string("UI/alpha/HVGA/") + look.bar);
  // Less a margin of 2 on each side the trough leaves 133 by 11. The bar is made 266 by 22 and
  // fits at a scale of 0.5, so 0.5 and not 1 is the full length below.
  bar->setContentSize({(troughSize.width - 4) * 2, (troughSize.height - 4) * 2});
  bar->setAnchor(look.anchor, 0.5);
  bar->setPosition(look.barStart, troughSize.height / 2);
  bar->setScale(0, 0.5);
  trough->addChild(bar);
  // When nobody dealt damage the share is 0, which avoids dividing by zero; the bar then stays at
  // width 0 and gets no action.
  const double share = list.largest > 0 ? unit.dmg_statistics / list.largest : 0;
  // The time shrinks with the share, so all bars grow at the same speed: half of the largest
  // damage takes 0.4 seconds to reach a scale of 0.25.
  if (share > 0) bar->run(engine::scaleTo(share * fullTime, 0.5 * share, 0.5));

  auto number = createLabelWithFontInfo("0", "normal_button", 16);
  number->setPosition(look.trough + troughSize.width / 2, y + 9);
  frame->addChild(number);
  counts.push_back({number, unit.dmg_statistics});
}

// All numbers grow at one pace, so each arrives together with its bar.
void BattleStatist::countUp(double dt) {
  time += dt;
  // With a largest damage of 8000, 2000 is reached after 0.2 seconds, just when a bar with a share
  // of 0.25 is done. From then on min holds the number at its own damage.
  const double reached = list.largest * time / fullTime;
  for (const Count& count : counts) {
    setString(count.label, formatNumWithComma(std::floor(std::min(reached, count.damage))));
  }
}

namespace battleStatist {

void create(const std::vector<battle::Unit*>& units, bool ofReplay) {
  if (units.empty()) return;
  openWindow<BattleStatist>(units, ofReplay);
}

}  // namespace battleStatist

}  // namespace qv::ui
