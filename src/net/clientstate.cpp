#include "net/clientstate.h"

namespace qv {

ClientState& clientState() {
  static ClientState state;
  return state;
}

}  // namespace qv
