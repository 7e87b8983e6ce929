#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <ctime>
#include <functional>
#include <iostream>
#include <limits>
#include <map>
#include <random>
#include <string>
#include <vector>

#include "core/literal.h"
#include "core/message.h"
#include "host/protect.h"
#include "host/secrets.h"
#include "net/shortframes.h"
#include "practice/accountserver.h"
#include "practice/checkserver.h"
#include "practice/gameserver.h"
#include "support/testdevice.h"

// A changed client. It listens while the other tests play. When they are done it puts the player back to
// where he was, and asks for something else than he did. What may not happen: an error in the server, a long
// wait, wealth for nothing, or that somebody else pays or the player cannot sign in any more. What he sends
// to the account server and to the checking server may end its connection, and nothing else.
//
// It does so when the variable MEDDLE says how often; SEED gives it other ideas. `tools/meddle` lets it try
// for long.
namespace qv::meddler {

// An honest request, and the player who made it.
struct Scene {
  Message request;
  std::string account;
  double time;
};

// By the kind of request, a part of a mode for itself.
inline std::map<std::string, std::vector<Scene>>& scenes() {
  static std::map<std::string, std::vector<Scene>> all;
  return all;
}

inline int setting(const char* name) {
  const char* text = std::getenv(name);
  return text ? std::atoi(text) : 0;
}

inline void listen(practice::Account& account, const Message& request) {
  constexpr size_t most = 30;
  const std::vector<std::string> parts = request.fieldNames();
  std::vector<Scene>& known = scenes()[request.type() + (parts.size() == 1 ? parts.front() : "")];
  if (known.size() < most) known.push_back({request.copy(), account.pack(), host::KorvaxTime().million});
}

// What somebody would like to have more of, and pays with.
inline std::vector<std::int64_t> possessions(Player& player) {
  std::vector<std::int64_t> all = {player.money(), player.rmb(), player.getVitality(),
                                   static_cast<std::int64_t>(player.ownHeroes().size())};
  for (const char* points : {"crusadepoint", "arenapoint", "guildpoint"})
    all.push_back(player.getPoint(points));
  for (int item = 0; item < 1024; ++item) all.push_back(player.getEquipAmount(item));
  return all;
}

// Whether any of it is less than before.
inline bool hasLost(const std::vector<std::int64_t>& before, const std::vector<std::int64_t>& now) {
  for (size_t place = 0; place < now.size(); ++place) {
    if (now[place] < before[place]) return true;
  }
  return false;
}

inline double processorTime() {
  timespec now{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
  return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9;
}

class Meddling {
 public:
  explicit Meddling(unsigned seed) : dice(seed) {
    host::setFailureHandler([this](const std::string& failure) { onFailure(failure); });
    server.accounts.create("tester");
    server.accounts.create("somebody");
    logins.start(0);
    checks.start();
  }
  ~Meddling() { host::setFailureHandler({}); }

  void tryOnce() {
    auto kind = scenes().begin();
    std::advance(kind, below(scenes().size()));
    const Scene& scene = kind->second[below(kind->second.size())];
    device.now = scene.time;
    practice::Account& account = *server.accounts.find("tester");
    account.restore(scene.account);
    request = scene.request.copy();
    for (size_t changes = 1 + below(3); changes > 0; --changes) change();

    Player& somebody = server.accounts.find("somebody")->player;
    const std::vector<std::int64_t> others = possessions(somebody);
    if (growsForNothing(account)) fault("wealth for nothing by " + kind->first);
    if (hasLost(others, possessions(somebody))) fault("somebody else pays for " + kind->first);
    account.restore(account.pack());
    if (!server.answer(account, upmsg("login")).has("_login_reply"))
      fault("nobody signs in after " + kind->first);
  }

  void tryOtherServers() {
    request = Message("loginup", "up");
    const std::vector<std::string> kinds = request.knownNames();
    Message asked = request.at(kinds[below(kinds.size())]).makeRecord();
    if (asked.knows("email")) asked.at("email") = "anna@example.org";
    if (asked.knows("passwd")) asked.at("passwd") = "secret";
    if (asked.knows("name")) asked.at("name") = "anna";
    if (asked.knows("secret")) asked.at("secret") = std::string(64, 'a');
    sendChanged(logins);

    request = Message("bcup", "battlecheck_reply");
    request["_key"] = host::sharedSecret("worker.key");
    request["_result"].add()["_checkid"] = checks.add(Message("bcdown", "pve_check_msg"), CheckMode::stage);
    sendChanged(checks);
  }

  std::map<std::string, int> faults;

 private:
  template <typename Server>
  void sendChanged(Server& to) {
    for (size_t changes = below(3); changes > 0; --changes) change();
    std::string bytes = request.serialize();
    if (below(3) == 0 && !bytes.empty()) bytes[below(bytes.size())] = static_cast<char>(dice());
    if (below(9) == 0) bytes.clear();
    if (bytes.size() > shortFrameRoom) return;
    host::TcpSocket socket;
    socket.connect("127.0.0.1", to.port());
    socket.poll(1);
    socket.send(packShortFrame(bytes));
    constexpr int patience = 30;
    std::string answer;
    for (int seconds = 0; socket.receive(answer) == host::TcpSocket::Received::Nothing; ++seconds) {
      if (seconds == patience) return fault("neither an answer nor an end for " + request.type());
      to.poll();
      device.now += 1;
    }
  }

  size_t below(size_t limit) { return dice() % limit; }

  // What is free once, or a few times a day, is a gift. The same request again and again is not.
  bool growsForNothing(practice::Account& account) {
    constexpr int moreThanGifts = 8;
    constexpr double patience = 1;
    std::vector<std::int64_t> before = possessions(account.player);
    for (int times = 0; times < moreThanGifts; ++times) {
      const double start = processorTime();
      server.answer(account, request);
      if (processorTime() - start > patience) fault("a long wait for " + request.type());
      std::vector<std::int64_t> now = possessions(account.player);
      if (now == before || hasLost(before, now)) return false;
      before = std::move(now);
    }
    return true;
  }

  // Puts something else into one of the fields that the request has, or could have.
  void change() {
    std::vector<Message> records;
    request.eachRecord([&](Message& record) { records.push_back(record); });
    Message record = records[below(records.size())];
    const std::vector<std::string> names = record.knownNames();
    if (names.empty()) return;
    Field field = record.at(names[below(names.size())]);
    if (below(8) == 0) return field.clear();
    const auto fits = [](const std::function<void()>& set) {
      try {
        set();
        return true;
      } catch (const std::runtime_error&) {
        return false;
      }
    };
    fits([&] { field = number(field.integer()); }) || fits([&] { changeList(field); }) ||
        fits([&] { field = text(); }) || fits([&] { field.add(Value(text())); }) ||
        fits([&] { field.makeRecord(); }) || fits([&] { field.add(); });
  }

  void changeList(Field field) {
    std::vector<std::int64_t> numbers = field.integers();
    if (numbers.empty() || below(3) == 0)
      numbers.push_back(numbers.empty() ? 0 : numbers[below(numbers.size())]);
    std::int64_t& one = numbers[below(numbers.size())];
    if (below(3) > 0) one = number(one);
    field = numbers;
  }

  std::int64_t number(std::int64_t before) {
    using Long = std::numeric_limits<std::int64_t>;
    using Short = std::numeric_limits<std::int32_t>;
    // Beyond its end it begins again.
    const auto whole = static_cast<std::uint64_t>(before);
    const std::int64_t numbers[] = {0,
                                    1,
                                    -1,
                                    static_cast<std::int64_t>(whole + 1),
                                    static_cast<std::int64_t>(whole - 1),
                                    static_cast<std::int64_t>(0 - whole),
                                    static_cast<std::int64_t>(2 * whole),
                                    Short::max(),
                                    Short::min(),
                                    Long::max(),
                                    Long::min(),
                                    static_cast<std::int64_t>(below(20)),
                                    static_cast<std::int64_t>(below(1024)),
                                    static_cast<std::int64_t>(dice())};
    return numbers[below(std::size(numbers))];
  }

  std::string text() {
    const std::string texts[] = {
        "", "success", "%s%n", "<text|normal|x>", "' OR 1=1 --", std::string(100000, 'x'), "\xff\xfe"};
    return texts[below(std::size(texts))];
  }

  void onFailure(const std::string& failure) {
    // The server's word on a forged log of a battle, which it has judged by then.
    if (!failure.starts_with("an operation of ")) fault("failure: " + failure);
  }

  void fault(const std::string& what) {
    if (++faults[what] == 1) std::cout << what << "\n" << serialize(request.value()) << "\n";
  }

  TestDevice device;
  std::mt19937 dice;
  practice::GameServer server{{{}, 0, "0", {}, 7}};
  practice::AccountServer logins{{.passwordCost = 4}, std::launch::deferred};
  practice::CheckServer checks;
  Message request = upmsg("login");
};

// Comes after the last test.
class Meddlers : public testing::Environment {
  void TearDown() override {
    const int times = setting("MEDDLE");
    if (times == 0) return;
    ASSERT_GT(scenes().size(), 100u) << "nobody has played before";
    Meddling meddling(static_cast<unsigned>(setting("SEED")));
    constexpr int timesAtOthers = 10;  // that many fewer
    for (int i = 0; i < times; ++i) {
      meddling.tryOnce();
      if (i % timesAtOthers == 0) meddling.tryOtherServers();
    }
    for (const auto& [fault, count] : meddling.faults)
      std::cout << "FAULT " << count << "x " << fault << "\n";
    EXPECT_TRUE(meddling.faults.empty());
  }
};
inline const testing::Environment* const meddlers = testing::AddGlobalTestEnvironment(new Meddlers);

// What a server calls with every request, so that he learns from it; nothing unless he is wanted.
inline std::function<void(practice::Account&, const Message&)> ear() {
  if (setting("MEDDLE") == 0) return {};
  return listen;
}

}  // namespace qv::meddler
