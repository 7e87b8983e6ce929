#pragma once

#include <utility>

#include "core/hook.h"

// How scripts replace what single objects do. A unit, a skill, a buff and so on behave as their class says
// until somebody asks for their `operations()`. From then on the object has a hook for each replaceable
// operation, filled with the class's own behaviour, and every call goes through it. Objects that no script
// touches pay one test of a pointer for this.
namespace qv::battle {

// The class's own behaviour of one object, as the first link of a hook.
template <auto Method, typename Object>
auto own(Object& object) {
  return [target = &object](auto... arguments) { return (target->*Method)(std::move(arguments)...); };
}

}  // namespace qv::battle
