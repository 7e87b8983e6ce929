#pragma once

#include <functional>
#include <memory>

#include "core/lifetime.h"
#include "engine/menu.h"
#include "screens/battle/field.h"

namespace qv::ui {

// The menu over a paused battle: leave, sound on and off, go on. Its shade takes every touch.
class PauseMenu {
 public:
  struct Choices {
    std::function<void()> exit;
    std::function<void()> resume;  // once the menu has closed
  };
  PauseMenu(const NodePtr& uiLayer, Choices choices);

 private:
  // Returns its label.
  std::shared_ptr<Label> addItem(const std::shared_ptr<engine::MenuItem>& item, double x,
                                 const std::string& text, std::function<void()> action);
  void showSound();
  void switchSound();
  void resume();

  std::shared_ptr<engine::ColorLayer> shade;
  std::shared_ptr<engine::Menu> menu;
  std::shared_ptr<Label> soundLabel;
  Choices choices;
  bool closing = false;
  Lifetime lifetime;
};

}  // namespace qv::ui
