/*
 * Draws square hero icons from an `IconInfo` and builds the smaller parts that go with them:
 * names, skill pictures, animated figures and a flash. An icon is built once from its description;
 * `refresh` later compares a new description with the stored one and redraws the parts that
 * differ. `createIconByHero` derives the description from a hero and, for one the player owns,
 * hands `followPlayer` the means to repeat that. Positions rest on the size of the portrait, which
 * is therefore settled before the other parts are added.
 */
#include "ui/widget/heroicon.h"

#include <algorithm>
#include <cstdio>
#include <utility>

#include "core/localstring.h"
#include "core/writing.h"
#include "engine/scene.h"
#include "player/gamerules.h"
#include "tables/skillgroups.h"
#include "tables/units.h"
#include "ui/followplayer.h"
#include "ui/layout/readnode.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::readhero {

namespace {

// Its alpha, 150, is also the full opacity of the selection shade, to which `show` and `fadeIn`
// bring it back.
constexpr Color4 veil{0, 0, 0, 150};
constexpr Color3 black{0, 0, 0};

std::string portraitOf(int id) {
  auto profile = unitProfile(id);
  return profile ? profile->portrait : "";
}

Color3 rankColor(int rank) {
  RankColor color = Hero::getHeroNameColorByRank(rank);
  return {static_cast<uint8_t>(color.red), static_cast<uint8_t>(color.green),
          static_cast<uint8_t>(color.blue)};
}

}  // namespace

// The icon

HeroIcon::HeroIcon(const IconInfo& description) : info(description) {
  setContentSize(ui::BZSizeMake(104, 104));
  setCascadeOpacity(true);
  // Comes first: it sets `picture`, `cut` and `cutOrigin`, from which frame, stars, shades and the
  // final scale are worked out.
  addPicture();
  if (info.mercenary) addMercenaryMarks();
  if (info.level) addLevel();
  frame = make<Sprite>();
  showFrame();
  frame->setPosition(picture.width / 2, picture.height / 2);
  frame->setVisible(!info.isHideFrame);
  addChild(frame);
  if (!info.text.empty()) {
    textLabel = createLabelTTF(info.text, 24);
    textLabel->setAnchor(0.5, 0);
    textLabel->setPosition(picture.width * 0.5, picture.height * 0.12);
    setLabelColor(textLabel, info.textColor.value_or(Color3{}));
    setLabelStroke(textLabel, black, 2);
    addChild(textLabel);
  }
  addStars();
  addState();
  // After `addState`, which clears `stateShade` and may set it anew. A state that already darkens
  // the portrait gets no second layer.
  if (info.withShade && !stateShade) stateShade = shadePicture();
  // Also after `addState`, since a marked state empties `info.hp` and so leaves the icon without
  // bars.
  if (info.hp) addHpInfo(info.hp, info.mp);
  // The portrait, not the frame, gets the wanted width: a length of 70 on a portrait 100 wide
  // gives 0.7, and the frame stands out a little beyond it.
  if (info.length > 0) setScale(info.length / picture.width);
}

void HeroIcon::refresh(const IconInfo& now) {
  const IconInfo before = std::exchange(info, now);
  // Rank, level, stars, state and wounds are followed. A changed id, text, length or mercenary
  // mark is stored but not redrawn, and an icon built without a level does not gain one.
  if (before.rank != info.rank) showFrame();
  if (before.level != info.level && levelLabel) refreshLevel(info.level.value_or(0));
  if (before.stars != info.stars) addStars();
  // Has to run before the wounds are compared, because it may empty `info.hp`. A hero who goes
  // mining thus loses his bars, and while he stays there both sides compare as empty.
  addState();
  if (before.hp == info.hp && before.mp == info.mp) return;
  // Removed here because `addHpInfo` returns at once without health and would leave the old bars
  // standing.
  if (hpNode) hpNode->removeFromParent();
  hpNode = nullptr;
  addHpInfo(info.hp, info.mp);
}

void HeroIcon::showFrame() {
  // The same sprite gets a new picture, so pointers to `frame` stay valid and its visibility is
  // not touched. Ranks outside 1 to 12 take the nearest frame: 0 that of 1, and 14 that of 12.
  initSpriteWithFrame(frame, Hero::getIconFrameByRank(std::clamp(info.rank, 1, 12)));
  scaleNodeByWidth(frame, picture.width + 5);
}

