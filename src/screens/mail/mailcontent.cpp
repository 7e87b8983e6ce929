/*
 * Builds the window of one opened letter and handles its taps. Five methods stack the parts from
 * the top down: each takes the y where its part begins and returns the y for what follows. On the
 * way the body's buttons and the item icons go into `spots`, which the touch hooks of the list
 * look up by number. Reading or claiming goes through doReadMail, which calls `read` at once or
 * first asks in a MailOverfull window.
 */
#include "screens/mail/mailcontent.h"

#include <map>

#include "core/localstring.h"
#include "core/text.h"
#include "screens/mail/mailoverfull.h"
#include "ui/layout/readnode.h"
#include "ui/openscreen.h"
#include "ui/textbutton.h"
#include "ui/widget/itemicon.h"
#include "ui/widget/rewardcard.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::ui::mail {

namespace {

// The column of the letter.
constexpr double top = 380, middle = 164, width = 284, letterTextWidth = 250, margin = 30;
constexpr Color3 letterInk{67, 59, 56}, pale{255, 238, 204};
// Four steps of 65 take 260 units, so from x = 34 the grid ends at 294, within the column that
// runs from 22 to 306. A fifth would stick out.
constexpr double itemStep = 65, itemWidth = 60;
constexpr int letterColumns = 4;

// Only the width is fixed. Height 0 leaves the height to the wrapped text, and contentSize then
// tells how much room it took.
std::shared_ptr<Label> paragraph(const std::string& text, double size, Color3 color, double wrap) {
  const auto label = createttf(text, size);
  setLabelColor(label, color);
  label->setDimensions({wrap, 0});
  return label;
}

std::string currencyPicture(const std::string& type) {
  static const std::map<std::string, std::string> pictures = {
      {"Gold", "goldicon_small"},
      {"Diamond", "shop_token_icon"},
      {"CrusadeMoney", "money_dragonscale_big"},
      {"PvpMoney", "money_arenatoken_big"},
      {"GuildMoney", "money_guildtoken_big"},
      {"SkillPoint", "herodetail_skill_upgrade_button_1"}};
  // `at` throws for a type that is not listed, so a new currency among the attachments needs its
  // picture here first.
  return art + pictures.at(type) + ".png";
}

}  // namespace

MailContent::MailContent(const Letter& letter, std::function<void(std::int64_t id)> read,
                         std::function<void()> closed)
    : PopWindow("mailcontent", {.shade = noShade}),
      id(letter.id),
      letter(letter),
      read(std::move(read)),
      closed(std::move(closed)) {
  editorui(nodeList("mail", "letter"), ui, container);
  DragListInfo info{.cliprect = {22, 75, width, 325}};
  info.upShade = info.downShade = art + "mailbox/mailbox_letter_scroll_mask.png";
  info.hooks.doPressIn = [this](Point point) { return press(point); };
  // Spots are numbered from 1, since press answers 0 for a touch that hits nothing.
  info.hooks.cancelPressIn = info.hooks.cancelClickIn = [this](Point, int spot) { release(spots[spot - 1]); };
  info.hooks.doClickIn = [this](Point, int spot) {
    if (spots[spot - 1].item == 0) openScreen("excavatehistory");
  };
  list = DragList::create(info, ui["letter"], 1);
  // The innermost call runs first: title, body, sender, attachments. What comes out is the y of
  // the lower end. With a sender alone that is 360, so the height is 380 - 360 + 30 = 50.
  list->initListHeight(top - addAttachments(addSender(addBody(addTitle(top)))) + margin);

  const TextButton button = addTextButton(
      ui["letter"], T(LSTR(letter.attached() ? "MAILBOX.CLAIM" : "MAILBOX.CLOSE")), {170, 42}, {165, 45}, 2);
  onTap("read", [this] { doClickRead(); },
        {.button = button.normal, .press = button.press, .isFinal = letter.attached()});
  leaveBeside(ui["letter"], [this] {
    // The member is meant: plain `letter` would name the constructor's parameter, which this
    // lambda does not capture. Leaving an unread letter without attachments counts as reading it;
    // one with attachments stays unclaimed.
    if (this->letter.unread && !this->letter.attached()) {
      doReadMail();
    } else {
      destroy({}, true);
    }
  });
}

// What stands in the letter, from above; each answers where the next one begins

double MailContent::addTitle(double y) {
  if (letter.title.empty()) return y;
  const auto title = paragraph(letter.title, 18, pale, width - 20);
  title->setAlignment(HorizontalAlignment::Center);
  const auto bar = createScale9Sprite(art + "equip_craft_money_bg.png");
  bar->setContentSize({width, title->contentSize().height + 10});
  const Point place{middle, y - bar->contentSize().height / 2};
  list->addItem(bar, place);
  list->addItem(title, place);
  return y - bar->contentSize().height;
}

