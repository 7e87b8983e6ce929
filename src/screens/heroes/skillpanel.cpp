/*
 * Shows a hero's four skills, lets the player raise them, and shows the skill points left. A tap
 * takes the gold, hands the upgrade to the shared `skillBatch()` and redraws from its levels and
 * points, so the panel is ahead of the server. The gathered upgrades are sent when the points run
 * out, when gold is short, or when the panel goes. Changes of the player's data come in through
 * `refresh`, which brings rows and bar up to date and turns a locked row into an open one once the
 * rank suffices.
 */
#include "screens/heroes/skillpanel.h"

#include <algorithm>
#include <cmath>

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"
#include "core/writing.h"
#include "net/request.h"
#include "net/requestdata.h"
#include "player/dailycounts.h"
#include "player/playerlimit.h"
#include "player/readhero.h"
#include "screens/heroes/herodetail.h"
#include "screens/heroes/skillbatch.h"
#include "tables/parameter.h"
#include "ui/followplayer.h"
#include "ui/guide.h"
#include "ui/handydialog.h"
#include "ui/payment.h"
#include "ui/report.h"
#include "ui/textbutton.h"
#include "ui/toast.h"
#include "ui/viplock.h"
#include "ui/widget/heroicon.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

// The middle and the bar's height are places in the container; the places of icon, text and button
// are measured from the lower left corner of a row.
constexpr double skillMiddle = 400, boardWidth = 262;
constexpr Size rowSize{boardWidth, 82};
constexpr Point iconPlace{42, 41};
constexpr double textLeft = 80, skillNameWidth = 140;
constexpr Point buttonPlace{236, 30};
constexpr double skillBarY = 416;
constexpr double pulseTime = 0.2, lockTime = 0.3;

// The colour that names a rank.
const char* skill_unlock_color_text(int rank) {
  // Each bound is the last rank of its colour: 2 and 3 are green, 4 to 6 blue, 7 to 11 purple.
  if (rank <= 1) return "HERODETAILRES.WHITE";
  if (rank <= 3) return "HERODETAILRES.GREEN";
  if (rank <= 6) return "HERODETAILRES.BLUE";
  return rank <= 11 ? "HERODETAILRES.PURPLE" : "herodetailskill.1.10.1.001";
}

int skillBonus(const Hero& hero) {
  const readhero::AttributeInfo attributes = readhero::getHeroAttByHero(hero);
  auto found = attributes.find(Attribute::SKL);
  // A hero without the attribute has no bonus.
  return found == attributes.end() ? 0 : static_cast<int>(found->second.all);
}

// How long until the next point, or nothing while upgrades are on their way.
std::string countdown() {
  // The two numbers differ as soon as anything is gathered or sent: with 10 points stored and 2
  // tapped, 8 stand against 10 and no time is shown.
  if (skillBatch().getCacheSkillPoint() != getSkillLvupChance(player).points) return "";
  if (checkSkillChanceMax(player)) return T(LSTR("HERODETAILSKILL.FULL_POINTS"));
  return getmsNString(getSkillLvupNextCount(player));
}

}  // namespace

SkillPanel::SkillPanel(HeroDetail& window, bool asks)
    : SidePanel("herodetailskill"),
      window(window),
      hero(window.hero()),
      isLvupOpen(!window.isReadOnly() && playerlimit::checkAreaUnlock(player, "SkillUpgrade")),
      skillAdd(skillBonus(*hero)) {
  for (int slot = 1; slot <= 4; ++slot) createRow(slot);
  if (asks) {
    // Until the request ends, upgrades are refused and there is no bar. The bar is then built
    // whether or not an answer came, so a failed request does not leave the panel locked.
    isSyncSkillChance = true;
    send(upmsg("sync_skill_stren"), "sync_skill_stren", {.owner = lifetime, .ended = [this](bool) {
                                                           isSyncSkillChance = false;
                                                           createBar();
                                                         }});
  } else {
    createBar();
  }
  // This may run before the bar exists; `refreshBar` then returns at once.
  followPlayer(container, [this] { refresh(); });
  // Whatever was tapped goes out when the panel does.
  registerOnExitHandler("exitHeroSkill", [this] {
    breakTeach("SUclickLevelup");
    doLvup();
  });
}

// --- rows ---

