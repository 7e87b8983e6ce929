#pragma once

#include <atomic>
#include <functional>
#include <typeinfo>
#include <utility>

namespace qv {

// Whether any replacement of one kind has ever run. The list is for tests, which look for replacements that
// nothing reaches.
struct HookUse {
  explicit HookUse(const char* replacement) : replacement(replacement), next(first.load()) {
    while (!first.compare_exchange_weak(next, this)) {
    }
  }
  void note() {
    if (!reached.load(std::memory_order_relaxed)) reached.store(true, std::memory_order_relaxed);
  }

  const char* replacement;  // its type
  std::atomic<bool> reached = false;
  HookUse* next;
  static inline std::atomic<HookUse*> first = nullptr;
};

template <typename Signature>
class Hook;

// An operation of one object that others may replace while it lives. A replacement gets the operation that it
// replaces as its first argument, so that it can add to it, change its result or leave it out.
template <typename Result, typename... Arguments>
class Hook<Result(Arguments...)> {
 public:
  using Operation = std::function<Result(Arguments...)>;

  Hook() = default;
  explicit Hook(Operation operation) : current(std::move(operation)) {}

  void operator=(Operation operation) { current = std::move(operation); }
  explicit operator bool() const { return static_cast<bool>(current); }

  Result operator()(Arguments... arguments) const { return current(std::forward<Arguments>(arguments)...); }

  // Puts `replacement(previous, arguments...)` in place of the present operation.
  template <typename Replacement>
  void replace(Replacement replacement) {
    static HookUse use(typeid(Replacement).name());
    current = [previous = std::move(current),
               replacement = std::move(replacement)](Arguments... arguments) mutable -> Result {
      use.note();
      return replacement(previous, std::forward<Arguments>(arguments)...);
    };
  }

 private:
  Operation current;
};

}  // namespace qv
