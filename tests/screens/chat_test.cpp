/*
 * Opens the chat windows with very wide names and many entries, and feeds the chat with forged
 * links and strange texts. Most tests build a screen inside check(), let it settle and, where a
 * window waits for the server, hand it a reply through receive(). The last two tests go deeper
 * into content from other players: links must be refused unless they have the exact form, and rows
 * must keep their size limits whatever the text holds.
 */
#include "event/event.h"
#include "player/account.h"
#include "screens/chat/blacklist.h"
#include "screens/chat/chatpanel.h"
#include "screens/chat/chatrow.h"
#include "screens/chat/links.h"
#include "screens/chat/membercard.h"
#include "screens/chat/membershare.h"
#include "screens/chat/sharereplay.h"
#include "screens/load.h"
#include "screens/roomforwords.h"
#include "support/touches.h"
#include "ui/widget/richtext.h"

namespace qv::ui::chat {
namespace {

// Builds a message as another player would send it. The cases below use type 1 for plain words and
// type 2 for text with tags. The default name is made of fourteen wide letters, to take up much
// room.
Message lineOf(const std::string& content, int type = 1, const std::string& name = "MWMWMWMWMWMWMW") {
  Message message = downmsg("chat_message");
  message["_speaker_uid"] = 7;
  message["_speaker_summary"]["_name"] = name;
  message["_speaker_summary"]["_avatar"] = 1;
  message["_speaker_summary"]["_level"] = 90;
  message["_content"] = content;
  message["_content_type"] = type;
  return message;
}

TEST_F(RoomForWords, Chat) {
  check([] {
    pushScene(std::make_shared<BaseScene>("main", ScreenOptions{.place = StackPlace::hub}));
    setGuild(player, 1, "Guild");
    settle();
    getChatPanel().chatTurn();
    settle();
    // This view is measured here because it is closed before the private messages are opened.
    expectRoom(getCurrentScene()->ccScene());
    getChatPanel().endChat();
    getChatPanel().expectPrivateMessage();
    getChatPanel().chatTurn();
  });
}

TEST_F(RoomForWords, ChatOffersNoWorldBeforeItsLevel) {
  auto screen = std::make_shared<BaseScene>("main", ScreenOptions{.place = StackPlace::hub});
  pushScene(screen);
  for (const int level : {23, 24}) {
    // The level is set before the chat opens, and the chat is closed after each round, so both
    // levels get a newly opened screen. At 23 the node is hidden, at 24 it is visible.
    player.record()["_level"] = level;
    getChatPanel().chatTurn();
    const NodePtr offer = getCurrentScene()->ccScene()->childByName("leftTimes");
    ASSERT_TRUE(offer);
    EXPECT_EQ(offer->visible(), level == 24);
    getChatPanel().endChat();
  }
}

TEST_F(RoomForWords, SharedBattle) {
  check([] {
    Message carried = downmsg("chat_accessory");
    carried["_type"] = "pvp_replay";
    for (const FieldName side : FieldNames{"_self_heroes", "_oppo_heroes"}) {
      for (int hero = 1; hero <= 5; ++hero) {
        Message one = carried["_replay"][side].add();
        one["_tid"] = hero;
        one["_level"] = 90;
        one["_rank"] = 12;
        one["_stars"] = 5;
      }
    }
    for (const FieldName name : FieldNames{"_username", "_oppo_name"})
      carried["_replay"][name] = "MWMWMWMWMWMWMW";
    carried["_replay"]["_level"] = 90;
    carried["_replay"]["_result"] = "defeat";
    settle();
    // A sixth hero, and one whom nobody knows.
    Message crowd = carried.copy(), stranger = carried.copy();
    // The changes are made on copies, so the battle in carried stays valid for the last step.
    crowd["_replay"]["_oppo_heroes"].add()["_tid"] = 1;
    stranger["_replay"]["_oppo_heroes"].records()[0]["_tid"] = 99999;
    // The forged battles come first, since a card left open by the valid one would hide whether
    // they were refused.
    for (const Message& forged : {crowd, stranger}) {
      showLink(forged);
      EXPECT_FALSE(getPopWindow("replaycard"));
    }
    showLink(carried);
    EXPECT_TRUE(getPopWindow("replaycard"));
  });
}
TEST_F(RoomForWords, ShareReplay) {
  check([] {
    setGuild(player, 1, "Guild");
    settle();
    openShareReplay({.id = 1}, "MWMWMWMWMWMWMW");
    settle();
    // The window is measured before the tap acts on it.
    expectRoom(getPopWindow("sharereplay"));
    tapScreen(400, 280);
  });
}

TEST_F(RoomForWords, ChatMember) {
  check([] {
    settle();
    openMemberCard(Value::record({{"avatar", 1}, {"name", "MWMWMWMWMWMWMW"}, {"guild", "MWMWMWMWMWMWMW"}}),
                   {});
  });
}

TEST_F(RoomForWords, BlockedPlayers) {
  check([] {
    settle();
    // The list is requested first, and the dialog is looked for after the reply with the three
    // blocked players has come in.
    getBlacklist();
    receive([](Message& message) {
      Message blocked = message["_chat_reply"]["_chat_blacklist"].makeRecord();
      for (int uid = 1; uid <= 3; ++uid) {
        Message user = blocked["_chat_blacklist_user"].add();
        user["_userid"] = uid;
        user["_user_summary"]["_name"] = "MWMWMWMWMWMWMW";
        user["_user_summary"]["_avatar"] = 1;
        user["_user_summary"]["_level"] = 90;
      }
    });
    EXPECT_TRUE(getPopWindow("scrolldialog"));
  });
}

TEST_F(RoomForWords, MemberShare) {
  // Both variables live outside the lambda because the callback refers to target, and the share
  // must still exist once the lambda has returned.
  MemberShare share;
  NodePtr target;
  check([&] {
    settle();
    share.shareToMembers([&](const NodePtr& node) { target = node; });
    receive([](Message& message) {
      Message members = message["_guild_reply"]["_guild_members"].makeRecord();
      for (int uid = 1; uid <= 8; ++uid) {
        Message member = members["_guild_member"].add();
        member["_uid"] = uid;
        member["_summary"]["_name"] = "MWMWMWMWMWMWMW";
        member["_summary"]["_level"] = 90;
      }
    });
  });
}

TEST(ChatLinks, LeadNowhereWhenTheyAreForged) {
  // A link that is written and read back must give the same two numbers.
  const auto link = parseDefendLink(formatDefendLink({1000, 7}));
  ASSERT_TRUE(link);
  EXPECT_EQ(link->uid, 1000);
  EXPECT_EQ(link->treasure, 7);
  // Each text breaks one rule, apart from the empty one: the final comma is missing, a number is
  // negative, the type is another, a number has an exponent or is too large, or more text follows
  // the end.
  for (const char* forged :
       {"", "type:excavatedefend,uid:1000,eid:7", "type:excavatedefend,uid:-1,eid:7,",
        "type:other,uid:1,eid:7,", "type:excavatedefend,uid:1e3,eid:7,",
        "type:excavatedefend,uid:99999999999999999999,eid:7,", "type:excavatedefend,uid:1,eid:7,and more"}) {
    EXPECT_FALSE(parseDefendLink(forged)) << forged;
  }
}

// The words of other people stand in the list as they are, whatever they are made of.
TEST_F(RoomForWords, ChatKeepsStrangeWordsInTheirPlace) {
  // No chat panel is opened in this test, so the layouts are loaded by hand before the list is
  // built from them.
  loadChat();
  auto screen = std::make_shared<BaseScene>("main", ScreenOptions{.place = StackPlace::hub});
  pushScene(screen);
  const LayerList& layers = layerList("chat", "chat");
  Panel panel(*screen, layers, {});
  auto list = panel.control<ListView>("listviewWorld");
  // The three texts are hard to wrap in different ways: one word of 100000 letters without a gap,
  // flags that each consist of several joined code points, and lines broken by a line feed, a
  // carriage return and the Unicode line separator.
  std::string endless, flags, breaks;
  for (int i = 0; i < 100000; ++i) endless += 'W';
  for (int i = 0; i < 300; ++i) flags += "🏳️‍🌈";
  for (int i = 0; i < 300; ++i) breaks += "a\n\r\xE2\x80\xA8";
  struct Case {
    std::string content;
    int type;
  };
  // The first text looks like tags but has type 1, so it must stay plain letters. The type 2 texts
  // hold tags with infinite, huge or undefined numbers, endless fields, too many fields, repeated
  // links and brackets that do not match.
  for (const Case& each :
       std::initializer_list<Case>{{"<sprite|UI/alpha/HVGA/bg.jpg|9><text|main_name|x|inf>", 1},
                                   {endless, 1},
                                   {flags, 1},
                                   {breaks, 1},
                                   {"שלום עולם مرحبا بالعالم \xE2\x80\xAE evil", 1},
                                   {"\xFF\xFE broken \xC3", 1},
                                   {"%s%d%n", 1},
                                   {"", 1},
                                   {"<sprite|UI/alpha/HVGA/bg.jpg|9>", 2},
                                   {"<text|chat_content|hello|inf>", 2},
                                   {"<text|chat_content|hello|1e300>", 2},
                                   {"<text|chat_content|hello|-nan>", 2},
                                   {"<text|chat_content|" + endless + "|1>", 2},
                                   {"<text|chat_content|" + endless + ">", 2},
                                   {"<link|pvp|" + endless + ">", 2},
                                   {"<text|chat_content|a|b|9999><link|excavate|9><link|excavate|9>", 2},
                                   {"<link|pvp|" + breaks + "><><><><>" + breaks, 2}}) {
    const std::string what = each.content.substr(0, 40);
    // The content serves as the name of the speaker too, so both places get the same strange text.
    addChatRow(*list, worldChannel, lineOf(each.content, each.type, each.content));
    // Rows are counted from 1, so the number of rows is also the index of the newest row.
    const ListRow& row = *list->getListData(list->getListDataNum());
    EXPECT_LE(row.size.width, 600) << what;
    EXPECT_LE(row.size.height, 300) << what;
    EXPECT_GE(row.size.height, 58) << what;
    const auto linked = row.controllers.control<RichText>("superlink");
    // The width is multiplied by the scale because the text may be shrunk to fit, and the width on
    // the screen is what counts.
    EXPECT_LE(linked->getSize().width * linked->node()->scaleX(), 521) << what;
    // Exact words are expected for short plain texts alone. The size is counted in bytes, and the
    // text with \xFF is left out because that byte cannot occur in UTF-8.
    if (each.type == 1 && each.content.size() < 60 && each.content.find('\xFF') == std::string::npos) {
      EXPECT_EQ(row.controllers.get<Label>("content")->text(), each.content);
    }
  }
  settle();
  const int rows = list->getListDataNum();
  // A message of an unknown type adds no row.
  addChatRow(*list, worldChannel, lineOf("of a later client", 3));
  EXPECT_EQ(list->getListDataNum(), rows);
}

}  // namespace
}  // namespace qv::ui::chat
