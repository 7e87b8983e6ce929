/*
 * Shows an offer for draws in a single list row: its period, the counts and the prizes of the
 * first tier. fill() builds that row, and the list hands it to arrange(), which adds the prizes
 * and makes room when they need two lines. A press on a prize shows its card; the button claims
 * what all draws so far have earned, and claimed() fills the list again.
 */
#include "screens/offers/tenpumping.h"

#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"
#include "screens/offers/offerrules.h"
#include "ui/toast.h"
#include "view/geometry.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr double secondRow = 90;  // what a second row of rewards needs

NodePtr makeTimes(const char* sentence, int times) {
  auto line = makeCountLine({.sentence = sentence,
                             .style = "dark_white1",
                             .number = times,
                             .numberStyle = "chat_quality_white",
                             .width = 240});
  // Undoes the right alignment of makeCountLine(), so that the text begins at its place.
  line->setAnchor(0, 0.5);
  return line;
}

NodePtr makePrize(const Message& reward) {
  // The picture's centre is at (37, 45), the top of the name at 12. Names are 94 wide and cells
  // stand 100 apart, so neighbours keep 6 between them.
  constexpr double frame = 74, icon = 58;
  auto cell = make<Node>();
  cell->setContentSize({frame, frame});
  cell->setAnchor(0.5, 0.5);
  auto picture = offerIcon(reward, icon);
  picture->setPosition(getCenterPos(cell) + Point{0, 8});
  cell->addChild(picture);
  auto name = createLabelWithFontInfo(offerName(reward), "dark_white2", 14);
  name->setDimensions({94, 0});
  name->setRoom({94, 28});
  name->setAnchor(0.5, 1);
  name->setPosition(frame / 2, 12);
  cell->addChild(name);
  return cell;
}

}  // namespace

TenPumping::TenPumping(const Value& activity) : OfferPanel(activity) {
  logic.on("getPrize", [this](int) { getPrize(); });
  logic.on("joinPrize", [this](int) { leaveFor("tavern"); });
  logic.onRow("listDownClick", [this](ListRow&, Point point, int) { listDownClick(point); });
  logic.onRow("listMoveClick", [this](ListRow&, Point, int) { hideCard(); });
  logic.onRow("listUpClick", [this](ListRow&, Point, int) { hideCard(); });
}

void TenPumping::create() {
  open("offers", "tenPumping");
  if (!panel) return;
  showTitle();
  fill();
}

void TenPumping::fill() {
  auto list = panel->control<ListView>("ListView");
  list->clear();
  // The prizes go with their row; old entries would shift the index that finds a reward.
  cells.clear();
  // arrange() reads tier 0, which must exist.
  if (offer["_rewards"].records().empty()) return;
  list->addItem({period(), offers::descriptionOf(offer),
                 makeTimes("TENPUMPING.PARTICIPATED", offers::participations(offer)),
                 makeTimes("%d", offers::waitingRewards(offer))},
                {}, [this](ListRow& row) { arrange(row); });
}

void TenPumping::arrange(ListRow& row) {
  row.controllers.get<Label>("roles")->setRoom({430, 62});
  addCells(row);
  const bool waits = offers::waitingRewards(offer) > 0;
  for (const char* part : {"pNoGetTitle", "pNoGet", "getprize1"}) row.controllers[part]->setVisible(waits);
  // Up to 4 prizes fit the layout as it is. With 5 or more the frame grows by 90 and what lies
  // below moves down as much.
  if (static_cast<int>(cells.size()) <= offers::cellsInFirstRow) return;
  const auto frame = row.controllers["bgframe3"];
  const Size size = frame->contentSize();
  frame->setContentSize({size.width, size.height + secondRow});
  // Moved from where they stand, so this must run once for each new row.
  for (const char* part : {"pNoGetTitle", "pNoGet", "getprize1", "goto1"}) {
    const auto lower = row.controllers[part];
    lower->setPosition(lower->position() - Point{0, secondRow});
  }
}

void TenPumping::addCells(ListRow& row) {
  constexpr Point first{54, -46};
  for (const Message& reward : tierOf(0)["_rewards"].records()) {
    auto cell = makePrize(reward);
    // The size before the push is the index of this cell: the first lies at (54, -46), the fifth
    // at (54, -146).
    cell->setPosition(first + offers::cellPlace(static_cast<int>(cells.size())));
    row.controllers["rewards"]->addChild(cell);
    cells.push_back(cell);
  }
}

void TenPumping::listDownClick(Point point) {
  for (size_t cell = 0; cell < cells.size(); ++cell) {
    if (!containsPoint(cells[cell], point)) continue;
    // Cells were added in the order of the rewards, so one index serves both.
    return showCard(tierOf(0)["_rewards"].records()[cell], cells[cell]);
  }
}

void TenPumping::getPrize() {
  if (offers::isClaimTimeOver(offer, getSystemTime()))
    return showToast(T(LSTR("REBATEACTIVITIES.YOU_HAVE_BEEN_ON_THE_PODIUM_TIME_")));
  if (offers::waitingRewards(offer) == 0)
    return showToast(T(LSTR("REBATEACTIVITIES.YOU_HAVE_CLAIMED_THE_REWARDS")));
  claim(0);
}

void TenPumping::claimed(int tier) {
  Message job = tierOf(tier)["_dailyjob"].record();
  job["_last_rewards_time"] = job["_task_target"].integer();
  fill();
}

}  // namespace qv::ui
