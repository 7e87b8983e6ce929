#pragma once

#include <string>

namespace qv {

// Whoever explains something must not stand before it: neither before what the step points at, nor before
// what her words are about, nor before anybody who fights.
void expectAssistantAside(const std::string& step);

}  // namespace qv
