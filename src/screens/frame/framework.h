#pragma once

#include <memory>

#include "screens/frame/shortcutboard.h"
#include "screens/frame/statusbar.h"
#include "ui/basescene.h"

namespace qv::ui {

// What the frame does differently on some screens.
struct FrameOptions {
  ScreenOptions screen;
  bool isHub = false;       // no background and no way back, but the player's head and the event buttons
  bool hidesBoard = false;  // the shortcut board stays away
  bool replacesPackages = false;  // the three screens of the board take each other's place
};

// The frame in which the full screens stand: background, status bar, back button, and the shortcut board at
// the right edge; on the hub the player's head and the event buttons in place of background and back button.
//
// A screen derives from it and puts its content into `mainLayer` below z 100, or into `infoLayer` below z 50,
// which is above the bar and under the board. Its own touch handlers use other keys than the frame, which has
// the levels -16 to -21. A shop hands in its `shopName`.
class Framework : public BaseScene {
 public:
  explicit Framework(const std::string& identity, const FrameOptions& options = {},
                     const Value& addition = {});
  ~Framework() override;

  // Closes the shortcut board, too.
  bool comeBack() override;

  // What the buttons of the frame do.
  void doClickBack();
  void doClickMidas();
  void doClickrmb();
  void showDailyLogin();
  void showActivity();
  void showAppremark();
  void doClickDailyjob();

  // True on the hub until the first lesson there is over; the board stays hidden so long.
  bool checkFirstInMain() const;
  // Draws one figure of the bar anew, gold also with a value that is not the player's.
  void updateMRV(const std::string& name, std::optional<std::int64_t> value = std::nullopt) {
    statusbar->updateMRV(name, value);
  }

  // The back button, for lessons that point at it; nullptr on the hub.
  NodePtr backButton() const { return statusbar->sb_ui["back"]; }

  const Value addition;
  const FrameOptions options;
  // A step of the shortcut board is to be learned; screens that react to it refresh then.
  bool showTutorial = false;

  std::shared_ptr<Layer> frameworkLayer;  // all of the frame
  NodePtr infoLayer;                      // bar and board
  NodePtr titleLayer;                     // the bar alone, 800 wide and centred
  NodePtr shortcutLayer;                  // the board alone, at the right edge

 private:
  void createBackground();
  void createLayers();
  void onEnterFramework();
  void closeBoard();

  std::unique_ptr<StatusBar> statusbar;
  std::unique_ptr<ShortcutBoard> shortcut;
};

// The screen on top when it stands in the frame: windows that close tell it what may have changed.
std::shared_ptr<Framework> currentFramework();

}  // namespace qv::ui
