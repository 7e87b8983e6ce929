// The card that tells about an item or a unit, built from its lower edge upwards.
#include <algorithm>
#include <cmath>

#include "core/localstring.h"
#include "core/text.h"
#include "core/writing.h"
#include "player/gamerules.h"
#include "player/stages.h"
#include "tables/units.h"
#include "ui/widget/heroicon.h"
#include "ui/widget/itemicon.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::readequip {

namespace {

constexpr double margin = 20;
constexpr double gap = 10;
constexpr double headX = 70;       // right of the icon
constexpr double levelLineY = 10;  // above the text
constexpr double nameLineY = 30;
constexpr Color3 lacking{255, 102, 49};
constexpr Color3 quiet{245, 225, 190};

std::shared_ptr<Label> textLabel(const std::string& text, double size) {
  auto label = createLabelTTF(text, size);
  label->setAlignment(HorizontalAlignment::Left);
  return label;
}

// How many pieces the player holds, and how many it takes.
struct Fraction {
  int amount = 0;
  int need = 0;
};

// Answers for fragments and for soul stones that make a hero. Everything else gets nothing, and
// addItemName() then shows the bare name.
std::optional<Fraction> fractionOf(int id) {
  const auto category = categoryOf(id);
  if (category == ItemCategory::FRAGMENT)
    return Fraction{player.getEquipAmount(id), getFragmentAmount(player, id).need};
  const int hero = category == ItemCategory::SOUL_STONE ? getComposedID(id) : 0;
  if (hero == 0 || itemType(hero) != "hero") return std::nullopt;
  std::optional<int> need = readhero::getStoneNeed(player, hero);
  if (!need) return std::nullopt;
  return Fraction{readhero::getStoneAmount(player, hero), *need};
}

// One object builds one card. `y` climbs while the postscript, the texts and the head are stacked
// on each other, and finish() sizes the board last, when the height is known. Since `y` is never
// set back, only one of the three public methods may be called, and only once.
class DetailCard {
 public:
  DetailCard(const DetailInfo& info, const DetailConfig& config)
      : info(info),
        width(config.ow),
        board(createScale9Sprite(art + "main_vit_tips.png", Rect{10, 10, 58, 26})) {
    board->setAnchor(config.anchor);
    board->setCascadeOpacity(true);
    y = config.oh;
    if (info.ps) addPostscript(*info.ps);
  }

  std::shared_ptr<NineSlice> ofText(const std::string& id) {
    // With no postscript and a base height of 0, a text 40 high ends in a card of 65: 15 below it,
    // the text, and the gap of 10 above.
    y += info.ps ? 30 : 15;
    if (id == "Gold") addParagraph("READEQUIP.GOLD_IS_GENERALLY_CURRENCIES");
    if (id == "Diamond") addParagraph("READEQUIP.DIAMOND_IS_THE_WORLDS_MOST_COMMON_CURRENCY");
    if (id == "rand_soul") addParagraph("READEQUIP.IT_COULD_BE_ANY_HEROS_SOUL_STONE_");
    return finish(y);
  }

  std::shared_ptr<NineSlice> ofUnit(int id) {
    auto profile = unitProfile(id);
    const double bottom = beginText();
    if (profile) addParagraph(profile->description);
    endText(bottom);

    // A rank that the caller gives goes before the one that follows from the level.
    const int rank = info.rank.value_or(heroLevel2Rank(info.level));
    addHeadIcon(createUnitIcon(id, 40, rank));
    addLabel(T(LSTR("SHORT.LEVEL_NUMBER"), info.level), 15, {headX, y + levelLineY});
    if (info.isBoss) addLabel(T(LSTR("SHORT.BOSS")), 15, {headX + 50, y + levelLineY});
    auto name = readhero::createHeroNameByInfo({.name = unitName(id), .rank = rank, .shadow = true});
    name->setScale(0.75);
    place(name, {headX, y + nameLineY});
    // The head needs 50 above the texts: the level line stands at 10 and the name at 30, beside
    // the icon.
    return finish(y + 50);
  }

  std::shared_ptr<NineSlice> ofItem(int id) {
    const auto known = itemProfile(id);
    // An unknown id still gets a card, made from an empty profile.
    const ItemProfile item = known ? *known : ItemProfile();
    const double bottom = beginText();
    if (item.isGear()) {
      // What is added first stands lowest, so the description comes below the attributes. The
      // extra gap makes 20 between them and is left out when there is no description.
      if (addParagraph(item.description)) y += gap;
      std::string lines;
      // The line break goes before each line but the first, so none is left hanging at the end.
      // Without attributes the text stays empty and addText() skips it.
      for (const std::string& line : getAttDesc(id)) lines += (lines.empty() ? "" : "\n") + line;
      addText(lines);
    } else {
      if (addParagraph(item.comment)) y += gap;
      addParagraph(item.description);
    }
    endText(bottom);

    addHeadIcon(createIcon(id, 40));
    addItemName(item);
    // The price comes before the level because its left edge limits the level's width: if it
    // begins at 220, the label gets 220 - 5 - 70 = 145.
    const double priceLeft = addPrice(item.buyPrice);
    if (item.category != ItemCategory::CONSUMABLES) {
      // A requirement below 1 is shown as level 1.
      const int level = std::max(item.levelRequirement, 1);
      auto label = addLabel(T(LSTR("READEQUIP.REQUIRED_LEVEL_"), level), 15, {headX, y + levelLineY});
      shrinkNodeToWidth(label, priceLeft - 5 - headX);
    }
    return finish(y + 50);
  }

