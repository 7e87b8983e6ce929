#pragma once

#include <memory>
#include <string>

#include "engine/paintahead.h"
#include "screens/login/entrance.h"
#include "screens/login/loadingbar.h"
#include "screens/login/startloading.h"
#include "ui/basescene.h"

namespace qv::ui {

class MainScene;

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
  void onRefused();
  void createLoading();
  bool load();  // true when everything is there
  void startPlay();
  void prepareHub();
  bool paint();  // true when every picture is made
  void openHub();
  void finishStart(bool isFinishTutorial);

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
  int logins = 0;                         // sent by this screen
  std::unique_ptr<StartLoading> loading;  // since the server has answered; the work is done once a screen
  std::shared_ptr<MainScene> hub;         // while its pictures are made
  std::shared_ptr<engine::PaintAhead> painter;
  bool updateEnded = false;
  bool failureShown = false;
};

// Compares the version that the updater has reached with the one that runs. When they differ nobody may play.
void checkLatestVersion();

}  // namespace qv::ui
