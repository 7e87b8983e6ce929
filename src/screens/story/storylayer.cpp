/*
 * Tells a story line by line above the current scene and holds a battle beneath it meanwhile.
 * showStory decides whether the story is due and hands tellNews a function that makes the layer.
 * open() takes the touches, pauses the battle and shows the first line; each tap shows the next,
 * and the tap after the last line closes the layer. close() takes back what open() set up and
 * fires "StoryEnd".
 */
#include "screens/story/storylayer.h"

#include "core/localstring.h"
#include "core/text.h"
#include "engine/director.h"
#include "event/event.h"
#include "host/preferences.h"
#include "host/protect.h"
#include "screens/battle/battlescene.h"
#include "tables/units.h"
#include "ui/back.h"
#include "ui/layout/readnode.h"
#include "ui/news.h"
#include "ui/ontop.h"
#include "view/sound.h"

namespace qv::ui {

namespace {

constexpr double storyHeight = 1000;
constexpr int storyPriority = -240;
constexpr Size lineRoom{600, 120};

// Weak, so that it does not keep a layer alive that has left the screen; lock() then gives null.
std::weak_ptr<StoryLayer>& openStory() {
  static std::weak_ptr<StoryLayer> story;
  return story;
}

std::shared_ptr<BattleScene> currentBattle() {
  return std::dynamic_pointer_cast<BattleScene>(getCurrentScene());
}

}  // namespace

StoryLayer::StoryLayer(std::string name, Story story)
    : ColorLayer({0, 0, 0, 0}), name(std::move(name)), story(std::move(story)) {
  addChild(editorui(nodeList("story", "story"), ui));
  ui.get<Label>("content")->setRoom(lineRoom);
  ui["hint"]->run(engine::repeatForever(engine::sequence({engine::fadeIn(1), engine::fadeOut(1)})));
}

void StoryLayer::open() {
  // Every phase of a touch is claimed, but only the lifted finger counts as a tap.
  setTouchHandler(
      [this](const engine::Touch& touch) {
        if (touch.phase == engine::TouchPhase::Ended) host::protect([this] { tap(); });
        return true;
      },
      storyPriority, true);
  openOnTop(shared_from_this(), storyHeight);
  markWayOut(shared_from_this());  // a tap anywhere reads on
  playEffect(sound("dialogue", "appear"));
  if (const auto battle = currentBattle()) battle->pauseBattle("story");
  showNext();
}

void StoryLayer::close() {
  // Keeps the layer alive to the end: leaving its parent may drop the last other owner, and `name`
  // is still needed for the event.
  const NodePtr self = shared_from_this();
  openStory().reset();
  removeTouchHandler();
  leaveTop(self);
  removeFromParent();
  if (const auto battle = currentBattle()) battle->resumeBattle("story");
  FireEvent("StoryEnd", {name});
}

void StoryLayer::tap() {
  playEffect(sound("dialogue", "click"));
  FireEvent("StoryTap", {name});
  showNext();
}

void StoryLayer::showNext() {
  // `next` is the number of lines shown so far. With three lines the fourth call finds it at 3 and
  // closes the layer.
  if (next >= story.lines.size()) return close();
  const StoryLine& line = story.lines[next++];
  showSpeaker(line);
  place(line.onTheRight);
  setString(ui.get<Label>("content"), T(LSTR(line.text)));
}

void StoryLayer::showSpeaker(const StoryLine& line) {
  const auto battle = currentBattle();
  const battle::Unit* fighter = battle ? speakerOf(story, line, battle->simulation()) : nullptr;
  const auto unit = fighter ? unitProfile(fighter->tid) : nullptr;
  // Common monsters have no large picture of their own.
  const std::string& icon = unit && !unit->iconName.empty() ? unit->iconName : line.icon;
  const std::string& speaker = unit ? unit->displayName : line.name;
  // An empty name or a picture that is not found leaves in place what the line before has set.
  if (!icon.empty() && getSpriteFrame(icon)) initSpriteWithFrame(ui.get<Sprite>("heroIcon"), icon);
  if (!speaker.empty()) setString(ui.get<Label>("heroName"), T(LSTR(speaker)));
}

void StoryLayer::place(bool onTheRight) {
  // Mirrors a place across the screen: at a width of 800, 175 becomes 625.
  const auto side = [&](double x) { return onTheRight ? visibleSize().width - x : x; };
  ui["heroIcon"]->setPosition(side(175), 100);
  ui["nameFrame"]->setPosition(side(180), 112);
  ui["heroName"]->setPosition(side(180), 113);
  for (const char* mirrored : {"heroIcon", "storyBg"}) ui.get<Sprite>(mirrored)->setFlipX(onTheRight);
}

bool& storiesAreTold() {
  static bool told = true;
  return told;
}

void showStory(const std::string& name) {
  if (!storiesAreTold()) return;
  const Story story = findStory(name);
  if (story.lines.empty() || !engine::director().topScene()) return;
  const auto isOver = [name, once = story.showOnce] { return once && host::preferences().flag(name); };
  if (isOver()) return;
  // The story cut short still fires its "StoryEnd" and lets the battle go on, before the new one
  // pauses it again.
  if (const auto open = openStory().lock()) open->close();
  tellNews(News::story, [name, story, isOver]() -> NodePtr {
    // Asked a second time, as the story may have been told between the call of showStory and this
    // one.
    if (isOver()) return nullptr;
    // Set before the first line is read, so a story that is cut short counts as told.
    if (story.showOnce) host::preferences().setFlag(name, true);
    const auto layer = engine::make<StoryLayer>(name, story);
    openStory() = layer;
    layer->open();
    return layer;
  });
}

}  // namespace qv::ui
