#pragma once

#include "screens/announce/announce.h"
#include "ui/controllers/editbox.h"
#include "ui/popwindow.h"

namespace qv::ui {

// The player types a gift code and receives what it holds.
class CdkeyWindow : public PopWindow {
 public:
  CdkeyWindow();

 private:
  void sendCode();

  std::shared_ptr<EditBox> edit;
};

// Books the pack of a code that was taken, and lists it for the notice: money, items, heroes, month card.
std::vector<announcement::Reward> takeGiftPack(Player& who, const Message& pack);

}  // namespace qv::ui
