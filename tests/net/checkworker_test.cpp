/*
 * Runs a check worker against the server that hands out recorded battles, and looks at the
 * verdicts that come back. The fixture moves both in one thread, one step of the worker and one
 * poll of the server in turn, so a test can stop at a chosen point: kill a worker in the middle of
 * its batch, replace the server or let time pass. Some tests play one side by hand over a socket
 * to see the messages themselves. Records come from honestRecord and are forged by changing a
 * field or two.
 */
#include "net/checkworker.h"

#include <gtest/gtest.h>

#include <fstream>
#include <map>
#include <random>

#include "core/debug/dump.h"
#include "host/secrets.h"
#include "host/signin.h"
#include "net/shortframes.h"
#include "practice/checkserver.h"
#include "support/checkrecords.h"
#include "support/testdevice.h"

using namespace qv;

namespace {

// A worker and its server, moved on in turn.
class CheckWorkerTest : public testing::Test {
 protected:
  CheckWorkerTest() {
    // Notes the last verdict for each battle under its number. A test reading a number without a
    // verdict gets 0 from the map, which then is no real answer.
    server.onVerdict = [this](const Message& verdict) {
      verdicts[verdict["_checkid"].integer()] = verdict["_result"].int32();
      fast[verdict["_checkid"].integer()] = verdict["_is_plugin"].flag();
    };
    EXPECT_TRUE(server.start());
  }
  CheckWorker::Options options() {
    CheckWorker::Options options;
    // The worker learns the server's port from the host layer here. Tests with a server of their
    // own put it into check_server_port instead.
    host::keepCheckServerPort(server.port());
    // The folder's name says nothing of what the records are.
    options.folder = device.folder / "stages" / "bclog";
    return options;
  }
  void work(CheckWorker& worker, int rounds) {
    for (int i = 0; i < rounds; ++i) {
      worker.step();
      server.poll();
    }
  }

