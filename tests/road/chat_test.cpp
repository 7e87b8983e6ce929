// What is said over the hub, and who hears it.
#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "engine/director.h"
#include "engine/label.h"
#include "engine/textinput.h"
#include "net/request.h"
#include "player/account.h"
#include "player/dailycounts.h"
#include "practice/guilds.h"
#include "practice/visit.h"
#include "road.h"
#include "screens/chat/chatpanel.h"
#include "screens/chat/membershare.h"

namespace qv {
namespace {

// Plays the chat through taps and typed words, and compares what the screen lists with what the
// practice server keeps. A test enters with enterChat, which prepares the player on the server and
// opens the window. From there write speaks as the player, while otherSays handles a second
// player's request directly on the server and pushes the news it causes. What arrives is read back
// from the visible labels by words, on which count and hears rest, so a line counts as heard when
// it stands in the open channel.
class ChatRoad : public Road {
 protected:
  // As somebody whom the whole world may hear.
  void enterChat() {
    // The record is changed on the server between two entries, and the second entry brings the
    // level, the diamonds, the name and the guild to the client.
    enterHub();
    theirs().record()["_level"] = 60;
    theirs().setrmb(12);
    setName(theirs(), "Newcomer");
    setGuild(theirs(), 1, "The Lantern Bearers");
    enterHub();
    tap("chat");
    play(1);
  }
  void write(const std::string& words) {
    // The edit box differs from channel to channel, and the one that is on the screen must be
    // tapped before it takes the typed words.
    for (const char* channel : {"worldEdit", "guildEdit", "privateEdit"}) {
      if (find(channel)) tap(channel);
    }
    type(words);
    tap("sendChat");
  }
  // The words of the list that is shown, the newest first.
  static std::vector<std::string> words() {
    // Sorting backwards by height puts the topmost label first, which is the newest line. Labels
    // at the same height fall back to the order of their texts.
    std::vector<std::pair<double, std::string>> rows;
    collect(engine::director().runningScene(), rows);
    std::sort(rows.rbegin(), rows.rend());
    std::vector<std::string> texts;
    for (const auto& [height, text] : rows) texts.push_back(text);
    return texts;
  }
  static long count(const std::string& text) {
    const auto all = words();
    return std::count(all.begin(), all.end(), text);
  }
  // Returns as soon as the line is there, so a long limit costs time just when the line stays
  // away.
  bool hears(const std::string& text, double seconds = 20) {
    return until([&] { return count(text) > 0; }, seconds);
  }
  std::int64_t uid(const std::string& puid) { return account(puid).userId(); }
  practice::Account& account(const std::string& puid) {
    // An account is made at its first mention, so a line can be addressed to, or come from,
    // somebody who has never signed in.
    practice::Account* known = server->accounts.find(puid);
    return known ? *known : server->accounts.create(puid);
  }
  // Another player says it.
  void otherSays(const std::string& text, const std::string& channel, std::int64_t target = 0) {
    // The seed is fixed, so the visit draws the same numbers in every run.
    std::mt19937_64 dice(1);
    practice::Account& other = account("other");
    other.player.record()["_level"] = 60;
    setName(other.player, "Other");
    practice::Visit visit(other, server->accounts, dice);
    Message say = upmsg("chat_say");
    say["_channel"] = channel;
    say["_content"] = text;
    say["_content_type"] = 1;
    say["_target_id"] = target;
    // The handler is called without a connection, so nobody delivers what it leaves in the visit.
    // The loop below does that, and without it no listener would be told.
    practice::findRequest("chat._say")->handle(visit, {other.player, say});
    for (const auto& [listener, news] : visit.news) server->push(listener, news);
  }

