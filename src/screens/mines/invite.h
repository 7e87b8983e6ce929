#pragma once

#include "screens/chat/membershare.h"
#include "ui/controllers/editbox.h"
#include "ui/popwindow.h"

namespace qv::ui {

// Asks members of the guild to defend a treasure with the player: all of them in the chat of the guild, or
// some in private, with a few words of his own.
class ExcavateInvite : public PopWindow {
 public:
  ExcavateInvite(std::int64_t excavateId, int typeId);

 private:
  // Who will read it: what the choice of members shows, or the whole guild.
  void setShareTarget(const NodePtr& target);
  std::string invitation() const;
  void doClickSend();
  void sendLink();

  const std::int64_t excavateId;
  const int typeId;
  NodePtr shareTarget;
  std::shared_ptr<EditBox> editBox;
  chat::MemberShare share;
  bool isAsking = false;
};

}  // namespace qv::ui
