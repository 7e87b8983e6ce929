/*
 * Puts together the player's head, name plate, VIP badge and level from node lists and sprites,
 * and keeps them in step with the player. The members hold the figures as last drawn, and `update`
 * compares them with the player and redraws just the part that differs. A new avatar goes through
 * `refresh`, which takes head and plate down and builds them again. Nodes are found by name in
 * `ui`, which the constructor has to fill first.
 */
#include "screens/frame/headblock.h"

#include "player/account.h"
#include "screens/frame/framework.h"
#include "screens/frame/uires.h"
#include "ui/layout/readnode.h"
#include "ui/openscreen.h"
#include "view/headicon.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr int headPriority = -16;
constexpr double nameWidth = 110;
constexpr double roomBeside = 10;    // between the head and the player's gold
constexpr double frameScale = 0.92;  // as large as the corner of the screen allows

}  // namespace

HeadBlock::HeadBlock(Framework& frame)
    : frame(frame),
      playerName(getName(player)),
      avatarid(getAvatar(player)),
      vip(player.vipLevel()),
      playerLevel(player.getLevel()) {
  auto block = make<Node>();
  block->setContentSize({137, 105});
  block->setAnchor(0.5, 0.5);
  keepAtEdges(block, [](const DisplayVertex& edges) {
    return uires::head_bg + Point{edges.left, -edges.bottom};
  });
  frame.frameworkLayer->addChild(block, 10);
  ui.set("block", block);
  NodeReader(block, &ui).addNode(nodeList("frame", "head"));
  // In a narrow window the figures come too close, and it finds its place below the name.
  keepAtEdges(ui["vip_bg"], [beside = ui["vip_bg"]->position()](const DisplayVertex& edges) {
    // A left edge at 0 keeps the listed place and one at 40 gives (68, -20). The listed place is
    // captured beforehand, since it could not be read back once the badge has moved.
    return edges.left < roomBeside ? beside : Point{68, -20};
  });

  NodeReader(frame.frameworkLayer, &ui).addNode(nodeList("frame", "chatentrance"));
  keepAtEdges(ui["chat"], [](const DisplayVertex& edges) {
    return Point{edges.left + 36, edges.bottom + 36};
  });
  frame.onTap(ui, {"chat", headPriority}, [] { openScreen("chat"); });
  refresh();
  refreshHeadVip();
  refreshHeadLevel();
}

void HeadBlock::refresh() {
  // The label "name" is not in the list, because it is a child of the plate and goes with it.
  for (const char* name : {"head", "head_bg", "head_frame", "snow", "name_bg"}) {
    if (NodePtr node = ui[name]) node->removeFromParent();
  }
  addHead();
  addName();
}

void HeadBlock::addHead() {
  const std::string metal = player.vipLevel() > 0 ? "gold" : "silver";
  auto add = [&](const char* name, const NodePtr& node, double z, Point offset = {}) {
    node->setPosition(uires::head_icon_pos + offset);
    ui["block"]->addChild(node, z);
    ui.set(name, node);
  };
  add("head_bg", createSprite(art + "main_head_bg_" + metal + ".png"), 4);
  add("head_frame", createSprite(art + "main_head_frame_" + metal + ".png"), 6);
  add("snow", createSprite(art + "activity/ChristmasActivities/Snow_8.png"), 6, {0, 39});
  ui["snow"]->setScale(0.6);
  for (const char* name : {"head_bg", "head_frame"}) ui[name]->setScale(frameScale);
  auto avatar = getHeadIcon();
  // Without an avatar the backdrop, frame and snow still stand, but no tap is registered for the
  // head here.
  if (!avatar.node) return;
  add("head", avatar.node, 5);
  // Registered at each redraw, because the picture that shrinks under the finger is a new node.
  frame.onTap({"head_button", headPriority}, [] { openScreen("configure"); },
              {.button = avatar.picture, .pressScale = 0.95});
}

void HeadBlock::addName() {
  // The plate goes by the stored `vip`, while `addHead` asks the player directly.
  auto plate = createSprite(art + (vip > 0 ? "main_head_name_bg_gold.png" : "main_head_name_bg_silver.png"));
  plate->setPosition(68, 6);
  auto label = createttf("", 16);
  label->setPosition(getCenterPos(plate));
  plate->addChild(label);
  ui["block"]->addChild(plate, 7);
  ui.set("name_bg", plate);
  ui.set("name", label);
  refreshHeadName();
}

void HeadBlock::refreshHeadVip() {
  // At level 0 the badge is hidden, though its label is still set.
  ui["vip_bg"]->setVisible(vip > 0);
  setString(ui.get<Label>("vip_label"), std::to_string(vip));
}

void HeadBlock::refreshHeadName() {
  ui["name_bg"]->setVisible(!playerName.empty());
  auto label = ui.get<Label>("name");
  // Back to full size first, or a short name would keep the scale to which a long one was shrunk.
  label->setScale(1);
  setString(label, playerName);
  shrinkNodeToWidth(label, nameWidth);
}

void HeadBlock::refreshHeadLevel() {
  setString(ui.get<Label>("level"), std::to_string(playerLevel));
}

void HeadBlock::update() {
  // Stores the new value and tells whether the old one differed: with 3 stored and 4 now,
  // `exchange` hands back 3 and the result is true. The avatar is compared last, so that `refresh`
  // draws the plate with a `vip` and a name that are already current.
  const auto changes = [](auto& shown, const auto& now) { return std::exchange(shown, now) != now; };
  if (changes(vip, player.vipLevel())) refreshHeadVip();
  if (changes(playerName, getName(player))) refreshHeadName();
  if (changes(playerLevel, player.getLevel())) refreshHeadLevel();
  // The metal of frame and plate follows the VIP level when they are drawn anew.
  if (changes(avatarid, getAvatar(player))) refresh();
}

}  // namespace qv::ui