  TestDevice device;
  practice::CheckServer server;
  std::map<std::int64_t, int> verdicts;
  std::map<std::int64_t, bool> fast;
};

// In another order than the worker's, which fights a batch mode by mode.
constexpr CheckMode modes[] = {CheckMode::excav, CheckMode::stage, CheckMode::guild, CheckMode::tbc,
                               CheckMode::arena};

TEST_F(CheckWorkerTest, PassesWhatIsTrueAndCatchesWhatIsForged) {
  std::map<CheckMode, std::int64_t> honest, forged;
  std::int64_t firstHealth = 0;
  for (CheckMode mode : modes) {
    Message record = honestRecord(mode, 1000 + static_cast<int>(mode));
    // The server gets a copy, because the record is altered below and the honest one must not
    // change with it.
    honest[mode] = server.add(record.copy(), mode);
    switch (mode) {
      case CheckMode::stage:
        record["_result"] = 0;
        // Gives a star count from 1 to 3 that differs from the true one: 1 becomes 2, 2 becomes 3
        // and 3 becomes 1.
        record["_stars"] = record["_stars"].integer() % 3 + 1;
        record["_cli_battle_time"] = 0;
        break;
      case CheckMode::guild:
        record["_dps"] = record["_dps"].integer() + 1;
        break;
      case CheckMode::tbc:
        // The true value is kept so that the record can be mended at the end.
        firstHealth = record["_self_dyna_end"].records()[0]["_hp_perc"].integer();
        record["_self_dyna_end"].records()[0]["_hp_perc"] = 9999;
        break;
      case CheckMode::excav:
        record["_self_dyna_end"].records()[0]["_mp_perc"] = 9999;
        break;
      // Both arena records stay honest: there the verdict tells how the fight went and not whether
      // a claim is true, so the check below is another one.
      case CheckMode::arena:
        break;
    }
    forged[mode] = server.add(record, mode);
  }
  CheckWorker::Options counting = options();
  int fights = 0;
  // Counts the lines that announce a fight. Ten for five modes with two records each means that
  // none was fought twice.
  counting.print = [&](const std::string& line) { fights += line.find(" vs ") != std::string::npos; };
  CheckWorker worker(counting);
  work(worker, 60);
  EXPECT_EQ(fights, 10);
  for (CheckMode mode : modes) {
    if (mode == CheckMode::arena) {
      EXPECT_GE(verdicts[honest[mode]], checkArenaWon);
      continue;
    }
    EXPECT_EQ(verdicts[honest[mode]], checkPass) << checkModeName(mode);
    EXPECT_EQ(verdicts[forged[mode]], checkFail) << checkModeName(mode);
  }
  EXPECT_FALSE(fast[honest[CheckMode::stage]]);
  EXPECT_TRUE(fast[forged[CheckMode::stage]]);
  auto folder = options().folder;
  EXPECT_TRUE(std::filesystem::exists(folder / ("tbc_" + std::to_string(forged[CheckMode::tbc]) + ".bclog")));
  // What was kept can be fought again.
  KeptCheck kept = readKeptCheck(folder / ("tbc" + std::to_string(forged[CheckMode::tbc]) + "msg.txt"));
  battle::BattleEngine engine;
  EXPECT_EQ(kept.mode, CheckMode::tbc);
  EXPECT_EQ(checkBattle(engine, kept.record, kept.mode).result, checkFail);
  // One field is put back and the verdict turns to pass, so the kept file holds the rest of the
  // record unharmed.
  kept.record["_self_dyna_end"].records()[0]["_hp_perc"] = firstHealth;
  EXPECT_EQ(checkBattle(engine, kept.record, kept.mode).result, checkPass);
}

TEST_F(CheckWorkerTest, KeepsTheNewestFailedChecksAlone) {
  const std::filesystem::path folder = options().folder;
  const auto now = std::filesystem::file_time_type::clock::now();
  std::filesystem::create_directories(folder);
  // Makes an empty file and sets its age, since the clearing goes by the time of last change.
  const auto write = [&](const std::string& name, int minutesAgo) {
    std::ofstream(folder / name).close();
    std::filesystem::last_write_time(folder / name, now - std::chrono::minutes(minutesAgo));
  };
  write("notes.txt", 10000);
  for (int age = 1; age <= 300; ++age) {
    write("tbc" + std::to_string(age) + "msg.txt", age);
    write("tbc_" + std::to_string(age) + ".bclog", age);
  }
  Message record = honestRecord(CheckMode::guild, 1);
  // A check must fail for the worker to keep something, and with that the clearing of the folder
  // starts.
  record["_dps"] = record["_dps"].integer() + 1;
  const std::string id = std::to_string(server.add(record, CheckMode::guild));
  CheckWorker worker(options());
  work(worker, 20);
  // The two new files and the young ones stay. So does notes.txt, by far the oldest, because its
  // name is not that of a kept check.
  for (const std::string& name :
       {"guild" + id + "msg.txt", "guild_" + id + ".bclog", std::string("notes.txt"),
        std::string("tbc1msg.txt"), std::string("tbc_50.bclog")})
    EXPECT_TRUE(std::filesystem::exists(folder / name)) << name;
  // There were 601 files before and two came in, so well over half must be gone.
  const auto files = std::distance(std::filesystem::directory_iterator(folder), {});
  EXPECT_LT(files, 250);
}

TEST_F(CheckWorkerTest, SurvivesDamagedRecords) {
  // A fixed seed, so a failure comes back with the same damage on the next run.
  std::mt19937 dice(7);
  Message sound = honestRecord(CheckMode::stage, 5);
  for (int i = 0; i < 200; ++i) {
    // Each round damages a copy, so the faults do not pile up and the sound record stays sound for
    // the end.
    Message record = sound.copy();
    auto any = [&](int most) { return static_cast<int>(dice() % static_cast<unsigned>(most)); };
    switch (any(5)) {
      case 0:
        record["_stageid"] = any(60000) - 30000;
        break;
      case 1:
        record["_heroes"].records()[0]["_tid"] = any(200);
        break;
      case 2:
        for (int word = 0; word < 50; ++word) record["_oprations"].add(static_cast<std::int64_t>(dice()));
        break;
      case 3:
        record["_heroes"].records()[1]["_level"] = any(100000) - 50000;
        break;
      case 4:
        addHeroes(record["_heroes"], {4, 6, 7, 9}, 10);
        break;
    }
    server.add(record, CheckMode::stage);
  }
  std::int64_t last = server.add(sound, CheckMode::stage);
  CheckWorker worker(options());
  work(worker, 500);
  // The damaged records may get whatever verdict they like. What counts is that the worker lives
  // to judge the sound one after them.
  EXPECT_EQ(verdicts[last], checkPass);
}

TEST_F(CheckWorkerTest, ABattleOutlivesItsWorkersAFewTimes) {
  // Three steps bring a worker to its battle but not to a verdict: it is destroyed first, without
  // another poll of the server.
  auto diesAtWork = [&] {
    CheckWorker dying(options());
    for (int i = 0; i < 3; ++i) {
      dying.step();
      if (i < 2) server.poll();
    }
  };
  std::int64_t id = server.add(honestRecord(CheckMode::stage, 1), CheckMode::stage);
  // Two workers lost are forgiven, and the third one gets the battle and passes it.
  diesAtWork();
  diesAtWork();
  {
    CheckWorker worker(options());
    work(worker, 20);
  }
  EXPECT_EQ(verdicts[id], checkPass);

  // One that ends every worker is not handed out for ever.
  server.add(honestRecord(CheckMode::stage, 1), CheckMode::stage);
  for (int i = 0; i < 3; ++i) diesAtWork();
  // Lets the server notice that the third worker is gown; only then can it give the battle up.
  server.poll();
  EXPECT_EQ(server.open(), 0u);
}

TEST_F(CheckWorkerTest, WorkersThatStopOrHangCostNoBattle) {
  constexpr size_t count = 20;
  for (size_t i = 0; i < count; ++i) server.add(honestRecord(CheckMode::stage, 1), CheckMode::stage);
  Message request("bcup", "battlecheck_reply");
  request["_key"] = host::sharedSecret("worker.key");
  const std::string asking = packShortFrame(request.serialize());
  // Plays a worker by hand: shows the key, waits until work arrives and gives back the open
  // connection without answering.
  const auto takesWork = [&] {
    host::TcpSocket socket;
    socket.connect("127.0.0.1", server.port());
    EXPECT_EQ(socket.poll(5), host::TcpSocket::State::Open);
    socket.send(asking);
    std::string incoming;
    for (int i = 0; i < 1000 && incoming.empty(); ++i) {
      server.poll();
      socket.receive(incoming);
    }
    EXPECT_FALSE(incoming.empty());
    return socket;
  };
  for (int i = 0; i < 3; ++i) {
    // Closing the connection returns the work at once, so these three cost nothing.
    takesWork().close();
    server.poll();
  }
  // Must stay alive to the end of the test: if it closed, its battle would be free again. As it
  // is, 19 of 20 are judged, and the last is handed on when 61 seconds have passed.
  const host::TcpSocket silent = takesWork();
  CheckWorker worker(options());
  work(worker, 100);
  EXPECT_EQ(verdicts.size(), count - 1);
  device.now += 61;
  work(worker, 10);
  EXPECT_EQ(verdicts.size(), count);
}

// A worker learns how others fight, and its word costs a player his victory.
TEST_F(CheckWorkerTest, OnlyWhoHasTheKeyIsAWorkerAndNobodyAccusesAnotherPlayer) {
  std::vector<std::int64_t> accused;
  server.onVerdict = [&](const Message& verdict) { accused.push_back(verdict["_userid"].integer()); };
  Message battle = honestRecord(CheckMode::stage, 1);
  battle["_userid"] = 1001;
  const std::int64_t id = server.add(battle, CheckMode::stage);
  // What it hears when it asks for work; then it accuses somebody else.
  const auto heardWith = [&](const std::string& key) {
    Message message("bcup", "battlecheck_reply");
    message["_key"] = key;
    host::TcpSocket socket;
    socket.connect("127.0.0.1", server.port());
    EXPECT_EQ(socket.poll(5), host::TcpSocket::State::Open);
    socket.send(packShortFrame(message.serialize()));
    std::string heard;
    while (socket.receive(heard) == host::TcpSocket::Received::Nothing) server.poll();
    Message verdict = message["_result"].add();
    verdict["_checkid"] = id;
    // The battle belongs to player 1001. The server must go by its own record of it, so the
    // verdict names 1001 whatever the message says.
    verdict["_userid"] = 1002;
    verdict["_result"] = checkFail;
    socket.send(packShortFrame(message.serialize()));
    for (int polls = 0; polls < 10; ++polls) server.poll();
    return heard;
  };
  EXPECT_EQ(heardWith("no key"), "");
  EXPECT_TRUE(accused.empty());
  EXPECT_NE(heardWith(host::sharedSecret("worker.key")), "");
  EXPECT_EQ(accused, std::vector<std::int64_t>{1001});
}

TEST_F(CheckWorkerTest, WhoIsTurnedAwayRestsBeforeHeComesAgain) {
  host::TcpListener door;
  ASSERT_TRUE(door.listen(0));
  CheckWorker::Options there = options();
  there.check_server_port = door.port();
  CheckWorker worker(there);
  for (int times = 0; times < 3; ++times) {
    worker.step();
    // The accepted socket is a temporary and closes at once, which turns the worker away. Its next
    // step returns false and opens no connection; the one after that tries again.
    EXPECT_EQ(door.accept().state(), host::TcpSocket::State::Open);
    EXPECT_FALSE(worker.step());
    EXPECT_EQ(door.accept().state(), host::TcpSocket::State::Closed);
  }
}

TEST_F(CheckWorkerTest, StrangersKeepNoWorkerOut) {
  std::vector<host::TcpSocket> strangers(100);
  for (host::TcpSocket& socket : strangers) {
    socket.connect("127.0.0.1", server.port());
    ASSERT_EQ(socket.poll(5), host::TcpSocket::State::Open);
    server.poll();
  }
  device.now += 1;
  // A connection counts as a worker once it has asked for work with the key, not by being open.
  EXPECT_EQ(server.workers(), 0u) << "nobody would fight what is handed to them";
  const std::int64_t id = server.add(honestRecord(CheckMode::stage, 1), CheckMode::stage);
  CheckWorker worker(options());
  work(worker, 20);
  EXPECT_EQ(verdicts[id], checkPass);
  std::string nothing;
  const auto gone = std::ranges::count_if(strangers, [&](host::TcpSocket& socket) {
    return socket.receive(nothing) == host::TcpSocket::Received::Closed;
  });
  // Some of the silent connections have to be closed to make room for the worker.
  EXPECT_GT(gone, 20);
}

TEST_F(CheckWorkerTest, VerdictsOnTheBattlesOfAnEarlierServerCountForNoneOfTheNext) {
  auto earlier = std::make_unique<practice::CheckServer>();
  ASSERT_TRUE(earlier->start());
  CheckWorker::Options there = options();
  there.check_server_port = earlier->port();
  CheckWorker worker(there);
  for (int i = 0; i < 5; ++i) earlier->add(honestRecord(CheckMode::stage, i), CheckMode::stage);
  worker.step();
  earlier->poll();
  worker.step();  // has them all, and has told of none
  // The worker now holds verdicts it cannot deliver. The next server takes the same port, so that
  // is where it connects again.
  earlier.reset();
  device.now += 60;

  practice::CheckServer next;
  next.onVerdict = server.onVerdict;
  ASSERT_TRUE(next.start(there.check_server_port));
  Message record = honestRecord(CheckMode::stage, 5);
  record["_stars"] = record["_stars"].integer() % 3 + 1;
  record["_result"] = battle::resultVictory;
  const std::int64_t forged = next.add(record, CheckMode::stage);
  for (int i = 0; i < 20; ++i) {
    worker.step();
    next.poll();
  }
  // Compares the whole map: an old verdict under a foreign number would add an entry, and an old
  // pass under the number of the forged battle could stand in place of its fail.
  EXPECT_EQ(verdicts, (std::map<std::int64_t, int>{{forged, checkFail}}));
}

TEST_F(CheckWorkerTest, ADumpTellsWhichBattleEndedIt) {
  server.add(honestRecord(CheckMode::stage, 1), CheckMode::stage);
  CheckWorker::Options tight = options();
  // No use of memory stays below a negative limit, so the worker throws bad_alloc while it fights.
  tight.memoryLimit = -1000000000;
  CheckWorker worker(tight);
  std::filesystem::path file;
  try {
    work(worker, 10);
  } catch (const std::bad_alloc&) {
    // The stack is already unwound here, yet the dump shows its frames and their locals. They must
    // therefore have been recorded before the exception got this far.
    file = qvdebug::dump(tight.folder);
  }
  const Value dump = qvdebug::loaddump(file);
  EXPECT_GT(dump["state"]["battle"]["ticks"].integer(), 0);
  EXPECT_GT(dump["state"]["battle"]["unit_list"][1]["hp"].number(), 0);
  Value record;
  for (const Value::Entry& frame : dump["stack"].entries()) {
    if (frame.value["locals"].has("record")) record = frame.value["locals"]["record"];
  }
  // The same seed gives the same record, so a fresh one can serve for comparison.
  EXPECT_EQ(record["_stageid"], honestRecord(CheckMode::stage, 1)["_stageid"].value());
}

TEST_F(CheckWorkerTest, ALogTooLongToBeSentIsForged) {
  Message record = honestRecord(CheckMode::stage, 1);
  std::int64_t sound = server.add(record.copy(), CheckMode::stage);
  // Each number needs 32 bits, so 20000 of them take some 80000 bytes, more than the 70000 that
  // packShortFrame refuses in the last test. The sound record beside it must still be judged.
  for (int word = 0; word < 20000; ++word) record["_oprations"].add(4000000000);
  std::int64_t endless = server.add(record, CheckMode::stage);
  CheckWorker worker(options());
  work(worker, 20);
  EXPECT_EQ(verdicts[sound], checkPass);
  EXPECT_EQ(verdicts[endless], checkFail);
}

TEST_F(CheckWorkerTest, AsksForWorkBeforeItRunsOut) {
  host::TcpListener door;
  ASSERT_TRUE(door.listen(0));
  CheckWorker::Options there = options();
  there.check_server_port = door.port();
  CheckWorker worker(there);
  // The first step connects and asks. With no work there yet it returns false.
  EXPECT_FALSE(worker.step());
  host::TcpSocket server = door.accept();
  std::string incoming;
  // How many verdicts each message held.
  auto heard = [&] {
    std::vector<size_t> counts;
    server.receive(incoming);
    while (auto frame = takeShortFrame(incoming)) {
      counts.push_back((*Message::parse("bcup", "battlecheck_reply", *frame))["_result"].size());
    }
    return counts;
  };
  using Counts = std::vector<size_t>;
  EXPECT_EQ(heard(), Counts{0});
  Message check("bcdown", "battlecheck");
  for (int i = 0; i < 5; ++i) check["_pve_msg"].add(honestRecord(CheckMode::stage, i));
  server.send(packShortFrame(check.serialize()));
  // What the worker sends in each step after a batch of five: twice nothing, then three verdicts
  // and with them an empty message, which asks for more while two battles are left. After the last
  // two verdicts it asks again.
  const Counts expected[] = {{}, {}, {3, 0}, {}, {2}, {0}};
  for (const Counts& counts : expected) {
    worker.step();
    EXPECT_EQ(heard(), counts);
  }
}

TEST(CheckFrames, AreTakenWholeHoweverTheyArrive) {
  std::string frame = packShortFrame(std::string(300, 'x'));
  std::string incoming;
  for (char byte : frame) {
    // Asked before each byte is added, so even with one byte missing nothing may be taken.
    EXPECT_FALSE(takeShortFrame(incoming));
    incoming += byte;
  }
  EXPECT_EQ(takeShortFrame(incoming)->size(), 300u);
  EXPECT_THROW(packShortFrame(std::string(70000, 'x')), std::length_error);
}

}  // namespace
