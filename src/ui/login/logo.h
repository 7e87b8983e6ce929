#pragma once

#include <memory>
#include <string>

#include "ui/basescene.h"
#include "ui/login/entrance.h"
#include "ui/login/loadingbar.h"
#include "ui/login/startloading.h"

namespace qv::ui {

// The loading screen between the choice of a server and the game: it logs in to the server, loads what the
// game needs, and opens the first scene of play. On phones it also follows the updater.
class Logo : public BaseScene {
 public:
  Logo();

 private:
  void createExplanation();
  void setExplanation(const std::string& text);
  void turnSpinner(double dt);

  // The road into the game.
  void createConnecting();
  void doLogin();
  void onLoginFail();
  void createLoading();
  void load();
  void openFirstScene();

  // The updater.
  void updateLogo();
  void onUnreachable();
  void onUpdated();
  void restartUpdater();

  Entrance entrance;
  std::shared_ptr<Layer> container;
  LoadingBar bar;
  std::shared_ptr<NineSlice> explanationBoard;
  std::shared_ptr<Label> explanation;
  std::shared_ptr<Sprite> spinner;
  double spinnerTime = 0;
  std::unique_ptr<StartLoading> loading;  // since the server has answered; the work is done once a screen
  bool updateEnded = false;
  bool failureShown = false;
};

// Compares the version that the updater has reached with the one that runs. When they differ nobody may play.
void checkLatestVersion();

namespace logo {
void load();
}  // namespace logo

}  // namespace qv::ui
