#include "screens/tools/gallery.h"

#include <gtest/gtest.h>

#include <set>

#include "engine/director.h"
#include "engine/offscreen.h"
#include "host/log.h"
#include "support/testcard.h"

namespace qv::ui {
namespace {

// Every page is built, moved and drawn, by the processor and by the card; whatever cannot be shown leaves a
// line in the log.
TEST(Gallery, ShowsEveryPage) {
  std::string log;
  host::setLogSink([&](std::string_view line) { log += std::string(line) + "\n"; });
  engine::director().setContentScale(615.0 / 480);
  std::set<std::vector<uint8_t>> pictures;
  TestCard card(800, 480);
  const bool hasCard = card.usable();
  for (int page = 0; page < Gallery::pageCount(); ++page) {
    auto gallery = std::make_shared<Gallery>(page);
    engine::director().push(gallery->ccScene());
    engine::OffscreenRun run;
    run.seconds = 0.4;
    const engine::Image picture = engine::runOffscreen(run);
    std::set<uint32_t> colors(picture.row(0), picture.row(0) + picture.width * picture.height);
    EXPECT_GT(colors.size(), 500u) << "page " << page;
    pictures.insert(picture.pixels);
    SCOPED_TRACE("page " + std::to_string(page));
    if (hasCard) card.expectSame(picture);
    gallery->OnPopScene();
    engine::director().reset();
  }
  host::setLogSink({});
  EXPECT_EQ(pictures.size(), size_t(Gallery::pageCount()));
  EXPECT_EQ(log, "");
  if (!hasCard) GTEST_SKIP() << "all but the card: this machine cannot play one";
}

}  // namespace
}  // namespace qv::ui
