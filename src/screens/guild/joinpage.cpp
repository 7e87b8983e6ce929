/*
 * Lets a player without a guild pick one from the server's list, look one up by number, or found
 * one for a price. showList stores the price, fills the list and opens the first tab; the
 * PanelLogic table then leads button presses to the handlers. Joining and founding meet in
 * askToEnter, which charges the player, enters him in the guild and hands the scene a guild_query
 * built from the reply. The price lies in the player's remembered data, so the label and the
 * payment read the same number.
 */
#include "screens/guild/joinpage.h"

#include <charconv>
#include <optional>

#include "core/dirtyword.h"
#include "core/localstring.h"
#include "core/stringutil.h"
#include "core/text.h"
#include "core/time.h"
#include "core/writing.h"
#include "player/guilds.h"
#include "screens/guild/guildlooks.h"
#include "screens/guild/guildscene.h"
#include "ui/controllers/editbox.h"
#include "ui/payment.h"
#include "ui/toast.h"
#include "ui/widget/richtext.h"
#include "view/placement.h"

namespace qv::ui::guild {

namespace {

// What a guild costs. The server names the price with its list, and it stays until the next one.
struct Founding {
  // Stands until a list brings _create_cost; a list without that field leaves the former price in
  // place.
  int cost = 500;
};
// Gives a reference, because showList writes the new price through it.
int& createGuildCost() {
  return player.remembered<Founding>().cost;
}

constexpr double longestTitle = 374;  // with the number of members

// The whole text has to be a number: "12a" stops at the a, short of the end, and gives nullopt. So
// do an empty text, a leading space and a number too big for 64 bits.
std::optional<std::int64_t> numberOf(const std::string& text) {
  std::int64_t number = 0;
  const auto end = text.data() + text.size();
  const auto result = std::from_chars(text.data(), end, number);
  return result.ec == std::errc() && result.ptr == end ? std::optional(number) : std::nullopt;
}

// Why the player has to wait before he can join; nullptr for a reason that nobody knows.
const char* waitText(const std::string& reason) {
  // These are keys of texts, not the texts themselves. OnJoinListClick stays silent on nullptr.
  if (reason == "join_guild_cd") return "guildconfig.2.0.0.012";
  if (reason == "join_same_guild_cd") return "guildconfig.2.0.0.013";
  if (reason == "join_guild_week_cd") return "guildconfig.2.0.0.014";
  return nullptr;
}

// Fills a row for both the join list and the search result. The name is escaped because it goes
// into a markup text, where its own characters could be read as markup. The id travels in the
// row's record, from which OnJoinListClick takes it.
void addGuild(ListView& list, const Message& guild) {
  const auto type = guilds::joinTypeOf(guild["_join_type"].text());
  list.addItem(
      {guildCrest(guild["_avatar"].int32()),
       T(LSTR("GUILD.TEXT_GUILD_JOIN_LIST_GUILDNAME__STEXT_GUILD_CREATE_WORDS_YELLOW___PLAYER"),
         escapeMarkup(stringutil::foreignName(guild["_name"].text())), guild["_member_cnt"].integer()),
       guilds::sloganOf(guild), T(LSTR("GUILD.CLAN_LEVEL_NEEDS__D"), guild["_join_limit"].integer()),
       joinTypeCaption(type)},
      Value::record({{"id", guild["_id"].integer()}}), [](ListRow& row) {
        shrinkNodeToWidth(row.controllers["info"], longestSlogan);
        const auto title = row.controllers.control<RichText>("name");
        // Shrinks a title that is too wide and leaves a shorter one at its size: a width of 500
        // gives 374 / 500 = 0.748, a width of 200 gives 1.
        title->node()->setScale(std::min(1.0, longestTitle / title->getSize().width));
      });
}

}  // namespace

// Ties a tab's button to its page, to its edit box if it has one, and to the x where the button's
// background goes.
struct JoinPage::Tab {
  const char *button, *page, *input;
  double x;
};
const JoinPage::Tab JoinPage::tabs[] = {{"joinGuild", "joinTab", "", 165},
                                        {"createGuild", "createTab", "createInput", 365},
                                        {"findGuild", "findTab", "input", 565}};

JoinPage::JoinPage(GuildScene& scene) : GuildTheme(scene) {
  build("guild", "JoinUIRes", logic());
  const NodeTable& ui = layer("joinLayer").ui;
  ui.control<EditBox>("createInput")->confirmBy(ui.control("create")->node());
  ui.control<EditBox>("input")->confirmBy(ui.control("find")->node());
}

PanelLogic JoinPage::logic() {
  PanelLogic logic;
  logic.on("joinGuildTab", [this](int) { selectTab("joinGuild"); });
  logic.on("findGuildTab", [this](int) { selectTab("findGuild"); });
  logic.on("createGuildTab", [this](int) {
    selectTab("createGuild");
    // Pressing this tab puts the icon back to 1, so one picked on an earlier visit is not kept.
    showIcon(1);
  });
  logic.leaveBy("closeGuildPanel", [this] { leaveScene(scene); });
  logic.on("changeIcon", [this](int) { scene.icons.choose([this](int icon) { showIcon(icon); }); });
  logic.on("createGuild", [this](int) { createGuild(); });
  logic.on("reqGuildById", [this](int) { reqGuildById(); });
  logic.onRow("OnJoinListClick", [this](ListRow& row, Point point, int) { OnJoinListClick(row, point); });
  return logic;
}

void JoinPage::showList(const Message& list) {
  // Has to come before selectTab below, which writes the price on its label.
  if (list.has("_create_cost")) createGuildCost() = list["_create_cost"].int32();
  const NodeTable& ui = layer("joinLayer").ui;
  const auto rows = ui.control<ListView>("guildListView");
  rows->clear();
  for (const Message& guild : list["_guilds"].records()) addGuild(*rows, guild);
  ui["noJoinGuild"]->setVisible(rows->isEmpty());
  selectTab("joinGuild");
  show("joinLayer");
}

// Goes through the whole table, so that choosing one tab also releases the buttons and hides the
// pages of the others. The price is drawn anew each time, as the player's diamonds may have
// changed since.
void JoinPage::selectTab(const char* button) {
  const NodeTable& ui = layer("joinLayer").ui;
  for (const Tab& tab : tabs) {
    // Compares the characters; two const char pointers would be compared by address.
    const bool chosen = std::string_view(tab.button) == button;
    const auto control = ui.control<Button>(tab.button);
    chosen ? control->press() : control->cancelPress();
    ui[tab.page]->setVisible(chosen);
    if (*tab.input) ui.control<EditBox>(tab.input)->setVisible(chosen);
    if (chosen) ui["buttonBg"]->setPosition(tab.x, ui["buttonBg"]->position().y);
  }
  const auto price = ui.get<Label>("createCost");
  setString(price, formatNumWithComma(createGuildCost()));
  // The colour is a hint and blocks nothing; the payment itself goes through askToPay in
  // createGuild.
  setLabelFontInfo(price, player.rmb() < createGuildCost() ? "dark_red" : "normalButton");
}

// Keeps the number as well as drawing it, since createGuild sends currentIcon.
void JoinPage::showIcon(int icon) {
  currentIcon = icon;
  setGuildIcon(layer("joinLayer").ui["guildIcon"], icon);
}

// --- joining ---

void JoinPage::askToEnter(FieldName part, const Value& fields,
                          const std::function<void(const Reply&)>& entered, int cost) {
  askGuild(part, fields,
           {.owner = lifetime,
            .apply =
                [cost](const Reply& reply) {
                  // Without _guild_info the player is in no guild yet, so nothing is charged and
                  // nothing entered.
                  if (!reply.record.has("_guild_info")) return;
                  player.subrmb(cost);
                  guilds::enter(player, reply.record["_guild_info"].record());
                },
            .handler =
                [this, entered](const Reply& reply) {
                  // Runs before the test below, so that a refusal or a pending application is also
                  // told.
                  entered(reply);
                  if (!reply.record.has("_guild_info")) return;
                  // Wraps the record as a guild_query, the form in which showGuild takes a guild.
                  Message query = downmsg("guild_query");
                  query["_info"] = reply.record["_guild_info"].record();
                  scene.showGuild(query);
                },
            .pays = cost > 0,
            .purpose = "enterGuild"});
}

void JoinPage::OnJoinListClick(const ListRow& row, Point point) {
  // The handler gets clicks from the whole row; those outside the join button do nothing.
  if (!containsPoint(row.controllers["join"], point)) return;
  askToEnter("_join", Value::record({{"_guild_id", row.extraData["id"]}}), [](const Reply& reply) {
    if (reply.result() == "join_enter") tell("GUILD.SUCCESSFULLY_JOINED_THE_GUILD");
    if (reply.result() == "join_wait") tell("GUILD.APPLICATION_IS_SUCCESSFUL_AWAITING_APPROVAL");
    // A refusal is explained when it carries both a waiting time and a reason that waitText knows.
    const char* text = waitText(reply.record["_fail_reason"].text());
    if (reply.result() == "join_fail" && reply.record.has("_cd_time") && text)
      showToast(T(LSTR(text), gethmsCString(reply.record["_cd_time"].integer())));
  });
}

void JoinPage::reqGuildById() {
  const auto id = numberOf(layer("joinLayer").ui.control<EditBox>("input")->getString());
  if (!id) return tell("GUILD.ENTER_THE_CORRECT_GUILD_ID");
  askGuild("_search", Value::record({{"_guild_id", *id}}),
           {.owner = lifetime, .handler = [this](const Reply& reply) { showSearchInfo(reply.record); }});
}

void JoinPage::showSearchInfo(const Message& found) {
  // Returns before the list is cleared, so the last guild found stays in it.
  if (!found.has("_guilds")) return tell("GUILD.NO_RESULT");
  const auto list = layer("joinLayer").ui.control<ListView>("findListView");
  list->clear();
  // Here _guilds is a single record, while showList reads a list of records under the same name.
  addGuild(*list, found["_guilds"].record());
}

// --- founding ---

void JoinPage::createGuild() {
  // The checks run from empty to too long to forbidden words, and the first that fails is the one
  // told. Payment is not asked for until they have passed.
  const std::string name = layer("joinLayer").ui.control<EditBox>("createInput")->getString();
  if (name.empty()) return tell("GUILD.GUILD_NAME_CAN_NOT_BE_EMPTY");
  if (stringutil::len(name) > guilds::longestName)
    return tell("GUILD.GUILD_NAME_CAN_NOT_EXCEED_10_CHARACTERS");
  if (dirtyword_check(name)) return tell("CHAT.CONTAINING_ILLEGAL_TERMS_PLEASE_REENTER");
  // The name is copied, since the payment is answered later; the icon is read from the page when
  // this runs. The cost passed in is the amount that askToEnter takes off.
  const auto found = [this, name](int cost) {
    askToEnter(
        "_create", Value::record({{"_name", name}, {"_avatar", currentIcon}}),
        [](const Reply& reply) {
          if (reply.success) tell("GUILD.CREATE_GUILD_SUCCESSFULLY");
        },
        cost);
  };
  askToPay({.price = [] { return std::optional(createGuildCost()); }, .pay = lifetime.guard(found)});
}

}  // namespace qv::ui::guild
