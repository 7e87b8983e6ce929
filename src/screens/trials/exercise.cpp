/*
 * Shows the map of one type of trials, with figures, a mark and a sign for each group. The type
 * picks a TrialMap, whose picture is laid down first; each entry then adds its nodes and one touch
 * handler to the container. A tap opens the window of difficulties when the group is open, and
 * otherwise the one that tells when it opens.
 */
#include "screens/trials/exercise.h"

#include "core/localstring.h"
#include "core/text.h"
#include "host/log.h"
#include "player/stages.h"
#include "screens/trials/degreewindow.h"
#include "screens/trials/detailwindow.h"
#include "screens/trials/trialgroup.h"
#include "ui/followplayer.h"
#include "ui/guide.h"
#include "ui/layout/readnode.h"
#include "ui/report.h"
#include "view/geometry.h"

namespace qv::ui {

namespace {
constexpr Rect mapWindow{44, 20, 712, 370};
}  // namespace

Exercise::Exercise(const std::string& type) : Framework("exercise"), type(type), container(make<Node>()) {
  const exerciseres::TrialMap* res = exerciseres::trialMap(type);
  // An unknown type leaves the scene without a map: the container is not even added to the main
  // layer.
  if (!res) {
    host::KorvaxLog("There are trials \"em\" and \"equip\", but none \"" + type + "\".");
    return;
  }
  mainLayer->addChild(container);
  endLesson(type == "em" ? "opencot" : "openExercise");
  createMap(*res);
  for (const exerciseres::Entry& entry : res->entry) createExerciseButton(entry);
  // The action is set on entering the scene, not when a figure is made; the handler reads the
  // member then, so it finds the figures of all entries.
  registerOnEnterHandler("enter", [this] {
    for (const auto& figure : figures) figure->setAction("Idle");
  });
}

void Exercise::createMap(const exerciseres::TrialMap& res) {
  auto clipLayer = make<engine::ClipLayer>();
  clipLayer->setClipRect(mapWindow);
  // The picture is centred in the window at (400, 205), and the layer cuts off what reaches beyond
  // it.
  addPicture(clipLayer, res.map, {mapWindow.x + mapWindow.width / 2, mapWindow.y + mapWindow.height / 2});
  container->addChild(clipLayer);
  NodeReader(container, &ui).addNode(nodeList("trials", "map"));
  initSpriteWithFrame(ui.get<Sprite>("title"), res.title);
}

void Exercise::createExerciseButton(const exerciseres::Entry& entry) {
  // Read once for the figures, so those of a closed group stay stone for the life of the scene.
  // The mark further down follows the player instead.
  const bool enabled = isActOpen(player, entry.group);
  for (const exerciseres::Figure& each : entry.figures) {
    auto figure = createAnimation(each.fca, entry.scale);
    figure->setLoop(true);
    figure->setPosition(each.pos);
    container->addChild(figure, 5);
    addFca(figure);
    if (!enabled) {
      figure->useShader("StoneShader");
      delayPauseFca(figure);
    }
    figures.push_back(figure);
  }
  constexpr Point aboveSign{0, -50};
  // The mark gets a node of its own, so that followPlayer can show or hide all its parts with one
  // call.
  auto mark = make<Node>();
  mark->setPosition(entry.center + aboveSign);
  container->addChild(mark, 6);
  NodeTable names;
  NodeReader(mark, &names).addNode(nodeList("trials", "open"));
  followPlayer(container, [mark, group = entry.group] { mark->setVisible(isActOpen(player, group)); });
  const NodePtr sign = addSign(entry);
  // The entry is held by reference, so the TrialMap it belongs to must outlive this handler.
  btRegisterHandler({.key = entry.key}, [this, &entry, sign](const Touch& touch, bool pressed) {
    // Either the circle around the centre or the sign counts as the button, but a turn of the
    // wheel does not. A click also needs a press before the finger lifts, and it must lift inside.
    const bool inside =
        !touch.wheel && (isPointInCircle(entry.center, exerciseres::radius, touch.point, container) ||
                         containsPoint(sign, touch.point));
    if (touch.phase == TouchPhase::Ended && pressed && inside) doClickExerciseButton(entry);
    return inside;
  });
}

// Answers with the sign itself and not the node that places it, because the touch handler tests
// points against it.
NodePtr Exercise::addSign(const exerciseres::Entry& entry) {
  constexpr Point belowCenter{0, -108}, firstReward{-36, -33};
  constexpr double rewardLength = 30;
  auto place = make<Node>();
  place->setPosition(entry.center + belowCenter);
  container->addChild(place, 4);
  NodeTable sign;
  NodeReader(place, &sign).addNode(nodeList("trials", "sign"));
  initSpriteWithFrame(sign.get<Sprite>("group"), entry.descres);
  sign.get<Label>("schedule")->setRoom({214, 38});
  setString(sign.get<Label>("schedule"), T(LSTR(getExerciseInfo(entry.group).des)));
  addRewards(entry.group, place, firstReward, rewardLength);
  return sign["sign"];
}

// The day may have turned since the figures were made.
void Exercise::doClickExerciseButton(const exerciseres::Entry& entry) {
  report("exercise", "clickActButton");
  if (isActOpen(player, entry.group)) {
    openDegreeWindow(entry.group, entry.descres, type);
  } else {
    openDetailWindow(entry.group, entry.descres);
  }
}

}  // namespace qv::ui
