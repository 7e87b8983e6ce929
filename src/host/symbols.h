#pragma once

#include <string>

namespace host {

// The function of this program in which an address lies, as the program's own file lists it: those that
// belong to one source file alone, too, which the runtime cannot name. Mangled; "" when the file does not
// tell.
std::string functionInProgram(const void* address);

}  // namespace host
