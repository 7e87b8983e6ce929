/*
 * Decides which lessons the player is shown and records how far he has come, behind the hooks that
 * load() fills in. An offered step goes to Tutorial::show(), which puts up its mark at once or
 * after a delay, with a dialog if it has words to speak. A finished one goes through finish() to
 * count(), which raises the record, sends it to the server and usually clears the step from the
 * screen. Layers are held weakly here, so they live only as long as the screen or the news keeps
 * them.
 */
#include "screens/tutorial/tutorial.h"

#include <algorithm>
#include <map>
#include <memory>
#include <string>

#include "core/memory.h"
#include "engine/director.h"
#include "event/event.h"
#include "host/log.h"
#include "host/protect.h"
#include "net/request.h"
#include "net/statements.h"
#include "player/dailycounts.h"
#include "player/player.h"
#include "player/stages.h"
#include "screens/tutorial/overlays.h"
#include "screens/tutorial/stepdialog.h"
#include "ui/guide.h"
#include "ui/news.h"

namespace qv::tutorial {

namespace {

constexpr double markZ = 300, dialogZ = 100;

int timesDone(const Step& step) {
  return getTutorialRecord(player, step.id);
}
bool isDone(const Step& step) {
  return timesDone(step) >= step.count;
}
// A pre that is empty or names no step sets no condition. With a count of 2 a step is due at 0 and
// 1 times done, and no longer at 2.
bool isDue(const Step& step) {
  const Step* before = findStep(step.pre);
  return (!before || isDone(*before)) && !isDone(step);
}

void setTimesDone(const Step& step, int times) {
  // The server keeps a place for every step.
  setTutorialRecord(player, lastStepId(), getTutorialRecord(player, lastStepId()));
  setTutorialRecord(player, step.id, times);
}

struct Lessons {
  bool isShowTutorial = false;      // something was shown since the server last heard how far the player is
  std::map<std::string, int> told;  // how often he has heard the words of a step
};

// The steps on the screen, and those that wait for their moment.
class Tutorial {
 public:
  void show(const Step& step, const TeachTarget& target);
  void tell(const Step& step, const NodePtr& container, const NodePtr& subject);
  bool finish(const Step& step);
  void finishWay(const Step& end);
  void cancel(const Step& step);
  void cancelAll();
  bool isPointing() const;

 private:
  // A layer counts for as long as its screen is the one that is shown, and an announcement until it is read.
  using Layers = std::map<std::string, std::weak_ptr<Layer>>;
  static std::shared_ptr<Layer> shown(const Layers& layers, const Step& step);
  static void take(Layers& layers, const Step& step);

  void showNow(const Step& step, const TeachTarget& target);
  void showLater(const Step& step, const TeachTarget& target);
  void stopWaiting(const Step& step);
  void remove(const Step& step);
  void count(const Step& step);