void HeroIcon::addPicture() {
  if (info.id > 0) {
    ClippedPicture portrait = createClippingNode(portraitOf(info.id), art + "equip_stencil.png", 0.02);
    ori_icon = portrait.picture;
    cut = portrait.node;
    picture = ori_icon->contentSize();
    // The origin of the clipping node is the middle of the portrait, so a portrait of 100 by 100
    // begins at (-50, -50).
    cutOrigin = Point{} - getCenterPos(ori_icon);
    cut->setPosition(picture.width / 2, picture.height / 2);
  } else {
    ori_icon = make<Sprite>();
    ori_icon->setContentSize(contentSize());
    ori_icon->setCascadeOpacity(true);
    // Without an id nothing is clipped: the holder and the portrait are one node, and `cutOrigin`
    // keeps its default, as layers start at that node's own corner.
    cut = ori_icon;
    picture = contentSize();
    ori_icon->addChild(make<engine::ColorLayer>(Color4{0, 0, 0, 255}, picture));
    addSprite(art + "hero_icon_unknow.png", getCenterPos(ori_icon), 0, ori_icon);
    ori_icon->setPosition(getCenterPos(ori_icon));
  }
  addChild(cut);
}

std::shared_ptr<Layer> HeroIcon::shadePicture(double z) {
  auto shade = make<engine::ColorLayer>(veil, picture);
  shade->setPosition(cutOrigin);
  // As a child of `cut` the layer takes the portrait's shape and lies below the frame. Its `z`
  // counts among the children of `cut`, not among those of the icon.
  cut->addChild(shade, z);
  return shade;
}

NodePtr HeroIcon::addSprite(const std::string& path, Point position, double z, const NodePtr& parent) {
  auto sprite = createSprite(path);
  sprite->setPosition(position);
  if (parent) {
    parent->addChild(sprite, z);
  } else {
    addChild(sprite, z);
  }
  return sprite;
}

void HeroIcon::addLevel() {
  levelBg = addSprite(art + "heropackage_level_bg.png", {2, 15}, 25);
  levelBg->setAnchor(0, 0);
  levelLabel = createLabelTTF(std::to_string(*info.level), 14);
  levelLabel->setPosition(18, 26);
  addChild(levelLabel, 25);
}

void HeroIcon::addStars() {
  // All go, since each star's place depends on how many there are.
  for (const NodePtr& old : stars) old->removeFromParent();
  stars.clear();
  // From the last to the first, so that each lies over the next.
  for (int i = info.stars; i >= 1; --i) {
    // The row keeps its middle near that of the portrait. Three stars stand at -11, 1 and 13 from
    // it, two at -5 and 7.
    stars.push_back(addSprite(art + "heroselect_evolution_star.png",
                              {picture.width / 2 - 5 + 12 * (i - info.stars / 2.0), 6}, 5));
  }
}

void HeroIcon::addState() {
  // The old marks go first, so repeated calls do not pile up, and a hero who is idle again ends up
  // with neither label nor shade.
  for (NodePtr* old : {&stateLabel, &stateShade}) {
    if (*old) (*old)->removeFromParent();
    old->reset();
  }
  const Point place{40, 65};
  if (info.state == "hire" || info.state == "mining") {
    const std::string picture = info.state == "hire" ? "camp" : info.state;
    stateLabel = addSprite(art + "herostatus_text_" + picture + ".png", place, 10);
  } else if (info.state == "splited") {
    auto label = createLabelTTF(LSTR("readhero.1.10.1.001"), 20);
    setLabelColor(label, {240, 220, 188});
    label->setPosition(place);
    addChild(label, 10);
    stateLabel = label;
  } else {
    return;
  }
  // A marked state shows no wounds. Clearing them in `info` itself lets the constructor and
  // `refresh` see the change.
  info.hp.reset();
  stateShade = shadePicture();
}

