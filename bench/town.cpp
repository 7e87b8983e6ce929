/*
 * Measures the town's screens, feeding them made-up messages in place of a server's. Helper
 * functions build a scene together with its data, and town() passes them to measureScreen under a
 * name. Some scenes get their data through the constructor, a method or qv::player before they are
 * returned; others register a handler that dispatches a reply or opens a window once the scene is
 * entered. All of them share qv::player, which town() prepares before the first measurement.
 */
#include "net/requestentry.h"
#include "player/shops.h"
#include "screens.h"
#include "screens/arena/arena.h"
#include "screens/chat/chatrow.h"
#include "screens/crusade/crusade.h"
#include "screens/events/activitywindow.h"
#include "screens/guild/guildscene.h"
#include "screens/load.h"
#include "screens/login/serverlogin.h"
#include "screens/mines/history.h"
#include "screens/offers/rebateactivities.h"
#include "screens/raids/lists.h"
#include "screens/rankings/ranklist.h"
#include "screens/recharge/newrecharge.h"
#include "screens/settings/helpsupport.h"
#include "screens/shop/shop.h"
#include "screens/tavern/poptavernloot.h"
#include "screens/tavern/tavern.h"
#include "ui/layout/panel.h"

namespace bench {

namespace {

// With all that it shows once the server has answered. Handlers run in the order of their keys.
std::shared_ptr<qv::ui::Tavern> enterTavern() {
  auto tavern = std::make_shared<qv::ui::Tavern>();
  // The key matters: "serverAnswers" sorts before "showLoots", so a handler that town() adds under
  // that name to the same scene finds this answer already dispatched.
  tavern->registerOnEnterHandler("serverAnswers", [] {
    qv::Message reply = qv::downmsg("down_msg");
    for (int hero : {1, 2, 3, 4}) reply["_ask_magicsoul_reply"]["_id"].add(hero);
    qv::dispatch(reply);
  });
  return tavern;
}

std::shared_ptr<qv::ui::Shop> enterShop() {
  qv::Message shop = qv::downmsg("shop");
  shop["_id"] = 2;
  // An hour ahead of the player's own clock, so that the expiry lies in the future while the
  // screen is up.
  shop["_expire_time"] = qv::player.now() + 3600;
  for (int item = 101; item < 109; ++item) {
    qv::Message good = shop["_current_goods"].add();
    good["_id"] = item;
    good["_type"] = "gold";
    good["_price"] = 1000;
    good["_amount"] = 1;
  }
  // The goods go into qv::player before the scene is built, since the scene itself is given only a
  // number. That number must be the _id set above, here 2.
  qv::refreshShopData(qv::player, shop);
  return std::make_shared<qv::ui::Shop>(2);
}

std::shared_ptr<qv::ui::Arena> enterArena() {
  qv::Message panel = qv::downmsg("ladder_panel");
  panel["_rank"] = 100;
  panel["_left_count"] = 5;
  panel["_lineup"] = std::vector<std::int64_t>{1, 2, 3, 4, 5};
  // add() yields the new element, so each round appends one opponent with nothing but an avatar
  // set.
  for (int i = 0; i < 3; ++i) panel["_oppos"].add()["_summary"]["_avatar"] = 1;
  return std::make_shared<qv::ui::Arena>(panel);
}

// The chat with 500 messages, of which the list keeps the last.
struct ChatScreen : qv::ui::BaseScene {
  // The rows go in during construction, so every new ChatScreen pays for all 500 of them. The
  // panel is built upon the scene itself, which works because the base class is complete before
  // any member.
  ChatScreen() : BaseScene("chat"), panel(*this, qv::ui::layerList("chat", "chat"), {}) {
    const auto list = panel.control<qv::ui::ListView>("listviewWorld");
    for (int i = 0; i < 500; ++i) {
      qv::Message message = qv::downmsg("chat_message");
      message["_speaker_summary"]["_name"] = "Player " + std::to_string(i);
      // Avatars run from 1 to 50 and then start again: message 49 gets 50, message 50 gets 1.
      message["_speaker_summary"]["_avatar"] = 1 + i % 50;
      message["_content"] = "Has anybody beaten stage " + std::to_string(i) + " of this chapter yet?";
      message["_content_type"] = 1;
      qv::ui::chat::addChatRow(*list, "world_channel", message);
    }
  }
  qv::ui::Panel panel;
};

std::shared_ptr<qv::ui::rankings::RankList> enterRankings() {
  auto rankings = std::make_shared<qv::ui::rankings::RankList>(2);
  rankings->registerOnEnterHandler("serverAnswers", [] {
    qv::Message reply = qv::downmsg("down_msg");
    // Here rank does nothing but count. The entries are alike, and their place in the list is all
    // that tells them apart.
    for (int rank = 1; rank <= 50; ++rank)
      reply["_ladder_reply"]["_query_rankborad"]["_rank_list"].add()["_summary"]["_avatar"] = 1;
    qv::dispatch(reply);
  });
  return rankings;
}

// A full guild.
std::shared_ptr<qv::ui::guild::GuildScene> enterGuild() {
  qv::Message query = qv::downmsg("guild_query");
  for (int uid = 1; uid <= qv::guilds::maxGuildMember; ++uid) {
    qv::Message member = query["_info"]["_members"].add();
    member["_uid"] = uid;
    member["_summary"]["_name"] = "Player " + std::to_string(uid);
    member["_summary"]["_avatar"] = uid;
  }
  auto guild = std::make_shared<qv::ui::guild::GuildScene>();
  // The guild is filled before the scene is handed over, so it needs no handler and no dispatched
  // reply. enterCamp() builds on this.
  guild->showGuild(query);
  return guild;
}

// A camp to which every member has sent two heroes.
std::shared_ptr<qv::ui::guild::GuildScene> enterCamp() {
  qv::Message reply = qv::downmsg("query_hires");
  for (int uid = 1; uid <= qv::guilds::maxGuildMember; ++uid) {
    qv::Message user = reply["_users"].add();
    user["_uid"] = uid;
    user["_name"] = "Marten Ashdown";
    // The two heroes of a member always differ: member 1 sends heroes 1 and 2, member 50 sends 50
    // and 1.
    for (int hero : {uid, uid % 50 + 1}) user["_heroes"].add()["_hero"] = qv::newHeroRecord(hero);
  }
  // The camp belongs to the guild scene, so the whole guild is built and filled here too, and its
  // cost is part of what the camp takes.
  auto guild = enterGuild();
  guild->camp.showCamp(reply);
  guild->camp.showHeroPage(2);
  return guild;
}

// The seven days of purchases, in their window.
void openEvents() {
  qv::ui::loadEvents();
  qv::Message reply = qv::downmsg("activity_info_reply");
  qv::Message group = reply["_last_activity_info"].add();
  group["_group_id"] = "OpenServerActivity";
  for (int activity : {2, 1}) group["_activity_ids"].add(activity);
  qv::ui::makeWindow<qv::activitys::ActivityWindow>(qv::activitys::activityGroups(reply))->popWindow();
  // Dispatched only after popWindow(), so that the window is already there when the answer comes
  // in.
  qv::Message answer = qv::downmsg("down_msg");
  // One state for each of the seven days. They are mixed, so the days do not all look the same.
  for (int state : {1, 1, 2, 1, 4, 3, 3}) answer["_continue_pay_reply"]["_status"].add(state);
  qv::dispatch(answer);
}

// Rewards for purchases, with twenty thresholds.
void openOffer() {
  qv::Message offer = qv::downmsg("activity_record");
  offer["_type"] = "rmb_recharge";
  for (int amount = 1; amount <= 20; ++amount) {
    qv::Message tier = offer["_rewards"].add();
    tier["_amount"] = amount;
    // Three rewards in each of twenty tiers make sixty in all.
    for (int item : {218, 390, 369}) {
      qv::Message reward = tier["_rewards"].add();
      reward["_type"] = "item";
      reward["_id"] = item;
    }
  }
  qv::make<qv::ui::RebateActivities>(offer.value())->create();
}

}  // namespace

// Where a player spends what he has.
void town() {
  // Must come first, since the screens below read the player that this sets up.
  setUpAdvancedPlayer();
  qv::player.setRechargeSum(27000);
  measureScreen("town.arena", 300, enterArena);
  measureScreen("town.rankings", 300, enterRankings);
  measureScreen("town.shop", 300, enterShop);
  measureScreen("town.tavern", 300, enterTavern);
  measureScreen("town.tavern_loots", 300, [] {
    auto tavern = enterTavern();
    tavern->registerOnEnterHandler("showLoots", [] {
      qv::ui::LootInfo info{.kind = {.type = "gold", .ten = true}, .cost = qv::getTavernCost("gold", true)};
      // Ten items, 101 to 110, to match the ten that the kind above announces. The cost is looked
      // up for that same type and ten.
      for (int item = 101; item < 111; ++item) info.loots.push_back({item});
      qv::ui::popTavernLoot(info);
    });
    return tavern;
  });
  measureScreen("town.chat", 10, [] { return std::make_shared<ChatScreen>(); });
  // Scrolling needs a scene that is already up, so this one is pushed by hand and stepped once
  // without letting time pass. The reset after the frames clears it away, or the screens measured
  // next would start with the chat still there.
  const auto chat = std::make_shared<ChatScreen>();
  qv::pushScene(chat);
  ::engine::director().step(0);
  Scrolled scrolled{*chat};
  measureFrames("town.chat_scrolled", scrolled, 300);
  ::engine::director().reset();
  // A bare scene carries the window. The window opens in the handler, when the scene has been
  // entered, because before that there is nothing for it to lie on. The offer, help, raid and mine
  // screens below work the same way.
  measureScreen("town.events", 300, [] {
    auto hub = std::make_shared<qv::ui::BaseScene>("events");
    hub->registerOnEnterHandler("openEvents", [] { openEvents(); });
    return hub;
  });
  measureScreen("town.offer", 300, [] {
    auto hub = std::make_shared<qv::ui::BaseScene>("offers");
    hub->registerOnEnterHandler("openOffer", [] { openOffer(); });
    return hub;
  });
  measureScreen("town.help", 300, [] {
    auto hub = std::make_shared<qv::ui::BaseScene>("help");
    hub->registerOnEnterHandler("openHelp", [] { qv::helpsupport::create(); });
    return hub;
  });
  measureScreen("town.accounts", 300, [] {
    auto entrance = std::make_shared<qv::ui::ServerLogin>();
    // Asks for the current login scene instead of capturing entrance: a handler that held the
    // shared_ptr would keep its own scene alive for good.
    entrance->registerOnEnterHandler("openLogin", [] { qv::ui::ServerLogin::currentNewbie()->openLogin(); });
    return entrance;
  });
  measureScreen("town.guild", 300, enterGuild);
  measureScreen("town.raid_damage", 300, [] {
    auto map = std::make_shared<qv::ui::BaseScene>("raid");
    map->registerOnEnterHandler("showDamage", [] {
      qv::Message damages = qv::downmsg("instance_damage");
      // Damages climb in steps of 1000 from the first member to the last, so no two rows show the
      // same number.
      for (int member = 1; member <= qv::guilds::maxGuildMember; ++member)
        damages["_damages"].add()["_damage"] = member * 1000;
      qv::ui::openedOnce<qv::ui::raidwindows::DamageList>()->show(damages);
    });
    return map;
  });
  measureScreen("town.guild_camp", 300, enterCamp);
  measureScreen("town.crusade", 300, [] {
    qv::Message info = qv::downmsg("tbc_info");
    info["_cur_stage"] = 7;
    return std::make_shared<qv::ui::crusade::Crusade>(info);
  });
  measureScreen("town.mine_history", 300, [] {
    auto scene = std::make_shared<qv::ui::BaseScene>("mines");
    scene->registerOnEnterHandler("showAttacks", [] {
      // downmsg() runs once here, and the vector fills its hundred places from that one message.
      const std::vector<qv::Message> attacks(100, qv::downmsg("excavate_history"));
      qv::ui::openWindow<qv::ui::ExcavateHistory>(attacks);
    });
    return scene;
  });
  measureScreen("town.recharge", 300, [] {
    auto tavern = std::make_shared<qv::ui::Tavern>();
    tavern->registerOnEnterHandler("buyDiamonds", [] { qv::ui::recharge::openRecharge(); });
    return tavern;
  });
}

}  // namespace bench
