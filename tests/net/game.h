#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "core/datatable.h"
#include "core/message.h"
#include "event/event.h"
#include "host/device.h"
#include "host/files.h"
#include "host/log.h"
#include "host/preferences.h"
#include "host/protect.h"
#include "net/connection.h"
#include "net/load.h"
#include "net/networkhooks.h"
#include "net/request.h"
#include "player/player.h"
#include "practice/gameserver.h"
#include "support/meddler.h"

namespace qv {

// The request with one part, as the large modes send it.
inline Message modeRequest(const char* mode, FieldName part, const Value& fields = Value::table()) {
  Message message = upmsg(mode);
  message[part] = fields;
  return message;
}

// The real client and the real server, over the loopback address, with a clock that only the test moves.
class GameTest : public testing::Test {
 protected:
  void SetUp() override {
    folder = std::filesystem::path(testing::TempDir()) / ("practice-" + std::to_string(getpid()));
    std::filesystem::remove_all(folder);
    host::setWritableFolder(folder / "client");
    host::setLogSink([](std::string_view) {});
    host::setFailureHandler([this](const std::string& failure) { failures.push_back(failure); });
    host::device().clock = [this] { return time; };
    gameServer().port = 0;
    startServer();
    resetEventSystem();
    endSession();
    network::load();
    networkHooks() = {};
    networkHooks().showNetworkError = [this](auto again) { retry = again; };
    networkHooks().showServerUpdate = [this](auto again) { retry = again; };
    networkHooks().showErrorInfo = [this](const std::string& text, bool) { errors.push_back(text); };
    gameServer() = {"127.0.0.1", server->port(), "1"};
    setPuid("tester");
  }

  void TearDown() override {
    endSession();
    server.reset();
    networkHooks() = {};
    host::device().clock = nullptr;
    host::setLogSink(nullptr);
    clearDataTable();
    host::usePreferences(nullptr);  // or they would come back when the program ends
    std::filesystem::remove_all(folder);
  }

  void startServer() {
    int port = server ? server->port() : gameServer().port;
    server.reset();
    server.emplace(practice::GameServer::Options{folder / "players", port, "0", {}, 7});
    server->isProven = [](const std::string&, const std::string&) { return true; };
    server->overheard = meddler::ear();
    ASSERT_TRUE(server->start());
  }

  // Lets both sides run until the condition holds. A busy machine may take its time.
  template <typename Condition>
  bool until(Condition condition) {
    auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
    while (!condition()) {
      if (std::chrono::steady_clock::now() > end) return false;
      run(1);
    }
    return true;
  }
  void run(int steps) {
    while (steps-- > 0) {
      server->poll();
      proc_net(0);
    }
  }

  // Runs until every request is over.
  bool settle() {
    return until([] { return openRequests() == 0; });
  }

  // Sends a part of a mode and gives the reply to it, empty after a refusal.
  Message ask(const char* mode, FieldName part, const Value& fields = Value::table()) {
    return ask(modeRequest(mode, part, fields));
  }
  Message ask(const Message& request) {
    Message answer = downmsg("down_msg");
    send(request.copy(), request.type(), {}, [&](const Reply& reply) { answer = reply.record.copy(); });
    EXPECT_TRUE(settle());
    return answer;
  }

  void signIn() {
    bool done = false;
    send(upmsg("login"), "login", Request{.handler = [&](const Reply&) { done = true; }});
    ASSERT_TRUE(until([&] { return done; }));
  }

  // Lets time pass while nobody is connected.
  void pass(double seconds) {
    closeConnect();
    time += seconds;
  }

  // The player as the server keeps it.
  Player& theirs() { return server->accounts.find("tester")->player; }

  std::filesystem::path folder;
  std::optional<practice::GameServer> server;
  double time = 1767960000;  // 2026-01-09 12:00 UTC
  std::function<void()> retry;
  std::vector<std::string> errors;
  std::vector<std::string> failures;
};

}  // namespace qv
