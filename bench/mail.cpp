#include "player/account.h"
#include "screens.h"
#include "screens/mail/mailbox.h"

namespace bench {

namespace {

// The mailbox with 200 letters; each row shows what it brings.
struct MailScreen : qv::ui::BaseScene {
  MailScreen() : BaseScene("main") {
    std::vector<qv::Message> mails;
    for (int id = 1; id <= 200; ++id) {
      qv::Message mail = qv::downmsg("sys_mail");
      mail["_id"] = id;
      mail["_status"] = "unread";
      mail["_expire_time"] = qv::player.now() + 1000;
      mail["_content"]["_format_mail"]["_mail_cfg_id"] = 1 + id % 23;
      mail["_items"].add(qv::packItem(101 + id % 100, 1));
      mails.push_back(mail);
    }
    qv::refreshMailData(qv::player, mails);
    mainLayer->addChild(qv::ui::makeWindow<qv::ui::mail::Mailbox>());
  }
};

}  // namespace

// The rows come one a frame, so a scrolling finger meets them on the way.
void mail() {
  setUpAdvancedPlayer();
  measureScreen("mail.letters", 300, [] { return std::make_shared<MailScreen>(); });
  const auto screen = std::make_shared<MailScreen>();
  qv::pushScene(screen);
  ::engine::director().step(0);
  Scrolled scrolled{*screen};
  measureFrames("mail.letters_scrolled", scrolled, 300);
  ::engine::director().reset();
}

}  // namespace bench
