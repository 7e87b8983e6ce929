#pragma once

#include <memory>
#include <utility>

namespace qv {

// Tells callbacks whether the object they act on still lives. It is a member of that object and dies with it.
class Lifetime {
 public:
  Lifetime() : token(std::make_shared<char>()) {}
  // A copied object has a life of its own.
  Lifetime(const Lifetime&) : Lifetime() {}
  Lifetime& operator=(const Lifetime&) { return *this; }

  std::weak_ptr<const void> watch() const { return token; }

  // The function for as long as the object lives; afterwards it does nothing and answers nothing.
  template <typename Function>
  auto guard(Function function) const {
    return [life = watch(), function = std::move(function)](auto&&... arguments) mutable {
      using Answer = decltype(function(std::forward<decltype(arguments)>(arguments)...));
      if (auto alive = life.lock()) return function(std::forward<decltype(arguments)>(arguments)...);
      return Answer();
    };
  }

 private:
  std::shared_ptr<char> token;
};

}  // namespace qv
