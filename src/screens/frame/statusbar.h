#pragma once

#include <map>
#include <optional>
#include <string>

#include "screens/frame/statusfigures.h"
#include "ui/nodetable.h"

namespace qv::ui {

class Framework;
class HeadBlock;

// The row along the top of a framed screen: gold, diamonds and vitality with the ways to more of each, or a
// shop's own coin. It compares its figures with the player in every frame and draws anew what has changed,
// with a little jump. On the hub it also has the player's head and the event buttons, elsewhere the way back.
class StatusBar {
 public:
  explicit StatusBar(Framework& frame);
  ~StatusBar();

  // `force` draws gold also while somebody else counts it up.
  void update(bool force);
  void updateMRV(const std::string& name, std::optional<std::int64_t> value = std::nullopt);
  // The next change of every figure comes without a jump.
  void sbInitBarConfig();

  void sbRefreshHead();
  // The mark on the sign-in button tells that there is a reward to take.
  void sbRefreshDailyloginTag();

  NodeTable sb_ui;

 private:
  // How a figure was drawn last.
  struct Drawn {
    bool hasInit = false;
    std::optional<std::int64_t> preValue;
    std::shared_ptr<Sprite> textNode;
  };

  void sbCreateTitle();
  void sbCreateBack();
  void sbCreateTitleButton();
  void addButton(const std::string& key, const std::string& node, std::function<void()> action);
  void addVitalityButtons();
  double alignFigures(const std::string& board);
  void alignFigure(const BarFigure& figure, double scale);

  void createPromptCard();
  void refreshPromptCard();
  void destroyPromptCard();

  Framework& frame;
  std::map<std::string, Drawn> bar_config;
  std::unique_ptr<HeadBlock> head;
  NodePtr ppContainer;  // the card over the vitality
};

}  // namespace qv::ui
