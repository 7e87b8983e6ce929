#pragma once

// Questions about the game with their answers, and the ways to ask for help.
namespace qv::helpsupport {

// Opens the panel over the running screen, unless it is open there already.
void create();

}  // namespace qv::helpsupport
