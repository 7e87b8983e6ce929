/*
 * Lets the player feed materials to the item in one slot of a hero and see the gain before paying.
 * show() sets hero and slot and builds the bar and the paying column anew; a tap on the area opens
 * the pack, whose entries come from the batch. Icons and entries share one index. A click changes
 * the batch, and icon, cost and bar are then drawn from it. Both ways of paying end in
 * sendUpgrade(), and onReply() spends the materials and shows the new state. followItem() keeps
 * the panel in step with other changes of the player.
 */
#include "screens/items/enchantpanel.h"

#include <algorithm>
#include <cmath>

#include "core/localstring.h"
#include "core/text.h"
#include "core/writing.h"
#include "net/request.h"
#include "net/requestdata.h"
#include "player/playerlimit.h"
#include "tables/attributetexts.h"
#include "ui/draglist.h"
#include "ui/followplayer.h"
#include "ui/guide.h"
#include "ui/handydialog.h"
#include "ui/payment.h"
#include "ui/report.h"
#include "ui/textbutton.h"
#include "ui/toast.h"
#include "ui/viplock.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

// Narrow windows show the screen from 40 to 760.
constexpr Rect areaRect{40, 16, 480, 164};
constexpr double wholeWidth = 720;  // while nothing has to be paid beside it
constexpr Point barMiddle{400, 204};
constexpr double barWidth = 655;
constexpr int enchantColumns = 6;
constexpr double enchantColumnStep = 80, enchantRowStep = 75;
constexpr double iconLength = 60;
constexpr Size minusArea{40, 40};  // more than the picture, but not as far as the next icon
constexpr Point moneyPlace{659, 158}, strenPlace{659, 120}, rmbPlace{659, 80}, fastPlace{659, 42};
constexpr Size enchantButtonSize{200, 42};

constexpr const char* maxedOut = "EQUIPSTRENGTHEN.YOUR_ENCHANTING_LEVEL_HAS_BEEN_MAXED_OUT";

std::string levelNameText(int level) {
  const std::string name = baseres::enhanceLevelName(level);
  return name.empty() ? "" : T(LSTR(name));
}

// An icon with a figure, centred together.
void placePrice(const NodePtr& icon, const std::shared_ptr<Label>& label, Point middle, bool withIcon) {
  icon->setVisible(withIcon);
  // The width is read here, so the text must be set before. A label 60 wide around 659 goes to 669
  // and its icon to 625, as half of the 28 kept for the icon moves the label to the right.
  const double room = withIcon ? 28 : 0, width = label->contentSize().width;
  icon->setPosition(middle.x - width / 2 - 4, middle.y);
  label->setPosition(middle.x + room / 2 - 4, middle.y);
}

}  // namespace

EnchantPanel::EnchantPanel(BaseScene& scene, const NodePtr& parent, TalkBubble& talk)
    : scene(scene), parent(parent), talk(talk) {
  createArea();
  followPlayer(parent, [this] { followItem(); });
}

// The item is drawn anew only if its stored experience differs from what was last drawn, so a
// change of money alone leaves the open pack and the preview as they are. The costs are refreshed
// either way, since their colour depends on the money.
void EnchantPanel::followItem() {
  if (!hero) return;
  refreshFastStrenButton();
  if (exp() != shownExp) showItem();
  refreshStrenCost();
}

void EnchantPanel::show(const HeroPtr& chosen, int number) {
  const bool first = !hero;
  hero = chosen;
  slot = number;
  for (NodePtr* part : {&bar, &payment}) {
    if (*part) (*part)->removeFromParent();
    *part = nullptr;
  }
  // A child of payment, which is gone now; refreshFastStrenButton() tests for null.
  fastGroup = nullptr;
  // A preview still running would go on moving the bar toward the last item's target.
  scene.removeUpdateHandler("refreshExpBar");
  if (!hero) {
    closePack();
    refreshPrompt();
    return;
  }
  batch.setItem(item(), exp());
  createExpBar();
  createStrenButton();
  if (isMaxLevel()) closePack();
  for (size_t entry = 0; entry < icons.size(); ++entry) refreshIcon(entry);
  if (pack) pack->reset();
  if (first) pack = nullptr;
  refreshPrompt();
  refreshStrenCost();
  tellWhetherPayable();
  teach("EEopenMaterial", {.node = prompt, .container = parent});
}

// --- the material area ---

