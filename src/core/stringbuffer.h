#pragma once

#include <string>

#include "core/value.h"

namespace qv {

// A text that grows piece by piece, to stand where a log file is expected.
class StringBuffer {
 public:
  template <typename... Pieces>
  void write(const Pieces&... pieces) {
    (add(Value(pieces)), ...);
  }
  const std::string& text() const { return content; }
  void clear() { content.clear(); }

 private:
  void add(const Value& piece) { content += textOf(piece); }

  std::string content;
};

}  // namespace qv
