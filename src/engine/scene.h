#pragma once

#include "engine/node.h"
#include "engine/touch.h"

namespace engine {

// The root of what the director shows. It has the size of the visible screen.
class Scene : public Node {
 public:
  Scene();
};

// A full-screen node that can take touches and keys. Its position is its lower left corner whatever the
// anchor; it scales and turns about its anchor, the centre by default.
//
// Whatever lies on top is asked first: "began" is offered to the children of the running scene from the
// uppermost down. Within one of them it goes by rising priority number, and from the top among equals; what
// lies in a swallowing layer comes just before that layer, whatever its number. A layer that claims a touch
// gets the rest of it; if it swallows, nobody behind it sees anything. Visibility plays no part: handlers
// look at it themselves.
class Layer : public Node {
 public:
  Layer();
  ~Layer() override;

  void setTouchHandler(TouchHandler handler, int priority = 0, bool swallow = false);
  void removeTouchHandler();
  // Switched off, a layer gets no touches, nor does what lies in it, and its own one under way is cancelled;
  // its place in the order stays.
  void setTouchEnabled(bool enabled);

  // Hears "backClicked" when the back key is pressed.
  void setKeyHandler(std::function<void(std::string_view event)> handler);

 protected:
  void onExit() override;

 private:
  friend class TouchDispatcher;

  TouchHandler touchHandler;
  std::function<void(std::string_view)> keyHandler;
  int priority = 0;
  bool registered = false;  // the dispatcher knows the layer
  bool swallows = false;
  bool touches = true;
};

// A layer filled with one colour. It takes touches also when it is clear.
class ColorLayer : public Layer {
 public:
  explicit ColorLayer(Color4 color);
  ColorLayer(Color4 color, Size size);

 protected:
  void draw(Renderer& renderer, const DrawState& state) override;
};

}  // namespace engine