void EnchantPanel::createArea() {
  auto board = createScale9Sprite(art + "tip_detail_bg.png", Rect{10, 10, 40, 40});
  parent->addChild(board, 1);
  area = board;
  prompt = addText(board, "", {areaRect.width / 2, areaRect.height / 2},
                   {.size = 20, .color = cream, .anchor = middleAnchor});
  prompt->setDimensions({areaRect.width - 40, 0});
  scene.onTap({"materialprompt", 1},
              [this] {
                report("equipstrengthen", "createMaterialList");
                createMaterialLayer();
              },
              {.button = board, .pressScale = 0.99, .extraCheckHandler = [this](Point) {
                 // The pack opens only for an item that can still rise, and not a second time over
                 // an open one.
                 return hero && !isMaxLevel() && !pack;
               }});
  refreshPrompt();
}

void EnchantPanel::refreshPrompt() {
  // The left edge stays at 40: a width of 720 puts the middle at 400, one of 480 puts it at 280
  // and leaves the right side to the paying column.
  const double width = hero ? areaRect.width : wholeWidth;
  area->setContentSize({width, areaRect.height});
  area->setPosition(areaRect.x + width / 2, areaRect.y + areaRect.height / 2);
  prompt->setVisible(hero && !pack);
  if (!hero) return;
  setString(prompt, T(LSTR(isMaxLevel() ? maxedOut
                                        : "EQUIPSTRENGTHEN.CLICK_HERE_TO_OPEN_THE_PACK\\N_YOU_CAN_USE_ANY_"
                                          "EQUIPMENT_TO_ENCHANT")));
}

void EnchantPanel::createMaterialLayer() {
  endTeach("EEopenMaterial");
  batch.openPack(player);
  DragListInfo info{.cliprect = {areaRect.x + 6, areaRect.y + 6, areaRect.width - 12, areaRect.height - 12}};
  info.noshade = true;
  info.bar = ScrollBarInfo{.bglen = areaRect.height - 20,
                           .bgpos = {areaRect.x + areaRect.width - 8, areaRect.y + areaRect.height / 2}};
  // The press is kept as the number from pressedAt(). A click counts only if the finger leaves the
  // same target, so sliding from an icon to its minus does nothing.
  info.hooks.doPressIn = [this](Point point) {
    const int pressed = pressedAt(point);
    showPress(pressed, pressedScale);
    return pressed;
  };
  info.hooks.cancelPressIn = [this](Point, int pressed) { showPress(pressed, 1); };
  info.hooks.doClickIn = [this](Point point, int pressed) {
    if (pressedAt(point) == pressed) clickEntry(pressed);
  };
  pack = DragList::create(info, parent, 3);
  pack->setPosition(0, -100);
  pack->run(engine::easeOut(engine::moveTo(0.2, {0, 0})));
  rebuildPack();
  refreshPrompt();
}

void EnchantPanel::closePack() {
  // The row loader stops first, because createRow() adds to the pack. Icons and the batch's pack
  // are emptied together to keep their indexes in step.
  scene.removeUpdateHandler("asyncLoadmt");
  if (pack) pack->removeFromParent();
  pack = nullptr;
  icons.clear();
  batch.closePack();
}

// One row a frame, so that a full bag opens without a stop.
void EnchantPanel::rebuildPack() {
  pack->clearList();
  icons.clear();
  // Rounded up: 13 entries give (13 + 5) / 6 = 3 rows, the last with a single icon.
  const size_t rows = (batch.pack().size() + enchantColumns - 1) / enchantColumns;
  pack->initListHeight(enchantRowStep * rows);
  // The handler keeps its own row counter and ends by returning true, with no rows at once. Until
  // the last row stands there are fewer icons than entries, so what looks for icons on the screen
  // must go by icons.size().
  scene.updateUntil("asyncLoadmt", [this, row = size_t{0}, rows](double) mutable {
    if (row < rows) createRow(row++);
    return row >= rows;
  });
}

void EnchantPanel::createRow(size_t row) {
  const size_t end = std::min((row + 1) * enchantColumns, batch.pack().size());
  for (size_t entry = row * enchantColumns; entry < end; ++entry) createIcon(entry);
}

