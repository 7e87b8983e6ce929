#pragma once

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>

#include "ui/basescene.h"
#include "ui/controllers/listview.h"
#include "ui/layout/readnode.h"

namespace qv::ui {

// The functions that the controls of a layout call, by the names written in it. A screen fills it before it
// builds its panel:
//
//     logic.on("onClose", [this](int) { popScene(); });
//     logic.onRow("onMember", [this](ListRow& row, Point, int index) { showMember(index); });
class PanelLogic {
 public:
  void on(const std::string& name, std::function<void(int index)> handler) {
    handlers[name] = std::move(handler);
  }
  // The same for the button by which the player leaves, which the back key presses, too.
  void leaveBy(const std::string& name, std::function<void()> handler) {
    on(name, [handler = std::move(handler)](int) { handler(); });
    waysOut.insert(name);
  }
  bool leadsOut(const Value& name) const { return name.isText() && waysOut.contains(name.text()); }
  void onRow(const std::string& name, ListView::RowHandler handler) {
    rowHandlers[name] = std::move(handler);
  }

  // An empty function, and a log line that tells the place, for a name that nobody filled in.
  Button::Handler handler(const Value& name, const std::string& place) const;
  ListView::RowHandler rowHandler(const Value& name, const std::string& place) const;

 private:
  std::map<std::string, std::function<void(int)>> handlers;
  std::map<std::string, ListView::RowHandler> rowHandlers;
  std::set<std::string> waysOut;
};

// One layer of a panel with its nodes and controls. It hands a touch to the first control that takes it.
//
// A screen that has to see the touches itself, to drag the layer or to know where they end, sets a handler of
// its own on `mainLayer` and passes them on:
//
//     map.mainLayer->setTouchHandler([this](const Touch& event) {
//       if (drags(event)) map.cancelTouch();
//       return map.touch(event);
//     });
class PanelLayer : public ControlHost {
 public:
  PanelLayer(const LayerElement& element, const PanelLogic& logic, BaseScene* scene);
  ~PanelLayer() override;
  PanelLayer(const PanelLayer&) = delete;
  PanelLayer& operator=(const PanelLayer&) = delete;

  void addControl(const ControlPtr& control, const Element& element) override;
  void addAnimation(const std::shared_ptr<AnimationPlayer>& animation) override;

  // Answers "began" with true when a control takes the touch, or the layer takes them all.
  bool touch(const Touch& touch);
  // The control that is pressed lets go without a click.
  void cancelTouch();

  void setVisible(bool visible) { mainLayer->setVisible(visible); }
  bool getVisible() const { return mainLayer->visible(); }

  const std::shared_ptr<engine::ClipLayer> mainLayer;
  NodeTable ui;

 private:
  bool began(const Touch& touch);

  const PanelLogic& logic;
  BaseScene* scene;
  std::vector<ControlPtr> controls;
  ControlPtr activeController;
  ControlPtr focusController;
  int finger = 0;  // that holds the active control
  bool alert = false;
  Lifetime lifetime;
};

// A part of a screen that a layout describes: layers with their nodes and controls. It lives as long as the
// screen holds it; what it drew goes with its root. Layers marked `delayLoad` are built when they are first
// asked for.
class Panel {
 public:
  // Into the engine scene of a screen, or into any node.
  Panel(BaseScene& scene, const LayerList& layers, const PanelLogic& logic);
  Panel(const NodePtr& root, const LayerList& layers, const PanelLogic& logic, BaseScene* scene = nullptr);
  Panel(const Panel&) = delete;
  Panel& operator=(const Panel&) = delete;

  // The layer of that name; an error when the layout has none.
  PanelLayer& layer(const std::string& name);
  // Named nodes and controls of any layer that was built, or nullptr.
  Named<Node> node(std::string_view name) const { return get<Node>(name); }
  template <typename Kind>
  Named<Kind> get(std::string_view name) const {
    for (const auto& [layerName, layer] : layers) {
      if (auto found = layer->ui.template get<Kind>(name)) return found;
    }
    return {nullptr, name};
  }
  template <typename Kind = Control>
  Named<Kind> control(std::string_view name) const {
    for (const auto& [layerName, layer] : layers) {
      if (auto found = layer->ui.template control<Kind>(name)) return found;
    }
    return {nullptr, name};
  }
  void setVisible(bool visible);

 private:
  PanelLayer& build(const LayerElement& element);

  // What is drawn upon may own the screen that owns this.
  std::weak_ptr<Node> root;
  const LayerList& description;
  PanelLogic logic;
  BaseScene* scene;
  std::map<std::string, std::unique_ptr<PanelLayer>> layers;
};

}  // namespace qv::ui
