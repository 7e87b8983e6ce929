/*
 * Tries the server where players could lose something: on a full disk, with damaged or foreign
 * files, after restarts, and when a crowd or a stranger presses on its connections. Many tests
 * change an account directly on the server, save it, start the server again and compare what comes
 * back from the disk. Others leave out the client and speak to the port through sockets of their
 * own, with packets made by connect() and requestOf(). The clock is moved by hand, and the server
 * only works while it is polled, so a test decides how far it gets.
 */
#include <sys/resource.h>

#include <csignal>
#include <cstring>
#include <random>
#include <set>

#include "game.h"
#include "host/cipher.h"
#include "net/frames.h"
#include "net/requestdata.h"
#include "net/shortframes.h"
#include "player/dailycounts.h"
#include "practice/accountserver.h"
#include "practice/visit.h"

// How the server keeps its players.
namespace qv {
namespace {

class PlayersTest : public GameTest {
 protected:
  // The reference points into the running server. It must be fetched again after server.reset() or
  // startServer(), which is why the tests call this each time instead of keeping the result.
  practice::Account& account(const std::string& puid) {
    practice::Account* known = server->accounts.find(puid);
    return known ? *known : server->accounts.create(puid);
  }

  // A connection that has not said who it is.
  host::TcpSocket connect() {
    // Leaves out the client, so that a test can hold many connections and send what the client
    // never would. Until a request names a player, the server knows nobody behind it.
    host::TcpSocket socket;
    socket.connect("127.0.0.1", server->port());
    EXPECT_EQ(socket.poll(1), host::TcpSocket::State::Open);
    socket.send(host::XPACKET_DoLogin(1, 1));
    return socket;
  }

  // A request of somebody who is signed in.
  std::string requestOf(const std::string& name) {
    // The session is put into the account by hand and named again in the request, so no login has
    // to come first.
    account(name).player.record()["_sessionid"] = 77;
    Message request = upmsg("up_msg");
    request["_sdk_login"]["_session_key"] = "77";
    request["_get_svr_time"].makeRecord();
    return frames::pack(frames::ClientData{false, name, host::mycrypto::encrypt(request.serialize(), "0")});
  }

  // While it lives, files cannot grow.
  struct FullDisk {
    FullDisk() {
      // Writing beyond the limit raises SIGXFSZ, which would end the whole test program. When it
      // is ignored, the write fails with an error instead, as the server would see it on a full
      // disk.
      std::signal(SIGXFSZ, SIG_IGN);
      getrlimit(RLIMIT_FSIZE, &before);
      // Only the soft limit goes to 0. The hard one stays as it was, since a process without
      // privileges could not raise it again in the destructor.
      rlimit full{0, before.rlim_max};
      setrlimit(RLIMIT_FSIZE, &full);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &before); }
    rlimit before;
  };

