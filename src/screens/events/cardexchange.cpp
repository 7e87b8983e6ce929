/*
 * Shows how many cards of three kinds the player holds, and lets him turn one in for a reward. A
 * tap on a card opens a window with the prizes of that kind; its button passes control back to the
 * page, which sends the exchange. The same request type serves for asking and for exchanging, and
 * either reply goes through show(), which draws the page again with the new counts. The kind, from
 * 1 to 3, runs through all of it and picks the entry in cards, the rows of the prize table and the
 * number sent.
 */
#include "screens/events/cardexchange.h"

#include <utility>

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/text.h"
#include "net/request.h"
#include "player/player.h"
#include "screens/events/rewards.h"
#include "tables/parameter.h"
#include "ui/dialog.h"
#include "ui/layout/readnode.h"
#include "ui/popwindow.h"
#include "ui/widget/itemicon.h"
#include "ui/widget/rewardcard.h"

namespace qv::activitys {

namespace {

struct Card {
  int item;
  FieldName field;     // of the reply: how many the player has
  const char* button;  // on the page, as the label below it
  const char* count;
  const char* key;  // of its texts
  const char* picture;
};
using parameter::gold_card_id, parameter::silver_card_id, parameter::copper_card_id;
// The order is the meaning of kind: gold is 1 and stands at index 0, copper is 3 and stands at
// index 2. Moving an entry would change which card the server is asked to take.
constexpr Card cards[] = {
    {gold_card_id, "_goldcard_number", "mGoldenCardBtn", "mGoldCardName", "GOLDCARD", "GoldenCard"},
    {silver_card_id, "_silvercard_number", "mSilverCardBtn", "mSilverCardName", "SILVERCARD", "SilverCard"},
    {copper_card_id, "_coppercard_number", "mCopperCardBtn", "mCopperCardName", "BRONZECARD", "CopperCard"}};

constexpr const char* cardPurpose = "card";

std::string keyOf(const std::string& name) {
  return "ACTIVITY.EVERYDAYHAPPY_" + name;
}

std::string text(const std::string& name) {
  return T(LSTR(keyOf(name)));
}

// What a card can bring, and the way to find out.
class CardWindow : public ui::PopWindow {
 public:
  CardWindow(int kind, int held, std::function<void()> exchange) : PopWindow("everydayhappy") {
    const Card& card = cards[kind - 1];
    ui::editorui(ui::nodeList("events", "ActiveHappyEveryDayPopUp"), ui, container);
    setString(ui.get<Label>("mPopUpExplain"), text("POPUP_" + std::string(card.key)));
    setString(ui.get<Label>("mExistingNum"), "x" + std::to_string(held));
    initSpriteWithFrame(ui.get<Sprite>("mCardIcon"),
                        "UI/alpha/HVGA/activity/ChristmasActivities/Activity_HappyEveryDay/" +
                            std::string(card.picture) + ".png");
    addPrizes(kind);
    leaveBy("close");
    // The handler can keep a reference to card because cards lives as long as the program. With no
    // card held, the window stays and a dialog tells of the lack.
    onTap("mOpenBtn", [this, &card, held, exchange = std::move(exchange)] {
      if (held > 0) return destroy(exchange);
      showConfirmDialog({.text = text("POPUP_" + std::string(card.key) + "LACK")});
    });
  }

 private:
  void addPrizes(int kind) {
    constexpr double length = 58;
    for (const DataRow* prize : getDataTable("activity/EveryDayHappyConfig")->rows()) {
      // The table holds the prizes of all the kinds together.
      if (prize->integer("card") != kind) continue;
      const std::string& type = prize->text("type");
      // Gold and diamonds go by their type name; any other prize goes by the number in its id
      // column.
      const Value id = type == "Gold" || type == "Diamond" ? Value(type) : Value(prize->integer("id"));
      auto icon = readequip::createIcon(id, length);
      icon->setPosition(prize->number("x"), prize->number("y"));
      ui["mItemNode"]->addChild(icon);
      onTap(
          "prize" + std::to_string(prize->integer("prize")),
          [this, id] {
            readequip::popCard(readequip::getDetailCard(id, {}, {.anchor = {0.5, 0.5}}), shared_from_this());
          },
          {.button = icon});
    }
  }
};

// 1 asks for the counts; 2, 3 and 4 turn in a gold, silver or copper card.
Message exchangeRequest(int what) {
  Message message = upmsg("every_day_happy");
  message["_every_day_happy"] = what;
  return message;
}

}  // namespace

EveryDayHappyPage::EveryDayHappyPage() {
  ask();
}

void EveryDayHappyPage::ask() {
  send(exchangeRequest(1), "every_day_happy", lifetime, [this](const Reply& reply) { show(reply.record); });
}

void EveryDayHappyPage::show(const Message& reply) {
  showLayout("ActiveHappyEveryDay");
  write("mActivityTime", text("ACTIVITYTIME") + " " + text("TIME"));
  onTap("mExplainBtn", [] { explain(text("ACTIVITYTITLE"), text("CONTENR")); });
  for (int kind = 1; kind <= static_cast<int>(std::size(cards)); ++kind) {
    const Card& card = cards[kind - 1];
    const int held = reply[card.field].int32();
    write(card.count, T(LSTR(keyOf(card.key)), held));
    // The count is fixed in the handler, which is right until the next show() sets a new one.
    onTap(card.button, [this, kind, held] {
      // The window can outlast the page's interest in it, so the callback that uses the page goes
      // through the guard of its lifetime.
      ui::openWindow<CardWindow>(kind, held, lifetime.guard([this, kind] { exchange(kind); }));
    });
  }
}

void EveryDayHappyPage::exchange(int kind) {
  if (isAsking(cardPurpose)) return;
  constexpr int opened = 2;
  // Shifted by one because 1 is taken by the question for the counts: silver, kind 2, is sent as
  // 3.
  send(exchangeRequest(kind + 1), "every_day_happy",
       {.owner = lifetime,
        // The card is gone, so the player learns what for, wherever he is.
        .apply =
            [kind](const Reply& reply) {
              // Any other status means no exchange, so neither the rewards nor the loss of the
              // card is booked.
              if (reply.record["_status"].integer() != opened) return;
              const std::vector<Message> rewards = reply.record["_rewards"].records();
              player.addRewards(rewards);
              player.consumeEquip(cards[kind - 1].item);
              showRewards(rewards, rewards.size() > 1 ? "starshop" : "gold");
            },
        .handler = [this](const Reply& reply) { show(reply.record); },
        .ended =
            [this](bool answered) {
              // The card may or may not have been taken, so the counts are fetched again.
              if (!answered) ask();
            },
        .purpose = cardPurpose});
}

}  // namespace qv::activitys
