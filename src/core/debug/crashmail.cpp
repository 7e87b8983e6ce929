#include "core/debug/crashmail.h"

#include "core/debug/qvebug.h"
#include "core/text.h"
#include "host/codecs.h"
#include "host/device.h"
#include "host/files.h"
#include "host/log.h"
#include "host/settings.h"
#include "host/signin.h"

namespace qv {

namespace {

constexpr double longestWait = 5;

// A header line that says the text whatever letters it has. Players choose their names, so a line break in
// one must not begin another header.
std::string headerText(const std::string& text) {
  std::string plain;
  for (char letter : text) {
    if (static_cast<unsigned char>(letter) >= 32 && letter != 127) plain += letter;
  }
  // Each piece may have 75 characters; it is cut between whole letters.
  constexpr size_t longestPiece = 42;
  std::string header;
  while (!plain.empty()) {
    size_t end = std::min(longestPiece, plain.size());
    while (end < plain.size() && end > 1 && (plain[end] & 0xC0) == 0x80) --end;
    header += (header.empty() ? "" : "\r\n ") + ("=?UTF-8?B?" + host::base64(plain.substr(0, end), 0) + "?=");
    plain.erase(0, end);
  }
  return header;
}

// The lines of the text, the last one ended as well, as a gzip file.
std::string ziplog(std::string text) {
  if (!text.empty() && text.back() != '\n') text += '\n';
  return host::gzip(text);
}

bool hasMailbox() {
  return host::setting("crashMailServer") && host::setting("crashMailAddress") &&
         host::setting("crashMailPassword");
}

void sendmailwithattachment(const std::filesystem::path& path, const std::string& label,
                            const MailSender& send) {
  if (!hasMailbox()) return host::KorvaxLog("no mailbox for crash reports is set");
  const std::string address = *host::setting("crashMailAddress");
  auto file = host::readFile(path);
  host::KorvaxLog(path.string());
  host::KorvaxLog(file ? "attachment ok!" : "attachment not exist!");
  if (!file) return;

  std::string content = "From: <" + address + ">\r\nTo: <" + address + ">\r\n";
  content += "Subject: " + headerText("Game script crash log " + label) + "\r\n";
  content += "MIME-Version: 1.0\r\nContent-Type: application/gzip\r\n";
  content += "Content-Disposition: attachment; filename=\"" + path.filename().string() + "\"\r\n";
  content +=
      "Content-Description: dumplog\r\nContent-Transfer-Encoding: BASE64\r\n\r\n" + host::base64(*file);

  host::KorvaxLog("smtp send mail begin!");
  std::string problem = send({*host::setting("crashMailServer"), address, *host::setting("crashMailPassword"),
                              address, address, content});
  host::KorvaxLog(problem.empty() ? "send ok!" : problem);
}

}  // namespace

void senddumpfile(const std::optional<std::string>& text, const std::string& player, const MailSender& send) {
  host::HostTime now = host::KorvaxTime();
  std::string name = fillPatterns("dump_%04d-%02d-%02d-%02d-%02d-%02d.dump",
                                  {now.year, now.month, now.day, now.hour, now.minute, now.second});
  std::string report = text.value_or("this is test text content");
  std::filesystem::path dumpFile = host::writableFolder() / name;
  std::filesystem::path compressed = dumpFile.string() + ".zip";
  struct Removal {
    const std::filesystem::path& file;
    ~Removal() {
      std::error_code ignored;
      std::filesystem::remove(file, ignored);
    }
  } removeDump{dumpFile}, removeCompressed{compressed};

  host::writeFile(dumpFile, report);
  host::writeFile(compressed, ziplog(report));
  std::string label = "cr ios " + player + " " + host::SeverConsts::getBaseVersion();
  auto sendNow = [](const host::Mail& mail) { return host::sendMail(mail, longestWait); };
  sendmailwithattachment(compressed, label, send ? send : sendNow);
}

void crashmail::load(std::function<std::string()> player) {
  errorHandling().senddumpfile = [player = std::move(player)](const std::string& report) {
    senddumpfile(report, player());
  };
  errorHandling().enable_dump = hasMailbox();
}

}  // namespace qv
