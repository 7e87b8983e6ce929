// The way to the mines, as the server opens it.
#include "engine/director.h"
#include "net/game.h"
#include "player/excavation.h"
#include "player/excavationrules.h"
#include "screens/mines/minerequests.h"
#include "ui/basescene.h"
#include "ui/openscreen.h"

namespace qv::ui {
namespace {

class MinesRoadTest : public GameTest {
 protected:
  void SetUp() override {
    GameTest::SetUp();
    signIn();
    theirs().record()["_level"] = 60;
    theirs().record()["_money"] = excavation::searchCost(0) + 50;
    signIn();
    pushScene(std::make_shared<BaseScene>("hub"));
    engine::director().step(0);
    for (const char* screen : {"excavatemap", "excavatesearch"})
      registerScreen(screen, [this, screen](const Value&) { opened.push_back(screen); });
  }
  void TearDown() override {
    endGame();
    GameTest::TearDown();
    EXPECT_EQ(failures, std::vector<std::string>());
  }

  std::vector<std::string> opened;
};

TEST_F(MinesRoadTest, LeadsToASearchAndThenToTheMap) {
  openMines({});
  ASSERT_TRUE(settle());
  std::vector<SearchResult> results;
  const auto search = [&] {
    searchTreasure({}, [&](const SearchResult& result) { results.push_back(result); });
    ASSERT_TRUE(settle());
  };
  search();
  openMines({});
  ASSERT_TRUE(settle());
  EXPECT_EQ(opened, (std::vector<std::string>{"excavatesearch", "excavatemap"}));
  // The second one is too dear, and the searcher hears of that as well.
  search();
  ASSERT_EQ(results.size(), 2u);
  EXPECT_TRUE(results[0].searched);
  EXPECT_EQ(results[0].searchOwner, "monster");
  EXPECT_FALSE(results[1].searched);
  EXPECT_EQ(errors.size(), 1u);
  EXPECT_EQ(player.money(), 50);

  // Links to treasures that are gone open nothing.
  openMines({}, 99);
  openDefence({}, 99, 5);
  ASSERT_TRUE(settle());
  EXPECT_EQ(opened.size(), 2u);

  // Whoever has gone elsewhere is left there.
  openMines({});
  pushScene(std::make_shared<BaseScene>("elsewhere"));
  ASSERT_TRUE(settle());
  EXPECT_EQ(opened.size(), 2u);

  bool left = false;
  const std::int64_t found = excavation::getData(player).front()["_id"].integer();
  doGiveup({}, found, [&] { left = true; });
  ASSERT_TRUE(settle());
  EXPECT_TRUE(left);
  EXPECT_TRUE(excavation::getData(player).empty());
}

}  // namespace
}  // namespace qv::ui
