/*
 * Takes the player from the chosen server into play through a chain of update handlers: wait until
 * the connection may run, log in, load the tables, paint the hub's pictures ahead, and replace the
 * scene. Each stage starts the next when it is through, and the bar and the explanation line
 * follow along. Beside this chain updateLogo() watches the updater on each update and may begin
 * the login anew, so the login steps must bear being run twice.
 */
#include "screens/login/logo.h"

#include "core/localstring.h"
#include "core/memory.h"
#include "core/text.h"
#include "host/application.h"
#include "host/device.h"
#include "host/log.h"
#include "host/preferences.h"
#include "host/signin.h"
#include "host/store.h"
#include "host/updater.h"
#include "net/request.h"
#include "screens/hub/mainscene.h"
#include "screens/login/serverlogin.h"
#include "screens/recharge/products.h"
#include "ui/dialog.h"
#include "ui/guide.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

// What a frame may spend on loading and still be in time.
constexpr double loadTimeOfAFrame = 0.01;
// How far the bar has come when the tables are loaded and the pictures begin.
constexpr double tablesShare = 0.4;
constexpr double behindEverything = -10;

// Kept for the whole game rather than in Logo: checkLatestVersion() is a free function that sets
// it, and the end of the loading stage reads it.
struct RunningVersion {
  bool isWrong = false;
};

bool isPhone() {
  const int platform = host::device().KorvaxPlatformFLAG;
  return platform == PlatformCode::PLATFORM_IOS || platform == PlatformCode::PLATFORM_ANDROID;
}

}  // namespace

// The bar adds itself to the container in its constructor, so container must stay declared before
// bar in the class.
Logo::Logo()
    : BaseScene("logo", {.place = StackPlace::first}),
      entrance(*this),
      container(make<Layer>()),
      bar(container) {
  mainLayer->addChild(container);
  bar.setVisible(false);
  createExplanation();
  createConnecting();
  registerUpdateHandler("logo", [this](double) { updateLogo(); });
  registerUpdateHandler("spinner", [this](double dt) { turnSpinner(dt); });
}

// The line that tells what is going on

void Logo::createExplanation() {
  explanationBoard = createScale9Sprite("installer/loading_label_bg.png");
  explanationBoard->setPosition(400, 88);
  container->addChild(explanationBoard);
  explanation = createttf("", 20);
  explanation->setPosition(400, 88);
  setLabelShadow(explanation, {0, 0, 0}, {0, 2});
  container->addChild(explanation);
  spinner = createSprite("installer/load_flower.png");
  scaleNodeByHeight(spinner, 30);
  container->addChild(spinner);
}

void Logo::setExplanation(const std::string& text) {
  setString(explanation, text);
  const double width = explanation->contentSize().width;
  const double flower = spinner->contentSize().width;
  // The board leaves room for the text and the spinner. A text 200 wide with a spinner 30 wide
  // gives a board of 200 + 60 + 40 = 300, and the spinner stands at 400 - 100 - 20 = 280.
  explanationBoard->setContentSize({width + 2 * flower + 40, explanationBoard->contentSize().height});
  spinner->setPosition(400 - width / 2 - 20, 88);
}

void Logo::turnSpinner(double dt) {
  spinnerTime += dt;
  // Turns in steps of 30 degrees, one for each tenth of a second, and catches up after a slow
  // frame: 0.25 seconds give two steps and leave 0.05 for later.
  for (; spinnerTime > 0.1; spinnerTime -= 0.1) spinner->setRotation(spinner->rotation() + 30);
}

// The road into the game

void Logo::createConnecting() {
  setExplanation(T(LSTR("LOGO.CONNECTING_TO_SERVER_PLEASE_WAIT……")));
  updateUntil(
      "connecting", [this](double) { return checkRunning(); }, [this] { doLogin(); });
}

