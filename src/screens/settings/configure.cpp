/*
 * Shows the team's settings: head, name, level, experience and account, with buttons that lead to
 * other windows. The window is stacked from layout blocks, and createWindow adds up their heights
 * to place the next block and to size the frame. It rebuilds everything when the player's data it
 * follows changes, so a changed name or head appears without further calls. The buttons are
 * registered at the end of each build, because their nodes are new every time.
 */
#include "screens/settings/configure.h"

#include <tuple>

#include "core/language.h"
#include "core/localstring.h"
#include "core/text.h"
#include "host/application.h"
#include "host/device.h"
#include "host/settings.h"
#include "host/social.h"
#include "net/clientstate.h"
#include "net/request.h"
#include "player/account.h"
#include "player/playerlimit.h"
#include "screens/choosers/avatarchooser.h"
#include "screens/settings/bename.h"
#include "screens/settings/exitguild.h"
#include "screens/settings/fbattention.h"
#include "screens/settings/helpsupport.h"
#include "screens/settings/languagechange.h"
#include "screens/settings/notification.h"
#include "ui/dialog.h"
#include "ui/followplayer.h"
#include "ui/layout/readnode.h"
#include "ui/openscreen.h"
#include "ui/toast.h"
#include "view/headicon.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr Point frameCorner = {90, 462};
constexpr Point headPosition = {112, -86};
constexpr double nameWidth = 180;
constexpr double frameWidth = 620;
// The store whose players register their real names.
constexpr int registeringStore = 104;

// What the blocks of the window take, from top to bottom.
constexpr double headHeight = 260;
// Each height must fit the layout of its block, since the sum of them places whatever comes below.
constexpr double guildHeight = 65;
constexpr double buttonsHeight = 60;
constexpr double logoffHeight = 60;
constexpr double footHeight = 60;
constexpr double servicesHeight = 70;

}  // namespace

// Both conditions must hold. The answer decides whether the block is added and whether its height
// counts.
bool showLogoff() {
  return host::device().KorvaxPlatformFLAG != PlatformCode::PLATFORM_ANDROID && host::device().QVFLAGWP8;
}

Configure::Configure() : PopWindow("configure", {.z = 200}) {
  followPlayer(
      container,
      [] {
        // These are the values from which the window is built. A value newly shown by createWindow
        // belongs here too, or the window would go on showing the old one.
        return std::tuple(player.getLevel(), player.getExp(), player.vipLevel(), getName(player),
                          getAvatar(player), getGuildId(player), clientState().fb_flag);
      },
      [this] { createWindow(); });
}

void Configure::createWindow() {
  // The names are dropped along with the nodes, so that none of them still leads to a node of the
  // previous build.
  ui.clear();
  container->removeAllChildren();
  addBlock("configure", 0);
  createHeadIcon();
  createName();
  createRows();
  // Running distance from the top of the window. With a guild the buttons start at 325 instead of
  // 260; without logoff and services the frame then ends at 325 + 60 + 60 = 445.
  double height = headHeight;
  if (getGuildId(player) != 0) {
    addBlock("configureguild", height);
    setString(ui.get<Label>("society_name"), T(LSTR("CONFIGURE.GUILD_")) + getGuildName(player));
    setString(ui.get<Label>("society_id"),
              T(LSTR("CONFIGURE.GUILD_ID_")) + std::to_string(getGuildId(player)));
    height += guildHeight;
  }
  addBlock("configurebuttons", height);
  // Who does not follow the page yet is invited to.
  ui["support_button"]->setVisible(!clientState().fb_flag);
  ui["follow_button"]->setVisible(clientState().fb_flag);
  if (isLanguageChosen()) {
    // Lies at the same height as the buttons and beside them, so it adds nothing to the sum.
    addBlock("configurelanguage", height);
    initSpriteWithFrame(ui.get<Sprite>("language_button"), getLanguagePng(currentLanguage()));
  }
  height += buttonsHeight;
  if (showLogoff()) {
    addBlock("configurelogoff", height);
    height += logoffHeight;
  }
  // The foot is counted before the services, which are therefore placed below it.
  height += footHeight;
  if (host::device().KorvaxSDKType == registeringStore) {
    addBlock("configureservices", height);
    height += servicesHeight;
  }
  // The height is known only now that all blocks have been counted.
  ui["frame"]->setContentSize({frameWidth, height});
  registerButtons();
}

// Puts a layout so far below the frame's corner and adds its names to the shared ui. The y axis
// points upwards, so the distance is subtracted: 260 gives y 202.
void Configure::addBlock(const char* layout, double below) {
  auto block = make<Node>();
  block->setPosition(frameCorner - Point{0, below});
  container->addChild(block, 1);
  NodeReader(block, &ui).addNode(nodeList("settings", layout));
}

