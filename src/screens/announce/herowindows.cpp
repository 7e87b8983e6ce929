/*
 * Builds the windows for a new hero, a rank advance and a new star, each completely in its
 * constructor. The first needs just the profile of the hero's kind; the other two look up the
 * player's own hero and throw if there is none. That hero has already changed, so the new values
 * are read from him, while the old ones come from the announcement or are worked out for one star
 * less. The two notices fill `content` first and finish with setBoard and the close button.
 */
#include "screens/announce/herowindows.h"

#include <array>
#include <cmath>
#include <stdexcept>

#include "core/localstring.h"
#include "core/text.h"
#include "core/writing.h"
#include "tables/attributetexts.h"
#include "tables/skillgroups.h"
#include "tables/units.h"
#include "ui/layout/readnode.h"
#include "ui/widget/heroicon.h"
#include "view/look.h"
#include "view/placement.h"
#include "view/sound.h"

namespace qv::ui {

namespace {

// Also the size of the frame table in addSkill, which is indexed by slot - 1.
constexpr int skillCount = 4;
constexpr Size descriptionRoom{270, 74};
constexpr double heroBoardWidth = 450;  // of a rank advance

// A missing hero ends the construction with an exception, so the constructors can use the result
// without a check.
HeroPtr ownHero(int id) {
  HeroPtr hero = player.getHero(id);
  if (!hero) throw std::runtime_error("no hero " + std::to_string(id) + " to announce");
  return hero;
}

// The slot that a rank opens, or 0.
int slotOpenedBy(int hero, int rank) {
  // Slots count from 1, which leaves 0 free to mean that the rank opens nothing. If two slots had
  // the same unlock rank, the lower one would be returned.
  for (int slot = 1; slot <= skillCount; ++slot) {
    auto skill = skillSlot(hero, slot);
    if (skill && skill->unlock == rank) return slot;
  }
  return 0;
}

}  // namespace

NewHeroWindow::NewHeroWindow(const announcement::GetNewHero& param, const AnnounceOptions& options)
    : AnnounceWindow(options) {
  // The id names a kind of hero here, not one that the player must own.
  auto profile = unitProfile(param.id);
  if (!profile) throw std::runtime_error("no hero of the kind " + std::to_string(param.id));
  closeHandler = param.handler;
  editorui(nodeList("announce", "getnewhero"), ui, container);
  auto name = ui.get<Label>("name");
  setString(name, LSTR(profile->displayName));
  shrinkNodeToWidth(name, 240);
  auto deeds = ui.get<Label>("deeds");
  setString(deeds, LSTR(profile->description));
  constexpr double margin = 14;
  // The ground grows with the text, so the text has to be set before it is measured: deeds 60 high
  // get a ground of 60 + 2 * 14 = 88. The width stays as the layout has it.
  const Size board{ui["deeds_bg"]->contentSize().width, deeds->contentSize().height + 2 * margin};
  ui["deeds_bg"]->setContentSize(board);
  deeds->setPosition(board.width / 2, board.height / 2);
  // A little more than a full turn, so that the rays never look still.
  turnForever(ui["light"], 370);
  if (auto actor = readhero::getActor(param.id, "Move")) {
    actor->setPosition(400, 160);
    container->addChild(actor, 5);
    addFca(actor);
  }
  playEffect(profile->voiceMove);
  leaveBy("ok", [this] { dismiss(); });
}

HeroUpgradeWindow::HeroUpgradeWindow(const announcement::HeroUpgrade& param, const AnnounceOptions& options)
    : NoticeWindow(options) {
  HeroPtr hero = ownHero(param.id);
  closeHandler = param.handler;
  // The line shows whole numbers, so fractions are dropped: 1234.8 health appears as 1,234.
  const double health = std::floor(readhero::heroAttributes(*hero).attribs[Attribute::HP]);

  // The board is filled from the bottom up, and `height` is the lower edge of the next block.
  // Skill (if any) takes 120, power 45, health 40 and the icons with the title 150. The board thus
  // ends up 235 high without a skill and 355 with one.
  double height = 0;
  if (int slot = slotOpenedBy(param.id, hero->rank())) {
    addSkill(param.id, slot);
    height = 120;
  }
  addChange("HERODETAIL.POWER_", param.preHero.gs, hero->gs(), height + 25);
  height += 45;
  addBand("green", {heroBoardWidth / 2, height + 20}, {heroBoardWidth, 40});
  addChange("ANNOUNCE.HEALTH_", param.preHero.hp, static_cast<int>(health), height + 20);
  height += 40;

  // The icons stand at 150 and 300, the old rank first, and the arrow goes halfway between them at
  // 225.
  double x = 150;
  for (int rank : {param.preHero.rank, hero->rank()}) {
    auto icon = readhero::createIcon({.id = param.id, .rank = rank});
    icon->setPosition(x, height + 55);
    content->addChild(icon);
    x += 150;
  }
  addArrow({225, height + 55});
  height += 150;
  // Has to wait until all blocks are counted, because the title sits on the upper edge and the
  // close button is measured from it.
  setBoard({heroBoardWidth, height}, "herodetail_popup_rankup_title.png");
  addCloseButton(board, {heroBoardWidth - 10, height - 20});
}

// Expects a slot that slotOpenedBy has found: the skill is used without a check, and slot 0 would
// reach in front of the frame table.
void HeroUpgradeWindow::addSkill(int hero, int slot) {
  static constexpr std::array<const char*, skillCount> frames = {"white", "green", "blue", "purple"};
  auto skill = skillSlot(hero, slot);
  addBand("green", {heroBoardWidth / 2, 70}, {heroBoardWidth, 120});
  const auto add = [&](const std::string& path, Point position) {
    auto sprite = createSprite(path);
    sprite->setPosition(position);
    content->addChild(sprite, 1);
  };
  add(skill->icon, {105, 67});
  add(art + "equip_frame_" + frames[slot - 1] + ".png", {105, 65});

  constexpr Color3 gold{250, 205, 16};
  addLine(
      {{linePart(LSTR("ANNOUNCE.NEW_SKILLS_"), 20, gold)}, {linePart(LSTR(skill->displayName), 20, gold)}},
      {155, 105}, heroBoardWidth);
  const std::string description = lookupDataTable("Skill", "Description", skill->groupId, 0).text();
  auto text = addText(LSTR(description), 18, valueColor, {155, 88});
  text->setDimensions({descriptionRoom.width, 0});
  text->setRoom(descriptionRoom);
  text->setAlignment(HorizontalAlignment::Left);
  // addText has anchored the label at its left middle. With the upper left corner there instead,
  // the description runs down from 88; its room of 74 ends at 14, just above the lower edge of the
  // band at 10.
  text->setAnchor(0, 1);
}

void HeroUpgradeWindow::addChange(const std::string& title, int before, int after, double y) {
  addLine({{linePart(LSTR(title), 20, titleColor)},
           {linePart(formatNumWithComma(before)), 6},
           {arrowPart(), 10},
           {linePart(formatNumWithComma(after)), 10}},
          {115, y}, heroBoardWidth);
}

HeroEvolveWindow::HeroEvolveWindow(const announcement::HeroEvolve& param, const AnnounceOptions& options)
    : NoticeWindow(options) {
  using enum Attribute;
  HeroPtr hero = ownHero(param.id);
  constexpr Size size{410, 290};
  // The hero has the new star already, so the old growth is asked for with -1. Where there is no
  // growth, zeros are shown.
  const readhero::Growth now = readhero::getGrowth(*hero).value_or(readhero::Growth{});
  const readhero::Growth before = readhero::getGrowth(*hero, -1).value_or(readhero::Growth{});
  const AttributeValues values = readhero::heroAttributes(*hero).attribs;
  // An attribute that is missing from the old values counts as 0, so its whole present value
  // appears as the rise.
  const auto rise = [&](Attribute attribute) {
    auto old = param.preAtt.find(attribute);
    return values[attribute] - (old == param.preAtt.end() ? 0 : old->second.all);
  };
  const auto nameOf = [](Attribute attribute) { return LSTR(baseres::attributeText(attribute).cn_name); };
  // Bands lie behind the first and the third row; the middle one at 80 goes without.
  for (double y : {120, 40}) addBand("purple", {200, y}, {400, 40});
  addGrowth(nameOf(STR), before.STR, now.STR, rise(STR), 120);
  addGrowth(nameOf(INT), before.INT, now.INT, rise(INT), 80);
  addGrowth(nameOf(AGI), before.AGI, now.AGI, rise(AGI), 40);
  // Comes after all three rows, because the labels of a column are shrunk together. Titles end at
  // 140 and may be 130 wide, so they start at 10 or later; rises start at 295 and end by 400 on a
  // board of 410.
  shrinkAlike(titles, 130);
  shrinkAlike(rises, 105);

  auto old = readhero::createIconByID(param.id, {.state = "idle", .addStar = -1});
  old->setPosition(145, 195);
  content->addChild(old);
  // The arrow needs no position of its own: it is placed next to the old icon, and the new icon
  // next to the arrow. This order matters, since each step relies on the position set before.
  auto arrow = addArrow({});
  right2(arrow, old);
  auto present = readhero::createIconByID(param.id, {.state = "idle"});
  content->addChild(present);
  right2(present, arrow);

  setBoard(size, "herodetail_popup_evolution_title.png");
  addCloseButton(board, {400, 270});
}

// One row in fixed columns: the title ends at 140, the old and new growth are centred on 175 and
// 265 with the arrow between them at 220, and the rise starts at 295. Title and rise are also
// collected for the common shrinking.
void HeroEvolveWindow::addGrowth(const std::string& name, double before, double after, double rise,
                                 double y) {
  auto title = addText(T(LSTR("ANNOUNCE.GROWTH_"), name), 20, titleColor, {140, y});
  title->setAnchor(1, 0.5);
  titles.push_back(title);
  addText(decimalText(textOf(before)), valueSize, valueColor, {175, y})->setAnchor(0.5, 0.5);
  addArrow({220, y});
  addText(decimalText(textOf(after)), valueSize, valueColor, {265, y})->setAnchor(0.5, 0.5);
  rises.push_back(addText(T("(%s +%.1f)", name, rise), 16, {0, 255, 0}, {295, y}));
}

}  // namespace qv::ui