void HeroIcon::addMercenaryMarks() {
  const MercenaryMark& mark = *info.mercenary;
  addSprite(art + "heroselect_tag_hire.png", {4, 75}, 18);
  // Owner and cost are independent of each other: without an owner there is no plate and no name,
  // and without a cost no price at all.
  if (mark.owner) {
    offerCard = createScale9Sprite(art + "herodetail_skill_bg_1.png", Rect{15, 15, 15, 15});
    offerCard->setContentSize({146, 155});
    offerCard->setPosition(40, 38);
    addChild(offerCard, -1);
    addSprite(art + "guild/guild_hire_name_bg.png", {40, 101});
    auto name = createLabelTTF(*mark.owner, 18);
    name->setPosition(40, 101);
    shrinkNodeToWidth(name, 110);
    addChild(name);
  }
  if (mark.cost) addCost(*mark.cost);
  // These two sorts cover the full square of the icon, not just the cut portrait, and the label
  // lies above that layer.
  if (mark.sort == "bLevel" || mark.sort == "bHired") {
    addSprite(art + "guild/herostatus_text_unavailable.png", {40, 66}, 20);
    addChild(make<engine::ColorLayer>(veil, contentSize()), 3);
  }
}

void HeroIcon::addCost(int cost) {
  constexpr double priceRoom = 72;
  addSprite(art + "guild/guild_hire_price_bg.png", {40, -23});
  // A cost of zero or less reads as free and has no coin. `colorCost` leaves that label alone.
  if (cost > 0) {
    addSprite(art + "goldicon_small.png", {11, -23})->setScale(0.8);
    costLabel = createLabelWithFontInfo(formatNumWithComma(cost), "normal_button");
    // Works on `costLabel`, so the label has to be assigned first.
    colorCost();
    costLabel->setPosition(50, -23);
  } else {
    costLabel = createLabelWithFontInfo(LSTR("GUILDCONFIG.FREE"), "normal_button");
    shrinkNodeToWidth(costLabel, priceRoom);
    costLabel->setPosition(40, -23);
  }
  addChild(costLabel);
}

void HeroIcon::setLevelVisible(bool visible) {
  // Both are missing on an icon that was made without a level.
  if (levelBg) levelBg->setVisible(visible);
  if (levelLabel) levelLabel->setVisible(visible);
}

void HeroIcon::refreshLevel(int level) {
  // Changes the text alone; `info.level` keeps its value. `refresh` calls this only when the label
  // exists.
  setString(levelLabel, std::to_string(level));
}

void HeroIcon::colorCost() {
  if (!costLabel || !info.mercenary || info.mercenary->cost.value_or(0) <= 0) return;
  // The exact sum is enough: at a cost of 500, 499 gold is too little and 500 will do. Font and
  // stroke are set in both cases, so a red label turns back when the player has earned enough.
  const bool tooDear = player.money() < *info.mercenary->cost;
  setLabelFontInfo(costLabel, tooDear ? "normal_red" : "normal_button");
  // Readable on the dark plate in red, too.
  setLabelStroke(costLabel, {255, 226, 200}, tooDear ? 1 : 0);
}

void HeroIcon::showSelectTag() {
  // Clears an earlier selection first, so a second call leaves one shade and one tick.
  deleteSelectTag();
  selected = true;
  selectShade = shadePicture(10);
  selectTick = addSprite(art + "tick.png", {picture.width, 0}, 12);
  selectTick->setAnchor(1, 0);
}

void HeroIcon::deleteSelectTag() {
  selected = false;
  for (NodePtr* part : {&selectShade, &selectTick}) {
    if (*part) (*part)->removeFromParent();
    part->reset();
  }
}

void HeroIcon::showAddTag(int itemId) {
  removeAddTag();
  // Asked once, when the tag is made. After a change in the hero or the bag the tag has to be
  // shown again to get the right colour.
  bool can = canWearEquip(player, info.id, itemId).can;
  addTag = addSprite(art + (can ? "herodetail-equipadd.png" : "herodetail_icon_plus_yellow.png"),
                     {contentSize().width - 15, contentSize().height - 15}, 6);
}

void HeroIcon::removeAddTag() {
  if (addTag) addTag->removeFromParent();
  addTag.reset();
}

void HeroIcon::hide() {
  stopAllActions();
  setVisible(false);
}

void HeroIcon::show(int opacity) {
  setVisible(true);
  setOpacity(opacity);
  // The shade is dark at 150, not at 255, so its share is worked out: an opacity of 128 gives 150
  // * 128 / 255, about 75.
  if (selectShade) selectShade->setOpacity(veil.a * opacity / 255);
}

void HeroIcon::fadeOut(double duration) {
  run(engine::fadeOut(duration));
  if (selectShade) selectShade->run(engine::fadeTo(duration, 0));
}

