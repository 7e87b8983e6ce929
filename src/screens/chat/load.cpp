#include "event/event.h"
#include "screens/chat/blacklist.h"
#include "screens/chat/chatpanel.h"
#include "screens/chat/links.h"
#include "ui/controllers/superlink.h"
#include "ui/openscreen.h"
#include "view/headicon.h"

namespace qv::ui {

void loadChat() {
  using namespace chat;
  registerScreen("chat", [](const Value&) { getChatPanel().chatTurn(); });
  registerScreen("blacklist", [](const Value&) { getBlacklist(); });
  SuperLink::fetch() = fetchLink;
  SuperLink::treasureTag() = getExcavateNameTag;
  ListenEvent("LoginSuc", forgetChat);
  // Whoever left the hub through the chat finds it closed.
  ListenEvent("EnterMainUI", [] { getChatPanel().endChat(); });
  ListenEvent("ChatNotifyData", [](const EventArguments& notice) {
    if (notice[0].number() > 0) getChatPanel().expectPrivateMessage();
  });
}

}  // namespace qv::ui