 private:
  void place(const NodePtr& node, Point position) {
    // Anchored at the middle of the left edge, so that pieces of different heights line up in a
    // row.
    node->setAnchor(0, 0.5);
    node->setPosition(position);
    board->addChild(node, 1);
  }

  std::shared_ptr<Label> addLabel(const std::string& text, double size, Point position) {
    auto label = textLabel(text, size);
    place(label, position);
    return label;
  }

  void addPostscript(const std::string& text) {
    if (text.empty()) return;
    auto label = textLabel(text, 16);
    label->setDimensions({width - 2 * margin, 0});
    setLabelShadow(label, {0, 0, 0}, {0, 2});
    label->setAnchor(0, 0);
    label->setPosition(margin, 10);
    board->addChild(label, 1);
    // The label starts at 10, not at `y`. With a base height of 0 and a label of 40 its top is at
    // 50 and `y` becomes 30; the 30 of beginText() then puts the next text at 60, which leaves 10
    // between.
    y += label->contentSize().height - 10;
  }

  // Adds a text and a gap above it; false when there is none.
  bool addText(const std::string& text) {
    if (text.empty()) return false;
    auto label = textLabel(text, 16);
    label->setDimensions({width - 2 * margin, 0});
    label->setAnchor(0, 0);
    label->setPosition(margin, y);
    board->addChild(label, 1);
    // The height is read after the width was set, because wrapping decides it.
    y += label->contentSize().height + gap;
    return true;
  }
  bool addParagraph(const std::string& key) { return addText(LSTR(key)); }

  // Raises `y` and answers the new value, which endText() needs to tell how much text was added.
  double beginText() { return y += 30; }

  void endText(double bottom) {
    // No text was added, so there is nothing to put a backing behind.
    if (y <= bottom) return;
    auto backing = createSprite(art + "tip_detail_bg.png");
    backing->setAnchor(0, 0);
    // Inside the rim of the board.
    backing->setPosition(4, bottom - 5);
    // A text of 40 has raised `y` by 50. The backing begins 5 below the text, so it also ends 5
    // above it.
    fixNodeSize(backing, {width - 8, y - bottom});
    // Added after the text but without its z of 1, so it lies behind.
    board->addChild(backing);
  }

  void addHeadIcon(const NodePtr& icon) {
    icon->setAnchor(0, 0);
    icon->setPosition(margin, y);
    board->addChild(icon, 1);
  }

  void addItemName(const ItemProfile& item) {
    auto name = addLabel(LSTR(item.name), 15, {headX, y + nameLineY});
    double room = 160;
    std::vector<std::shared_ptr<Label>> rest;
    if (std::optional<Fraction> fraction = fractionOf(item.id)) {
      rest = {textLabel("(", 15), textLabel(formatNumWithComma(fraction->amount), 15),
              textLabel(T("/%d)", fraction->need), 15)};
      // Starts with the 5 that separate the name from the bracket.
      double restWidth = 5;
      for (const auto& label : rest) {
        setLabelColor(label, quiet);
        restWidth += label->contentSize().width;
      }
      // Only the held amount changes colour, not the bracket or the needed number.
      if (fraction->amount < fraction->need) setLabelColor(rest[1], lacking);
      // On a card 300 wide with 65 for the rest, the name gets 300 - 20 - 70 - 65 = 145 instead of
      // 160.
      room = std::min(room, width - margin - headX - restWidth);
    }
    // Shrunk before the rest is placed, as the bracket is put at the name's right end.
    shrinkNodeToWidth(name, room);
    NodePtr before = name;
    for (const auto& label : rest) {
      place(label, getRightSidePos(before, before == name ? 5 : 0));
      before = label;
    }
  }

  // Answers where it begins.
  double addPrice(double price) {
    // Part of a coin is not shown: 99.9 reads 99.
    auto label = textLabel(formatNumWithComma(std::floor(price)), 15);
    label->setAnchor(1, 0.5);
    label->setPosition(width - margin, y + levelLineY);
    board->addChild(label, 1);
    auto coin = createSprite(art + "goldicon_small.png");
    coin->setScale(0.5);
    board->addChild(coin, 1);
    left2(coin, label, 5);
    // The coin stands left of the number, so its edge is where the whole price begins.
    return getLeftSidePos(coin).x;
  }

  std::shared_ptr<NineSlice> finish(double height) {
    board->setContentSize({width, height});
    return board;
  }

  const DetailInfo info;
  const double width;
  std::shared_ptr<NineSlice> board;
  double y = 0;  // the top of what stands already
};

}  // namespace

std::shared_ptr<NineSlice> getDetailCard(const Value& id, const DetailInfo& info,
                                         const DetailConfig& config) {
  DetailCard card(info, config);
  // A text stands for a currency or a random soul stone, a number for a unit or an item. `isUnit`
  // makes a number a unit even if its type is not "hero".
  if (id.isText()) return card.ofText(id.text());
  const int number = id.integer();
  return info.isUnit || itemType(number) == "hero" ? card.ofUnit(number) : card.ofItem(number);
}

}  // namespace qv::readequip
