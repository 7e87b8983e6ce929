#include "screens/trials/exercise.h"

#include "host/log.h"
#include "player/stages.h"
#include "screens/trials/degreewindow.h"
#include "screens/trials/detailwindow.h"
#include "ui/layout/readnode.h"
#include "ui/report.h"
#include "view/geometry.h"

namespace qv::ui {

namespace {
constexpr Rect mapWindow{44, 20, 712, 370};
}  // namespace

Exercise::Exercise(const std::string& type) : Framework("exercise"), type(type), container(make<Node>()) {
  const exerciseres::TrialMap* res = exerciseres::trialMap(type);
  if (!res) {
    host::KorvaxLog("There are trials \"em\" and \"equip\", but none \"" + type + "\".");
    return;
  }
  mainLayer->addChild(container);
  createMap(*res);
  for (const exerciseres::Entry& entry : res->entry) createExerciseButton(entry);
  registerOnEnterHandler("enter", [this] {
    for (const auto& figure : figures) figure->setAction("Idle");
  });
}

void Exercise::createMap(const exerciseres::TrialMap& res) {
  auto clipLayer = make<engine::ClipLayer>();
  clipLayer->setClipRect(mapWindow);
  addPicture(clipLayer, res.map, {mapWindow.x + mapWindow.width / 2, mapWindow.y + mapWindow.height / 2});
  container->addChild(clipLayer);
  NodeReader(container, &ui).addNode(nodeList("trials", "map"));
  initSpriteWithFrame(ui.get<Sprite>("title"), res.title);
}

void Exercise::createExerciseButton(const exerciseres::Entry& entry) {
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
  btRegisterHandler({.key = entry.key}, [this, &entry](const Touch& touch, bool pressed) {
    const bool inside =
        !touch.wheel && isPointInCircle(entry.center, exerciseres::radius, touch.point, container);
    if (touch.phase == TouchPhase::Ended && pressed && inside) doClickExerciseButton(entry);
    return inside;
  });
}

// The day may have turned since the figures were made.
void Exercise::doClickExerciseButton(const exerciseres::Entry& entry) {
  report("exercise", "clickActButton");
  if (isActOpen(player, entry.group)) {
    openDegreeWindow(entry.group, type);
  } else {
    openDetailWindow(entry.group, entry.descres);
  }
}

}  // namespace qv::ui
