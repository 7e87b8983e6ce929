#pragma once

#include <functional>
#include <utility>

namespace qv {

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
    current = [previous = std::move(current),
               replacement = std::move(replacement)](Arguments... arguments) mutable -> Result {
      return replacement(previous, std::forward<Arguments>(arguments)...);
    };
  }

 private:
  Operation current;
};

}  // namespace qv
