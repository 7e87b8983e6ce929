/*
 * Shows one message at a time above the top scene. showToast() removes the last toast, builds the
 * new one, adds it to the scene and starts the fade, while a scheduled check removes it once it is
 * invisible or the scene is no longer on top. The toast is remembered by weak pointers only, so it
 * is the scene that keeps it alive.
 */
#include "ui/toast.h"

#include "core/localstring.h"
#include "core/text.h"
#include "engine/director.h"
#include "ui/ontop.h"
#include "view/placement.h"
#include "view/sound.h"

namespace qv {

namespace {

constexpr double toastZ = 500;
constexpr double fadeTime = 1;
constexpr double widestText = 640;
constexpr double fadingEdge = 30;  // of the board, at each side of the text

std::weak_ptr<Sprite> currentToast;

std::shared_ptr<Sprite> createToast(const std::string& text) {
  auto root = make<Sprite>();
  root->setCascadeOpacity(true);
  auto label = createttf(text, 24);
  // A height of 0 lets the wrapped text grow downwards by as many lines as it needs.
  if (label->contentSize().width > widestText) label->setDimensions({widestText, 0});
  // A text of 200 by 24 gets a board of 260 by 64.
  root->setContentSize({label->contentSize().width + 2 * fadingEdge, label->contentSize().height + 40});
  if (auto board = createScale9Sprite("UI/alpha/HVGA/toast_bg.png", Rect{20, 20, 194, 20})) {
    board->setContentSize(root->contentSize());
    board->setPosition(getCenterPos(root) - Point{0, 2});
    root->addChild(board);
  }
  label->setPosition(getCenterPos(root));
  root->addChild(label);
  return root;
}

// Takes the toast away when it has faded or when another screen came.
void removeWhenDone(const std::shared_ptr<Sprite>& toast, const std::shared_ptr<engine::Scene>& scene) {
  auto& scheduler = engine::director().scheduler();
  // The check needs its own id to end itself, but the id is known only when schedule() has
  // returned, so both sides share it.
  auto id = std::make_shared<engine::Scheduler::Id>(0);
  *id = scheduler.schedule([id, weakToast = std::weak_ptr<Sprite>(toast),
                            weakScene = std::weak_ptr<engine::Scene>(scene)](double) {
    auto toast = weakToast.lock();
    bool leave = engine::director().topScene() != weakScene.lock();
    if (toast && (leave || toast->opacity() == 0)) {
      toast->removeFromParent();
      toast = nullptr;
    }
    // Also reached when a newer toast has pushed this one out and nothing holds it any more.
    if (!toast) engine::director().scheduler().unschedule(*id);
  });
}

}  // namespace

void showToast(const std::string& text, const ToastOptions& options) {
  showToast(text, Point{400, 240}, options);
}

void showToast(const std::string& text, Point position, const ToastOptions& options) {
  auto scene = engine::director().topScene();
  // With no scene running the message is dropped without a sound.
  if (!scene) return;
  if (auto last = currentToast.lock()) last->removeFromParent();
  auto toast = createToast(text);
  toast->setPosition(position);
  keepOnScreen(toast);
  scene->addChild(toast, heightOnTop(toastZ, scene));
  currentToast = toast;
  playEffect(sound("toast", "show"));
  removeWhenDone(toast, scene);
  if (!options.keepOn) {
    toast->run(engine::sequence({engine::delay(options.constant), engine::fadeOut(fadeTime)}));
  }
}

void tell(std::string_view textKey) {
  showToast(T(LSTR(textKey)));
}

void showToastForever(const std::string& text, Point position) {
  showToast(text, position, {.keepOn = true});
}

}  // namespace qv