bool SkillPanel::isUnlocked(const Row& row) const {
  // An empty slot counts as locked.
  return row.skill && hero->rank() >= row.skill->unlock;
}
bool SkillPanel::isAtLimit(int slot) const {
  // Upgrades under way count as well. At hero level 30, a skill stored at 28 is at its limit after
  // two taps, before any reply.
  return skillBatch().getCacheSkillLevel(*hero, slot) >= hero->level();
}
int SkillPanel::priceOf(int slot) const {
  // The price goes by the level including upgrades under way, so each of several quick taps pays
  // for its own level.
  return static_cast<int>(
      lookupDataTable("SkillLevels", "Price", skillBatch().getCacheSkillLevel(*hero, slot)).integer());
}

void SkillPanel::createRow(int slot) {
  Row& row = rows[slot - 1];
  row.skill = skillSlot(hero->tid(), slot);
  row.node = make<Node>();
  // Somebody else's hero has no bar, so his rows spread from 390 down to 90. Otherwise they run
  // from 350 to 80 and leave the top free for the bar.
  const double y = window.isReadOnly() ? 390 - 100 * (slot - 1) : 350 - 90 * (slot - 1);
  row.node->setPosition(skillMiddle - boardWidth / 2, y - rowSize.height / 2);
  container->addChild(row.node, 1);
  auto board = createScale9Sprite(art + "tip_detail_bg.png", Rect{10, 10, 40, 40});
  board->setContentSize(rowSize);
  board->setPosition(rowSize.width / 2, rowSize.height / 2);
  row.node->addChild(board);
  // A slot without a skill keeps its bare board. Its labels stay null, which is how the later
  // steps know to pass it over.
  if (!row.skill) return;
  row.icon = readhero::createSkillIcon(hero->tid(), slot);
  row.icon->setPosition(iconPlace);
  row.node->addChild(row.icon, 1);
  row.name = addText(row.node, T(LSTR(row.skill->displayName)), {textLeft, 58},
                     {.size = 18, .color = cream, .z = 1});
  shrinkNodeToWidth(row.name, skillNameWidth);
  if (isUnlocked(row)) {
    createLevelRow(slot);
  } else {
    createUnlockLabel(slot);
  }
  Click rest;
  rest.checkClickHandler = [node = std::weak_ptr<Node>(board)](Point point) {
    return containsPoint(node.lock(), point);
  };
  // The description lasts only as long as the finger rests on the row.
  rest.pressHandler = [this, slot](Point) { showDescription(slot); };
  rest.cancelPressHandler = [this](Point) { removeDescription(); };
  btRegisterClick({.key = "board_" + std::to_string(slot)}, std::move(rest));
}

void SkillPanel::createUnlockLabel(int slot) {
  Row& row = rows[slot - 1];
  // The grey lasts until `refresh` finds the rank reached and resets the shader.
  setSpriteGray(row.icon);
  row.unlock = addText(row.node,
                       T(LSTR("HERODETAILSKILL.ADVANCED_TO__S_TO_UNLOCK"),
                         T(LSTR(skill_unlock_color_text(row.skill->unlock)))),
                       {textLeft, 28}, {.color = red, .z = 1});
  shrinkNodeToWidth(row.unlock, boardWidth - textLeft - 8);
}

// Called when the panel is built, or later when a locked row opens. Where upgrades are closed the
// row gets no button, coin or price, and a null `button` marks that for `refreshRow`.
void SkillPanel::createLevelRow(int slot) {
  Row& row = rows[slot - 1];
  row.level = addText(row.node, "", {textLeft, 28}, {.color = white, .z = 1});
  row.bonus = addText(row.node, "", {}, {.color = green, .z = 1});
  if (isLvupOpen) {
    row.button = addPicture(row.node, art + "herodetail_skill_upgrade_button_1.png", buttonPlace, 2);
    auto press = addPicture(row.node, art + "herodetail_skill_upgrade_button_2.png", buttonPlace, 3);
    press->setVisible(false);
    ui.set("train" + std::to_string(slot), row.button);
    row.coin = addPicture(row.node, art + "goldicon_small.png", {152, 28}, 1);
    row.coin->setScale(0.7);
    row.price = addText(row.node, "", {166, 28}, {.size = 15, .z = 1});
    // A touch that begins on the button never shows the description, also when the button refuses it.
    onTap({"lvup_button_" + std::to_string(slot), -2}, [this, slot] { clickUpgrade(slot); },
          {.button = row.button,
           .press = press,
           .clickInterval = std::nullopt,
           .isFinal = true,
           .freeDelay = lockTime});
    if (!isAtLimit(slot)) teach("SUclickLevelup", {.node = row.button, .container = window.page()});
  }
  refreshRow(slot);
}

