/*
 * Builds the layers of a panel from their descriptions and passes touches on to the controls in
 * them. Panel builds layers without delayLoad at once and the others when they are first asked for
 * by name. A PanelLayer connects its buttons and lists with the handlers that PanelLogic knows by
 * name. The control that takes the beginning of a touch is remembered together with the finger,
 * and gets what follows until the touch ends or is cancelled.
 */
#include "ui/layout/panel.h"

#include <algorithm>
#include <stdexcept>

#include "host/log.h"
#include "host/protect.h"
#include "ui/back.h"
#include "ui/controllers/button.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

// No name gives an empty handler in silence; a name that nobody handles gives one too, but is
// logged with its place in the layout.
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
  // At -1 the colour lies behind the children that stand at 0 or above.
  if (element.layerColor) mainLayer->addChild(make<engine::ColorLayer>(*element.layerColor), -1);
  mainLayer->setVisible(element.initVisible);
  if (!element.touchInfo) return;
  alert = element.touchInfo->alert;
  // The handler holds a bare pointer to this layer, which is why the destructor has to remove it.
  mainLayer->setTouchHandler(
      [this](const Touch& event) {
        // A local variable, because the touch may close the panel and this layer with it before
        // the answer is returned.
        bool claimed = false;
        host::protect([&] { claimed = touch(event); });
        return claimed;
      },
      element.touchInfo->iPriority, element.touchInfo->bSwallowsTouches);
}

PanelLayer::~PanelLayer() {
  // The nodes may outlive the panel, while their scene leaves the screen.
  mainLayer->removeTouchHandler();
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
    NodePtr parent = mainLayer;
    // The parent must already be in ui, so it has to be built before the button. If the name gives
    // no node, the button is not put into the tree.
    if (base.has("parent")) parent = ui[base["parent"].text()];
    if (parent) parent->addChild(button->node(), base["z"].number());
    const bool leadsOut = logic.leadsOut(base["handleName"]);
    if (leadsOut) markWayOut(button->node());
    if (leadsOut || element.layout["inWindow"].flag()) keepInWindow(button->node());
  }
  if (base.has("name")) ui.set(base["name"].text(), control);
  // The order here is the order in which began offers a touch, so of two controls that overlap the
  // one added first is asked first.
  controls.push_back(control);
}

void PanelLayer::addAnimation(const std::shared_ptr<AnimationPlayer>& animation) {
  if (scene) scene->addFca(animation);
}

bool PanelLayer::touch(const Touch& touch) {
  const bool shown = mainLayer->visibleInTree();
  if (shown && touch.phase == TouchPhase::Began) return began(touch);
  // Later parts of a touch take the focus away as well once they lie outside the focused control;
  // turning the wheel leaves it.
  if (shown && focusController && !touch.wheel && !focusController->isContainPoint(touch.point)) {
    focusController->lostFocus();
  }
  // A touch that no control here follows, or that of another finger, is claimed by an alert layer
  // alone, and only while it is visible.
  if (!activeController || touch.finger != finger) return shown && alert;
  if (shown && touch.phase == TouchPhase::Moved) {
    activeController->touch(touch);
    return alert;
  }
  // The control is taken out of the member before it is called, so the touch is over here whatever
  // the call sets off, and the local pointer keeps the control alive.
  auto control = std::exchange(activeController, nullptr);
  if (shown && touch.phase == TouchPhase::Ended) {
    control->touch(touch);
  } else {
    // Also reached when the layer was hidden during the touch: the control is then told of a
    // cancel and not of an end.
    control->cancelTouch();
  }
  return true;
}

void PanelLayer::cancelTouch() {
  if (auto control = std::exchange(activeController, nullptr)) control->cancelTouch();
}

// The first control that takes the touch gets all of it; a second finger has to wait.
bool PanelLayer::began(const Touch& touch) {
  if (activeController && touch.finger != finger) return alert;
  // Copied before any control is called, and life is watched from here, because those calls may
  // destroy this layer.
  const bool claims = alert;
  const auto life = lifetime.watch();
  // The same finger can begin again while its last touch is still open; that one is cancelled
  // first.
  cancelTouch();
  if (focusController && !touch.wheel && !focusController->isContainPoint(touch.point)) {
    auto control = focusController;
    control->lostFocus();
  }
  // A control may build further ones while it is asked, or close the panel.
  auto offered = controls;
  for (const ControlPtr& control : offered) {
    const bool taken = control->touch(touch);
    // The layer is gone, so no member may be used from here on; the touch counts as taken.
    if (life.expired()) return true;
    if (!taken) continue;
    finger = touch.finger;
    activeController = control;
    // The wheel makes a control active without moving the remembered focus to it.
    if (!touch.wheel) focusController = control;
    control->setFocus();
    return true;
  }
  return claims;
}

Panel::Panel(BaseScene& scene, const LayerList& layers, const PanelLogic& logic)
    : Panel(scene.scene, layers, logic, &scene) {}

Panel::Panel(const NodePtr& root, const LayerList& layers, const PanelLogic& logic, BaseScene* scene)
    : root(root), description(layers), logic(logic), scene(scene) {
  for (const LayerElement& element : description) {
    if (!element.delayLoad) build(element);
  }
}

PanelLayer& Panel::build(const LayerElement& element) {
  auto layer = std::make_unique<PanelLayer>(element, logic, scene);
  // The root is held weakly: if it is gone, the layer is still built, but hangs in no tree.
  if (NodePtr parent = root.lock()) parent->addChild(layer->mainLayer, element.z);
  NodeReader(layer->mainLayer, &layer->ui, layer.get()).addNode(element.uiRes);
  // Entered after its nodes are built, so asking layer() for this name during that time would
  // build a second one.
  return *(layers[element.layerName] = std::move(layer));
}

PanelLayer& Panel::layer(const std::string& name) {
  auto found = layers.find(name);
  if (found != layers.end()) return *found->second;
  auto element = std::find_if(description.begin(), description.end(),
                              [&](const LayerElement& entry) { return entry.layerName == name; });
  // Thrown to the caller, since it is code that asks for a layer the layout does not describe.
  if (element == description.end()) throw std::logic_error("the panel has no layer \"" + name + "\"");
  return build(*element);
}

void Panel::setVisible(bool visible) {
  // Reaches the layers built so far; one built later starts with its own initVisible.
  for (auto& [name, layer] : layers) layer->setVisible(visible);
}

}  // namespace qv::ui
