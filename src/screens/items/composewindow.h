#pragma once

#include <functional>
#include <optional>

#include "net/request.h"
#include "player/composing.h"
#include "ui/popwindow.h"
#include "ui/widget/priceline.h"

namespace qv::ui {

// Asks the server for one composition. `request` says what happens on the answer.
void composeFragments(const ComposePlan& plan, Request request);

// Turns fragments into the item that they belong to: what goes in, what comes out, and what it costs.
class ComposeWindow : public PopWindow {
 public:
  // The function hears how the composition ended, also when the window has closed by then.
  ComposeWindow(const ComposePlan& plan, std::function<void(bool success)> composed);

 private:
  void addIcons();
  void refreshCostColor();
  // In gold; nothing when there is nothing to compose, which the player is told.
  std::optional<int> price() const;
  void doCompose();
  void close();

  const ComposePlan plan;
  const std::function<void(bool success)> composed;
  PriceLine cost;
};

// Nothing opens for an item that makes nothing.
void openComposeWindow(int fragment, std::function<void(bool success)> composed);

}  // namespace qv::ui
