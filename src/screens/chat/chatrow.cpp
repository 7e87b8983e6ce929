/*
 * Turns a chat message into a row of the list: head, title, time, and either plain words or a
 * link. Beside the visible parts, a row carries a record of who is behind it, which the chat panel
 * reads when the row is tapped. The height of the words is known only after they are fitted to the
 * width, so an arrange step places the separator and the highlight from the measured parts. The
 * head is built by a function that the blacklist window shares.
 */
#include "screens/chat/chatrow.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/stringutil.h"
#include "core/text.h"
#include "core/time.h"
#include "net/request.h"
#include "player/account.h"
#include "ui/widget/richtext.h"
#include "view/headicon.h"
#include "view/placement.h"

namespace qv::ui::chat {

namespace {

constexpr int plainText = 1, linkedText = 2;
constexpr int longestContent = 200;
constexpr double rowHeadScale = 0.6, headBottom = -58, gap = 8;
constexpr double nameWidth = 300, linkedWidth = 520, highlightWidth = 600;

std::string clockOf(const Message& message) {
  // The time is that of the server; 9 hours and 5 minutes become 09:05.
  const CalendarTime time = serverDate(message["_speak_time"].integer());
  return fillPatterns("%02d:%02d", {time.hour, time.minute});
}

std::string nameOf(const Message& summary) {
  return nameOfPlayer(summary["_name"].text());
}

// Private messages say between whom they went.
std::string titleOf(const Message& message) {
  const Message speaker = message["_speaker_summary"].record();
  if (message["_target_uid"].integer() == 0) return nameOf(speaker);
  if (message["_target_uid"].integer() == getUserid()) {
    return T(LSTR("chatconfig.1.10.1.002"), nameOf(speaker));
  }
  // What remains is addressed to somebody else, as the player's own private words are, so the
  // title names the receiver.
  return T(LSTR("chatconfig.1.10.1.003"), nameOf(message["_target_summary"].record()));
}

// What taps need to know: where a link in the row leads, and who is written to.
Value identityOf(const std::string& channel, const Message& message) {
  // For his own message the other person is the receiver. Public words have no receiver, so their
  // uid becomes 0, which hitIndex takes as nobody to write to. The ids travel as doubles, which
  // hold whole numbers exactly up to 2 to the power of 53.
  const bool own = message["_speaker_uid"].integer() == getUserid();
  const Message summary = message[own ? FieldName("_target_summary") : "_speaker_summary"].record();
  return Value::record(
      {{"channel", channel},
       {"chatId", static_cast<double>(message["_chat_id"].integer())},
       {"uid", static_cast<double>(message[own ? FieldName("_target_uid") : "_speaker_uid"].integer())},
       {"name", nameOf(summary)},
       {"avatar", static_cast<double>(summary["_avatar"].integer())},
       {"vip", summary["_vip"].integer() > 0},
       {"guild", stringutil::foreignName(summary["_guild_name"].text())}});
}

// Beside his own private words the player sees no head: they are about the one whom he wrote to.
NodePtr speakerOf(const Message& message) {
  const bool toSomebody = message["_target_uid"].integer() != 0;
  if (toSomebody && message["_speaker_uid"].integer() == getUserid()) return nullptr;
  return headOf(message["_speaker_summary"].record(), rowHeadScale);
}

}  // namespace

NodePtr headOf(const Message& summary, double scale) {
  WholeHeadIcon head;
  head.id = summary["_avatar"].int32();
  head.vip = summary["_vip"].integer() > 0;
  head.scale = scale;
  NodePtr icon = getWholeHeadIcon(head);
  if (!icon) return nullptr;
  // The level is clamped while it is still 64 bits wide; narrowing first could turn a huge value
  // into any number.
  const int level = static_cast<int>(std::clamp<std::int64_t>(summary["_level"].integer(), 0, 999));
  auto badge = getLevelIcon(level, head.vip).node;
  badge->setScale(scale);
  // The offset shrinks with the head, so the badge keeps its corner: at scale 0.6 it sits at 19.8
  // and -18.
  badge->setPosition(33 * scale, -30 * scale);
  icon->addChild(badge, 10);
  return icon;
}

void addChatRow(ListView& list, const std::string& channel, const Message& message) {
  const std::int64_t type = message["_content_type"].integer();
  if (type != plainText && type != linkedText) return;
  const std::string content = message["_content"].text();
  // One of the two texts is always empty, so a row shows plain words or a link, never both. Plain
  // content isn't passed on as markup.
  const std::string text = type == plainText ? stringutil::oneLine(content, longestContent) : "";
  const std::string markup = type == linkedText ? confineMarkup(content) : "";
  // The line under the row stands below the longer of head and words.
  const auto arrange = [type](ListRow& row) {
    shrinkNodeToWidth(row.controllers["name"], nameWidth);
    double bottom = headBottom;
    for (const char* part : {"content", "superlink"}) {
      const auto node = row.controllers[part];
      const auto words = row.controllers.control<RichText>(part);
      // Fitting comes before measuring, because it can change the height that is read next.
      if (words) words->fitWidth(linkedWidth);
      const double height = words ? words->getSize().height * node->scaleY() : node->contentSize().height;
      // Positions run downwards from 0, so the lowest edge is the smallest number. Words at -20
      // with a height of 50 reach -70, below the head at -58; the separator then stands at -78 and
      // the highlight is 78 high. Short words leave -58, which gives -66 and 66.
      bottom = std::min(bottom, node->position().y - height);
    }
    row.controllers["separator"]->setPosition(row.controllers["separator"]->position().x, bottom - gap);
    row.controllers["highlight"]->setVisible(type == linkedText);
    row.controllers["highlight"]->setContentSize({highlightWidth, gap - bottom});
  };
  list.addItem({speakerOf(message), titleOf(message), clockOf(message), text, markup},
               identityOf(channel, message), arrange);
}

}  // namespace qv::ui::chat