void HeroIcon::fadeIn(double duration) {
  setOpacity(0);
  run(engine::fadeIn(duration));
  if (!selectShade) return;
  // The shade starts from nothing like the icon, but ends at its own 150; a plain fade-in would
  // leave it too dark.
  selectShade->setOpacity(0);
  selectShade->run(engine::fadeTo(duration, veil.a));
}

void HeroIcon::restartHpNode() {
  // All bars, the percentage and the mark of the fallen hang on this one node, so they can be
  // removed or hidden together.
  if (hpNode) hpNode->removeFromParent();
  hpNode = make<Node>();
  hpNode->setCascadeOpacity(true);
  addChild(hpNode, 1);
}

void HeroIcon::addDeadMark() {
  // Needs the node that `restartHpNode` makes, so that comes first in both callers.
  hpNode->addChild(make<engine::ColorLayer>(veil, contentSize()));
  addSprite(art + "crusade/crusade_text_dead.png", {44, 65}, 0, hpNode);
}

// The trough and, over it, the bar of that share.
void HeroIcon::addBar(const std::string& name, Point position, double share) {
  // Trough and bar are both anchored at their left edge, so the bar shrinks towards the left. Half
  // of `wholeShare` gives a scale of 0.5, and shares beyond either end are clamped.
  addSprite(art + name + "_bg.png", position, 0, hpNode)->setAnchor(0, 0.5);
  NodePtr bar = addSprite(art + name + ".png", position, 0, hpNode);
  bar->setAnchor(0, 0.5);
  bar->setScale(std::clamp(share, 0.0, battle::wholeShare) / battle::wholeShare, 1);
}

void HeroIcon::addHpInfo(std::optional<double> hp, std::optional<double> mp) {
  // Mana alone draws nothing. Bars that are already there stay in this case.
  if (!hp) return;
  restartHpNode();
  // A fallen hero gets the mark in place of the bars, whatever mana he has left.
  if (*hp <= 0) {
    addDeadMark();
    return;
  }
  addBar("crusade/crusade_hp_bar", {11, 71}, *hp);
  if (mp) addBar("crusade/crusade_mp_bar", {11, 64}, *mp);
}

void HeroIcon::addMonsterHpInfo(std::optional<double> hp) {
  if (!hp) return;
  restartHpNode();
  if (*hp <= 0) {
    addDeadMark();
    return;
  }
  addBar("guild/guildraid_stagedetail_enemy_hp", {10, 68}, *hp);
  // The share is in ten-thousandths, so 4500 is handed on as 45.
  hpLabel = createLabelTTF(percentText(*hp / 100), 18);
  hpLabel->setPosition(41, 67);
  setLabelStroke(hpLabel, black, 1);
  hpNode->addChild(hpLabel);
}

void HeroIcon::addHeroStateText(const std::string& state) {
  if (state == "mercenary") {
    addChild(make<engine::ColorLayer>(veil, contentSize()), 4);
    addSprite(art + "herostatus_text_hire.png", {40, 65}, 5);
  }
  // The bars are hidden, not removed. A later call that draws wounds makes a new node, which is
  // visible again.
  if (hpNode && !state.empty()) hpNode->setVisible(false);
}

// Icons by hero

HeroIconPtr createIcon(const IconInfo& info) {
  return make<HeroIcon>(info);
}

namespace {

IconInfo infoOf(const HeroPtr& hero, const HeroIconOptions& options) {
  const int id = hero->tid();
  IconInfo info;
  info.id = id;
  info.rank = hero->rank();
  info.level = hero->level();
  info.stars = hero->stars() + options.addStar;
  info.length = options.len;
  info.maxRange = getHeroMaxRange(id);
  // Wounds are filled in only if the hero has a record for that mode; otherwise `hp` stays empty
  // and no bars appear.
  if (options.hmMode && hero->carried(*options.hmMode)) {
    info.hp = hero->hp_perc(*options.hmMode);
    info.mp = hero->carried(*options.hmMode)->mp_perc;
  }
  // The ignore list wins over a state from the options, and that over the hero's own. "idle" is
  // none of the marked states, so such a hero gets neither label nor shade.
  const bool ignored = std::find(options.stateIgnoreList.begin(), options.stateIgnoreList.end(), id) !=
                       options.stateIgnoreList.end();
  info.state = ignored ? "idle" : options.state.value_or(hero->state());
  return info;
}

}  // namespace

