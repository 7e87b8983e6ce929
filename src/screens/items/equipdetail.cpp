/*
 * Fills a popup with a scrolling list about one item: what can be made from it, which heroes wear
 * it, and then either where it is found or, if neither a stage nor a text tells that, the parts of
 * its recipe. The get methods turn tables into entries of a picture and a name, createDetail picks
 * the sections, and addSection stacks them. The member height is the running distance from the top
 * of the list area, so sections are added in the order in which they are seen, and the list gets
 * the total at the end.
 */
#include "screens/items/equipdetail.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "player/itemsources.h"
#include "player/readequip.h"
#include "player/stages.h"
#include "screens/campaign/stageselectres.h"
#include "tables/items.h"
#include "tables/stages.h"
#include "tables/units.h"
#include "ui/draglist.h"
#include "ui/layout/readnode.h"
#include "ui/report.h"
#include "ui/widget/heroicon.h"
#include "ui/widget/itemicon.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr Rect listArea{130, 42, 600, 392};
constexpr Point detailIconPlace{84, 394};
constexpr double topRoom = 15, detailGap = 20, titleHeight = 30;
constexpr double boxWidth = 560, leastBoxHeight = 60, detailColumnStep = 260, detailRowStep = 55;
constexpr double pictureLength = 40, storyWidth = 240;
constexpr Size detailNameRoom{195, 44};
constexpr Size stagePicture{60, 48};
constexpr Color3 detailYellow{250, 205, 16}, darkGrey{60, 60, 60};

// Two small lines read better than one tiny line.
NodePtr nameLabel(const std::string& text) {
  auto label = addText(nullptr, text, {}, {.size = 20, .color = darkGrey});
  label->setDimensions({detailNameRoom.width, 0});
  label->setAlignment(HorizontalAlignment::Left);
  label->setRoom(detailNameRoom);
  return label;
}

double heightOf(size_t entries) {
  // Entries stand in two columns, so an odd one takes a row of its own: 3 entries give (3 + 1) / 2
  // = 2 rows, 110 high, and none gives 0.
  return detailRowStep * ((entries + 1) / 2);
}

}  // namespace

EquipDetail::EquipDetail(int item) : PopWindow("equipdetail", {.z = 120}), item(item) {
  editorui(nodeList("bag", "detail"), ui, container);
  auto icon = readequip::createIcon(item);
  icon->setPosition(detailIconPlace);
  container->addChild(icon, 5);
  DragListInfo info{.cliprect = listArea};
  info.bar = ScrollBarInfo{.bglen = 360, .bgpos = {744, listArea.y + listArea.height / 2}};
  list = DragList::create(info, container, 10);
  createDetail();
  leaveBy("close", [this] { close(); });
  leaveBeside(
      ui["frame"], [this] { close(); }, 10);
}

void openEquipDetail(int item) {
  openWindow<EquipDetail>(item);
}

void EquipDetail::close() {
  report("equipdetail", "closeWindow");
  destroy();
}

EquipDetail::Entry EquipDetail::entryOf(int item, int count) {
  const std::string name = T(LSTR(itemProfile(item)->name));
  return {readequip::createIcon(item, pictureLength),
          nameLabel(count > 1 ? name + " x" + std::to_string(count) : name)};
}

std::vector<EquipDetail::Entry> EquipDetail::getProducts() const {
  std::vector<Entry> entries;
  for (int product : productsOf(item)) entries.push_back(entryOf(product));
  return entries;
}

// Adds up the counts by id and keeps the order of first mention: 7 x1, 9 x2, 7 x1 become 7 x2, 9
// x2, and entryOf writes a count above 1 behind the name. Without a recipe the result is empty,
// which createDetail takes as no parts to show.
std::vector<EquipDetail::Entry> EquipDetail::getParts() const {
  // Some recipes name a part once for each piece of it.
  std::vector<Recipe::Component> parts;
  if (const auto recipe = recipeOf(item)) {
    for (const Recipe::Component& part : recipe->components) {
      const auto known = std::find_if(parts.begin(), parts.end(),
                                      [&](const Recipe::Component& other) { return other.id == part.id; });
      if (known == parts.end()) {
        parts.push_back(part);
      } else {
        known->count += part.count;
      }
    }
  }
  std::vector<Entry> entries;
  for (const Recipe::Component& part : parts) entries.push_back(entryOf(part.id, part.count));
  return entries;
}

std::vector<EquipDetail::Entry> EquipDetail::getHeroes() const {
  std::vector<Entry> entries;
  for (const HeroRank& need : readequip::getHeroRanks(player, item)) {
    auto profile = unitProfile(need.hero);
    // The name is read through the profile, so a hero without one is left out.
    if (!profile) continue;
    auto name = readhero::createHeroNameByInfo(
        {.name = T(LSTR(profile->displayName)), .rank = need.rank, .nameColor = darkGrey});
    shrinkNodeToWidth(name, detailNameRoom.width);
    entries.push_back(
        {readhero::createIcon({.id = need.hero, .rank = need.rank, .length = pictureLength}), name});
  }
  return entries;
}

