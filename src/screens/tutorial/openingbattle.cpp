/*
 * Runs a scripted battle between two tuned teams and then opens the hub. start() puts the one
 * OpeningBattle into current(), and from then on events drive it: a hero whose skill is ready
 * pauses the fight and tells a story, the story's end brings the finger to his portrait, and his
 * tap lets the next hero speak or the fight go on. Four fallen heroes or the end of the fight lead
 * to the ending story, and its end to the hub. Skipping goes there directly, and so does a failed
 * start.
 */
#include "screens/tutorial/openingbattle.h"

#include <functional>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "battle/engine.h"
#include "core/memory.h"
#include "event/event.h"
#include "host/log.h"
#include "host/protect.h"
#include "net/statements.h"
#include "screens/battle/battlescene.h"
#include "screens/battle/heropanel.h"
#include "screens/hub/mainscene.h"
#include "screens/story/storylayer.h"
#include "ui/guide.h"

namespace qv::openingbattle {

namespace {

using battle::Unit;

// The listener for "EnterBattleStage" also knows this battle by its number.
constexpr int openingStage = -2;
constexpr int level = 70;
constexpr int lastFallen = 4;  // so many of the five
constexpr int team[] = {1, 30, 12, 4, 10};
// What follows it in a story's name is a hero's unit name, "Opening" or "Ending"; the listeners
// cut it off to find the hero.
const std::string storyPrefix = "_5v5";

struct SkillChange {
  // A plain function pointer, so the lambdas in the table cannot capture anything.
  const char* skill;
  void (*change)(SkillInfo&);
};

// How far each of them is from his like. An absent figure stays as it is.
struct Tuning {
  const char* unit;
  int camp;
  double health;
  std::optional<double> damage = {};
  // An energy of 0, as QOP has, is a figure too and is set; only an absent one changes nothing.
  std::optional<double> energy = {};
  std::vector<SkillChange> skills = {};
};

const std::vector<Tuning>& tunings() {
  constexpr int own = battle::emCampPlayer, foe = battle::emCampEnemy;
  static const std::vector<Tuning> all = {
      {"Vare", own, 10, {}, {}, {{"Vare_atk2", [](SkillInfo& info) { info.plusRatio = 2; }}}},
      {"ES", own, 1.1, {}, 50},
      {"CM", own, 1.5, {}, 400, {{"CM_atk2", [](SkillInfo& info) { info.cd = 24; }}}},
      {"Zeus", own, 1.5, 2.5, 50, {{"Zeus_atk3", [](SkillInfo& info) { info.cd = 24; }}}},
      {"Sniper",
       own,
       0.9,
       {},
       150,
       {{"Sniper_ult",
         [](SkillInfo& info) {
           info.plusRatio = 4;
           info.targetType = TargetType::Farthest;
         }}}},
      {"Axe", foe, 3.5, {}, 1000, {{"Axe_ult", [](SkillInfo& info) { info.plusRatio = 10; }}}},
      {"Med", foe, 3, 3, 50, {{"Med_ult", [](SkillInfo& info) { info.plusRatio = 5; }}}},
      {"SF", foe, 100, {}, {}, {{"SF_ult", [](SkillInfo& info) { info.plusRatio = 10; }}}},
      {"QOP", foe, 5, 2.5, 0},
      {"Bone", foe, 1.5}};
  return all;
}

Unit* findUnit(const battle::BattleEngine& fight, std::string_view name, int camp) {
  for (Unit* unit : fight.unit_list) {
    if (unit->name == name && unit->camp == camp) return unit;
  }
  return nullptr;
}

// In this order: whoever is built anew takes the auras of all who still have theirs.
void tune(const battle::BattleEngine& fight) {
  for (const Tuning& tuning : tunings()) {
    Unit* unit = findUnit(fight, tuning.unit, tuning.camp);
    // A throw here leaves the constructor, and start() then opens the hub instead.
    if (!unit) throw std::runtime_error("the opening battle lacks " + std::string(tuning.unit));
    unit->config.hp_mod = tuning.health;
    if (tuning.damage) unit->config.dps_mod = *tuning.damage;
    unit->rebuild();
    // The new maximum is there only after rebuild(), so health is filled up from it afterwards.
    unit->setHP(unit->attribs[Attribute::HP]);
    if (tuning.energy) unit->setMP(*tuning.energy);
    for (const SkillChange& change : tuning.skills) {
      battle::Skill* skill = unit->skill(change.skill);
      if (!skill) throw std::runtime_error("the opening battle lacks " + std::string(change.skill));
      skill->change(change.change);
    }
    // Vare and ES stand before CM in the table and are rebuilt while her auras last; Zeus and all
    // after him are rebuilt without them. Moving a row across hers changes that unit's figures.
    if (unit->name == "CM") unit->endAuras();
    // The setup makes the heroes bots, but this skill has to wait for the player's tap.
    if (unit->camp == battle::emCampPlayer) unit->ai.will_cast_manual_skill = false;
  }
}

class OpeningBattle {
 public:
  OpeningBattle();
  void show();

