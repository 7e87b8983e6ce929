/*
 * Fills a scrolling side panel with a hero's description, story, growth per level and attributes.
 * The constructor stacks the fixed parts from the top down, each adding its height to used. The
 * attribute rows follow after a delay, and placeAttributes lays them out below used. From then on
 * refresh compares the hero with what is shown, pulses what changed and places the rows again.
 */
#include "screens/heroes/attpanel.h"

#include "core/localstring.h"
#include "core/text.h"
#include "core/value.h"
#include "core/writing.h"
#include "tables/attributetexts.h"
#include "tables/units.h"
#include "ui/draglist.h"
#include "ui/followplayer.h"
#include "view/look.h"

namespace qv::ui {

namespace {

constexpr Rect valuesListArea{270, 40, 260, 396};
constexpr double left = 282, textWidth = 235;
constexpr double rowHeight = 20, valuesRowGap = 2, margin = 20;
constexpr double rowsDelay = 0.4;  // the panel slides out first
constexpr Color3 yellow{251, 206, 16}, orange{255, 77, 0}, lightOrange{241, 193, 113},
    paleCream{255, 234, 198};

// Grows the node to scale within rise seconds and brings it back to 1 in 0.2, so it suits only
// nodes whose normal scale is 1.
void pulse(const NodePtr& node, double scale, double rise) {
  node->run(engine::sequence({engine::scaleTo(rise, scale), engine::scaleTo(0.2, 1)}));
}

// The order strength, intelligence, agility must match the names in addGrowth, as the labels are
// found by the same index. A hero without growth data gets zeros.
std::array<double, 3> growthOf(const Hero& hero) {
  const auto growth = readhero::getGrowth(hero).value_or(readhero::Growth{});
  return {growth.STR, growth.INT, growth.AGI};
}

}  // namespace

AttPanel::AttPanel(HeroPtr hero) : SidePanel("herodetailatt"), hero(std::move(hero)) {
  DragListInfo info{.cliprect = valuesListArea};
  info.noshade = true;
  // The list must exist before the first title, because the add methods put their nodes into it.
  list = DragList::create(info, container, 1);

  auto profile = unitProfile(this->hero->tid());
  addTitle("HERODETAILATT.HERO_INTROUDUCEMENT");
  used += 4;
  if (profile) addParagraph(profile->description, 18);
  used += 10;
  if (profile && !profile->narrative.empty()) {
    used += 5;
    addParagraph(profile->narrative, 16);
    used += 15;
  }
  addTitle("HERODETAILATT.HERO_ATTRIBUTES");
  addGrowth();
  // A first height for the fixed parts alone; placeAttributes sets it again once the rows are
  // there.
  list->initListHeight(used + margin);
  container->run(engine::sequence({engine::delay(rowsDelay), engine::call([this] { createAttributes(); })}));
  followPlayer(container, [this] { refresh(); });
}

void AttPanel::addTitle(const char* text) {
  auto mark = createSprite("UI/alpha/HVGA/equip_detail_title_bg.png");
  mark->setScale(textWidth / mark->contentSize().width, 1);
  // Heights run upwards, so used is taken from the top edge at 40 + 396 = 436. The first title
  // lies at 422, the middle of its 28 units.
  const double y = valuesListArea.y + valuesListArea.height - used - 14;
  list->addItem(mark, Point{400, y});
  auto label = addText(nullptr, T(LSTR(text)), {}, {.size = 20, .color = yellow, .anchor = middleAnchor});
  list->addItem(label, Point{400, y});
  used += 28;
}

void AttPanel::addParagraph(const std::string& text, double size) {
  auto label = addText(nullptr, T(LSTR(text)), {}, {.size = size, .color = paleCream, .anchor = {0, 1}});
  // The width is fixed and the height left open, so the text wraps. Its real height is known only
  // after this, and used grows by it.
  label->setDimensions({textWidth, 0});
  label->setAlignment(HorizontalAlignment::Left);
  list->addItem(label, Point{left, valuesListArea.y + valuesListArea.height - used});
  used += label->contentSize().height;
}

void AttPanel::addGrowth() {
  const char* names[] = {"HERODETAILATT.STRENGTH_GROWTH_", "HERODETAILATT.INTELLIGENCE_GROWTH_",
                         "HERODETAILATT.AGILITY_GROWTH_"};
  const std::array<double, 3> values = growthOf(*hero);
  for (size_t i = 0; i < growth.size(); ++i) {
    const double y = valuesListArea.y + valuesListArea.height - used - rowHeight / 2;
    auto name = addText(nullptr, T(LSTR(names[i])), {}, {.color = orange});
    list->addItem(name, Point{left, y});
    growth[i] = addText(nullptr, decimalText(textOf(values[i])), {}, {.color = paleCream});
    // The value starts behind the measured name, since translated names differ in length.
    list->addItem(growth[i], Point{left + name->contentSize().width + 4, y});
    used += rowHeight;
  }
  used += 12;
}

void AttPanel::createAttributes() {
  const readhero::AttributeInfo attributes = readhero::getHeroAttByHero(*hero);
  // Each attribute gets a row, even one the hero lacks now, so that refresh can show it later
  // without building anything.
  for (Attribute attribute : baseres::att_name) {
    Row row{make<Node>()};
    auto title = addText(row.node, baseres::attributeLabel(attribute), {}, {.color = lightOrange});
    row.base = addText(row.node, "", {title->contentSize().width + 5, 0}, {.color = paleCream});
    row.plus = addText(row.node, "+", {}, {.color = green});
    row.add = addText(row.node, "", {}, {.color = green});
    row.suffix = addText(row.node, baseres::afterValue(attribute), {}, {.color = lightOrange});
    list->addItem(row.node);
    // Starting from the current values keeps the first refresh from pulsing rows that did not
    // change.
    if (auto found = attributes.find(attribute); found != attributes.end()) row.shown = found->second;
    rows[attribute] = std::move(row);
  }
  placeAttributes();
}

void AttPanel::placeAttributes() {
  // A local copy, because used must stay the end of the fixed parts for the next call.
  double y = used;
  for (Attribute attribute : baseres::att_name) {
    Row& row = rows[attribute];
    const bool isShown = row.shown.base > 0 || row.shown.add > 0;
    row.node->setVisible(isShown);
    // A hidden row takes no room, and the next one moves up into its place.
    if (!isShown) continue;
    setString(row.base, baseres::beforeValue(attribute) + formatNumWithComma(row.shown.base));
    setString(row.add, row.shown.add == 0 ? "" : formatNumWithComma(row.shown.add));
    row.plus->setVisible(row.shown.add > 0);
    // The parts are chained by their measured widths, as each new number may be wider or narrower
    // than the last.
    double x = row.base->position().x + row.base->contentSize().width;
    row.plus->setPosition(x, 0);
    if (row.shown.add > 0) x += row.plus->contentSize().width;
    row.add->setPosition(x, 0);
    row.suffix->setPosition(x + row.add->contentSize().width, 0);
    const double whole = row.suffix->position().x + row.suffix->contentSize().width;
    // A row too wide is shrunk as a whole: 300 units get the scale 235 / 300, about 0.78. The
    // width is measured inside the node, so repeated calls do not shrink it further.
    row.node->setScale(whole > textWidth ? textWidth / whole : 1);
    row.node->setPosition(left, valuesListArea.y + valuesListArea.height - y - rowHeight / 2);
    y += rowHeight + valuesRowGap;
  }
  list->initListHeight(y + margin, false);
}

void AttPanel::refresh() {
  const std::array<double, 3> values = growthOf(*hero);
  for (size_t i = 0; i < growth.size(); ++i) {
    // The texts are compared, not the numbers, so a change too small to be seen does not pulse.
    if (growth[i]->text() == decimalText(textOf(values[i]))) continue;
    setString(growth[i], decimalText(textOf(values[i])));
    pulse(growth[i], 1.2, 0.2);
  }
  // Until the delayed createAttributes has run there are no rows to refresh.
  if (rows.empty()) return;
  const readhero::AttributeInfo attributes = readhero::getHeroAttByHero(*hero);
  for (auto& [attribute, row] : rows) {
    auto found = attributes.find(attribute);
    // An attribute that is gone counts as an empty share, and placeAttributes then hides its row.
    const readhero::AttributeShare now =
        found == attributes.end() ? readhero::AttributeShare{} : found->second;
    if (now.base != row.shown.base) pulse(row.base, 1.5, 0.4);
    if (now.add != row.shown.add) pulse(row.add, 1.5, 0.4);
    row.shown = now;
  }
  placeAttributes();
}

}  // namespace qv::ui
