// What opens over the map of the crusade: the enemies of a fight, the chests, the new beginning and the
// rules.

#include <algorithm>

#include "core/localstring.h"
#include "core/stringutil.h"
#include "core/text.h"
#include "core/writing.h"
#include "net/request.h"
#include "player/account.h"
#include "player/herostates.h"
#include "player/stages.h"
#include "player/tavern.h"
#include "screens/announce/announce.h"
#include "screens/crusade/crusade.h"
#include "screens/crusade/crusadefight.h"
#include "screens/crusade/enemies.h"
#include "ui/dialog.h"
#include "ui/toast.h"
#include "ui/widget/heroicon.h"
#include "ui/widget/itemicon.h"
#include "ui/widget/richtext.h"
#include "view/headicon.h"
#include "view/placement.h"

namespace qv::ui::crusade {

namespace {

constexpr int enemySlots = 5;
constexpr double enemyScale = 0.8;
constexpr double resultDelay = 0.8;
// Marks both requests that replace the crusade, the reset and the reopening. reqEnemyInfo looks
// for it to drop enemies that arrive while such a request is under way.
constexpr const char* newCrusade = "newCrusade";

Message request(FieldName part) {
  Message message = upmsg("tbc");
  // Makes the part present even when no field follows, as with `_reset` and `_open_panel`.
  message[part].makeRecord();
  return message;
}

Message request(FieldName part, int fight) {
  Message message = request(part);
  message[part]["_stage_id"] = fight;
  return message;
}

}  // namespace

// --- the enemies of a fight ---

void Crusade::reqEnemyInfo(int fight) {
  // The reply is used in two steps. `apply` only writes to the preferences and needs nothing of
  // the screen, while the handler works on the panel and is therefore bound to the player being
  // here.
  send(request("_query_oppo", fight), "tbc",
       {.owner = lifetime,
        .apply = [fight](const Reply& reply) { rememberEnemies(fight, reply.record); },
        // Those of a crusade that ends are nobody to fight any more.
        .handler = whileHere([this, fight](const Reply& reply) {
          if (!isAsking(newCrusade)) showEnemies(fight, reply.record);
        }),
        .purpose = "enemies"});
}

// Fills the panel first and shows it last. The cards come from enemiesOf and include the fallen,
// while `opponents` comes from opponentsOf and holds only those who still stand; start() hands
// that second list to the battle.
void Crusade::showEnemies(int fight, const Message& reply) {
  const Message summary = reply["_summary"].record();
  setString(panel->get<Label>("heroName"), nameOfPlayer(summary["_name"].text()));
  setString(panel->get<Label>("level"), std::to_string(summary["_level"].integer()));
  setString(panel->get<Label>("currentBattle"),
            "(" + std::to_string(fight) + "/" + std::to_string(fights) + ")");
  if (const auto head =
          getHeroIconByID(
              {.id = summary["_avatar"].int32(), .vip = summary["_vip"].integer() > 0, .length = 64})
              .node) {
    panel->node("enemyIcon")->removeAllChildren();
    panel->node("enemyIcon")->addChild(head);
  }
  const std::vector<Enemy> enemies = enemiesOf(fight, reply);
  for (int slot = 1; slot <= enemySlots; ++slot) {
    const auto place = part<Node>("hero", slot);
    // Emptied before the check below, so that a fight with fewer enemies keeps no cards from the
    // one shown before.
    place->removeAllChildren();
    if (static_cast<size_t>(slot) > enemies.size()) continue;
    const Enemy& enemy = enemies[static_cast<size_t>(slot - 1)];
    auto card = readhero::createIcon({.id = enemy.id,
                                      .rank = enemy.rank,
                                      .level = enemy.level,
                                      .stars = enemy.stars,
                                      .hp = enemy.dyna.hp_perc.value_or(battle::wholeShare)});
    // Multiplies the scale that the card already has instead of replacing it, so a card at 0.5
    // ends at 0.4.
    card->setScale(card->scaleX() * enemyScale, card->scaleY() * enemyScale);
    place->addChild(card);
  }
  const std::string guild = stringutil::foreignName(summary["_guild_name"].text());
  const auto hint = panel->get<Label>("guildHint"), name = panel->get<Label>("guildName");
  setString(hint, T(LSTR(guild.empty() ? "CRUSADE.NOT_IN_GUILDS" : "CRUSADE.FROM_THE_GUILD")));
  setString(name, guild);
  name->setVisible(!guild.empty());
  right2(name, hint, 8);

  opponents = opponentsOf(reply);
  // A fight that is won can still be looked at, but not started again.
  panel->control<Button>("start")->setVisible(chain.status(fight) == Status::unpassed);
  showLayer("battleLayer", true);
}

void Crusade::start() {
  showLayer("battleLayer", false);
  // Passes the current stage, not the fight that was tapped. The two agree because only open
  // fights can be tapped, and the open one that is not yet won is the current one.
  prepareFor<CrusadeFight>(chain.currentStage, opponents);
}

// --- chests ---

// A finger on a closed chest shows what is known of it, above the chest.
void Crusade::hintBoxDown(int fight) {
  if (!chain.showsPreview(fight)) return;
  constexpr double width = 170, lowHeight = 88, highHeight = 155;
  const std::vector<Message>& rewards = chain.preview(fight);
  const auto find = [&](const char* type) {
    return std::find_if(rewards.begin(), rewards.end(),
                        [type](const Message& reward) { return reward["_type"] == type; });
  };
  const auto item = find("item"), gold = find("gold");
  const bool hasItem = item != rewards.end(), hasMystery = find("chestbox") != rewards.end();
  const double height = hasItem ? highHeight : lowHeight;
  const auto box = panel->get<NineSlice>("rewardInfo");
  box->setContentSize({width, height});
  const auto place = [&](const char* name, bool shown, double fromTop) {
    const auto node = panel->node(name);
    node->setVisible(shown);
    // Distances are given from the top edge and turned into heights, so the rows keep their place
    // when the box grows: `money` at 20 sits at 135 in the high box and at 68 in the low one.
    node->setPosition(node->position().x, height - fromTop);
  };
  setString(panel->get<Label>("money"),
            gold == rewards.end() ? "" : formatNumWithComma((*gold)["_param1"].integer()));
  place("money", true, 20);
  place("moneyIcon", true, 20);
  place("randomReward", hasMystery, 55);
  place("randomText", hasMystery, 55);
  place("stoneText", hasItem, 90);
  place("heroStone", hasItem, 125);
  place("stoneNum", hasItem, 125);
  // Removes the stone of the chest shown before, also when this one has none.
  panel->node("heroStone")->removeAllChildren();
  if (hasItem) {
    panel->node("heroStone")->addChild(readequip::createHeroStone((*item)["_param1"].int32(), 50));
    setString(panel->get<Label>("stoneNum"), "x" + formatNumWithComma((*item)["_param2"].integer()));
  }
  const Rect chest = getNodeSize(part<Node>("boxButton", fight)).value();
  // Set to full size first, so that keepOnScreen works with the box as it will be when open. Only
  // then does it shrink to 0, to grow from there.
  box->setScale(1);
  box->setPosition(chest.x + chest.width / 2, chest.y + chest.height);
  keepOnScreen(box);
  box->setScale(0);
  box->setVisible(true);
  // An earlier press may have left the box still growing; two such actions would both change its
  // scale.
  box->stopAllActions();
  box->run(engine::scaleTo(0.1, 1));
}

void Crusade::hintBox(int fight) {
  if (chain.status(fight) != Status::passed) return;
  send(request("_draw_reward", fight), "tbc",
       {.owner = lifetime,
        .apply = [](const Reply& reply) { takeChest(player, reply.record); },
        .handler =
            [this, fight](const Reply& reply) {
              if (reply.result() != "success") return;
              // Done at once and not after the pause, so that next() moves on to the following
              // fight and the shake timer does not break into the opening animation.
              chain.openChest(fight);
              part<AnimationPlayer>("box", fight)->setAction("Opening");
              hideHint();
              // The call comes later than this handler, so it takes its own copy of the record,
              // and the guard ties it to the lifetime of the screen.
              scene->run(engine::sequence(
                  {engine::delay(resultDelay), engine::call(lifetime.guard([this, record = reply.record] {
                     showRewardResult(record);
                   }))}));
            },
        .purpose = "chest" + std::to_string(fight)});
}

void takeChest(Player& player, const Message& reply) {
  // Nothing is booked for a draw that the server refused.
  if (!(reply["_result"] == "success")) return;
  for (const Message& reward : reply["_rewards"].records()) {
    // For gold and points `_param1` is the amount; for an item it is the id, and `_param2` is the
    // amount.
    const int first = reward["_param1"].int32();
    if (reward["_type"] == "gold") player.addMoney(first);
    if (reward["_type"] == "crusadepoint") player.addPoint("crusadepoint", first);
    if (reward["_type"] == "item" && itemType(first) == "equip")
      player.addEquip(first, reward["_param2"].int32());
  }
  // Heroes come in a list of their own, beside the rewards.
  for (const Message& hero : reply["_heroes"].records()) player.addHero(hero["_tid"].int32());
}

// Turns each reward into an icon followed by its number, all in one string: 1200 gold becomes the
// gold icon and "1,200". The space after each number keeps the next icon apart, and a reward of
// another type adds nothing.
std::string chestMarkup(const Message& reply) {
  std::string markup;
  for (const Message& reward : reply["_rewards"].records()) {
    const std::string first = formatNumWithComma(reward["_param1"].integer());
    if (reward["_type"] == "gold") {
      markup += "<sprite|UI/alpha/HVGA/goldicon_small.png><text|normal_button|" + first + " >";
    } else if (reward["_type"] == "item") {
      markup += "<item|" + std::to_string(reward["_param1"].integer()) + "|0.5><text|normal_button|x" +
                formatNumWithComma(reward["_param2"].integer()) + " >";
    } else if (reward["_type"] == "crusadepoint") {
      markup += "<sprite|UI/alpha/HVGA/money_dragonscale_small.png><text|normal_button|x" + first + " >";
    }
  }
  return markup;
}

void Crusade::showRewardResult(const Message& reply) {
  // Comes before the check for rewards, because the drawn chest changes the map in either case:
  // the box stands open, the next fight can be tapped and the hint moves on to it.
  refreshBattleState();
  if (!reply.has("_rewards")) return;
  panel->control<RichText>("rewards")->setString(chestMarkup(reply));
  showLayer("rewardLayer", true);
  for (const Message& reward : reply["_rewards"].records()) {
    if (!(reward["_type"] == "item")) continue;
    const ItemAmount item{reward["_param1"].int32(), reward["_param2"].int32()};
    // Only an item for which isHero gives a hero gets a card announced; the others appear in the
    // list alone.
    if (const auto hero = isHero(item))
      announce(announcement::PopHeroCard{.id = *hero, .amount = item.amount});
  }
}

// --- a new beginning ---

void Crusade::resetBattle() {
  // The count is checked here but not lowered; the new one comes with the server's record through
  // initPanel.
  if (chain.leftTime <= 0) return showToast(T(LSTR("CRUSADE.NO_RESET_TIMES_LEFT_TODAY")));
  ConfirmInfo question;
  question.text = T(LSTR("CRUSADE.END_THIS_EXPEDITION_AND_START_OVER"));
  question.leftText = T(LSTR("CHATCONFIG.CANCEL"));
  question.rightText = T(LSTR("CHATCONFIG.CONFIRM"));
  // The question may still be open when this screen is gone, hence the guard.
  question.rightHandler = lifetime.guard([this] { reset(); });
  showConfirmDialog(question);
}

void Crusade::reset() {
  // Its enemies belong to the crusade that ends.
  showLayer("battleLayer", false);
  askAnew("_reset");
}

// Serves the reset as well as the return from a fight whose end the server has not yet answered.
// The old crusade stays on the map until the reply comes, and remains if the reply is refused.
void Crusade::askAnew(FieldName part) {
  const auto show = [this](const Reply& reply) {
    // The result is asked for only where the record knows `_result`; otherwise having `_info` is
    // enough.
    if (!reply.record.has("_info") || (reply.record.knows("_result") && reply.result() != "success")) return;
    // Cleared first, because initPanel sets only the heroes that the record names; the others
    // would keep their wounds from the crusade before.
    clearAllCrusadeData(player);
    initPanel(reply.record["_info"].record());
  };
  send(request(part), "tbc", {.owner = lifetime, .handler = show, .purpose = newCrusade});
}

// --- the rules ---

void Crusade::fillRules() {
  // A lone space still takes up a line, which parts the story from the rules and leaves two empty
  // lines at the end.
  constexpr const char* emptyLine = "<text|normalButton| >";
  constexpr const char* story[] = {
      "CRUSADE.TEXT_DARK_WHITE_MOLTEN_VOLCANIC_BURST",
      "CRUSADE.TEXT_DARK_WHITE_DRAGON_TREASURE_REVEALS_TO_THE_WORLD",
      "CRUSADE.TEXT_DARK_WHITE_DREAMER_BEWARE_OF_YOUR_GREED",
      "CRUSADE.TEXT_DARK_WHITE_BECAUSE_THE_MORE_DANGEROUS_MAN_THAN_ARALIA",
      "CRUSADE.TEXT_DARK_WHITE_IS_THE_TREASURE_HUNTER_WITH_YOU",
      "CRUSADE.TEXT_DARK_WHITE_PROPHECY_OF_FIRE_VOLUME_VII",
  };
  // Some keys are split into two literals that C++ joins into one. A comma between the halves
  // would turn them into two entries, neither of them a whole key.
  constexpr const char* rules[] = {
      "CRUSADE.TEXT_NORMALBUTTON_BATTLE_RULES_",
      "CRUSADE.TEXT___NORMALBUTTON___ABOVE_1_LEVEL_20+_HEROES_CAN_PARTICIPATE_IN_THE_EXPEDITION",
      "CRUSADE.TEXT___NORMALBUTTON___2_DURING_THE_EXPEDITION_HP_AND_ENERGY_OF_BOTH_SIDE_WILL_NOT_RECOVER_AND_"
      "RESET",
      "CRUSADE.TEXT___NORMALBUTTON___3_DIED_HEROES_WILL_NOT_BE_RESURRECTED",
      "CRUSADE.TEXT___NORMALBUTTON___4_IF_THE_FIGHT_IS_NOT_OVER_IN_DUE_TIME_ALL_HEROES_OF_BOTH_SIDE_SHALL_BE_"
      "COUNTED_AS_DEAD",
      "CRUSADE.TEXT___NORMALBUTTON___5_PLAYERS_CAN_PARTICIPATE_THE_EXPEDITION_ONCE_A_DAY_VIP10_OR_HIGHER_CAN_"
      "PARTICIPATE_MULTIPLE_TIMES_A_DAY",
      "CRUSADE.TEXT_NORMALBUTTON_6_AFTER_DEFEATING_EVERY_WAVE_OF_ENEMY_YOU_CAN_OPEN_CHEST_TO_GET_GREATER_"
      "REWARDS_REWARDS",
      "CRUSADE.TEXT_NORMALBUTTON_7_YOU_CAN_ALSO_GET_DRAGONSCALE_COINS_FROM_THE_CHEST_WITH_THE_FIRST_RESET_OF_"
      "THE_EXPEDITION_DRAGONSCALE_COINS",
  };
  const auto list = panel->control<ListView>("listview");
  for (const char* line : story) list->addItem({T(LSTR(line))});
  list->addItem({emptyLine});
  for (const char* line : rules) list->addItem({T(LSTR(line))});
  for (int line = 0; line < 2; ++line) list->addItem({emptyLine});
}

}  // namespace qv::ui::crusade