std::vector<EquipDetail::Entry> EquipDetail::getSources() const {
  std::vector<Entry> entries;
  for (int stage : getItemSources(item)) {
    auto picture = createSprite(stageselectres::getStageIcon(stage));
    // The smaller of the two ratios keeps the proportions and fits both sides: a picture of 120 by
    // 120 gets min(0.5, 0.4) = 0.4 and becomes 48 by 48.
    picture->setScale(std::min(stagePicture.width / picture->contentSize().width,
                               stagePicture.height / picture->contentSize().height));
    const std::string name = T(LSTR(stageProfile(stage)->name));
    const bool elite = stageType(stage) == "elite";
    entries.push_back({picture, nameLabel(elite ? T(LSTR("EQUIPDETAIL.ELITE_STAGE"), name) : name)});
  }
  return entries;
}

void EquipDetail::createDetail() {
  height = topRoom;
  if (auto products = getProducts(); !products.empty()) {
    addSection("EQUIPDETAIL.EQUIPMENT_CAN_BE_SYNTHESIZED", products);
  }
  if (auto heroes = getHeroes(); !heroes.empty()) addSection("EQUIPDETAIL.HEROES_CAN_BE_EQUIPPED", heroes);

  const auto sources = getSources();
  const auto profile = itemProfile(item);
  std::string way = profile ? profile->howToGet : "";
  // What lies nowhere is made, or given.
  if (sources.empty() && way.empty()) {
    // The formula takes the place of the section on how to get the item, so the method ends here.
    // An item without parts falls through to a fixed sentence, as does one without a profile.
    if (const auto parts = getParts(); !parts.empty()) {
      addSection("EQUIPCRAFT.SYNTHESIS_FORMULA", parts);
      return list->initListHeight(height);
    }
    way = profile && profile->category == ItemCategory::SOUL_STONE
              ? "STONEDETAIL.THE_HERO_DEBRIS_WILL_NOT_BE_GAINED_FROM_THIS_CROSS_TEMPORARILY"
              : "EQUIPDETAIL.GIVEN_AS_A_REWARD";
  }
  std::shared_ptr<Label> story;
  double room = 0;
  if (!way.empty()) {
    story = addText(nullptr, T(LSTR(way)), {}, {.size = 18, .color = brown, .anchor = {0.5, 1}});
    story->setDimensions({storyWidth, 0});
    room = detailGap + story->contentSize().height;
  }
  // The box has to hold the rows and the story below them. With no source and a story 22 high,
  // room is 42, so the least height of 60 wins, and the gap makes it 80.
  const double least = std::max(leastBoxHeight, heightOf(sources.size()) + room) + detailGap;
  auto box = addSection("EQUIPCRAFT.WAY_TO_GET", sources, least);
  if (story) {
    // Entries fill the box from the top, so the story is centred in what is left at the bottom. It
    // is anchored at its top edge: with 80 free and a height of 22 it hangs from y = 51 and ends
    // at 29.
    const double free = box->contentSize().height - heightOf(sources.size());
    story->setPosition(boxWidth / 2, (free + story->contentSize().height) / 2);
    box->addChild(story, 1);
  }
  list->initListHeight(height);
}

NodePtr EquipDetail::addSection(const char* title, const std::vector<Entry>& entries, double leastHeight) {
  const double middle = listArea.x + listArea.width / 2, top = listArea.y + listArea.height;
  auto strip = addPicture(nullptr, "UI/alpha/HVGA/equip_detail_title_bg.png", {});
  auto words = addText(strip, T(LSTR(title)), getCenterPos(strip),
                       {.size = 24, .color = detailYellow, .anchor = middleAnchor});
  shrinkNodeToWidth(words, strip->contentSize().width - 30);
  // y grows upwards while height grows downwards. For the first section, top is 434 and height 15,
  // so the strip is centred at 404; height then becomes 55 and the box hangs from 379.
  list->addItem(strip, Point{middle, top - height - titleHeight / 2});
  height += titleHeight + detailGap / 2;

  const Size size{boxWidth, std::max({leastBoxHeight, leastHeight, heightOf(entries.size()) + 15})};
  auto box = createScale9Sprite("UI/alpha/HVGA/herodetail_skill_bg_1.png", Rect{15, 15, 30, 30});
  box->setContentSize(size);
  box->setAnchor(0.5, 1);
  list->addItem(box, Point{middle, top - height});
  for (size_t i = 0; i < entries.size(); ++i) {
    // The whole division i / 2 gives the row and 0.5 leads to its middle: in a box 125 high the
    // third entry gets x = 45 and y = 125 - 8 - 82.5 = 34.5.
    const double x = 45 + detailColumnStep * (i % 2), y = size.height - 8 - detailRowStep * (i / 2 + 0.5);
    entries[i].picture->setPosition(x, y);
    entries[i].name->setPosition(x + 36, y);
    box->addChild(entries[i].picture, 1);
    box->addChild(entries[i].name, 1);
  }
  height += size.height + detailGap;
  return box;
}

}  // namespace qv::ui
