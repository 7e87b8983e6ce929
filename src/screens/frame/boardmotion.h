#pragma once

#include <vector>

namespace qv::ui {

// How long the shortcut board is while it opens or closes. It shoots out past its full length and springs
// back, and it lets its buttons go, or takes them in, as its edge passes them.
class BoardMotion {
 public:
  enum class Direction { Opening, Closing };
  BoardMotion(Direction direction, double height);

  // Moves on by a frame and answers the buttons, counted from 1, that its edge has passed.
  std::vector<int> step(double dt);

  double height() const { return length; }
  bool done() const { return over; }

 private:
  void open(double dt);
  void close(double dt);

  Direction direction;
  double length;
  double speed;
  double acceleration;
  int phase = 1;  // of opening: out, back, and back ever slower
  bool over = false;
};

}  // namespace qv::ui
