/*
 * Sets up nodes as large as the screen with their anchor in the middle, and rectangles of one
 * colour. A layer joins the director's touches when it gets a handler and lets go of touches under
 * way when that handler changes, touch is disabled or the layer leaves.
 */
#include "engine/scene.h"

#include "engine/director.h"
#include "engine/renderer.h"

namespace engine {

Scene::Scene() {
  standByCorner();
  setAnchor(0.5, 0.5);
  setContentSize(screenSize);
}

Layer::Layer() {
  standByCorner();
  setAnchor(0.5, 0.5);
  setContentSize(screenSize);
}

Layer::~Layer() {
  // What the handler belongs to is gone already.
  touchHandler = nullptr;
  if (registered) director().touches().remove(*this);
}

void Layer::setTouchHandler(TouchHandler handler, int number, bool swallow) {
  // A touch under way ends for the handler that began it.
  director().touches().release(*this);
  touchHandler = std::move(handler);
  priority = number;
  swallows = swallow;
  director().touches().add(*this);
}

// The layer stays registered, as its key handler may still be in use.
void Layer::removeTouchHandler() {
  touchHandler = nullptr;
  director().touches().release(*this);
}

void Layer::setTouchEnabled(bool enabled) {
  touches = enabled;
  if (!enabled) director().touches().release(*this);
}

void Layer::setKeyHandler(std::function<void(std::string_view event)> handler) {
  keyHandler = std::move(handler);
  // Nothing about the priority changes here, so a registered layer need not be added again.
  if (!registered) director().touches().add(*this);
}

void Layer::onExit() {
  if (registered) director().touches().release(*this);
  Node::onExit();
}

ColorLayer::ColorLayer(Color4 color) : ColorLayer(color, screenSize) {}

ColorLayer::ColorLayer(Color4 color, Size size) {
  setContentSize(size);
  setColor({color.r, color.g, color.b});
  setOpacity(color.a);
}

void ColorLayer::draw(Renderer& renderer, const DrawState& state) {
  // The colour comes from the drawing state, not from the constructor's argument.
  Color4 color = state.color();
  if (color.a > 0) {
    renderer.fillRect({0, 0, contentSize().width, contentSize().height}, state.transform, color);
  }
}

}  // namespace engine
