/*
 * Shows one item at a time on a board that slides out to the side, and crafts it. showItem
 * rebuilds the tree for an item and lets craftPlan decide between parts and ways. A tap on a part
 * lengthens the trail and backTo shortens it, and both end in showItem. A craft goes from
 * clickMainButton through craftEquip, askToPay and upCraft to onCraftReply, playCraftEffect and
 * finishCraft. Meanwhile `crafting` holds its own copy of the plan, because the player may move on
 * to another item.
 */
#include "screens/items/recipeside.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "core/writing.h"
#include "engine/director.h"
#include "net/request.h"
#include "net/requestdata.h"
#include "player/itemsources.h"
#include "player/readequip.h"
#include "screens/items/composewindow.h"
#include "screens/items/craftpanel.h"
#include "ui/draglist.h"
#include "ui/followplayer.h"
#include "ui/handydialog.h"
#include "ui/payment.h"
#include "ui/report.h"
#include "ui/textbutton.h"
#include "ui/toast.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr Point middle{398, 242}, aside{548, 242};
constexpr Size recipeBoardSize = ItemBoard::size;
constexpr double recipeCentre = recipeBoardSize.width / 2;

constexpr double trailWidth = 265, firstStep = 55, stepGap = 58;
constexpr double partGap = 58, partLength = 45, productLength = 60;
constexpr Point recipeProductPlace{recipeCentre, 232};
constexpr double partHeight = 145, wayGap = 50;
constexpr Point recipeButtonPlace{recipeCentre, 34};

}  // namespace

RecipeSide::RecipeSide(CraftPanel& panel) : panel(panel), board(createSprite(art + "equip_detail_bg.png")) {
  board->setPosition(middle);
  panel.container->addChild(board, 1);
  // The list of the trail has to exist before addStep puts the first icon on it.
  createTrail();
  showItem(panel.info.item, true);
  followPlayer(board, lifetime.guard([this] { colorCost(); }));
  addStep(panel.info.item);
  // It comes from behind the item's board, and lies above it then.
  board->run(engine::sequence({engine::easeElasticOut(engine::moveTo(slideTime, aside), 5),
                               engine::call(lifetime.guard([this] { board->setZ(3); }))}));
}

void RecipeSide::slideBack() {
  // Stopping the actions also drops the call that would still raise the board to z 3, and a
  // finishCraft that playCraftEffect has left waiting on the board.
  board->stopAllActions();
  board->setZ(0);
  board->run(engine::sequence({engine::easeOut(engine::moveTo(slideTime, middle), 5), engine::removeSelf()}));
}

// --- the trail ---

void RecipeSide::createTrail() {
  DragListInfo info{.cliprect = {10, 300, trailWidth, 66}, .noshade = true};
  // Steps count from 1 here, so that 0 can mean that no icon was touched. The trail itself counts
  // from 0.
  const auto stepAt = [this](Point point) {
    for (size_t i = 0; i < trail.size(); ++i) {
      if (containsPoint(trail[i].icon, point)) return static_cast<int>(i) + 1;
    }
    return 0;
  };
  const auto scale = [this](int step, double factor) {
    if (step > 0 && step <= static_cast<int>(trail.size())) {
      // The scale is worked out from smallLength each time and not from the present scale, so
      // repeated presses don't shrink the icon further.
      trail[step - 1].icon->setScale(readequip::smallLength / trail[step - 1].icon->contentSize().width *
                                     factor);
    }
  };
  // The board outlives this side while it slides away.
  info.hooks.doPressIn = lifetime.guard([stepAt, scale](Point point) {
    const int step = stepAt(point);
    scale(step, 0.95);
    return step;
  });
  info.hooks.cancelPressIn = lifetime.guard([scale](Point, int step) { scale(step, 1); });
  info.hooks.doClickIn = lifetime.guard([this](Point, int step) {
    // The trail may have become shorter between the press and the click, so the step is checked
    // again. A press beside the icons arrives as 0 and ends here too.
    if (step < 1 || step > static_cast<int>(trail.size())) return;
    report("equipcraft", "clickHistoryNode");
    backTo(step - 1);
  });
  trailList = DragList::create(info, board, 5);
  cursor = createSprite(art + "equip_craft_cursor.png");
  trailList->addItem(cursor, Point{firstStep, 306});
}

