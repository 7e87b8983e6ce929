#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "screens/chat/messages.h"
#include "ui/controllers/editbox.h"
#include "ui/layout/panel.h"

namespace qv::ui::chat {

// The chat: a window over the hub with a list and a line to write in for each channel. There is one as long
// as a player is signed in, so messages, words that were not sent and the private partner outlast its
// closing. It closes by its back button, by a touch that ends beside it, and by the back key.
class ChatPanel {
 public:
  ChatPanel();
  ~ChatPanel();
  ChatPanel(const ChatPanel&) = delete;
  ChatPanel& operator=(const ChatPanel&) = delete;

  // Opens or closes it.
  void chatTurn();
  void endChat();
  bool isOpen() const { return chatTune; }

  // A private message waits, so the panel opens on that channel the next time.
  void expectPrivateMessage() { privateWaits = true; }
  // Shares a stored battle. What it costs is asked for first, as for any message.
  void sendPvpLink(const std::string& markup, const SharedBattle& battle, const std::string& channel,
                   const std::function<void()>& said);
  void sendExcavateDefendLink(const DefendInvitation& invitation) {
    messages.sendExcavateDefendLink(invitation);
  }
  // With whom the player talks in private.
  void setTarget(std::int64_t uid, const std::string& name);

  // The language that its texts are in.
  const std::string language;

 private:
  void startChat();
  void build();
  bool onTouch(const Touch& touch);
  void initChannel();
  void selectChannel(const std::string& channel);
  void OnUninTab();
  void drawMessages();
  void refreShFreeTime();
  void refreshTargetInfo();
  void hitIndex(const ListRow& row, Point point);

  void sendChat();
  void sendCurrentContent();
  // To the world for diamonds, once the free messages of the day are used up.
  void speak(const std::string& channel, std::function<void()> say);
  bool checkChatCondition(const std::string& text);
  bool checkPrivateCondition() const;
  std::shared_ptr<EditBox> input() const;

  struct Partner {
    std::int64_t uid = 0;
    std::string name;
  };

  Messages messages;
  NodePtr root;
  std::unique_ptr<Panel> panel;
  PanelLayer* layer = nullptr;
  EventScope chatScope;
  Partner target;
  Lifetime lifetime;
  std::optional<double> dragStart;  // where a finger came down on the back button
  bool dragged = false;
  double opened = 0;
  bool chatTune = false;
  bool privateWaits = false;
  bool bFirtPay = true;  // the price was not agreed to yet
};

// The panel of the player who is signed in.
ChatPanel& getChatPanel();
// Begins anew, as the server does when he signs in.
void forgetChat();

}  // namespace qv::ui::chat
