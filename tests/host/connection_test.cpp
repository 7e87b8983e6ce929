/*
 * Tests sockets, encryption, packets, encodings and mail without leaving the machine. Both ends of
 * each connection are in this process: a listener on a free port accepts what a TcpSocket or
 * sendMail opens. Calls on a socket return at once, so the tests wait with poll or readable, given
 * in seconds, before they expect anything. sendMail blocks until it is done, so where the test
 * plays the server it runs in a thread of its own.
 */
#include <gtest/gtest.h>
#include <unistd.h>
#include <zlib.h>

#include <cstdio>
#include <thread>

#include "host/cipher.h"
#include "host/codecs.h"
#include "host/proxypackets.h"
#include "host/smtp.h"
#include "host/socket.h"

using host::TcpSocket;

namespace {

// A connection through the loopback address, and its other end.
struct Pair {
  host::TcpListener listener;
  TcpSocket client, server;

  Pair() {
    // Port 0 lets the system choose a free one, which port() then tells.
    EXPECT_TRUE(listener.listen(0));
    client.connect("127.0.0.1", listener.port());
    // The system completes the connection before accept() is called, so one thread can do both.
    EXPECT_EQ(client.poll(5), TcpSocket::State::Open);
    server = listener.accept();
    EXPECT_EQ(server.state(), TcpSocket::State::Open);
  }
};

TEST(Socket, TellsNothingThereFromClosed) {
  Pair pair;
  std::string received;
  // Nothing means that no bytes are there yet, which must not be taken for the end of the
  // connection.
  EXPECT_EQ(pair.client.receive(received), TcpSocket::Received::Nothing);
  EXPECT_EQ(pair.server.send("hello"), 5u);
  EXPECT_TRUE(pair.client.readable(5));
  // At most two bytes, so "he"; the next call appends "llo" to the same string.
  EXPECT_EQ(pair.client.receive(received, 2), TcpSocket::Received::Bytes);
  EXPECT_EQ(pair.client.receive(received), TcpSocket::Received::Bytes);
  EXPECT_EQ(received, "hello");
  pair.server.close();
  // A closed connection also counts as readable, and only receive tells the difference.
  EXPECT_TRUE(pair.client.readable(5));
  EXPECT_EQ(pair.client.receive(received), TcpSocket::Received::Closed);
  EXPECT_EQ(pair.client.send("late"), 0u);
}

TEST(Socket, SendsInPortionsWhenThePeerIsSlow) {
  Pair pair;
  // Twenty mebibytes, meant to exceed what the system buffers while nobody reads, so the first
  // send takes only a part.
  const std::string much(20 << 20, 'x');
  size_t sent = pair.client.send(much);
  EXPECT_LT(sent, much.size());
  std::string received;
  // Reading makes room for the rest. Once everything is sent the remainder is an empty view, which
  // send has to accept.
  while (received.size() < much.size() && pair.server.readable(5)) {
    pair.server.receive(received);
    sent += pair.client.send(std::string_view(much).substr(sent));
  }
  // Compared outside the macro, so that a failure does not print both long strings.
  EXPECT_TRUE(received == much);
}

TEST(Socket, ARefusedConnectionFails) {
  int port;
  {
    // Listens only to obtain a port; after the block nobody answers there.
    host::TcpListener closed;
    ASSERT_TRUE(closed.listen(0));
    port = closed.port();
  }
  TcpSocket client;
  client.connect("localhost", port);
  EXPECT_EQ(client.poll(5), TcpSocket::State::Failed);
}

TEST(Cipher, RefusesWhatWasChanged) {
  using namespace host::mycrypto;
  // The length is given because the text begins with a zero byte, where a plain literal would end.
  for (std::string text : {std::string(), std::string("\0message", 8)}) {
    std::string message = encrypt(text, "0");
    EXPECT_EQ(decrypt(message, "0"), text);
    // The same text and key give another message each time.
    EXPECT_NE(encrypt(text, "0"), message);
    EXPECT_EQ(decrypt(message, "1"), std::nullopt);
    for (size_t i = 0; i < message.size(); ++i) {
      std::string changed = message;
      // Flips one bit in each byte in turn, so no part of the message may go unchecked.
      changed[i] ^= 1;
      EXPECT_EQ(decrypt(changed, "0"), std::nullopt) << i;
    }
  }
  EXPECT_EQ(decrypt("short", "0"), std::nullopt);
}

TEST(ProxyPackets, BeginWithTheirLengthAndCommand) {
  // The user number does not fit into 32 bits, so a packet that shortened it would fail below.
  std::string login = host::XPACKET_DoLogin(7000000001, 12);
  // Two numbers of four bytes, lowest byte first: 0x14 is the length 20 and 0x21 the command.
  EXPECT_EQ(login.substr(0, 8), std::string("\x14\0\0\0\x21\0\0\0", 8));
  auto request = host::readProxyLogin(login);
  ASSERT_TRUE(request);
  EXPECT_EQ(request->userId, 7000000001u);
  EXPECT_EQ(request->serverId, 12u);
  EXPECT_FALSE(host::readProxyLogin(host::XPACKET_SendPing(1000)));
}

// What is in a gzip file.
std::string unpacked(const std::string& file) {
  FILE* kept = std::tmpfile();
  std::fwrite(file.data(), 1, file.size(), kept);
  std::rewind(kept);
  // gzclose closes the descriptor it was given, so it gets a copy and fclose keeps the original.
  // Both share one position, which is why the file is rewound first.
  gzFile packed = gzdopen(dup(fileno(kept)), "rb");
  std::string text;
  for (int letter; (letter = gzgetc(packed)) >= 0;) text += static_cast<char>(letter);
  // zlib reports a file that breaks off only here, since gzgetc gives -1 for the end and for
  // errors alike.
  EXPECT_EQ(gzclose(packed), Z_OK);
  std::fclose(kept);
  return text;
}

TEST(Codecs, GiveTheStandardForms) {
  EXPECT_EQ(host::md5("abc"), "900150983cd24fb0d6963f7d28e17f72");
  EXPECT_EQ(host::base64("any carnal pleas"), "YW55IGNhcm5hbCBwbGVhcw==\r\n");
  // 57 bytes fill a line of 76 letters, so the 58th begins a new one.
  EXPECT_EQ(host::base64(std::string(58, 'a')).find("\r\n"), 76u);
  for (const std::string& text : {std::string(), std::string(100000, 'x')}) {
    EXPECT_EQ(unpacked(host::gzip(text)), text);
  }
  // After the first byte come the length of the whole, 0x135 or 309, and that of the text, 0x12c
  // or 300. The difference is this head of nine bytes; the text follows as it is.
  EXPECT_EQ(host::quickLz(std::string(300, 'x')),
            std::string("\x46\x35\x01\0\0\x2c\x01\0\0", 9) + std::string(300, 'x'));
}

// Answers each line of a client with the next of its own, and keeps what it was told.
std::string talk(TcpSocket server, const std::vector<std::string>& answers) {
  std::string heard;
  server.send("220 ready\r\n");
  size_t read = 0;
  bool inMail = false;
  for (const std::string& answer : answers) {
    // A command ends with its line, but a mail only with a dot on a line of its own. The mail
    // begins after the answer 354.
    std::string end = inMail ? "\r\n.\r\n" : "\r\n";
    while (heard.find(end, read) == std::string::npos) {
      // Silence for five seconds or a closed connection ends the talk, so a failing client cannot
      // hang the test.
      if (!server.readable(5) || server.receive(heard) == TcpSocket::Received::Closed) return heard;
    }
    // Searching goes on behind the part already answered, since heard keeps everything.
    read = heard.find(end, read) + end.size();
    inMail = answer.starts_with("354");
    server.send(answer + "\r\n");
  }
  return heard;
}

TEST(Mail, SpeaksWithTheServer) {
  host::TcpListener listener;
  ASSERT_TRUE(listener.listen(0));
  std::string problem;
  host::Mail mail{
      "127.0.0.1:" + std::to_string(listener.port()), "me", "secret", "me@x", "you@x", "A: b\n\n.c\n"};
  std::thread client([&] { problem = host::sendMail(mail, 5); });
  TcpSocket server;
  while (server.state() != TcpSocket::State::Open) server = listener.accept();
  std::string heard = talk(
      std::move(server), {"250-hello\r\n250 AUTH PLAIN", "235 in", "250 ok", "250 ok", "354 go", "250 sent"});
  // Only after this may problem be read, because the thread writes it.
  client.join();
  EXPECT_EQ(problem, "");
  // Line ends become CRLF, and the line ".c" gets a second dot so that it cannot be mistaken for
  // the end of the mail.
  EXPECT_NE(heard.find("RCPT TO:<you@x>\r\nDATA\r\nA: b\r\n\r\n..c\r\n.\r\n"), std::string::npos) << heard;
}

TEST(Mail, GivesUpOnASilentServer) {
  host::TcpListener listener;
  ASSERT_TRUE(listener.listen(0));
  host::Mail mail{"127.0.0.1:" + std::to_string(listener.port()), "me", "secret", "", "", ""};
  // The system completes the connection, but nobody sends a greeting, so the time runs out.
  EXPECT_EQ(host::sendMail(mail, 0.05), "Timeout was reached");
}

// The password never leaves this machine in the clear, whatever a name looks like.
TEST(Mail, GoesToOtherMachinesEncryptedOrNotAtAll) {
  host::TcpListener listener;
  ASSERT_TRUE(listener.listen(0));
  const std::string port = ":" + std::to_string(listener.port());
  std::string problem;
  // On Linux this address reaches the same machine, but it is not the loopback address, so
  // encryption is demanded.
  std::thread client([&] { problem = host::sendMail({"0.0.0.0" + port, "me", "secret", "a", "b", ""}, 5); });
  TcpSocket server;
  while (server.state() != TcpSocket::State::Open) server = listener.accept();
  // The server offers no STARTTLS, so the client has to give up before it sends the name and
  // password.
  const std::string heard = talk(std::move(server), {"250-hello\r\n250 AUTH PLAIN", "235 in"});
  client.join();
  EXPECT_EQ(heard.find("AUTH"), std::string::npos) << heard;
  EXPECT_EQ(problem, "Requested SSL level failed");
  // A path behind the loopback address must not make the whole pass for a local server.
  EXPECT_NE(host::sendMail({"127.0.0.1/path" + port, "me", "secret", "a", "b", ""}, 1), "");
}

}  // namespace
