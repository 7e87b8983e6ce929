/*
 * Answers account requests, one for each connection: a client sends one frame, gets one reply and
 * is closed. Each poll moves a client on through serve(), from hear(), which reads and admits the
 * request, to work(), which starts the answer and collects it, to sending. Requests with passwords
 * run as futures, a few at once and one for each account, and the others are answered on the
 * polling thread. The standing of the connections is what hasTurn() counts, so work() must set it
 * before and after each answer.
 */
#include "practice/accountserver.h"

#include <algorithm>
#include <chrono>

#include "host/device.h"
#include "host/protect.h"
#include "net/shortframes.h"

namespace practice {

using qv::AccountError;
using qv::Message;

namespace {

constexpr size_t mostCallers = 256;
// The shorter one holds until a whole request has come, the longer one from then on.
constexpr double patience = 10, patienceWithSilent = 5;
constexpr int passwordsAtOnce = 3;

// On an error only the code is filled in, so the client gets no token or name with it.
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

Message refusal(const Message& request, AccountError error) {
  Message reply("logindown", "down");
  // A "login" is refused in "login_reply". The request needs at least one field, which hear()
  // makes sure of.
  put(reply.at(request.fieldNames().front() + "_reply"), error);
  return reply;
}

bool hasPassword(const Message& request) {
  // A login counts only with an email, since one without it brings a token. A reset counts too,
  // although answer() reads just an email from it.
  return request.has("create_user") || request.has("reset_passwd") || request.has("update_passwd") ||
         !request["login"]["email"].text().empty();
}

}  // namespace

void AccountServer::poll() {
  serveClients(connections, [this](Client& client) { serve(client); });
  letIn(listener, connections, mostCallers);
}

void AccountServer::expect(host::Waiting& waiting) const {
  practice::expect(listener, connections, mostCallers, waiting,
                   [](const Client& client) { return !client.request; });
}

void AccountServer::serve(Client& client) {
  if (!client.request) hear(client);
  // Once the reply is packed the future is no longer valid, so without the second condition the
  // same request would be worked on again.
  if (client.request && client.outgoing.empty()) work(client);
  // Whoever's reply is being made waits for it.
  if (client.reply.valid()) return;
  if (!client.outgoing.empty()) {
    // The socket may take only a part. The rest stays for the next poll, and the connection closes
    // when nothing is left.
    client.outgoing.erase(0, client.socket.send(client.outgoing));
    if (client.outgoing.empty()) return client.socket.close();
  }
  if (client.isSilentFor(client.request ? patience : patienceWithSilent)) client.socket.close();
}

void AccountServer::hear(Client& client) {
  client.socket.receive(client.incoming);
  // Bytes gather over several polls until they make a whole frame.
  const auto frame = qv::takeShortFrame(client.incoming);
  if (!frame) return;
  std::optional<Message> request = Message::receive("loginup", "up", *frame);
  // A later client may ask for what nobody here knows.
  if (!request || request->fieldNames().empty()) return client.socket.close();
  // The request and its account are stored before findsPlace() is asked, because that counts the
  // client itself along with the others.
  client.request = std::move(request);
  client.account = accountOf(*client.request);
  client.standing = Connection::Standing::Known;
  if (hasPassword(*client.request) && !findsPlace(client)) client.socket.close();
}

// Passwords take long. Whoever comes last for an account at which many wait would not have his turn in time,
// and some room is for those who bring none.
bool AccountServer::findsPlace(const Client& client) const {
  // The client is counted too, so the 65th for one account is turned away, and so is the 193rd
  // with a password. Of 256 places, 64 remain for those without.
  constexpr int longestLine = 64, mostWithPasswords = 192;
  int all = 0, line = 0;
  for (const std::unique_ptr<Client>& other : connections) {
    if (!other->request || !hasPassword(*other->request)) continue;
    ++all;
    if (other->account == client.account) ++line;
  }
  return line <= longestLine && all <= mostWithPasswords;
}

// Whose password it is; 0 for nobody's yet.
std::int64_t AccountServer::accountOf(const Message& request) {
  // A change names its account by number, and an unknown number becomes 0. Registrations and
  // resets are 0 as well, so they share one line and are handled one at a time.
  if (request.has("update_passwd")) {
    const std::int64_t uin = request["update_passwd"]["uin"].integer();
    return book.nameOf(uin).empty() ? 0 : uin;
  }
  return request.has("login") ? book.numberOf(request["login"]["email"].text()) : 0;
}

// A few passwords are looked at together, but one of each account: whoever guesses at one, or registers
// without end, holds nobody else up.
bool AccountServer::hasTurn(const Client& client) {
  if (!hasPassword(*client.request)) return true;
  int others = 0;
  for (const std::unique_ptr<Client>& other : connections) {
    if (other->standing != Connection::Standing::Busy) continue;
    // With two others busy on different accounts the client may begin, with three it waits. It is
    // not busy itself yet and so does not count.
    if (++others == passwordsAtOnce || other->account == client.account) return false;
  }
  return true;
}

// Begins with the reply when it is the client's turn, and hands it over once it is there.
void AccountServer::work(Client& client) {
  if (!client.reply.valid()) {
    if (!hasTurn(client)) {
      // Whoever leaves the line holds nobody up.
      std::string more;
      // Reads only to learn whether the client has gone. Whatever else it sent is thrown away.
      if (client.socket.receive(more) == host::TcpSocket::Received::Closed) client.socket.close();
      return;
    }
    // Set before the start, so that a client served later in the same poll already sees the
    // account as taken.
    client.standing = Connection::Standing::Busy;
    // The request is copied into the task, which may run on another thread. Without a password the
    // task is deferred and does not start here.
    client.reply = std::async(hasPassword(*client.request) ? passwords : std::launch::deferred,
                              [this, request = *client.request] { return answer(request); });
  }
  // A deferred task reports that it is deferred, not a timeout, so it passes this line and runs
  // inside get() below.
  if (client.reply.wait_for(std::chrono::seconds(0)) == std::future_status::timeout) return;
  // Prepared first, so there is a reply to send even if get() throws before the assignment.
  Message reply = refusal(*client.request, AccountError::unavailable);
  host::protect([&] {
    reply = client.reply.get();
    const qv::Field change = reply["update_passwd_reply"];
    if (passwordChanged && change.present() && change["error_code"].integer() == 0)
      passwordChanged(book.nameOf((*client.request)["update_passwd"]["uin"].integer()));
  });
  if (isPlaying) book.forgetUnused(isPlaying);
  client.outgoing = qv::packShortFrame(reply.serialize());
  // Frees the turn for the next one with this account, while this client is still being sent its
  // reply.
  client.standing = Connection::Standing::Known;
}

// May run beside the polling thread, so it uses only its own copy of the request and the book. The
// first matching field decides, and a request with none of them gets an empty reply.
Message AccountServer::answer(const Message& request) {
  Message reply("logindown", "down");
  if (request.has("login")) {
    const auto login = request["login"];
    const std::string email = login["email"].text(), token = login["token"].text();
    put(reply["login_reply"], email.empty()
                                  ? book.login(login["uin"].integer(), token)
                                  : book.login(email, login["passwd"].text(), login["device"].text()));
  } else if (request.has("create_user")) {
    const auto user = request["create_user"];
    const std::string email = user["email"].text(), password = user["passwd"].text(),
                      device = user["device"].text();
    // With a token the email and password are bound to the account that the uin names. Without one
    // a new account is made.
    put(reply["create_user_reply"],
        user["token"].present()
            ? book.bind(user["uin"].integer(), user["token"].text(), email, password, device)
            : book.create(email, password, device));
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
    // Only acknowledged: nothing of the device information is read or kept.
    put(reply["deviceinfo_reply"], AccountError::none);
  }
  return reply;
}

}  // namespace practice
