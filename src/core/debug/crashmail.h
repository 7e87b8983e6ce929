#pragma once

#include <functional>
#include <optional>
#include <string>

#include "host/smtp.h"

// The report of the first error of a run, mailed to whoever runs the game. The settings `crashMailServer`,
// `crashMailAddress` and `crashMailPassword` say where to; as long as one of them is unset, nothing is sent.
namespace qv {

// Delivers a mail and answers "" or what went wrong.
using MailSender = std::function<std::string(const host::Mail& mail)>;

// Writes the text to a file, mails it compressed, and removes the file again. The subject names the player.
// The game waits for it, 5 s at most.
void senddumpfile(const std::optional<std::string>& text, const std::string& player,
                  const MailSender& send = {});

namespace crashmail {
// Lets the error handler report the first error of this run, and of whoever plays then.
void load(std::function<std::string()> player);
}  // namespace crashmail

}  // namespace qv