void SkillPanel::refreshRow(int slot) {
  Row& row = rows[slot - 1];
  // Without a level label the row is locked or empty.
  if (!row.level) return;
  setString(row.level, T(LSTR("SHORT.LEVEL_NUMBER"), skillBatch().getCacheSkillLevelDisplay(*hero, slot)));
  setString(row.bonus, "+" + formatNumWithComma(skillAdd));
  row.bonus->setVisible(skillAdd > 0);
  // Placed anew each time, because the level label grows with its number, as from 9 to 10.
  row.bonus->setPosition(textLeft + row.level->contentSize().width + 3, 28);
  if (!row.button) return;
  // A full skill has a grey button but keeps its price as long as the hero himself can still rise.
  // Only at the highest team level do the coin and the price give way to a word.
  const bool isFull = isAtLimit(slot);
  // Below that the skill only waits for its hero.
  const bool isHighest = isFull && hero->level() >= parameter::team_level_max;
  row.coin->setVisible(!isHighest);
  setString(row.price, isHighest ? LSTR("SHORT.MOST") : formatNumWithComma(priceOf(slot)));
  shrinkNodeToWidth(row.price, 50);
  // The price is not looked up for a skill that can rise no further.
  setLabelColor(row.price, !isHighest && priceOf(slot) > player.money() ? red : white);
  if (isFull) {
    setSpriteGray(row.button);
  } else {
    resetSpriteShader(row.button);
  }
}

void SkillPanel::refresh() {
  // The bonus comes first, since the rows below write it out.
  refreshSkillAdd();
  for (int slot = 1; slot <= 4; ++slot) {
    Row& row = rows[slot - 1];
    // The unlock label doubles as the mark of a locked row. Clearing it ensures that the level row
    // is created just once.
    if (row.unlock && isUnlocked(row)) {
      row.unlock->removeFromParent();
      row.unlock = nullptr;
      resetSpriteShader(row.icon);
      createLevelRow(slot);
    }
    refreshRow(slot);
  }
  refreshBar();
}

void SkillPanel::refreshSkillAdd() {
  const int now = skillBonus(*hero);
  // `refresh` runs after every tap and change, so the pulse must be kept to real changes of the
  // bonus.
  if (now == skillAdd) return;
  skillAdd = now;
  for (int slot = 1; slot <= 4; ++slot) {
    // Locked and empty rows have no bonus label to pulse.
    if (const auto& bonus = rows[slot - 1].bonus) {
      bonus->run(engine::sequence({engine::scaleTo(pulseTime, 1.2), engine::scaleTo(pulseTime, 1)}));
    }
  }
}

// --- upgrades ---

void SkillPanel::clickUpgrade(int slot) {
  if (isSyncSkillChance || isAtLimit(slot)) return;
  report("herodetail", "clickSkillStrenButton");
  endLesson("SUclickLevelup");
  tellTeach("SUcomplete", window.page(), rows[slot - 1].button);
  endTeach("SUcomplete");
  const int price = priceOf(slot);
  if (price > player.money()) {
    // What was tapped so far is sent before the player is led off to get gold.
    doLvup();
    return showHandyDialog(HandyDialog::useMidas);
  }
  // Points are offered for sale only when the stored count is used up. If 3 are stored and all 3
  // are under way, the sale is skipped and the message below appears instead.
  if (getSkillLvupChance(player).points < 1) return buyPoints();
  if (skillBatch().getCacheSkillPoint() < 1) return showToast(T(LSTR("herodetailskill.1.10.1.002")));
  // The batch expects the gold to be taken already. When it refuses the upgrade it returns the
  // gold itself, so nothing is to be given back here.
  player.addMoney(-price);
  const bool taken = skillBatch().doSkillLvup(hero->tid(), slot, price);
  if (taken) playUpgrade(slot);
  // With the last point used no further tap can join the order, so it goes out at once.
  if (taken && skillBatch().getCacheSkillPoint() < 1) doLvup();
  refresh();
}

