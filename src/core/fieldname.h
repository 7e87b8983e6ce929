#pragma once

#include <algorithm>
#include <initializer_list>
#include <string_view>

#include "core/schemafields.h"

namespace qv {

// The name of a field, as written in the code: one that no message of the schema has does not compile.
class FieldName : public std::string_view {
 public:
  consteval FieldName(const char* name) : std::string_view(name) {
    if (!std::ranges::binary_search(schemaFields, *this)) throw "no message in data/schema has this field";
  }
};

// Several of them, as in: for (const FieldName side : FieldNames{"_self_heroes", "_oppo_heroes"})
using FieldNames = std::initializer_list<FieldName>;

}  // namespace qv
