/*
 * Turns the raw mail messages of the player into letters ready to show, and sorts them. An expired
 * message gives no letter; the others get their date, their attachments and either their own text
 * or a reference to a template. The order for a fresh list goes by id, while the one for a list in
 * which a letter was just read goes by day. What would not fit in the bag is worked out separately
 * from the attachments.
 */
#include "screens/mail/letters.h"

#include <algorithm>

#include "core/stringutil.h"
#include "core/time.h"
#include "host/log.h"
#include "player/account.h"
#include "player/gamerules.h"
#include "screens/mail/mailutil.h"
#include "tables/items.h"
#include "tables/parameter.h"

namespace qv::ui::mail {

namespace {

constexpr int longestTitle = 100, longestText = 2000, mostLines = 100;

std::vector<Attachment> attachmentsOf(const Player& player, const Message& mail) {
  std::vector<Attachment> attachments;
  const auto add = [&](const char* type, std::int64_t amount) {
    // Amounts of 0 or less leave no attachment, so each currency can be offered here without a
    // check.
    if (amount > 0) attachments.push_back({type, amount});
  };
  add("Gold", mail["_money"].integer());
  add("Diamond", mail["_diamonds"].integer());
  add("CrusadeMoney", getMailPoint(mail, "crusadepoint"));
  add("PvpMoney", getMailPoint(mail, "arenapoint"));
  add("GuildMoney", getMailPoint(mail, "guildpoint"));
  add("SkillPoint", mail["_skill_point"].integer());
  for (const std::int64_t word : mail["_items"].integers()) {
    const ItemAmount item = analyzeItem(word);
    const auto profile = itemProfile(item.id);
    if (!profile) {
      host::KorvaxLog("mail: no item " + std::to_string(item.id));
    } else if (!profile->maxAmountInvisible || player.getEquipAmount(item.id) < profile->maxAmount) {
      attachments.push_back({"Item", item.amount, item.id});
    }
  }
  return attachments;
}

}  // namespace

int Letter::iconItem() const {
  const auto item = std::find_if(attachments.begin(), attachments.end(),
                                 [](const Attachment& each) { return each.isItem(); });
  return item == attachments.end() ? 0 : item->id;
}

std::optional<Letter> formatMailData(const Player& player, const Message& mail) {
  // A letter still shows in the very second in which it expires.
  if (mail["_expire_time"].integer() < player.now()) return std::nullopt;
  Letter letter;
  letter.id = mail["_id"].integer();
  letter.unread = isUnread(mail);
  const CalendarTime date = serverDate(mail["_mail_time"].integer());
  letter.date = dateText(date);
  // Year, month and day become one number that sorts like the date: 2000, 3 and 7 give 20000307.
  // Letters of the same day are equal by it.
  letter.day = (date.year * 100 + date.month) * 100 + date.day;
  letter.attachments = attachmentsOf(player, mail);
  const Message content = mail["_content"].record();
  // Text written out in the mail wins over a template if both are there. With neither, title,
  // sender and text stay empty.
  if (content.has("_plain_mail")) {
    const Message plain = content["_plain_mail"].record();
    letter.title = stringutil::oneLine(plain["_title"].text(), longestTitle);
    letter.from = stringutil::oneLine(plain["_from"].text(), longestTitle);
    letter.text = stringutil::severalLines(plain["_content"].text(), longestText, mostLines);
  } else if (content.has("_format_mail")) {
    const Message filled = content["_format_mail"].record();
    letter.templateId = filled["_mail_cfg_id"].int32();
    letter.params = filled["_params"].records();
    std::optional<mailutil::MailText> text = mailutil::getMailText(*letter.templateId);
    if (!text) {
      // The id is changed along with the text, so that whoever reads the template later uses the
      // same row 0 that gave title and sender.
      letter.templateId = 0;
      text = mailutil::getMailText(0);
    }
    letter.title = text->title;
    letter.from = text->sender;
  }
  return letter;
}

std::vector<Letter> orderMailData(const Player& player, const std::vector<Message>& mails) {
  std::vector<Letter> letters;
  for (const Message& mail : mails) {
    if (auto letter = formatMailData(player, mail)) letters.push_back(std::move(*letter));
  }
  std::stable_sort(letters.begin(), letters.end(), [](const Letter& one, const Letter& other) {
    // Ids decide among letters that are both read or both unread, the higher one standing above.
    return one.unread != other.unread ? one.unread : one.id > other.id;
  });
  return letters;
}

bool standsAbove(const Letter& one, const Letter& other) {
  // Two letters of one day with the same state do not stand above each other, so a stable sort
  // leaves them as they were.
  return one.unread != other.unread ? one.unread : one.day > other.day;
}

std::vector<ItemAmount> overfullItems(const Player& player, const std::vector<Attachment>& attachments) {
  std::vector<ItemAmount> lost;
  for (const Attachment& each : attachments) {
    if (!each.isItem()) continue;
    // What is owned and what would come are added and the limit taken off: with a limit of 99, 95
    // owned and 10 more, 6 would be lost.
    const auto excess =
        player.getEquipAmount(each.id) + static_cast<int>(each.amount) - parameter::max_item_amount;
    if (excess > 0) lost.push_back({each.id, excess});
  }
  return lost;
}

}  // namespace qv::ui::mail
