/*
 * Builds the layers that the status bar and the shortcut board draw into, and ties both to the
 * life of the scene. Handlers registered in the constructor refresh the bar and the tags, and on
 * entering they put up lessons, close the board and decide whether it is visible. The click
 * methods lead on to other screens or back.
 */
#include "screens/frame/framework.h"

#include "screens/offers/activities.h"
#include "ui/followplayer.h"
#include "ui/guide.h"
#include "ui/handydialog.h"
#include "ui/openscreen.h"
#include "ui/report.h"

namespace qv::ui {

Framework::Framework(const std::string& identity, const FrameOptions& options, const Value& addition)
    : BaseScene(identity, options.screen), addition(addition), options(options) {
  if (!options.isHub) createBackground();
  createLayers();
  // Bar and board come after the layers, because the board adds its nodes to `shortcutLayer` while
  // it is constructed.
  statusbar = std::make_unique<StatusBar>(*this);
  shortcut = std::make_unique<ShortcutBoard>(*this);
  registerUpdateHandler("updateFramework", [this](double) { statusbar->update(false); });
  registerOnEnterHandler("onEnterFramework", [this] { onEnterFramework(); });
  followPlayer(infoLayer, [this] {
    statusbar->sbRefreshDailyloginTag();
    shortcut->scRefreshTags();
  });
  registerOnExitHandler("onExitFramework", [this] { statusbar->sbInitBarConfig(); });
}

Framework::~Framework() = default;

std::shared_ptr<Framework> currentFramework() {
  // A scene of another kind gives nullptr, so callers have to test the result.
  return std::dynamic_pointer_cast<Framework>(getCurrentScene());
}

void Framework::createBackground() {
  auto background = createSprite("UI/alpha/HVGA/bg.jpg");
  background->setPosition(400, 240);
  scene->addChild(background, -1);
}

void Framework::createLayers() {
  frameworkLayer = make<Layer>();
  mainLayer->addChild(frameworkLayer, 100);
  infoLayer = make<Node>();
  infoLayer->setCascadeOpacity(true);
  frameworkLayer->addChild(infoLayer, 100);
  titleLayer = make<Node>();
  titleLayer->setCascadeOpacity(true);
  keepAtEdges(titleLayer, [](const DisplayVertex& edges) { return Point{0, -edges.bottom}; });
  infoLayer->addChild(titleLayer);
  shortcutLayer = make<Node>();
  keepAtEdges(shortcutLayer, [](const DisplayVertex& edges) {
    // A right edge at 800 means no shift and one at 900 moves the board by 100. A bottom at -60
    // lifts it by 30, half as far as the bar.
    return Point{edges.right - 800, -edges.bottom / 2};
  });
  infoLayer->addChild(shortcutLayer, 60);
}

bool Framework::checkFirstInMain() const {
  return options.isHub && !checkTeachDone("gotoSelectStage");
}

void Framework::onEnterFramework() {
  if (options.isHub) resumeTeach();
  showTutorial = false;
  // Either call may set `showTutorial` again, so it is cleared before them. If `closeBoard` then
  // closes the board, `toggle` puts the lessons up once more to suit the closed state.
  if (!shortcut->createEquipPropTT()) shortcut->createCompleteTaskTT();
  closeBoard();
  shortcutLayer->setVisible(!checkFirstInMain() && !options.hidesBoard);
  activities::refesh();
  statusbar->sbRefreshHead();
  statusbar->update(true);
}

void Framework::closeBoard() {
  // `toggle` flips the state, so without the test of `isOpen` a closed board would open here.
  if (shortcut->isOpen() && !options.isHub) shortcut->toggle(true);
}

bool Framework::comeBack() {
  if (!BaseScene::comeBack()) return false;
  closeBoard();
  return true;
}

void Framework::doClickBack() {
  // Only the first of the two steps that is not done yet is reported, and that before both are
  // ended.
  if (!checkTeachDone("FTbackToMain")) {
    reportTeach("FTbackToMain");
  } else if (!checkTeachDone("backToStageSelect")) {
    reportTeach("backToStageSelect");
  }
  endTeach("FTbackToMain");
  endTeach("backToStageSelect");
  report("framework", "clickBack");
  leaveScene(*this);
}

void Framework::doClickMidas() {
  report("framework", "clickMoney");
  openGoldenHand();
}

void Framework::doClickrmb() {
  openScreen("recharge");
}

void Framework::showDailyLogin() {
  openScreen("dailylogin");
}

void Framework::showActivity() {
  openScreen("activity");
}

void Framework::showAppremark() {
  openScreen("appremark");
}

void Framework::doClickDailyjob() {
  openScreen("dailyTask");
}

}  // namespace qv::ui
