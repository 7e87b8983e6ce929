/*
 * Gives raid stages their looks and runs the panel below the map. `getRaidStageRes` and
 * `raidPanelText` work from their arguments alone and accept nullptr for a chapter without an open
 * raid. `RaidPanel::show` remembers the chapter, looks up its raid and fills the labels; the
 * buttons later turn that remembered chapter into a raid id for their requests.
 */
#include "screens/campaign/raidmap.h"

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"
#include "net/request.h"
#include "tables/stages.h"
#include "ui/followplayer.h"
#include "ui/layout/readnode.h"
#include "ui/openscreen.h"
#include "ui/toast.h"
#include "view/app.h"
#include "view/look.h"

namespace qv::ui {

namespace {

// Shows the two largest units that matter: 90000 seconds are 25 hours and read as 1 day 1 hour,
// 3700 as 1 hour 1 minute, 90 as 1 minute 30 seconds. This relies on `second2hms` letting the
// hours run past 24.
std::string timeText(std::int64_t seconds) {
  constexpr int day = 24;
  const ClockTime left = second2hms(seconds);
  if (left.h >= day) return T(LSTR("stageselect.1.10.1.006"), left.h / day, left.h % day);
  if (left.h > 0) return T(LSTR("stageselect.1.10.1.007"), left.h, left.m);
  return T(LSTR("stageselect.1.10.1.008"), left.m, left.s);
}

}  // namespace

MarkLook getRaidStageRes(const stageselectres::StageMark& mark, const raids::OpenRaid* raid) {
  if (!mark.isKey()) return {MarkState::locked, art + "stagecircle_elite.png", ""};
  // Raid stages are won in the order of their numbers. If the raid stands at 12, then 13 is
  // locked, 11 is passed, and 12 is current until its progress is full, when it counts as passed
  // too.
  if (!raid || mark.guildInstanceId > raid->stageId)
    return {MarkState::locked, stageselectres::keyStagePicture(mark.picture(), true), ""};
  const bool current = mark.guildInstanceId == raid->stageId && raid->RaidProgress != raids::wholePercent;
  return {current ? MarkState::current : MarkState::passed, stageselectres::keyStagePicture(mark.picture()),
          art + "key_stages/stage-passed.png"};
}

RaidPanelText raidPanelText(const raids::OpenRaid* raid, int entries, std::int64_t now) {
  if (!raid) return {T(LSTR("stageselect.1.10.1.003")), "", false};
  // A finished raid has no time left to show but keeps its buttons, so spoils and damage can still
  // be looked up.
  if (raid->RaidProgress == raids::wholePercent) return {T(LSTR("stageselect.1.10.1.004")), "", true};
  return {T(LSTR("stageselect.1.10.1.005"), raid->leftTime, entries),
          timeText(raids::secondsLeft(*raid, now)), true};
}

// Walks the table from id 1 until a profile with id 0 marks its end, so raid ids must run without
// gaps: those behind a gap would not be found.
int raidOfChapter(int chapter) {
  for (int id = 1; raidProfile(id)->id != 0; ++id) {
    if (raidProfile(id)->chapter == chapter) return id;
  }
  return 0;
}

RaidPanel::RaidPanel(BaseScene& scene, const NodePtr& parent) : scene(scene), root(make<Node>()) {
  parent->addChild(root, 3);
  NodeReader(root, &ui).addNode(nodeList("campaign", "raid"));
  followPlayer(root, [this] {
    // Chapter 0 means that `show` has not been called yet, so there is nothing to repaint when the
    // player's data changes.
    if (root->visible() && chapter != 0) show(MapMode::guild, chapter);
  });
  addButton("raid_reward", "_instance_drop",
            [](const Reply& reply) { openScreen("guildReward", reply.record.value()); });
  addButton("raid_damage", "_instance_damage", [](const Reply& reply) {
    // A reply without this field means there is no damage to list, and a toast takes the place of
    // the screen.
    if (!reply.record.has("_damages")) return showToast(T(LSTR("guild.1.10.052")));
    openScreen("guildDamage", reply.record.value());
  });
}

void RaidPanel::addButton(const char* name, FieldName part, std::function<void(const Reply&)> answered) {
  scene.onTap(ui, {name, -2}, lifetime.guard([this, part, answered = std::move(answered)] {
    // Looked up at the tap and not when the button is made, because `show` changes the chapter
    // while the buttons stay. A chapter without a raid sends nothing.
    const int raid = raidOfChapter(chapter);
    if (raid == 0) return;
    sendPart("guild", part, Value::record({{"_raid_id", raid}}),
             {.owner = lifetime, .handler = whileHere(answered)});
  }),
              {.pressScale = 0.95});
}

// Runs on each turn of the page and again when the player's data changes, so it sets the labels
// and the buttons anew each time.
void RaidPanel::show(MapMode mode, int chapterShown) {
  chapter = chapterShown;
  root->setVisible(mode == MapMode::guild);
  if (mode != MapMode::guild) return;
  const raids::OpenRaid* known = raids::getInstanceInfo(player, chapter);
  const RaidPanelText text = raidPanelText(known, raids::entriesInAll(player), getServerTime());
  setString(ui.get<Label>("raid_entries"), text.entries);
  setString(ui.get<Label>("raid_time"), text.time);
  for (const char* name : {"raid_reward", "raid_damage"}) ui[name]->setVisible(text.buttons);
}

}  // namespace qv::ui