void EnchantPanel::createIcon(size_t entry) {
  const readequip::Material& material = batch.pack()[entry].material;
  Icon made{readequip::createIcon(material.id, iconLength)};
  const Size size = made.icon->contentSize();
  const bool piece = material.category == ItemCategory::FRAGMENT;
  auto plate = addPicture(made.icon, art + (piece ? "tip_detail_bg_green.png" : "tip_detail_bg.png"),
                          {size.width / 2, 12}, 4);
  fixNodeSize(plate, {size.width - 8, 18});
  made.amount = addText(made.icon, "", {size.width / 2, 12},
                        {.size = 15, .color = piece ? brown : white, .anchor = middleAnchor, .z = 5});
  made.minus = addPicture(made.icon, art + "enhance_minus.png", {size.width - 14, size.height - 14}, 6);
  // Entry 7 stands in column 1 of row 1, so it goes to x = 40 + 38 + 80 = 158 and y = 16 + 164 -
  // 44 - 75 = 61.
  pack->addItem(made.icon,
                Point{areaRect.x + 38 + enchantColumnStep * (entry % enchantColumns),
                      areaRect.y + areaRect.height - 44 - enchantRowStep * (entry / enchantColumns)});
  // Stored before refreshIcon(), which reads icons[entry]. Entries are made in ascending order, so
  // the index fits.
  icons.push_back(made);
  refreshIcon(entry);
  if (entry == 0) teach("EEclickMaterial", {.node = made.icon, .container = parent});
}

void EnchantPanel::refreshIcon(size_t entry) {
  const EnchantBatch::Entry& chosen = batch.pack()[entry];
  const std::string amount = formatNumWithComma(chosen.material.amount);
  // A touched entry shows chosen over held, such as 2/5, and 0/5 if none of it is chosen.
  setString(icons[entry].amount, chosen.touched ? std::to_string(chosen.add) + "/" + amount : amount);
  icons[entry].minus->setVisible(chosen.add > 0);
}

// Gives 0 for nothing, entry + 1 for an icon and the negative of that for its minus: 1 and -1 for
// the first. Counting starts at 1 because 0 could not carry the sign. A visible minus is tested
// before its icon, since it lies on it.
int EnchantPanel::pressedAt(Point point) const {
  for (size_t i = 0; i < icons.size(); ++i) {
    const int entry = static_cast<int>(i) + 1;
    const NodePtr& minus = icons[i].minus;
    const Point corner = minus->convertToWorld({0, 0});
    if (minus->visible() && Rect{corner.x, corner.y, minusArea.width, minusArea.height}.contains(point)) {
      return -entry;
    }
    if (containsPoint(icons[i].icon, point)) return entry;
  }
  return 0;
}

void EnchantPanel::showPress(int pressed, double scale) {
  // For 0 this wraps to a huge number. The next line turns that away, and also a press whose icon
  // has gone since.
  const size_t entry = std::abs(pressed) - 1;
  if (pressed == 0 || entry >= icons.size()) return;
  if (pressed < 0) {
    icons[entry].minus->setScale(scale);
  } else {
    // At scale 1 a picture 120 wide is set to 0.5, which brings it back to iconLength.
    icons[entry].icon->setScale(scale * iconLength / icons[entry].icon->contentSize().width);
  }
}

// A negative number takes material back, a positive one adds some. If the batch refuses, the talk
// bubble says why and the method returns, as there is nothing new to draw.
void EnchantPanel::clickEntry(int pressed) {
  const size_t entry = std::abs(pressed) - 1;
  if (pressed < 0) {
    batch.deleteMaterial(entry);
  } else {
    if (entry == 0) {
      endTeach("EEclickMaterial");
      teach("EEclickEnhance", {.node = strenButton, .container = parent});
    }
    report("equipstrengthen", "clickMaterial");
    const EnchantBatch::Added added = batch.addMaterial(entry);
    if (added == EnchantBatch::Added::maxedOut)
      return talk.speak(T(LSTR("EQUIPSTRENGTHEN.EXPERIENCE_MAXED_OUT")));
    if (added == EnchantBatch::Added::usedUp) {
      return talk.speak(T(LSTR("EQUIPSTRENGTHEN.THIS_MATERIAL_HAS_BEEN_USED_UP")));
    }
    flyToBar(entry);
  }
  refreshIcon(entry);
  // The bar sets out from where it is now, so quick taps just move its target. The handler ends in
  // the frame in which it arrives.
  motion.moveTo(batch.targetExp());
  scene.updateUntil("refreshExpBar", [this](double dt) {
    const bool moves = motion.update(dt);
    showExp(motion.exp());
    return !moves;
  });
  refreshStrenCost();
  tellWhetherPayable();
}