void SkillPanel::playUpgrade(int slot) {
  const Row& row = rows[slot - 1];
  auto effect = createFcaNode("eff_UI_skill_level_up");
  effect->setPosition(iconPlace);
  row.node->addChild(effect, 4);
  addFcaOnce(effect);
  const std::string gain = skillUpgradeText(*row.skill);
  // A skill without a text for its gain plays the effect alone, and its name stays visible.
  if (gain.empty()) return;
  auto label = addText(row.node, gain, {textLeft, iconPlace.y}, {.size = 17, .color = green, .z = 5});
  setLabelStroke(label, {0, 0, 0}, 1);
  label->run(engine::sequence({engine::moveBy(0.5, {0, 35}), engine::fadeOut(0.1), engine::removeSelf()}));
  // It rises where the name stands.
  row.name->stopAllActions();
  row.name->setOpacity(0);
  row.name->run(engine::sequence({engine::delay(0.6), engine::fadeIn(0.1)}));
}

void SkillPanel::doLvup() {
  // With nothing gathered this does nothing, so callers need not check first. The function
  // captures nothing of the panel, because the answer may come after it has closed.
  skillBatch().sendSkillLvup([](bool success) {
    if (!success) showToast(T(LSTR("HERODETAILSKILL.SKILLS_ENHANCEMENT_FAILURE")));
  });
}

// --- skill points ---

void SkillPanel::createBar() {
  if (!isLvupOpen) return tellWhenOpen();
  if (bar) bar->removeFromParent();
  bar = make<Node>();
  container->addChild(bar, 2);
  // Remembers which of two layouts stands: a countdown with a button to buy points, or the number
  // of points left. `refreshBar` compares it with the present count and rebuilds when they no
  // longer agree.
  barCounts = getSkillLvupChance(player).points < 1;
  // The countdown moves 56 to the left to make room for the button.
  barText = addText(bar, "", {skillMiddle - (barCounts ? 56 : 0), skillBarY},
                    {.size = barCounts ? 15.0 : 18.0, .color = cream, .anchor = middleAnchor});
  barText->setAlignment(HorizontalAlignment::Center);
  // The handler of an earlier button has to go even when the new layout has none.
  btRemoveMainTouchHandler("cd_button");
  if (barCounts) {
    const TextButton buy = addTextButton(bar, T(LSTR("EQUIPINFO.PURCHASE")), {skillMiddle + 92, skillBarY},
                                         {78, 36}, 0, ButtonColor::gold);
    addVipLock(buy.normal, "Skill Upgrade CD Reset");
    onTap({"cd_button", -2}, [this] { buyPoints(); }, {.button = buy.normal, .press = buy.press});
  }
  refreshBar();
  registerUpdateHandler("refreshtimes", [this, passed = 0.0](double dt) mutable {
    passed += dt;
    // Points that were bought show at once.
    const bool changed = barCounts && getSkillLvupChance(player).points > 0;
    if (passed < 1 && !changed) return;
    // The remainder is kept, so the seconds do not drift: 1.25 leaves 0.25 towards the next.
    passed = std::fmod(passed, 1);
    refreshBar();
  });
}

void SkillPanel::tellWhenOpen() {
  const auto prompt = playerlimit::getAreaUnlockPrompt(player, "SkillUpgrade");
  // Nothing is said about somebody else's hero, whose skills cannot be raised here anyway.
  if (!prompt || window.isReadOnly()) return;
  auto text = addText(container, T(LSTR("PLAYERLEVELDISPLAY.SKILL_ENHANCEMENT")) + "\n" + prompt->text,
                      {skillMiddle, skillBarY}, {.size = 15, .color = cream, .anchor = middleAnchor, .z = 2});
  text->setAlignment(HorizontalAlignment::Center);
  shrinkNodeToWidth(text, boardWidth);
}

