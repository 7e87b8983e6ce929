#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "engine/scene.h"
#include "engine/sprite.h"

namespace engine {

// Something in a menu that can be tapped: a node for each of its looks, and a function for the tap. Looks
// that are not given are the normal one; the content size is that of the look shown. Opacity and colour reach
// the looks.
class MenuItem : public Node {
 public:
  explicit MenuItem(NodePtr normal, NodePtr pressed = nullptr, NodePtr disabled = nullptr);

  void setHandler(std::function<void()> handler) { onTap = std::move(handler); }
  void setEnabled(bool enabled);
  bool enabled() const { return active; }
  void setPressed(bool pressed);
  // An area for touches in the item's own space, in place of the content size.
  void setTouchRect(const Rect& rect) { area = rect; }
  Rect touchRect() const { return area.value_or(Rect{0, 0, contentSize().width, contentSize().height}); }
  // What a tap does.
  virtual void activate();

 protected:
  void setLooks(NodePtr normal, NodePtr pressed, NodePtr disabled);

 private:
  void refresh();

  NodePtr normalLook;
  NodePtr pressedLook;
  NodePtr disabledLook;
  std::function<void()> onTap;
  std::optional<Rect> area;
  bool active = true;
  bool down = false;
};

// An item with two states; a tap changes the state before its function runs.
class MenuToggle : public MenuItem {
 public:
  struct State {
    NodePtr normal;
    NodePtr pressed;
  };
  MenuToggle(State first, State second);
  int selected() const { return state; }
  // Without a tap.
  void select(int index);
  void activate() override;

 private:
  State states[2];
  int state = 0;
};

// Holds items and swallows a touch that begins on an enabled, visible one; the first of them counts. A lift
// inside the item taps it.
class Menu : public Layer {
 public:
  static constexpr int defaultPriority = -120;
  explicit Menu(std::vector<std::shared_ptr<MenuItem>> items = {}, int priority = defaultPriority);
  void addItem(const std::shared_ptr<MenuItem>& item);

 private:
  bool onTouch(const Touch& touch);
  std::shared_ptr<MenuItem> itemAt(Point point) const;

  std::weak_ptr<MenuItem> held;
  std::optional<int> finger;
};

}  // namespace engine
