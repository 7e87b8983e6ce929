/*
 * Runs the tavern scene: three boards, the draws made from them, and the lessons that lead through
 * the first draws. A tap goes from a board through doClickBuy to doDraw, which settles the price;
 * sendDraw asks the server, and showLoots opens the window with the result. That window can call
 * doDraw again, so the checks there cover repeated draws too. Costs stay unrefreshed until the
 * request for the magic heroes has ended, and teachLimitType restricts what reacts while a lesson
 * is on.
 */
#include "screens/tavern/tavern.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "host/log.h"
#include "net/request.h"
#include "net/requestdata.h"
#include "player/playerlimit.h"
#include "player/readequip.h"
#include "player/stages.h"
#include "player/tavern.h"
#include "screens/tavern/poptavernloot.h"
#include "ui/followplayer.h"
#include "ui/guide.h"
#include "ui/handydialog.h"
#include "ui/payment.h"
#include "ui/report.h"
#include "ui/widget/itemicon.h"
#include "view/geometry.h"

namespace qv::ui {

namespace {

constexpr double boardLeft = 20, boardBottom = 14, boardMargin = 6;
const std::string magicArea = "Magic Soul Box";

// Reports name the boxes that have sounds.
void reportClick(const std::string& box, const char* button) {
  if (box != "magic") report("tavern", (box == "gold" ? "clickGold" : "clickBronze") + std::string(button));
}

// A hero by his own number, or by that of his soul stones; 0 for anything else.
int heroOf(std::int64_t id) {
  // An equip that composes into a hero counts as his soul stone. The 0 for anything else is what
  // createMagicHeroDetail tests before it shows a card.
  const std::string_view type = itemType(static_cast<int>(id));
  if (type == "hero") return static_cast<int>(id);
  return type == "equip" ? readequip::getComposedID(static_cast<int>(id)) : 0;
}

}  // namespace

Tavern::Tavern() : Framework("tavern"), boardLayer(make<Node>()) {
  keepAtEdges(boardLayer, [](const DisplayVertex& edges) {
    // Follows the left edge of the display, but never comes closer than 20: an edge at 10 gives
    // 20, one at 40 gives 46.
    return Point{std::max(boardLeft, edges.left + boardMargin), boardBottom};
  });
  mainLayer->addChild(boardLayer);
  // Has to come before the handlers below, since they look up boards by name.
  createBoards();
  followPlayer(boardLayer, [this] { refreshItemLayer(); });
  createFirstTeach();
  registerOnEnterHandler("enterTavern", [this] { refreshMagicHeroIcon(); });
  registerUpdateHandler("countdown", [this](double) {
    refreshCosts();
    // Who has missed the only button that reacts sees the finger again.
    if (!teachLimitType.empty() && !isPaying()) teachButton(teachLimitType);
  });
}

void Tavern::createBoards() {
  for (const std::string box : {"bronze", "gold", "magic"}) {
    boards.push_back(std::make_unique<TavernBoard>(box, boardLayer));
    listen(*boards.back(), *this);
  }
  btRegisterClick(
      {.key = "magic_heroes"},
      {.checkClickHandler =
           [this](Point point) { return teachLimitType.empty() && board("magic").contains(point); },
       .pressHandler = [this](Point point) { createMagicHeroDetail(point); },
       .cancelPressHandler = [this](Point) { destroyMagicHeroDetail(); }});
}

void Tavern::listen(TavernBoard& board, Surface& touches) {
  // The handlers keep their own copy of the name, as they are called long after this method has
  // returned.
  const std::string box = board.box;
  board.listen(touches,
               {.view = [this, box] { doClickCheck(box); },
                .draw = [this, box](bool ten) { doClickBuy(box, ten); },
                .allows = [this, box](const std::string& button) { return allowsButton(box, button); }});
}

// The name must be one of the three made in createBoards; the result of the search is not checked.
TavernBoard& Tavern::board(const std::string& box) {
  return **std::find_if(boards.begin(), boards.end(), [&](const auto& board) { return board->box == box; });
}

void Tavern::refreshItemLayer() {
  // Showing and unlocking have separate VIP levels: a visible magic board can still be locked,
  // which doDraw checks. With the board hidden, the other two move from 0 and 240 to 95 and 400.
  const bool showsMagic = player.vipLevel() >= playerlimit::getAreaShowvip(magicArea);
  board("magic").container->setVisible(showsMagic);
  board("magic").container->setPosition(480, 0);
  board("bronze").container->setPosition(showsMagic ? 0 : 95, 0);
  board("gold").container->setPosition(showsMagic ? 240 : 400, 0);
}

void Tavern::refreshCosts() {
  if (!showsCosts) return;
  for (const auto& board : boards) board->refresh();
}

// --- draws ---

void Tavern::doClickCheck(const std::string& box) {
  reportClick(box, "Buy");
  board(box).showBuyPage(true);
  teachSingleDraw(box);
  report("tavern", "scrollBoardAnim");
}

void Tavern::doClickBuy(const std::string& box, bool ten) {
  reportClick(box, ten ? "Ten" : "Once");
  doDraw(box, ten);
  // Ends after doDraw, so the price has been asked for while this lesson was still open.
  if (box == "bronze" && !ten) endTeach("tavernEnch");
}

void Tavern::doDraw(const std::string& box, bool ten) {
  const int vip = playerlimit::getAreaUnlockvip(magicArea);
  if (box == "magic" && vip > player.vipLevel()) {
    const char* text = "TAVERN.VIP_LEVEL_TO_D_LEVELS_TO_UNLOCK_THIS_FEATURE_NEED_CHARGE";
    return showHandyDialog(HandyDialog::toRecharge, {.explaination = T(LSTR(text), vip)});
  }
  const TavernCost cost = getTavernCost(box, ten);
  // A free turn covers a single draw, and for the magic box also ten. It is a function because the
  // turn may change while the player decides; price asks again instead of using an old answer.
  const auto isFree = [box, ten] { return isTavernFree(player, box) && (!ten || box == "magic"); };
  askToPay({.price = lifetime.guard([this, isFree, cost]() -> std::optional<int> {
              if (isFree()) return 0;
              // Outside a lesson the normal cost applies. In a lesson only a free draw goes
              // through: otherwise the lesson is ended and no price is returned.
              if (teachLimitType.empty()) return cost.number;
              endFirstTeach();
              return std::nullopt;
            }),
            .pay = lifetime.guard([this, box, ten](int price) { sendDraw(box, ten, price); }),
            .coin = cost.gold ? "gold" : "diamond",
            .isSmall = isFree()});
}

void Tavern::sendDraw(const std::string& box, bool ten, int price) {
  if (box == "bronze" && !ten) endTeach("FTBronzeOne");
  if (box == "gold" && !ten) {
    reportTeach("FTGoldOne");
    endTeach("FTGoldOne");
  }

  Message message = upmsg("tavern_draw");
  message["_draw_type"] = ten ? 1 : 0;
  message["_box_type"] = tavernBoxType(box);
  // The price alone tells whether the draw was free, so the message and the booked data agree with
  // what askToPay settled.
  const bool free = price == 0;
  message["_free"] = free ? 1 : 0;
  send(std::move(message), "tavern_draw",
       {.owner = lifetime,
        .data = TavernDraw{box, free, ten, getTavernCost(box, ten).gold, price},
        .handler = [this, box,
                    ten](const Reply& reply) { showLoots(box, ten, reply.record["_item_ids"].integers()); },
        .ended =
            [this, box, ten](bool answered) {
              // An answered draw carries the lesson on through the destroyHandler in showLoots.
              // Only without an answer is it continued here, so it does not advance twice.
              if (answered) return;
              // The lesson goes on without a draw that was refused.
              if (const auto goOn = lessonAfterDraw(box, ten)) goOn();
            },
        .pays = true});
}

void Tavern::showLoots(const std::string& box, bool ten, const std::vector<std::int64_t>& words) {
  if (!ten) board(box).refreshFirstDrawAd();
  popTavernLoot({.kind = {.type = box, .ten = ten},
                 .loots = lootsOf(words),
                 .cost = getTavernCost(box, ten),
                 .tavernHandler = lifetime.guard([this, box, ten] { doDraw(box, ten); }),
                 .destroyHandler = lessonAfterDraw(box, ten)},
                scene);
}

// --- the heroes of the magic box ---

void Tavern::refreshMagicHeroIcon() {
  send(upmsg("ask_magicsoul"), "ask_magicsoul",
       {.owner = lifetime,
        .handler = [this](const Reply& reply) { showMagicHeroes(reply.record["_id"].integers()); },
        .ended = [this](bool) { showsCosts = true; }});
}

void Tavern::showMagicHeroes(const std::vector<std::int64_t>& ids) {
  if (ids.empty()) return host::KorvaxLog("Can not get the hero list.");
  std::vector<int> heroes(ids.size());
  std::transform(ids.begin(), ids.end(), heroes.begin(), heroOf);
  // The first id is the main hero, and up to three more follow: of six ids, the second to fourth
  // are passed as the list and the last two are dropped. The check for an empty list above keeps
  // begin() + 1 and front() valid.
  const auto last = heroes.begin() + static_cast<std::ptrdiff_t>(std::min<size_t>(heroes.size(), 4));
  board("magic").showHeroes({heroes.begin() + 1, last}, heroes.front());
}

void Tavern::createMagicHeroDetail(Point point) {
  const auto& icons = board("magic").heroIcons();
  const auto icon = std::find_if(icons.begin(), icons.end(),
                                 [&](const auto& icon) { return containsPoint(icon.node, point); });
  if (icon == icons.end() || icon->hero == 0) return;
  const Rect place = getNodeSize(icon->node).value();
  magicHeroCard = readequip::getDetailCard(icon->hero, {}, {.anchor = {1, 0.5}});
  // The right edge of the card stands 20 left of the icon's middle. A card 400 high has its centre
  // held between 200 and 280. For one taller than 480 the max makes both limits equal, since
  // std::clamp needs them in order.
  const double half = magicHeroCard->contentSize().height / 2;
  magicHeroCard->setPosition(place.x + place.width / 2 - 20,
                             std::clamp(place.y + place.height / 2, half, std::max(half, 480 - half)));
  mainLayer->addChild(magicHeroCard, 200);
}

void Tavern::destroyMagicHeroDetail() {
  // A press beside the icons makes no card, so the release may find none.
  if (magicHeroCard) magicHeroCard->removeFromParent();
  magicHeroCard = nullptr;
}

}  // namespace qv::ui
