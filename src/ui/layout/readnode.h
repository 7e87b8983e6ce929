#pragma once

#include "ui/layout/element.h"
#include "ui/nodetable.h"

namespace qv::ui {

// Where the controls of a layout go when they are built: a layer of a panel, or a row of a list.
class ControlHost {
 public:
  virtual ~ControlHost() = default;
  // The control joins, gets its handlers by the names in the element and its node is attached.
  virtual void addControl(const ControlPtr& control, const Element& element) = 0;
  // Moves the animations of the layout, when there is a screen that does.
  virtual void addAnimation(const std::shared_ptr<AnimationPlayer>& /*animation*/) {}
};

// Builds node lists. Elements without a parent go to the root, named ones into the table.
class NodeReader {
 public:
  NodeReader(NodePtr root, NodeTable* names, ControlHost* controls = nullptr);

  void addNode(const NodeList& list);
  void addNode(const Element& element);

  // One element alone, attached nowhere; nullptr when it makes no node.
  static NodePtr build(const Element& element);

  // The steps of `config` and `layout` on a node that is there already.
  static void setConfig(const NodePtr& node, const Element& element);
  static void setLayout(const NodePtr& node, const Element& element, const NodeTable* names = nullptr);

 private:
  NodePtr make(const Element& element);
  NodePtr makeRow(const Element& element);
  NodePtr makeColumn(const Element& element);
  NodePtr makeWrappingRows(const Element& element);
  std::vector<struct FlowMember> buildMembers(const Element& element);
  void addBZButton(const Element& element);
  void addMenuButton(const Element& element);
  void addRichText(const Element& element);
  void addEditBox(const Element& element);
  void addControl(const Element& element);
  void attach(const NodePtr& node, const Element& element);
  void setNode(const NodePtr& node, const Element& element);

  NodePtr root;
  NodeTable* names;
  ControlHost* controls;
};

// Builds a node list into a layer of its own, or into the one given, and enters the named nodes into the
// table. The caller adds the layer where it wants it.
std::shared_ptr<Layer> editorui(const NodeList& list, NodeTable& names,
                                const std::shared_ptr<Layer>& container = nullptr);

// Values authored on the grid that is 1.28 times larger.
inline constexpr double gridUnit = 0.78125;
inline Point BZccp(double x, double y) {
  return {x * gridUnit, y * gridUnit};
}
inline Size BZSizeMake(double width, double height) {
  return {width * gridUnit, height * gridUnit};
}
inline Rect BZRectMake(double x, double y, double width, double height) {
  return {x * gridUnit, y * gridUnit, width * gridUnit, height * gridUnit};
}
inline double BZLen(double length) {
  return length / 1.28;
}

}  // namespace qv::ui
