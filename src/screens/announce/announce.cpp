/*
 * Shows an announcement by building the window for its kind and putting it on top of the screen.
 * announce wraps this in one function and either runs it at once or hands it to the news, and
 * WindowMaker picks the window from the variant.
 */
#include "screens/announce/announce.h"

#include "host/protect.h"
#include "screens/announce/herowindows.h"
#include "screens/announce/levelupwindow.h"
#include "screens/announce/rewardwindow.h"
#include "screens/announce/vipwindow.h"
#include "ui/news.h"
#include "ui/ontop.h"

namespace qv {

namespace {

using WindowPtr = std::shared_ptr<ui::AnnounceWindow>;

// Makes the window of each kind; nullptr when there is nothing to show.
struct WindowMaker {
  // Only a reference, so the options must outlive the maker; announce uses it within a single
  // expression.
  const AnnounceOptions& options;

  WindowPtr operator()(const announcement::GetNewHero& param) const {
    return ui::makeWindow<ui::NewHeroWindow>(param, options);
  }
  WindowPtr operator()(const announcement::HeroUpgrade& param) const {
    return ui::makeWindow<ui::HeroUpgradeWindow>(param, options);
  }
  WindowPtr operator()(const announcement::HeroEvolve& param) const {
    return ui::makeWindow<ui::HeroEvolveWindow>(param, options);
  }
  WindowPtr operator()(const announcement::PlayerLevelup& param) const {
    return ui::LevelupWindow::create(param, options);
  }
  WindowPtr operator()(const announcement::GetProp& param) const {
    return ui::makeWindow<ui::RewardWindow>(param, options);
  }
  WindowPtr operator()(const announcement::PopHeroCard& param) const {
    return ui::makeWindow<ui::HeroCardWindow>(param, options);
  }
  WindowPtr operator()(const announcement::VipPrivilege& param) const {
    return ui::VipWindow::create(param, options);
  }
  WindowPtr operator()(const announcement::HeroAwaken& param) const {
    // This kind has no window of its own: the handler, if set, does the work, and nullptr tells
    // announce to open nothing.
    if (param.handler) param.handler();
    return nullptr;
  }
};

}  // namespace

void announce(const Announcement& what, const AnnounceOptions& options) {
  // Captures copies, so it does not depend on the caller's arguments still existing when tellNews
  // runs it.
  const auto open = [what, options]() -> NodePtr {
    // The window joins the screen when it is complete, so one that fails leaves nothing behind.
    WindowPtr window = std::visit(WindowMaker{options}, what);
    if (!window) return nullptr;
    openOnTop(window, options.z, options.container);
    window->open();
    return window;
  };
  // A given container also means at once, without passing through the news.
  if (options.container || options.atOnce) {
    host::protect(open);
  } else {
    tellNews(std::holds_alternative<announcement::PlayerLevelup>(what) ? News::level : News::reward, open);
  }
}

}  // namespace qv
