/*
 * Sends the player's requests about treasures and turns the replies into screens, toasts or calls
 * back to the screen that asked. Each request goes through ask as one part of the "excavate"
 * message, with the owner whose life bounds the callbacks. Work on a reply is split: apply holds
 * what concerns the player or is shown in any case, handler tells the caller what came, and ended
 * closes the matter even without an answer.
 */
#include "screens/mines/minerequests.h"

#include "core/localstring.h"
#include "core/text.h"
#include "event/event.h"
#include "net/requestdata.h"
#include "player/excavation.h"
#include "player/herostates.h"
#include "screens/announce/announce.h"
#include "ui/openscreen.h"
#include "ui/toast.h"
#include "view/app.h"

namespace qv::ui {

namespace {

constexpr double rewardDelay = 0.2;  // the screen may close meanwhile

void ask(FieldName part, const Value& fields, Request request) {
  sendPart("excavate", part, fields, std::move(request));
}

// Drops the flag that ended receives, and accepts an empty function, which is the default in
// openMines.
std::function<void(bool)> runAfter(std::function<void()> ended) {
  return [ended = std::move(ended)](bool) {
    if (ended) ended();
  };
}

// The list that the reply brings opens on the screen that asked, or nowhere.
void askForRecords(FieldName part, const Value& fields, FieldName list, const Owner& owner,
                   RecordsHandler callback) {
  ask(part, fields,
      {.owner = owner,
       .handler = whileHere([list, callback = std::move(callback)](const Reply& reply) {
         callback(reply.record[list].records());
       }),
       .purpose = std::string(part)});
}

void showMines(std::int64_t treasure) {
  // Zero means no particular treasure, so the choice of screen depends on whether the player has
  // any. This reads the player's data, so it has to wait until the reply has been taken in.
  if (treasure == 0)
    return openScreen(excavation::getData(player).empty() ? "excavatesearch" : "excavatemap");
  if (!excavation::getData(player, treasure))
    return showToast(T(LSTR("EXCAVATE.INVITATION_INFORMATION_IS_INVALID_")));
  openScreen("excavatemap", Value::record({{"from", "chatLink"}, {"initId", treasure}}));
}

// An item has its id in _param1 and its amount in _param2, while other rewards have the amount in
// _param1. A type that is neither item nor gold is shown as diamonds, and an amount of zero or
// less shows nothing.
void showYield(const Message& reward) {
  const bool item = reward["_type"] == "item";
  announcement::Reward shown{.type = item ? "Item" : reward["_type"] == "gold" ? "Gold" : "Diamond"};
  if (item) shown.id = reward["_param1"].int32();
  shown.amount = reward[item ? FieldName("_param2") : "_param1"].int32();
  if (shown.amount <= 0) return;
  // The reward is captured by copy, because this function has returned by the time the timer
  // fires.
  ListenTimer(Timer::Once(rewardDelay), [shown](const auto&...) {
    announce(announcement::GetProp{.items = {shown}, .title = T(LSTR("excavatenet.1.10.1.002"))});
  });
}

}  // namespace

void openMines(const Owner& owner, std::int64_t treasure, std::function<void()> ended) {
  ask("_query_excavate_data", Value::table(),
      {.owner = owner,
       .handler = whileHere([treasure](const Reply&) { showMines(treasure); }),
       .ended = runAfter(std::move(ended))});
}

// The function is called without a test, so unlike the one for openMines it must not be empty.
void refreshMines(const Owner& owner, std::function<void()> refreshed) {
  ask("_query_excavate_data", Value::table(),
      {.owner = owner,
       .handler = whileHere([refreshed = std::move(refreshed)](const Reply&) { refreshed(); })});
}

void openDefence(const Owner& owner, std::int64_t treasure, std::int64_t applicant) {
  ask("_query_excavate_def", Value::record({{"_mine_id", treasure}, {"_applier_uid", applicant}}),
      {.owner = owner, .handler = whileHere([](const Reply& reply) {
                         // A reply without the treasure means that it can no longer be defended.
                         // Otherwise the map is told just to show the defence, and finds the
                         // treasure in what the reply brought.
                         if (!reply.record.has("_excavate"))
                           return showToast(T(LSTR("EXCAVATE.INVITATION_INFORMATION_IS_INVALID_")));
                         openScreen("excavatemap", Value::record({{"type", "defend"}}));
                       })});
}

void searchTreasure(const Owner& owner, std::function<void(const SearchResult&)> ended) {
  // The handler writes the result and ended passes it on. Both need the same object, and it has to
  // outlive this call, hence the shared pointer.
  auto result = std::make_shared<SearchResult>();
  ask("_search_excavate", Value::table(),
      {.owner = owner,
       .handler =
           [result](const Reply& reply) {
             // Both refusals return with searched still false, so the caller hears answered = true
             // and searched = false. Without an answer both are false, which is how a caller tells
             // a lost line from a refusal.
             if (reply.result() == "failed") {
               return showToast(T(LSTR("EXCAVATE.THIS_STUDY_DID_NOT_FIND_THE_TREASURE_PLEASE_TRY_AGAIN_LATER_"
                                       "THIS_EXPLORATION_NOT_CHARGED_")),
                                {.constant = 2});
             }
             if (reply.result() == "lack_money") {
               return showToast(T(LSTR("ERRORINFO.INSUFFICIENT_COINS")));
             }
             const Field found = reply.record["_excavate"];
             *result = {.searched = true,
                        .searchOwner = found["_owner"].text(),
                        .searchTypeid = found["_type_id"].int32()};
           },
       .ended =
           [result, ended = std::move(ended)](bool answered) {
             // Set here and not in the handler, since ended also runs when no reply has come. The
             // handler has to run first, or the caller would get a result without the find.
             result->answered = answered;
             ended(*result);
           },
       .pays = true});
}

void doClearExcavateBattle(const Owner& owner, std::function<void(bool success)> callback) {
  // The callback hears of a failure too, through its flag.
  ask("_clear_excavate_battle", Value::table(),
      {.owner = owner,
       .handler = [callback = std::move(callback)](const Reply& reply) { callback(reply.success); }});
}

void queryHistory(const Owner& owner, RecordsHandler callback) {
  askForRecords("_query_excavate_history", Value::table(), "_excavate_history", owner, std::move(callback));
}

void queryBattles(const Owner& owner, std::int64_t history, RecordsHandler callback) {
  askForRecords("_query_excavate_battle", Value::record({{"_id", history}}), "_battles", owner,
                std::move(callback));
}

void drawDefReward(const Owner& owner, std::int64_t history,
                   std::function<void(bool success, int vitality)> callback) {
  ask("_draw_excavate_def_rwd", Value::record({{"_id", history}}),
      {.owner = owner,
       .apply =
           [history](const Reply& reply) {
             // The tag goes when the server has granted the reward, so a refused claim leaves it
             // in place. Tags are kept under the id as text, hence the conversion.
             if (reply.success) removeExcavateHistoryRewardTag(player, std::to_string(history));
           },
       .handler =
           [callback = std::move(callback)](const Reply& reply) {
             callback(reply.success, reply.record["_draw_vitality"].int32());
           },
       .purpose = "defenceReward"});
}

void doGiveup(const Owner& owner, std::int64_t treasure, std::function<void()> callback) {
  ask("_drop_excavate", Value::record({{"_mine_id", treasure}}),
      {.owner = owner,
       .data = GiveUpTreasure{treasure},
       .apply =
           [](const Reply& reply) {
             // The failure and the yield are shown here, apart from the callback, which hears of
             // success alone. The reward is looked for by its own field, whatever the success flag
             // says.
             if (!reply.success) showToast(T(LSTR("excavatenet.1.10.1.001")));
             if (reply.record.has("_reward")) showYield(reply.record["_reward"].record());
           },
       .handler =
           [callback = std::move(callback)](const Reply& reply) {
             if (reply.success) callback();
           }});
}

}  // namespace qv::ui
