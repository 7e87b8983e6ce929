#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "ui/controllers/control.h"
#include "view/resources.h"

namespace qv::ui {

// The named nodes of a screen, as its layouts made them. Asking for one that is missing or gone answers
// nullptr, which everything that draws takes without complaint. A node without a name of its own gets the one
// that it has here.
class NodeTable {
 public:
  void set(const std::string& name, const NodePtr& node);
  void set(const std::string& name, const ControlPtr& control);
  void clear() { nodes.clear(); }

  NodePtr operator[](std::string_view name) const;
  // The node as what it is, such as `ui.get<Label>("title")`.
  template <typename Kind>
  std::shared_ptr<Kind> get(std::string_view name) const {
    return std::dynamic_pointer_cast<Kind>((*this)[name]);
  }
  // The control of that name, such as `ui.control<ListView>("members")`.
  template <typename Kind = Control>
  std::shared_ptr<Kind> control(std::string_view name) const {
    auto found = nodes.find(name);
    return found == nodes.end() ? nullptr : std::dynamic_pointer_cast<Kind>(found->second.control);
  }

  struct Entry {
    std::weak_ptr<Node> node;
    ControlPtr control;
  };
  const std::map<std::string, Entry, std::less<>>& entries() const { return nodes; }

 private:
  std::map<std::string, Entry, std::less<>> nodes;
};

}  // namespace qv::ui