 private:
  void listen();
  void speak();
  void lookAt(const std::string& hero);
  void countFallen(int camp);
  void end();
  void skip();
  void openHub();
  // It counts up before sending, so the first number sent is 501.
  void sendProgress() { sendDotInfoToServer(++progress); }

  // The listeners capture a bare `this`, so they must not outlive the object; the scope ties them
  // to it.
  EventScope scope;
  std::shared_ptr<ui::BattleScene> scene;
  std::vector<std::string> ready;  // heroes who can strike, and wait for the player
  int fallen = 0;
  int progress = 500;  // one number for each of the player's steps
  // Set once and never taken back; it keeps out a second ending and heroes who become ready too
  // late.
  bool isEnding = false;
};

// The slot that owns the battle. openHub() empties it, and so does a start that failed.
std::unique_ptr<OpeningBattle>& current() {
  return duringGame<std::unique_ptr<OpeningBattle>>();
}

OpeningBattle::OpeningBattle() {
  battle::BattleSetup setup;
  setup.stage_id = openingStage;
  setup.seed = 1;
  for (int tid : team) setup.heroes.push_back({.tid = tid, .level = level});
  setup.hero_is_bot = true;
  scene = std::make_shared<ui::BattleScene>(ui::clientEngine(),
                                            ui::BattleModeInfo{.skip = [this] { skip(); },
                                                               .onEnd =
                                                                   [this](const battle::BattleExit& exit) {
                                                                     // A quit gets no ending story, since skip() opens
                                                                     // the hub by itself.
                                                                     if (exit.result != battle::resultQuit)
                                                                       end();
                                                                   }});
  battle::BattleEngine& fight = scene->simulation();
  fight.view = scene.get();
  fight.enter(setup);
  // Needs the units in the fight's list, so it comes after enter().
  tune(fight);
  scene->reset();
  listen();
}

void OpeningBattle::show() {
  pushScene(scene);
  // Whoever has seen it begins with the hub the next time.
  auto seen = make<Layer>();
  // The teaching step ends when this layer enters, not when the battle is built, so a battle that
  // fails in its constructor does not count as seen.
  seen->setNodeEventHandler([](engine::NodeEvent event) {
    if (event == engine::NodeEvent::Enter) endTeach("_5v5Anim");
  });
  scene->ccScene()->addChild(seen);
}

void OpeningBattle::listen() {
  ListenEvent(
      "EnterBattleStage",
      [](const EventArguments& wave) {
        if (wave[0].integer() == openingStage) ui::showStory(storyPrefix + "Opening");
      },
      scope);
  ListenEvent(
      "ult_skill_ready",
      [this](const EventArguments& hero) {
        // Without this a hero could put his story over the ending.
        if (isEnding) return;
        scene->pauseBattle("5v5skill");
        ready.push_back(hero[1].text());
        speak();
      },
      scope);
  ListenEvent(
      "ult_skill_touch",
      [this](const EventArguments& hero) {
        sendProgress();
        std::erase(ready, hero[1].text());
        // If CM and then Zeus become ready, Zeus speaks first. His tap leaves CM in the list, who
        // now speaks, and only her tap empties it and resumes the fight. The name must be the one
        // given to pauseBattle().
        ready.empty() ? scene->resumeBattle("5v5skill") : speak();
      },
      scope);
  ListenEvent(
      "UnitDieDelay", [this](const EventArguments& unit) { countFallen(unit[1].integer()); }, scope);
  ListenEvent(
      "StoryTap",
      [this](const EventArguments& story) {
        const std::string& name = story[0].text();
        if (name.starts_with(storyPrefix) && name != storyPrefix + "Vare") sendProgress();
      },
      scope);
  ListenEvent(
      "StoryEnd",
      [this](const EventArguments& story) {
        const std::string& name = story[0].text();
        // The object is gone after openHub(), so nothing of it may be touched from here on.
        if (name == storyPrefix + "Ending") return openHub();
        // "_5v5Zeus" gives "Zeus"; "_5v5Opening" gives "Opening", for which lookAt() finds no unit
        // and shows no finger.
        if (name.starts_with(storyPrefix)) lookAt(name.substr(storyPrefix.size()));
      },
      scope);
}

// Of several who are ready at once, the last one speaks first, and each of the others when his turn comes.
void OpeningBattle::speak() {
  ui::showStory(storyPrefix + ready.back());
  // The finger leaves whom he has interrupted.
  breakTeach("_5v5UseSkill");
}

// The finger waits at the portrait of the hero who has spoken.
void OpeningBattle::lookAt(const std::string& hero) {
  const Unit* unit = findUnit(scene->simulation(), hero, battle::emCampPlayer);
  const auto panel = unit ? std::dynamic_pointer_cast<ui::HeroPanel>(unit->heroPanel) : nullptr;
  if (!panel) return;
  teach("_5v5UseSkill", {.position = panel->buttonPlace(), .radius = 40, .container = scene->uiLayer()});
}

void OpeningBattle::countFallen(int camp) {
  // Fallen foes stop at the first condition and are not counted. The fourth of the player's heroes
  // ends the battle, though the fifth still stands.
  if (camp == battle::emCampPlayer && ++fallen == lastFallen) end();
}

// Also when time has run out, or when the wrong side has won.
void OpeningBattle::end() {
  // The fourth death and the fight's own end can both lead here; only the first call goes on.
  if (std::exchange(isEnding, true)) return;
  scene->pauseBattle("5v5ending");
  ui::showStory(storyPrefix + "Ending");
  // Also that of a hero whom this has interrupted.
  breakTeach("_5v5UseSkill");
}

void OpeningBattle::skip() {
  // The scene is left first, while this object still holds it.
  scene->exit();
  openHub();
}

void OpeningBattle::openHub() {
  host::KorvaxLog("the opening battle ends");
  // Its listeners go before the hub hears of anything.
  const std::unique_ptr<OpeningBattle> self = std::move(current());
  // The object lives on in `self` until this function returns, so callers must not use its members
  // afterwards.
  replaceAllScenes(ui::createMainScene({.from5v5 = true}));
}

void start() {
  host::KorvaxLog("the opening battle begins");
  bool begun = false;
  host::protect([&] {
    current() = std::make_unique<OpeningBattle>();
    current()->show();
    // Set last, so that it stays false if building or showing the battle throws.
    begun = true;
  });
  if (begun) return;
  // Drops a battle that was built but could not be shown; if building it failed, the slot is empty
  // already.
  current().reset();
  replaceAllScenes(ui::createMainScene());
}

}  // namespace

void load() {
  // Nothing starts here; the guide gets the function to call when it wants the battle.
  guideHooks().start5v5 = start;
}

}  // namespace qv::openingbattle
