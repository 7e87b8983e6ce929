/*
 * Turns a name or a picture path into a Person and remembers the result. PersonBook's constructor
 * reads the list into words for each name and refuses those that traits() lacks. find() trims a
 * requested name until it fits the list, and imagine() rolls a look with dice, then lets the
 * listed words change it in their order. The table of traits joins the two stages: its keys check
 * a word at reading time, its functions apply it later.
 */
#include <functional>
#include <map>

#include "engine/art/bodies.h"
#include "host/fromfiles.h"
#include "host/listfile.h"
#include "host/spelling.h"

namespace engine::art {
namespace {

// What each word of the list says about somebody.
using Traits = std::map<std::string, std::function<void(Person&)>, std::less<>>;
// Built once, at the first call. Groups are added by assignment, so a word that stands in two of
// them keeps the setter of the later group.
const Traits& traits() {
  using Body = Person::Body;
  static const Traits all = [] {
    Traits words{{"woman", [](Person& person) { person.woman = true; }},
                 {"cape", [](Person& person) { person.cape = true; }},
                 {"no-cape", [](Person& person) { person.cape = false; }},
                 {"shield", [](Person& person) { person.shield = true; }},
                 {"wings", [](Person& person) { person.wings = true; }},
                 {"stout", [](Person& person) { person.width = 1.25; }},
                 {"slim", [](Person& person) { person.width = 0.88; }},
                 {"huge", [](Person& person) { person.height = 1.45; }},
                 {"small", [](Person& person) { person.height = 0.8; }},
                 {"giant",
                  [](Person& person) {
                    // Three fields change together, so a "stout" after "giant" brings the width
                    // back to 1.25 and leaves the height at 1.2.
                    person.width = 1.5;
                    person.height = 1.2;
                    person.headSize = 0.72;
                  }},
                 {"ape",
                  [](Person& person) {
                    person.skin = rgb(0x5A5058);
                    person.extras.insert("ape");
                  }},
                 {"bird", [](Person& person) {
                    // A bird needs both fields: wingPart and others take a Dragon without a beak
                    // for a real dragon.
                    person.body = Body::Dragon;
                    person.beak = true;
                  }}};
    for (const auto& [word, body] : std::map<std::string, Body>{{"beast", Body::Beast},
                                                                {"spider", Body::Spider},
                                                                {"turtle", Body::Turtle},
                                                                {"dragon", Body::Dragon},
                                                                {"machine", Body::Machine},
                                                                {"spirit", Body::Spirit},
                                                                {"giant-head", Body::Head}}) {
      // The capture copies the value, because the map in the loop's head is a temporary that is
      // gone when the loop ends.
      words[word] = [body = body](Person& person) { person.body = body; };
    }
    for (const auto& [word, color] : std::map<std::string, Color4>{{"fair", rgb(0xF9D8B6)},
                                                                   {"tanned", rgb(0xD99C6C)},
                                                                   {"dark-skin", rgb(0x9A6642)},
                                                                   {"green-skin", rgb(0x8DB84E)},
                                                                   {"blue-skin", rgb(0x6FA8CE)},
                                                                   {"red-skin", rgb(0xC8523A)},
                                                                   {"violet-skin", rgb(0x9A78C0)},
                                                                   {"grey-skin", rgb(0x9EA4A0)},
                                                                   {"bone", rgb(0xEFE8D4)},
                                                                   {"fur", rgb(0xA8703E)},
                                                                   {"golden", rgb(0xF0B93C)},
                                                                   {"silvery", rgb(0xC4CCD8)},
                                                                   {"ice", rgb(0xBFE6F4)}}) {
      words[word] = [color = color](Person& person) { person.skin = color; };
    }
    for (const auto& [word, color] : std::map<std::string, Color4>{
             {"bark", rgb(0x8A6640)}, {"rock", rgb(0x8C8A88)}, {"lava", rgb(0xE8662A)}}) {
      // More than a colour: with stone set, humanBody(), arm() and leg() paint skin where cloth
      // would be. A plain skin word after it changes the colour and leaves stone on.
      words[word] = [color = color](Person& person) {
        person.skin = color;
        person.stone = true;
      };
    }
    for (const auto& [word, color] : std::map<std::string, Color4>{{"white-hair", rgb(0xF0ECE4)},
                                                                   {"grey-hair", rgb(0x7E8AA0)},
                                                                   {"red-hair", rgb(0xD8502A)},
                                                                   {"blond", rgb(0xF4CC62)},
                                                                   {"black-hair", rgb(0x2E2430)},
                                                                   {"brown-hair", rgb(0x6A3E22)},
                                                                   {"blue-hair", rgb(0x4A90D0)},
                                                                   {"green-hair", rgb(0x5A9A3E)},
                                                                   {"violet-hair", rgb(0x8E4AB4)}}) {
      words[word] = [color = color](Person& person) { person.hair = color; };
    }
    for (const char* word : {"armor", "robe", "leather"}) {
      words[word] = [word](Person& person) { person.outfit = word; };
    }
    for (const auto& [word, worn] : headwear()) {
      // This captures a reference to the key inside the map, so the map must outlive the table and
      // keep its entries. The same goes for the weapons below.
      words[word] = [&word = word](Person& person) { person.head = word; };
    }
    for (const auto& [word, weapon] : weapons()) {
      words[word] = [&word = word](Person& person) { person.weapon = word; };
    }
    for (const char* word : {"beard", "long-beard", "braided-beard", "goatee", "moustache", "tentacles"}) {
      words[word] = [word](Person& person) { person.beard = word; };
    }
    for (const char* cut :
         {"long", "tail", "tails", "braid", "bob", "short", "mane", "crest", "aside", "slick"}) {
      words[cut] = [cut](Person& person) { person.cut = cut; };
    }
    for (const char* word :
         {"skull",           "ears",       "pointed",    "two-faces",   "shouting",   "tusks",
          "red-nose",        "glasses",    "goggles",    "eyeglass",    "blindfold",  "bandage",
          "scarf",           "mask",       "hooves",     "rider",       "serpent",    "two-heads",
          "physicians-mask", "eight-arms", "dark-wings", "high-collar", "fur-collar", "two"}) {
      // Copied into a std::string so that == compares letters; two const char* would be compared
      // by address.
      words[word] = [word = std::string(word)](Person& person) {
        person.extras.insert(word);
        // Replaces headwear named earlier on the line, while headwear named later wins. "bald" has
        // to be a key of headwear(), since partBox looks the head up with at(), which throws for a
        // missing one.
        if (word == "skull" || word == "ears" || word == "pointed") person.head = "bald";
        // capePart paints the additional arms in place of a cape, hence the flag. A "no-cape"
        // further on would clear it again.
        if (word == "eight-arms") person.cape = true;
        if (word == "dark-wings") person.wings = true;
        // The last word on height wins: "huge hooves" ends at 0.86, "hooves huge" at 1.45.
        if (word == "hooves" || word == "rider") person.height = 0.86;
      };
    }
    for (const std::string& tone : toneNames()) {
      words[tone] = [tone](Person& person) { person.tone = tone; };
    }
    return words;
  }();
  return all;
}

// The looks from the list, and those made up for names that it lacks.
class PersonBook {
 public:
  PersonBook() {
    const std::vector<std::string> known = host::keysOf(traits());
    for (host::ListFile list("art/figures.txt"); list.next();) {
      const std::string name = list.word();
      const std::string number = list.word();
      // A line with a bad number is dropped before anything is stored, so its name gets a rolled
      // look like one that isn't listed.
      if (number != "-" && !host::numberIn(number)) {
        list.complain("after " + name + " comes its number, or \"-\" for none, and not \"" + number + "\"");
        continue;
      }
      // The first line of a name wins; a second one isn't merged into it.
      if (descriptions.contains(name)) {
        list.complain(name + " has a line already");
        continue;
      }
      // emplace() leaves an existing entry alone, so the number stays with its first owner. Unlike
      // the checks above, this one lets the rest of the line count. Numbers are keys as text, just
      // as find() cuts them from a name.
      if (number != "-" && !names.emplace(number, name).second)
        list.complain("the number " + number + " belongs to " + names[number] + " already");
      // The entry is made even if no words follow. That is enough for find() to take the name as
      // it is, digits and beginnings included.
      std::vector<std::string>& words = descriptions[name];
      for (std::string word; !(word = list.word()).empty();) {
        // The first accepted word may name somebody from a line further up, whose look is then the
        // base. The name of this line is excluded because it has just been added to descriptions.
        // After one accepted word, a name is checked like any other word.
        const bool another = words.empty() && word != name && descriptions.contains(word);
        const std::string mistake = another ? "" : host::notKnown(word, "word for a figure", known);
        if (mistake.empty()) {
          words.push_back(word);
        } else {
          list.complain(mistake);
        }
      }
    }
  }

