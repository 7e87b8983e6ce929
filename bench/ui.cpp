/*
 * Measures what grows with the number of things on the screen: rows added to a long list,
 * scrolling through them, and making and drawing many icons. A few whole screens follow through
 * measureScreen. The scenes take turns on one shared director, so each part resets it before the
 * next begins.
 */
#include <algorithm>
#include <memory>

#include "bench.h"
#include "engine/director.h"
#include "engine/pixelrenderer.h"
#include "screens.h"
#include "screens/tools/banana.h"
#include "screens/tools/fontedit.h"
#include "screens/tools/gm.h"
#include "screens/tools/guestbook.h"
#include "screens/tools/itembrowser.h"
#include "ui/widget/heroicon.h"

namespace bench {

namespace {

// A screen full of hero icons, as in the roster and the handbook.
void heroIcons() {
  auto scene = std::make_shared<qv::ui::BaseScene>("icons");
  qv::pushScene(scene);
  const auto addAll = [&] {
    for (int id = 1; id <= 54; ++id) {
      auto icon = qv::readhero::createIcon({.id = id, .rank = id % 12 + 1, .level = id, .stars = id % 5 + 1});
      // Nine columns, filled row by row: icon 10 stands in column 1 of row 1, at 133, 114.
      icon->setPosition(45 + id % 9 * 88, 40 + id / 9 * 74);
      scene->scene->addChild(icon);
    }
  };
  report("ui.hero_icons_54_first", secondsOf(addAll) * 1000, "ms");
  // The scene is emptied so that the second round does the same work again. The gap between the
  // two numbers is what the first round alone had to pay.
  scene->scene->removeAllChildren();
  report("ui.hero_icons_54_again", secondsOf(addAll) * 1000, "ms");
  ::engine::PixelRenderer renderer(800, 480);
  ::engine::director().step(1.0 / 60);
  ::engine::director().draw(renderer);
  // One frame is finished before the clock starts. The measured draw then covers the director's
  // part alone, without drawAll().
  renderer.drawAll();
  report("ui.draw_54_hero_icons", secondsOf([&] { ::engine::director().draw(renderer); }) * 1000, "ms");
  ::engine::director().reset();
}

}  // namespace

// A list of 300 rich rows: how long a row takes to come in, and a frame while a finger scrolls.
void ui() {
  auto book = std::make_shared<qv::ui::GuestBook>();
  qv::pushScene(book);
  ::engine::director().step(1.0 / 60);
  double slowest = 0, whole = 0;
  for (int i = 0; i < 300; ++i) {
    // Each row is timed on its own, because a single slow row would vanish in the sum.
    double seconds =
        secondsOf([&] { book->write("Guest", "UI/HERO/Lina.jpg", "The soup is too cold. I mended it."); });
    slowest = std::max(slowest, seconds);
    whole += seconds;
  }
  report("ui.rows_300_all", whole * 1000, "ms");
  report("ui.row_slowest", slowest * 1000, "ms");

  // Needs the 300 rows written above, so it must run before the reset.
  Scrolled scrolled{*book, 300};
  measureFrames("ui.scroll_300", scrolled, 480);
  ::engine::director().reset();
  heroIcons();
  measureScreen("ui.tiles", 120, [] { return std::make_shared<qv::fruit::Banana>(); });
  measureScreen("ui.styles", 120, [] { return std::make_shared<qv::ui::FontEdit>(); });
  measureScreen("ui.console", 120, [] { return std::make_shared<qv::ui::Gm>(); });
  measureScreen("ui.items", 120, [] { return std::make_shared<qv::ui::ItemBrowser>(); });
}

}  // namespace bench
