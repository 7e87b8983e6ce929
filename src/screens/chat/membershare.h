#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "core/lifetime.h"
#include "view/resources.h"

namespace qv::ui::chat {

// For whom of the guild an invitation is meant. A window that invites holds one:
//
//     share.shareToMembers([this](const NodePtr& target) { setShareTarget(target); });
//     ...
//     if (share.getTargetMember().empty()) getChatPanel().sendExcavateDefendLink(...)  // to the whole guild
//     else share.shareToPrivate(content, excavateId);
class MemberShare {
 public:
  // Lets the player pick members. The function then gets a node that names them, 180 wide at most and up to
  // 66 high around its origin at the left, or nullptr for the whole guild. It hears nothing when the player
  // changes his mind.
  void shareToMembers(std::function<void(const NodePtr& target)> setShareTarget);
  // Who was picked; nobody while it is the whole guild.
  std::vector<std::int64_t> getTargetMember() const;
  // Writes to those who were picked, and tells the player whether that went well, also when the window has
  // closed meanwhile.
  void shareToPrivate(const std::string& content, std::int64_t excavateId) const;

 private:
  std::map<std::int64_t, std::string> chosen;  // names by user id
  Lifetime lifetime;
};

}  // namespace qv::ui::chat
