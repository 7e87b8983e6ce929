/*
 * Checks which chat lines the server keeps, for whom, and what a returning player finds. The
 * helpers put requests straight to the server's answer under an account's name, without a network.
 * Several tests send more lines than are kept and look at which remain, two of them once more
 * after a restart, so that the stored lines are held to the same limits as those in memory.
 */
#include "game.h"
#include "player/account.h"
#include "practice/robots.h"

// What players who are away find when they come back.
namespace qv {
namespace {

class ChatTest : public GameTest {
 protected:
  // Makes the account on first use, so a test can name a player without preparing him.
  practice::Account& account(const std::string& puid) {
    practice::Account* known = server->accounts.find(puid);
    return known ? *known : server->accounts.create(puid);
  }
  Message asks(const std::string& puid, FieldName part, const Value& fields) {
    return server->answer(account(puid), modeRequest("chat", part, fields));
  }
  // The target matters for personal lines; a guild or the world is addressed with 0.
  Message says(const std::string& puid, const char* channel, const std::string& words,
               std::int64_t target = 0) {
    return asks(puid, "_say",
                Value::record({{"_channel", channel}, {"_content", words}, {"_target_id", target}}));
  }
  // Gives the words in the order of the reply, so front is the oldest line and back the newest.
  std::vector<std::string> hears(const std::string& puid, const char* channel) {
    std::vector<std::string> words;
    const Message reply = asks(puid, "_fresh", Value::record({{"_channel", channel}}));
    for (const Message& line : reply["_chat_reply"]["_fresh"]["_contents"].records())
      words.push_back(line["_content"].text());
    return words;
  }
};

TEST_F(ChatTest, NobodysLinesVanishBecauseOthersTalk) {
  const std::int64_t anna = account("anna").userId(), otto = account("otto").userId();
  account("anna").player.record()["_user_guild"]["_id"] = 1;
  account("tina").player.record()["_user_guild"]["_id"] = 2;
  says("tina", "personal_channel", "for anna", anna);
  says("anna", "personal_channel", "for otto", otto);
  says("anna", "guild_channel", "for the first guild");
  // With Anna's one line Otto is sent 321, and 300 are kept. Tina, who sent the most, loses her
  // first 21, numbers 0 to 20, while Anna's older line stays in front.
  for (int lines = 0; lines < 320; ++lines)
    says("tina", "personal_channel", "for otto " + std::to_string(lines), otto);
  // These would fill a store shared by both guilds; the single line of the first guild must not
  // give way to them.
  for (int lines = 0; lines < 120; ++lines) says("tina", "guild_channel", "for the second guild");
  for (const bool isRestarted : {false, true}) {
    if (isRestarted) startServer();
    server->answer(account("anna"), upmsg("login"));
    // A personal channel also holds what the player has sent himself.
    EXPECT_EQ(hears("anna", "personal_channel"), (std::vector<std::string>{"for anna", "for otto"}));
    EXPECT_EQ(hears("anna", "guild_channel").front(), "for the first guild");
    server->answer(account("otto"), upmsg("login"));
    const std::vector<std::string> many = hears("otto", "personal_channel");
    EXPECT_EQ(many.size(), 300u);
    EXPECT_EQ(many.front(), "for otto");
    EXPECT_EQ(many.back(), "for otto 319");
  }
}

TEST_F(ChatTest, ACrowdWithALineEachDrivesOutNobodys) {
  const std::int64_t otto = account("otto").userId();
  const auto say = [&](const std::string& who, int lines) {
    while (lines-- > 0) says(who, "personal_channel", "from " + who, otto);
  };
  say("anna", 3);
  for (int one = 0; one < 155; ++one) say("crowd" + std::to_string(one), 1);
  // Came after many of them, but has won more.
  account("tina").player.record()["_level"] = 5;
  say("tina", 3);
  // With these Otto has been sent 316 lines: 310 from the crowd and three each from Anna and Tina.
  // The 16 that go must come from the crowd, although each of its senders has one line and the two
  // have more.
  for (int one = 155; one < 310; ++one) say("crowd" + std::to_string(one), 1);
  const std::vector<std::string> heard = hears("otto", "personal_channel");
  EXPECT_EQ(std::ranges::count(heard, "from anna"), 3);
  EXPECT_EQ(std::ranges::count(heard, "from tina"), 3);
  EXPECT_EQ(heard.size(), 300u);
}

TEST_F(ChatTest, AClockThatWasAheadSilencesNobody) {
  constexpr double year = 365 * 86400;
  account("anna").player.record()["_level"] = 30;
  // The first line is noted a year ahead. After the clock is set right that note must not hold
  // back the next one, yet the usual pause still stops the third.
  time += year;
  EXPECT_FALSE(says("anna", "world_channel", "next year").has("_error_info"));
  time -= year;
  EXPECT_FALSE(says("anna", "world_channel", "now").has("_error_info"));
  EXPECT_TRUE(says("anna", "world_channel", "and again").has("_error_info"));
}

TEST_F(ChatTest, WhoeverWritesToEverybodyFillsNoDisk) {
  const std::int64_t otto = account("otto").userId();
  says("anna", "personal_channel", "for otto", otto);
  std::vector<std::int64_t> crowd;
  while (crowd.size() < 60) crowd.push_back(account("crowd" + std::to_string(crowd.size())).userId());
  Message word = modeRequest("chat", "_chat_broad_say");
  word["_chat_broad_say"]["_channel"] = "personal_channel";
  word["_chat_broad_say"]["_content"] = "come!";
  word["_chat_broad_say"]["_target_ids"] = crowd;
  // A hundred calls to sixty players make 6000 lines. At most 5000 may stay in sum, and Otto's one
  // line from somebody else must not be among those dropped.
  for (int times = 0; times < 100; ++times) server->answer(account("tina"), word);
  for (const bool isRestarted : {false, true}) {
    if (isRestarted) startServer();
    size_t kept = 0;
    for (const std::int64_t one : crowd)
      kept += server->accounts.chat.linesOf("personal_channel", one).size();
    EXPECT_GT(kept, 1000u);
    EXPECT_LE(kept, 5000u);
    EXPECT_EQ(server->accounts.chat.linesOf("personal_channel", otto).size(), 1u);
  }
}

TEST_F(ChatTest, NobodyKeepsTheLinesOfWhomHeHasBlocked) {
  const std::int64_t anna = account("anna").userId();
  asks("anna", "_chat_add_bl", Value::record({{"_uid", account("tina").userId()}}));
  // The sender's own reply shows the line as if it had arrived.
  const Message told = says("tina", "personal_channel", "for anna", anna);
  EXPECT_EQ(told["_chat_reply"]["_say"]["_contents"].records().at(0)["_content"].text(), "for anna")
      << "she must not learn it";
  asks("anna", "_chat_del_bl", Value::record({{"_uid", account("tina").userId()}}));
  says("tina", "personal_channel", "sorry", anna);
  // The line said during the block does not turn up once it is lifted, so it was dropped and not
  // merely hidden.
  EXPECT_EQ(hears("anna", "personal_channel"), std::vector<std::string>{"sorry"});
}

TEST_F(ChatTest, APrivateLineIsForSomebodyAndReachesHimOnce) {
  const std::int64_t anna = account("anna").userId();
  // None of these three numbers belongs to an account made here, and the sender is told so by an
  // error.
  for (const std::int64_t nobody : {std::int64_t{-1}, anna + 1000, 2 * practice::firstRobot}) {
    EXPECT_TRUE(says("anna", "personal_channel", "is there anybody?", nobody).has("_error_info")) << nobody;
  }
  asks("tina", "_chat_broad_say",
       Value::record({{"_channel", "personal_channel"},
                      {"_content", "come!"},
                      {"_target_ids", Value::list({anna, anna, anna})}}));
  EXPECT_EQ(hears("anna", "personal_channel"), std::vector<std::string>{"come!"});
}

TEST_F(ChatTest, AMateIsOfTheGuild) {
  // Nobody in the test says a word, so the lines found come from the guild's other members, and
  // their summary must name the guild.
  setGuild(account("anna").player, 1, "The Lantern Bearers");
  const Message reply = asks("anna", "_fresh", Value::record({{"_channel", "guild_channel"}}));
  const std::vector<Message> lines = reply["_chat_reply"]["_fresh"]["_contents"].records();
  ASSERT_FALSE(lines.empty());
  EXPECT_EQ(lines.front()["_speaker_summary"]["_guild_name"].text(), "The Lantern Bearers");
}

TEST_F(ChatTest, NobodyRepeatsWhatWasJustSaid) {
  setGuild(account("anna").player, 1, "The Lantern Bearers");
  // Shared by both channels, so a line may not follow itself from one channel to the other either.
  std::string last;
  for (int minutes = 0; minutes < 50; ++minutes) {
    time += 60;
    for (const char* channel : {"guild_channel", "world_channel"}) {
      for (const std::string& words : hears("anna", channel)) {
        EXPECT_NE(words, last);
        last = words;
      }
    }
  }
  // Without this the test would also pass if nobody had spoken at all.
  EXPECT_FALSE(last.empty());
}

}  // namespace
}  // namespace qv
