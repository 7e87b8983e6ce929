/*
 * Draws the reward pool and carries the player's taps to the server. A tap selects an item,
 * apply() lets the pool decide whether a question comes first, and sendApply() sends the wish; the
 * reply then changes the pool, from which refresh() writes the rows again. The rows carry their
 * item id, which ties the list to the pool. A second layer shows one queue and remembers the price
 * of a jump for jump().
 */
#include "screens/raids/rewardpoolwindow.h"

#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"
#include "player/guilds.h"
#include "screens/guild/guildlooks.h"
#include "screens/guild/guildtheme.h"
#include "ui/closedarea.h"
#include "ui/payment.h"
#include "ui/toast.h"
#include "ui/widget/itemicon.h"
#include "ui/widget/rewardcard.h"
#include "ui/widget/richtext.h"

namespace qv::ui::raidwindows {

namespace {

// The purpose under which a wish is sent; apply() does nothing while such a request is under way.
constexpr const char* wishing = "wish";

}  // namespace

void RewardPoolWindow::open() {
  nameHandlers();
  OpenPanel::open("raids", "reward");
}

void RewardPoolWindow::nameHandlers() {
  logic.leaveBy("close", [this] { close(); });
  // The row has to be selected first, since apply() and reqDetail() take their item from
  // `selected`.
  logic.on("applyItem", [this](int row) {
    select(row);
    apply();
  });
  logic.on("reqDetail", [this](int row) {
    select(row);
    reqDetail();
  });
  logic.on("showDetail", [this](int row) { showDetail(row); });
  logic.on("hideDetail", [this](int) { hideDetail(); });
  logic.on("doReqItem", [this](int) { apply(); });
  // The two layers differ just in their suffix: "conformLayer" gives "conformApply" and
  // "cancelApply", "conformLayer2" gives "conformApply2" and "cancelApply2".
  for (const char* layerName : {"conformLayer", "conformLayer2"}) {
    const std::string number = std::string(layerName).substr(std::string("conformLayer").size());
    logic.on("conformApply" + number, [this, layerName](int) {
      // `self` keeps the window alive as long as the payment question holds this function, which
      // uses `this`. The layer is hidden and the wish sent once the player agrees, not at the tap.
      const auto agree = [this, self = shared_from_this(), layerName](int) {
        hide(layerName);
        sendApply();
      };
      askToPay({.pay = agree});
    });
    logic.leaveBy("cancelApply" + number, [this, layerName] { hide(layerName); });
  }
  // Agreeing to a long queue starts apply() again with the warning done, so the question about a
  // move can still follow.
  logic.on("conformApply3", [this](int) {
    hide("conformLayer3");
    apply(true);
  });
  logic.leaveBy("cancelApply3", [this] { hide("conformLayer3"); });
  logic.leaveBy("closeRewarDetailLayer", [this] { hide("rewardDetailLayer"); });
  logic.on("conformJump", [this](int) {
    hide("jumpLayer");
    // The cost is copied when the request goes out, because showQueue() may put another queue's
    // price into `jumpCost` before the reply comes. The points are taken off after success, not in
    // advance.
    guild::askGuild("_guild_jump", Value::table(),
                    {.owner = shared_from_this(),
                     .apply =
                         [cost = jumpCost](const Reply& reply) {
                           if (reply.success) player.addPoint("guildpoint", -cost);
                         },
                     .handler =
                         [this](const Reply& reply) {
                           if (reply.success) jumped(reply.record["_app_queue"].record());
                         }});
  });
  logic.leaveBy("cancelJump", [this] { hide("jumpLayer"); });
}

// --- the items ---

void RewardPoolWindow::show(const Message& drop) {
  if (!panel) return;
  pool = RewardPool::read(drop);
  const auto list = panel->control<ListView>("rewardList");
  list->clear();
  // The second text stays empty here, as refresh() writes it from the pool. The item id goes along
  // as the row's extra data.
  for (const PoolItem& item : pool.items)
    list->addItem({fillPatterns("<item|%d|0.8>", {item.itemId}), "", itemName(item.itemId)}, item.itemId);
  refresh();
}

// Changes the existing rows instead of building them again. Each row's id must be found in the
// pool, which holds because show() makes both from the same message.
void RewardPoolWindow::refresh() {
  constexpr double longestText = 212;
  const auto list = layer("mainLayer").ui.control<ListView>("rewardList");
  for (int place = 1; place <= list->getListDataNum(); ++place) {
    const ListRow& row = *list->getListData(place);
    const PoolItem& item = *pool.item(row.extraData.integer());
    const bool own = item.itemId == pool.applyItemId;
    const auto text = row.controllers.control<RichText>("itemNum");
    text->setString(pool.describe(item));
    text->fitWidth(longestText);
    row.controllers["alreadyApply"]->setVisible(own);
    row.controllers["noApply"]->setVisible(!own);
    row.controllers.control<Button>("conform")->setVisible(item.applyNum > 0);
  }
}

// A row that does not exist selects 0, the value for no item.
void RewardPoolWindow::select(int row) {
  const ListRow* tapped = layer("mainLayer").ui.control<ListView>("rewardList")->getListData(row);
  selected = tapped ? tapped->extraData.integer() : 0;
}

// The card belongs to the pressed row's item and is held weakly, so hideDetail() can be called
// whether or not one is still there.
void RewardPoolWindow::showDetail(int row) {
  hideDetail();
  const ListRow* pressed = layer("mainLayer").ui.control<ListView>("rewardList")->getListData(row);
  if (!pressed) return;
  const auto shown = readequip::getDetailCard(pressed->extraData);
  readequip::showCardAbove(shown, pressed->controllers["detail"], layer("mainLayer").mainLayer, 20);
  card = shown;
}

void RewardPoolWindow::hideDetail() {
  if (const auto shown = card.lock()) shown->removeFromParent();
}

// --- the player's wish ---

void RewardPoolWindow::apply(bool warned) {
  // An item that is not in the pool ends the matter here, as does a wish whose reply is still
  // awaited.
  const PoolItem* wish = pool.item(selected);
  if (!wish || isAsking(wishing)) return;
  const std::string name = itemName(selected), former = itemName(pool.applyItemId);
  const auto ask = [this](const char* layerName, const std::string& question) {
    setString(layer(layerName).ui.get<Label>("hintText1"), question);
    layer(layerName).setVisible(true);
  };
  // Four of the five cases stop here with a message or a question; only Ask::nothing sends at
  // once. Moving and withdrawing use separate layers, whose agreement leads through the payment
  // question to sendApply().
  switch (pool.askFor(player, *wish, warned)) {
    case Ask::levelTooLow:
      return tellLevelTooLow(T(LSTR("guildreward.2.0.0.001")));
    case Ask::queueTooLong: {
      const NodeTable& ui = layer("conformLayer3").ui;
      ui.control<RichText>("hintText1")->setString(T(LSTR("guildreward.2.0.0.002"), wish->leftNum, name));
      ui.control<RichText>("hintText2")->setString(T(LSTR("guildreward.2.0.0.003")));
      return layer("conformLayer3").setVisible(true);
    }
    case Ask::move:
      return ask("conformLayer", T(LSTR("guildreward.1.10.001"), former, pool.rank, former, name));
    case Ask::withdraw:
      return ask("conformLayer2", T(LSTR("guildreward.1.10.002"), former, pool.rank, former));
    case Ask::nothing:
      sendApply();
  }
}

// The same words join a queue and leave it, so a second tap has to wait.
void RewardPoolWindow::sendApply() {
  // The item is copied into the handler, because another tap may change `selected` before the
  // reply. What the reply names as `_refund` is added to the player's guild points.
  guild::askGuild(
      "_instance_apply", Value::record({{"_raid_id", pool.raid}, {"_item_id", selected}}),
      {.owner = shared_from_this(),
       .apply = [](const Reply& reply) { player.addPoint("guildpoint", reply.record["_refund"].int32()); },
       .handler =
           [this, item = selected](const Reply& reply) {
             if (reply.success) applied(item, reply.record["_app_queue"].record());
           },
       .purpose = wishing});
}

// The pool has to be changed first, since the rows and the queue layer are both drawn from it. The
// layer is filled again only if it is open for this very item.
void RewardPoolWindow::applied(int item, const Message& queue) {
  pool.queued(item, queue["_rank"].int32());
  refresh();
  if (layer("rewardDetailLayer").getVisible() && queueItem == item) showQueue(queue);
}

// --- one queue ---

void RewardPoolWindow::reqDetail() {
  // The layer stays as it is until the reply comes; showQueue() then fills it and makes it
  // visible.
  guild::askGuild(
      "_guild_app_queue", Value::record({{"_item_id", selected}}),
      {.owner = shared_from_this(), .handler = [this](const Reply& reply) { showQueue(reply.record); }});
}

// Fills the layer completely before showing it, and stores the item, the jumps and their price for
// later calls.
void RewardPoolWindow::showQueue(const Message& queue) {
  const NodeTable& ui = layer("rewardDetailLayer").ui;
  queueItem = queue["_item_id"].int32();
  jumpTimes = queue["_jump_times"].int32();
  jumpCost = queue["_cost_money"].int32();
  const auto list = ui.control<ListView>("rewardList");
  list->clear();
  int place = 0;
  for (const Message& summary : queue["_summary"].records())
    list->addItem(
        {guild::memberHead(guilds::readSummary(summary)), fillPatterns("<artnum|white|%d>", {++place})});
  ui["noApplyer"]->setVisible(list->isEmpty());
  const std::int64_t left = queue["_item_count"].integer();
  ui.control<RichText>("itemNum")->setString(T(LSTR("guildreward.1.10.014"), left));
  ui.control<RichText>("item")->setString(fillPatterns("<item|%d>", {queueItem}));
  // The time for the officers' decision is told only while pieces are left.
  ui.control<RichText>("hint1")->setString(left > 0 ? timeText(queue["_timeout"].integer(), getServerTime())
                                                    : "");
  // The message may be about a queue in which the player does not stand, so his rank is taken over
  // for his own item alone. This must come before showPlace(), which prints it.
  if (queueItem == pool.applyItemId) pool.rank = queue["_rank"].int32();
  showPlace();
  layer("rewardDetailLayer").setVisible(true);
}

// The place is written just for the player's own queue; for others the line is emptied, or the
// text of the queue shown before would remain.
void RewardPoolWindow::showPlace() {
  const NodeTable& ui = layer("rewardDetailLayer").ui;
  const bool own = queueItem == pool.applyItemId;
  ui.control<RichText>("hint2")->setString(own ? T(LSTR("guildreward.1.10.013"), pool.rank) : "");
  ui["alreadyApply"]->setVisible(own);
  ui["noApply"]->setVisible(!own);
}

// Needs the price that showQueue() has stored. The first in the queue has nobody to pass, and
// whoever has exactly the price can pay: 50 points are enough for a cost of 50.
void RewardPoolWindow::jump() {
  if (pool.rank == 1) return showToast(T(LSTR("guildreward.1.10.009")));
  if (jumpCost > player.getPoint("guildpoint")) return showToast(T(LSTR("applyreward.1.10.015")));
  constexpr double longestLine = 340;
  const auto text = layer("jumpLayer").ui.control<RichText>("hintText1");
  // The first sentence takes the number of members ahead, which is 3 at rank 4.
  text->setString(T(LSTR("guildreward.1.10.005"), pool.rank - 1) + T(LSTR("guildreward.1.10.006")) +
                  T(LSTR("guildreward.1.10.007"), pool.rank, jumpTimes) +
                  T(LSTR("guildreward.1.10.008"), jumpCost));
  text->fitWidth(longestLine);
  layer("jumpLayer").setVisible(true);
}

// showQueue() comes before refresh(), because it puts the new rank into the pool and the rows read
// it from there.
void RewardPoolWindow::jumped(const Message& queue) {
  showToast(T(LSTR("guildreward.1.10.017")));
  showQueue(queue);
  refresh();
}

}  // namespace qv::ui::raidwindows
