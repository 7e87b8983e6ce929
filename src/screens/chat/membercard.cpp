/*
 * Builds a popup from a speaker's stored values, fits his name and guild into a width of 230, and
 * wires two buttons that both close it: one hands the caller's function to destroy, the other
 * blocks the speaker's uid first.
 */
#include "screens/chat/membercard.h"

#include "core/localstring.h"
#include "core/text.h"
#include "screens/chat/blacklist.h"
#include "ui/layout/readnode.h"
#include "ui/popwindow.h"
#include "view/headicon.h"
#include "view/placement.h"

namespace qv::ui::chat {

namespace {

constexpr double longestLine = 230;

class MemberCard : public PopWindow {
 public:
  MemberCard(const Value& speaker, const std::function<void()>& onTargetChat) : PopWindow("membercard") {
    editorui(nodeList("chat", "membercard"), ui, container);
    const FramedHead head =
        getHeroIconByID({.id = speaker["avatar"].integer(), .vip = speaker["vip"].flag()});
    if (head.node) ui["head"]->addChild(head.node);
    const std::string guild = speaker["guild"].text();
    setString(ui.get<Label>("name"), speaker["name"].text());
    setString(ui.get<Label>("guild"),
              guild.empty() ? T(LSTR("chat.1.10.1.004")) : T(LSTR("chat.1.10.1.003"), guild));
    for (const char* line : {"name", "guild"}) shrinkNodeToWidth(ui[line], longestLine);
    leaveBy("closeMemberInfo");
    // Both buttons work on copies, of the function here and of the uid below, because speaker and
    // onTargetChat are references that need not outlive the constructor, while a tap comes later.
    onTap("onTargetChat", [this, onTargetChat] { destroy(onTargetChat); });
    onTap("addBlacklist", [this, uid = static_cast<std::int64_t>(speaker["uid"].number())] {
      blockPlayer(uid);
      destroy();
    });
  }
};

}  // namespace

void openMemberCard(const Value& speaker, const std::function<void()>& onTargetChat) {
  openWindow<MemberCard>(speaker, onTargetChat);
}

}  // namespace qv::ui::chat
