// Many people click everything twice. It costs them no more than one tap.
#include "core/text.h"
#include "engine/director.h"
#include "net/request.h"
#include "road/everyscreen/everyscreen.h"
#include "support/touches.h"
#include "view/app.h"
#include "view/geometry.h"

namespace qv {
namespace {

// A share of all places at a time, which takes long enough.
class DoubleClick : public EveryScreen, public testing::WithParamInterface<int> {
 protected:
  static void gather(const engine::NodePtr& node, std::vector<Point>& found) {
    if (!node->visible()) return;
    const auto area = getNodeSize(node, true);
    if (node->isButton() && area && !engine::director().touches().isCovered(*node))
      found.push_back({area->x + area->width / 2, area->y + area->height / 2});
    for (const auto& child : node->children()) gather(child, found);
  }
  // The middle of each button, and places all over the screen for what is none.
  static std::vector<Point> targets() {
    std::vector<Point> all;
    gather(engine::director().runningScene(), all);
    for (double x = 60; x < 800; x += 85) {
      for (double y = 50; y < 480; y += 75) all.push_back({x, y});
    }
    return all;
  }

  // Each tap there trains a skill, however quickly they come.
  static bool isPlus(Point point) {
    for (const char* plus : {"train1", "train2", "train3", "train4"}) {
      if (const auto area = find(plus); area && area->contains(point)) return true;
    }
    return false;
  }

  void click(Point point) {
    for (engine::TouchPhase phase : {engine::TouchPhase::Began, engine::TouchPhase::Ended}) {
      engine::director().touch({phase, point});
      play(0.03);
    }
  }
  // What one click there has cost the player, or two so many seconds apart. What he wins is up to the dice.
  std::string cost(const std::string& place, Point point, double gap) {
    account().become(before);
    player.setup(start.copy());
    open(place);
    aim();
    click(point);
    if (gap > 0) {
      play(gap);
      click(point);
    }
    play(3);
    until([] { return openRequests() == 0; }, 5);
    close();
    const Message now = theirs().record();
    const auto spent = [&](FieldName coin) {
      return std::max<std::int64_t>(0, start[coin].integer() - now[coin].integer());
    };
    std::string all = T("%d gold, %d diamonds, %d vitality", spent("_money"), spent("_rmb"),
                        std::max(0, vitality - theirs().getVitality()));
    for (const auto& [item, amount] : bag) {
      const int used = amount - theirs().getEquipAmount(item);
      if (used > 0) all += T(", %d of item %d", used, item);
    }
    return all;
  }

  std::string before;  // the account
  std::map<int, int> bag;
  int vitality = 0;
};

constexpr int shares = 6;

TEST_P(DoubleClick, CostsNoMoreThanATap) {
  enterRich();
  before = account().pack();
  for (const auto& [item, amount] : theirs().equip_qunty()) bag[item] = amount;
  vitality = theirs().getVitality();
  int count = 0, number = 0;
  for (const std::string& place : places()) {
    if (++number % shares != GetParam() || place == "debuglogin") continue;  // two clicks there sign in
    open(place);
    std::vector<Point> points = targets();
    std::erase_if(points, isPlus);
    close();
    for (const Point point : points) {
      const double gap = 0.1 * (1 + ++count % 8);
      EXPECT_EQ(cost(place, point, gap), cost(place, point, 0))
          << place << " at " << point.x << " " << point.y << ", " << gap << " s apart";
    }
  }
}

INSTANTIATE_TEST_SUITE_P(All, DoubleClick, testing::Range(0, shares));

}  // namespace
}  // namespace qv