void EnchantPanel::flyToBar(size_t entry) {
  const readequip::Material& material = batch.pack()[entry].material;
  auto icon = readequip::createIcon(material.id, iconLength);
  icon->setCascadeOpacity(true);
  // The flying icon belongs to parent and not to the pack, so that it can leave the clipped list;
  // its place is therefore converted through world coordinates.
  icon->setPosition(parent->convertToNode(icons[entry].icon->convertToWorld({30, 30})));
  icon->run(engine::sequence({engine::spawn({engine::easeIn(engine::moveTo(0.2, barMiddle)),
                                             engine::scaleTo(0.2, icon->scale() / 2)}),
                              engine::fadeOut(0.2), engine::removeSelf()}));
  parent->addChild(icon, 12);
  auto gain = addText(parent, "+" + formatNumWithComma(material.ehc), barMiddle + Point{0, 16},
                      {.size = 20, .color = {160, 225, 26}, .anchor = middleAnchor, .z = 13});
  setLabelStroke(gain, {0, 0, 0}, 1);
  gain->setOpacity(0);
  gain->run(engine::sequence({engine::fadeIn(0.2), engine::delay(0.2),
                              engine::spawn({engine::moveBy(0.5, {0, 50}), engine::fadeOut(0.5)}),
                              engine::removeSelf()}));
}

// --- the bar ---

void EnchantPanel::createExpBar() {
  bar = make<Node>();
  parent->addChild(bar, 2);
  auto groove = createScale9Sprite(art + "herodetail-xp-bg.png", Rect{10, 5, 280, 6});
  groove->setContentSize({barWidth + 6, 26});
  groove->setPosition(barMiddle);
  bar->addChild(groove);
  fill = createScale9Sprite(art + "herodetail-xp.png", Rect{6, 6, 228, 16});
  fill->setAnchor(0, 0.5);
  fill->setPosition(barMiddle.x - barWidth / 2, barMiddle.y);
  bar->addChild(fill, 1);
  levelName = addText(bar, "", {barMiddle.x - barWidth / 2 + 8, barMiddle.y}, {.size = 15, .z = 2});
  nextName = addText(bar, "", {barMiddle.x + barWidth / 2 - 8, barMiddle.y},
                     {.size = 15, .anchor = {1, 0.5}, .z = 2});
  progress = addText(bar, "", barMiddle, {.anchor = middleAnchor, .z = 2});
  motion.stand(exp());
  showExp(exp());
  shownExp = exp();
}

void EnchantPanel::showExp(double shown) {
  const readequip::EnchantLevel level = readequip::enchantLevel(item(), static_cast<int>(shown));
  const bool isFull = level.full() || level.maxLevel == 0;
  // A preview can be full while the item itself is not. Only a stored top level replaces names and
  // figures with the maxed out text.
  const bool isStored = isFull && isMaxLevel();
  // 30 of 120 gives 0.25 and a fill of 163.75. A next of 0 counts as full, which avoids dividing
  // by it. A share above 0 is drawn at least 12 wide, and 0 hides the fill.
  const double share = isFull || level.next == 0 ? 1 : double(level.exp) / level.next;
  fill->setVisible(share > 0);
  fill->setContentSize({std::max(barWidth * share, 12.0), 20});
  // What is only chosen so far has another tone.
  fill->setColor(shown == exp() ? white : Color3{255, 220, 120});
  levelName->setVisible(!isStored);
  nextName->setVisible(!isStored);
  setString(levelName, levelNameText(level.level));
  setString(nextName, levelNameText(std::min(level.level + 1, level.maxLevel)));
  setString(progress, isStored ? T(LSTR(maxedOut)) : T("%d/%d", level.exp, level.next));
}

// --- paying ---

