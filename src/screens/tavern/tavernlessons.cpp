/*
 * Leads a new player through the four steps of the table, in its order. teachLimitType holds the
 * name of the current step, and allowsButton turns it into the one button that may react.
 * createFirstTeach finds where to resume, teachSingleDraw moves on from opening a box to drawing,
 * and lessonAfterDraw moves on from the bronze draw to the golden box or ends the limit.
 */
#include <array>

#include "player/tavern.h"
#include "screens/tavern/tavern.h"
#include "ui/guide.h"

// The first draws are lessons: a free one from the bronze box, then a free one from the golden box.
namespace qv::ui {

namespace {

struct Step {
  std::string_view name, box, button;
};
constexpr std::array<Step, 4> steps = {{{"FTBronzeOpen", "bronze", "check"},
                                        {"FTBronzeOne", "bronze", "one_buy"},
                                        {"FTGoldOpen", "gold", "check"},
                                        {"FTGoldOne", "gold", "one_buy"}}};

const Step* stepOf(std::string_view name) {
  for (const Step& step : steps) {
    if (step.name == name) return &step;
  }
  return nullptr;
}

// A step already done needs no free draw any more, so it never counts as lacking one.
bool lacksFreeDraw(std::string_view step, std::string_view box) {
  return !checkTeachDone(step) && !isTavernFree(player, box);
}

}  // namespace

void Tavern::createFirstTeach() {
  if (lacksFreeDraw("FTBronzeOne", "bronze") || lacksFreeDraw("FTGoldOne", "gold")) endFirstTeach();
  if (!checkTeachDone("FTGoldOne")) {
    constexpr int priority = -150;
    teachLayer = make<Layer>();
    for (const auto& board : boards) listen(*board, teachTouches);
    teachLayer->setTouchHandler(teachTouches.btGetMainTouchHandler(), priority, true);
    mainLayer->addChild(teachLayer);
  }
  for (const Step& step : steps) {
    // The first unfinished step wins: once the name is set, the later steps are passed over.
    if (!teachLimitType.empty() || checkTeachDone(step.name)) continue;
    teachLimitType = step.name;
  }
  endTeach("FTBronzeClose");
  if (const Step* step = stepOf(teachLimitType)) {
    // The button one_buy lies on the lower page, so a lesson resumed at a draw goes through
    // doClickCheck before it points there.
    if (step->button == "one_buy") doClickCheck(std::string(step->box));
    teachButton(teachLimitType);
  }
  teach("openTavernEnch", {.node = board("bronze").ui["check"], .container = mainLayer});
}

// Whoever has no free draw could only wait for one, with nothing else to tap.
void Tavern::endFirstTeach() {
  for (const char* step : {"FTBronzeOpen", "FTBronzeOne", "FTBronzeClose", "FTGoldOpen", "FTGoldOne"}) {
    endTeach(step);
  }
  liftLimit();
}

void Tavern::liftLimit() {
  // An empty name matches no step, and allowsButton then lets every button react.
  teachLimitType.clear();
  if (teachLayer) teachLayer->removeFromParent();
  teachLayer = nullptr;
}

void Tavern::teachButton(const std::string& name) {
  // The name must be in the table, because the result is used without a test for null.
  const Step* step = stepOf(name);
  teach(name, {.node = board(std::string(step->box)).ui[step->button], .container = mainLayer});
}

// The player looks at the buttons of a box.
void Tavern::teachSingleDraw(const std::string& box) {
  if (box == "magic") return;
  const std::string open = box == "gold" ? "FTGoldOpen" : "FTBronzeOpen";
  const std::string draw = box == "gold" ? "FTGoldOne" : "FTBronzeOne";
  reportTeach(open);
  endTeach(open);
  teachButton(draw);
  // The limit moves on only if it stood at this very box; opening a box at another time leaves it
  // alone.
  if (teachLimitType == open) teachLimitType = draw;
  if (box != "bronze") return;
  endTeach("openTavernEnch");
  teach("tavernEnch", {.node = board("bronze").ui["one_buy"], .container = mainLayer});
}

std::function<void()> Tavern::lessonAfterDraw(const std::string& box, bool ten) {
  if (ten) return {};
  if (box == "bronze" && teachLimitType == "FTBronzeOne") {
    return lifetime.guard([this] {
      endTeach("FTBronzeClose");
      teachLimitType = "FTGoldOpen";
      teachButton(teachLimitType);
    });
  }
  if (box != "gold" || teachLimitType != "FTGoldOne") return {};
  // The limit falls at once, while the pointer back to the main screen waits for the returned
  // callback.
  liftLimit();
  return lifetime.guard([this] {
    endTeach("FTGoldClose");
    teach("FTbackToMain", {.node = backButton(), .container = mainLayer});
    endTeach("FTintoMain");
  });
}

bool Tavern::allowsButton(const std::string& box, const std::string& button) const {
  const Step* step = stepOf(teachLimitType);
  return !step || (step->box == box && step->button == button);
}

}  // namespace qv::ui
