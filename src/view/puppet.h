#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "view/resources.h"

// Figures put together from pictures that ride on named bones. Three kinds of XML file describe them, each
// read once: NAME.Puppet lists pictures, parts and actions, NAME.PuppetAnim moves the bones of one action,
// and NAME.EffectGroup makes an effect of a puppet. data/puppets/ has examples.
namespace qv {

// A picture that a part can show, and its place inside the part.
struct PuppetAttachment {
  std::string textureName;
  Point translation;
  double rotation = 0;
};

struct PuppetPartInfo {
  std::string bone;
  std::string defaultAttachment;
  int order = 0;  // the lowest is drawn first
};

struct PuppetEvent {
  double time = 0;
  std::string type;
  std::string filename;
  std::string part;
  std::string attachment;
};

struct PuppetAnimInfo {
  std::string name;
  std::vector<PuppetEvent> event_list;  // by time
};

// Another look for a puppet: its pictures come from another folder.
struct PuppetSkin {
  std::string puppet;
  std::string from;
  std::string to;
};

// What a puppet moves like during one action. Bones jump from keyframe to keyframe.
struct PuppetAnim {
  struct Keyframe {
    double time = 0;
    Point translation;
    double scaleX = 1;
    double scaleY = 1;
    double rotation = 0;
    int alpha = 255;
  };
  std::map<std::string, std::vector<Keyframe>> bone_infos;  // by time
  double duration = 0;

  // The origin for no name and for a bone that does not move in this animation.
  Point getBonePosition(const std::string& bone_name, double time) const;
};
std::shared_ptr<const PuppetAnim> PuppetAnimGet(const std::string& file);

struct PuppetDescription {
  std::map<std::string, PuppetAttachment> attachments;
  std::map<std::string, PuppetPartInfo> part_infos;
  std::map<std::string, PuppetAnimInfo> anim_infos;
  const PuppetSkin* skin = nullptr;
};
// A file that cannot be read is reported and gives a puppet without parts.
std::shared_ptr<const PuppetDescription> PuppetInfoGet(const std::string& resource);

class Effect;

// Only `update` moves it on.
class Puppet : public Node {
 public:
  explicit Puppet(std::shared_ptr<const PuppetDescription> info);
  ~Puppet() override;

  void setLoop(bool repeat) { loop = repeat; }
  // From the beginning, with the pictures that the present action has changed put back. Answers false, with a
  // report, when the puppet has no such animation; the present one goes on then.
  bool setAnim(const std::string& anim_name);
  // Effects that ride on the puppet keep their own speed.
  void setActionSpeeder(double speed) { actionSpeeder = speed; }
  void update(double dt);
  // An effect of the same name gives way. A name that ends in ".cha" is one of the painted effects.
  void addEffect(const std::string& name);
  void removeEffect(const std::string& name);
  void tint(double r, double g, double b);

 protected:
  virtual void onAnimFinished();
  void restart();

 private:
  struct Part {
    const PuppetPartInfo* info;
    NodePtr node;
    std::shared_ptr<Sprite> sprite;
    std::string attachment_name;
    const std::vector<PuppetAnim::Keyframe>* frame_list = nullptr;
    size_t next_frame = 0;
  };
  // One of the two, by the ending of its name.
  struct Attached {
    std::shared_ptr<Effect> group;
    std::shared_ptr<AnimationPlayer> painted;
  };
  void attach(Part& part, const std::string& attachment_name);
  void updatePart(Part& part);
  void handleEvent(const PuppetEvent& event);
  void revertEvents();

  std::shared_ptr<const PuppetDescription> info;
  std::map<std::string, Part> parts;
  std::shared_ptr<const PuppetAnim> anim;
  const PuppetAnimInfo* anim_info = nullptr;
  double anim_time = 0;
  double actionSpeeder = 1;
  bool loop = false;
  size_t next_event = 0;
  std::map<std::string, Attached> effects;
};

// A puppet as an effect: it plays once when it comes into sight, then ends or goes on with another action.
class Effect : public Puppet {
 public:
  struct Group {
    std::string puppet;
    std::string bone;  // of the owner
    std::string start = "Play";
    std::string loop;
    double z = 0;
    double scaleX = 1;
    double scaleY = 1;
    double rotation = 0;
  };
  explicit Effect(const Group& group);

  const Group& group() const { return look; }
  bool isTerminated() const { return terminated; }
  void terminate() { terminated = true; }

 protected:
  void onEnter() override;
  void onAnimFinished() override;

 private:
  const Group& look;
  bool looping = false;
  bool terminated = false;
};
// The group of a name, read once and kept.
const Effect::Group& effectGroup(const std::string& name);

}  // namespace qv
