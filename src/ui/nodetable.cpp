/*
 * Files nodes and controls by name and finds them again. A plain node is held weakly and may be
 * gone at a lookup, while a control is kept alive.
 */
#include "ui/nodetable.h"

namespace qv::ui {

namespace {

void nameNode(const NodePtr& node, const std::string& name) {
  if (node && node->name().empty()) node->setName(name);
}

}  // namespace

void NodeTable::set(const std::string& name, const NodePtr& node) {
  nameNode(node, name);
  nodes[name] = {node, nullptr};
}

void NodeTable::set(const std::string& name, const ControlPtr& control) {
  nameNode(control->node(), name);
  // Replaces what had this name. The control must not be null.
  nodes[name] = {control->node(), control};
}

NodePtr NodeTable::find(std::string_view name) const {
  auto found = nodes.find(name);
  if (found == nodes.end()) return nullptr;
  // A control may have made itself a new node since.
  return found->second.control ? found->second.control->node() : found->second.node.lock();
}

}  // namespace qv::ui
