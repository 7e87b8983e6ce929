#include <map>
#include <sstream>

#include "engine/art/person.h"
#include "host/files.h"
#include "host/fromfiles.h"

namespace engine::art {
namespace {

// The looks from the list, and those made up for names that it lacks.
class PersonBook {
 public:
  PersonBook() {
    std::istringstream lines(host::KorvaxGetFileData("art/figures.txt").value_or(""));
    for (std::string line; std::getline(lines, line);) {
      std::istringstream fields(line);
      std::string name;
      std::string number;
      if (line.empty() || line[0] == '#' || !(fields >> name >> number)) continue;
      std::vector<std::string> words;
      for (std::string word; fields >> word;) words.push_back(word);
      descriptions[name] = words;
      if (number != "-") names[number] = name;
    }
  }

  const Person& find(std::string name) {
    const size_t slash = name.rfind('/');
    if (slash != std::string::npos) name = name.substr(slash + 1);
    name = name.substr(0, name.find('.'));
    const auto known = people.find(name);
    if (known != people.end()) return known->second;

    std::string key = name;
    if (key.ends_with("_s")) key.resize(key.size() - 2);
    const size_t digits = key.find_last_not_of("0123456789") + 1;
    if (!descriptions.contains(key) && digits < key.size()) {
      const auto numbered = names.find(key.substr(digits));
      key = digits > 0 && numbered != names.end() && key[digits - 1] == '_' ? numbered->second
                                                                            : key.substr(0, digits);
    }
    bool awakened = false;
    for (const char* beginning : {"boss_avatar_", "Switch", "Boss"}) {
      const std::string_view word(beginning);
      if (!descriptions.contains(key) && key.starts_with(word) && key.size() > word.size()) {
        key = key.substr(word.size());
        awakened = true;
      }
    }
    Person person = imagine(key);
    if (awakened) {
      person.trim = "gold";
      person.cape = true;
      person.eyes = rgb(0xFFD23C);
    }
    return people[name] = person;
  }

 private:
  template <typename Kind>
  static const Kind& pick(Dice& dice, const std::vector<Kind>& choices) {
    return choices[size_t(dice.below(int(choices.size())))];
  }

  Person imagine(const std::string& name) const {
    Dice dice("person" + name);
    Person person;
    person.name = name;
    person.outfit = pick<std::string>(dice, {"armor", "robe", "leather"});
    person.head = pick<std::string>(dice, {"helmet", "hood", "hair", "hair", "horns", "crown"});
    person.weapon = pick<std::string>(dice, {"sword", "axe", "hammer", "staff", "bow", "dagger", "spear"});
    person.tone =
        pick<std::string>(dice, {"red", "blue", "green", "purple", "orange", "brown", "silver", "night"});
    person.trim = pick<std::string>(dice, {"gold", "gold", "silver", "bronze"});
    person.skin = pick<Color4>(dice, {rgb(0xF6CFA8), rgb(0xE8B48A), rgb(0xC98A5E), rgb(0x9A6642)});
    person.hair = pick<Color4>(dice, {rgb(0x4A2A1A), rgb(0xC8642A), rgb(0xF0C65A), rgb(0x2A2230),
                                      rgb(0xE8E4DC), rgb(0x8A3AA0), rgb(0x3A7AB8)});
    person.eyes = pick<Color4>(dice, {rgb(0x3A6AB0), rgb(0x4A8A3A), rgb(0x8A4A1E), rgb(0x7A3AA8)});
    person.cape = dice.roll() < 0.4;
    const auto described = descriptions.find(name);
    if (described != descriptions.end()) {
      for (const std::string& word : described->second) apply(person, word);
    }
    return person;
  }

  static void apply(Person& person, const std::string& word) {
    static const std::map<std::string, Person::Body> bodies{
        {"beast", Person::Body::Beast},     {"spider", Person::Body::Spider},
        {"turtle", Person::Body::Turtle},   {"dragon", Person::Body::Dragon},
        {"machine", Person::Body::Machine}, {"spirit", Person::Body::Spirit},
        {"giant-head", Person::Body::Head}};
    static const std::map<std::string, Color4> skins{
        {"fair", rgb(0xF9D8B6)},        {"tanned", rgb(0xD99C6C)},    {"dark-skin", rgb(0x9A6642)},
        {"green-skin", rgb(0x8DB84E)},  {"blue-skin", rgb(0x6FA8CE)}, {"red-skin", rgb(0xC8523A)},
        {"violet-skin", rgb(0x9A78C0)}, {"grey-skin", rgb(0x9EA4A0)}, {"bone", rgb(0xEFE8D4)},
        {"bark", rgb(0x8A6640)},        {"rock", rgb(0x8C8A88)},      {"fur", rgb(0xA8703E)},
        {"lava", rgb(0xE8662A)},        {"golden", rgb(0xF0B93C)},    {"silvery", rgb(0xC4CCD8)},
        {"ice", rgb(0xBFE6F4)},         {"panda", rgb(0xF4F0E8)},     {"ape", rgb(0x5A5058)}};
    static const std::map<std::string, Color4> hairs{
        {"white-hair", rgb(0xF0ECE4)}, {"red-hair", rgb(0xD8502A)},   {"blond", rgb(0xF4CC62)},
        {"black-hair", rgb(0x2E2430)}, {"brown-hair", rgb(0x6A3E22)}, {"blue-hair", rgb(0x4A90D0)},
        {"green-hair", rgb(0x5A9A3E)}, {"violet-hair", rgb(0x8E4AB4)}};
    static const std::string outfits = " armor robe leather ";
    static const std::string heads = " helmet hood hat crown horns hair bald leaves skull ears pointed ";
    static const std::string weapons = " sword axe hammer staff bow dagger spear gun claws orb ";
    const std::string padded = " " + word + " ";
    if (const auto body = bodies.find(word); body != bodies.end()) person.body = body->second;
    if (const auto skin = skins.find(word); skin != skins.end()) person.skin = skin->second;
    if (const auto hair = hairs.find(word); hair != hairs.end()) person.hair = hair->second;
    if (outfits.find(padded) != std::string::npos) person.outfit = word;
    if (heads.find(padded) != std::string::npos) person.head = word;
    if (weapons.find(padded) != std::string::npos) person.weapon = word;
    if (isTone(word)) person.tone = word;
    if (word == "rock" || word == "bark" || word == "lava") person.stone = true;
    if (word == "woman") person.woman = true;
    if (word == "beard") person.beard = true;
    if (word == "cape") person.cape = true;
    if (word == "no-cape") person.cape = false;
    if (word == "shield") person.shield = true;
    if (word == "wings") person.wings = true;
    if (word == "bird") {
      person.body = Person::Body::Dragon;
      person.beak = true;
    }
    if (word == "stout") person.width = 1.25;
    if (word == "slim") person.width = 0.88;
    if (word == "giant") {
      person.width = 1.5;
      person.height = 1.2;
      person.headSize = 0.72;
    }
    if (word == "huge") person.height = 1.45;
    if (word == "small") person.height = 0.8;
  }

  std::map<std::string, std::vector<std::string>> descriptions;
  std::map<std::string, std::string> names;  // by number
  std::map<std::string, Person> people;
};

}  // namespace

const Person& personOf(std::string_view name) {
  static host::FromFiles<PersonBook> book;
  return book.get().find(std::string(name));
}

}  // namespace engine::art