void EnchantPanel::createStrenButton() {
  payment = make<Node>();
  parent->addChild(payment, 2);
  const auto addPlate = [](const NodePtr& group, Point place) {
    auto plate = createScale9Sprite(art + "tip_detail_bg.png", Rect{10, 10, 40, 40});
    plate->setContentSize({enchantButtonSize.width, 28});
    plate->setPosition(place);
    group->addChild(plate);
  };
  addPlate(payment, moneyPlace);
  moneyIcon = addPicture(payment, art + "goldicon_small.png", moneyPlace, 1);
  moneyLabel = addText(payment, "", moneyPlace, {.anchor = middleAnchor, .z = 1});
  const TextButton stren =
      addTextButton(payment, T(LSTR("EQUIPSTRENGTHEN.ENCHANTING")), strenPlace, enchantButtonSize);
  strenButton = stren.normal;
  scene.onTap("stren", [this] { doClickStren(); }, {.button = stren.normal, .press = stren.press});
  fastGroup = make<Node>();
  payment->addChild(fastGroup);
  addPlate(fastGroup, rmbPlace);
  rmbIcon = addPicture(fastGroup, art + "shop_token_icon.png", rmbPlace, 1);
  fixNodeSize(rmbIcon, {24, 24});
  rmbLabel = addText(fastGroup, "", rmbPlace, {.anchor = middleAnchor, .z = 1});
  const TextButton fast = addTextButton(fastGroup, T(LSTR("EQUIPSTRENGTHEN.ONECLICK_ENCHANTING")), fastPlace,
                                        enchantButtonSize, 0, ButtonColor::gold);
  addVipLock(fast.normal, "Item One-Click-Upgrade");
  scene.onTap("faststren", [this] { doClickFastStren(); }, {.button = fast.normal, .press = fast.press});
  refreshFastStrenButton();
}

// Decides only whether the button is seen. A player who sees it may still be locked out, which
// fastPrice() finds out.
void EnchantPanel::refreshFastStrenButton() {
  if (fastGroup) {
    fastGroup->setVisible(player.vipLevel() >= playerlimit::getAreaShowvip("Item One-Click-Upgrade"));
  }
}

// The money line shows the cost with its coin, the maxed out text, or that nothing is chosen. Both
// texts are set before placePrice(), which measures them. The fast price follows from the item and
// its experience, so it needs no materials.
void EnchantPanel::refreshStrenCost() {
  const bool isMax = isMaxLevel();
  const int cost = batch.moneyCost();
  const bool chosen = batch.hasMaterial() && !isMax;
  setString(moneyLabel, chosen  ? formatNumWithComma(cost)
                        : isMax ? T(LSTR(maxedOut))
                                : T(LSTR("EQUIPSTRENGTHEN.NO_MATERIAL_ADDED")));
  setLabelColor(moneyLabel, chosen && cost > player.money() ? red : white);
  shrinkNodeToWidth(moneyLabel, enchantButtonSize.width);
  placePrice(moneyIcon, moneyLabel, moneyPlace, chosen);
  setString(rmbLabel, isMax ? T(LSTR(maxedOut)) : formatNumWithComma(getFastStrenCost(item(), exp())));
  shrinkNodeToWidth(rmbLabel, enchantButtonSize.width);
  placePrice(rmbIcon, rmbLabel, rmbPlace, !isMax);
}

// Without materials or at the top level the bubble keeps what it says.
void EnchantPanel::tellWhetherPayable() {
  if (!batch.hasMaterial() || isMaxLevel()) return;
  if (batch.moneyCost() > player.money()) {
    talk.speak(T(LSTR("EQUIPSTRENGTHEN.YOUR_MONEY_IS_NOT_ENOUGH")));
  } else {
    talk.hide();
  }
}

void EnchantPanel::doClickStren() {
  report("equipstrengthen", "clickEnhance");
  endTeach("EEclickEnhance");
  const auto lookAgain = [this] {
    // Looks at the money again after the dialog, when it may have become enough.
    if (batch.moneyCost() > player.money()) {
      talk.speak(T(LSTR("EQUIPSTRENGTHEN.IT_SEEMS_IT_IS_NOT_ENOUGH")));
    } else {
      talk.hide();
    }
  };
  const auto sendToMidas = [callback = lifetime.guard(lookAgain)] {
    showHandyDialog(HandyDialog::useMidas, {.callback = callback});
  };
  askToPay({.price = lifetime.guard([this] { return strenPrice(); }),
            .pay = lifetime.guard([this](int price) { upStren(price); }),
            .coin = "gold",
            .tellTooPoor = sendToMidas});
}

