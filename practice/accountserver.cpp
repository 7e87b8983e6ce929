#include "practice/accountserver.h"

#include "host/device.h"
#include "host/protect.h"
#include "net/shortframes.h"
#include "practice/clients.h"

namespace practice {

using qv::AccountError;
using qv::Message;

namespace {

constexpr double patience = 10;

void put(qv::Field reply, const AccountBook::SignIn& result) {
  reply["error_code"] = static_cast<int>(result.error);
  if (result.error != AccountError::none) return;
  reply["uin"] = result.uin;
  reply["token"] = result.token;
  reply["open_pay"] = 1;
  reply["name"] = result.name;
}

void put(qv::Field reply, AccountError error) {
  reply["error_code"] = static_cast<int>(error);
}

}  // namespace

void AccountServer::poll() {
  serveClients(listener, connections, [this](Client& client) { serve(client); });
}

void AccountServer::serve(Client& client) {
  if (host::KorvaxTime().million > client.lastHeard + patience) return client.socket.close();
  if (!client.answered) {
    client.socket.receive(client.incoming);
    const auto frame = qv::takeShortFrame(client.incoming);
    if (!frame) return;
    const auto request = Message::parse("loginup", "up", *frame);
    if (!request) return client.socket.close();
    client.answered = true;
    Message reply("logindown", "down");
    if (!host::protect([&] { answer(*request, reply); })) {
      reply = Message("logindown", "down");
      put(reply.at(request->fieldNames().front() + "_reply"), AccountError::unavailable);
    }
    client.outgoing = qv::packShortFrame(reply.serialize());
  }
  client.outgoing.erase(0, client.socket.send(client.outgoing));
  if (client.outgoing.empty()) client.socket.close();
}

void AccountServer::answer(const Message& request, Message& reply) {
  if (request.has("login")) {
    const auto login = request["login"];
    const std::string email = login["email"].text(), token = login["token"].text();
    put(reply["login_reply"], email.empty() ? book.login(login["uin"].integer(), token)
                                            : book.login(email, login["passwd"].text()));
  } else if (request.has("create_user")) {
    const auto user = request["create_user"];
    const std::string email = user["email"].text(), password = user["passwd"].text();
    put(reply["create_user_reply"],
        user["token"].present() ? book.bind(user["uin"].integer(), user["token"].text(), email, password)
                                : book.create(email, password));
  } else if (request.has("guest")) {
    put(reply["guest_reply"], book.guest(request["guest"]["name"].text(), request["guest"]["secret"].text()));
  } else if (request.has("reset_passwd")) {
    put(reply["reset_passwd_reply"], book.resetPassword(request["reset_passwd"]["email"].text()));
  } else if (request.has("update_passwd")) {
    const auto change = request["update_passwd"];
    put(reply["update_passwd_reply"],
        book.changePassword(change["uin"].integer(), change["token"].text(), change["oldpasswd"].text(),
                            change["newpasswd"].text()));
  } else if (request.has("logout")) {
    put(reply["logout_reply"],
        book.logout(request["logout"]["uin"].integer(), request["logout"]["token"].text()));
  } else if (request.has("deviceinfo")) {
    put(reply["deviceinfo_reply"], AccountError::none);
  }
}

}  // namespace practice
