#include <algorithm>
#include <pugixml.hpp>

#include "core/debug/qvebug.h"
#include "host/files.h"
#include "host/fromfiles.h"
#include "view/puppet.h"

namespace qv {
namespace {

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
    document.reset();
  }
  return document;
}

pugi::xml_node firstNamed(const pugi::xml_document& document, const std::string& name) {
  return document.find_node([&](const pugi::xml_node& node) { return node.name() == name; });
}

Point translation(const pugi::xml_node& node) {
  return {node.attribute("translationX").as_double(), node.attribute("translationY").as_double()};
}

PuppetAnimInfo readAnimInfo(const pugi::xml_node& node) {
  PuppetAnimInfo anim{node.attribute("name").value(), {}};
  for (const pugi::xml_node& event : node.children())
    anim.event_list.push_back({event.attribute("Time").as_double(), event.attribute("Type").value(),
                               event.attribute("Filename").value(), event.attribute("Part").value(),
                               event.attribute("Attachment").value()});
  std::ranges::stable_sort(anim.event_list, {}, &PuppetEvent::time);
  return anim;
}

}  // namespace

std::shared_ptr<const PuppetDescription> PuppetInfoGet(const std::string& resource) {
  static host::FromFiles<std::map<std::string, std::shared_ptr<PuppetDescription>>> kept;
  auto& info = kept.get()[resource];
  if (info) return info;
  info = std::make_shared<PuppetDescription>();
  if (const auto skin = skins.find(resource); skin != skins.end()) info->skin = &skin->second;

  const auto document = readXml((info->skin ? info->skin->puppet : resource) + ".Puppet");
  const pugi::xml_node puppet = firstNamed(document, "puppet");
  for (const pugi::xml_node& node : puppet.child("Attachments").children())
    info->attachments[node.attribute("name").value()] = {
        node.attribute("textureName").value(), translation(node), node.attribute("rotation").as_double()};
  int order = 0;
  for (const pugi::xml_node& node : puppet.children("Part"))
    info->part_infos[node.attribute("type").value()] = {node.attribute("bone").value(),
                                                        node.attribute("defaultAttachment").value(), order++};
  for (const pugi::xml_node& node : puppet.children("Anim"))
    info->anim_infos[node.attribute("type").value()] = readAnimInfo(node);
  return info;
}

std::shared_ptr<const PuppetAnim> PuppetAnimGet(const std::string& file) {
  static host::FromFiles<std::map<std::string, std::shared_ptr<PuppetAnim>>> kept;
  auto& anim = kept.get()[file];
  if (anim) return anim;
  anim = std::make_shared<PuppetAnim>();
  const auto document = readXml(file);
  for (const pugi::xml_node& bone : firstNamed(document, "anim").children()) {
    auto& frames = anim->bone_infos[bone.attribute("name").value()];
    for (const pugi::xml_node& node : bone.children()) {
      frames.push_back({node.attribute("time").as_double(), translation(node),
                        node.attribute("scaleX").as_double(), node.attribute("scaleY").as_double(),
                        node.attribute("rotation").as_double(), int(node.attribute("alpha").as_double(255))});
      anim->duration = std::max(anim->duration, frames.back().time);
    }
    std::ranges::stable_sort(frames, {}, &PuppetAnim::Keyframe::time);
  }
  return anim;
}

const Effect::Group& effectGroup(const std::string& name) {
  static host::FromFiles<std::map<std::string, Effect::Group>> kept;
  const auto [found, isNew] = kept.get().try_emplace(name);
  Effect::Group& group = found->second;
  if (!isNew) return group;
  const auto document = readXml(name + ".EffectGroup");
  const pugi::xml_node node = document.document_element().first_child();
  const double scale = node.attribute("Scale").as_double(1);
  group = {.puppet = node.attribute("Filename").value(),
           .bone = node.attribute("Bone").value(),
           .start = node.attribute("start").as_string("Play"),
           .loop = node.attribute("loop").value(),
           .z = node.attribute("Z").as_double(),
           .scaleX = scale * node.attribute("ScaleX").as_double(1),
           .scaleY = scale * node.attribute("ScaleY").as_double(1),
           .rotation = node.attribute("Rotation").as_double()};
  return group;
}

}  // namespace qv
