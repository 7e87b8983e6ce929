#pragma once

#include <string>

// Pictures that the roster and the hero window share.
namespace qv::ui::herodetailres {

// The sign of the hero's main attribute.
std::string typeIcon(int tid);
// The plus on a slot whose item can be had: green when the hero may wear it now.
std::string plusIcon(bool levelEnough);

}  // namespace qv::ui::herodetailres