// Only these two results stop the payment here. Any other yields the batch's cost, so lack of gold
// is left to askToPay and its tellTooPoor.
std::optional<int> EnchantPanel::strenPrice() {
  const EnchantObstacle obstacle = batch.check(player);
  if (obstacle == EnchantObstacle::topLevel) {
    talk.speak(T(LSTR("EQUIPSTRENGTHEN.THIS_ITEM_CAN_NOT_BE_ENCHANTED_ANYMORE")));
    return std::nullopt;
  }
  if (obstacle == EnchantObstacle::noMaterial) {
    talk.speak(T(LSTR("EQUIPSTRENGTHEN.NO_MATERIAL_ADDED")));
    return std::nullopt;
  }
  return batch.moneyCost();
}

void EnchantPanel::upStren(int price) {
  Message message = upmsg("hero_equip_upgrade");
  message["_op_type"] = 1;
  // One list serves the message, the request data and the answer, because the batch can change
  // while the request is under way.
  const std::vector<ItemAmount> mts = batch.mts();
  for (const ItemAmount& material : mts) message["_materials"].add(packItem(material.id, material.amount));
  sendUpgrade(std::move(message), false, price, mts);
}

void EnchantPanel::doClickFastStren() {
  report("equipstrengthen", "clickFastEnhance");
  const auto question = [](int price) {
    return T(LSTR("EQUIPSTRENGTHEN.ONECLICK_ENCHANTING_COSTS__D_DIAMONDS_ARE_YOU_SURE_TO_CONTINUE"), price);
  };
  askToPay({.price = lifetime.guard([this] { return fastPrice(); }),
            .question = question,
            .pay = lifetime.guard([this](int price) { upFastStren(price); })});
}

// Nothing without an item that the player may enchant in this way.
std::optional<int> EnchantPanel::fastPrice() {
  if (!hero) return std::nullopt;
  const EnchantObstacle obstacle = checkFastStren(player, item(), exp());
  if (obstacle == EnchantObstacle::topLevel) {
    talk.speak(T(LSTR("EQUIPSTRENGTHEN.THIS_ITEM_CAN_NOT_BE_ENCHANTED_ANYMORE")));
    return std::nullopt;
  }
  if (obstacle == EnchantObstacle::locked) {
    const auto locked = playerlimit::getAreaUnlockPrompt(player, "Item One-Click-Upgrade");
    // A lock that names a vip level gets its dialog, any other just the text of the prompt.
    if (locked->vip) {
      showHandyDialog(HandyDialog::vipLocked, {.vip = locked->vip});
    } else {
      showToast(locked->text);
    }
    return std::nullopt;
  }
  return getFastStrenCost(item(), exp());
}

void EnchantPanel::upFastStren(int price) {
  Message message = upmsg("hero_equip_upgrade");
  message["_op_type"] = 2;
  // The list is empty, so onReply() takes nothing from the batch.
  sendUpgrade(std::move(message), true, price, {});
}

// Needs a hero. Hero and slot are written down now, since show() may switch to another item before
// the answer comes.
void EnchantPanel::sendUpgrade(Message message, bool rmb, int cost, std::vector<ItemAmount> mts) {
  message["_heroid"] = hero->tid();
  message["_slot"] = slot;
  send(std::move(message), "hero_equip_upgrade",
       {.owner = lifetime,
        .data = EquipUpgrade{hero->tid(), slot, rmb, cost, mts},
        .handler = [this, mts](const Reply& reply) { onReply(reply.success, mts); },
        .pays = true});
}

void EnchantPanel::onReply(bool success, const std::vector<ItemAmount>& mts) {
  if (!success) return talk.speak(T(LSTR("EQUIPSTRENGTHEN.UNFORTUNATELY_ENCHANTED_FAILED")));
  report("equipstrengthen", "enhanceSuccess");
  endLesson("EEclickEnhance");
  // The spent materials leave the batch before showItem(), which rebuilds the pack from it. If
  // show() has cleared the hero meanwhile, there is no item to draw.
  batch.spend(mts);
  if (hero) showItem();
  talk.speak(T(LSTR("EQUIPSTRENGTHEN.CONGRATULATIONS_ENCHANTED_SUCCESSFULLY")));
}

// Draws the stored state after an answer or a change found by followItem(). An open pack stays
// open unless the item has reached its top level.
void EnchantPanel::showItem() {
  shownExp = exp();
  batch.setItem(item(), exp());
  if (isMaxLevel()) {
    closePack();
  } else if (pack) {
    rebuildPack();
  }
  refreshPrompt();
  // A preview still moving would overwrite the stored experience in the next frame.
  scene.removeUpdateHandler("refreshExpBar");
  motion.stand(exp());
  showExp(exp());
}

}  // namespace qv::ui
