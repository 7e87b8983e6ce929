/*
 * Checks that the guide leaves free what she is talking about, whatever the shape of the window.
 * The step's name is looked up in a fixed table of node names, and the current scene is then laid
 * out in one window shape after another. In each shape the guide is searched for in the scene tree
 * and asked how much of each named place, and of each fighter in a battle, she hides. Callers must
 * already have the step on the screen, since nothing here opens it. The frame size is shared by
 * the whole engine, so it is put back at the end.
 */
#include "assistant.h"

#include <gtest/gtest.h>

#include <map>
#include <memory>
#include <vector>

#include "engine/director.h"
#include "road.h"
#include "screens/battle/battlescene.h"
#include "screens/tutorial/stepdialog.h"
#include "support/windowshapes.h"
#include "view/app.h"

namespace qv {

namespace {

// Searches depth first and returns the first dialog met, or null if the tree holds none. The node
// itself must not be null.
std::shared_ptr<tutorial::StepDialog> findAssistant(const NodePtr& node) {
  if (auto found = std::dynamic_pointer_cast<tutorial::StepDialog>(node)) return found;
  for (const NodePtr& child : node->children()) {
    if (auto found = findAssistant(child)) return found;
  }
  return nullptr;
}

// What the words of each step are about, beside its target.
const std::vector<std::string>& subjects(const std::string& step) {
  static const std::vector<std::string> slots = {"slot1", "slot2", "slot3",   "slot4",  "slot5",
                                                 "slot6", "name",  "artname", "upgrade"};
  static const std::vector<std::string> found = {"ok", "tavern", "reward_label"};
  static const std::vector<std::string> menu = {"map_title", "money_bg", "rmb_bg", "down"};
  static const std::map<std::string, std::vector<std::string>> all = {
      {"FTintoMain", {"tavern", "pve", "ranklist", "mailbox", "exercise"}},
      {"FTBronzeOpen", {"bronze_check", "ad"}},
      {"FTBronzeClose", found},
      {"FTGoldOpen", {"gold_check", "light"}},
      {"FTGoldClose", found},
      {"gotoSelectStage", {"pve"}},
      {"selectStage", {"stage1", "map_title"}},
      {"selectHero", {"hero1", "hero2", "hero3", "go"}},
      {"gotoBattle", {"hero1", "hero2", "hero3", "go"}},
      {"clickNextStage", {"info_bg", "loot1", "loot2", "loot3", "loot4"}},
      {"openShortcutToEquip", menu},
      {"SHopenShortcut", menu},
      {"SUopenShortcut", menu},
      {"gotoHeroDetailToEquip", {"tab_0", "tab_1", "tab_2", "tab_3"}},
      {"canEquipProp", slots},
      {"closeHeroDetail", slots},
      {"heroUpgrade", slots},
      {"SUclickSkillButton", slots},
      {"equipProp", {"action"}},
      {"SUclickLevelup", {"train1"}},
      {"SUcomplete", {"train1"}},
      {"aboutHandbook", {"title", "pages", "right_arrow"}},
      {"heroExpMax", {"info_bg", "next", "loot1", "loot2", "loot3"}}};
  // Static because a reference is returned: a step without an entry gets this empty list, which
  // must outlive the call.
  static const std::vector<std::string> none;
  const auto entry = all.find(step);
  return entry == all.end() ? none : entry->second;
}

// From their feet to their heads.
std::vector<Rect> fighters() {
  constexpr double width = 50, height = 80;
  std::vector<Rect> places;
  const auto scene = std::dynamic_pointer_cast<ui::BattleScene>(getCurrentScene());
  // Outside a battle the list stays empty, and the loop over the fighters then checks nothing.
  if (!scene) return places;
  for (const battle::Unit* unit : scene->simulation().unit_list) {
    const Point feet = ui::toViewPosition(unit->position);
    // The position is the middle of the feet, so feet at (100, 60) give a box from 75 to 125
    // across and from 60 to 140 upwards.
    places.push_back({feet.x - width / 2, feet.y, width, height});
  }
  return places;
}

}  // namespace

void expectAssistantAside(const std::string& step) {
  SCOPED_TRACE(step);
  constexpr double slight = 0.15;  // a rim that nobody misses
  std::vector<std::string> names = subjects(step);
  names.push_back("pointer");
  const Size usual = engine::director().frameSize();
  for (const Size& window : ui::shapes::windows) {
    engine::director().setFrameSize(window);
    // A step of no time lets the scene follow the new size without moving the game on.
    engine::director().step(0);
    const auto assistant = findAssistant(engine::director().topScene());
    // Leaves the loop but not the function, so that the usual size is still restored below.
    if (!assistant) break;
    SCOPED_TRACE(engine::textOf(window));
    for (const std::string& name : names) {
      const auto place = Road::find(name);
      // A name that is not on the screen passes, because the table may list more than one screen
      // shows.
      EXPECT_FALSE(place && assistant->hiddenShare(*place) > slight)
          << "the guide hides " << name << " while she speaks";
    }
    for (const Rect& place : fighters())
      EXPECT_LT(assistant->hiddenShare(place), slight) << "the guide hides a fighter";
  }
  engine::director().setFrameSize(usual);
  engine::director().step(0);
}

}  // namespace qv