 private:
  static void collect(const engine::NodePtr& node, std::vector<std::pair<double, std::string>>& rows) {
    // Returning before the children leaves out the whole branch, so lines below a hidden node are
    // not counted.
    if (!node->visible()) return;
    const auto label = std::dynamic_pointer_cast<engine::Label>(node);
    // World coordinates make labels below different parents comparable by height.
    if (label && label->name() == "content") rows.emplace_back(label->convertToWorld({}).y, label->text());
    for (const auto& child : node->children()) collect(child, rows);
  }
};

// The second click lands beside the window.
TEST_F(ChatRoad, StaysOpenAfterADoubleClick) {
  enterHub();
  // Measured while the window is closed, so that the last tap can go to the same spot by its
  // coordinates. That single tap closes the window, which the second half of the double click must
  // not do.
  const engine::Rect button = find("chat").value();
  const engine::Point middle{button.x + button.width / 2, button.y + button.height / 2};
  tapTwice("chat");
  EXPECT_TRUE(find("sendChat"));
  tap(middle);
  play(0.5);
  EXPECT_FALSE(find("sendChat"));
}

TEST_F(ChatRoad, EverybodyHearsEveryLineOnce) {
  enterChat();
  const int free = getChatFreeTime(player);
  ASSERT_TRUE(until([] { return !words().empty(); })) << "somebody is always there";
  // The other one speaks in the same moment.
  otherSays("first", "world_channel");
  write("second");
  ASSERT_TRUE(hears("second"));
  EXPECT_TRUE(hears("first", 1));
  // One free line is gone although two were said: the other player's line costs this one nothing.
  EXPECT_EQ(getChatFreeTime(player), free - 1);
  play(1);  // the button rests after a tap
  write("third");
  play(0.3);
  EXPECT_TRUE(shows(T(LSTR("CHAT.SPEAK_TOO_FREQUENTLY"))));
  play(0.7);
  EXPECT_EQ(count("third"), 0) << "too early";
  EXPECT_EQ(getChatFreeTime(theirs()), free - 1) << "nothing was sent";
  // Nor does the server take it from a client that has no patience.
  const int left = getChatFreeTime(theirs());
  bool answered = false;
  // A message built by hand goes around the check in the chat window, so this time the server
  // itself has to refuse. The handler stays uncalled after a refusal, and the free lines stay as
  // they were.
  Message hasty = upmsg("chat");
  hasty["_say"]["_channel"] = "world_channel";
  hasty["_say"]["_content"] = "fourth";
  send(std::move(hasty), "chat", Request{.handler = [&](const Reply&) { answered = true; }});
  expectRefusal("chat_in_cd_now");
  EXPECT_FALSE(answered);
  EXPECT_EQ(getChatFreeTime(theirs()), left);
  look("spoken");
  // One more line of whatever content is enough here. The ten seconds after it give a line that is
  // delivered twice the time to show up.
  const size_t before = words().size();
  ASSERT_TRUE(until([&] { return words().size() > before; }, 40)) << "nobody answers";
  play(10);
  EXPECT_EQ(count("first"), 1);
  EXPECT_EQ(count("second"), 1);
}

TEST_F(ChatRoad, ARefusalOrABadLineCostsNothingTwice) {
  enterChat();
  play(1);
  server->mischief.refusal = "operation_not_permit";
  write("refused");
  expectRefusal("operation_not_permit");
  // It is said, but the answer is lost.
  server->mischief.drop = 1;
  write("lost");
  waitAndTap("tryAgain", 40);
  // The server had already taken the line when its answer was dropped, so the second try must not
  // say it again. The count after twenty more seconds would be 2 if it did.
  ASSERT_TRUE(hears("lost"));
  play(20);
  EXPECT_EQ(count("lost"), 1);
  EXPECT_EQ(count("refused"), 0);
}

TEST_F(ChatRoad, TheWorldCostsDiamondsOnceTheFreeLinesAreGone) {
  enterChat();
  // Client and server keep their own counts, and both have to be used up. Otherwise the two would
  // disagree about whether the next line is free.
  for (Player* who : {&player, &theirs()}) {
    while (getChatFreeTime(*who) > 0) subChatFreeTime(*who);
  }
  write("paid");
  ASSERT_TRUE(until([] { return find("dialog_right").has_value(); }, 5));
  play(0.5);
  look("price");
  tap("dialog_right");
  ASSERT_TRUE(hears("paid"));
  // Long enough for the pause between two lines to the world to pass. Without it the next line
  // would be turned away as too early instead of being charged.
  play(12);
  write("again");
  ASSERT_TRUE(hears("again")) << "the price is known now";
  // Of the 12 diamonds from enterChat two lines have taken 5 each. The 2 that are left do not pay
  // for a third, so the next line ends in a dialog.
  EXPECT_EQ(player.rmb(), 2);
  play(12);
  write("poor");
  play(1);
  look("poor");
  tap("dialog_left");
  // In the morning the open chat offers free lines again.
  device.now += 8 * 3600;
  EXPECT_TRUE(until([] { return shows("Free: 10"); }, 2));
}

TEST_F(ChatRoad, PrivateLinesOpenTheirChannelAndAreAnswered) {
  enterChat();
  engine::director().backKey();
  play(0.5);
  EXPECT_FALSE(find("chatBg"));
  EXPECT_EQ(currentScreen(), "main");
  otherSays("just for you", "personal_channel", uid("newcomer"));
  play(1);
  tap("chat");
  // The line came while the window was closed. No tab is tapped here, so the chat must have opened
  // on the private channel by itself.
  ASSERT_TRUE(hears("just for you"));
  tap("privateEdit");
  EXPECT_FALSE(engine::EditBox::typeText("too early")) << "nobody is chosen yet";
  // A tap on a line chooses its speaker as the partner, and from then on the edit box takes words.
  tap("content");
  play(0.5);
  write("thanks");
  ASSERT_TRUE(hears("thanks"));
  look("private");
  // The newest private line of the player is his own answer, and it must be addressed to the one
  // who wrote to him.
  EXPECT_EQ(server->accounts.chat.linesOf("personal_channel", uid("newcomer"))
                .back()
                .message["_target_uid"]
                .integer(),
            uid("other"));
  // Nothing of it is heard elsewhere, and what is said in a guild stays there.
  setGuild(account("other").player, 2, "Old Road Company");
  otherSays("secret", "guild_channel");
  tap("tabUnion");
  play(4);
  write("hello, guild");
  ASSERT_TRUE(hears("hello, guild"));
  // Looked for once the guild's line has been heard, so the list is known to be filled. An empty
  // list would pass this check, too.
  EXPECT_EQ(count("secret"), 0);
  EXPECT_EQ(count("thanks"), 0);
  look("guild");
  // Whoever has read his private lines is not led to them again.
  engine::director().backKey();
  play(0.5);
  tap("chat");
  EXPECT_TRUE(hears("hello, guild", 1));
  engine::director().backKey();
  // The guild is taken from both records, as nothing is sent that would carry the change from one
  // to the other.
  for (Player* who : {&player, &theirs()}) setGuild(*who, 0, "");
  play(0.5);
  tap("chat");
  play(0.5);
  EXPECT_FALSE(find("guildEdit")) << "he has left the guild";
}

TEST_F(ChatRoad, WhoeverAnswersInPrivateHasTheSameFaceAndLevel) {
  enterChat();
  ASSERT_TRUE(until([] { return !words().empty(); }));
  play(0.5);
  tap("icon");
  waitAndTap("onTargetChat", 3);
  play(1);
  write("hello there");
  const practice::Chat& chat = server->accounts.chat;
  const std::int64_t own = uid("newcomer");
  ASSERT_TRUE(until([&] { return chat.linesOf("personal_channel", own).size() == 2; }));
  // Gives the speaker's summary of the newest line as one text, so that a difference in any of its
  // fields shows. The comparison holds while the newest line in the world comes from the same
  // speaker as the private answer.
  const auto speakerOf = [&](const char* channel, std::int64_t whose) {
    return chat.linesOf(channel, whose).back().message["_speaker_summary"].record().serialize();
  };
  EXPECT_EQ(speakerOf("personal_channel", own), speakerOf("world_channel", 0));
}

TEST_F(ChatRoad, CallsDefendersToATreasure) {
  enterChat();
  std::vector<bool> told;
  const auto invite = [&](std::vector<std::int64_t> targets) {
    const auto listen = [&](bool isSuccess) { told.push_back(isSuccess); };
    ui::chat::getChatPanel().sendExcavateDefendLink({"<link|excavate|1>", 7, std::move(targets), listen});
    // The number of answers is taken when the wait begins, and the wait ends with the next one.
    // This keeps the invitations in order, so the refusal set later meets the third.
    until([&, before = told.size()] { return told.size() > before; }, 30);
  };
  const practice::Chat& chat = server->accounts.chat;
  const std::int64_t guild = getGuildId(player);
  // Without targets the invitation goes to the guild's channel. With targets it goes out as
  // private lines, one for each of them.
  invite({});
  ASSERT_FALSE(chat.linesOf("guild_channel", guild).empty());
  const Message carried = chat.linesOf("guild_channel", guild).back().accessory;
  EXPECT_EQ(carried["_binary"].text(), "type:excavatedefend,uid:" + std::to_string(getUserid()) + ",eid:7,");
  invite({uid("other"), uid("third")});
  EXPECT_EQ(chat.linesOf("personal_channel", getUserid()).size(), 2u);
  server->mischief.refusal = "operation_not_permit";
  invite({uid("other")});
  // Three invitations bring three answers. The second had two targets and still reports once.
  EXPECT_EQ(told, (std::vector<bool>{true, true, false}));
}

TEST_F(ChatRoad, PicksWhomToInvite) {
  enterChat();
  engine::director().backKey();
  play(0.5);
  std::mt19937_64 dice(1);
  practice::Visit visit(account("newcomer"), server->accounts, dice);
  const size_t others = practice::membersOf(visit).size();
  ASSERT_GT(others, 3u);
  // Tells three cases apart: no value means that no choice was reported, a null node means
  // everybody, and a node stands for picked members. Each opening resets it, so an old choice
  // cannot pass for a new one.
  std::optional<NodePtr> target;
  ui::chat::MemberShare share;
  const auto open = [&] {
    target.reset();
    share.shareToMembers([&](const NodePtr& node) { target = node; });
    ASSERT_TRUE(until([] { return find("choicePrivate").has_value(); }, 5));
    play(0.5);
  };
  open();
  look("all");
  tap("choicePrivate");
  play(0.5);
  EXPECT_EQ(target, NodePtr()) << "everybody: the guild's own channel";
  EXPECT_TRUE(share.getTargetMember().empty());
  open();
  // Everybody is picked at first, and this tap takes one member out, which leaves one fewer than
  // there are.
  tap(engine::Point{580, 327});
  tap("choicePrivate");
  play(0.5);
  ASSERT_TRUE(target && *target);
  const auto picked = share.getTargetMember();
  EXPECT_EQ(picked.size(), others - 1);
  open();
  tap("clearAll");
  play(0.6);
  tap("choicePrivate");
  play(0.3);
  look("nobody");
  EXPECT_FALSE(target);
  engine::director().backKey();
  play(0.5);
  // The choice was emptied but never confirmed, so the members of the last confirmed one remain,
  // and the invitation below goes to them.
  EXPECT_EQ(share.getTargetMember(), picked) << "he changed his mind";
  share.shareToPrivate("<link|excavate|1>", 7);
  play(1);
  look("invited");
  EXPECT_EQ(server->accounts.chat.linesOf("personal_channel", uid("newcomer")).size(), picked.size());
}

TEST_F(ChatRoad, WhatWasSaidOutlastsTheServer) {
  enterChat();
  write("first");
  ASSERT_TRUE(hears("first"));
  otherSays("second", "world_channel");
  ASSERT_TRUE(hears("second"));
  loseServer();
  returnServer();
  play(20);
  EXPECT_EQ(count("first"), 1) << "nobody hears it twice";
  // While he is away.
  otherSays("for you alone", "personal_channel", uid("newcomer"));
  enterHub();
  play(1);
  tap("chat");
  EXPECT_TRUE(hears("for you alone"));
  // The private line has drawn the chat to its own channel, so the older lines of the world are
  // looked up behind their tab.
  tap("tabWorld");
  EXPECT_TRUE(hears("first"));
  EXPECT_TRUE(hears("second"));
}

TEST_F(ChatRoad, AsksLessOftenInASilence) {
  enterChat();
  const auto polls = [&](double seconds) {
    // The log keeps the requests of the whole test, so a span is measured as the difference of two
    // counts.
    const auto sent = [&] {
      return std::count_if(device.log.begin(), device.log.end(),
                           [](const std::string& line) { return line.ends_with("send]: chat"); });
    };
    const auto before = sent();
    play(seconds);
    return sent() - before;
  };
  ASSERT_TRUE(until([] { return !words().empty(); }));
  const auto inSilence = polls(35);
  // Three to five requests in 35 seconds are one in about 7 to 12 seconds. After a new line at
  // least two are expected within ten.
  EXPECT_GE(inSilence, 3);
  EXPECT_LE(inSilence, 5);
  otherSays("hello", "world_channel");
  ASSERT_TRUE(hears("hello"));
  EXPECT_GE(polls(10), 2);
  // Nobody listens to a closed window.
  engine::director().backKey();
  play(1);
  EXPECT_EQ(polls(20), 0);
}

TEST_F(ChatRoad, ABlockedPlayerIsNotHeardUntilHeIsForgiven) {
  enterChat();
  write("nice and quiet here");
  ASSERT_TRUE(hears("nice and quiet here"));
  play(0.5);
  tap("icon");
  play(1);
  EXPECT_FALSE(find("addBlacklist")) << "nobody blocks himself";
  otherSays("noise", "world_channel");
  ASSERT_TRUE(hears("noise"));
  play(0.5);
  // Waits for the button, since menus and windows take a moment to open. A failed ASSERT leaves
  // just this lambda, and the test goes on after it.
  const auto press = [&](const char* button) {
    ASSERT_TRUE(until([&] { return find(button).has_value(); }, 5)) << button;
    play(0.5);
    look(button);
    tap(button);
    play(1);
  };
  // He may be the private partner, too.
  tap("icon");
  press("onTargetChat");
  tap("tabWorld");
  play(1);
  tap("icon");
  press("addBlacklist");
  EXPECT_EQ(theirs().record()["_chat"]["_black_list"].integers(), std::vector<std::int64_t>{uid("other")});
  play(10);
  otherSays("more noise", "world_channel");
  play(20);
  EXPECT_EQ(count("more noise"), 0);
  // The player's own line still arrives, so the silence before it comes from the block and not
  // from a chat that has stopped.
  write("peace at last");
  EXPECT_TRUE(hears("peace at last"));
  // To himself nothing goes out any more.
  engine::director().backKey();
  play(0.5);
  // Makes the chat open on the private channel, where the blocked player is still the partner
  // chosen above.
  ui::chat::getChatPanel().expectPrivateMessage();
  tap("chat");
  play(1);
  write("one more thing");
  look("refused");
  play(1);
  EXPECT_TRUE(server->accounts.chat.linesOf("personal_channel", uid("newcomer")).empty());
  tap("tabWorld");
  play(0.5);
  tap("blacklist");
  // Takes him off the list, and the button after it confirms the change. Then his lines must be
  // heard again.
  press("cancelshielding");
  EXPECT_FALSE(find("cancelshielding"));
  press("ok_button");
  otherSays("sorry", "world_channel");
  EXPECT_TRUE(hears("sorry"));
}

}  // namespace
}  // namespace qv
