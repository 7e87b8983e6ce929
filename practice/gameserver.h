#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <random>
#include <string>
#include <vector>

#include "host/socket.h"
#include "net/frames.h"
#include "practice/accounts.h"
#include "practice/clients.h"

namespace practice {

// How the server fails on purpose. Each number counts the answers that it still spoils.
struct Mischief {
  double delay = 0;     // seconds before every answer goes out
  int lose = 0;         // requests that are lost with their connection before anything has happened
  int drop = 0;         // answers that are lost with their connection, though everything has happened
  int cut = 0;          // answers that end in the middle, with their connection
  int errorCode = 0;    // sent once in place of an answer
  std::string refusal;  // sent once in place of an answer, as the code of a refused request
};

// The game server of this machine: it speaks the real frames, cipher and messages, keeps its players
// in a database, and knows no more rules than playing needs.
//
// Every request gets exactly one answer, and what it did is on disk before the answer goes out. A client that
// lost the answer sends the same request again and gets the same answer, or a refusal in place of a very long
// one. Requests of a session count up, so one that turns up late, out of a connection that was given up, is
// known and does nothing.
class GameServer {
  // Outlives the players: a server that waits for the port finds their database free, too.
  host::TcpListener listener;

 public:
  struct Options {
    std::filesystem::path folder;         // of the players; none for players who end with the server
    int port = 0;                         // 0 for any that is free
    std::string key = "0";                // of the cipher; its first 16 bytes count
    std::function<std::int64_t()> clock;  // server time; empty for the device's
    std::optional<std::uint64_t> dice;    // a fixed seed, for tests
  };
  explicit GameServer(Options options);

  // Opens the door of the options, or another one. False when the port is taken.
  bool start() { return start(options.port); }
  bool start(int port) { return listener.listen(port); }
  int port() const { return listener.port(); }
  // Serves whoever has something to say. Never waits.
  void poll();
  // Says what the next call of it waits for.
  void expect(host::Waiting& waiting) const;

  // Answers a player who is in the same process and needs no line.
  qv::Message answer(Account& account, const qv::Message& request);

  Accounts accounts;
  Mischief mischief;

  // Whether the player of that name has proved to the account server who it is: asked at every login. Nobody
  // gets in without an answer.
  std::function<bool(const std::string& puid, const std::string& token)> isProven;

  // Ends the player's session: he has to prove again who he is.
  void signOut(const std::string& puid);

  // Hears what a player asks, before it is done. Nobody needs to.
  std::function<void(Account& account, const qv::Message& request)> overheard;

  // Sends a message that nobody asked for; false when he is not there to hear it.
  bool push(const std::string& puid, const qv::Message& message);
  size_t clients() const { return connections.size(); }

 private:
  struct Client : Connection {
    qv::frames::FrameBuffer incoming;
    std::string puid;        // once the player has proved who he is
    bool greeted = false;    // logged in at the proxy
    bool closing = false;    // once everything has gone out
    double taken = 0;        // seconds of the server's time, counted on from `turn`
    std::int64_t asked = 0;  // the number of his last request
    bool isPutOff = false;   // his request waits for his turn
  };

  void serve(Client& client);
  void onFrame(Client& client, const qv::frames::FrameBuffer::Frame& frame);
  void onRequest(Client& client, const qv::frames::ClientData& data);
  void connectPlayer(Client& client, const std::string& puid);
  std::int64_t lastToLeave() const;
  // Nothing for a request that came too late. `news` is for others, or to be told afterwards.
  std::optional<std::string> answer(Account& account, const std::string& type, const qv::Message& envelope,
                                    std::vector<std::pair<std::string, qv::Message>>& news);
  void reply(Client& client, const std::string& message);

  Options options;
  std::vector<std::unique_ptr<Client>> connections;
  double turn = 0;  // what those have taken who are served now
  double mostTaken = 0;
  std::int64_t requests = 0;  // that players ever made
  std::mt19937_64 dice;
};

}  // namespace practice