// Adds the icon at the end of the trail, but leaves the tree alone: the caller shows the item
// itself.
void RecipeSide::addStep(int item) {
  Step step{item, readequip::createIcon(item, readequip::smallLength), nullptr};
  // The size before the push is the index of the new step. The third one stands at 55 + 58 * 2 =
  // 171, and its arrow half a gap before it, at 142.
  const double x = firstStep + stepGap * trail.size();
  step.icon->setOpacity(0);
  step.icon->run(engine::fadeIn(0.5));
  trailList->addItem(step.icon, Point{x, 336});
  if (!trail.empty()) {
    step.arrow = createSprite(art + "equip_craft_arrow.png");
    trailList->addItem(step.arrow, Point{x - stepGap / 2, 336});
  }
  trail.push_back(std::move(step));
  moveTrail();
}

// `step` counts from 0 and stays as the last one. At least one step is therefore left, which
// moveTrail and trail.back() rely on. For the step that is last already nothing is removed, and
// its item is only shown again.
void RecipeSide::backTo(size_t step) {
  while (trail.size() > step + 1) {
    trail.back().icon->removeFromParent();
    if (trail.back().arrow) trail.back().arrow->removeFromParent();
    trail.pop_back();
  }
  moveTrail();
  showItem(trail.back().item);
}

// The end of the trail stays in sight.
void RecipeSide::moveTrail() {
  // Needs a trail that isn't empty, since the size is unsigned and 0 - 1 would wrap. Four steps
  // give a width of 259, which fits into 265, so the list stays at 0. Five give 317, and the list
  // moves to -52.
  const double last = firstStep + stepGap * (trail.size() - 1);
  cursor->setPosition(last, 306);
  const double width = last + 30;
  trailList->initListWidth(width, false);
  trailList->listLayer->run(
      engine::easeBackOut(engine::moveTo(slideTime, {std::min(0.0, trailWidth - width), 0})));
}

// --- one item ---

void RecipeSide::showItem(int item, bool skipAnim) {
  // With animation the old tree fades out under the new one, so two trees are on the board for a
  // moment. Without it the old one has to go at once.
  if (tree && skipAnim) tree->removeFromParent();
  if (tree && !skipAnim) tree->run(engine::sequence({engine::fadeOut(0.1), engine::removeSelf()}));
  tree = make<Node>();
  // Its button looks like that of the last item, but makes another one. A hero's slot needs no second.
  const int owned = panel.info.slot ? player.getEquipAmount(item) : 0;
  tree->setName("recipe" + std::to_string(item) + "/" + std::to_string(owned));
  tree->setCascadeOpacity(true);
  board->addChild(tree, 2);
  if (!skipAnim) {
    tree->setOpacity(0);
    tree->run(engine::fadeIn(0.3));
  }
  shown = item;
  plan = craftPlan(player, item);
  // These all point into the old tree. They are emptied before the new one is filled, so that
  // colorCost, which may be called at any change of the player, finds either the present label or
  // none.
  parts.clear();
  ways.clear();
  cost = nullptr;
  prompt = nullptr;

  auto profile = itemProfile(item);
  shrinkNodeToWidth(addText(tree, profile ? T(LSTR(profile->name)) : "", {recipeCentre, 284},
                            {.size = 20, .color = cream, .anchor = middleAnchor, .z = 1}),
                    220);
  auto icon = readequip::createIcon(item, productLength);
  icon->setPosition(recipeProductPlace);
  tree->addChild(icon, 1);
  product = icon;
  // An item without a plan can't be crafted, so the stages where it drops take the place of the
  // parts.
  if (plan) {
    showParts();
  } else {
    showWays();
  }
}