HeroIconPtr createIconByHero(const HeroPtr& hero, const HeroIconOptions& options) {
  if (!hero) return nullptr;
  auto icon = createIcon(infoOf(hero, options));
  // Compares the object, not the id: another player's hero of the same kind gets an icon that
  // stays as it was made.
  if (player.getHero(hero->tid()) != hero) return icon;
  ui::followPlayer(
      icon, [hero, options] { return infoOf(hero, options); },
      [icon = icon.get()](const IconInfo& now) { icon->refresh(now); });
  return icon;
}

HeroIconPtr createIconByID(int id, const HeroIconOptions& options) {
  if (HeroPtr hero = player.getHero(id)) return createIconByHero(hero, options);
  // Of the options only the length counts here. The icon has rank 1, no level and no stars.
  return createIcon({.id = id, .length = options.len, .withShade = true});
}

HeroIconPtr getNoLevelIconByID(int id, double length) {
  HeroPtr hero = player.getHero(id);
  return createIcon({.id = id, .rank = hero ? hero->rank() : 1, .length = length});
}

std::shared_ptr<Sprite> getLevelupEffect() {
  std::vector<std::string> pictures;
  // The numbers run from 2 to 25, padded to four digits, as in "level up0002.png", which gives 24
  // pictures.
  for (int number = 2; number <= 25; ++number) {
    char name[40];
    std::snprintf(name, sizeof name, "level up/level up%04i.png", number);
    pictures.push_back(art + name);
  }
  FrameAnimation flash = createFrameAnim(pictures);
  // The sprite removes itself once the animation is over, so the caller only has to add it.
  flash.sprite->run(engine::sequence({flash.action, engine::removeSelf()}));
  return flash.sprite;
}

// Names, skills, figures

std::shared_ptr<Sprite> createHeroNameByInfo(const HeroNameInfo& info) {
  auto name = createLabelTTF(info.name, 20);
  if (info.nameColor) setLabelColor(name, *info.nameColor);
  if (info.shadow) setLabelShadow(name, black, {0, 2});
  std::vector<Placed> parts{{name}};
  std::optional<RankStep> star = Hero::getHeroStarByRank(info.rank);
  // A rank without a step above zero shows the bare name.
  if (star && star->step > 0) {
    auto step = createLabelTTF("+" + std::to_string(star->step), 20);
    setLabelColor(step, rankColor(info.rank));
    setLabelShadow(step, black, {0, 2});
    // Dark names stand on light boards, where a pale sign needs more than its shadow.
    if (info.nameColor && !info.shadow) setLabelStroke(step, black, 1);
    parts.push_back({step});
  }
  auto row = horizontalArrange(parts);
  // Anchored at its left edge, so names of different lengths begin at the same place.
  row->setAnchor(0, 0.5);
  return row;
}

std::shared_ptr<Sprite> createHeroName(int id) {
  HeroPtr hero = player.getHero(id);
  return createHeroNameByInfo({.name = unitName(id), .rank = hero ? hero->rank() : 1, .shadow = true});
}

std::shared_ptr<Sprite> createSkillIcon(int heroId, int slot) {
  auto skill = skillSlot(heroId, slot);
  // A slot without a skill still yields an icon, with the rim around an empty picture. Scaling the
  // icon scales the rim with it.
  auto icon = createSprite(skill ? skill->icon : "");
  icon->setCascadeOpacity(true);
  auto rim = createSprite(art + "equip_frame_white.png");
  rim->setPosition(30, 29);
  icon->addChild(rim);
  return icon;
}

std::shared_ptr<AnimationPlayer> getActor(int id, const std::string& action, bool loop) {
  auto profile = unitProfile(id);
  const DataRow* puppet = profile ? getDataTable("Puppet")->row(profile->puppet) : nullptr;
  // Both an unknown hero and one without a row in the table end here, so callers must expect
  // nullptr.
  if (!puppet) return nullptr;
  auto figure = createAnimation(puppet->text("Resource"), 1.5,
                                static_cast<AnimationKind>(std::clamp(puppet->integer("AniType"), 0, 2)));
  figure->setAction(action);
  figure->setLoop(loop);
  return figure;
}

}  // namespace qv::readhero
