// The hub points at buildings that have opened, until the player goes there.
#include <set>

#include "player/shops.h"
#include "practice/shops.h"
#include "practice/visit.h"
#include "road.h"
#include "ui/guide.h"

namespace qv {
namespace {

class Openings : public Road {
 protected:
  // Signs in with no lessons left but these.
  void enterWith(std::set<std::string, std::less<>> lessons) {
    due = std::move(lessons);
    taught.clear();
    start();
    GuideHooks& hooks = guideHooks();
    hooks = {};
    hooks.checkDone = [this](std::string_view step) { return !due.contains(step); };
    hooks.teach = [this](std::string_view step, const TeachTarget&) {
      if (due.contains(step)) taught.insert(std::string(step));
      return due.contains(step);
    };
    hooks.endLesson = [this](std::string_view step) {
      std::erase_if(due, [&](auto& key) { return key == step; });
    };
    arrive("serverlogin");
    tap("entergame");
    arrive("main");
  }
  using Steps = std::set<std::string, std::less<>>;
  Steps due, taught;
};

TEST_F(Openings, ArePointedAtUntilThePlayerGoesThere) {
  enterHub();
  theirs().record()["_level"] = 18;
  enterWith({"openShop", "openpvp", "opencot", "openExercise"});
  EXPECT_EQ(taught, Steps{"opencot"}) << "one at a time";
  tap("defence");  // the map shows it
  arrive("exercise");
  EXPECT_EQ(due, (Steps{"openShop", "openpvp", "openExercise"}));
  taught.clear();
  tap("back");
  arrive("main");
  EXPECT_EQ(taught, Steps{"openpvp"});
  tap("pvp");
  arrive("pvp");
  EXPECT_EQ(due, (Steps{"openShop", "openExercise"}));
}

// The first lesson locks everything but the tavern, which must not leave the screen.
TEST_F(Openings, WaitForTheFirstLesson) {
  enterHub();
  theirs().record()["_level"] = 18;
  enterWith({"FTGoldOne", "openpvp", "opencot"});
  EXPECT_EQ(taught, Steps());
}

TEST_F(Openings, TellOfAMerchantWhileHeHasSomethingLeft) {
  enterHub();
  std::mt19937_64 dice(1);
  practice::Visit visit(*server->accounts.find("newcomer"), server->accounts, dice);
  practice::inviteStarTrader(visit);
  enterWith({"openStarshop"});
  EXPECT_EQ(taught, Steps{"openStarshop"});
  look("star-trader");
  for (Message good : (*getShopData(theirs(), starShop))["_star_goods"].records()) good["_amount"] = 0;
  enterWith({"openStarshop"});
  EXPECT_EQ(taught, Steps());
}

}  // namespace
}  // namespace qv