  const Person& find(std::string name) {
    // The folder goes first, then everything from the first dot on. The other way round,
    // "v1.2/Zeus.jpg" would end as "v1".
    const size_t slash = name.rfind('/');
    if (slash != std::string::npos) name = name.substr(slash + 1);
    name = name.substr(0, name.find('.'));
    // The key of the map is the trimmed name and not the one finally found in the list, so "Zeus"
    // and "Zeus_s" have an entry each, with equal looks.
    const auto known = people.find(name);
    if (known != people.end()) return known->second;

    std::string key = name;
    if (key.ends_with("_s")) key.resize(key.size() - 2);
    // Where the digits at the end begin. For a name of nothing but digits, npos + 1 wraps to 0,
    // and the check digits > 0 then keeps key[digits - 1] within the text.
    const size_t digits = key.find_last_not_of("0123456789") + 1;
    if (!descriptions.contains(key) && digits < key.size()) {
      const auto numbered = names.find(key.substr(digits));
      // After an underscore the digits are looked up as a number of the list; otherwise they are
      // cut off, so that "Zeus2" becomes "Zeus".
      key = digits > 0 && numbered != names.end() && key[digits - 1] == '_' ? numbered->second
                                                                            : key.substr(0, digits);
    }
    bool awakened = false;
    for (const char* beginning : {"boss_avatar_", "Switch", "Boss"}) {
      const std::string_view word(beginning);
      // Comes after the digits, so "BossZeus3" turns into "BossZeus" and then "Zeus", if neither
      // longer form is listed. The comparison of sizes keeps a plain "Boss" from becoming empty.
      if (!descriptions.contains(key) && key.starts_with(word) && key.size() > word.size()) {
        key = key.substr(word.size());
        awakened = true;
      }
    }
    Person person = imagine(key);
    // Applied after imagine(), so these three override the list.
    if (awakened) {
      person.trim = "gold";
      person.cape = true;
      person.eyes = rgb(0xFFD23C);
    }
    // Returns the entry in the map and not the local. Entries of a std::map stay where they are
    // while others are added, so earlier references hold.
    return people[name] = person;
  }

 private:
  template <typename Kind>
  static const Kind& pick(Dice& dice, const std::vector<Kind>& choices) {
    // The choices must not be empty. The result refers into the vector, which callers here build
    // in the call itself, so they have to copy it within the same statement.
    return choices[size_t(dice.below(int(choices.size())))];
  }

  // As the list says; the name decides what it leaves open.
  Person imagine(const std::string& name) const {
    const auto described = descriptions.find(name);
    if (described == descriptions.end()) return anybody(name);
    const std::vector<std::string>& words = described->second;
    const bool another = !words.empty() && descriptions.contains(words[0]);
    // The base may rest on yet another person, hence the recursion. Its dice are those of the
    // base's name, so what the words leave open is the same for both.
    Person person = another ? imagine(words[0]) : anybody(name);
    // another counts as 1 here and skips the name of the base. at() finds each remaining word,
    // because the constructor checked it against the same table.
    for (size_t word = another; word < words.size(); ++word) traits().at(words[word])(person);
    return person;
  }

  static Person anybody(const std::string& name) {
    // All picks draw from these dice in turn, so a pick that is added, removed or moved changes
    // the later features of names already in use. Words given twice come up more often: "hair"
    // fills two of six places.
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
    return person;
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
