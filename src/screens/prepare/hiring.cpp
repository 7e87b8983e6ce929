// Heroes that members of the guild lend for a commission.

#include "core/localstring.h"
#include "core/text.h"
#include "core/writing.h"
#include "player/account.h"
#include "player/mercenary.h"
#include "screens/prepare/battleprepare.h"
#include "screens/prepare/candidates.h"
#include "tables/units.h"
#include "ui/followplayer.h"
#include "ui/payment.h"
#include "ui/widget/richtext.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

// Wraps the rich text in a node of its own size, because centredLines reads each line's
// contentSize to stack it and to shrink what is too wide.
NodePtr markupLine(const std::string& markup) {
  RichText line;
  line.setString(markup);
  line.setPosition({0, line.getSize().height / 2});
  NodePtr holder = make<Node>();
  holder->setContentSize(line.getSize());
  holder->addChild(line.node());
  return holder;
}

// Lines one under the other, by their middle.
NodePtr centredLines(const std::vector<NodePtr>& lines) {
  constexpr double width = 420, gap = 10;
  // Starting at minus one gap leaves gaps only between the lines: heights of 20 and 30 give -10 +
  // 30 + 40 = 60, which is 20 + 10 + 30.
  double height = -gap;
  for (const NodePtr& line : lines) height += line->contentSize().height + gap;
  NodePtr block = make<Node>();
  block->setContentSize({width, height});
  // From here height is the upper edge of the next line, counted down from the top of the block:
  // in that example the first line hangs from 60 and the second from 30.
  for (const NodePtr& line : lines) {
    shrinkNodeToWidth(line, width);
    line->setAnchor(0.5, 1);
    line->setPosition(width / 2, height);
    block->addChild(line);
    height -= line->contentSize().height + gap;
  }
  return block;
}

// Who is hired from whom, and for how much.
ConfirmWindowInfo hireQuestion(const Hero& hero) {
  // The hero must be one who is on offer; his mercenaryData is read without asking whether it is
  // there.
  const MercenaryData& offer = *hero.mercenaryData;
  // Escaped because the name goes into markup strings, where its own characters could otherwise be
  // read as markup.
  const std::string owner = escapeMarkup(offer.name);
  auto title = createLabelWithFontInfo(T(LSTR("GUILDCONFIG.CONFIRM_EMPLOYMENT")), "title_yellow");
  auto coin = createSprite("UI/alpha/HVGA/goldicon_small.png");
  auto amount = createLabelWithFontInfo(formatNumWithComma(offer.cost), "normal_button");
  ConfirmWindowInfo question;
  question.node = centredLines(
      {title,
       markupLine(
           T(LSTR("BATTLEPREPARE.TEXT_DARK_WHITE_HIRED_FROM_TEXT_DARK_YELLOW__S_TEXT_DARK_WHITE_HEROES_"
                  "TEXT_DARK_YELLOW__S_TEXT_DARK_WHITE_NEED_TO_PAY_COMMISSION"),
             owner, unitName(hero.tid()))),
       horizontalArrange({{coin}, {amount, 6}}),
       markupLine(T(LSTR("BATTLEPREPARE.TEXT_DARK_WHITE_YOU_CAN_NOT_HIRE_FROM_TEXT_DARK_YELLOW__S_TEXT_DARK_"
                         "WHITE_OTHER_HEROES"),
                    owner))});
  return question;
}

}  // namespace

void BattlePrepare::listenToHires() {
  ListenEvent(
      "MercenaryAlready",
      [this] {
        grid->setList(HeroList::mercenary, mercenaryList(mercenary::offers(player), terms()));
        makeNewIcons();
      },
      visibleEventScope);
  // Second half of a paid start: once the guild confirms what sendHire asked for, the hero counts
  // as paid, which turns mustPay false, and only then does the start go out.
  ListenEvent(
      "HireMercenarySuccess",
      [this] {
        // The team has stood since he agreed.
        if (const Lineup::Member* hired = lineup.hired()) paidHire = hired->hero;
        sendStart();
      },
      visibleEventScope);
  followPlayer(content, [this] {
    for (const HeroPtr& hero : grid->heroes(HeroList::mercenary)) {
      // Icons are made over several frames, so a hero of the list may still be without one.
      if (const auto icon = grid->iconOf(hero)) icon->colorCost();
    }
  });
}

// To be called only where the terms have a hiring. A hero who stays, or a player without a guild,
// makes the request pointless.
void BattlePrepare::onMercenaryList() {
  if (askedForHires || terms().hiring->stays || getGuildId(player) == 0) return;
  // Set before sending, so that a second call while the reply is under way asks nothing.
  askedForHires = true;
  Message message = upmsg("guild");
  message["_query_hires"]["_from"] = terms().hiring->from;
  send(std::move(message), "guild");
}

// Payment is bound to one hero: when another is hired after it, this is true again. The hiring
// terms are read only once a hired member has been found.
bool BattlePrepare::mustPay() const {
  const Lineup::Member* hired = lineup.hired();
  return hired && !terms().hiring->stays && hired->hero != paidHire;
}

void BattlePrepare::payHire() {
  const HeroPtr hero = lineup.hired()->hero;
  // Answers nothing once the question has lost its point: the hero is paid for, has left the team,
  // or has been replaced by another. mustPay comes first because it also makes sure that somebody
  // is hired.
  const auto price = [this, hero]() -> std::optional<int> {
    if (!mustPay() || lineup.hired()->hero != hero) return std::nullopt;
    return hero->mercenaryData->cost;
  };
  // The callbacks that use this screen are guarded by its lifetime; the window needs only the
  // hero, whom it captures itself.
  askToPay({.price = lifetime.guard(price),
            .window = [hero](int) { return hireQuestion(*hero); },
            .pay = lifetime.guard([this, hero](int) { sendHire(*hero); }),
            .coin = "gold",
            .asksThePoor = false});
}

void BattlePrepare::sendHire(const Hero& hero) {
  Message message = upmsg("guild");
  Field hire = message["_hire_hero"];
  hire["_uid"] = hero.mercenaryData->uid;
  hire["_heroid"] = hero.tid();
  hire["_from"] = terms().hiring->from;
  // Zero stands for no stage, and the field is then left out of the message.
  if (const int stage = terms().hiring->stage) hire["_stage_id"] = stage;
  send(std::move(message), "guild", {.pays = true});
}

}  // namespace qv::ui
