/*
 * Builds the invitation from its layout with the reward of 20,000 gold, and on consent closes
 * itself and reports to the server.
 */
#include "screens/settings/fbattention.h"

#include "core/writing.h"
#include "net/clientstate.h"
#include "net/request.h"
#include "player/player.h"
#include "ui/layout/readnode.h"

namespace qv::ui {

FbAttention::FbAttention(std::function<void()> followed) : PopWindow("fbattention", {.zooms = false}) {
  editorui(nodeList("help", "fbattinfo"), ui, container);
  constexpr int giftOfGold = 20000;
  setString(ui.get<Label>("gold"), formatNumWithComma(giftOfGold));
  leaveBy("cancel_button");
  onTap("ok_button", [this, followed] {
    destroy();
    Message message = upmsg("fb_attention");
    message["_fb_attention"] = 1;
    // The reply can come after the window has closed, so its handler captures only the callback
    // and no member of the window.
    send(std::move(message), "fb_attention", {.apply = [followed](const Reply&) {
           clientState().fb_flag = false;
           player.record()["_facebook_follow"] = 1;
           if (followed) followed();
         }});
  });
}

}  // namespace qv::ui