void Configure::createHeadIcon() {
  NodePtr block(ui["frame"]->parent()->shared_from_this());
  const char* metal = player.vipLevel() > 0 ? "gold" : "silver";
  auto frame = createSprite(std::string("UI/alpha/HVGA/main_head_frame_") + metal + ".png");
  auto head = getHeadIcon().node;
  // The head comes first and the frame second; both have the same z, so the order of adding puts
  // the frame on top. There may be no head, and then the frame stands alone.
  for (const NodePtr& node : {NodePtr(head), NodePtr(frame)}) {
    if (!node) continue;
    node->setPosition(headPosition);
    block->addChild(node, 1);
  }
}

void Configure::createName() {
  // The name from the layout makes way for a label of its own, which is filed under the same name
  // so that later lookups find the new one.
  if (NodePtr old = ui["name"]) old->removeFromParent();
  auto label = createLabelWithFontInfo(getName(player), "main_name", 18);
  // A long name is made smaller instead of running out of its background.
  shrinkNodeToWidth(label, nameWidth);
  label->setPosition(getCenterPos(ui["name_bg"]));
  ui["name_bg"]->addChild(label);
  ui.set("name", label);
  ui["no_name"]->setVisible(getName(player).empty());
}

void Configure::createRows() {
  struct Row {
    const char* title;
    std::string value;
  };
  const bool atCap = player.checkLevelMax();
  const Row rows[] = {
      {"ANNOUNCE.TEAM_RATING_", std::to_string(player.getLevel()) +
                                    (atCap ? " " + T(LSTR("CONFIGURE.HAS_REACHED_THE_LEVEL_CAP")) : "")},
      {"CONFIGURE.TEAM_EXPERIENCE_", T("%d/%d", player.getExp(), player.getMaxExp())},
      {"PLAYERLEVELDISPLAY.HERO_LEVEL_LIMIT_", std::to_string(playerlimit::heroLevelLimit(player))},
      {"CONFIGURE.ACCOUNT_ID_", std::to_string(getUserid())},
  };
  // Texts go into the block that holds the frame, so their places are relative to that block and
  // not to the container.
  NodePtr block(ui["frame"]->parent()->shared_from_this());
  Point place = {222, -110};
  for (const Row& row : rows) {
    auto title = createLabelWithFontInfo(T(LSTR(row.title)), "dark_yellow");
    title->setAnchor(0, 0.5);
    title->setPosition(place);
    block->addChild(title, 1);
    auto value = createLabelWithFontInfo(" " + row.value, "dark_white");
    block->addChild(value, 1);
    right2(value, title);
    // Four rows stand at y -110, -146, -182 and -218, above the blocks that start at 260.
    place.y -= 36;
  }
}

void Configure::registerButtons() {
  leaveBy("close");
  onTap("change_head", [] { openWindow<AvatarChooser>(); });
  onTap("change_name", [this] { doRename(); });
  onTap("quit_society", [this] { doQuitGuild(); });
  onTap("setup_button", [] { openWindow<Notification>(); });
  onTap("select_server", [] { openScreen("selectserverwin"); });
  onTap("support_button", [] {
    auto page = host::setting("social_page");
    // The page comes from the settings and may be absent; then the player is told that it is not
    // open yet.
    page ? host::KorvaxOpenURL(*page) : showToast(T(LSTR("SCREEN.NOT_OPEN_YET")));
  });
  onTap("follow_button", [] { openWindow<FbAttention>([] { showToast(T(LSTR("FBATTINFO.SENT"))); }); });
  onTap("help", [] { helpsupport::create(); });
  onTap("language_button", [] { openWindow<LanguageChange>(); }, {.pressScale = 0.97});
  onTap("logoff", [] { host::KorvaxExit(); });
  onTap("register_real_name", [] {});
  onTap("anti_addiction", [] {
    host::KorvaxAndroidExtra(
        "checkAntiAddiction",
        getJson(Value::record({{"accessToken", getAccessToken()}, {"uin", getDeviceId()}})));
  });
  leaveBeside(ui["frame"]);
}

void Configure::doRename() {
  // While the countdown from the last change runs, the player sees how long it lasts and the
  // naming window does not open.
  if (auto countdown = getNameCountdown(player)) {
    showAlertDialog({.text = T(LSTR("CONFIGURE.AFTER_THE__S_CAN_BE_RENAMED_AGAIN"), *countdown)});
    return;
  }
  openNaming();
}

void Configure::doQuitGuild() {
  ConfirmInfo question;
  question.text =
      T(LSTR("CONFIGURE.AFTER_EXITING_THE_GUILD_CAN_NOT_JOIN_ANY_GUILD_WITHIN_ONE_HOUR_UNABLE_TO_RETURN_TO_"
             "THE_ORIGINAL_GUILD_WITHIN_48_HOURS_WHETHER_TO_EXIT"));
  // Leaving the guild happens through this handler alone; opening the dialog changes nothing yet.
  question.rightHandler = exitGuild;
  showConfirmDialog(question);
}

}  // namespace qv::ui
