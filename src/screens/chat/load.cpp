#include <cstdlib>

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
  // Battles are shown by the name that somebody gave them, treasures that look for defenders by their name
  // tag.
  SuperLink::labels()[battleLink] = [](const std::string& name) {
    constexpr double widestLink = 440;
    auto label = createLabelWithFontInfo(name, "chat_pvp_link");
    label->setRoom({widestLink, 0});
    return label;
  };
  SuperLink::labels()[treasureLink] = [](const std::string& type) {
    return getExcavateNameTag(std::atoi(type.c_str()));
  };
  ListenEvent("LoginSuc", forgetChat);
  // Whoever left the hub through the chat finds it closed.
  ListenEvent("EnterMainUI", [] { getChatPanel().endChat(); });
  ListenEvent("ChatNotifyData", [](const EventArguments& notice) {
    if (notice[0].number() > 0) getChatPanel().expectPrivateMessage();
  });
}

}  // namespace qv::ui