void Logo::doLogin() {
  auto message = upmsg("login");
  message["_active_code"] = 0;
  message["_old_deviceid"] = getDeviceId();
  message["_version"] = host::KorvaxGetLoginPwd();
  message["_languageid"] = host::device().language;
  // After an update a second login takes the place of the first.
  const int number = ++logins;
  send(std::move(message), "login",
       {.owner = lifetime,
        .handler = [this](const Reply& reply) { reply.success ? createLoading() : onLoginFail(); },
        .ended =
            [this, number](bool answered) {
              if (!answered && number == logins) onRefused();
            }});
}

void Logo::onLoginFail() {
  showAlertDialog({.text = T(LSTR("SERVERLOGIN.LOGIN_FAILED_PLEASE_TRY_AGAIN")),
                   .handler = [] { replaceAllScenes(std::make_shared<ServerLogin>()); }});
}

// The reason is on the screen already. Once the player has read it, the choice of servers returns.
void Logo::onRefused() {
  // Waits for the dialog named "dialog_ok" to leave the scene, so that the reason is not swept
  // away together with the screen.
  updateUntil(
      "refused", [this](double) { return !scene->childByName("dialog_ok"); },
      [] { replaceAllScenes(std::make_shared<ServerLogin>()); });
}

void Logo::createLoading() {
  // After an update a second login is on its way.
  if (loading) return;
  loading = std::make_unique<StartLoading>();
  setExplanation(T(LSTR("LOGO.LOADING_RESOURCES_PLEASE_WAIT……")));
  bar.setProgress(0);
  bar.setVisible(true);
  updateUntil(
      "loading", [this](double) { return load(); },
      [this] {
        // With a wrong version the road ends here: the tables are loaded but play does not start,
        // and the alert of checkLatestVersion() is left to the player.
        if (!duringGame<RunningVersion>().isWrong) startPlay();
      });
}

bool Logo::load() {
  try {
    loading->advance(loadTimeOfAFrame);
  } catch (...) {
    // The handler goes before the error is passed on; otherwise the failing step would be tried
    // again on the next update.
    removeUpdateHandler("loading");
    throw;
  }
  // The tables fill only the first 0.4 of the bar: half of them loaded shows 0.2.
  bar.setProgress(loading->progress() * tablesShare);
  return loading->done();
}

void Logo::startPlay() {
  // The opening battle is played only while "_5v5Anim" is not yet done and a hook for it is set.
  // In all other cases the hub opens at once.
  if (checkTeachDone("_5v5Anim") || !guideHooks().start5v5) {
    prepareHub();
    return;
  }
  guideHooks().start5v5();
  finishStart(false);
}

// The hub has more pictures than one frame has time for.
void Logo::prepareHub() {
  hub = createMainScene();
  updateUntil(
      "painting", [this](double) { return paint(); }, [this] { openHub(); });
}

bool Logo::paint() {
  // The first call only makes the painter and puts it into the layer, below everything else, so
  // that it gets its turn in the frames. The later calls ask how far it is.
  if (!painter) {
    painter = make<engine::PaintAhead>(hub->ccScene(), loadTimeOfAFrame);
    mainLayer->addChild(painter, behindEverything);
    return false;
  }
  if (!painter->takeUnfinished()) return true;
  // The pictures fill the rest of the bar: half of them painted shows 0.4 + 0.5 * 0.6 = 0.7.
  bar.setProgress(tablesShare + painter->progress() * (1 - tablesShare));
  return false;
}

void Logo::openHub() {
  painter->removeFromParent();
  // The member is emptied as the hub is handed over, so this screen no longer holds on to it.
  replaceScene(std::exchange(hub, nullptr));
  finishStart(true);
}

void Logo::finishStart(bool isFinishTutorial) {
  // The old listener is closed first, so that starting play again does not add a second one.
  CloseEvent("RestartGame");
  ListenEvent("RestartGame", OnRestartGame());
  host::KorvaxGetShopPriceInfo(recharge::getAllItemsID());
  host::KorvaxEnterGameNotifiy(isFinishTutorial ? 1 : 0);
}