  Layers marks;
  Layers dialogs;
  std::map<std::string, engine::Scheduler::Id> waiting;
};

std::shared_ptr<Layer> Tutorial::shown(const Layers& layers, const Step& step) {
  const auto entry = layers.find(step.key);
  const auto layer = entry == layers.end() ? nullptr : entry->second.lock();
  // An announcement may still be waiting for its turn among the news and not run yet. It counts
  // nevertheless, or a second offer would queue it again.
  return layer && (layer->isRunning() || step.mark == Step::Mark::announce) ? layer : nullptr;
}

void Tutorial::take(Layers& layers, const Step& step) {
  // Indexing adds an empty entry if there was none, and the erase below drops it, so a step
  // without a layer needs no check.
  if (const auto layer = layers[step.key].lock()) layer->removeFromParent();
  layers.erase(step.key);
}

void Tutorial::remove(const Step& step) {
  take(dialogs, step);
  take(marks, step);
}

// Dialogs do not count here, nor do marks on a screen that is not running.
bool Tutorial::isPointing() const {
  return std::ranges::any_of(marks, [](const auto& entry) {
    const auto mark = entry.second.lock();
    return mark && mark->isRunning();
  });
}

void Tutorial::show(const Step& step, const TeachTarget& target) {
  if (!isDue(step)) return;
  if (step.showDelay > 0) return showLater(step, target);
  // Otherwise showNow() would find the mark still on the screen and return without moving it to
  // the new target.
  if (target.force) remove(step);
  showNow(step, target);
}

void Tutorial::showNow(const Step& step, const TeachTarget& target) {
  // Done is checked again because a step with stillShow can be finished while it waits, and
  // count() does not cancel such a step.
  if (isDone(step) || step.mark == Step::Mark::none || shown(marks, step)) return;
  const NodePtr container = target.container ? target.container : engine::director().topScene();
  if (!container) return;
  player.remembered<Lessons>().isShowTutorial = true;
  // Clears what is left of the step on a screen that no longer runs, and a dialog that tell() may
  // have put up for it.
  remove(step);
  if (step.mark == Step::Mark::announce) {
    const auto panel = make<Announcement>(step);
    marks[step.key] = panel;
    return tellNews(News::opening, [panel] {
      panel->open(markZ);
      return panel;
    });
  }
  const auto mark = make<Pointer>(step, target);
  marks[step.key] = mark;
  container->addChild(mark, markZ);
  if (step.dialogText.empty()) return;
  const auto timesTold = [&step]() -> int& { return player.remembered<Lessons>().told[step.key]; };
  // With dialogTimes at 3 the dialog comes while the number is 0, 1 or 2; after that only the mark
  // is shown. The number rises when the dialog is first seen, not here.
  if (step.dialogTimes > 0 && timesTold() >= step.dialogTimes) return;
  const auto dialog = make<StepDialog>(step, target);
  dialog->heard = [timesTold] { ++timesTold(); };
  dialogs[step.key] = dialog;
  (target.dialogContainer ? target.dialogContainer : container)->addChild(dialog, dialogZ);
}

void Tutorial::showLater(const Step& step, const TeachTarget& target) {
  // An offer repeated during the wait replaces the earlier one, and its delay starts from zero.
  cancel(step);
  const NodePtr container = target.container ? target.container : engine::director().topScene();
  // Nothing here keeps the screen alive.
  struct Held {
    std::weak_ptr<Node> node, caption, container, parent, dialogContainer;
  };
  const Held held{target.node, target.caption, container, target.parent, target.dialogContainer};
  // The two flags remember what the target had at the start. Without them, a node released during
  // the wait would look like one that was never given.
  auto later = [this, &step, held, target = TeachTarget{.position = target.position, .radius = target.radius},
                hasNode = target.node != nullptr, hasParent = target.parent != nullptr,
                waited = 0.0](double dt) mutable {
    // Time also runs while the screen is covered, so a step whose delay has passed by then appears
    // as soon as the player is back.
    waited += dt;
    target.container = held.container.lock();
    target.node = held.node.lock();
    target.caption = held.caption.lock();
    target.parent = held.parent.lock();
    target.dialogContainer = held.dialogContainer.lock();
    const bool gone = !target.container || (hasNode && !target.node) || (hasParent && !target.parent);
    // On a covered screen it waits until the player is back.
    const bool now = !gone && waited >= step.showDelay && target.container->isRunning();
    const TeachTarget found = target;
    // The captured target lives on between frames. Emptying it lets go of the nodes locked above;
    // found keeps them for this call only.
    target.container = target.node = target.caption = target.parent = target.dialogContainer = nullptr;
    if (!gone && !now) return;
    stopWaiting(step);
    if (now) showNow(step, found);
  };
  waiting[step.key] = engine::director().scheduler().schedule(std::move(later));
}

void Tutorial::stopWaiting(const Step& step) {
  const auto entry = waiting.find(step.key);
  if (entry == waiting.end()) return;
  engine::director().scheduler().unschedule(entry->second);
  waiting.erase(entry);
}

void Tutorial::tell(const Step& step, const NodePtr& container, const NodePtr& subject) {
  if (isDone(step) || step.dialogText.empty() || shown(dialogs, step)) return;
  const NodePtr place = container ? container : engine::director().topScene();
  if (!place) return;
  // The target is empty, so any tap can dismiss her; the subject serves only to be kept in sight.
  // Unlike show(), this does not ask whether the step before is done.
  const auto dialog = make<StepDialog>(step, TeachTarget{}, StepTarget({.node = subject}));
  dialogs[step.key] = dialog;
  place->addChild(dialog, dialogZ);
}

bool Tutorial::finish(const Step& step) {
  // Looked up before count(), which may take the mark off the screen.
  const bool isShown = shown(marks, step) != nullptr;
  if (!isDue(step) || (step.mustShow && !isShown)) return false;
  count(step);
  // True only if the step was counted and its mark was up or is meant to stay.
  return isShown || step.stillShow;
}

// Goes back along pre to the last step that is done, then counts forward: if A is done and leads
// to B and C, finishing C counts B first. The chain must not lead back to itself.
void Tutorial::finishWay(const Step& end) {
  if (isDone(end)) return;
  if (const Step* before = findStep(end.pre)) finishWay(*before);
  count(end);
}

void Tutorial::count(const Step& step) {
  setTimesDone(step, timesDone(step) + 1);
  for (const std::string& other : step.addition) {
    const Step* together = findStep(other);
    if (!together) continue;
    // These are completed in one go, whatever their count, while the step itself advances by one.
    setTimesDone(*together, together->count);
    cancel(*together);
  }
  Message message = upmsg("tutorial");
  message["_record"] = player.record()["_tutorial"].integers();
  // After the opening battle the player must never meet it again; everything else rides on the next request.
  if (step.key == "_5v5Anim") {
    send(std::move(message), "tutorial");
  } else {
    delaySend(std::move(message), "tutorial");
  }
  // Also off a screen that is covered, or just being entered.
  if (!step.stillShow) cancel(step);
}

void Tutorial::cancel(const Step& step) {
  stopWaiting(step);
  // A dialog put up by tell() for a step that never had a mark stays until it is tapped away.
  if (marks.contains(step.key)) remove(step);
}

void Tutorial::cancelAll() {
  for (const Step& step : allSteps()) cancel(step);
}

// Lessons that lead on to each other, over several screens, to one that ends them all.
struct Way {
  std::vector<std::string_view> steps;
  std::string_view end;
  int stage = 0;  // whoever has won it is there, though he closed the game before the last tap
};
// Every name used here must be in the step table, since resume() dereferences what findStep()
// returns.
const std::vector<Way>& ways() {
  static const std::vector<Way> all = {
      {{"gotoSelectStage", "selectStage", "gotoPrepare", "selectHero", "gotoBattle"}, "clickNextStage", 1},
      {{"openShortcutToEquip", "gotoEquipProp", "gotoHeroDetailToEquip", "canEquipProp"}, "equipProp"},
      {{"SHopenShortcut", "SHclickHeroPackage"}, "SHclickHero"},
      {{"SUopenShortcut", "SUclickHeroPackage", "SUclickHero", "SUclickSkillButton"}, "SUclickLevelup"},
      {{"firstTaskOpenShortcut", "firstTaskOpenTaskWindow"}, "firstTaskClickComplete"},
      {{"gotoTavernEnch", "openTavernEnch"}, "tavernEnch"},
      {{"EEclickHero", "EEselectHero", "EEclickEquip", "EEopenMaterial", "EEclickMaterial"},
       "EEclickEnhance"}};
  return all;
}

Tutorial& running() {
  return duringGame<Tutorial>();
}

// Whoever has lost his way, by a restart or on his own, finds it again: from that step, or from its
// beginning.
void resume(std::string_view from) {
  for (const Way& way : ways()) {
    const Step& end = *findStep(way.end);
    // This goes through finish(), so it has an effect only if the step is due.
    if (way.stage != 0 && getStageStar(player, way.stage) > 0) running().finish(end);
    if (isDone(end)) continue;
    // A name that is not in this way gives the end, and the way is left as it is. From
    // gotoPrepare, the first way resets gotoPrepare, selectHero and gotoBattle but not the two
    // before them.
    auto key = from.empty() ? way.steps.begin() : std::find(way.steps.begin(), way.steps.end(), from);
    for (; key != way.steps.end(); ++key) {
      // Back at zero the step is due again once the one before it is done.
      if (const Step& step = *findStep(*key); isDone(step)) setTimesDone(step, 0);
    }
  }
}

// Calls the function with the step of that name. An unknown one is nobody's turn.
template <typename Function>
auto withStep(std::string_view key, Function function) {
  using Result = decltype(function(std::declval<const Step&>()));
  const Step* step = findStep(key);
  if (step) return function(*step);
  host::KorvaxLog("no such step of the tutorial: " + std::string(key));
  // False for the hooks that answer a question, and nothing for those that return void.
  return Result();
}

}  // namespace

void load() {
  GuideHooks& hooks = guideHooks();
  hooks.teach = [](std::string_view key, const TeachTarget& target) {
    return withStep(key, [&](const Step& step) {
      host::protect([&] { running().show(step, target); });
      // Says whether the step is due, not whether something appeared: it is also true when the
      // mark is delayed or already up.
      return isDue(step);
    });
  };
  hooks.canTeach = [](std::string_view key) { return withStep(key, isDue); };
  hooks.endTeach = [](std::string_view key) {
    return withStep(key, [](const Step& step) { return running().finish(step); });
  };
  hooks.endLesson = [](std::string_view key) {
    withStep(key, [](const Step& step) { running().finishWay(step); });
  };
  hooks.breakTeach = [](std::string_view key) {
    withStep(key, [](const Step& step) { running().cancel(step); });
  };
  hooks.clear = [] { running().cancelAll(); };
  hooks.tell = [](std::string_view key, const NodePtr& container, const NodePtr& subject) {
    withStep(key, [&](const Step& step) { running().tell(step, container, subject); });
  };
  hooks.checkDone = [](std::string_view key) { return withStep(key, isDone); };
  hooks.resume = resume;
  hooks.isTeaching = [] { return running().isPointing(); };
  hooks.isShowing = [] { return player.remembered<Lessons>().isShowTutorial; };
  hooks.report = [](std::string_view key) {
    withStep(key, [](const Step& step) { sendDotInfoToServer(step.id); });
  };
  hooks.finishAll = [] {
    // Must be no less than the highest count in the table, or isDone() would still say no for that
    // step.
    constexpr int often = 10;
    for (const Step& step : allSteps()) setTimesDone(step, often);
    Message message = upmsg("tutorial");
    message["_record"] = player.record()["_tutorial"].integers();
    send(std::move(message), "tutorial");
    running().cancelAll();
  };
  // Until this event comes, isShowing stays true even if the mark has long gone.
  ListenEvent("dotInfoSent",
              [](const EventArguments&) { player.remembered<Lessons>().isShowTutorial = false; });
}

}  // namespace qv::tutorial
