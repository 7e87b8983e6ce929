#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/node.h"

// Moving figures and effects. While an animation has no file, a figure is painted: it breathes, walks,
// strikes, flinches and falls by the name of its action.
namespace engine {

// The scale at which the next animations are built.
void KorvaxSetAniScaleFactor(double scale);
double aniScaleFactor();

// Tells how long an action lasts: resource and action to seconds, 0 for unknown (then its picture knows).
// Handed in by the game.
void setAnimationDurations(std::function<double(std::string_view resource, std::string_view action)> lookup);

// Plays the sounds that belong to actions, by name; answers with the sound's id in audio.h, 0 for none.
// Handed in by the game.
void setAnimationSounds(std::function<int(const std::string& name)> play);

class MovingPicture;

// An animation that plays named actions. Only `update` moves it on.
class AnimationPlayer : public Node {
 public:
  AnimationPlayer(std::string resource, double scale = 1);
  ~AnimationPlayer() override;

  const std::string& resource() const { return source; }
  // From the beginning, also when it already plays.
  virtual void setAction(std::string_view name);
  // When the present one ends.
  void setNextAction(std::string_view name);
  const std::string& action() const { return current; }
  void setLoop(bool loop) { looping = loop; }
  void setActionElapsed(double seconds) { elapsed = seconds; }
  double actionElapsed() const { return elapsed; }
  void setActionSpeeder(double speed) { speeder = speed; }
  virtual void update(double dt, bool force = false);
  // Stands still for now: it only idles, and a window lies before it. Whoever moves it asks first.
  virtual bool rests() const;
  // True once an action that does not loop stands on its last picture.
  bool isTerminated() const { return terminated; }
  // It comes down so hard that the field shakes.
  bool isHeavy() const;
  // It belongs to the middle of the field, wherever its caster stands.
  bool coversField() const;

  // It is painted like that resource and moves like its own.
  void wear(const std::string& resource);
  void useShader(std::string name) { shader = std::move(name); }
  void useDefaultShader() { shader.clear(); }
  // Multiplies the present tint by real factors, also that of the effects on it.
  void tintBy(double red, double green, double blue);

  // Effects that ride on the figure; below 0 they lie behind it. One with an action "Loop" stays until
  // removed; all others end after their own time, or after so many seconds.
  int addEffect(const std::string& name, double z = 0, double seconds = 0);
  void removeEffectWithID(int id);
  // Nodes that ride on the figure.
  int addNode(const NodePtr& node, double z = 0, Point offset = {});
  void removeNodeWithID(int id);
  // Takes a part ("Weapon", "Head") from another figure.
  void setComponent(const std::string& name, const std::string& replacement) {
    components[name] = replacement;
  }
  // Stops what its action sounds like.
  void interruptSound();

 protected:
  void draw(Renderer& renderer, const DrawState& state) override;

  std::string source;
  std::string current;
  std::string next;
  std::string shader;
  double buildScale;
  double duration = 1;  // of the present action
  double elapsed = 0;   // of the present action
  double played = 0;    // since it was made, for what moves on and on
  double speeder = 1;
  double tintFactors[3] = {1, 1, 1};
  bool looping = false;
  bool terminated = false;

 private:
  struct Attached {
    int id;
    std::weak_ptr<Node> node;
  };
  void makeSound();

  std::shared_ptr<MovingPicture> picture;
  bool soundAhead = false;  // the present action has not been heard yet
  int soundId = 0;
  std::map<std::string, std::string, std::less<>> components;
  std::vector<Attached> attached;
  int lastId = 0;
};

// A figure: an action name decides what it does.
class KorvaxAnimation : public AnimationPlayer {
 public:
  using AnimationPlayer::AnimationPlayer;
  static void setgcTime(double seconds);
  static void gc(double elapsed);
  static void releaseAnimationFileInfo();
};

// An effect that plays at once.
class KorvaxAminationEffect : public AnimationPlayer {
 public:
  explicit KorvaxAminationEffect(std::string name);
};

// A skeleton. It moves by itself while it is in the running scene, until somebody calls `update`.
class SpineContainer : public AnimationPlayer {
 public:
  SpineContainer(std::string path, std::string name, double scale = 1);
  // Plays on and on; the listener hears "Complete" at the end of every pass.
  void playAnimation(std::string_view name);
  void setListener(std::function<void(std::string_view event)> listener) { hears = std::move(listener); }
  void update(double dt, bool force = false) override;
  bool rests() const override { return !hears && AnimationPlayer::rests(); }

 protected:
  void onEnter() override;
  void onExit() override;

 private:
  void advance(double dt, bool force);

  std::function<void(std::string_view)> hears;
  long ownTimer = 0;
  bool driven = false;
};

enum class AnimationKind { Frames = 0, Spine = 1, Armature = 2 };

}  // namespace engine
