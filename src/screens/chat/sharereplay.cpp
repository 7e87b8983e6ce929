/*
 * Shares a stored battle through a window with two steps. A button first sets the channel,
 * provided that the player may speak there; then an input box appears for a note, and sendShare
 * hands markup, battle and channel to the chat panel. An empty channel marks the first step.
 * openShareReplay is the way in and opens the window only for a player with a name.
 */
#include "screens/chat/sharereplay.h"

#include "core/localstring.h"
#include "core/text.h"
#include "player/account.h"
#include "screens/chat/chatpanel.h"
#include "screens/settings/bename.h"
#include "screens/settings/inputbox.h"
#include "ui/layout/readnode.h"
#include "ui/popwindow.h"
#include "ui/toast.h"
#include "ui/widget/richtext.h"
#include "view/placement.h"

namespace qv::ui::chat {

namespace {

constexpr int longestNote = 60;
constexpr double longestTitle = 350;

// First the channel, then the words.
class ShareReplay : public PopWindow {
 public:
  ShareReplay(const SharedBattle& battle, const std::string& opponent, std::function<void()> shared)
      : PopWindow("sharereplay"),
        battle(battle),
        shared(std::move(shared)),
        title(T(LSTR("battle_share.1.10.1.001"), getName(player), opponent)) {
    editorui(nodeList("chat", "sharereplay"), ui, container);
    setString(ui.get<Label>("replayName"), title);
    shrinkNodeToWidth(ui["replayName"], longestTitle);
    input = addInputBox(*this, "input_bg", longestNote, "confirm");
    showNote(false);
    onTap("shareToWorld", [this] { shareToWorld(); });
    onTap("shareToUnin", [this] { shareToUnin(); });
    leaveBy("cancel");
    onTap("confirm", [this] { sendShare(); });
    // Once a channel is chosen, a tap beside the background no longer closes the window, so a
    // stray touch does not cost the player his note.
    leaveBeside(ui["shareBg"], [this] {
      if (channel.empty()) destroy();
    });
  }

 private:
  void showNote(bool shown) {
    ui["shareBg"]->setVisible(!shown);
    ui["share"]->setVisible(shown);
    input->setVisible(shown);
  }
  void choose(const char* chosen) {
    channel = chosen;
    showNote(true);
  }
  void shareToWorld() {
    if (!mayTellWorld(player)) return showToast(T(LSTR("CHAT.REACH_LEVEL_24_TO_USE_THE_WORLD_CHANNEL")));
    choose(worldChannel);
  }
  void shareToUnin() {
    // A guild id of 0 means that he is in no guild; the window then stays at its first step.
    if (getGuildId(player) == 0) {
      return showToast(T(LSTR("CHAT.NEED_TO_JOIN_A_GUILD_FIRST_TO_USE_THE_GUILD_CHANNEL")));
    }
    choose(guildChannel);
  }
  void sendShare() {
    // Title and note are escaped because they hold names and typed words, which must not be read
    // as markup. An empty note adds no text part at all.
    std::string markup = linkMarkup(battleLink, escapeMarkup(title));
    const std::string note = escapeMarkup(input->getString());
    if (!note.empty()) markup += "<><text|chat_content|" + note + "|400>";
    input->setVisible(false);
    getChatPanel().sendPvpLink(markup, battle, channel, shared);
    destroy();
  }

  const SharedBattle battle;
  const std::function<void()> shared;
  const std::string title;
  std::string channel;
  std::shared_ptr<EditBox> input;
};

}  // namespace

void openShareReplay(const SharedBattle& battle, const std::string& opponent, std::function<void()> shared) {
  // The title names both players.
  if (getName(player).empty()) {
    // Captures copies, since battle and opponent are references that may end before the naming
    // does. If the name is still empty afterwards nothing opens, which keeps the two windows from
    // calling each other without end.
    openNaming({.callback = [=] {
      if (!getName(player).empty()) openShareReplay(battle, opponent, shared);
    }});
    return;
  }
  openWindow<ShareReplay>(battle, opponent, std::move(shared));
}

}  // namespace qv::ui::chat
