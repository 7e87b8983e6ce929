#include "ui/nodetable.h"

namespace qv::ui {

NodePtr NodeTable::operator[](std::string_view name) const {
  auto found = nodes.find(name);
  if (found == nodes.end()) return nullptr;
  // A control may have made itself a new node since.
  return found->second.control ? found->second.control->node() : found->second.node.lock();
}

}  // namespace qv::ui
