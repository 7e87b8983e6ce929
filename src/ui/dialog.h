#pragma once

#include <functional>
#include <string>

#include "view/resources.h"

// Messages that hold everything else until the player answers. They lie above all windows and toasts.
namespace qv {

// True while one is on the screen.
bool isDialogOpen();

struct AlertInfo {
  std::string text;
  std::string buttonText;  // by default "Good"
  std::function<void()> handler;
  std::shared_ptr<Sprite> sprite;  // shown in place of the text
  std::string spriteLabel;
};

// One button. Without a container it opens on the running screen; without that, not at all.
void showAlertDialog(const AlertInfo& info, const NodePtr& container = nullptr);

struct ConfirmInfo {
  std::string text;
  double textSize = 20;
  std::optional<Color3> textColor;
  std::string leftText;   // by default "Cancel"
  std::string rightText;  // by default "Good"
  // At the tap.
  std::function<void()> leftHandler;
  std::function<void()> rightHandler;
  // When the dialog has closed.
  std::function<void()> leftDestroyHandler;
  std::function<void()> rightDestroyHandler;
  std::shared_ptr<Sprite> sprite;
  std::string spriteLabel;
  bool pvpMode = false;  // closes faster
};

// Two buttons.
void showConfirmDialog(const ConfirmInfo& info, const NodePtr& container = nullptr);

}  // namespace qv
