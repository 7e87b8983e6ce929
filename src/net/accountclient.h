#pragma once

#include <functional>
#include <map>
#include <string>

#include "core/message.h"
#include "host/socket.h"
#include "net/request.h"

namespace qv {

// The client's side of the account server: one request at a time, each on a connection of its own. Requests
// are messages of the package "loginup", replies of "logindown".
class AccountClient {
 public:
  // Begins to send; `type` is the request's field in `up`. False while another request is under way. Nobody
  // sees a quiet one wait, or hears when it fails.
  bool send(const Message& request, const std::string& type, bool isQuiet = false);
  // Lets a message ride on the next request, or with `deleteOnSent` false on every one. Dormant:
  // none does yet.
  void delaySend(const Message& message, const std::string& type, bool deleteOnSent);
  // The frame step.
  void proc_net(double dt);

  // A request has neither been answered nor given up yet.
  bool isBusy() const { return wait.running; }
  const Waiting& waiting() const { return wait; }

  std::function<void(const Message& reply)> dispatch;
  std::function<void()> sendingFailed;  // the wait goes on until its time is up
  std::function<void()> unreadable;     // the reply was none
  std::function<void()> timedOut;

 private:
  void connect();
  void transmit();
  void receive();
  void close();

  struct Parked {
    Message message;
    bool deleteOnSent;
  };
  std::map<std::string, Parked> parked;
  host::TcpSocket socket;
  bool hasConnection = false;
  bool connected = false;
  double lastTry = 0;
  std::string outgoing, incoming;
  Waiting wait;
};

}  // namespace qv
