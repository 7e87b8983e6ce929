#include "screens/mail/mailbox.h"
#include "ui/ontop.h"
#include "ui/openscreen.h"

namespace qv::ui {

void loadMail() {
  using namespace mail;
  registerScreen("mailbox", [](const Value&) {
    const auto hub = currentBaseScene();
    if (!hub) return;
    constexpr double mailboxZ = 160;
    // In the hub's own layer, so that whatever a letter opens over the hub covers the mailbox, too.
    openOnTop(makeWindow<Mailbox>(), mailboxZ, hub->mainLayer);
  });
}

}  // namespace qv::ui
