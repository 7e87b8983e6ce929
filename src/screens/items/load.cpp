/*
 * Registers the bag, fragment, handbook and strengthening screens by name, and listens for lost
 * items in order to tell the player of them in one message.
 */
#include <map>
#include <utility>

#include "core/localstring.h"
#include "core/memory.h"
#include "core/text.h"
#include "event/event.h"
#include "screens/items/equipstrengthen.h"
#include "screens/items/handbook.h"
#include "screens/items/package.h"
#include "tables/items.h"
#include "ui/news.h"
#include "ui/openscreen.h"
#include "ui/toast.h"

namespace qv::ui {

namespace {

void registerBag(const char* name, BagSide side) {
  registerScreen(name, [side](const Value& arguments) {
    auto bag = std::make_shared<Package>(side);
    // The caller chooses whether the bag takes the place of the current scene or goes on top of
    // it.
    arguments["replace"].flag() ? replaceScene(bag) : pushScene(bag);
  });
}

struct Losses {
  std::map<int, int> amounts;  // by item
};

// All of one answer together, after the window that shows what came.
void tellOfLoss(const EventArguments& lost) {
  // Losses of the same item add up: 3 and then 4 become 7.
  duringGame<Losses>().amounts[lost[0].integer()] += lost[1].integer();
  tellNews(News::opening, [] {
    std::string all;
    // Every loss queues its own news. The first to run empties the map and tells of everything
    // gathered; the rest find it empty and show no toast.
    for (const auto& [id, amount] : std::exchange(duringGame<Losses>().amounts, {})) {
      const auto item = itemProfile(id);
      all += (all.empty() ? "" : ", ") + (item ? LSTR(item->name) : "") + " x" + std::to_string(amount);
    }
    if (!all.empty()) showToast(T(LSTR("BAG.IS_FULL_AND_LOSES__S"), all), {.constant = 2});
    return nullptr;
  });
}

}  // namespace

void loadItems() {
  ListenEvent("itemsLost", tellOfLoss);
  registerBag("package", BagSide::items);
  registerBag("fragment", BagSide::fragments);
  registerScreen("handbook", [](const Value&) { pushScene(std::make_shared<Handbook>()); });
  registerScreen("equipstrengthen", [](const Value&) { pushScene(std::make_shared<EquipStrengthen>()); });
}

}  // namespace qv::ui
