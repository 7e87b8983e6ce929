/*
 * Turns a row of the letter table and the parameters sent with it into nodes. create fetches the
 * text, split cuts it into lines of items, and getBody makes a label of each plain item and hands
 * the others to getWidget, which finds the parameter and calls the maker for that widget. A maker
 * may answer null, and the piece is then left out of its line. Buttons are also collected in the
 * Body, so that the caller can react to them.
 */
#include "screens/mail/mailutil.h"

#include <algorithm>
#include <charconv>
#include <map>

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/stringutil.h"
#include "core/writing.h"
#include "host/log.h"
#include "tables/items.h"
#include "tables/units.h"
#include "ui/textbutton.h"
#include "ui/widget/heroicon.h"
#include "ui/widget/itemicon.h"
#include "view/headicon.h"
#include "view/placement.h"

namespace qv::ui::mailutil {

namespace {

constexpr double fontSize = 16, lineGap = 5, iconWidth = 30, heroWidth = 50;
constexpr Color3 ink{67, 59, 56}, inkOfValues{146, 91, 51};
constexpr int longestValue = 60;
constexpr Size buttonSize{117, 40};

NodePtr label(const std::string& text, Color3 color) {
  const auto words = createttf(text, fontSize);
  setLabelColor(words, color);
  return words;
}

// Text that does not begin with a number gives 0, so callers that look something up must cope with
// that id.
int numberOf(const Message& param) {
  return static_cast<int>(std::strtol(param["_value"].text().c_str(), nullptr, 10));
}

NodePtr text(const Message& param) {
  return label(stringutil::oneLine(param["_value"].text(), longestValue), inkOfValues);
}

// Only plain digits are grouped. An empty value, "-5" or "1.5" is shown as it came.
NodePtr number(const Message& param, Body&) {
  const std::string value = param["_value"].text();
  const bool isWhole = !value.empty() && value.find_first_not_of("0123456789") == std::string::npos;
  return isWhole ? label(formatNumWithComma(numberOf(param)), inkOfValues) : text(param);
}

// Names of heroes and whatever else has a text of its own are shown in the reader's language.
NodePtr string(const Message& param, Body&) {
  const std::string type = param["_type"].text();
  // The value means something else for each type: a text key here, the number of a unit for
  // "hero_name", and otherwise the words themselves.
  if (type == "text_key") return label(LSTR(param["_value"].text()), inkOfValues);
  if (type != "hero_name") return text(param);
  const auto hero = unitProfile(numberOf(param));
  return hero ? label(LSTR(hero->displayName), inkOfValues) : nullptr;
}

NodePtr currency(const std::string& type) {
  static const std::map<std::string, std::string> pictures = {{"gold", "goldicon_small"},
                                                              {"diamond", "shop_token_icon"},
                                                              {"arenapoint", "money_arenatoken_big"},
                                                              {"crusadepoint", "money_dragonscale_big"},
                                                              {"guildpoint", "money_guildtoken_big"}};
  const auto found = pictures.find(type);
  // An unknown currency leaves a gap in the line instead of failing, unlike the lookup in
  // mailcontent.cpp.
  return found == pictures.end() ? nullptr : createSprite("UI/alpha/HVGA/" + found->second + ".png");
}

NodePtr icon(const Message& param, Body&) {
  const std::string type = param["_type"].text();
  // For "money" the value is a name, so this number is not used there.
  const int id = numberOf(param);
  NodePtr picture;
  if (type == "money") picture = currency(param["_value"].text());
  if (type == "item" && itemProfile(id)) picture = readequip::createIcon(id);
  if (type == "mine") picture = getProduceIcon(id);
  // Returns early because a hero is drawn 50 wide and must not be scaled to the 30 of the other
  // icons.
  if (type == "self_hero" && isHeroId(id) && unitProfile(id)) {
    return readhero::createIconByID(id, {.len = heroWidth, .state = ""});
  }
  if (picture) scaleNodeByWidth(picture, iconWidth);
  return picture;
}

NodePtr head(const Message& param, Body&) {
  // Numbers below 1 become 1. The VIP flag is taken from the player who reads, not from the
  // parameter.
  return getHeroIconByID({.id = std::max(numberOf(param), 1), .vip = player.vipLevel() > 0}).node;
}

// It stands in a place of its own, which the line moves.
NodePtr historyButton(const Message&, Body& body) {
  auto place = make<Node>();
  place->setContentSize(buttonSize);
  const Point middle{buttonSize.width / 2, buttonSize.height / 2};
  body.buttons.push_back(addTextButton(place, LSTR("MAP.VIEW_DETAILS"), middle, buttonSize));
  return place;
}

using Maker = NodePtr (*)(const Message& param, Body& body);
// split asks this table what counts as a widget, and getWidget calls the maker from it. A name
// added here is thus known to both, and a text piece spelled like it is no longer shown as text.
const std::map<std::string, Maker>& initHandler() {
  static const std::map<std::string, Maker> makers = {{"v_number", number},
                                                      {"v_string", string},
                                                      {"v_icon", icon},
                                                      {"v_self_hero_avatar", head},
                                                      {"v_button_excavate_history", historyButton}};
  return makers;
}

NodePtr getWidget(const Item& item, const std::vector<Message>& params, Body& body) {
  int index = 0;
  const char* end = item.text.data() + item.text.size();
  // The whole piece has to be a number: "2" passes, "2 " does not. Empty text needs its own test,
  // because from_chars then stops at the end as well.
  if (std::from_chars(item.text.data(), end, index).ptr != end || item.text.empty()) return nullptr;
  // Parameters are found by their own "_idx", not by their place in the list. Even the history
  // button, which reads nothing from its parameter, needs one that matches.
  const auto param = std::find_if(params.begin(), params.end(),
                                  [&](const Message& each) { return each["_idx"].integer() == index; });
  // `at` cannot miss here, since split names a widget only after finding it in the same table.
  return param == params.end() ? nullptr : initHandler().at(item.widget)(*param, body);
}

}  // namespace

std::optional<MailText> getMailText(int id) {
  const auto table = getDataTable("Maillist");
  const DataRow* row = table->row(id);
  if (row) return MailText{LSTR(row->text("Title")), LSTR(row->text("Sender"))};
  host::KorvaxLog("mail: no letter " + std::to_string(id));
  return std::nullopt;
}

// The sample in the header gives three lines: "You held " with widget v_string of 2, then "until
// it was captured by", then v_string of 3.
std::vector<Line> split(const std::string& body) {
  std::vector<std::string> tokens;
  for (size_t from = 0; from <= body.size();) {
    const size_t to = std::min(body.find('#', from), body.size());
    // Empty pieces are dropped, so "##" separates just as "#" does, and an index stands directly
    // before its widget.
    if (to > from) tokens.push_back(body.substr(from, to - from));
    from = to + 1;
  }
  // There is a line from the start, so back() is valid even for an empty body.
  std::vector<Line> lines(1);
  for (size_t i = 0; i < tokens.size(); ++i) {
    const auto isWidget = [&](size_t place) {
      return place < tokens.size() && initHandler().contains(tokens[place]);
    };
    if (tokens[i] == "br") {
      lines.emplace_back();
    } else if (isWidget(i)) {
      lines.back().push_back({i > 0 ? tokens[i - 1] : "", tokens[i]});
    } else if (!isWidget(i + 1)) {
      // A piece right before a widget is its index and not text; the widget picks it up in the
      // next round.
      lines.back().push_back({tokens[i], ""});
    }
  }
  return lines;
}

Body getBody(const std::string& text, const std::vector<Message>& params, double width) {
  Body body;
  std::vector<Placed> rows;
  for (const Line& line : split(text)) {
    std::vector<Placed> nodes;
    for (const Item& item : line) {
      const NodePtr node = item.widget.empty() ? label(item.text, ink) : getWidget(item, params, body);
      if (node) nodes.push_back({node});
    }
    // A line in which nothing could be drawn takes no height, so two "br" in a row do not make a
    // blank line. The gap comes only between rows that are drawn.
    if (!nodes.empty()) {
      rows.push_back({horizontalArrange(nodes, {.max_width = width}), rows.empty() ? 0 : lineGap});
    }
  }
  body.node = verticalArrange(rows);
  return body;
}

Body create(int id, const std::vector<Message>& params, double width) {
  const auto table = getDataTable("Maillist");
  const DataRow* row = table->row(id);
  return row ? getBody(LSTR(row->text("Content")), params, width) : Body{};
}

}  // namespace qv::ui::mailutil