void RecipeSide::showParts() {
  // Centres the row: three parts stand 58 left of the centre, on it, and 58 right of it.
  const double left = recipeCentre - partGap * (plan->parts.size() - 1) / 2.0;
  // The picture has at most four branches; five parts or more take that of four.
  const size_t branches = std::min<size_t>(plan->parts.size(), 4);
  addPicture(tree, art + "equip_craft_branch_" + std::to_string(branches) + ".png", {recipeCentre, 184});
  for (size_t i = 0; i < plan->parts.size(); ++i) addPart(plan->parts[i], {left + partGap * i, partHeight});

  addText(tree, T(LSTR("EQUIPCRAFT.SYNTHESIS_COST_")), {recipeCentre - 20, 80},
          {.color = cream, .anchor = {1, 0.5}, .z = 1});
  addPicture(tree, art + "goldicon_small.png", {recipeCentre - 4, 80}, 1);
  cost = addText(tree, formatNumWithComma(plan->expense), {recipeCentre + 12, 80}, {.z = 1});
  colorCost();
  addMainButton("EQUIPCRAFT.SYNTHESIS");
}

void RecipeSide::colorCost() {
  // Without a plan there is no cost label, and the call does nothing. This lets followPlayer call
  // it whatever is shown.
  if (cost && plan) setLabelColor(cost, plan->expense > player.money() ? red : cream);
}

void RecipeSide::addPart(const CraftPart& part, Point place) {
  auto icon = readequip::createIcon(part.id, partLength);
  icon->setPosition(place);
  tree->addChild(icon, 1);
  // Kept in the order of plan->parts, because createNeedCraftPrompt and playCraftEffect use one
  // index for both.
  parts.push_back(icon);
  auto owned = addText(tree, formatNumWithComma(part.owned), {},
                       {.size = 15, .color = part.isShort() ? red : cream, .z = 1});
  auto need = addText(tree, "/" + std::to_string(part.need), {}, {.size = 15, .color = cream, .z = 1});
  // The two stand side by side under the middle of the icon.
  const double width = owned->contentSize().width, whole = width + need->contentSize().width;
  owned->setPosition(place.x - whole / 2, place.y - 34);
  need->setPosition(place.x - whole / 2 + width, place.y - 34);

  panel.ui.set("part" + std::to_string(parts.size()), icon);
  // The id is copied: `part` lies within the plan, which showItem replaces.
  panel.onTap("part" + std::to_string(parts.size()), lifetime.guard([this, id = part.id] {
    report("equipcraft", "clickTreeNode");
    addStep(id);
    // Both scales start from that of the icon, which createIcon has already fitted to partLength;
    // a plain 1 would change its size.
    showItem(id);
  }),
              {.button = icon, .pressScale = icon->scale() * 0.95, .normalScale = icon->scale()});
}

void RecipeSide::showWays() {
  // The product shrinks from 60 to 36 and moves into the corner, to leave the middle to the
  // stages.
  product->setScale(product->scale() * 0.6);
  product->setPosition(44, 252);
  addText(tree, T(LSTR("EQUIPCRAFT.WAY_TO_GET_")), {72, 252}, {.color = cream, .z = 1});
  double y = 206;
  for (int stage : getItemSources(shown)) {
    SourceBoard way = createSourceBoard(stage);
    way.node->setPosition(recipeCentre, y);
    tree->addChild(way.node, 1);
    panel.ui.set("way" + std::to_string(ways.size() + 1), way.node);
    panel.onTap("way" + std::to_string(ways.size()), [stage] { openSource(stage); },
                {.button = way.node, .pressScale = 0.95});
    ways.push_back(std::move(way));
    y -= wayGap;
  }
  addMainButton("EQUIPCRAFT.RETURN");
}

