/*
 * Builds mails as the server would send them and checks both their look and their rules. The room
 * tests fill letters of the Maillist table with long values and open the mailbox, single letters
 * and the full-bag warning. The rule tests fix the clock, pass mails through the ordering and
 * formatting functions, and compare the result as short lists or strings. Mail times are counted
 * from the player's clock, so a mail is valid for a day unless a test changes that.
 */
#include "core/datatable.h"
#include "core/localstring.h"
#include "core/packing.h"
#include "engine/director.h"
#include "player/account.h"
#include "screens/mail/letters.h"
#include "screens/mail/mailbox.h"
#include "screens/mail/mailcontent.h"
#include "screens/mail/mailoverfull.h"
#include "screens/roomforwords.h"

namespace qv::ui::mail {
namespace {

constexpr std::int64_t day = 86400;

Message mailOf(int id, const std::string& status = "unread", std::int64_t daysAgo = 0) {
  Message mail = downmsg("sys_mail");
  mail["_id"] = id;
  mail["_status"] = status;
  mail["_mail_time"] = player.now() - daysAgo * day;
  mail["_expire_time"] = player.now() + day;
  mail["_content"]["_plain_mail"]["_title"] = "Letter " + std::to_string(id);
  return mail;
}

// A Message passed by value still refers to the caller's record, so what is added here ends up in
// the mail.
void addParam(Message mail, int index, const std::string& type, const std::string& value) {
  Message param = mail["_content"]["_format_mail"]["_params"].add();
  param["_idx"] = index;
  param["_type"] = type;
  param["_value"] = value;
}

// A letter of the table, with something long in each of its gaps.
Message filledLetter(int row) {
  Message mail = mailOf(100 + row);
  // mailOf gives a plain title; it is cleared so that the letter consists of its table row alone.
  mail["_content"].record().clear("_plain_mail");
  mail["_content"]["_format_mail"]["_mail_cfg_id"] = row;
  for (const mailutil::Line& line :
       mailutil::split(LSTR(getDataTable("Maillist")->row(row)->text("Content")))) {
    for (const mailutil::Item& item : line) {
      // The text of a gap is the index of its parameter: "2#v_string" in the table asks for the
      // parameter with index 2. Items without a widget are plain words and get none.
      const int index = std::atoi(item.text.c_str());
      if (item.widget == "v_number") addParam(mail, index, "", "123456");
      if (item.widget == "v_string") addParam(mail, index, "", "MWMWMWMWMWMWMW");
      // Icons with an index below 10 get the type "mine" and the others "self_hero", so both kinds
      // turn up where a letter has both.
      if (item.widget == "v_icon") addParam(mail, index, index < 10 ? "mine" : "self_hero", "1");
      if (item.widget == "v_button_excavate_history") addParam(mail, index, "", "");
    }
  }
  // Money and five kinds of items give the letter a full row of attachments besides its text.
  mail["_money"] = 1000000;
  for (int item : {101, 102, 103, 104, 105}) mail["_items"].add(packItem(item, 12));
  return mail;
}

TEST_F(RoomForWords, Mailbox) {
  check([] {
    std::vector<Message> mails;
    for (int row = 0; row <= 24; ++row) mails.push_back(filledLetter(row));
    refreshMailData(player, mails);
    openWindow<Mailbox>();
  });
}

TEST_F(RoomForWords, EveryLetter) {
  check(
      [] {
        constexpr int last = 28;
        for (int row = 0; row <= last; ++row) {
          // Names the table row in the output when a letter in this loop fails.
          SCOPED_TRACE(row);
          const auto letter =
              makeWindow<MailContent>(formatMailData(player, filledLetter(row)).value(), nullptr, nullptr);
          letter->popWindow();
          expectRoom(letter);
          // Letters are shown one at a time. Each is removed before the next, apart from the last,
          // which is still open when the callable returns.
          if (row < last) letter->removeFromParent();
        }
      },
      0);
}

TEST_F(RoomForWords, FullBag) {
  bool taken = false;
  const auto open = [&taken] {
    openWindow<MailOverfull>(std::vector<ItemAmount>{{101, 5}, {102, 999}}, [&taken] { taken = true; });
  };
  check(open);
  // The window is opened anew after the room check, this time to press the back key. That must
  // close it without running the callback, which stands for taking the items anyway.
  open();
  settle();
  engine::director().backKey();
  settle();
  EXPECT_FALSE(getPopWindow("mailoverfull"));
  EXPECT_FALSE(taken) << "what does not fit would be lost";
}

// --- the rules ---

class Letters : public testing::Test {
 protected:
  Letters() {
    // A fixed clock keeps the times of all mails in a test equal, and it is set before setup so
    // that nothing reads another time.
    player.clock = [] { return std::int64_t{1700000000}; };
    player.setup(downmsg("user"));
  }
  static std::vector<std::int64_t> order(const std::vector<Message>& mails) {
    std::vector<std::int64_t> ids;
    for (const Letter& letter : orderMailData(player, mails)) ids.push_back(letter.id);
    return ids;
  }
};

TEST_F(Letters, UnreadOnesAndLaterOnesComeFirst) {
  Message expired = mailOf(9);
  expired["_expire_time"] = player.now() - 1;
  // Unread mails come before read ones, and as all were sent at the same time, the higher id goes
  // first. The status "0" counts as unread, and the expired mail 9 is dropped.
  EXPECT_EQ(order({mailOf(1), mailOf(8, "read"), expired, mailOf(3, "0"), mailOf(4, "read"), mailOf(2)}),
            (std::vector<std::int64_t>{3, 2, 1, 8, 4}));
}

TEST_F(Letters, KeepQuietAboutWhatThePlayerCannotUse) {
  const auto attached = [](const std::function<void(Message mail)>& fill) {
    Message mail = mailOf(1);
    fill(mail);
    const Letter letter = formatMailData(player, mail).value();
    std::string list;
    for (const Attachment& each : letter.attachments)
      list += each.type + " " + std::to_string(each.amount) + " ";
    return list;
  };
  EXPECT_EQ(attached([](Message) {}), "");
  EXPECT_EQ(attached([](Message mail) {
              mail["_items"].add(packItem(101, 3));
              mail["_money"] = 5;
              mail["_points"].add(Value::record({{"_type", "guildpoint"}, {"_value", 7}}));
              // A second entry of the same point type is ignored: the list says 7, not 8 or 15.
              // The order of the result is fixed and does not follow the order of filling.
              mail["_points"].add(Value::record({{"_type", "guildpoint"}, {"_value", 8}}));
            }),
            "Gold 5 GuildMoney 7 Item 3 ");
  EXPECT_EQ(attached([](Message mail) {
              mail["_items"].add(packItem(5, 1));  // a hero, who joins all the same
              // Neither the hero nor item 1000 is listed, so a mail with only these shows no
              // attachments.
              mail["_items"].add(packItem(1000, 1));
            }),
            "");
}

TEST_F(Letters, WarnOfWhatTheBagCannotHold) {
  // The bag holds 999 of a kind. With 998 in it, one more fits and two leave 1 over. Gold takes no
  // room, and 999 of item 102 just fit.
  player.addEquip(101, 998);
  const auto lost = [](int amount) {
    const auto items = overfullItems(player, {{"Gold", 5000}, {"Item", amount, 101}, {"Item", 999, 102}});
    return items.empty() ? 0 : items.front().amount;
  };
  EXPECT_EQ(lost(1), 0);
  EXPECT_EQ(lost(2), 1);
}

TEST_F(Letters, AreCutIntoLinesAndWidgets) {
  const auto lines = [](const std::string& body) {
    std::string text;
    for (const mailutil::Line& line : mailutil::split(body)) {
      for (const mailutil::Item& item : line)
        text += "[" + item.text + (item.widget.empty() ? "" : ":" + item.widget) + "]";
      text += "/";
    }
    return text;
  };
  struct Case {
    const char *body, *lines;
  };
  // A "#" parts the pieces, "br" ends a line, and a widget name takes the number before it as its
  // text. Doubled signs add no empty piece. Names count only in small letters, so "BR" stays a
  // word, and an empty body still gives one empty line.
  for (const Case& each : std::initializer_list<Case>{
           {"You held #2#v_string##br#until", "[You held ][2:v_string]/[until]/"},
           {"br#one##br##br#two", "/[one]//[two]/"},
           {"one##two#three", "[one][two][three]/"},
           {"1#v_number", "[1:v_number]/"},
           {"1#BR#V_NUMBER", "[1][BR][V_NUMBER]/"},
           {"v_icon", "[:v_icon]/"},
           {"", "/"},
       }) {
    EXPECT_EQ(lines(each.body), each.lines);
  }
}

}  // namespace
}  // namespace qv::ui::mail
