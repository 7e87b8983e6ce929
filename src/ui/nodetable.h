#pragma once

#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>

#include "ui/controllers/control.h"
#include "view/resources.h"

namespace qv::ui {

// What a layout holds under a name, or nullptr. Whoever uses a missing one all the same gets an error that
// names it: a fault in a layout costs the screen that needs it, never the whole game. A plain NodePtr would not,
// so keep it as `const auto board = ui["board"]`.
template <typename Kind>
class Named : public std::shared_ptr<Kind> {
 public:
  Named(std::shared_ptr<Kind> found, std::string_view name) : std::shared_ptr<Kind>(std::move(found)) {
    if (!*this) missing = name;
  }
  Kind* operator->() const {
    if (!*this) throw std::logic_error("the layout holds no \"" + missing + "\"");
    return this->get();
  }
  Kind& operator*() const { return *operator->(); }

 private:
  std::string missing;
};

// The named nodes of a screen, as its layouts made them. Asking for one that is missing or gone answers
// nullptr, which everything that draws takes without complaint. A node without a name of its own gets the one
// that it has here.
class NodeTable {
 public:
  void set(const std::string& name, const NodePtr& node);
  void set(const std::string& name, const ControlPtr& control);
  void clear() { nodes.clear(); }

  Named<Node> operator[](std::string_view name) const { return {find(name), name}; }
  // The node as what it is, such as `ui.get<Label>("title")`.
  template <typename Kind>
  Named<Kind> get(std::string_view name) const {
    return {std::dynamic_pointer_cast<Kind>(find(name)), name};
  }
  // The control of that name, such as `ui.control<ListView>("members")`.
  template <typename Kind = Control>
  Named<Kind> control(std::string_view name) const {
    auto found = nodes.find(name);
    return {found == nodes.end() ? nullptr : std::dynamic_pointer_cast<Kind>(found->second.control), name};
  }

  struct Entry {
    std::weak_ptr<Node> node;
    ControlPtr control;
  };
  const std::map<std::string, Entry, std::less<>>& entries() const { return nodes; }

 private:
  NodePtr find(std::string_view name) const;

  std::map<std::string, Entry, std::less<>> nodes;
};

}  // namespace qv::ui
