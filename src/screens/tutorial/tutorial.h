#pragma once

// Leads a new player from step to step. Screens offer the steps and say when one has been followed
// (ui/guide.h); here is decided whose turn it is, what is shown, and what counts as done.
namespace qv::tutorial {

void load();

}  // namespace qv::tutorial
