/*
 * Runs the chat window: it shows one channel at a time, feeds waiting messages into its list, and
 * sends what the player writes. The layout is built at the first opening and kept; closing merely
 * stops the messages and the timer and takes the root off the screen. Whatever changes the channel
 * must end in initChannel, which brings lists, inputs, tabs and hints in line with the current
 * channel of the messages. A written message passes the checks first, then the payment, and is
 * sent last.
 */
#include "screens/chat/chatpanel.h"

#include <cmath>

#include "core/dirtyword.h"
#include "core/localstring.h"
#include "core/text.h"
#include "engine/director.h"
#include "engine/tap.h"
#include "net/request.h"
#include "player/account.h"
#include "player/blacklist.h"
#include "player/dailycounts.h"
#include "screens/chat/blacklist.h"
#include "screens/chat/chatrow.h"
#include "screens/chat/membercard.h"
#include "ui/back.h"
#include "ui/followplayer.h"
#include "ui/ontop.h"
#include "ui/openscreen.h"
#include "ui/payment.h"
#include "ui/toast.h"
#include "ui/widget/richtext.h"

namespace qv::ui::chat {

namespace {

constexpr double panelZ = 200;
constexpr int touchPriority = -150;
constexpr int drawnAtOnce = 5;
constexpr double longestPartner = 235, headRadius = 32;

// What belongs to a channel in the layout.
struct ChannelParts {
  const char *channel, *marker, *list, *input, *edit, *tabText;
};
constexpr ChannelParts channelParts[] = {
    {worldChannel, "world", "listviewWorld", "worldInput", "worldEdit", "worldText"},
    {guildChannel, "unin", "listviewUnin", "uninInput", "guildEdit", "guildText"},
    {personalChannel, "", "listviewPrivate", "privateInput", "privateEdit", ""},
};

// An unknown channel gets the parts of the world channel, the first entry, so callers needn't
// check the result.
const ChannelParts& partsOf(const std::string& channel) {
  for (const ChannelParts& parts : channelParts) {
    if (channel == parts.channel) return parts;
  }
  return channelParts[0];
}

}  // namespace

ChatPanel& getChatPanel() {
  auto& panel = player.remembered<std::unique_ptr<ChatPanel>>();
  // The texts are fixed when the panel is built, so a change of language replaces it, and unsent
  // words and the private partner go with the old one. A reference from here is good until such a
  // change or forgetChat.
  if (!panel || panel->language != currentLanguage()) panel = std::make_unique<ChatPanel>();
  return *panel;
}

void forgetChat() {
  player.remembered<std::unique_ptr<ChatPanel>>().reset();
}

ChatPanel::ChatPanel() : language(currentLanguage()), root(make<Node>()) {}

ChatPanel::~ChatPanel() {
  // A panel can be replaced while it is open, so the timer and the root have to be released here
  // too.
  endChat();
}

void ChatPanel::build() {
  PanelLogic logic;
  logic.on("OnWorldTab", [this](int) { selectChannel(worldChannel); });
  logic.on("OnUninTab", [this](int) { OnUninTab(); });
  logic.on("sendChat", [this](int) { sendChat(); });
  logic.on("getBlacklist", [](int) { getBlacklist(); });
  logic.onRow("hitIndex", [this](ListRow& row, Point point, int) { hitIndex(row, point); });
  panel = std::make_unique<Panel>(root, layerList("chat", "chat"), logic);
  layer = &panel->layer("mainLayer");
  layer->mainLayer->setTouchHandler([this](const Touch& touch) { return onTouch(touch); }, touchPriority,
                                    true);
  markWayOut(panel->control("chatTurnBack")->node());
  panel->get<Label>("privateHint")->setRoom({longestPartner, 0});
  for (const ChannelParts& parts : channelParts)
    panel->control<EditBox>(parts.edit)->confirmBy(panel->control("sendChat")->node());
  panel->control<EditBox>("privateEdit")->setConditionFunc([this] { return checkPrivateCondition(); });
  followPlayer(panel->node("leftTimes"), [this] { refreShFreeTime(); });
}

// Opening and closing

void ChatPanel::chatTurn() {
  if (chatTune) {
    endChat();
  } else {
    startChat();
  }
}

void ChatPanel::startChat() {
  if (!panel) build();
  chatTune = true;
  opened = engine::director().touches().time();
  openOnTop(root, panelZ);
  // This comes before initChannel, which then shows the private channel at once. The exchange
  // clears the wish, so the next opening stays on the channel that was used last.
  if (std::exchange(privateWaits, false)) messages.selectChannel(personalChannel);
  initChannel();
  messages.start();
  // The timer belongs to chatScope, which endChat closes; a closed chat takes no messages from the
  // queue.
  ListenTimer(
      Timer::Always(0.01), [this] { drawMessages(); }, chatScope);
}

// May be called when the chat is closed or was never built, as the destructor does: it touches the
// root, which exists from the constructor on, and not the panel.
void ChatPanel::endChat() {
  chatTune = false;
  messages.stop();
  CloseScope(chatScope);
  leaveTop(root);
  root->removeFromParent();
}

bool ChatPanel::onTouch(const Touch& touch) {
  const bool claimed = layer->touch(touch);
  if (touch.phase == TouchPhase::Began) {
    dragged = false;
    // A new touch forgets the last one; dragStart stays empty unless the finger comes down on the
    // back button.
    dragStart.reset();
    if (panel->control("chatTurnBack")->isContainPoint(touch.point)) dragStart = touch.point.x;
  } else if (touch.phase == TouchPhase::Moved) {
    // Once dragged, a touch stays dragged, even if the finger returns. From x = 100, a move to
    // 100.6 is still a tap and one to 101 is a drag. Without dragStart nothing counts as a drag,
    // so a touch that ends beside the window closes it however far it moved.
    dragged = dragged || (dragStart && std::abs(touch.point.x - *dragStart) >= 1);
  } else if (touch.phase == TouchPhase::Ended && !touch.wheel) {
    const bool beside = !containsPoint(panel->node("chatBg"), touch.point);
    // A touch that follows the opening too soon does not close the window again.
    if ((dragStart || beside) && !dragged && !isHastySince(opened)) engine::runTap([this] { endChat(); });
  }
  return claimed;
}

// Channels

void ChatPanel::initChannel() {
  // The player may have left his guild since the channel was chosen, for the panel outlasts its
  // closing.
  if (messages.currentChannel() == guildChannel && getGuildId(player) == 0)
    messages.selectChannel(worldChannel);
  for (const ChannelParts& parts : channelParts) {
    const bool current = messages.currentChannel() == parts.channel;
    panel->control<ListView>(parts.list)->setVisible(current);
    panel->control<EditBox>(parts.edit)->setVisible(current);
    panel->node(parts.input)->setVisible(current);
    // The private channel has no tab, which its empty marker tells; the lines below would look up
    // nodes that it doesn't have.
    if (!*parts.marker) continue;
    panel->node(parts.marker)->setVisible(current);
    setLabelFontInfo(panel->get<Label>(parts.tabText),
                     current ? "chat_channel_active" : "chat_channel_inactive");
  }
  refreShFreeTime();
  panel->control<Button>("blacklist")->setVisible(messages.currentChannel() != personalChannel);
  panel->node("privateHint")->setVisible(messages.currentChannel() == personalChannel);
  refreshTargetInfo();
}

void ChatPanel::selectChannel(const std::string& channel) {
  messages.selectChannel(channel);
  initChannel();
}

void ChatPanel::OnUninTab() {
  if (getGuildId(player) == 0) return tell("CHAT.NEED_TO_JOIN_A_GUILD_FIRST_TO_USE_THE_GUILD_CHANNEL");
  selectChannel(guildChannel);
}

void ChatPanel::drawMessages() {
  const auto list = panel->control<ListView>(partsOf(messages.currentChannel()).list);
  // Long queues are spread over several ticks to keep one tick short: 12 waiting messages are
  // drawn as 5, 5 and 2.
  for (int drawn = 0; drawn < drawnAtOnce; ++drawn) {
    const auto message = messages.take();
    if (!message) return;
    // He has read what was announced.
    if (messages.currentChannel() == personalChannel) privateWaits = false;
    addChatRow(*list, messages.currentChannel(), *message);
  }
}

void ChatPanel::refreShFreeTime() {
  panel->node("leftTimes")->setVisible(messages.currentChannel() == worldChannel && mayTellWorld(player));
  const int left = getChatFreeTime(player);
  panel->control<RichText>("leftTimes")
      ->setString(left > 0 ? T(LSTR("CHAT.TEXT_MAIN_NAME_FREE_D"), left)
                           : T("<sprite|UI/alpha/HVGA/rmbicon.png|0.8><text|main_name|  %d>", worldCost));
}

// The private partner

void ChatPanel::setTarget(std::int64_t uid, const std::string& name) {
  // The comparison needs the old name, so it comes before the assignment. The uid is stored in
  // either case; an unchanged name merely skips the little bounce of the line.
  const bool changed = name != target.name;
  target = {uid, name};
  // Before the first opening there is nothing to draw on. The partner is kept, and initChannel
  // shows him later.
  if (!panel) return;
  refreshTargetInfo();
  const auto line = panel->node("privateHint");
  if (!changed) return;
  line->setScale(1.1);
  line->run(engine::easeBackIn(engine::scaleTo(0.2, 1)));
}

void ChatPanel::refreshTargetInfo() {
  setString(panel->get<Label>("privateHint"), target.uid ? target.name : T(LSTR("chat.1.10.1.001")));
}

void ChatPanel::hitIndex(const ListRow& row, Point point) {
  const auto uid = static_cast<std::int64_t>(row.extraData["uid"].number());
  // Nobody is behind what the player told everybody, and a link leads elsewhere.
  if (uid == 0 || uid == getUserid() || row.controllers.control("superlink")->isContainPoint(point)) return;
  // Uid and name are copied out of the row, since the member card may call back when the row no
  // longer exists.
  const auto choose = [this, uid, name = row.extraData["name"].text()] { setTarget(uid, name); };
  const auto head = row.controllers["icon"];
  const Point middle = head->convertToWorld({});
  // Tapping a head opens the card from any channel, and choosing there moves on to the private
  // channel. The rest of a row picks the partner just in the private channel. Rows without a head
  // have no children here and count as the rest.
  if (!head->children().empty() && distance(point, middle) < headRadius) {
    openMemberCard(row.extraData, lifetime.guard([this, choose] {
      choose();
      selectChannel(personalChannel);
    }));
  } else if (messages.currentChannel() == personalChannel) {
    choose();
  }
}

// Speaking

std::shared_ptr<EditBox> ChatPanel::input() const {
  return panel->control<EditBox>(partsOf(messages.currentChannel()).edit);
}

void ChatPanel::sendChat() {
  if (messages.currentChannel() == personalChannel && isInBlacklist(player, target.uid)) {
    // Dropping the blocked partner makes the next attempt ask for a new one.
    setTarget(0, "");
    return tell("CHAT.YOU_HAVE_BLOCKED_THIS_PLAYER");
  }
  if (!checkChatCondition(input()->getString())) return;
  speak(messages.currentChannel(), [this] { sendCurrentContent(); });
}

void ChatPanel::sendPvpLink(const std::string& markup, const SharedBattle& battle, const std::string& channel,
                            const std::function<void()>& said) {
  if (battle.id == 0) return;
  // The link goes to the given channel, which need not be the one on show, and skips the checks
  // for written text.
  speak(channel, [=, this] { messages.sendPvpLink(markup, battle, channel, said); });
}

void ChatPanel::speak(const std::string& channel, std::function<void()> say) {
  if (channel != worldChannel) return say();
  const auto question = [this](int price) {
    constexpr const char* text = "CHAT.COST__D_DIAMONDS_TO_SPEAK_IN_THE_WORLD_CHANNEL_CONTINUE";
    // The question is left empty for a free message and after the first paid one: with bFirtPay
    // false, later messages are charged without asking again, until the panel is replaced.
    return price > 0 && bFirtPay ? T(LSTR(text), price) : "";
  };
  const auto pay = [this, say = std::move(say)](int price) {
    if (price > 0) bFirtPay = false;
    say();
  };
  // The price is worked out when asked for, so it follows the free messages left: 0 while there
  // are some, worldCost after that.
  askToPay({.price = [] { return std::optional(getChatFreeTime(player) == 0 ? worldCost : 0); },
            .question = lifetime.guard(question),
            .pay = lifetime.guard(pay),
            .asksThePoor = false,
            .rightText = T(LSTR("CHATCONFIG.CONFIRM"))});
}

void ChatPanel::sendCurrentContent() {
  // The line is read before it is emptied, and not until payment is settled; a declined price
  // leaves the words in place.
  messages.say(input()->getString(), target.uid);
  input()->setString("");
}

// Returns true if the text may be sent. An empty line is refused without a word; the other
// refusals give a reason or open the screen for choosing a name.
bool ChatPanel::checkChatCondition(const std::string& text) {
  const auto refuse = [](const char* textKey) {
    tell(textKey);
    return false;
  };
  if (text.empty()) return false;
  if (dirtyword_check(text)) return refuse("CHAT.CONTAINING_ILLEGAL_TERMS_PLEASE_REENTER");
  const std::string& channel = messages.currentChannel();
  if (channel == worldChannel) {
    if (!mayTellWorld(player)) return refuse("CHAT.REACH_LEVEL_24_TO_USE_THE_WORLD_CHANNEL");
    if (messages.speaksTooOften()) return refuse("CHAT.SPEAK_TOO_FREQUENTLY");
  }
  if (channel == guildChannel && getGuildId(player) == 0) {
    return refuse("CHAT.NEED_TO_JOIN_A_GUILD_FIRST_TO_USE_THE_GUILD_CHANNEL");
  }
  if (getName(player).empty()) {
    openScreen("bename");
    return false;
  }
  return checkPrivateCondition();
}

// Also the condition of the private input line, so the player hears that a partner is needed
// before he writes. Other channels always pass.
bool ChatPanel::checkPrivateCondition() const {
  if (messages.currentChannel() != personalChannel || target.uid != 0) return true;
  tell("chat.1.10.1.002");
  return false;
}

}  // namespace qv::ui::chat
