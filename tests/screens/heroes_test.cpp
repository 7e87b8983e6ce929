/*
 * Opens the hero, crafting and task windows with long texts, each inside a callable handed to
 * check, to see whether the words have room. Heroes and items are picked by the length of their
 * names where that matters. Player data such as tasks and daily jobs is added before the window
 * that shows it is opened.
 */
#include "core/localstring.h"
#include "core/text.h"
#include "screens/heroes/eatexplist.h"
#include "screens/heroes/herodetail.h"
#include "screens/heroes/heropackage.h"
#include "screens/heroes/popherotask.h"
#include "screens/heroes/splitwindow.h"
#include "screens/heroes/stonedetail.h"
#include "screens/items/craftpanel.h"
#include "screens/items/equipstrengthen.h"
#include "screens/roomforwords.h"
#include "screens/tasks/taskwindows.h"
#include "support/touches.h"
#include "tables/units.h"

namespace qv::ui {
namespace {

// Whose name is longest in the present language.
HeroPtr longestHero() {
  // Length is measured in bytes of the translated name. Of equal names the first one met stays,
  // and a player without heroes gives a null pointer.
  HeroPtr found;
  size_t most = 0;
  for (const auto& [tid, hero] : player.heroes) {
    const std::string name = T(LSTR(unitProfile(tid)->displayName));
    if (name.size() > most) {
      most = name.size();
      found = hero;
    }
  }
  return found;
}

TEST_F(RoomForWords, Roster) {
  check([] {
    pushScene(std::make_shared<HeroPackage>());
    settle(1);
  });
}
TEST_F(RoomForWords, HeroPage) {
  for (const char* mode : {"", "att", "card", "skill", "equip"}) {
    check([mode] {
      openHeroDetail({.hero = longestHero(), .openMode = mode});
      settle(1);
    });
  }
}
TEST_F(RoomForWords, ForeignHero) {
  check([] {
    // An owner is passed along with the hero, which makes the page that of another player. The
    // name is twenty characters long, spaces included.
    openHeroDetail({.hero = player.getHero(4), .owner = HeroOwner{80, "A Name Of Twenty Let", 3}});
  });
}
TEST_F(RoomForWords, SoulStones) {
  check([] { openStoneDetail(4); });
}
TEST_F(RoomForWords, Potions) {
  check([] { openEatExpList(290); });
}
TEST_F(RoomForWords, HeroSplit) {
  check([] {
    openHeroSplit();
    // The confirmation is opened on top of the split window, and its callback does nothing, so no
    // hero is split.
    openWindow<SplitConfirm>(longestHero()->tid(), [] {});
  });
}
TEST_F(RoomForWords, Awakening) {
  check([] { openHeroTask(longestHero()->tid()); });
}
TEST_F(RoomForWords, Crafting) {
  // The longest name in the equip table is tried beside two fixed items, and the panel is tapped
  // once more after it has settled.
  for (int item : {longestOf("equip", "Name"), 181, 203}) {
    check([item] {
      auto panel = openCraftPanel({.item = item, .slot = CraftSlot{player.getHero(1), 1}});
      settle();
      tapScreen(398, 95);
      settle(1);
    });
  }
}
TEST_F(RoomForWords, Enchanter) {
  check([] { pushScene(std::make_shared<EquipStrengthen>()); });
}
TEST_F(RoomForWords, Tasks) {
  check([] {
    for (const DataRow* row : getDataTable("Task")->rows()) {
      // Several task lines may have a task with id 2. Each such row becomes a running task of its
      // own line, which fills the window with one entry per line.
      if (row->integer("Task ID") == 2)
        player.record()["_task"].add(
            Value::record({{"_line", row->integer("Task Line")}, {"_id", 2}, {"_status", "working"}}));
    }
    openWindow<TaskWindow>(nullptr);
    settle(1);
  });
}
TEST_F(RoomForWords, DailyJobs) {
  check([] {
    // Ids 1 to 29 are put into the player's record before the window opens.
    for (int job = 1; job < 30; ++job) player.record()["_dailyjob"].add(Value::record({{"_id", job}}));
    openWindow<DailyTaskWindow>(nullptr);
    settle(1);
  });
}

}  // namespace
}  // namespace qv::ui
