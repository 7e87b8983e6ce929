#include "core/memory.h"

namespace qv {

Memory& gameMemory() {
  // Never destroyed: what modules keep may need others of the program's objects for its own end.
  static Memory& memory = *new Memory;
  return memory;
}

}  // namespace qv