// The button has the same name whether it crafts or returns. What a tap does is decided in
// clickMainButton by the plan at that moment, not by the caption.
void RecipeSide::addMainButton(const char* caption) {
  const TextButton button = addTextButton(tree, T(LSTR(caption)), recipeButtonPlace, {150, 46}, 2);
  panel.ui.set("craft", button.normal);
  panel.onTap("craft", lifetime.guard([this] { clickMainButton(); }),
              {.button = button.normal, .press = button.press, .clickInterval = 0.2});
}

void RecipeSide::clickMainButton() {
  report("equipcraft", "clickCraftButton");
  if (plan) return craftEquip();
  // From the third step this goes to index 3 - 2 = 1, the second. On the first step there is
  // nothing to go back to, and the panel closes.
  if (trail.size() > 1) return backTo(trail.size() - 2);
  panel.closeCraftPanel();
}

// --- crafting ---

void RecipeSide::craftEquip() {
  // From the request until the end of the animation a further tap must not craft again.
  if (crafting) return;
  // Missing parts are dealt with before the price, so the player isn't asked to pay for a craft
  // that can't be made.
  if (plan->isShort()) {
    report("equipcraft", "clickCraftButtonDisenabled");
    return createNeedCraftPrompt();
  }
  // The price holds only for the item that was tapped. Once another item is shown or a craft is
  // under way it is nullopt, so the old amount can't be paid for a different plan.
  const auto price = [this, item = plan->product] {
    return plan && plan->product == item && !crafting ? std::optional(plan->expense) : std::nullopt;
  };
  const auto refuse = [] {
    report("equipcraft", "clickCraftButtonDisenabled");
    showHandyDialog(HandyDialog::useMidas);
  };
  askToPay({.price = lifetime.guard(price),
            .pay = lifetime.guard([this](int) { upCraft(); }),
            .coin = "gold",
            .tellTooPoor = refuse});
}

void RecipeSide::createNeedCraftPrompt() {
  const std::optional<size_t> part = craftableFirst(player, *plan);
  // No missing part can be crafted first, so there is no icon to point at and a toast must do.
  if (!part) return showToast(T(LSTR("EQUIPCRAFT.NO_SUITABLE_MATERIAL_GO_TO_COLLECT_SOME")));
  // A bubble that has removed itself has no parent any more, so the pointer alone doesn't tell
  // whether one is still in sight.
  if (prompt && prompt->parent()) return;
  const NodePtr& icon = parts[*part];
  auto bubble = createScale9Sprite(art + "main_vit_tips.png", Rect{17, 17, 46, 15});
  auto words = addText(bubble, T(LSTR("EQUIPCRAFT.THIS_PIECE_OF_EQUIPMENT_NEED_TO_BE_SYNTHESIZED_FIRST")), {},
                       {.size = 18, .color = cream, .anchor = middleAnchor});
  shrinkNodeToWidth(words, 230);
  bubble->setContentSize({words->contentSize().width + 20, 40});
  words->setPosition(getCenterPos(bubble));
  bubble->setPosition(icon->position() + Point{0, 50});
  bubble->setCascadeOpacity(true);
  bubble->setName("prompt");
  bubble->run(engine::sequence({engine::delay(1), engine::fadeOut(0.5), engine::removeSelf()}));
  tree->addChild(bubble, 10);
  prompt = bubble;
  // The words are wider than a part, so the part itself says that it is meant.
  const double size = icon->scaleX();
  icon->run(engine::sequence({engine::scaleTo(0.15, size * 1.2), engine::scaleTo(0.15, size),
                              engine::scaleTo(0.15, size * 1.2), engine::scaleTo(0.15, size)}));
}

