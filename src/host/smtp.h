#pragma once

#include <string>

namespace host {

// A mail of one sender to one recipient, and the server that takes it.
struct Mail {
  std::string server;  // "mail.example.org" or "mail.example.org:587"
  std::string user;
  std::string password;
  std::string from;
  std::string to;
  std::string content;  // headers, an empty line and the body
};

// Sends the mail and waits for it, at most `seconds`. Answers "" or what went wrong; the password is never
// part of it. The password travels only over an encrypted connection, or within this machine.
std::string sendMail(const Mail& mail, double seconds);

}  // namespace host