// A template goes before plain text. The body hangs from its upper left corner with 10 units free
// above and below: 100 tall and begun at 350, it reaches from 340 to 240, and the next part begins
// at 230.
double MailContent::addBody(double y) {
  NodePtr body;
  if (letter.templateId) {
    const mailutil::Body filled = mailutil::create(*letter.templateId, letter.params, letterTextWidth);
    for (const TextButton& button : filled.buttons) spots.push_back({button.normal, button.press});
    body = filled.node;
  } else if (!letter.text.empty()) {
    const auto text = paragraph(letter.text, 16, letterInk, letterTextWidth);
    text->setAlignment(HorizontalAlignment::Left);
    body = text;
  }
  // A template that is not in the table gives no node and takes no room; the plain text is not
  // tried instead.
  if (!body) return y;
  body->setAnchor(0, 1);
  list->addItem(body, Point{middle - letterTextWidth / 2, y - 10});
  return y - body->contentSize().height - 20;
}

double MailContent::addSender(double y) {
  if (letter.from.empty()) return y;
  const auto from = createttf(letter.from, 16);
  setLabelColor(from, letterInk);
  from->setAnchor(1, 0.5);
  shrinkNodeToWidth(from, letterTextWidth);
  list->addItem(from, Point{middle + letterTextWidth / 2 + 10, y - 5});
  return y - 20;
}

// Currencies come first, a line each, then the items, whatever their order in the letter. From y =
// 300 with one currency and five items: the box starts at 295, the heading ends at 265, the
// currency at 235, two rows of items at 105, and the box at 97.
double MailContent::addAttachments(double y) {
  if (!letter.attached()) return y;
  constexpr double lineHeight = 30, iconHeight = 25, left = 34;
  list->addItem(createSprite(art + "mailbox/mailbox_letter_delimeter.png"), Point{middle, y});
  const double start = y -= 5;
  const auto heading = createttf(T(LSTR("MAILBOX.ATTACHMENTS_")), 18);
  const auto background = createScale9Sprite(art + "mailbox/mailbox_letter_addon_bg.png");
  // Added ahead of what stands on it, but sized and placed last, when the lower end is known.
  list->addItem(background);
  setLabelColor(heading, letterInk);
  heading->setAnchor(0, 0.5);
  list->addItem(heading, Point{left, y - lineHeight / 2});
  y -= lineHeight;
  for (const Attachment& each : letter.attachments) {
    if (each.isItem()) continue;
    const auto icon = createSprite(currencyPicture(each.type));
    scaleNodeByHeight(icon, iconHeight);
    list->addItem(icon, Point{left + lineHeight / 2, y - lineHeight / 2});
    const auto amount = createttf(T("x%d", static_cast<double>(each.amount)), 18);
    setLabelColor(amount, letterInk);
    amount->setAnchor(0, 0.5);
    list->addItem(amount, Point{left + lineHeight + 20, y - lineHeight / 2});
    y -= lineHeight;
  }
  y = addItems(y) - 8;
  background->setContentSize({width, start - y});
  background->setPosition(middle, (start + y) / 2);
  return y;
}

// Both divisions are of whole numbers. The fifth item has count 4, so column 0 and row 1. The rows
// are rounded up: 5 items take (5 + 3) / 4 = 2 of them, and none take 0.
double MailContent::addItems(double y) {
  int count = 0;
  for (const Attachment& each : letter.attachments) {
    if (!each.isItem()) continue;
    const auto icon = readequip::createIconWithAmount(each.id, itemWidth, static_cast<int>(each.amount));
    const double column = count % letterColumns, row = count / letterColumns;
    list->addItem(icon, Point{34 + itemStep * (column + 0.5), y - itemStep * (row + 0.5)});
    spots.push_back({icon, nullptr, each.id, icon->scale()});
    ++count;
  }
  return y - itemStep * ((count + letterColumns - 1) / letterColumns);
}

// Fingers

int MailContent::press(Point point) {
  // The first spot under the finger wins. Its number goes back to the hooks, which use it to find
  // the same spot again, so `spots` must keep its order once the letter is built.
  for (size_t i = 0; i < spots.size(); ++i) {
    const Spot& spot = spots[i];
    if (!containsPoint(spot.node, point)) continue;
    if (spot.item == 0) {
      spot.pressed->setVisible(true);
    } else {
      // Reckoned from the scale stored when the icon was made, so repeated presses do not add up.
      spot.node->setScale(spot.scale * pressedScale);
      card = readequip::getDetailCard(spot.item);
      readequip::showCardAbove(card, spot.node, container, 10);
    }
    return static_cast<int>(i) + 1;
  }
  return 0;
}

void MailContent::release(const Spot& spot) {
  if (spot.item == 0) return spot.pressed->setVisible(false);
  spot.node->setScale(spot.scale);
  // The member is emptied as the card is removed, so a second release finds nothing left to
  // remove.
  if (card) std::exchange(card, nullptr)->removeFromParent();
}

void MailContent::doClickRead() {
  if (letter.unread) return doReadMail();
  destroy(closed, true);
}

void MailContent::doReadMail() {
  const std::vector<ItemAmount> lost = overfullItems(player, letter.attachments);
  if (lost.empty()) return read(id);
  // The callback holds copies of `read` and `id` instead of this window, so it does not depend on
  // the letter still being open.
  openWindow<MailOverfull>(lost, [read = read, id = id] { read(id); });
}

}  // namespace qv::ui::mail
