#include "host/smtp.h"

#include <openssl/ssl.h>
#include <openssl/x509v3.h>

#include <chrono>
#include <memory>
#include <stdexcept>

#include "host/codecs.h"
#include "host/socket.h"

namespace host {

namespace {

struct ContextDeleter {
  void operator()(SSL_CTX* context) const { SSL_CTX_free(context); }
};
struct SessionDeleter {
  void operator()(SSL* session) const { SSL_free(session); }
};

// The talk with a mail server, plain at first and encrypted after `encrypt`. Everything throws when the time
// is up or the server says no.
class MailConnection {
 public:
  MailConnection(const std::string& server, int port, double seconds)
      : end(std::chrono::steady_clock::now() + std::chrono::milliseconds(static_cast<long>(seconds * 1000))) {
    socket.connect(server, port);
    while (socket.poll(timeLeft()) == TcpSocket::State::Connecting) {
    }
    if (socket.state() != TcpSocket::State::Open)
      throw std::runtime_error("no connection to the mail server");
  }

  // Sends a line and reads the answer, which must begin with the expected digit.
  std::string command(const std::string& line, char expected) {
    write(line + "\r\n");
    return answer(expected);
  }

  std::string answer(char expected) {
    std::string whole;
    while (true) {
      std::string line = readLine();
      whole += line + "\n";
      if (line.size() < 4 || line[3] != '-') break;
    }
    if (whole.front() != expected) throw std::runtime_error("the mail server says " + whole);
    return whole;
  }

  void write(std::string_view text) {
    if (!session) {
      if (!socket.sendAll(text, timeLeft()))
        throw std::runtime_error("the mail server closed the connection");
      return;
    }
    SSL_write(session.get(), text.data(), static_cast<int>(text.size()));
    sendEncrypted();
  }

  void encrypt(const std::string& server) {
    context.reset(SSL_CTX_new(TLS_client_method()));
    SSL_CTX_set_default_verify_paths(context.get());
    SSL_CTX_set_verify(context.get(), SSL_VERIFY_PEER, nullptr);
    session.reset(SSL_new(context.get()));
    // The session owns both buffers.
    received = BIO_new(BIO_s_mem());
    toSend = BIO_new(BIO_s_mem());
    SSL_set_bio(session.get(), received, toSend);
    SSL_set_tlsext_host_name(session.get(), server.c_str());
    SSL_set1_host(session.get(), server.c_str());
    buffer.clear();
    while (true) {
      int result = SSL_connect(session.get());
      sendEncrypted();
      if (result == 1) return;
      if (SSL_get_error(session.get(), result) != SSL_ERROR_WANT_READ) {
        throw std::runtime_error("the mail server cannot prove who it is");
      }
      receive();
    }
  }

 private:
  double timeLeft() const {
    double left = std::chrono::duration<double>(end - std::chrono::steady_clock::now()).count();
    if (left <= 0) throw std::runtime_error("the mail server takes too long");
    return left;
  }

  // Waits for bytes and hands them to the session, or to the buffer of lines when there is none.
  void receive() {
    if (!socket.readable(timeLeft())) return;
    std::string bytes;
    if (socket.receive(bytes) == TcpSocket::Received::Closed) {
      throw std::runtime_error("the mail server closed the connection");
    }
    if (session) {
      BIO_write(received, bytes.data(), static_cast<int>(bytes.size()));
    } else {
      buffer += bytes;
    }
  }

  void sendEncrypted() {
    char part[16384];
    for (int count; (count = BIO_read(toSend, part, sizeof part)) > 0;) {
      if (!socket.sendAll({part, static_cast<size_t>(count)}, timeLeft())) {
        throw std::runtime_error("the mail server closed the connection");
      }
    }
  }

  std::string readLine() {
    constexpr size_t longestAnswer = 65536;
    while (true) {
      size_t end = buffer.find('\n');
      if (end != std::string::npos) {
        std::string line = buffer.substr(0, end);
        buffer.erase(0, end + 1);
        if (!line.empty() && line.back() == '\r') line.pop_back();
        return line;
      }
      if (buffer.size() > longestAnswer) throw std::runtime_error("the mail server talks nonsense");
      char part[4096];
      int count = session ? SSL_read(session.get(), part, sizeof part) : 0;
      if (count > 0) {
        buffer.append(part, static_cast<size_t>(count));
      } else {
        receive();
      }
    }
  }

  std::chrono::steady_clock::time_point end;
  TcpSocket socket;
  std::string buffer;
  std::unique_ptr<SSL_CTX, ContextDeleter> context;
  std::unique_ptr<SSL, SessionDeleter> session;
  BIO* received = nullptr;
  BIO* toSend = nullptr;
};

// Line ends as mails want them, and a second point where a line begins with one, since a lone point ends the
// mail.
std::string asMailText(const std::string& content) {
  std::string text;
  for (char letter : content) {
    if (letter == '\r') continue;
    if (letter == '\n') {
      text += "\r\n";
    } else {
      if (letter == '.' && (text.empty() || text.back() == '\n')) text += '.';
      text += letter;
    }
  }
  if (!text.ends_with("\r\n")) text += "\r\n";
  return text;
}

void deliver(const Mail& mail, double seconds) {
  std::string server = mail.server;
  int port = 25;
  if (size_t colon = server.find(':'); colon != std::string::npos) {
    port = std::stoi(server.substr(colon + 1));
    server.resize(colon);
  }
  MailConnection connection(server, port, seconds);
  connection.answer('2');
  std::string offers = connection.command("EHLO client", '2');
  bool sameMachine = server == "localhost" || server.starts_with("127.");
  if (offers.find("STARTTLS") != std::string::npos) {
    connection.command("STARTTLS", '2');
    connection.encrypt(server);
    connection.command("EHLO client", '2');
  } else if (!sameMachine) {
    throw std::runtime_error("the mail server offers no encryption");
  }
  using namespace std::string_literals;
  connection.command("AUTH PLAIN " + base64("\0"s + mail.user + "\0"s + mail.password, 0), '2');
  connection.command("MAIL FROM:<" + mail.from + ">", '2');
  connection.command("RCPT TO:<" + mail.to + ">", '2');
  connection.command("DATA", '3');
  connection.write(asMailText(mail.content));
  connection.command(".", '2');
  connection.write("QUIT\r\n");
}

}  // namespace

std::string sendMail(const Mail& mail, double seconds) {
  try {
    deliver(mail, seconds);
    return "";
  } catch (const std::exception& failure) {
    return failure.what();
  }
}

}  // namespace host
