#pragma once

#include <deque>
#include <functional>
#include <optional>

namespace qv {

// A queue open at both ends that tells when something has left it. By then it already shows its new end.
template <typename Item>
class Queue {
 public:
  std::function<void(Item& popped)> onPop;

  int length() const { return static_cast<int>(items.size()); }
  // The items at the ends; nullptr when the queue is empty.
  Item* left() { return items.empty() ? nullptr : &items.front(); }
  Item* right() { return items.empty() ? nullptr : &items.back(); }

  void pushLeft(Item item) { items.push_front(std::move(item)); }
  void pushRight(Item item) { items.push_back(std::move(item)); }

  std::optional<Item> popLeft() {
    if (items.empty()) return std::nullopt;
    Item item = std::move(items.front());
    items.pop_front();
    if (onPop) onPop(item);
    return item;
  }
  std::optional<Item> popRight() {
    if (items.empty()) return std::nullopt;
    Item item = std::move(items.back());
    items.pop_back();
    if (onPop) onPop(item);
    return item;
  }

 private:
  std::deque<Item> items;
};

}  // namespace qv
