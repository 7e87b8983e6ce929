/*
 * Builds a scrolling list with a button for the sound and a switch for each entry of the reminders
 * table. createList makes the list and its content first, because createSwitch hangs texts and
 * pictures on that content and limits the buttons to the list's touch area. A tap changes the
 * stored state and then reads it back to choose the visible picture, so the window keeps no state
 * of its own. The times shown pass through reminderTime, which turns the server's hour into the
 * device's.
 */
#include "screens/settings/notification.h"

#include <cmath>
#include <optional>

#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"
#include "player/localnotify.h"
#include "ui/draglist.h"
#include "ui/layout/readnode.h"
#include "view/placement.h"
#include "view/sound.h"

namespace qv::ui {

namespace {

const std::string settingsArt = "UI/alpha/HVGA/configure/";

// An entry without an hour shows no time, and its text then stands in the middle of the row.
struct Reminder {
  int id;
  const char* text;
  std::optional<int> hour;
  int column, row;
};
// The ids must run from 1 in the order of the entries, because createSwitch finds an entry at
// index id - 1.
constexpr Reminder reminders[] = {
    {1, "PLAYERINFO.CLAIM_ENERGY", 12, 0, 0},
    {2, "PLAYERINFO.CLAIM_ENERGY", 18, 0, 1},
    {3, "PLAYERINFO.FULL_ENERGY_RECOVERY_NOTICE", std::nullopt, 0, 2},
    {4, "PLAYERINFO.STORE_REFRESH", 9, 1, 0},
    {5, "PLAYERINFO.CLAIM_ENERGY", 21, 1, 1},
    {6, "PLAYERINFO.SKILL_POINTS_BACK_FULL_NOTICE", std::nullopt, 1, 2},
    {7, "LOCALNOTIFY.ARENA_REWARD_PUSH_TITLE", std::nullopt, 0, 3},
};

// From the upper left corner of the list.
constexpr double settingsFirstRow = -132;
constexpr double rowHeight = 66;
constexpr double columnWidth = 260;
constexpr double listHeight = 400;

}  // namespace

std::string reminderTime(int hour, int deviceZone, int serverZone) {
  // The zones are in seconds, and a part of an hour is rounded up: hour 12 with a device at 19800
  // and a server at 28800 gives -2.5, then -2, so "10:00".
  hour += static_cast<int>(std::ceil((deviceZone - serverZone) / 3600.0));
  // One step of 24 is enough for zones less than a day apart: 21 plus 5 makes 26 and becomes
  // "2:00".
  if (hour >= 24) hour -= 24;
  if (hour < 0) hour += 24;
  return hour == 0 ? "00:00" : std::to_string(hour) + ":00";
}

Notification::Notification() : PopWindow("notification", {.z = 220, .zooms = false}) {
  editorui(nodeList("settings", "setup"), ui, container);
  createList();
  leaveBy("close", [this] { destroy({}, true); });
  leaveBeside(ui["frame"], [this] { destroy({}, true); });
}

void Notification::createList() {
  const Rect area = {140, 50, 520, 320};
  DragListInfo info;
  info.cliprect = area;
  info.message = false;
  draglist = DragList::create(info, container, 2);
  btRegisterHandler({.key = "list"}, [this, area](const Touch& touch, bool pressed) {
    // A touch belongs to the list if it begins inside the area; after that the pressed state
    // decides, so a drag may leave the area.
    const bool mine =
        touch.phase == TouchPhase::Began ? isPointInRect(area, touch.point, container) : pressed;
    if (mine) draglist->doListLayerTouch(touch);
    return mine;
  });
  auto content = make<Node>();
  // The content hangs from the upper left corner of the area, which is why the rows below it have
  // negative heights.
  content->setPosition(area.x, area.y + area.height);
  NodeReader(content, &ui).addNode(nodeList("settings", "setuplist"));
  draglist->addItem(content);
  // createSwitch looks the content up by this name, so it must be set before the loop.
  ui.set("content", content);
  for (const Reminder& reminder : reminders) createSwitch(reminder.id);
  draglist->initListHeight(listHeight);

  registerListButton("sound", [this] {
    turnSoundSwitch();
    refreshSound();
  });
  refreshSound();
}

void Notification::registerListButton(const std::string& name, std::function<void()> clickHandler,
                                      const std::vector<NodePtr>& otherFaces) {
  onTap(name, std::move(clickHandler),
        {.clickInterval = toggleInterval,
         .moreButtons = otherFaces,
         .cliprect = draglist->getTouchArea(),
         .mcpMode = true});
}

void Notification::createSwitch(int id) {
  const Reminder& reminder = reminders[id - 1];
  const auto content = ui["content"];
  // Reminder 5, in column 1 and row 1, stands at 260, -198.
  const Point place = {reminder.column * columnWidth, settingsFirstRow - reminder.row * rowHeight};
  auto text = createLabelWithFontInfo(T(LSTR(reminder.text)), "dark_yellow");
  shrinkNodeToWidth(text, 165);
  text->setAnchor(0, 0.5);
  // A text with a time below it moves up by 11 to make room.
  text->setPosition(place + Point{14, reminder.hour ? 11.0 : 0.0});
  content->addChild(text);
  if (reminder.hour) {
    auto time = createLabelWithFontInfo(
        reminderTime(*reminder.hour, getCurrentZoneDiff(), serverClock().serverTimeZone), "dark_white");
    time->setAnchor(0, 0.5);
    time->setPosition(place + Point{14, -12});
    content->addChild(time);
  }
  // The left entry of a row draws the line for both columns, halfway to the row above: for row 1
  // at -165. A row without a left entry would have no line.
  if (reminder.column == 0 && reminder.row > 0) {
    auto line = createSprite("UI/alpha/HVGA/dialog_line.png");
    line->setPosition(columnWidth, place.y + rowHeight / 2);
    fixNodeSize(line, {490, 2});
    content->addChild(line);
  }
  for (const char* state : {"open", "close"}) {
    const std::string name = std::string("switch_") + state;
    auto picture = createSprite(settingsArt + name + ".png");
    picture->setPosition(place + Point{214, 0});
    content->addChild(picture);
    ui.set(name + "_" + std::to_string(id), picture);
  }
  const auto turn = [this, id] {
    localnotify::setSwitch(player, id);
    refreshSwitch(id);
  };
  // Both faces lie in the same place and one of them is hidden, so one button takes the taps of
  // both.
  registerListButton("switch_open_" + std::to_string(id), turn, {ui["switch_close_" + std::to_string(id)]});
  refreshSwitch(id);
}

void Notification::refreshSwitch(int reminder) {
  const bool on = localnotify::getSwitch(reminder);
  ui["switch_open_" + std::to_string(reminder)]->setVisible(on);
  ui["switch_close_" + std::to_string(reminder)]->setVisible(!on);
}

void Notification::refreshSound() {
  ui["sound_on"]->setVisible(getSoundSwitch());
  ui["sound_off"]->setVisible(!getSoundSwitch());
}

}  // namespace qv::ui
