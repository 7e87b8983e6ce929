/*
 * Builds the framed icons of items, fragments, soul stones, heroes and currencies. `createIcon`
 * picks the kind from the id or from a picture given in its place; the builders then make a frame
 * sprite, put the picture and a background behind it, and scale the whole last. The functions that
 * add amounts, ticks or stars start from such an icon and hang their marks on it as children.
 * Those marks use the frame's unscaled coordinates and so fit at each length.
 */
#include "ui/widget/itemicon.h"

#include <algorithm>
#include <array>

#include "core/writing.h"
#include "host/log.h"
#include "player/gamerules.h"
#include "player/stages.h"
#include "tables/units.h"
#include "view/look.h"
#include "view/numbers.h"
#include "view/placement.h"

namespace qv::readequip {

namespace {

// What the two kinds of pieces look like.
struct PieceLook {
  // In the coordinates of the unscaled frame.
  Point center;
  double margin;  // between the picture and the edges of the frame
  const char* mark;
};
constexpr PieceLook fragmentLook{{36, 38}, 12, "fragment_tag.png"};
constexpr PieceLook stoneLook{{36, 38.5}, 9, "equip_soulstone_tag.png"};

std::string framePath(const char* kind, int quality) {
  static constexpr std::array<const char*, 6> frame_res = {"white",  "green",  "blue",
                                                           "purple", "purple", "orange"};
  // Qualities 4 and 5 share purple. Values outside 1 to 6 take the nearest end, so 0, meaning none
  // given, comes out white.
  return art + kind + frame_res[std::clamp(quality, 1, 6) - 1] + ".png";
}

std::string currencyPicture(const std::string& name) {
  if (name == "Gold") return art + "task_gold_icon.png";
  if (name == "Diamond") return art + "task_rmb_icon.png";
  if (name == "Vitality") return art + "task_vit_icon.png";
  return "";
}

bool isPicture(const std::string& path) {
  return path.ends_with(".png") || path.ends_with(".jpg");
}

ItemIconPtr makeIcon(const char* kind, int quality) {
  return make<ItemIcon>(framePath(kind, quality));
}

// Behind the frame, the background deepest.
void addBehind(const ItemIconPtr& icon, const NodePtr& picture, Point center, const char* background) {
  // Children with a negative order are drawn before the frame itself, so its rim covers the edges
  // of the picture. Without a background just the picture is added.
  if (background) icon->addMark(art + background, getCenterPos(icon), -2);
  picture->setPosition(center);
  icon->addChild(picture, -1);
}

void addClipped(const ItemIconPtr& icon, const std::string& path, const char* stencil, double threshold,
                Point center, double margin, const char* background) {
  ClippedPicture cut = createClippingNode(path, art + stencil, threshold);
  // This is the picture inside the cut, while the scale below goes to the node around it. A caller
  // who scales `picture` therefore multiplies the two.
  icon->picture = cut.picture;
  // A picture without width would mean a division by zero, so it keeps its scale. With a frame of
  // 72, a margin of 12 and a picture 120 wide the scale is 60 / 120 = 0.5.
  if (double width = cut.picture->contentSize().width; width > 0) {
    cut.node->setScale((icon->contentSize().width - margin) / width);
  }
  addBehind(icon, cut.node, center, background);
}

ItemIconPtr finished(ItemIconPtr icon, double length) {
  // A length of zero keeps the natural size.
  if (length > 0) scaleNodeByWidth(icon, length);
  return icon;
}

ItemIconPtr createPiece(int id, double length, int quality, const std::string& fres, const PieceLook& look) {
  auto item = itemProfile(id);
  // A given quality wins over that of the item. Without either the frame is white.
  auto icon = makeIcon("fragment_frame_", quality > 0 || !item ? quality : item->quality);
  // A given picture wins over the item's own. For an unknown item without one the path stays empty
  // and ends in the log below.
  const std::string path = fres.empty() && item ? item->icon : fres;
  if (isPicture(path)) {
    addClipped(icon, path, "fragment_stencil.png", 0.5, look.center, look.margin, "fragment_bg.png");
  } else {
    host::KorvaxLog("< Fragment ID : " + std::to_string(id) + " > < Illegal Icon : " + path + " >");
    // An empty sprite stands in, so that `picture` is set for callers in this case too.
    icon->picture = make<Sprite>();
    addBehind(icon, icon->picture, look.center, "fragment_bg.png");
  }
  icon->addMark(art + look.mark, {15, 60});
  return finished(icon, length);
}

ItemIconPtr createHeroSquare(int id, double length, int quality) {
  auto icon = makeIcon("equip_frame_", quality);
  auto profile = unitProfile(id);
  addClipped(icon, profile ? profile->portrait : "", "equip_stencil.png", 0.02, {36, 39}, 9, "gocha.png");
  return finished(icon, length);
}

ItemIconPtr createUnknown(int quality, double length, const char* picture, double scale) {
  // The id does not matter here, because a given picture makes `createIcon` skip the choice by id.
  auto icon = createIcon(nullptr, length, quality, {art + picture, {0, 2}});
  icon->picture->setScale(scale);
  icon->light = icon->addMark(art + "hero_equip_button_light.png", getCenterPos(icon), 2);
  icon->light->setVisible(false);
  // Pulses from the start, one second out and one second in, but stays unseen until a caller makes
  // `light` visible.
  icon->light->run(engine::repeatForever(engine::sequence({engine::fadeOut(1), engine::fadeIn(1)})));
  return icon;
}

void addAmount(const ItemIconPtr& icon, int amount) {
  // A single piece shows no number, and neither does zero.
  if (amount <= 1) return;
  icon->amount = getNumberNode(formatNumWithComma(amount), {.padding = -1, .folder = "prop_amount"});
  // Anchored at its right edge, so longer numbers grow to the left and stay within the frame's
  // corner.
  icon->amount->setAnchor(1, 0.5);
  icon->amount->setPosition(68, 18);
  icon->addChild(icon->amount, 2);
}

Point starPlace(int level) {
  // The stars stand in a column, 10 apart: the first at a height of 18, the fifth at 58.
  return {58, 18 + 10.0 * (level - 1)};
}

std::shared_ptr<Sprite> addStar(ItemIcon& icon, bool lit, int level) {
  auto star = icon.addMark(art + "equipupgrade/equipupgrade_star_" + (lit ? "blue" : "grey") + ".png",
                           starPlace(level), 2);
  star->setScale(0.9);
  return star;
}

}  // namespace

// Icons

ItemIcon::ItemIcon(const std::string& framePath) : Sprite(getSpriteFrame(framePath)) {
  setCascadeOpacity(true);
}

std::shared_ptr<Sprite> ItemIcon::addMark(const std::string& path, Point position, double z) {
  auto mark = createSprite(path);
  mark->setPosition(position);
  addChild(mark, z);
  return mark;
}

ItemIconPtr createIcon(const Value& id, double length, int quality, const OtherPicture& addition) {
  const int number = id.integer();
  // The order matters: a given picture overrides the kind of the id, and heroes are told apart
  // before the categories of items are looked at.
  if (addition.fres.empty() && number > 0) {
    if (itemType(number) == "hero") return createHeroSquare(number, length, quality);
    auto category = categoryOf(number);
    if (category == ItemCategory::FRAGMENT) return createFragment(number, length, quality);
    if (category == ItemCategory::SOUL_STONE) return createHeroStone(number, length, quality);
  }
  if (!addition.fres.empty()) {
    // No item is looked up in this case, so the frame follows the given quality alone.
    auto icon = makeIcon("equip_frame_", quality);
    icon->picture = createSprite(addition.fres);
    addBehind(icon, icon->picture, getCenterPos(icon) + addition.offset, "gocha.png");
    return finished(icon, length);
  }
  if (id.isText()) {
    auto icon = makeIcon("equip_frame_", quality);
    icon->picture = createSprite(currencyPicture(id.text()));
    // Currency pictures are fitted to the frame here, whereas those of plain items keep their own
    // size.
    scaleNodeByWidth(icon->picture, icon->contentSize().width - 9);
    addBehind(icon, icon->picture, getCenterPos(icon), nullptr);
    return finished(icon, length);
  }
  auto item = itemProfile(number);
  auto icon = makeIcon("equip_frame_", quality > 0 || !item ? quality : item->quality);
  icon->picture = createSprite(item ? item->icon : "");
  // The centre is fixed at (36, 39) instead of being worked out from the frame.
  addBehind(icon, icon->picture, {36, 39}, "gocha.png");
  return finished(icon, length);
}

ItemIconPtr createFragment(int id, double length, int quality, const std::string& fres) {
  return createPiece(id, length, quality, fres, fragmentLook);
}

ItemIconPtr createHeroStone(int id, double length, int quality, const std::string& fres) {
  return createPiece(id, length, quality, fres, stoneLook);
}

ItemIconPtr getUnknownIcon(int quality, double length) {
  return createUnknown(quality, length, "handbook_icon_lock.png", 1.005);
}

ItemIconPtr getUnknownIconYellow(int quality, double length) {
  return createUnknown(quality, length, "herodetail_icon_question_yellow.png", 1.5);
}

ItemIconPtr getUnknownHeroStone() {
  auto icon = createHeroStone(0, 0, 1, art + "handbook_icon_lock.png");
  // Comes on top of the fitting that the node around the picture has already done.
  icon->picture->setScale(1.005);
  return icon;
}

std::shared_ptr<Sprite> createUnitIcon(int id, double length, int rank) {
  auto frame = createSprite(Hero::getIconFrameByRank(std::clamp(rank, 1, 12)));
  frame->setCascadeOpacity(true);
  auto profile = unitProfile(id);
  auto portrait = createSprite(profile ? profile->portrait : "");
  // Six narrower than the frame and set 3 from the left, the portrait leaves 3 free on either
  // side.
  scaleNodeByWidth(portrait, frame->contentSize().width - 6);
  portrait->setAnchor(0, 0);
  portrait->setPosition(3, 5);
  frame->addChild(portrait, -1);
  if (length > 0) scaleNodeByWidth(frame, length);
  return frame;
}

ItemIconPtr createIconWithAmount(const Value& id, double length, std::optional<int> amount, int quality) {
  auto icon = createIcon(id, length, quality);
  // Without an amount the player's own stock is shown. A given 0 or 1 hides the number.
  addAmount(icon, amount.value_or(player.getEquipAmount(id.integer())));
  return icon;
}

ItemIconPtr createIconWithTag(int product, double length, std::optional<int> amount, int quality) {
  auto composition = compositionOf(product);
  // Shows the piece from which the product is made, so a missing amount counts the pieces owned. A
  // product without a composition stands for itself. The tick below, however, asks about the
  // product.
  auto icon = createIconWithAmount(composition ? composition->piece : product, length, amount, quality);
  if (!canCompose(player, product)) return icon;
  icon->tag = icon->addMark(art + "fragment_tick.png", {4, 4}, 3);
  icon->tag->setAnchor(0, 0);
  return icon;
}

ItemIconPtr createStagedoneLootIcon(int id, double length, std::optional<int> amount, int quality) {
  auto icon = createIconWithAmount(id, length, amount, quality);
  // `tag` stays empty when there is nothing to mark, here and in `createIconWithTag`.
  if (!isPropEquipable(player, id)) return icon;
  const double side = icon->contentSize().width;
  icon->tag = icon->addMark(art + "can_deal_tag.png", {side - 8, side - 8}, 3);
  return icon;
}

ItemIconPtr createIconWithLevel(int id, int level, bool showGray) {
  auto icon = createIcon(id);
  const int top = getMaxLevel(id);
  // Without grey stars an item at level 0 has nothing to show, and one that cannot be upgraded has
  // no stars in either case. `stars` is then empty.
  if ((!showGray && level <= 0) || top < 1) return icon;
  icon->addMark(art + "equipupgrade/equipupgrade_equip_bg.png",
                {starPlace(1).x, icon->contentSize().height / 2});
  // At level 2 of 5, `showGray` draws five stars, two of them blue. Without it just the two blue
  // ones are drawn.
  for (int star = 1; star <= (showGray ? top : level); ++star) {
    icon->stars.push_back({addStar(*icon, star <= level, star), star <= level});
  }
  return icon;
}

ItemIconPtr createHeroItem(const HeroPtr& hero, int slot, bool showGray) {
  return createIconWithLevel(hero->getEquipid(slot), getEquipLevel(hero, slot).level, showGray);
}

void refreshHeroItemStar(const HeroPtr& hero, int slot, ItemIcon& icon) {
  // Limited to the stars that the icon was made with, so one without grey stars does not grow
  // further.
  const int reached = std::min(getEquipLevel(hero, slot).level, static_cast<int>(icon.stars.size()));
  for (int level = 1; level <= reached; ++level) {
    ItemIcon::Star& star = icon.stars[level - 1];
    // The blue star is laid over the grey one at the same place, and the entry then points to the
    // blue one. With two of five lit, a rise to level 4 adds the third and the fourth. Stars are
    // not turned grey again.
    if (!star.lit) star = {addStar(icon, true, level), true};
  }
}

std::string getShapeFrameRes(int id) {
  const auto category = categoryOf(id);
  const bool piece = category == ItemCategory::FRAGMENT || category == ItemCategory::SOUL_STONE;
  return art + (piece ? "task_fragment_icon_bg.png" : "task_icon_bg.png");
}

std::shared_ptr<Sprite> getNameCard(const std::string& text) {
  auto card = createSprite(art + "craft_promt_bg.png");
  card->setAnchor(0.5, 0);
  card->setCascadeOpacity(true);
  auto label = createLabelTTF(text, 20);
  label->setPosition(getCenterPos(card) + Point{0, 5});
  card->addChild(label);
  const double width = label->contentSize().width;
  if (width > card->contentSize().width) {
    // The card gets wider, and the text keeps its size.
    const double stretch = 1.06 * width / card->contentSize().width;
    // A text of 200 on a card of 100 stretches the card by 2.12, to 212, which leaves some room at
    // the sides. The label inherits that scale, and its inverse cancels it.
    card->setScale(stretch, 1);
    label->setScale(1 / stretch, 1);
  }
  return card;
}

}  // namespace qv::readequip
