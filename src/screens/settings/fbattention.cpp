#include "screens/settings/fbattention.h"

#include "core/writing.h"
#include "net/clientstate.h"
#include "net/request.h"
#include "player/player.h"
#include "ui/layout/readnode.h"

namespace qv::ui {

FbAttention::FbAttention(std::function<void()> followed) : PopWindow("fbattention", {.zooms = false}) {
  constexpr int gold = 20000;
  editorui(nodeList("help", "fbattinfo"), ui, container);
  setString(ui.get<Label>("gold"), formatNumWithComma(gold));
  leaveBy("cancel_button");
  onTap("ok_button", [this, followed] {
    destroy();
    Message message = upmsg("fb_attention");
    message["_fb_attention"] = 1;
    send(std::move(message), "fb_attention", {.apply = [followed](const Reply&) {
           clientState().fb_flag = false;
           player.record()["_facebook_follow"] = 1;
           if (followed) followed();
         }});
  });
}

}  // namespace qv::ui
