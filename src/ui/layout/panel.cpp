#include "ui/layout/panel.h"

#include <algorithm>
#include <stdexcept>

#include "host/log.h"
#include "host/protect.h"
#include "ui/controllers/button.h"

namespace qv::ui {

namespace {

template <typename Handlers>
typename Handlers::mapped_type handlerNamed(const Handlers& handlers, const Value& name,
                                            const std::string& place) {
  if (name.isNil()) return {};
  auto found = handlers.find(name.text());
  if (found != handlers.end()) return found->second;
  host::KorvaxLog(place + ": nobody handles \"" + name.text() + "\"");
  return {};
}

}  // namespace

Button::Handler PanelLogic::handler(const Value& name, const std::string& place) const {
  return handlerNamed(handlers, name, place);
}

ListView::RowHandler PanelLogic::rowHandler(const Value& name, const std::string& place) const {
  return handlerNamed(rowHandlers, name, place);
}

PanelLayer::PanelLayer(const LayerElement& element, const PanelLogic& logic, BaseScene* scene)
    : mainLayer(make<engine::ClipLayer>()), logic(logic), scene(scene) {
  if (element.layerColor) mainLayer->addChild(make<engine::ColorLayer>(*element.layerColor), -1);
  mainLayer->setVisible(element.initVisible);
  if (!element.touchInfo) return;
  alert = element.touchInfo->alert;
  mainLayer->setTouchHandler(
      [this](const Touch& event) {
        bool claimed = false;
        host::protect([&] { claimed = touch(event); });
        return claimed;
      },
      element.touchInfo->iPriority, element.touchInfo->bSwallowsTouches);
}

void PanelLayer::addControl(const ControlPtr& control, const Element& element) {
  const Value& base = element.base;
  if (auto list = std::dynamic_pointer_cast<ListView>(control)) {
    list->setPanelLogic(&logic);
    list->setHandler(logic.rowHandler(base["handleName"], element.place),
                     logic.rowHandler(base["downhandleName"], element.place),
                     logic.rowHandler(base["uphandleName"], element.place),
                     logic.rowHandler(base["movehandleName"], element.place));
  } else if (auto button = std::dynamic_pointer_cast<Button>(control)) {
    button->setHandler(logic.handler(base["handleName"], element.place),
                       logic.handler(base["downHandleName"], element.place),
                       logic.handler(base["upHandleName"], element.place));
    NodePtr parent = base.has("parent") ? ui[base["parent"].text()] : mainLayer;
    if (parent) parent->addChild(button->node(), base["z"].number());
  }
  if (base.has("name")) ui.set(base["name"].text(), control);
  controls.push_back(control);
}

void PanelLayer::addAnimation(const std::shared_ptr<AnimationPlayer>& animation) {
  if (scene) scene->addFca(animation);
}

bool PanelLayer::touch(const Touch& touch) {
  if (!mainLayer->visible()) return false;
  if (focusController && !focusController->isContainPoint(touch.point)) focusController->lostFocus();
  if (touch.phase == TouchPhase::Began) {
    // A control may build further ones while it is asked.
    auto offered = controls;
    for (const ControlPtr& control : offered) {
      if (!control->touch(touch)) continue;
      activeController = focusController = control;
      control->setFocus();
      return true;
    }
  } else if (touch.phase == TouchPhase::Moved && activeController) {
    activeController->touch(touch);
  } else if (activeController) {
    auto control = std::exchange(activeController, nullptr);
    if (touch.phase == TouchPhase::Ended) {
      control->touch(touch);
    } else {
      control->cancelTouch();
    }
    return true;
  }
  return alert;
}

Panel::Panel(BaseScene& scene, const LayerList& layers, const PanelLogic& logic)
    : Panel(scene.scene, layers, logic, &scene) {}

Panel::Panel(const NodePtr& root, const LayerList& layers, const PanelLogic& logic, BaseScene* scene)
    : root(root), description(layers), logic(logic), scene(scene) {
  for (const LayerElement& element : description) {
    if (!element.delayLoad) build(element);
  }
}

Panel::~Panel() {
  // The nodes may outlive the panel, while their scene leaves the screen.
  for (auto& [name, layer] : layers) layer->mainLayer->removeTouchHandler();
}

PanelLayer& Panel::build(const LayerElement& element) {
  auto layer = std::make_unique<PanelLayer>(element, logic, scene);
  if (NodePtr parent = root.lock()) parent->addChild(layer->mainLayer, element.z);
  NodeReader(layer->mainLayer, &layer->ui, layer.get()).addNode(element.uiRes);
  return *(layers[element.layerName] = std::move(layer));
}

PanelLayer& Panel::layer(const std::string& name) {
  auto found = layers.find(name);
  if (found != layers.end()) return *found->second;
  auto element = std::find_if(description.begin(), description.end(),
                              [&](const LayerElement& entry) { return entry.layerName == name; });
  if (element == description.end()) throw std::logic_error("the panel has no layer \"" + name + "\"");
  return build(*element);
}

NodePtr Panel::node(std::string_view name) const {
  for (const auto& [layerName, layer] : layers) {
    if (NodePtr found = layer->ui[name]) return found;
  }
  return nullptr;
}

void Panel::setVisible(bool visible) {
  for (auto& [name, layer] : layers) layer->setVisible(visible);
}

}  // namespace qv::ui
