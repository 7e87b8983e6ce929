/*
 * Writes letters into the player's stored mailbox and keeps it within bounds. sendLetter fills the
 * gaps of a numbered text, and deliver adds id, dates and attachments, appends the packed letter
 * and puts a notice into the reply. New letters go to the end, which is how tidyLetters finds the
 * oldest when there are too many.
 */
#include "practice/letters.h"

#include <algorithm>

#include "core/time.h"
#include "player/account.h"

namespace practice {

namespace {

constexpr std::int64_t timeKept = 30 * qv::oneDay;
constexpr size_t mostLetters = 300;

// Puts a letter into the mailbox, and tells its owner.
void deliver(Visit& visit, const Message& content, const Attached& attached, std::int64_t written) {
  Message& stored = visit.account.stored;
  // A running count, not the size of the mailbox, so an id does not come back after letters have
  // gone.
  std::int64_t id = stored["_mail_count"].integer() + 1;
  stored["_mail_count"] = id;
  Message mail = qv::downmsg("sys_mail");
  mail["_id"] = id;
  mail["_status"] = "unread";
  mail["_mail_time"] = written;
  // Counts from the delivery, so a prize dated weeks back still lasts its 30 days.
  mail["_expire_time"] = visit.now() + timeKept;
  mail["_content"] = content;
  for (const auto& [field, value] : attached) mail.at(field) = value;
  stored["_mails"].add(mail.serialize());
  if (stored["_mails"].size() > mostLetters) tidyLetters(visit);
  addNews(visit.account, visit.reply["_notify_msg"].makeRecord());
}

}  // namespace

std::vector<Message> tidyLetters(Visit& visit) {
  std::vector<Message> letters;
  for (const std::string& packed : visit.account.stored["_mails"].texts()) {
    Message letter = Message::parse("down", "sys_mail", packed).value();
    if (letter["_expire_time"].integer() < visit.now()) {
      // An expired letter goes only if nothing is attached; otherwise it gets another 30 days.
      if (!qv::hasAttachments(letter)) continue;
      letter["_expire_time"] = visit.now() + timeKept;
    }
    letters.push_back(std::move(letter));
  }
  while (letters.size() > mostLetters) {
    // The oldest letter without attachments goes first, and the oldest of all only when each has
    // some.
    const auto news = std::ranges::find_if_not(letters, qv::hasAttachments);
    letters.erase(news == letters.end() ? letters.begin() : news);
  }
  keepLetters(visit, letters);
  return letters;
}

void keepLetters(Visit& visit, const std::vector<Message>& letters) {
  // Replaces the whole mailbox, so letters missing from the list are gone.
  visit.account.stored.clear("_mails");
  for (const Message& letter : letters) visit.account.stored["_mails"].add(letter.serialize());
}

Gap words(std::string_view text) {
  return {"words", std::string(text)};
}
Gap textOfKey(std::string_view textKey) {
  return {"text_key", std::string(textKey)};
}
Gap number(std::int64_t value) {
  return {"number", std::to_string(value)};
}
Gap itemIcon(int item) {
  return {"item", std::to_string(item)};
}
Gap mineIcon(std::int64_t treasure) {
  return {"mine", std::to_string(treasure)};
}
Gap heroIcon(std::int64_t hero) {
  return {"self_hero", std::to_string(hero)};
}
Gap historyButton() {
  // Has no value, but its type keeps sendLetter from skipping it.
  return {"button", ""};
}

void sendLetter(Visit& visit, Letter letter, const std::vector<Gap>& gaps, const Attached& attached,
                std::optional<std::int64_t> written) {
  // Those of a player alone lack the number of his friends.
  const bool isAlone = letter == Letter::lostAlone || letter == Letter::minedOutAlone;
  Message content = qv::downmsg("mail_content");
  Message filled = content["_format_mail"].makeRecord();
  filled["_mail_cfg_id"] = static_cast<int>(letter);
  int index = isAlone ? 2 : 1;
  for (const Gap& gap : gaps) {
    // Counted before the test, so an empty gap still uses up its place: a filled, an empty and a
    // filled gap get 1 and 3, or 2 and 4 for a player alone.
    const int place = index++;
    if (gap.type.empty()) continue;
    Message param = filled["_params"].add();
    param["_idx"] = place;
    param["_type"] = gap.type;
    param["_value"] = gap.value;
  }
  deliver(visit, content, attached, written.value_or(visit.now()));
}

}  // namespace practice
