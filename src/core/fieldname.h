#pragma once

#include <algorithm>
#include <initializer_list>
#include <string_view>

namespace qv {

// The fields of all messages in data/schema, sorted. The build writes this list.
inline constexpr std::string_view schemaFields[] = {
#include "core/schemafields.inc"
};

// The name of a field, as written in the code: one that no message of the schema has does not compile.
class FieldName {
 public:
  consteval FieldName(const char* name) : name(name) {
    if (!std::ranges::binary_search(schemaFields, this->name))
      throw "no message in data/schema has this field";
  }
  constexpr operator std::string_view() const { return name; }

  template <typename Stream>
  friend Stream& operator<<(Stream& stream, const FieldName& field) {
    stream << field.name;
    return stream;
  }

 private:
  // No base: clang 14 cannot make one at compile time.
  std::string_view name;
};

// Several of them, as in: for (const FieldName side : FieldNames{"_self_heroes", "_oppo_heroes"})
using FieldNames = std::initializer_list<FieldName>;

}  // namespace qv
