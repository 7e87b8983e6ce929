/*
 * Sends one mail through libcurl and blocks until it is done or the time is up. `sendMail` builds
 * the address from its parts, sets the options and starts the transfer, during which libcurl
 * fetches the text piece by piece through `readText`.
 */
#include "host/smtp.h"

#include <arpa/inet.h>
#include <curl/curl.h>

#include <algorithm>
#include <cstring>
#include <memory>
#include <string_view>

namespace host {

namespace {

using Handle = std::unique_ptr<CURL, decltype(&curl_easy_cleanup)>;
using Address = std::unique_ptr<CURLU, decltype(&curl_url_cleanup)>;
using Recipients = std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)>;

// "localhost" or an address of the loopback network. A name may begin like one and lead anywhere.
bool isThisMachine(const std::string& server) {
  in_addr address{};
  if (inet_pton(AF_INET, server.c_str(), &address) == 1) return ntohl(address.s_addr) >> 24 == 127;
  return server == "localhost";
}

// Line ends as mails want them.
std::string asMailText(const std::string& content) {
  // Every '\r' is dropped and one is put before each '\n', so "a\nb" and "a\r\nb" both become
  // "a\r\nb".
  std::string text;
  for (char letter : content) {
    if (letter == '\r') continue;
    if (letter == '\n') text += '\r';
    text += letter;
  }
  return text;
}

// libcurl calls this until it returns 0, which ends the mail. The view behind `rest` shrinks by
// what was handed over, so the next call goes on from there.
size_t readText(char* buffer, size_t size, size_t count, void* rest) {
  auto& text = *static_cast<std::string_view*>(rest);
  const size_t length = std::min(size * count, text.size());
  std::memcpy(buffer, text.data(), length);
  text.remove_prefix(length);
  return length;
}

}  // namespace

std::string sendMail(const Mail& mail, double seconds) {
  const size_t colon = mail.server.find(':');
  const std::string server = mail.server.substr(0, colon);
  const std::string port = colon == std::string::npos ? "25" : mail.server.substr(colon + 1);
  // The transfer uses this handle without copying it, so it is declared before `curl` and is freed
  // after it.
  Address address(curl_url(), curl_url_cleanup);
  curl_url_set(address.get(), CURLUPART_SCHEME, "smtp", 0);
  // The name by which the client greets the server.
  curl_url_set(address.get(), CURLUPART_PATH, "/client", 0);
  if (curl_url_set(address.get(), CURLUPART_HOST, server.c_str(), 0) != CURLUE_OK ||
      curl_url_set(address.get(), CURLUPART_PORT, port.c_str(), 0) != CURLUE_OK) {
    return "no address of a mail server";
  }

  Handle curl(curl_easy_init(), curl_easy_cleanup);
  if (!curl) return "no mail can be sent";
  // libcurl copies texts, so temporary ones will do here. Numbers must be passed as long, because
  // the variable arguments are not converted.
  const auto set = [&](CURLoption option, auto value) { curl_easy_setopt(curl.get(), option, value); };
  set(CURLOPT_CURLU, address.get());
  set(CURLOPT_USE_SSL, long(isThisMachine(server) ? CURLUSESSL_TRY : CURLUSESSL_ALL));
  set(CURLOPT_TIMEOUT_MS, long(seconds * 1000));
#if LIBCURL_VERSION_NUM >= 0x075700
  // Otherwise the game would stand still until a name server that is away has been given up.
  set(CURLOPT_QUICK_EXIT, 1L);
#endif
  set(CURLOPT_NOSIGNAL, 1L);
  set(CURLOPT_PROXY, "");
  set(CURLOPT_USERNAME, mail.user.c_str());
  set(CURLOPT_PASSWORD, mail.password.c_str());
  set(CURLOPT_SASL_IR, 1L);  // saves a turn
  set(CURLOPT_MAIL_FROM, ("<" + mail.from + ">").c_str());
  // The list is not copied either and has to last until the transfer is over.
  const Recipients recipients(curl_slist_append(nullptr, ("<" + mail.to + ">").c_str()), curl_slist_free_all);
  set(CURLOPT_MAIL_RCPT, recipients.get());
  const std::string text = asMailText(mail.content);
  std::string_view rest = text;
  set(CURLOPT_UPLOAD, 1L);
  set(CURLOPT_READFUNCTION, readText);
  set(CURLOPT_READDATA, static_cast<void*>(&rest));
  const CURLcode result = curl_easy_perform(curl.get());
  return result == CURLE_OK ? "" : curl_easy_strerror(result);
}

}  // namespace host
