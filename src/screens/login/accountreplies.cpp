/*
 * Finds the words for an account reply by its name and code. The name picks a table and the code a
 * text in it, with -1 standing for the codes not listed. A reply without a table gives an empty
 * string.
 */
#include "screens/login/accountreplies.h"

#include <map>

#include "core/localstring.h"
#include "core/text.h"

namespace qv::ui {

std::string textOfReply(const std::string& reply, int code) {
  using Texts = std::map<int, const char*>;
  static const std::map<std::string, Texts> known = {
      {"login_reply",
       {{1, "newbie.1.10.1.002"},
        {2, "newbie.1.10.1.003"},
        {4, "newbie.1.10.1.004"},
        {5, "newbie.1.10.1.005"},
        {6, "newbie.1.10.1.005"},
        {10, "newbie.1.10.1.006"}}},
      {"create_user_reply",
       {{3, "newbie.1.10.1.007"},
        {4, "ACCOUNT.TOO_MANY_NEW"},
        {5, "newbie.1.10.1.005"},
        {6, "newbie.1.10.1.005"},
        {8, "newbie.1.10.1.008"}}},
      {"reset_passwd_reply", {{0, "newbie.1.10.1.010"}, {2, "newbie.1.10.1.011"}, {-1, "newbie.1.10.1.012"}}},
      {"update_passwd_reply",
       {{0, "newbie.1.10.1.013"},
        {1, "newbie.1.10.1.014"},
        {7, "newbie.1.10.1.015"},
        {-1, "newbie.1.10.1.016"}}},
      {"guest_reply", {{3, "ACCOUNT.NAME_TAKEN"}, {-1, "newbie.1.10.1.006"}}},
  };
  const auto texts = known.find(reply);
  if (texts == known.end()) return "";
  auto text = texts->second.find(code);
  if (text == texts->second.end()) text = texts->second.find(-1);  // every other code
  if (text != texts->second.end()) return T(LSTR(text->second));
  // Reached when the table has no -1 either. An unlisted login code is shown as a number, so 3
  // gives "login errcode:3", while create_user_reply with 7 gives an empty string.
  return reply == "login_reply" ? "login errcode:" + std::to_string(code) : "";
}

}  // namespace qv::ui