void SkillPanel::refreshBar() {
  if (!bar) return;
  // The two methods call each other, but only once around: `createBar` sets `barCounts` from the
  // same count before it comes back here.
  if ((getSkillLvupChance(player).points < 1) != barCounts) return createBar();
  const std::string time = countdown();
  if (barCounts) {
    // Without a time the former text stays.
    if (!time.empty()) setString(barText, T(LSTR("HERODETAILSKILL.TO_GET_1_SKILL_POINT"), time));
    return shrinkNodeToWidth(barText, 138);
  }
  setString(barText,
            T(LSTR("HERODETAILSKILL.THE_REMAINING_SKILL_POINTS"), skillBatch().getCacheSkillPoint()) +
                (time.empty() ? "" : " (" + time + ")"));
  shrinkNodeToWidth(barText, boardWidth);
}

void SkillPanel::buyPoints() {
  // A lock that depends on the VIP level leads to the dialog about it; another lock only shows its
  // text.
  if (auto prompt = playerlimit::getAreaUnlockPrompt(player, "Skill Upgrade CD Reset")) {
    if (!prompt->vip) return showToast(prompt->text);
    return showHandyDialog(HandyDialog::vipLocked, {.vip = prompt->vip});
  }
  const auto question = [](int price) {
    return T(LSTR("HERODETAILSKILL.YOU_DO_NOT_HAVE_ENOUGH_SKILL_POINTS_\\N_BUY_10_SKILL_POINTS_TO_SPEND_"
                  "DIAMONDS_D_\\N_CONFIRM_TO_BUY_PURCHASED_TIMES_FOR_TODAY__D"),
             price, getSkillResetTimes(player));
  };
  const auto pay = [this](int price) {
    send(upmsg("buy_skill_stren_point"), "buy_skill_stren_point",
         {.owner = lifetime, .data = BuySkillPoints{price}, .pays = true});
  };
  // The player may take his time over the question, so the guard keeps a late consent from
  // reaching a panel that is gone.
  askToPay(
      {.price = [] { return getSkillResetCost(player); }, .question = question, .pay = lifetime.guard(pay)});
}

// --- descriptions ---

void SkillPanel::showDescription(int slot) {
  // At most one description stands at a time.
  removeDescription();
  const Row& row = rows[slot - 1];
  if (!row.skill) return;
  report("herodetail", "pressSkillIcon");
  std::string text = lookupDataTable("Skill", "Description", row.skill->groupId, 0).text();
  // Made without a parent at first, since the board's height depends on how the text wraps at a
  // width of 240.
  auto words = addText(nullptr, text.empty() ? "" : T(LSTR(text)), {}, {.color = cream, .anchor = {0, 1}});
  words->setDimensions({240, 0});
  words->setAlignment(HorizontalAlignment::Left);
  double height = words->contentSize().height + 20;
  const int level = skillBatch().getCacheSkillLevel(*hero, slot);
  std::shared_ptr<Label> growth;
  // Growth is shown only for an open skill above stored level 1, and it includes the hero's bonus
  // to skills.
  if (level > 1 && isUnlocked(row)) {
    std::string lines = skillGrowthText(*row.skill, level + skillAdd);
    // A trailing line break would add an empty line to the measured height.
    if (lines.ends_with('\n')) lines.pop_back();
    growth = addText(nullptr, lines, {}, {.color = green, .anchor = {0, 1}});
    growth->setDimensions({240, 0});
    growth->setAlignment(HorizontalAlignment::Left);
    height += growth->contentSize().height;
  }
  height = std::max(height, 80.0);

  auto board = createScale9Sprite(art + "main_vit_tips.png", Rect{17, 17, 46, 15});
  board->setContentSize({260, height});
  const Point place = row.node->position() + Point{boardWidth + 136, rowSize.height / 2};
  // Beside its row if possible, but moved to stay within the screen: a board 200 high keeps its
  // middle between 108 and 372, so that of the lowest row, at 80, rises to 108.
  board->setPosition(place.x, std::clamp(place.y, height / 2 + 8, 472 - height / 2));
  // The labels hang from their upper left corners, so the growth starts exactly one text height
  // below the description.
  words->setPosition(10, height - 10);
  board->addChild(words);
  if (growth) {
    growth->setPosition(10, height - 10 - words->contentSize().height);
    board->addChild(growth);
  }
  container->addChild(board, 10);
  description = board;
  setZ(3);  // over the hero, under the arrows that turn the page
}

void SkillPanel::removeDescription() {
  if (!description) return;
  description->removeFromParent();
  description = nullptr;
  // Back to the usual depth, which `showDescription` had raised.
  setZ(1);
}

}  // namespace qv::ui
