#include "player/player.h"
#include "screens.h"
#include "screens/items/equipdetail.h"
#include "screens/items/handbook.h"
#include "screens/items/package.h"
#include "tables/items.h"
#include "ui/popwindow.h"

namespace bench {

// The bag of a player with every kind of item, while it fills and while it is scrolled; then what opens over
// it and from it.
void bag() {
  using namespace qv::ui;
  setUpAdvancedPlayer();
  int kinds = 0;
  for (int item = 101; item < 600; ++item) {
    auto profile = qv::itemProfile(item);
    if (!profile || profile->invisible || profile->category == qv::ItemCategory::FRAGMENT) continue;
    qv::player.addEquip(item, 20);
    ++kinds;
  }
  expectReached(kinds > 250, "a full bag");
  measureScreen("bag", 120, [] { return std::make_shared<Package>(BagSide::items); });

  auto scene = std::make_shared<Package>(BagSide::items);
  qv::pushScene(scene);
  for (int i = 0; i < 120; ++i) {
    scene->update(1.0 / 60);
    ::engine::director().step(1.0 / 60);
  }
  Scrolled scrolled{*scene, 500};
  measureFrames("bag.scroll", scrolled, 480);
  report("bag.detail.create", secondsOf([] { openEquipDetail(422); }) * 1000, "ms");
  expectReached(getPopWindow("equipdetail") != nullptr, "an item's window");
  ::engine::director().reset();
  measureScreen("bag.handbook", 120, [] { return std::make_shared<Handbook>(); });
}

}  // namespace bench
