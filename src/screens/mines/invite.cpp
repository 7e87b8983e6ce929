/*
 * Lets the player write a few words and invite guild members to defend a treasure. The window
 * starts out addressed to the whole guild, and a choice of members replaces that. On sending, the
 * same invitation text goes either to the chosen members, which closes the window at once, or to
 * the guild's chat, where the window waits for the answer and closes only on success.
 */
#include "screens/mines/invite.h"

#include "core/localstring.h"
#include "core/text.h"
#include "player/chat.h"
#include "screens/chat/chatpanel.h"
#include "screens/settings/inputbox.h"
#include "ui/layout/readnode.h"
#include "ui/toast.h"
#include "ui/widget/richtext.h"
#include "view/headicon.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr int longestNote = 60;

}  // namespace

ExcavateInvite::ExcavateInvite(std::int64_t excavateId, int typeId)
    : PopWindow("excavateinvite", {.z = 100}),
      excavateId(excavateId),
      typeId(typeId),
      shareTarget(make<Node>()) {
  constexpr Point targetPlace{40, 165};
  constexpr double tagRoom = 370;
  constexpr Size titleRoom{371, 84};
  editorui(nodeList("mines", "excavateinvite"), ui, container);
  const auto title = ui.get<Label>("invite_title");
  title->setAlignment(HorizontalAlignment::Left);
  setLabelDimensions(title, {titleRoom.width, 0});
  title->setRoom(titleRoom);
  // A kind may have no name tag; its container then stays empty.
  if (const auto tag = getExcavateNameTag(typeId)) {
    shrinkNodeToWidth(tag, tagRoom);
    tag->setAnchor(0, 0);
    ui["excavate_name_container"]->addChild(tag);
  }
  shareTarget->setPosition(targetPlace);
  ui["frame"]->addChild(shareTarget, 2);
  setShareTarget(nullptr);
  editBox = addInputBox(*this, "edit_frame", longestNote, "ok_button");
  leaveBy("cancel_button");
  onTap("ok_button", [this] { doClickSend(); });
  onTap("change_button",
        [this] { share.shareToMembers([this](const NodePtr& target) { setShareTarget(target); }); });
}

void ExcavateInvite::setShareTarget(const NodePtr& target) {
  constexpr double gap = 8, room = 180;
  // Emptied first, so this can be called for every new choice. A null target stands for the whole
  // guild and gets the two labels below.
  shareTarget->removeAllChildren();
  if (target) return shareTarget->addChild(target, 200);
  auto caption = createLabelWithFontInfo(T(LSTR("membershare.1.10.002")), "dark_yellow");
  auto everybody = createLabelWithFontInfo(T(LSTR("excavateinvite.1.10.001")), "normal_button");
  for (const auto& label : {caption, everybody}) {
    label->setAnchor(0, 0.5);
    shareTarget->addChild(label);
  }
  // The second label takes what the caption leaves of the room: if the caption and gap end at 80,
  // it may be 100 wide.
  const double start = getRightSidePos(caption, gap).x;
  everybody->setPosition(start, 0);
  shrinkNodeToWidth(everybody, room - start);
}

std::string ExcavateInvite::invitation() const {
  // The player's own words are escaped, because a bar or an angle bracket in them would otherwise
  // be read as markup and break the message.
  return T(LSTR("EXCAVATEINVITE.TEXT_DARK_WHITE__INVITES_YOU_TO_DEFEND__")) + "<>" +
         linkMarkup(treasureLink, std::to_string(typeId)) + "<><text|dark_white|" +
         escapeMarkup(editBox->getString()) + "|400>";
}

void ExcavateInvite::doClickSend() {
  if (share.getTargetMember().empty()) return sendLink();
  share.shareToPrivate(invitation(), excavateId);
  destroy();
}

void ExcavateInvite::sendLink() {
  // Further taps are ignored until the answer comes, so one invitation isn't posted twice.
  if (isAsking) return;
  isAsking = true;
  // Uses nothing of the window, so the outcome can be told even if the player has closed it
  // meanwhile.
  const auto tell = [](bool isSuccess) {
    showToast(T(LSTR(isSuccess ? "EXCAVATEINVITE.LINK_HAS_BEEN_SUCCESSFULLY_SENT_TO_GUILD_CHAT_CHANNEL"
                               : "EXCAVATEINVITE.FAILED_TO_SEND_LINKS")));
  };
  // This part touches the window and is therefore tied to its lifetime.
  auto close = lifetime.guard([this](bool isSuccess) {
    isAsking = false;
    if (isSuccess) destroy();
  });
  chat::getChatPanel().sendExcavateDefendLink(
      {invitation(), excavateId, {}, [tell, close](bool isSuccess) mutable {
         tell(isSuccess);
         close(isSuccess);
       }});
}

}  // namespace qv::ui
