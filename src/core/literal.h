#pragma once

#include <string>
#include <string_view>

#include "core/value.h"

// The text form in which dumps, records and styles are kept: every value reads back as it was.
//
//     {
//       ["name"] = "Axe\n",
//       [1] = 0.5,
//       ["tags"] = {},
//     }
//
// Values are nil, true, false, numbers (also inf, -inf and nan), texts and tables. Inside a text "\n", "\"",
// "\\" and
// "\xHH" stand for a line break, a quote, a backslash and any byte. Blanks between the signs mean nothing.
namespace qv {

std::string serialize(const Value& value);

// Throws std::runtime_error with the line when the text is no value.
Value readLiteral(std::string_view text);

// The value of a JSON text; arrays become lists. Throws std::runtime_error when it is none.
Value readJson(std::string_view text);

}  // namespace qv
