#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/renderer.h"

// What an animation without a file shows. Pictures are made once for each resource and shared by all who play
// it.
namespace engine {

// Parts that a figure takes from others: the name of the part, and the resource that it comes from.
using Components = std::map<std::string, std::string, std::less<>>;

// One moment of an action.
struct Moment {
  std::string_view action;
  double share = 0;  // how far the action has come, 0 to 1
  double time = 0;   // seconds that it has played
  const Components* components = nullptr;
};

// What an action sounds like: the name of a sound, and how far the action has come when it begins. No name is
// silence.
struct ActionSound {
  std::string name;
  double share = 0;
};

class MovingPicture {
 public:
  virtual ~MovingPicture() = default;
  virtual ActionSound soundOf(std::string_view /*action*/) const { return {}; }
  // How long an action lasts of which no table tells.
  virtual double secondsOf(std::string_view /*action*/) const { return 1; }
  virtual bool isHeavy() const { return false; }
  virtual bool coversField() const { return false; }
  // The transform leads from the animation's own grid, 10 to a unit of a figure that stands 100 units high.
  virtual void draw(Renderer& renderer, const Transform& transform, Color4 color, const std::string& shader,
                    const Moment& moment) = 0;
};

// What strikes somebody is over before the next blow.
inline constexpr double impactSeconds = 0.45;

// Grid steps in a unit of the painted figures.
inline constexpr double gridSteps = 10;

// An effect by the words in its name: flames, frost, a slash, coins...
std::shared_ptr<MovingPicture> effectPicture(const std::string& resource);

// An effect of a skill that has a sign of its own in art/effects.txt; none for others.
std::shared_ptr<MovingPicture> spellPicture(std::string_view resource);

// Falling water, in points.
std::shared_ptr<MovingPicture> waterfallPicture();

// By the resource's name: figures of heroes and monsters, effects ("eff_..."), and pictures of the list
// art/pictures.txt that only sway a little ("spine/...").
std::shared_ptr<MovingPicture> movingPicture(const std::string& resource);

// Releases the pictures that nobody has played for so many seconds.
void collectMovingPictures(double elapsed, double lifetime);
// Makes all of them anew for whoever asks from now on.
void forgetMovingPictures();

}  // namespace engine
