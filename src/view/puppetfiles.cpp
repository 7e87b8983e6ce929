/*
 * Reads the XML files behind puppets, animations and effect groups into the plain structures that
 * Puppet and Effect play from. Each of the three loaders keeps its results in a static map and
 * enters a name before reading its file, so a file that fails leaves an entry with default values
 * and is not tried again while that entry is kept. Lookups that find nothing give null nodes,
 * which pugixml reads as having no children and no attributes, so the loops simply do not run.
 * Events and keyframes are sorted by time here, because the playing code relies on that order.
 */
#include <algorithm>
#include <cmath>
#include <pugixml.hpp>

#include "core/debug/qvebug.h"
#include "host/files.h"
#include "host/fromfiles.h"
#include "view/puppet.h"

namespace qv {
namespace {

// Each entry gives the puppet to read, then the folder to replace in its texture names and the
// folder to put there. "Lion" reads Civ/Orcs/Witch/Orc-Witch.Puppet and takes its pictures from
// Skin/Lion instead of Civ/Orcs/Witch.
const std::map<std::string, PuppetSkin> skins = {
    {"SNK", {"Civ/Human/Fighter/Hum-Fi", "Civ/Human/Fighter", "Skin/SNK"}},
    {"Lion", {"Civ/Orcs/Witch/Orc-Witch", "Civ/Orcs/Witch", "Skin/Lion"}},
    {"Sniper", {"Civ/Dwarf/Gunner/Dwf-Gunner", "Civ/Dwarf/Gunner", "Skin/Sniper"}},
    {"OK", {"Civ/Dwarf/Paladin/Dwf-Paladin", "Civ/Dwarf/Paladin", "Skin/OK"}}};

// An empty document, and a report, for a file that cannot be read.
pugi::xml_document readXml(const std::string& path) {
  pugi::xml_document document;
  const auto text = host::KorvaxGetFileData(path);
  if (!text) {
    QVDebug("missing file " + path);
  } else if (const auto result = document.load_buffer(text->data(), text->size()); !result) {
    QVDebug(path + ": " + result.description());
    // A failed parse can leave the part of the tree before the error; that is dropped, so callers
    // see all of a file or nothing.
    document.reset();
  }
  return document;
}

pugi::xml_node firstNamed(const pugi::xml_document& document, const std::string& name) {
  // Searches at any depth, not just the top, and answers a null node if there is none.
  return document.find_node([&](const pugi::xml_node& node) { return node.name() == name; });
}

// The children without the words between them.
std::vector<pugi::xml_node> elements(const pugi::xml_node& parent) {
  std::vector<pugi::xml_node> found;
  for (const pugi::xml_node& node : parent.children())
    if (node.type() == pugi::node_element) found.push_back(node);
  return found;
}

// A number without end counts as missing: nothing can be drawn there.
double number(const pugi::xml_node& node, const char* name, double missing = 0) {
  // The fallback is for an absent attribute. Text that is not a number reads as 0, also where the
  // fallback is 1.
  const double value = node.attribute(name).as_double(missing);
  return std::isfinite(value) ? value : missing;
}

Point translation(const pugi::xml_node& node) {
  return {number(node, "translationX"), number(node, "translationY")};
}

PuppetAnimInfo readAnimInfo(const pugi::xml_node& node) {
  PuppetAnimInfo anim{node.attribute("name").value(), {}};
  for (const pugi::xml_node& event : elements(node))
    anim.event_list.push_back({number(event, "Time"), event.attribute("Type").value(),
                               event.attribute("Filename").value(), event.attribute("Part").value(),
                               event.attribute("Attachment").value()});
  // Puppet::update stops at the first event that is not due, so an early one behind a late one
  // would wait. Stable, so events of the same time fire in the order of the file.
  std::ranges::stable_sort(anim.event_list, {}, &PuppetEvent::time);
  return anim;
}

}  // namespace

std::shared_ptr<const PuppetDescription> PuppetInfoGet(const std::string& resource) {
  static host::FromFiles<std::map<std::string, std::shared_ptr<PuppetDescription>>> kept;
  // A reference into the map: filling it below fills the kept entry. All puppets of one name share
  // the description.
  auto& info = kept.get()[resource];
  if (info) return info;
  info = std::make_shared<PuppetDescription>();
  // The pointer stays good because the table of skins is never changed.
  if (const auto skin = skins.find(resource); skin != skins.end()) info->skin = &skin->second;

  const auto document = readXml((info->skin ? info->skin->puppet : resource) + ".Puppet");
  const pugi::xml_node puppet = firstNamed(document, "puppet");
  for (const pugi::xml_node& node : elements(puppet.child("Attachments")))
    info->attachments[node.attribute("name").value()] = {node.attribute("textureName").value(),
                                                         translation(node), number(node, "rotation")};
  // Parts are drawn in the order of the file. If a type occurs twice, the later one replaces the
  // earlier and takes its later place.
  int order = 0;
  for (const pugi::xml_node& node : puppet.children("Part"))
    info->part_infos[node.attribute("type").value()] = {node.attribute("bone").value(),
                                                        node.attribute("defaultAttachment").value(), order++};
  // The key is the type, which setAnim is asked for; the name inside says which PuppetAnim file to
  // load.
  for (const pugi::xml_node& node : puppet.children("Anim"))
    info->anim_infos[node.attribute("type").value()] = readAnimInfo(node);
  return info;
}

// Takes the name with its ending, unlike the other two loaders, which add it themselves.
std::shared_ptr<const PuppetAnim> PuppetAnimGet(const std::string& file) {
  static host::FromFiles<std::map<std::string, std::shared_ptr<PuppetAnim>>> kept;
  auto& anim = kept.get()[file];
  if (anim) return anim;
  anim = std::make_shared<PuppetAnim>();
  const auto document = readXml(file);
  for (const pugi::xml_node& bone : elements(firstNamed(document, "anim"))) {
    // Two elements for the same bone put their frames into one list.
    auto& frames = anim->bone_infos[bone.attribute("name").value()];
    for (const pugi::xml_node& node : elements(bone)) {
      frames.push_back({number(node, "time"), translation(node), number(node, "scaleX", 1),
                        number(node, "scaleY", 1), number(node, "rotation"),
                        int(std::clamp(number(node, "alpha", 255), 0.0, 255.0))});
      // The latest frame of any bone ends the action: with last frames at 0.8 and 1.2 it is 1.2.
      // An animation without frames has a duration of 0 and is over at the first update that moves
      // the clock.
      anim->duration = std::max(anim->duration, frames.back().time);
    }
    std::ranges::stable_sort(frames, {}, &PuppetAnim::Keyframe::time);
  }
  return anim;
}

const Effect::Group& effectGroup(const std::string& name) {
  static host::FromFiles<std::map<std::string, Effect::Group>> kept;
  // Entries of a std::map stay in place when others are added. Effect holds a reference to its
  // group and isWithin compares addresses, so a container that moves its entries would break both.
  const auto [found, isNew] = kept.get().try_emplace(name);
  Effect::Group& group = found->second;
  if (!isNew) return group;
  const auto document = readXml(name + ".EffectGroup");
  const auto described = elements(document.document_element());
  if (described.empty()) return group;
  // Only the first element inside the root describes the group; others are ignored.
  const pugi::xml_node& node = described.front();
  // Multiplies the scale of each axis: a Scale of 2 with a ScaleX of 0.5 gives 1 across, and 2
  // upward if ScaleY is absent.
  const double scale = number(node, "Scale", 1);
  group = {.puppet = node.attribute("Filename").value(),
           .bone = node.attribute("Bone").value(),
           .start = node.attribute("start").as_string("Play"),
           .loop = node.attribute("loop").value(),
           .z = number(node, "Z"),
           .scaleX = scale * number(node, "ScaleX", 1),
           .scaleY = scale * number(node, "ScaleY", 1),
           .rotation = number(node, "Rotation")};
  return group;
}

}  // namespace qv
