#include "practice/letters.h"

#include "core/time.h"

namespace practice {

namespace {

// Puts a letter into the mailbox, and tells its owner.
void deliver(Visit& visit, const Message& content, const Attached& attached, std::int64_t written) {
  // Gifts wait for whoever was away; the rest is old news after a month.
  const std::int64_t kept = (attached.empty() ? 30 : 3650) * qv::oneDay;
  Message& stored = visit.account.stored;
  std::int64_t id = stored["_mail_count"].integer() + 1;
  stored["_mail_count"] = id;
  Message mail = qv::downmsg("sys_mail");
  mail["_id"] = id;
  mail["_status"] = "unread";
  mail["_mail_time"] = written;
  mail["_expire_time"] = visit.now() + kept;
  mail["_content"] = content;
  for (const auto& [field, value] : attached) mail.at(field) = value;
  stored["_mails"].add(mail.serialize());
  addNews(visit.account, visit.reply["_notify_msg"].makeRecord());
}

}  // namespace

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