  std::filesystem::path players() { return folder / "players"; }
};

TEST_F(PlayersTest, WhatCannotBeSavedIsNotAnswered) {
  signIn();
  int answers = 0;
  // Plays the player who presses the button after a lost connection. retry is cleared first, so
  // that the check below proves that proc_net() has set a new one.
  auto tryAgain = [&] {
    ASSERT_TRUE(until(isDisconnected));
    retry = nullptr;
    proc_net(17);
    ASSERT_TRUE(retry);
    retry();
  };
  // The two things that the requests of this test change: the diamonds of the one who asks and the
  // letters of the one who is written to.
  const auto diamondsAndLines = [&] {
    return std::pair(theirs().rmb(),
                     server->accounts.chat.linesOf("personal_channel", account("other").userId()).size());
  };
  const auto askOnAFullDisk = [&](const Message& request, std::any data = {}) {
    answers = 0;
    // Counted before the disk is full, also because the first call creates the account "other".
    const auto before = diamondsAndLines();
    {
      // In this block the request is sent twice, and both times the server must hang up without an
      // answer and without a trace in the memory. The limit ends with the block, so the third
      // attempt can be saved.
      FullDisk full;
      send(request.copy(), request.type(),
           Request{.data = std::move(data), .handler = [&](const Reply&) { ++answers; }});
      tryAgain();
      ASSERT_TRUE(until(isDisconnected));
      EXPECT_EQ(answers, 0);
      EXPECT_EQ(diamondsAndLines(), before);
    }
    tryAgain();
    EXPECT_TRUE(until([&] { return answers == 1; }));
  };
  const int price = getBuyVitalityCost(player).value();
  const std::int64_t left = player.rmb() - price;
  // The price is paid once although the request has reached the server three times.
  askOnAFullDisk(upmsg("buy_vitality"), BuyVitality{price});
  EXPECT_EQ(player.rmb(), left);
  askOnAFullDisk(modeRequest("chat", "_say",
                             Value::record({{"_channel", "personal_channel"},
                                            {"_target_id", account("other").userId()},
                                            {"_content", "hello"}})));
  EXPECT_EQ(diamondsAndLines(), std::pair(left, size_t{1}));
  // The memory was right before. Now the same must come from the disk.
  startServer();
  EXPECT_EQ(diamondsAndLines(), std::pair(left, size_t{1}));
}

// Neither of it, also when the request stands by a part.
TEST_F(PlayersTest, WhatCannotBeKeptHasNotHappened) {
  std::mt19937_64 dice(1);
  const auto payTwice = [&] {
    // The first payment is confirmed by standByThis(), the second only by keep(). On a full disk
    // neither may remain.
    practice::Visit visit(account("tester"), server->accounts, dice);
    visit.payMoney(1000);
    visit.standByThis();
    visit.payMoney(500);
    visit.keep({});
  };
  payTwice();
  {
    FullDisk full;
    EXPECT_THROW(payTwice(), std::runtime_error);
  }
  // Of 5000 at the start, the first round takes 1500. Had the confirmed part of the failed round
  // stayed, there would be 2500 left.
  EXPECT_EQ(theirs().money(), 3500);
  startServer();
  EXPECT_EQ(theirs().money(), 3500);
}

TEST_F(PlayersTest, TheDiskForgetsWhatTheChatForgets) {
  const auto numbers = [&] {
    std::vector<std::int64_t> all;
    for (const auto& line : server->accounts.chat.linesOf("world_channel")) all.push_back(line.id());
    return all;
  };
  // Two rounds of 80 lines with a save after each: what the second round pushes out of the chat
  // may already be on the disk and must vanish there, too.
  for (int day = 0; day < 2; ++day) {
    for (int line = 0; line < 80; ++line)
      server->accounts.chat.add("world_channel", {downmsg("chat_message"), downmsg("chat_accessory"), 0});
    server->accounts.save(account("tester"));
  }
  const std::vector<std::int64_t> known = numbers();
  // The numbers run on to 160 even though fewer lines are left, so the missing ones are the
  // oldest.
  EXPECT_EQ(known.back(), 160);
  EXPECT_LT(known.size(), 160u);
  startServer();
  EXPECT_EQ(numbers(), known);
}

TEST_F(PlayersTest, ASecondServerHearsWhoHoldsThePlayers) {
  try {
    practice::GameServer second({players(), 0, "0", {}, 7});
    FAIL();
  } catch (const std::runtime_error& refusal) {
    // Both servers live in this process, so the one that is named as the holder is the test
    // program itself.
    EXPECT_NE(std::string(refusal.what()).find("process " + std::to_string(getpid())), std::string::npos);
  }
  // The folder is free as soon as its holder is gone, and the same call must succeed.
  server.reset();
  practice::GameServer second({players(), 0, "0", {}, 7});
}

// Each has more than a page of his own.
TEST_F(PlayersTest, ADamagedPageCostsOnePlayerADayAtMost) {
  const auto earn = [&] {
    for (const char* name : {"anna", "otto", "tina"}) {
      Message archive("practice", "archive");
      // Makes 3000 times four letters, 12000 bytes, so the text of one player fills pages of 4096
      // bytes that hold nothing else.
      for (int i = 0; i < 3000; ++i) archive["_account"] = archive["_account"].text() + name;
      account(name).stored["_archives"].add(archive);
      account(name).player.addMoney(1);
      server->accounts.save(account(name));
    }
  };
  const auto moneyOf = [&](const char* name) { return account(name).player.money(); };
  const std::filesystem::path file = players() / "players.db", copy = players() / "players.db.copy";
  earn();
  server.reset();
  // The copy as it is after the first round. It is put back after the second one, so that the file
  // knows both rounds and the copy only the first.
  const std::string before = host::readFile(copy).value();
  startServer();
  earn();
  server.reset();
  ASSERT_TRUE(host::writeFile(copy, before));
  std::string damaged = host::readFile(file).value();
  // Goes two pages on from the first find, to land amid the text of otto, and rounds down to the
  // start of a page: place 50000 would give 12 * 4096 = 49152.
  const size_t page = damaged.find("ottoottoottootto", damaged.find("ottoottoottootto") + 8192) / 4096 * 4096;
  damaged.replace(page, 4096, std::string(4096, '?'));
  ASSERT_TRUE(host::writeFile(file, damaged));

  std::string told;
  host::setLogSink([&](std::string_view line) { told += line; });
  startServer();
  // Whoever is undamaged comes from the file with both rounds, 5000 + 2. Only otto falls back on
  // the copy and its 5001, and the log names him alone.
  EXPECT_EQ(moneyOf("anna"), 5002);
  EXPECT_EQ(moneyOf("otto"), 5001);
  EXPECT_EQ(moneyOf("tina"), 5002);
  EXPECT_NE(told.find("player otto is as at "), std::string::npos) << told;
  EXPECT_EQ(told.find("anna"), std::string::npos) << told;

  // What was put aside stays, whatever happens next.
  server.reset();
  std::filesystem::remove(copy);
  ASSERT_TRUE(host::writeFile(file, std::string(5000, '?')));
  startServer();
  EXPECT_EQ(server->accounts.all().size(), 0u);
  // The file put aside first keeps its bytes, and the next one gets the next number.
  EXPECT_EQ(host::readFile(players() / "players.db.unreadable1"), damaged);
  EXPECT_EQ(host::readFile(players() / "players.db.unreadable2"), std::string(5000, '?'));
}

TEST_F(PlayersTest, AWrongByteCostsNothing) {
  const std::filesystem::path file = players() / "players.db";
  Message archive("practice", "archive");
  archive["_account"] = "as it was";
  account("otto").stored["_archives"].add(archive);
  server->accounts.save(account("otto"));
  // The first pair hits the data of a player, the others the text that defines the tables. Right
  // and wrong are equally long, so nothing else in the file moves.
  const std::pair<const char*, const char*> errors[] = {{"as it was", "as it is."},
                                                        {"puid BLOB", "quid BLOB"},
                                                        {"seal BLOB", "seam BLOB"},
                                                        {"digestOf(puid", "digestOg(puid"}};
  for (const auto& [right, wrong] : errors) {
    server.reset();
    std::string bytes = host::readFile(file).value();
    ASSERT_NE(bytes.find(right), std::string::npos);
    bytes.replace(bytes.find(right), std::strlen(right), wrong);
    ASSERT_TRUE(host::writeFile(file, bytes));
    startServer();
    ASSERT_EQ(account("otto").stored["_archives"].size(), 1u) << wrong;
    EXPECT_EQ(account("otto").stored["_archives"].records()[0]["_account"].text(), "as it was");
    // Saved again, so that the next round starts from a file in which its own right text can be
    // found.
    server->accounts.save(account("otto"));
  }
}

// They have no seals, and this one a wrong byte in the name of a column.
TEST_F(PlayersTest, EarlierFilesStayWithAllPlayers) {
  const std::filesystem::path file = players() / "players.db";
  account("otto").player.addMoney(1);
  server->accounts.save(account("otto"));
  // The server has to let go of the file before the test rewrites it.
  server.reset();
  {
    practice::Database database(file);
    // The rows are copied by position, so the accounts land in the column with the wrong name.
    database.run(
        "CREATE TABLE now AS SELECT puid, account, serial, reply FROM player; DROP TABLE player;"
        "CREATE TABLE player (puid BLOB PRIMARY KEY, accoumt BLOB, serial INTEGER, reply BLOB);"
        "INSERT INTO player SELECT * FROM now; DROP TABLE now");
  }
  // The first start reads the early form, the second one what was saved after it. So the sum grows
  // from 5001 to 5002.
  for (int starts = 0; starts < 2; ++starts) {
    startServer();
    EXPECT_EQ(account("otto").player.money(), 5001 + starts);
    account("otto").player.addMoney(1);
    server->accounts.save(account("otto"));
  }
  // Such a file is taken over and not put aside as unreadable.
  EXPECT_FALSE(std::filesystem::exists(file.string() + ".unreadable1"));
}

// A single letter may make the difference, and the copy may be all that is left.
TEST_F(PlayersTest, TheTablesOfAnotherVersionStopTheServer) {
  const std::filesystem::path file = players() / "players.db", copy = players() / "players.db.copy";
  for (const char* change :
       {"ALTER TABLE player RENAME COLUMN serial TO number",
        "ALTER TABLE player RENAME COLUMN serial TO serian", "ALTER TABLE player ADD COLUMN rank INTEGER",
        "ALTER TABLE player RENAME TO players", "CREATE TABLE guild (id INTEGER)"}) {
    server.reset();
    // Each change meets a new folder, so that nothing of the one before is left in it.
    std::filesystem::remove_all(players());
    startServer();
    account("otto");
    server.reset();
    practice::Database(file).run(change);
    const std::string theirs = host::readFile(file).value();
    for (const bool isCopy : {false, true}) {
      if (isCopy) {
        // In the second round the changed tables exist only in the copy, next to a file that
        // cannot be read. The server must not take this for mere damage and start with no players.
        std::filesystem::rename(file, copy);
        host::writeFile(file, std::string(5000, '?'));
      }
      try {
        startServer();
        // Unlike FAIL(), this lets the remaining changes be tried.
        ADD_FAILURE() << change;
      } catch (const std::runtime_error& refusal) {
        EXPECT_NE(std::string(refusal.what()).find("QV_FOLDER"), std::string::npos) << refusal.what();
      }
      // A refusal leaves the file as it is, byte for byte, so that the version it belongs to can
      // still use it.
      EXPECT_EQ(host::readFile(isCopy ? copy : file), theirs) << change;
      EXPECT_FALSE(std::filesystem::exists(file.string() + ".unreadable1")) << change;
    }
  }
}

TEST_F(PlayersTest, AnOlderVersionKeepsWhatItDoesNotKnow) {
  signIn();
  const std::string unknown = "\x82\x7d\x05later";
  const auto grow = [&](const char* package, Message& whole) {
    whole.eachRecord([&](Message& record) {
      // The unknown bytes are added to the serialized record, which is then parsed again under its
      // own type. In this way every record that eachRecord() visits carries them.
      record.assign(Message::parse(package, record.type(), record.serialize() + unknown).value());
    });
  };
  const auto count = [&] {
    const std::string packed = account("tester").pack();
    int found = 0;
    // Goes on one byte behind each find, so the same place is not counted twice.
    for (size_t place = 0; (place = packed.find(unknown, place)) != std::string::npos; ++place) ++found;
    return found;
  };
  grow("practice", account("tester").stored);
  grow("down", theirs().record());
  const int before = count();
  // Makes sure that grow() has reached many records, or the comparison at the end would prove
  // little.
  EXPECT_GT(before, 20);
  signIn();
  ask(upmsg("buy_vitality"));
  closeConnect();
  startServer();
  signIn();
  // Neither fewer nor more: signing in, a purchase, saving and loading must not drop the unknown
  // bytes, nor double them.
  EXPECT_EQ(count(), before);
}

// Players see what the dice roll, and a session opens a team.
TEST_F(PlayersTest, TheDiceDoNotBetraySessions) {
  std::set<std::int64_t> sessions;
  for (int times = 0; times < 2; ++times) {
    // The same seed both times, so sessions drawn from these dice would be equal.
    std::mt19937_64 dice(1);
    practice::Visit visit(account("tester"), server->accounts, dice);
    practice::findRequest("login")->handle(visit, practice::Request(visit.player, upmsg("login")));
    sessions.insert(visit.player.record()["_sessionid"].integer());
  }
  EXPECT_EQ(sessions.size(), 2u);
}

TEST_F(PlayersTest, APlayerHasOneConnectionAndStrangersHaveNoneForLong) {
  signIn();
  const auto hears = [&](host::TcpSocket& socket) {
    // A connection that is closed also ends the waiting, but it leaves the text empty and so does
    // not count as heard.
    std::string heard;
    return until([&] { return socket.receive(heard) != host::TcpSocket::Received::Nothing; }) &&
           !heard.empty();
  };
  host::TcpSocket elsewhere = connect(), stranger = connect();
  Message login = upmsg("up_msg");
  login["_login"].makeRecord();
  elsewhere.send(
      frames::pack(frames::ClientData{true, "tester", host::mycrypto::encrypt(login.serialize(), "0")}));
  EXPECT_TRUE(hears(elsewhere));
  // There were three connections. The one on which the client signed in is gone, since the player
  // has come in elsewhere.
  EXPECT_TRUE(until([&] { return server->clients() == 2; }));
  EXPECT_TRUE(server->push("tester", downmsg("down_msg")));
  EXPECT_TRUE(hears(elsewhere)) << "news go where the player is now";

  // Eleven seconds are too long for somebody who has not signed in, and a ping does not help him.
  // The player on the other connection stays and is answered.
  time += 11;
  stranger.send(host::XPACKET_SendPing(1));
  EXPECT_TRUE(until([&] { return server->clients() == 1; }));
  elsewhere.send(host::XPACKET_SendPing(1));
  EXPECT_TRUE(hears(elsewhere));
}

TEST_F(PlayersTest, ANewPasswordEndsTheSessionOfWhoeverHasTheOldOne) {
  practice::AccountServer logins({{}, {}, 4}, std::launch::deferred);
  ASSERT_TRUE(logins.start(0));
  // Ties the two servers together: the game asks the logins whether a token is good, and the
  // logins tell the game whose password has changed. It must be called again after startServer(),
  // because the new server knows nothing of it.
  const auto askLogins = [&] {
    server->isProven = [&](const auto& name, const auto& token) { return logins.book.isProven(name, token); };
    logins.passwordChanged = [&](const std::string& name) { server->signOut(name); };
  };
  askLogins();
  const auto owner = logins.book.create("anna@example.org", "secret");
  // The same account, but a token of its own for each login, so that one can end while the other
  // lasts.
  const auto thief = logins.book.login("anna@example.org", "secret");
  setPuid(thief.name);
  setSessionKey(thief.token);
  signIn();

  Message change("loginup", "up");
  change["update_passwd"].makeRecord().set(Value::record(
      {{"uin", owner.uin}, {"token", owner.token}, {"oldpasswd", "secret"}, {"newpasswd", "better!"}}));
  host::TcpSocket caller;
  caller.connect("127.0.0.1", logins.port());
  ASSERT_EQ(caller.poll(1), host::TcpSocket::State::Open);
  caller.send(packShortFrame(change.serialize()));
  std::string reply;
  while (caller.receive(reply) == host::TcpSocket::Received::Nothing) logins.poll();

  closeConnect();
  // A restart must not bring the old session back: neither a new login nor a request within the
  // session may succeed.
  startServer();
  askLogins();
  std::vector<int> codes;
  networkHooks().showServerError = [&](int code) { codes.push_back(code); };
  for (const char* request : {"login", "get_svr_time"}) {
    const size_t before = codes.size();
    send(upmsg(request), request);
    EXPECT_TRUE(until([&] { return codes.size() > before; })) << request;
  }
  // The owner's token, with which the password was changed, is still good.
  setSessionKey(owner.token);
  signIn();
}

TEST_F(PlayersTest, TheServerTakesInAndKeepsNoMoreThanIsWorkedOff) {
  host::TcpSocket hasty = connect();
  std::string pings;
  while (pings.size() < 60000) pings += host::XPACKET_SendPing(1);
  size_t sent = 0;
  for (int polls = 0; polls < 1000; ++polls) {
    // Goes on where the last send stopped, even within a packet, so that the server sees one
    // unbroken row of pings. Nobody reads the answers.
    sent += hasty.send(std::string_view(pings).substr(sent % pings.size()));
    server->poll();
  }
  // A thousand rounds could bring up to 60 million bytes. A server that stops reading while its
  // answers are stuck takes in far less than these 20 MiB.
  EXPECT_LT(sent, 20u << 20) << "more than the system holds for a connection";

  host::TcpSocket longWinded = connect();
  // Only the first 100 bytes are sent, of a frame that announces about 100000. The server must
  // hang up on the announcement, without waiting for the rest.
  longWinded.send(frames::pack(frames::ClientData{false, "nobody", std::string(100000, 'x')}).substr(0, 100));
  std::string nothing;
  EXPECT_TRUE(until([&] { return longWinded.receive(nothing) == host::TcpSocket::Received::Closed; }));

  signIn();
  int notices = 0;
  while (notices < 100000 && server->push("tester", downmsg("down_msg"))) ++notices;
  EXPECT_LT(notices, 100000) << "told to somebody who reads nothing";
}

TEST_F(PlayersTest, WhoeverAsksForLittleWaitsForNobodyWhoAsksForMuch) {
  signIn();
  account("crowd").player.record()["_sessionid"] = 77;
  Message much = upmsg("up_msg");
  much["_sdk_login"]["_session_key"] = "77";
  much["_ladder"]["_query_rankboard"].makeRecord();
  std::vector<host::TcpSocket> crowd;
  while (crowd.size() < 60) {
    // Sixty connections speak for the same player, and each asks for the ranking.
    crowd.push_back(connect());
    crowd.back().send(
        frames::pack(frames::ClientData{false, "crowd", host::mycrypto::encrypt(much.serialize(), "0")}));
  }
  // Gives the server time to take in the crowd, so that the small request comes after the large
  // ones.
  run(3);
  bool answered = false;
  send(upmsg("get_svr_time"), "get_svr_time", Request{.handler = [&](const Reply&) { answered = true; }});
  int polls = 0;
  for (; !answered && polls < 1000; ++polls) run(1);
  // Served strictly in the order of arrival, the request would have to wait behind the sixty.
  EXPECT_LT(polls, 10);
}

TEST_F(PlayersTest, WhoeverComesAgainWaitsAsLongAsIfHeHadStayed) {
  account("crowd").player.record()["_sessionid"] = 77;
  Message much = upmsg("up_msg");
  much["_sdk_login"]["_session_key"] = "77";
  much["_ladder"]["_query_rankboard"].makeRecord();
  int done = 0;
  server->overheard = [&](practice::Account&, const Message&) { ++done; };
  std::vector<host::TcpSocket> crowd;
  while (crowd.size() < 60) {
    crowd.push_back(connect());
    crowd.back().send(
        frames::pack(frames::ClientData{false, "crowd", host::mycrypto::encrypt(much.serialize(), "0")}));
  }
  run(100);
  EXPECT_GE(done, 1);
  // The waiting belongs to the player and not to the connection. If a new connection started
  // afresh, all sixty requests could be done by now.
  EXPECT_LT(done, 20);
}

// A program that makes players may win stages, too, but takes no time for it.
TEST_F(PlayersTest, OnlyThoseAreForgottenWhoHaveHardlyPlayed) {
  signIn();
  // One victory alone would not save "tester", but a minute lies between his sign-in and his next
  // request.
  time += 60;
  ask(upmsg("get_svr_time"));
  const int victory = getDataTable("Stage")->row(1)->integer("Exp Reward");
  const auto winner = [&](const std::string& name, int victories) {
    account(name).player.addExp(victories * victory);
    server->accounts.save(account(name));
  };
  account("payer").player.setRechargeSum(1);
  winner("payer", 0);
  winner("tester", 1);
  for (int one = 0; one < 20; ++one) winner("veteran" + std::to_string(one), 4);
  for (int one = 0; one < 20; ++one) winner("crowd" + std::to_string(one), 2);
  server->accounts.mostBeginners = 10;
  // Whoever the function returns true for is spared, here "crowd0", although he is the oldest of
  // his kind.
  server->accounts.forgetBeginners([](const practice::Account& one) { return one.puid() == "crowd0"; });
  for (const bool isRestarted : {false, true}) {
    if (isRestarted) startServer();
    const auto isKnown = [&](const char* name) { return server->accounts.find(name) != nullptr; };
    for (const char* name : {"payer", "tester", "veteran0", "crowd0", "crowd19"})
      EXPECT_TRUE(isKnown(name)) << name;
    EXPECT_FALSE(isKnown("crowd1"));
    // These are "payer", "tester", the 20 veterans and 10 of the crowd, as many as mostBeginners
    // allows. The second round shows that the disk has forgotten the others, too.
    EXPECT_EQ(server->accounts.all().size(), 32u);
  }
}

// Everybody has one in the memory and on the disk.
TEST_F(PlayersTest, NoLongAnswerIsKept) {
  signIn();
  // Twenty lines of 2000 letters make 40000, so an answer with all of them is well above the limit
  // checked below.
  for (int lines = 0; lines < 20; ++lines) {
    server->answer(account("anna"), modeRequest("chat", "_say",
                                                Value::record({{"_channel", "personal_channel"},
                                                               {"_target_id", getUserid()},
                                                               {"_content", std::string(2000, 'x')}})));
  }
  // The answer is lost on its way, so the client has to ask again for something the server has
  // already done.
  server->mischief.drop = 1;
  send(modeRequest("chat", "_fresh", Value::record({{"_channel", "personal_channel"}})), "chat");
  ASSERT_TRUE(until(isDisconnected));
  EXPECT_LT(account("tester").answered.reply.size(), 20000u);
  proc_net(17);
  ASSERT_TRUE(retry);
  retry();
  ASSERT_TRUE(settle());
  EXPECT_EQ(errors.size(), 1u) << "he learns that he has not heard them";
}

// Neither guests who have signed in nor strangers.
TEST_F(PlayersTest, ACrowdThatOnlyPingsKeepsNobodyOut) {
  signIn();
  for (const bool isSignedIn : {false, true}) {
    std::vector<host::TcpSocket> crowd;
    // More guests than the server has room for, let in one by one.
    for (int guest = 0; guest < 520; ++guest) {
      crowd.push_back(connect());
      run(1);
      if (!isSignedIn) continue;
      crowd.back().send(requestOf("crowd" + std::to_string(guest)));
      run(1);
    }
    time += 1;
    const auto getsIn = [&](const char* type) {
      bool isAnswered = false;
      send(upmsg(type), type, Request{.handler = [&](const Reply&) { isAnswered = true; }});
      for (int rounds = 0; !isAnswered && rounds < 100; ++rounds) {
        // The whole crowd speaks in each round, so the server cannot simply tell it by its
        // silence.
        for (host::TcpSocket& one : crowd) one.send(host::XPACKET_SendPing(1));
        run(1);
      }
      return isAnswered;
    };
    EXPECT_TRUE(getsIn("get_svr_time")) << "a player who has rested";
    // A different name in each round, so that it is a newcomer both times.
    setPuid(isSignedIn ? "newcomer" : "another newcomer");
    EXPECT_TRUE(getsIn("login"));
    setPuid("tester");
    signIn();
  }
}

TEST_F(PlayersTest, WhoeverSpokeWhileTheServerWasBusyIsHeard) {
  std::vector<host::TcpSocket> crowd;
  while (crowd.size() < 513) {  // one more than there is room for
    crowd.push_back(connect());
    run(1);
  }
  // The first guest speaks before the server is polled again. When it looks for somebody to send
  // away, his request is already waiting to be read.
  crowd.front().send(requestOf("anna"));
  time += 1;
  std::string answer;
  EXPECT_TRUE(until([&] { return crowd.front().receive(answer) != host::TcpSocket::Received::Nothing; }));
  // A closed connection would have ended the wait as well. Only the text shows that he was
  // answered.
  EXPECT_FALSE(answer.empty());
}

TEST_F(PlayersTest, AWordToSeveralReachesEachOfThemOnce) {
  signIn();
  const std::int64_t other = account("other").userId();
  ask("chat", "_chat_broad_say",
      Value::record({{"_channel", "personal_channel"},
                     {"_content", "hello"},
                     {"_target_ids", Value::list({other, other, other})}}));
  EXPECT_EQ(server->accounts.chat.linesOf("personal_channel", other).size(), 1u);
}

// A sign-in needs no session, so nothing else may come with it.
TEST_F(PlayersTest, NobodyActsForAnotherPlayer) {
  account("victim");
  // Once without any session, and once with a sign-in in the same message as the purchase. Both
  // times the connection must be closed and the 100 diamonds left untouched.
  for (const bool signsIn : {false, true}) {
    Message forged = upmsg("up_msg");
    if (signsIn) forged["_login"].makeRecord();
    forged["_buy_vitality"].makeRecord();
    host::TcpSocket socket;
    socket.connect("127.0.0.1", server->port());
    ASSERT_EQ(socket.poll(1), host::TcpSocket::State::Open);
    socket.send(
        host::XPACKET_DoLogin(1, 1) +
        frames::pack(frames::ClientData{true, "victim", host::mycrypto::encrypt(forged.serialize(), "0")}));
    std::string answer;
    EXPECT_TRUE(until([&] { return socket.receive(answer) == host::TcpSocket::Received::Closed; }));
    EXPECT_EQ(account("victim").player.rmb(), 100);
  }
}

}  // namespace
}  // namespace qv
