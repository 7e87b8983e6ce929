/*
 * Runs the arena screen from the panels that the server sends. initPanel spreads a panel over day,
 * opponents and defenders, and updateLastTime works out from day and the player what the large
 * button offers. The button acts on that stored offer, but a price is worked out anew before it is
 * paid, since time goes on meanwhile. Replies change the same state and then refresh the texts.
 * Some events are heard only from entering the screen until leaving it, through enteredScope.
 */
#include "screens/arena/arena.h"

#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"
#include "core/writing.h"
#include "net/notifydata.h"
#include "net/request.h"
#include "player/account.h"
#include "player/shops.h"
#include "screens/arena/arenateams.h"
#include "screens/arena/boards.h"
#include "screens/arena/opponentcard.h"
#include "screens/settings/bename.h"
#include "ui/followplayer.h"
#include "ui/guide.h"
#include "ui/layout/readnode.h"
#include "ui/openscreen.h"
#include "ui/payment.h"
#include "ui/toast.h"
#include "ui/widget/heroicon.h"
#include "view/numbers.h"
#include "view/sound.h"

namespace qv::ui {

namespace {

// With the step of 229 the cards stand at 171, 400 and 629, the second in the middle of the
// content.
constexpr Point firstCard{171, 258};
constexpr double cardStep = 229;
constexpr double arenaHeadScale = 0.76, arenaHeroLength = 60;
constexpr size_t defenderPlaces = 5;
constexpr double rankHeight = 34;  // of a medal, which leaves the words above it free

}  // namespace

Arena::Arena(const Message& panel) : Framework("pvp", {.screen = {.z = 30}}), content(make<Node>()) {
  mainLayer->addChild(content);
  // Has to come before initPanel, which writes into the nodes that are read here.
  createBoard();
  initPanel(panel);
  registerOnEnterHandler("onEnterwork", [this] { onEnterWork(); });
  // In the morning everybody has new fights.
  onNewDay(mainLayer, [this] { openPanel(); });
  registerUpdateHandler("updateLastTime", [this](double dt) { countSeconds(dt); });
  // With the list emptied, the next panel brings new opponents even if the rank has stayed the
  // same.
  ListenEvent(
      "StartPVPBattle", [this] { opponents.clear(); }, visibleEventScope);
  // Dropping the scope ends what listenHere has set up.
  registerOnExitHandler("onExitwork", [this] { enteredScope.reset(); });
  endLesson("openpvp");
}

// What concerns the arena only while it is the screen that the player sees.
void Arena::listenHere() {
  const auto listen = [this](const char* event, std::function<void(const Message&)> handler) {
    ListenEvent(
        event,
        [handler = std::move(handler)](const EventArguments& arguments) {
          if (const Message* reply = arguments.object.as<Message>()) handler(*reply);
        },
        *enteredScope);
  };
  // Must stand before the calls of listen, which use the scope. A scope left from an earlier entry
  // is destroyed here, so no event is handled twice.
  enteredScope.emplace();
  ListenEvent(
      "PvpNotifyData",
      [this] {
        const bool attacked = getNotifyDataValue("PvpNotifyData");
        ui["recordTag"]->setVisible(attacked);
        // It may have cost the rank.
        if (attacked) openPanel();
      },
      *enteredScope);
  // The server may tell the ranks by itself.
  listen("PvpRankList", [](const Message& reply) { openWindow<RankBoard>(reply["_rank_list"].records()); });
  listen("ChatRsp", [](const Message& reply) {
    if (reply["_say"]["_result"] == "success") showToast(T(LSTR("PVP.SHARE_SUCCESSFULLY")));
  });
}

void Arena::createBoard() {
  NodeReader(content, &ui).addNode(nodeList("arena", "main"));
  for (size_t place = 0; place < cards.size(); ++place) createCard(place);
  const auto listen = [this](const char* name, void (Arena::*handler)()) {
    onTap(name, [this, handler] { (this->*handler)(); });
  };
  listen("changeEnemy", &Arena::changeEnemy);
  listen("adjustHero", &Arena::adjustHero);
  listen("reqRankData", &Arena::reqRankData);
  listen("reqRecordBoard", &Arena::reqRecordBoard);
  listen("showRewardInfo", &Arena::showRewardInfo);
  listen("pvpShop", &Arena::pvpShop);
}

void Arena::createCard(size_t place) {
  // Each card has a table of its own, because the same layout is read three times with the same
  // names. The tappable nodes get numbers from 1, so the card at place 0 has "enemy1Icon" and
  // "challengeEnemy1".
  NodeTable& card = cards[place];
  NodeReader(content, &card).addNode(nodeList("arena", "opponent"));
  const std::string number = std::to_string(place + 1);
  card["card"]->setPosition(firstCard + Point{cardStep * static_cast<double>(place), 0});
  card["icon"]->setName("enemy" + number + "Icon");
  card["challenge"]->setName("challengeEnemy" + number);
  onTap("enemy" + number + "Icon",
        [this, place] {
          playEffect(sound("pvp", "clickEnemyHead"));
          // The handler keeps the place and not the opponent, since the list may be replaced or be
          // shorter than the cards.
          if (place < opponents.size()) showHeroInfo(opponents[place]);
        },
        {.button = card["icon"]});
  onTap("challengeEnemy" + number, [this, place] { challengeEnemy(place); },
        {.button = card["challenge"], .press = card["challenge_press"]});
}

// --- what the server says ---

void Arena::ask(FieldName part, Handler handler, int price) {
  // The diamonds are taken in apply, apart from the handler, and that part touches only the player
  // and not this screen. They go only on "success", and a request with price 0 takes none.
  sendPart("ladder", part, Value::table(),
           {.owner = lifetime,
            .apply =
                [price](const Reply& reply) {
                  if (price > 0 && reply.result() == "success") player.subrmb(price);
                },
            .handler = [handler = std::move(handler)](const Reply& reply) { handler(reply.record); },
            .pays = price > 0,
            .purpose = price > 0 ? "" : "arena"});
}

// Whatever else is being asked: fights, another day and new defenders change all of it.
void Arena::openPanel() {
  sendPart("ladder", "_open_panel", Value::table(),
           {.owner = lifetime, .handler = [this](const Reply& reply) { initPanel(reply.record); }});
}

void Arena::onEnterWork() {
  listenHere();
  ui["recordTag"]->setVisible(getNotifyDataValue("PvpNotifyData"));
  // The first entry still has the panel from the constructor and need not ask; each later one
  // fetches a new panel and stops here. So only the first goes on to ask a nameless player for a
  // name.
  if (std::exchange(hasEntered, true)) return openPanel();
  if (!getName(player).empty()) return;
  openNaming({.ispvp = true, .destroyHandler = lifetime.guard([this] { leaveScene(*this); })});
}

void Arena::initPanel(const Message& panel) {
  const auto number = [&](FieldName field) { return panel[field].int32(); };
  // The former rank is kept for the comparison at the end, while the texts in between already show
  // the new one.
  const int formerRank = std::exchange(currentRank, number("_rank"));
  day = {number("_left_count"), number("_buy_times"), panel["_last_bt_time"].integer()};
  const Size rank = createNumbers(ui["myRank"], formatNumWithComma(currentRank), -2, false, "big_pvp1");
  ui["myRank"]->setContentSize({rank.width, 0});
  // Only ever makes the number smaller: a height of 68 gives 0.5, and one of 20 stays at 1.
  ui["myRank"]->setScale(std::min(1.0, rankHeight / rank.height));
  setString(ui.get<Label>("gpsValue"), formatNumWithComma(number("_gs")));
  updateLastTime();
  initDefandHeroList(panel["_lineup"].integers());
  // Who comes back from elsewhere meets the same opponents, until he has fought or lost his place to one.
  if (currentRank != formerRank || opponents.empty()) initEnemyList(panel["_oppos"].records());
}

// Cards without an opponent are hidden, so an empty list hides all three. Opponents beyond the
// third are stored but not shown.
void Arena::initEnemyList(std::vector<Message> list) {
  opponents = std::move(list);
  for (size_t place = 0; place < cards.size(); ++place) {
    const NodeTable& card = cards[place];
    card["card"]->setVisible(place < opponents.size());
    if (place >= opponents.size()) continue;
    const Message& opponent = opponents[place];
    const Message summary = opponent["_summary"].record();
    showPlayerHead(card["head"], summary, arenaHeadScale);
    setString(card.get<Label>("name"), nameOfPlayer(summary["_name"].text()));
    setString(card.get<Label>("level"), std::to_string(summary["_level"].integer()));
    setString(card.get<Label>("rank"), formatNumWithComma(opponent["_rank"].integer()));
    setString(card.get<Label>("power"), formatNumWithComma(opponent["_gs"].integer()));
  }
}

// The first of the team stands at the right, where the enemy comes from.
void Arena::initDefandHeroList(const std::vector<std::int64_t>& heroes) {
  // Kept in the order of the server, as adjustHero passes them on; only the icons are turned
  // round. Of three heroes the last goes to "hero1" and the first to "hero3". The places are
  // emptied before the check, so a smaller team leaves no old icons.
  defenders.assign(heroes.begin(), heroes.end());
  for (size_t place = 0; place < defenderPlaces; ++place) {
    const auto holder = ui["hero" + std::to_string(place + 1)];
    holder->removeAllChildren();
    if (place >= defenders.size()) continue;
    const int tid = defenders[defenders.size() - 1 - place];
    holder->addChild(readhero::createIconByID(tid, {.len = arenaHeroLength, .state = "idle"}));
  }
}

// --- time ---

void Arena::countSeconds(double dt) {
  tick += dt;
  if (tick < 1) return;
  // What goes beyond the second is dropped, which does no harm: the time shown comes from the
  // server's clock and not from this sum.
  tick = 0;
  updateLastTime();
}

void Arena::updateLastTime() {
  const std::int64_t rest = arena::restOf(day, getServerTime());
  for (const char* name : {"cdText", "cdTime"}) ui[name]->setVisible(rest > 0);
  setString(ui.get<Label>("cdTime"), T(LSTR("PVP.AFTER__S"), getmsNString(rest)));
  setString(ui.get<Label>("leftTimeNum"),
            std::to_string(day.fights) + "/" + std::to_string(arena::fightsADay));
  // Stored, so that a tap on the button does what its caption says.
  offer = arena::offerOf(player, day, getServerTime());
  constexpr const char* captions[] = {"PVP.CHANGE_ANOTHER_LIST", "PVP.REST_NOW",
                                      "PVP.THE_NUMBER_OF_PURCHASES"};
  // The kind of the offer is the index, so the captions must stand in the order of Offer::Kind.
  setString(ui.get<Label>("changeEnemy_label"), T(LSTR(captions[static_cast<size_t>(offer.kind)])));
  ui["moneyInfo"]->setVisible(offer.price > 0);
  setString(ui.get<Label>("changeEnemyCost"), formatNumWithComma(offer.price));
}

// --- the buttons ---

void Arena::changeEnemy() {
  playEffect(sound("pvp", "clickChangeEnemy"));
  // Only new opponents are asked for at once and for nothing; the other two kinds put a question
  // to the player first.
  switch (offer.kind) {
    case arena::Offer::Kind::opponents:
      return ask("_apply_opponent",
                 [this](const Message& reply) { initEnemyList(reply["_oppos"].records()); });
    case arena::Offer::Kind::clearCoolDown:
      return resetCD();
    case arena::Offer::Kind::fights:
      return buyPvpTime();
  }
}

// The rest may be over, or the morning have brought new fights, while the player thinks about it.
std::optional<int> Arena::priceOf(arena::Offer::Kind kind) const {
  // Not the stored offer, which is as old as the last updateLastTime. If the kind has changed
  // there is no price, and so nothing to pay for.
  const arena::Offer now = arena::offerOf(player, day, getServerTime());
  return now.kind == kind ? std::optional(now.price) : std::nullopt;
}

void Arena::resetCD() {
  constexpr const char* question =
      "PVP.DO_YOU_NEED_TO_PAY_50_DIAMONDS_TO_RESET_THE_COMBAT_COOL_DOWN_TIME_SO_THAT_YOU_CAN_FIGHT_INSTANTLY";
  const auto pay = [this](int price) {
    ask(
        "_clear_battle_cd",
        [this](const Message& reply) {
          if (!(reply["_result"] == "success")) return;
          // Changed here after the server has agreed, so the button and the times follow without a
          // new panel.
          day.lastFight = 0;
          updateLastTime();
        },
        price);
  };
  // The price is handed over as a function and not as a number, so it can be asked for again at a
  // later moment.
  askToPay({.price = lifetime.guard([this] { return priceOf(arena::Offer::Kind::clearCoolDown); }),
            .question = [](int) { return T(LSTR(question)); },
            .pay = lifetime.guard(pay),
            .asksThePoor = false});
}

void Arena::buyPvpTime() {
  constexpr const char* question =
      "PVP.THIS_IS_YOUR__D_TIME_TODAY_TO_BUY_TICKETS\\N_NEED_TO_PAY__D_DIAMONDS_TO_ADD_FIVE_CHALLENGE_TIMES";
  const auto pay = [this](int price) {
    ask(
        "_buy_battle_chance",
        [this](const Message& reply) {
          if (!(reply["_result"] == "success")) return;
          day.purchases = reply["_buy_times"].int32();
          // Set to the full number of a day, not added to what is left.
          day.fights = arena::fightsADay;
          updateLastTime();
        },
        price);
  };
  // The question counts the purchase it asks about: after two today it speaks of the third.
  askToPay(
      {.price = lifetime.guard([this] { return priceOf(arena::Offer::Kind::fights); }),
       .question = lifetime.guard([this](int price) { return T(LSTR(question), day.purchases + 1, price); }),
       .pay = lifetime.guard(pay),
       .asksThePoor = false});
}

// Both limits are checked at the tap, with the server's time. The rest comes first, so a player
// who is resting and has no fights left hears only of the rest.
void Arena::challengeEnemy(size_t place) {
  if (place >= opponents.size()) return;
  const std::int64_t rest = arena::restOf(day, getServerTime());
  if (rest > 0) return showToast(T(LSTR("PVP.HEROES_REST_FOR__S"), getmsNString(rest)));
  if (day.fights == 0) return showToast(T(LSTR("PVP.NO_FIGHTS_LEFT_TODAY")));
  prepareFor<ArenaFight>(opponents[place]["_user_id"].integer());
}

void Arena::adjustHero() {
  playEffect(sound("pvp", "clickChangeTeam"));
  prepareFor<ArenaDefence>(defenders);
}

void Arena::reqRankData() {
  openScreen("ranklist", Value::record({{"index", 2}}));
}

void Arena::showRewardInfo() {
  openWindow<RulesBoard>(currentRank);
}

void Arena::reqRecordBoard() {
  // The notice of an attack is cleared only when the records have come and are shown, so a request
  // without a reply keeps it.
  ask("_query_records", whileHere([](const Message& reply) {
        openWindow<RecordBoard>(reply["_records"].records());
        changeNotifyData("PvpNotifyData", "_is_attacked", 0);
      }));
}

void Arena::pvpShop() {
  openScreen("shop", Value::record({{"id", arenaShop}}));
}

}  // namespace qv::ui
