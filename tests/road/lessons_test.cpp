// Lessons that a player meets here and there. Whoever taps only where they point gets to their end.
#include "host/preferences.h"
#include "player/account.h"
#include "player/dailycounts.h"
#include "player/readhero.h"
#include "player/shops.h"
#include "player/stages.h"
#include "player/tasks.h"
#include "road.h"
#include "screens/tutorial/steptable.h"
#include "ui/guide.h"
#include "ui/openscreen.h"

namespace qv {
namespace {

struct Lesson {
  const char* name;
  std::vector<std::string> steps;
  void (*prepare)(Player& pupil) = [](Player&) {};  // gives him what the lesson is about
  Value screen = {};                                // where it begins, the hub unless said
};

void giveStonesFor(Player& pupil, int hero, int lacking) {
  pupil.addEquip(readhero::getStoneid(hero), *readhero::getStoneNeed(pupil, hero) - lacking);
}

const Lesson lessons[] = {
    {"Enchanting",
     {"EEclickHero", "EEselectHero", "EEclickEquip", "EEopenMaterial", "EEclickMaterial", "EEclickEnhance"},
     [](Player& pupil) {
       pupil.getHero(1)->data["_rank"] = 2;
       for (int slot : {1, 2, 3}) pupil.getHero(1)->equip(slot);
       pupil.addEquip(101, 20);
     },
     "equipstrengthen"},
    {"Summoning", {"SHclickHeroPackage", "SHclickHero"}, [](Player& pupil) { giveStonesFor(pupil, 5, 0); }},
    {"LastStone",
     {"gotoTavernEnch", "openTavernEnch", "tavernEnch"},
     [](Player& pupil) { giveStonesFor(pupil, 45, 1); }},
    {"Skills", {"SUclickHeroPackage", "SUclickHero", "SUclickSkillButton", "SUclickLevelup"}},
    {"Tasks",
     {"firstTaskOpenTaskWindow", "firstTaskClickComplete"},
     [](Player& pupil) { addTask(pupil, 50, 1); }},
    {"Fragments", {"composeFragment"}, [](Player& pupil) { pupil.addEquip(272, 50); }, "fragment"},
    {"EliteStages", {"clickEliteModeButton"}, [](Player&) {}, "stageselect"},
    {"OpenedBuilding", {"opencot"}},
    {"SoldOut",
     {"refreshShop"},
     [](Player& pupil) {
       for (Message good : (*getShopData(pupil, commonShop))["_current_goods"].records()) good["_amount"] = 0;
     },
     "shop"},
};

class Lessons : public Road, public testing::WithParamInterface<Lesson> {
 protected:
  Lessons() {
    guided = true;
    host::preferences().setFlag("OpeningMain", true);
  }

  // Signs in as somebody who has come far and knows everything but this.
  void enterHubBefore(const Lesson& lesson) {
    enterHub();
    Player& pupil = theirs();
    for (const tutorial::Step& step : tutorial::allSteps()) setTutorialRecord(pupil, step.id, step.count);
    pupil.record()["_level"] = 20;
    pupil.record()["_money"] = 100000;
    for (int hero : {1, 2}) {
      if (!pupil.getHero(hero)) pupil.addHero(hero);
      pupil.getHero(hero)->data["_level"] = 10;
    }
    for (int stage = 1; stage <= 60; ++stage) setStageStars(pupil, stage, 3);
    enterHub();
    for (const std::string& step : lesson.steps) setTutorialRecord(pupil, tutorial::findStep(step)->id, 0);
    lesson.prepare(pupil);
    enterHub();
  }
};

TEST_P(Lessons, LeadToTheirEnd) {
  const Lesson& lesson = GetParam();
  enterHubBefore(lesson);
  if (lesson.screen.present()) ui::openScreen(lesson.screen.text());
  for (const std::string& step : lesson.steps) {
    ASSERT_TRUE(until([&] { return find(step) && find("pointer"); }, 5)) << step << " on " << currentScreen();
    play(0.5);
    look(step);
    tap("pointer");
    play(0.5);
    if (find("dialog_right")) tap("dialog_right");  // yes, he wants that
    EXPECT_TRUE(until([&] { return checkTeachDone(step); }, 2)) << step;
  }
  play(1);
  look("end");
  EXPECT_FALSE(find("pointer"));
}
INSTANTIATE_TEST_SUITE_P(All, Lessons, testing::ValuesIn(lessons),
                         [](const auto& lesson) { return lesson.param.name; });

}  // namespace
}  // namespace qv
