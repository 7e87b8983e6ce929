#pragma once

namespace qv::ui {

// Asks whether a hero who digs in the mines should come back. He is free when the server agrees.
void askToRecall(int hero);

}  // namespace qv::ui