// The updater

void Logo::updateLogo() {
  if (host::device().QVFLAGWIN32 || host::device().QVFLAGWP8 || updateEnded) return;
  const host::Updater& updater = host::updater();
  if (updater.code == host::Updater::ServerUnreachable) {
    if (!failureShown) onUnreachable();
  } else if (updater.code == host::Updater::UpToDate) {
    // Set before anything else, since this method runs on every update and the branch must be
    // taken only once.
    updateEnded = true;
    checkLatestVersion();
    setExplanation(T(LSTR("LOGO.THE_CURRENT_VERSION_IS_UP_TO_DATE")));
    bar.setProgress(1);
    createConnecting();
  } else if (updater.code == host::Updater::Updating) {
    setExplanation(updater.description.empty() ? T(LSTR("LOGO.UPDATING……")) : updater.description);
    bar.setProgress(updater.progress);
    if (updater.ended) onUpdated();
  }
}

void Logo::onUnreachable() {
  failureShown = true;
  setExplanation(T(LSTR("LOGO.FAILED_TO_CONNECT_TO_SERVER_")));
  showAlertDialog({.text = T(LSTR("LOGO.CONNECT_TO_THE_UPDATE_SERVER_FAILED_RETRY")),
                   .buttonText = T(LSTR("CHATCONFIG.CONFIRM")),
                   .handler = lifetime.guard([this] { restartUpdater(); })},
                  mainLayer);
}

void Logo::restartUpdater() {
  // This and the code of the updater are reset together. If the code stayed ServerUnreachable, the
  // next updateLogo() would show the alert again before the updater has restarted.
  failureShown = false;
  bar.setVisible(true);
  // The news of the updater that failed are old now.
  host::updater().code = host::Updater::Idle;
  ListenTimer(
      Timer::Once(1),
      [] {
        if (host::updater().start) host::updater().start();
      },
      visibleEventScope);
}

void Logo::onUpdated() {
  updateEnded = true;
  checkLatestVersion();
  setExplanation(T(LSTR("LOGO.UPDATE_SUCCESSFULLY")));
  bar.setProgress(1);
  // Off the phones the login simply goes on. A phone restarts the application to run what was
  // fetched, unless the program itself is new.
  if (!isPhone()) {
    createConnecting();
  } else if (!host::updater().binaryUpdated) {
    host::KorvaxRestartApplication();
  } else {
    // The store has the new program. Only one kind of phone lets a program end itself.
    showConfirmDialog({.text = T(LSTR("LOGO.UPDATE_FAILED_TOO_OLD")),
                       .leftText = T(LSTR("CHATCONFIG.CANCEL")),
                       .rightText = T(LSTR("CHATCONFIG.CONFIRM")),
                       .leftHandler = [] { host::KorvaxExit(); },
                       .rightHandler =
                           [] {
                             if (host::device().KorvaxPlatformFLAG == PlatformCode::PLATFORM_IOS)
                               host::KorvaxExit();
                           }});
  }
}

void checkLatestVersion() {
  // The check waits for the next game update and then removes itself, so it runs once for each
  // call.
  registerGameUpdateHandler("checkLatestVersion", [](double) {
    removeGameUpdateHandler("checkLatestVersion");
    const std::string version = host::preferences().text("latest-version");
    host::KorvaxLog("Latest Version: " + version);
    if (version == host::SeverConsts::getBaseVersion()) return;
    duringGame<RunningVersion>().isWrong = true;
    const std::string text =
        LSTR("LOGO.AUTOMATIC_UPDATE_FAILS_RESTART_THE_GAME\\194\\160\\N_\\N_ERROR_MESSAGE__\\N_S");
    showAlertDialog({.text = T(text, host::preferences().text("err-msg")),
                     .buttonText = T(LSTR("NETWORK.QUIT")),
                     .handler = [] { host::KorvaxExit(); }});
  });
}

}  // namespace qv::ui
