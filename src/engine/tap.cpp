/*
 * Calls what a tap does directly, or hands it to the runner set last; an empty runner restores the
 * plain call.
 */
#include "engine/tap.h"

#include <utility>

namespace engine {
namespace {

std::function<void(const std::function<void()>&)> tapRunner;

}  // namespace

void runTap(const std::function<void()>& act) {
  tapRunner ? tapRunner(act) : act();
}

void setTapRunner(std::function<void(const std::function<void()>&)> runner) {
  tapRunner = std::move(runner);
}

}  // namespace engine