void RecipeSide::upCraft() {
  // Set before anything is sent, so that craftEquip refuses from now on.
  crafting = plan;
  const int item = plan->product;
  // The hero's page hears of the item also when the panel was closed meanwhile.
  const auto tellPage = [life = lifetime.watch(), callback = panel.info.callback](const Reply& reply) {
    if (reply.success && life.expired() && callback) callback(false);
  };
  Request request{.owner = lifetime,
                  .apply = tellPage,
                  .handler = [this](const Reply& reply) { onCraftReply(reply.success); },
                  .ended =
                      [this](bool answered) {
                        // Without an answer neither onCraftReply nor finishCraft will run, so the
                        // craft is released here; otherwise the button would stay dead. With an
                        // answer those two release it, after the animation if it succeeded.
                        if (!answered) crafting.reset();
                      },
                  .pays = true};
  if (plan->ofFragments) {
    // Fragments go through their own request, and their plan is found by the id of the first part.
    return composeFragments(*composePlan(player, plan->parts.front().id), std::move(request));
  }
  // The message names only the product. What the craft uses up, parts and money, goes along in the
  // data of the request.
  EquipCraft craft{item, {}, plan->expense};
  for (const CraftPart& part : plan->parts) craft.components.push_back({part.id, part.need});
  Message message = upmsg("equip_synthesis");
  message["_equip_id"] = item;
  request.data = std::move(craft);
  send(std::move(message), "equip_synthesis", std::move(request));
}

void RecipeSide::onCraftReply(bool success) {
  if (success) return playCraftEffect();
  report("equipcraft", "craftFailed");
  showToast(T(LSTR("EQUIPCRAFT.SYNTHESIS_FAILURE")));
  crafting.reset();
}

void RecipeSide::playCraftEffect() {
  // The player may be looking at another item by now; then there is nothing to fly.
  if (shown == crafting->product) {
    for (size_t i = 0; i < parts.size(); ++i) {
      // Five copies at most, however many are needed. For a need of 8 they start 0.05 seconds
      // apart; the last leaves at 0.2 and arrives at 0.6, just when finishCraft is due.
      for (int copy = 0; copy < std::min(plan->parts[i].need, 5); ++copy) {
        auto icon = readequip::createIcon(plan->parts[i].id, readequip::smallLength);
        icon->setPosition(parts[i]->position());
        icon->setCascadeOpacity(true);
        icon->run(engine::sequence({engine::delay(0.05 * copy),
                                    engine::easeOut(engine::moveTo(0.4, product->position()), 2.5),
                                    engine::fadeOut(0.2), engine::removeSelf()}));
        tree->addChild(icon, 6);
      }
    }
    for (const char* name : {"eff_UI_craft_below", "eff_UI_craft_above"}) {
      auto effect = createFcaNode(name);
      effect->setPosition(recipeProductPlace);
      // One effect lies below the product, which has z 1, the other above the flying icons, which
      // have z 6.
      tree->addChild(effect, name == std::string("eff_UI_craft_below") ? 0 : 7);
      panel.addFcaOnce(effect);
    }
  }
  // The wait runs on the board and not on the tree, because the tree goes when the player turns to
  // another item, and the craft must still be finished.
  board->run(engine::sequence({engine::delay(0.6), engine::call(lifetime.guard([this] { finishCraft(); }))}));
}

void RecipeSide::finishCraft() {
  // Read before the reset, which empties the plan.
  const int made = crafting->product;
  crafting.reset();
  const bool isOwnItem = made == panel.info.item;
  if (isOwnItem) panel.refreshReplyData();
  // Shows again whichever item is on the board now, made or not, so that its counts and cost are
  // those after the craft.
  showItem(shown, true);
  if (panel.info.slot || !isOwnItem) {
    report("equipcraft", "craftSuccess");
    showToast(T(LSTR("EQUIPCRAFT.SYNTHESIS_SUCCESS")));
  }
  if (!panel.info.slot) return;
  if (isOwnItem) panel.showWearHint();
  // A part that was made leads back to the item that needs it: after crafting the third step the
  // second is shown.
  if (trail.size() > 1) backTo(trail.size() - 2);
}

}  // namespace qv::ui
