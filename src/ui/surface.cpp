/*
 * Registers buttons by the names that their nodes have in a layout table, and fills in the node
 * and its pressed picture where the caller gave none.
 */
#include "ui/surface.h"

#include "ui/back.h"
#include "view/placement.h"

namespace qv::ui {

void Surface::onTap(const NodeTable& nodes, const ButtonName& name, std::function<void()> act,
                    ButtonClick button) {
  if (!button.button) button.button = nodes[name.name];
  if (!button.press) button.press = nodes[name.name + "_press"];
  button.clickHandler = std::move(act);
  btRegisterButtonClick({.key = name.name, .priority = name.level, .force = true}, std::move(button));
}

void Surface::leaveBy(const ButtonName& name, std::function<void()> act, ButtonClick button) {
  // Looked up first, because `button` is moved away in the next call and the node is still needed
  // after it.
  const NodePtr node = button.button ? button.button : NodePtr(ui[name.name]);
  onTap(name, std::move(act), std::move(button));
  markWayOut(node);
  keepInWindow(node);
}

}  // namespace qv::ui
