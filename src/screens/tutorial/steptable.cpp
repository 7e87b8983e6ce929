/*
 * Turns the rows of a data table into Step values and serves them by name, as a list, or by their
 * highest id. Every query goes through stepTable(), which reads the rows again only when
 * getDataTable() returns another source. Earlier tables are kept, so a reference to a Step stays
 * usable after a reload.
 */
#include "screens/tutorial/steptable.h"

#include <algorithm>
#include <map>
#include <memory>
#include <stdexcept>
#include <utility>

#include "core/datatable.h"

namespace qv::tutorial {

namespace {

template <typename Word>
Word wordOf(const DataRow& row, ColumnName column, const std::map<std::string, Word>& words, Word absent) {
  // A missing cell gives the fallback, but a word that is not in the map throws, which ends the
  // reading of the whole table.
  if (!row.has(column)) return absent;
  const auto found = words.find(row.text(column));
  if (found == words.end())
    throw std::runtime_error("no such " + std::string(column) + ": " + row.text(column));
  return found->second;
}

Step::Side sideOf(const DataRow& row, ColumnName column, Step::Side absent) {
  static const std::map<std::string, Step::Side> sides = {
      {"left", Step::Side::left}, {"right", Step::Side::right},   {"top", Step::Side::top},
      {"up", Step::Side::top},    {"bottom", Step::Side::bottom}, {"down", Step::Side::bottom}};
  return wordOf(row, column, sides, absent);
}

// An empty cell reads as 0 and leaves it at what is usual.
double numberOf(const DataRow& row, ColumnName column, double usual) {
  // A 0 written in the table gives the usual value too: a drag_range of 0 becomes 7.
  const double number = row.number(column);
  return number != 0 ? number : usual;
}

Step readStep(const DataRow& row) {
  static const std::map<std::string, Step::Mark> marks = {
      {"finger", Step::Mark::finger}, {"tips", Step::Mark::tips}, {"announce", Step::Mark::announce}};
  Step step;
  step.key = row.text("Step");
  step.id = row.integer("id");
  step.pre = row.text("pre");
  step.addition = row.texts("addition");
  // A count of 0 would make a step done from the start, as zero times done would already be
  // enough.
  step.count = std::max(1, row.integer("count"));
  step.mark = wordOf(row, "type", marks, Step::Mark::none);
  step.mustShow = row.flag("must_show");
  step.stillShow = row.flag("still_show");
  step.showDelay = row.number("showDelay");

  constexpr double usualDragRange = 7;
  step.needCheckDrag = row.flag("need_check_drag");
  step.dragRange = numberOf(row, "drag_range", usualDragRange);
  step.duration = row.number("duration");
  // Anything but two numbers leaves the center unset, and StepTarget then keeps the position that
  // the screen gave.
  if (const std::vector<int> center = row.integers("circle_center"); center.size() == 2) {
    step.circleCenter = Point{static_cast<double>(center[0]), static_cast<double>(center[1])};
  }
  step.circleRadius = row.number("circle_radius");
  step.bigCircle = row.flag("circle_big");
  step.fingerBeLeft = row.flag("finger_be_left");

  step.text = row.text("text");
  step.arrowDirection = sideOf(row, "arrowDirection", Step::Side::right);
  step.smallBubble = row.text("bubbleType") == "small";
  step.oneLine = row.text("bubbleScaleMode") == "horizontal";
  step.offset = {row.number("offsetx"), row.number("offsety")};

  step.dialogText = row.text("dialog_text");
  step.dialogTimes = row.integer("dialog_times");
  step.headPosition = {row.number("dialog_head_x"), row.number("dialog_head_y")};
  step.headAtTheRight = row.text("dialog_head_side") == "right";
  step.dialogFlipped = row.flag("dialog_head_flip");
  step.headWidth = numberOf(row, "dialog_head_width", 60);
  step.talkWidth = numberOf(row, "dialog_talk_width", 320);
  step.popFrom = sideOf(row, "dialog_pop_from", Step::Side::none);
  step.popDelay = row.number("dialog_pop_delay");
  step.dialogLock = row.flag("dialog_lock");

  step.icon = row.text("icon_res");
  step.effect = row.text("fca_res");
  step.effectScale = numberOf(row, "fca_scale", 1);
  return step;
}

// byKey points into steps and views the keys stored there, so steps must not grow or move once it
// is filled. That is why the rows are all read first and why the tables are held by pointer.
struct StepTable {
  explicit StepTable(std::shared_ptr<const DataTable> source) : source(std::move(source)) {
    // The parameter of the same name has been moved from, so the member has to be named.
    for (const DataRow* row : this->source->rows()) steps.push_back(readStep(*row));
    // Of two steps with the same key, emplace keeps the first.
    for (const Step& step : steps) byKey.emplace(step.key, &step);
  }

  std::shared_ptr<const DataTable> source;
  std::vector<Step> steps;
  std::map<std::string_view, const Step*> byKey;
};

// Read anew with the data. What is on the screen holds steps of the table before, so that stays as well.
const StepTable& stepTable() {
  static std::vector<std::unique_ptr<const StepTable>> tables;
  std::shared_ptr<const DataTable> source = getDataTable("tutorialres");
  // Compares identity, not content. Since the table holds on to its source, a new one cannot turn
  // up at the same address.
  if (tables.empty() || tables.back()->source != source)
    tables.push_back(std::make_unique<const StepTable>(std::move(source)));
  return *tables.back();
}

}  // namespace

const std::vector<Step>& allSteps() {
  return stepTable().steps;
}

const Step* findStep(std::string_view key) {
  const auto& byKey = stepTable().byKey;
  const auto found = byKey.find(key);
  return found == byKey.end() ? nullptr : found->second;
}

int lastStepId() {
  int last = 0;
  for (const Step& step : allSteps()) last = std::max(last, step.id);
  return last;
}

}  // namespace qv::tutorial
