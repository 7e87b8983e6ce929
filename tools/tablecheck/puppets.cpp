// The figures put together from pictures, data/puppets.

#include <algorithm>
#include <filesystem>
#include <map>
#include <pugixml.hpp>
#include <set>

#include "check.h"
#include "engine/paint.h"
#include "host/files.h"
#include "host/listfile.h"
#include "host/spelling.h"
#include "view/puppet.h"

namespace {

// What an element may say: numbers, and words.
struct Sayings {
  std::vector<std::string> numbers, words;
};
// Names are matched by case: Anim takes a type and a name, while anim may hold no field at all. An
// element with empty braces is allowed, but each field on it is reported as unknown.
const std::map<std::string, Sayings> elements = {
    {"Attachment", {{"translationX", "translationY", "rotation"}, {"name", "textureName"}}},
    {"Part", {{}, {"type", "bone", "defaultAttachment"}}},
    {"Anim", {{}, {"type", "name"}}},
    {"Event", {{"Time"}, {"Type", "Filename", "Part", "Attachment"}}},
    {"bone", {{}, {"name"}}},
    {"frame", {{"time", "translationX", "translationY", "scaleX", "scaleY", "rotation", "alpha"}, {}}},
    {"Effect", {{"Z", "Scale", "ScaleX", "ScaleY", "Rotation"}, {"Filename", "Bone", "start", "loop"}}},
    {"puppet", {}},
    {"Attachments", {}},
    {"anim", {}},
    {"effects", {}}};

// Holds the whole text of one file beside the parsed tree, because pugixml gives only offsets and
// tell() needs the text to turn them into line numbers.
class PuppetFile {
 public:
  // A file that cannot be read becomes an empty text. pugixml finds no document element in that,
  // so check() reports it like a broken file.
  PuppetFile(Report& report, const std::filesystem::path& path)
      : report(report),
        name("data/puppets/" + path.filename().string()),
        text(host::readFile(path).value_or("")) {}

  void check() {
    pugi::xml_document document;
    if (const auto result = document.load_string(text.c_str()); !result) {
      tell(result.offset, std::string("nothing can be read from here on: ") + result.description());
    } else {
      checkBelow(document);
    }
  }

 private:
  void tell(std::ptrdiff_t offset, const std::string& what) {
    const auto line = 1 + std::count(text.begin(), text.begin() + offset, '\n');
    report.mistake(name + ":" + std::to_string(line) + ": " + what);
  }
  void expectKnown(const pugi::xml_node& node, const std::string& word, const std::string& kind,
                   const std::vector<std::string>& known) {
    // notKnown gives the finished message, or an empty string if the word is among the known ones.
    const std::string mistake = host::notKnown(word, kind, known);
    if (!mistake.empty()) tell(node.offset_debug(), mistake);
  }

  void checkBelow(const pugi::xml_node& parent) {
    for (const pugi::xml_node& node : parent.children()) {
      expectKnown(node, node.name(), "element", host::keysOf(elements));
      const auto found = elements.find(node.name());
      // An unknown element has been reported just above. Its fields and everything below it are
      // skipped, since no rule says what may stand there.
      if (found == elements.end()) continue;
      const auto& [numbers, words] = found->second;
      // Both kinds of field are allowed by name; the split into numbers and words matters only for
      // the range check below.
      std::vector<std::string> known = words;
      known.insert(known.end(), numbers.begin(), numbers.end());
      for (const pugi::xml_attribute& field : node.attributes()) {
        expectKnown(node, field.name(), std::string("field of ") + node.name(), known);
        if (field.value()[0] == '\0') tell(node.offset_debug(), std::string(field.name()) + " is empty");
        const bool isNumber = std::find(numbers.begin(), numbers.end(), field.name()) != numbers.end();
        // Text that is no number counts as 1e9, so it fails the same comparison as a number that
        // is too large. The limit of 360 holds for times, scales and shifts as well as for angles.
        if (isNumber && std::abs(host::numberIn(field.value()).value_or(1e9)) > 360)
          tell(node.offset_debug(),
               std::string(field.name()) + ": \"" + field.value() + "\" is no number from -360 to 360");
      }
      checkReferences(node);
      if (std::string_view(node.name()) == "Anim") checkAction(node);
      checkBelow(node);
    }
  }

  // Runs for each known element, whatever its kind. A missing attribute reads as an empty string
  // in pugixml, and each check passes over that.
  void checkReferences(const pugi::xml_node& node) {
    const std::string picture = node.attribute("textureName").value();
    if (!picture.empty() && !engine::isListedPicture(picture))
      expectKnown(node, picture, "picture of data/art/pictures.txt", engine::listedPictures());
    for (const char* field : {"defaultAttachment", "Attachment"}) {
      const std::string attachment = node.attribute(field).value();
      if (!attachment.empty())
        expectKnown(node, attachment, "attachment of this figure",
                    namesBelow(node.root().first_child().child("Attachments")));
    }
    const std::string element = node.name();
    // An Anim named "walk" needs walk.PuppetAnim. An Event adds .EffectGroup to its Filename, and
    // other elements add .Puppet.
    const std::string file = element == "Anim"
                                 ? node.attribute("name").value() + std::string(".PuppetAnim")
                                 : node.attribute("Filename").value() +
                                       std::string(element == "Event" ? ".EffectGroup" : ".Puppet");
    // Without a name only the ending is left, which begins with a dot; such an element refers to
    // no file.
    if (file[0] != '.' && !host::KorvaxGetResourcePath(file))
      tell(node.offset_debug(), "there is no file data/" + file);
  }

  // An action moves every part of the figure.
  void checkAction(const pugi::xml_node& action) {
    const std::string file = action.attribute("name").value() + std::string(".PuppetAnim");
    // checkReferences has already told of a missing file, so nothing is said here a second time.
    if (!host::KorvaxGetResourcePath(file)) return;
    const std::vector<std::string> bones = host::keysOf(qv::PuppetAnimGet(file)->bone_infos);
    // The parts are looked for beside the Anim element, under the same parent, and each must name
    // a bone that the action's file contains.
    for (const pugi::xml_node& part : action.parent().children("Part"))
      expectKnown(part, part.attribute("bone").value(), "bone that data/" + file + " moves", bones);
  }

  static std::vector<std::string> namesBelow(const pugi::xml_node& parent) {
    std::vector<std::string> names;
    for (const pugi::xml_node& node : parent.children()) names.push_back(node.attribute("name").value());
    return names;
  }

  Report& report;
  const std::string name, text;
};

}  // namespace

void checkPuppets(Report& report) {
  for (const auto& file : std::filesystem::directory_iterator(host::packagedFolder() / "puppets"))
    PuppetFile(report, file.path()).check();
}
