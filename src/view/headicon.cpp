/*
 * Builds the heads of players and heroes, and the icon and name tag of a treasure, from sprites,
 * labels and table lookups. `getHeadIcon` cuts one picture to the mask; `getTeamHead` and
 * `getHeroIconByID` add a frame, and `getWholeHeadIcon` sets a name and a level beside the latter.
 * An unknown id passes up through these steps as an empty result, which callers must check for.
 */
#include "view/headicon.h"

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/text.h"
#include "player/account.h"
#include "player/player.h"
#include "tables/treasures.h"
#include "view/placement.h"

namespace qv {

namespace {

constexpr double usualLength = 70;

std::string avatarPicture(int id) {
  return lookupDataTable("Avatar", "Picture", id).text();
}

// Shows nothing itself; its size gives the parts added to it a box to be placed in.
std::shared_ptr<Sprite> emptySprite(Size size) {
  auto sprite = make<Sprite>();
  sprite->setContentSize(size);
  return sprite;
}

void addAt(const NodePtr& parent, const NodePtr& child, Point position) {
  child->setPosition(position);
  parent->addChild(child);
}

// Scales the node so that the picture in it shows so wide.
void scaleToPicture(const NodePtr& node, const NodePtr& picture, double length) {
  // A picture 140 wide that should show 70 wide gives a scale of 0.5. A width of 0 leaves the
  // scale alone, which avoids dividing by it.
  double width = picture->contentSize().width;
  if (width > 0) node->setScale(length / width);
}

// What a treasure yields.
std::string producePicture(const std::string& kind) {
  if (kind == "Diamond") return "UI/alpha/HVGA/chat/chat_icon_treasure_diamond.png";
  if (kind == "Gold") return "UI/alpha/HVGA/chat/chat_icon_treasure_gold.png";
  if (kind == "Item") return "UI/alpha/HVGA/chat/chat_icon_treasure_exp.png";
  return "";
}

}  // namespace

ClippedPicture getHeadIcon(const HeadIcon& description) {
  std::string path = description.res;
  // An avatar goes before a picture, and the player's own head comes only when neither is given.
  // An unknown avatar ends here and does not fall back to the player's own.
  if (description.id) {
    path = avatarPicture(*description.id);
    if (path.empty()) return {};
  } else if (path.empty()) {
    path = getHeadIconRes(player);
  }
  ClippedPicture head = createClippingNode(path, "UI/alpha/HVGA/main_head_mask.png", 0.5, {-10, -10});
  scaleToPicture(head.node, head.picture, description.length > 0 ? description.length : usualLength);
  return head;
}

std::shared_ptr<Sprite> getTeamHead(const HeadIcon& description) {
  // The length is not passed on: the head inside keeps the usual width, and a wanted length scales
  // the whole node, so that head and frame change together.
  ClippedPicture head = getHeadIcon({description.id, description.res});
  if (!head.picture) return nullptr;
  auto node = emptySprite(head.picture->contentSize());
  const Point center = getCenterPos(node) + Point{13, -1};
  addAt(node, head.node, center);
  addAt(node, createSprite("UI/alpha/HVGA/main_head_frame_gold.png"), center);
  if (description.length > 0) scaleToPicture(node, head.picture, description.length);
  return node;
}

LevelIcon getLevelIcon(int level, bool vip) {
  auto background = createSprite(vip ? "UI/alpha/HVGA/pvp/main_head_level_bg_gold.png"
                                     : "UI/alpha/HVGA/pvp/main_head_level_bg_silver.png");
  LevelIcon icon{emptySprite(background->contentSize()), createLabelTTF(std::to_string(level), 20)};
  Point center = getCenterPos(icon.node);
  addAt(icon.node, background, center);
  addAt(icon.node, icon.label, center + Point{0, 1});
  setLabelColor(icon.label, {255, 255, 228});
  constexpr double numberWidth = 0.68;  // of the disc, so that two digits stay within its edge
  // On a disc 50 wide the number may take 34.
  shrinkNodeToWidth(icon.label, numberWidth * background->contentSize().width);
  return icon;
}

// With `hid` given, the avatar's `id` is not looked at, even when the hero is unknown.
FramedHead getHeroIconByID(const HeroOrAvatar& description) {
  std::string picture = description.hid ? lookupDataTable("Unit", "Portrait", *description.hid).text()
                                        : avatarPicture(description.id);
  if (picture.empty()) return {};
  FramedHead head{emptySprite({80, 80}),
                  createSprite(description.vip ? "UI/alpha/HVGA/main_head_frame_gold.png"
                                               : "UI/alpha/HVGA/main_head_frame_silver.png")};
  constexpr Point center{55, 38};
  // The picture goes on as `res` without an id, so the avatar table is not asked again.
  addAt(head.node, getHeadIcon({std::nullopt, picture, description.length}).node, center);
  addAt(head.node, head.frame, center);
  return head;
}

NodePtr getWholeHeadIcon(const WholeHeadIcon& description) {
  auto head = getHeroIconByID(description).node;
  if (!head) return nullptr;
  auto node = make<Node>();
  head->setScale(description.scale);
  node->addChild(head);
  // The head is 80 wide, so the edge lies 40 to the right of its position and 2 up. With the usual
  // offset of 28 the name begins 68 to the right.
  Point edge = head->position() + Point{head->contentSize().width / 2, 2};

  if (description.name) {
    auto plate = createSprite("UI/alpha/HVGA/pvp/pvp_rank_name_bg.png");
    plate->setAnchor(0, 0.5);
    addAt(node, plate, edge + Point{8, 0});
    // When no label comes back for the style, the plate stays without a name.
    if (auto name = createLabelWithFontInfo(*description.name, description.namefont)) {
      name->setAnchor(0, 0.5);
      addAt(node, name, edge + Point{description.nameposition, 0});
      if (description.nameWidth > 0) shrinkNodeToWidth(name, description.nameWidth);
    }
  }
  if (description.level) {
    addAt(node, getLevelIcon(*description.level, description.vip).node,
          edge + Point{description.levelposition, 0});
  }
  return node;
}

// A profile whose id is 0 stands for an unknown kind.
std::shared_ptr<Sprite> getProduceIcon(int typeId) {
  const auto kind = treasureProfile(typeId);
  return kind->id ? createSprite(producePicture(kind->yield)) : nullptr;
}

std::shared_ptr<Sprite> getExcavateNameTag(int typeId) {
  const auto kind = treasureProfile(typeId);
  if (!kind->id) return nullptr;
  auto text = [](const std::string& content) {
    auto label = createttf(content, 20);
    setLabelColor(label, {255, 255, 102});
    return label;
  };
  // The closing bracket is part of the name's label, so the picture stands inside the brackets
  // before the name, and the number of players follows outside them.
  return horizontalArrange({{text("【")},
                            {getProduceIcon(typeId)},
                            {text(LSTR(kind->name) + "】")},
                            {text(T(LSTR("RESOURCE_MANAGER.HUMAN_BEINGS"), kind->places)), 6}});
}

}  // namespace qv
