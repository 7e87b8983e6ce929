#pragma once

#include <functional>
#include <vector>

namespace qv::ui {

// Everything that is loaded between sign-in and the first scene of play: the looks of pictures, then the data
// tables. It goes on piece by piece, so that the loading screen stays alive.
class StartLoading {
 public:
  StartLoading();

  // Loads for about so long, and at least one piece. A piece that fails throws, and would fail again.
  void advance(double seconds);
  bool done() const { return next == pieces.size(); }
  // From 0 to 1.
  double progress() const { return pieces.empty() ? 1 : double(next) / double(pieces.size()); }

 private:
  std::vector<std::function<void()>> pieces;
  size_t next = 0;
};

}  // namespace qv::ui
