/*
 * Shows what a raid can yield and what a fight has brought, in three windows that show() fills
 * once open() has made the panel. SpecialReward fits its frame to the row of icons and keeps the
 * item ids in the same order, so that a pressed place leads to its card. SpecialLoots and
 * HistoryRank join their rewards into one rich text, which replaces the text of an earlier call.
 */
#include "screens/raids/loots.h"

#include "core/localstring.h"
#include "core/text.h"
#include "core/writing.h"
#include "tables/stages.h"
#include "ui/widget/itemicon.h"
#include "ui/widget/rewardcard.h"
#include "ui/widget/richtext.h"
#include "view/headicon.h"
#include "view/placement.h"

namespace qv::ui::raidwindows {

// --- before ---

void SpecialReward::open() {
  logic.leaveBy("close", [this] { close(); });
  logic.on("showDetail", [this](int place) { showDetail(place); });
  logic.on("hideDetail", [this](int) { hideDetail(); });
  OpenPanel::open("raids", "specialReward");
}

// The icons must be set before the width is read, since frame, button and labels all follow from
// it. A row 200 wide gives a frame of 238, the close button at x = 225 and labels centred at 119.
void SpecialReward::show(int raid) {
  constexpr double margins = 38, closeX = 25, closeY = 130;
  if (!panel) return;
  hideDetail();
  items.clear();
  std::string icons;
  const auto profile = raidProfile(raid);
  for (const int item : profile->specialLoots) {
    // Ids of 0 or less are skipped in the icons and in `items` alike, so places count what is
    // seen: from 101, 0, 205 the second place is 205.
    if (item <= 0) continue;
    items.push_back(item);
    icons += fillPatterns("<item|%d|0.6>", {item});
  }
  const auto row = panel->control<RichText>("selectInfo");
  row->setString(icons);
  const double width = row->getSize().width;
  const auto frame = panel->node("bg");
  frame->setContentSize({width + margins, frame->contentSize().height});
  panel->control<Button>("close")->setPosition({width + closeX, closeY});
  setString(panel->get<Label>("name"), LSTR(profile->name));
  for (const char* line : {"name", "caption"}) {
    const auto label = panel->node(line);
    // The scale goes back to 1 first, or a label shrunk for an earlier raid would be measured in
    // its shrunken state.
    label->setScale(1);
    shrinkNodeToWidth(label, width);
    label->setPosition((width + margins) / 2, label->position().y);
  }
}

// Places count from 1. The former card goes first, so at most one is open, and a place beyond the
// items just closes it.
void SpecialReward::showDetail(int place) {
  hideDetail();
  if (place < 1 || place > static_cast<int>(items.size())) return;
  const auto shown = readequip::getDetailCard(items[static_cast<size_t>(place) - 1]);
  readequip::showCardAbove(shown, panel->node("detail" + std::to_string(place)),
                           panel->layer("mainLayer").mainLayer, 20);
  // The window holds the card weakly: once the card is gone by another way, hideDetail() finds
  // nothing and does nothing.
  card = shown;
}

void SpecialReward::hideDetail() {
  if (const auto shown = card.lock()) shown->removeFromParent();
}

// --- after ---

void SpecialLoots::open() {
  logic.leaveBy("conform", [this] { close(); });
  OpenPanel::open("raids", "specialLoot");
}

void SpecialLoots::show(const Value& loots) {
  if (!panel) return;
  std::string icons;
  for (const Value::Entry& entry : loots.entries())
    icons += fillPatterns("<item|%d|0.8|%d>", {entry.key, entry.value});
  panel->control<RichText>("rewards")->setString(icons);
}

void HistoryRank::open() {
  logic.leaveBy("close", [this] { close(); });
  OpenPanel::open("raids", "historyRank");
}

void HistoryRank::show(const Message& record) {
  constexpr double headLength = 70;
  if (!panel) return;
  // A missing field hides its caption and empties its label, so no number from an earlier record
  // stays behind.
  const auto write = [&](const char* caption, const char* label, FieldName field) {
    panel->node(caption)->setVisible(record.has(field));
    setString(panel->get<Label>(label), record.has(field) ? formatNumWithComma(record[field].number()) : "");
  };
  write("oldCaption", "oldDamage", "_old_damage");
  write("newCaption", "newDamage", "_new_damage");
  const auto place = panel->node("summary");
  place->removeAllChildren();
  if (const auto head = getTeamHead({.length = headLength})) place->addChild(head);
  std::string reward;
  // Amounts of 0 or less add nothing, so the line shows just what was really won.
  const auto add = [&](FieldName field, const char* picture) {
    if (record[field].integer() > 0)
      reward += fillSentence("<sprite|UI/alpha/HVGA/%s.png|0.8><text|pressButton| %d   >",
                             {picture, record[field].integer()});
  };
  add("_guildpoint", "money_guildtoken_small");
  add("_diamond", "rmbicon");
  panel->control<RichText>("reward")->setString(reward);
}

}  // namespace qv::ui::raidwindows
