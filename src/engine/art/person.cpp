/*
 * Turns a figure's name into a look and draws the figure from separately painted parts. personOf
 * fetches the look from a book kept for the whole run, which mixes listed words with values rolled
 * from the name. pose turns an action and its progress into joint angles, then into placed parts
 * listed in painting order; drawPerson walks that list, and paintPart draws one part around its
 * own joint. Painters work with y down, poses with y up from the feet, so a flip stands between
 * them. One test, onFours, picks both the pose and its painters, and they must agree.
 */
#include "engine/art/person.h"

#include <cmath>
#include <map>
#include <sstream>

#include "host/files.h"

namespace engine::art {
namespace {

constexpr double pi = 3.14159265358979323846;
constexpr Color4 outlineColor = rgb(0x26141A);
constexpr Color4 steel = rgb(0xC3CCD8);
constexpr Color4 leather = rgb(0x8A5632);
constexpr Color4 wood = rgb(0x8C5C36);
constexpr Color4 white = rgb(0xFFFFFF);

// The looks from the list, and those made up for names that it lacks.
class PersonBook {
 public:
  // Reads one figure per line: a name, a number, then any count of describing words, all split at
  // blanks.
  PersonBook() {
    // Without the file the book stays empty, and every look is then rolled from the name alone.
    std::istringstream lines(host::KorvaxGetFileData("art/figures.txt").value_or(""));
    for (std::string line; std::getline(lines, line);) {
      std::istringstream fields(line);
      std::string name;
      std::string number;
      // A line with a name but no second field is skipped as well, so a figure without a number
      // needs a placeholder there.
      if (line.empty() || line[0] == '#' || !(fields >> name >> number)) continue;
      std::vector<std::string> words;
      for (std::string word; fields >> word;) words.push_back(word);
      // A name listed twice keeps the words of its last line. A name with no words still counts as
      // described, which stops find from cutting it down.
      descriptions[name] = words;
      // The dash is that placeholder: it gives the figure no entry by number, while its words are
      // kept.
      if (number != "-") names[number] = name;
    }
  }

  // Strips the name to a key in steps, rolls the look for that key and remembers it under the
  // longer name. Each later step is tried only while the key is not in the list, so a listed name
  // wins over any shortening.
  const Person& find(std::string name) {
    const size_t slash = name.rfind('/');
    if (slash != std::string::npos) name = name.substr(slash + 1);
    // Cuts at the first dot, not the last, so "a/Foo.x.y" becomes "Foo". Without a dot, find gives
    // npos and the whole name stays.
    name = name.substr(0, name.find('.'));
    const auto known = people.find(name);
    if (known != people.end()) return known->second;

    // The key is cut further while name stays as it is for the cache. "Foo" and "Foo_s" thus take
    // two entries, though both are rolled from "Foo" and look the same.
    std::string key = name;
    if (key.ends_with("_s")) key.resize(key.size() - 2);
    // Index just after the last character that is not a digit. A name of digits alone gives npos,
    // and adding 1 wraps it to 0.
    const size_t digits = key.find_last_not_of("0123456789") + 1;
    if (!descriptions.contains(key) && digits < key.size()) {
      const auto numbered = names.find(key.substr(digits));
      // With number 12 listed for "Bar", "Foo_12" becomes "Bar"; if 12 is not listed it becomes
      // "Foo_". "Foo12" has no underscore and becomes "Foo". The test digits > 0 must come first,
      // since it keeps key[digits - 1] inside the string.
      key = digits > 0 && numbered != names.end() && key[digits - 1] == '_' ? numbered->second
                                                                            : key.substr(0, digits);
    }
    bool awakened = false;
    // The beginnings are tried in this order, once each: "SwitchBossFoo" loses both, but
    // "BossSwitchFoo" loses only "Boss".
    for (const char* beginning : {"Switch", "Boss", "boss_avatar_"}) {
      const std::string_view word(beginning);
      // The length test leaves a name that is nothing but the beginning, such as "Boss", as it is,
      // so the key cannot become empty here.
      if (!descriptions.contains(key) && key.starts_with(word) && key.size() > word.size()) {
        key = key.substr(word.size());
        awakened = true;
      }
    }
    Person person = imagine(key);
    // Set after imagine, so these values beat both the rolled ones and the listed words, even
    // "no-cape".
    if (awakened) {
      person.trim = "gold";
      person.cape = true;
      person.eyes = rgb(0xFFD23C);
    }
    // The returned reference points into the map. Entries are not erased, and std::map does not
    // move its nodes on insertion, so references given out earlier stay valid.
    return people[name] = person;
  }

 private:
  // The kind is named at each call because a braced list gives the template nothing to deduce it
  // from. The result refers into that temporary vector, so it has to be copied within the same
  // statement, as the assignments in imagine do. The list must not be empty.
  template <typename Kind>
  static const Kind& pick(Dice& dice, const std::vector<Kind>& choices) {
    return choices[size_t(dice.below(int(choices.size())))];
  }

  // Rolls a full look first and then lets the listed words overwrite parts of it. What the words
  // leave open keeps its rolled value. The same number of rolls is made with or without a
  // description, so adding a word to the list does not shift the other features.
  Person imagine(const std::string& name) const {
    Dice dice("person" + name);
    Person person;
    person.name = name;
    // All these picks draw from one dice in turn. Adding, removing or moving a pick changes what
    // the later ones get, and with it the look of existing figures.
    person.outfit = pick<std::string>(dice, {"armor", "robe", "leather"});
    // A repeated entry raises its share: "hair" fills two of the six places. Bald heads, hats,
    // skulls, leaves and both kinds of special ears are not rolled and come only from the list.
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
    // Uses the key as find left it, so a shortened name picks up the description of the figure it
    // was cut down to.
    const auto described = descriptions.find(name);
    if (described != descriptions.end()) {
      // Words are applied in the order of the list, and for the same feature the last one wins.
      for (const std::string& word : described->second) apply(person, word);
    }
    return person;
  }

  // Tests the word against every group without stopping at a hit, so one word can set several
  // features: "rock" sets the skin colour and the stone build. A word that matches nothing is
  // ignored.
  static void apply(Person& person, const std::string& word) {
    static const std::map<std::string, Person::Body> bodies{
        {"beast", Person::Body::Beast},     {"spider", Person::Body::Spider},
        {"turtle", Person::Body::Turtle},   {"dragon", Person::Body::Dragon},
        {"machine", Person::Body::Machine}, {"spirit", Person::Body::Spirit},
        {"giant-head", Person::Body::Head}};
    // The colour for "panda" is compared exactly in isPanda, so the two values have to change
    // together.
    static const std::map<std::string, Color4> skins{
        {"fair", rgb(0xF9D8B6)},        {"tanned", rgb(0xD99C6C)},    {"dark-skin", rgb(0x9A6642)},
        {"green-skin", rgb(0x8DB84E)},  {"blue-skin", rgb(0x6FA8CE)}, {"red-skin", rgb(0xC8523A)},
        {"violet-skin", rgb(0x9A78C0)}, {"grey-skin", rgb(0x9EA4A0)}, {"bone", rgb(0xEFE8D4)},
        {"bark", rgb(0x8A6640)},        {"rock", rgb(0x8C8A88)},      {"fur", rgb(0xA8703E)},
        {"lava", rgb(0xE8662A)},        {"golden", rgb(0xF0B93C)},    {"silvery", rgb(0xC4CCD8)},
        {"ice", rgb(0xBFE6F4)},         {"panda", rgb(0xF4F0E8)}};
    static const std::map<std::string, Color4> hairs{
        {"white-hair", rgb(0xF0ECE4)}, {"red-hair", rgb(0xD8502A)},   {"blond", rgb(0xF4CC62)},
        {"black-hair", rgb(0x2E2430)}, {"brown-hair", rgb(0x6A3E22)}, {"blue-hair", rgb(0x4A90D0)},
        {"green-hair", rgb(0x5A9A3E)}, {"violet-hair", rgb(0x8E4AB4)}};
    static const std::string outfits = " armor robe leather ";
    static const std::string heads = " helmet hood hat crown horns hair bald leaves skull ears pointed ";
    static const std::string weapons = " sword axe hammer staff bow dagger spear gun claws orb ";
    // The blanks on both sides make the search match whole words: " arm " is not found in " armor
    // robe leather ", while a bare "arm" would be.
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
    if (word == "stout") person.width = 1.25;
    if (word == "slim") person.width = 0.88;
    // Sets three sizes at once, and later words can still change them one by one: "giant stout"
    // ends with width 1.25 but keeps height 1.2 and the smaller head.
    if (word == "giant") {
      person.width = 1.5;
      person.height = 1.2;
      person.headSize = 0.72;
    }
    if (word == "huge") person.height = 1.45;
    if (word == "small") person.height = 0.8;
  }

  // The words of each listed figure, in the order of its line.
  std::map<std::string, std::vector<std::string>> descriptions;
  std::map<std::string, std::string> names;  // by number
  // Finished looks by name, without folder and ending but before any further shortening. personOf
  // hands out references to these values.
  std::map<std::string, Person> people;
};

// Draws the surfaces of a figure: a dark line around each, light from above left.
class Brush {
 public:
  // Keeps a reference, so the canvas has to outlive the brush.
  explicit Brush(Canvas& canvas) : canvas(canvas) {}

  // The line is drawn before the fill, so the fill covers whatever part of it falls inside the
  // shape. The other way round, the line would eat into the colour.
  void solid(const Path& path, Color4 color, double line = 2.6) {
    canvas.stroke(path, line, outlineColor);
    flat(path, color);
  }
  // The shading runs from the top left corner of the shape's own bounds to a point 40% across at
  // the bottom. A shape 100 wide and 50 high at the origin is shaded from (0, 0) to (40, 50). Each
  // shape goes through the full range from light to dark, whatever its size.
  void flat(const Path& path, Color4 color) {
    const Rect box = path.bounds();
    canvas.fill(path, Ink::linear({box.x, box.y}, {box.x + box.width * 0.4, box.y + box.height},
                                  {lighter(color, 0.28), color, darker(color, 0.28)}));
  }
  // One even colour without line or shading, for details that lie on top of a surface.
  void mark(const Path& path, Color4 color) { canvas.fill(path, color); }

 private:
  Canvas& canvas;
};

const Tone& clothes(const Person& person) {
  return toneOf(person.tone);
}

// Four layers, each on top of the last: dark rim, coloured iris, pupil and a glint towards the
// upper left, where the light comes from.
void eye(Brush& brush, const Person& person, Point at, double size) {
  brush.mark(Path::ellipse(at, 3.3 * size, 4.9 * size), outlineColor);
  brush.mark(Path::ellipse({at.x + 0.2, at.y + 0.6}, 2.6 * size, 3.9 * size), person.eyes);
  brush.mark(Path::ellipse({at.x + 0.5, at.y + 0.2}, 1.5 * size, 2.3 * size), outlineColor);
  brush.mark(Path::circle({at.x - 0.6 * size, at.y - 1.8 * size}, 1.15 * size), white);
}

// Has a fixed size and no pupil. Used for skulls, stone figures and beasts, whose faces do not go
// through eye.
void glowingEye(Brush& brush, Point at, Color4 color) {
  brush.mark(Path::ellipse(at, 4, 4.6), rgb(0x1A0E14));
  brush.mark(Path::ellipse(at, 2.5, 2.9), color);
  brush.mark(Path::circle({at.x - 0.4, at.y - 0.6}, 1.1), white);
}

// The hair that shows behind the face, so it has to be painted before it. A woman has it under a
// helmet, hat or leaves too; a hood hides it.
void hairBehind(Brush& brush, const Person& person) {
  if (person.head == "hair" || person.head == "crown" || person.head == "horns" ||
      (person.woman && person.head != "hood")) {
    if (person.woman) {
      brush.solid(
          Path::blob({{-2, -20}, {-17, -14}, {-23, 4}, {-26, 24}, {-17, 30}, {-8, 22}, {8, 10}, {15, -8}}),
          person.hair);
    } else {
      brush.solid(Path::blob({{0, -21}, {-15, -15}, {-21, 0}, {-18, 12}, {-6, 12}, {10, 0}, {14, -12}}),
                  person.hair);
    }
  }
}

void hairInFront(Brush& brush, const Person& person) {
  // A second dice, apart from the one in imagine, so rolls added here leave the rest of the look
  // alone. Its seed is the name, so the fringe needs no field in Person.
  Dice dice("fringe" + person.name);
  // Shifts one point of the fringe. For a woman it is scaled to 0.4, which moves the point between
  // -10.2 and -7.8; for a man the size alone counts and raises a tuft from -19 to at most -22.
  const double tuft = dice.between(-3, 3);
  if (person.woman) {
    brush.solid(Path::blob({{-17, 4},
                            {-19, -10},
                            {-8, -21},
                            {8, -21},
                            {18, -9},
                            {17, -1},
                            {10, -9 + tuft * 0.4},
                            {1, -8},
                            {-7, -5},
                            {-12, -1}}),
                person.hair, 2.2);
  } else {
    brush.solid(Path::polygon({{-17, -1},
                               {-19, -12},
                               {-10, -21},
                               {-2, -19 - std::fabs(tuft)},
                               {4, -24},
                               {12, -19},
                               {20, -13},
                               {16, -5},
                               {11, -10},
                               {6, -6},
                               {0, -11},
                               {-6, -5},
                               {-11, -9}}),
                person.hair, 2.2);
  }
}

// White with black ears and eyes.
bool isPanda(const Person& person) { return person.head == "ears" && person.skin == rgb(0xF4F0E8); }

// Draws what sits on the head, and nothing for "hair", "bald" or "skull". humanHead calls it
// before the face for "ears" and "pointed", whose roots the face then covers, and last of all for
// the rest.
void headgear(Brush& brush, const Person& person) {
  const Tone& cloth = clothes(person);
  const Tone& trim = toneOf(person.trim);
  if (person.head == "helmet") {
    brush.solid(Path()
                    .moveTo({-20, 4})
                    .curveTo({-24, -26}, {22, -30}, {20, -3})
                    .lineTo({14, -5})
                    .lineTo({-10, -4})
                    .lineTo({-11, 9})
                    .lineTo({-19, 12})
                    .straightened(),
                steel);
    brush.solid(Path::polygon({{5, -25}, {9, -25}, {10, 4}, {7, 7}, {5, 3}}), trim.base, 1.8);
    brush.solid(Path()
                    .moveTo({-2, -24})
                    .curveTo({-8, -36}, {-30, -34}, {-28, -12})
                    .curveTo({-22, -22}, {-12, -22}, {-2, -24})
                    .straightened(),
                cloth.base, 2.2);
  } else if (person.head == "hood") {
    // The outline runs round the back of the head and returns along the face, which leaves the
    // face open although the hood is painted over it.
    Path hood = Path::blob({{2, -26},
                            {-16, -20},
                            {-24, 0},
                            {-20, 18},
                            {-4, 20},
                            {-10, 6},
                            {-8, -8},
                            {4, -14},
                            {16, -7},
                            {20, -8},
                            {14, -20}});
    brush.solid(hood, cloth.base);
  } else if (person.head == "hat") {
    brush.solid(Path::ellipse({1, -12}, 29, 7).turned(-6, {0, -12}), cloth.dark);
    brush.solid(Path()
                    .moveTo({-16, -13})
                    .curveTo({-12, -30}, {-14, -38}, {-26, -44})
                    .curveTo({-4, -48}, {12, -32}, {18, -15})
                    .straightened(),
                cloth.base);
    brush.solid(Path::polygon({{-16, -18}, {17, -20}, {18, -15}, {-16, -12}}), trim.base, 1.8);
  } else if (person.head == "crown") {
    brush.solid(Path::polygon({{-14, -12}, {-17, -28}, {-8, -21}, {1, -32}, {9, -21}, {18, -28}, {16, -13}}),
                trim.base);
    brush.mark(Path::circle({1, -19}, 2.4), cloth.base);
  } else if (person.head == "horns") {
    // Mirrors one horn by the sign of side. The roots are both moved 2 to the left, to x = 7 and x
    // = -11, to suit a face that looks to the right.
    for (double side : {-1.0, 1.0}) {
      brush.solid(Path()
                      .moveTo({side * 9 - 2, -15})
                      .curveTo({side * 20, -18}, {side * 27, -26}, {side * 24, -38})
                      .curveTo({side * 17, -28}, {side * 10, -26}, {side * 3, -19})
                      .straightened(),
                  rgb(0xE9DDC0), 2.2);
    }
  } else if (person.head == "leaves") {
    for (int leaf = 0; leaf < 9; ++leaf) {
      // Spreads nine leaves over an arc from -1.68 to 1.68 radians, a little more than a half
      // circle. The middle leaf, number 4, has angle 0 and sits at (0, -24).
      const double angle = (leaf - 4) * 0.42;
      const Point at{std::sin(angle) * 19, -7 - std::cos(angle) * 17};
      // The factor 57 turns radians roughly into degrees, so each leaf points outwards from the
      // head. Its own centre is the pivot and it stays in place.
      brush.solid(Path::ellipse(at, 6, 9).turned(angle * 57, at), leaf % 2 ? rgb(0x6DA83A) : rgb(0x4E8A30),
                  2);
    }
  } else if (person.head == "pointed") {
    brush.solid(Path::polygon({{-12, -8}, {-40, -17}, {-31, -4}, {-13, 8}}), person.skin, 2.2);
    brush.solid(Path::polygon({{14, -9}, {35, -18}, {29, -5}, {16, 5}}), person.skin, 2.2);
  } else if (person.head == "ears") {
    for (double side : {-1.0, 1.0}) {
      brush.solid(Path::ellipse({side * 14, -16}, 7, 7), isPanda(person) ? rgb(0x2E2830) : person.skin,
                  2.2);
    }
  }
}

// Builds the head from back to front around its middle: ears or back hair, face, features, beard,
// fringe, headgear. Later layers cover earlier ones, so the order of the calls matters.
void humanHead(Brush& brush, const Person& person) {
  const bool skull = person.head == "skull";
  const bool beastly = person.head == "ears";
  if (person.head == "ears" || person.head == "pointed") headgear(brush, person);
  // Figures of stone, skulls, animal heads, bald heads and pointed ears get no hair behind, even
  // when the figure is a woman.
  if (!person.stone && !skull && !beastly && person.head != "bald" && person.head != "pointed") hairBehind(brush, person);
  // The face, seen half from the side.
  const Path face =
      person.stone
          ? Path::polygon(
                {{-17, -12}, {-6, -19}, {12, -17}, {19, -6}, {17, 11}, {5, 18}, {-11, 15}, {-19, 4}})
          : Path::blob({{0, -19}, {-15, -12}, {-17, 3}, {-9, 14}, {5, 18}, {15, 11}, {18, -2}, {13, -14}});
  brush.solid(face, person.skin);
  if (skull) {
    for (double x : {2.0, 13.0}) glowingEye(brush, {x, 0}, person.eyes);
    brush.mark(Path::polygon({{8, 5}, {11, 10}, {5, 10}}), outlineColor);
    for (double x : {1.0, 5.0, 9.0, 13.0}) brush.mark(Path::roundRect({x - 1, 12, 2, 4}, 0.5), outlineColor);
    // A skull ends here, so it gets no beard, brows or fringe even if the list asks for a beard.
    return;
  }
  if (beastly) {
    if (isPanda(person)) {
      // The dark patches have to come before the eyes, which are drawn on top of them further
      // down.
      for (double x : {2.0, 14.0}) brush.mark(Path::ellipse({x, 0}, 5.4, 6.4), rgb(0x2E2830));
    }
    brush.solid(Path::ellipse({11, 8}, 9, 7), lighter(person.skin, 0.35), 1.6);
    brush.mark(Path::ellipse({14, 4}, 3.4, 2.4), outlineColor);
  }
  if (person.stone) {
    // The eyes stand at x = 2 and x = 13 rather than evenly about 0, because the head is turned to
    // the right.
    for (double x : {2.0, 13.0}) glowingEye(brush, {x, -1}, person.eyes);
    brush.mark(Path::polygon({{-14, -2}, {-8, 2}, {-10, 8}, {-12, 3}}), darker(person.skin, 0.4));
    brush.mark(Path::line({{2, 10}, {7, 8}, {13, 10}}, 2), outlineColor);
  } else {
    const double size = person.woman ? 1.08 : 0.92;
    eye(brush, person, {2, 1}, size);
    // The far eye is a little smaller, which adds to the half turned view.
    eye(brush, person, {13, 1}, size * 0.94);
    // Brows give the mood: stern for men, lifted for women.
    const double slant = person.woman ? -0.6 : 1.6;
    // y grows downwards, so a positive slant lowers the inner ends. For a man the left brow runs
    // from y = -7.6 to -5.04, down towards the nose; for a woman it runs from -5.4 to -6.36, up
    // towards it.
    brush.mark(Path::line({{-3, -6 - slant}, {5, -6 + slant * 0.6}}, 1.9), darker(person.hair, 0.3));
    brush.mark(Path::line({{10.5, -6 + slant * 0.6}, {17, -6 - slant}}, 1.9), darker(person.hair, 0.3));
    // An animal head has its muzzle in this place, so cheeks, mouth and human ear are left out.
    if (!beastly) {
      brush.mark(Path::ellipse({-4, 7}, 3.2, 1.8), rgb(0xF08A78, 90));
      brush.mark(Path::line({{6, 10.5}, {9, 11.5}, {12, 10.5}}, 1.3), rgb(0x8A3A30));
      // The ear that shows.
      if (person.head != "helmet" && person.head != "hood") {
        brush.solid(Path::blob({{-14, -3}, {-20, -7}, {-19, 3}, {-14, 6}}), person.skin, 1.8);
      }
    }
  }
  // Comes after the mouth, which it partly covers, and before the headgear. Stone figures can have
  // one too.
  if (person.beard) {
    brush.solid(
        Path::blob({{-14, 2}, {-11, 17}, {3, 31}, {14, 19}, {17, 5}, {14, 12}, {8, 14}, {1, 14}, {-9, 10}}),
        person.hair, 2);
    brush.solid(Path::blob({{0, 12}, {4, 8}, {8.5, 9}, {13, 8}, {16, 12}, {8.5, 12.5}}),
                lighter(person.hair, 0.1), 1.6);
  }
  // A woman with a helmet or hat has hair behind but no fringe. Under a crown or horns the fringe
  // is drawn first, and headgear then sits on it.
  if (person.head == "hair" || person.head == "crown" || person.head == "horns") {
    if (!person.stone) hairInFront(brush, person);
  }
  if (person.head != "ears" && person.head != "pointed") headgear(brush, person);
}

// Draws the trunk with the hip at the origin and the shoulders about 30 above it, which is the
// distance poseHuman puts between hip and neck. The width factor stretches x alone; height is
// applied later, in pose.
void humanBody(Brush& brush, const Person& person) {
  const Tone& cloth = clothes(person);
  const Tone& trim = toneOf(person.trim);
  const double w = person.width;
  // Tested before stone, so a stone figure in a robe shows the robe here and its rock on the arms
  // and legs.
  if (person.outfit == "robe") {
    brush.solid(Path()
                    .moveTo({-10 * w, -30})
                    .curveTo({-13 * w, -10}, {-17 * w, 8}, {-19 * w, 23})
                    .curveTo({-8, 27}, {8, 27}, {19 * w, 23})
                    .curveTo({17 * w, 6}, {12 * w, -12}, {10 * w, -30})
                    .straightened(),
                cloth.base);
    brush.flat(Path::polygon({{-1 * w, -30}, {6 * w, -30}, {9 * w, 25}, {0, 25}}), trim.base);
    brush.solid(Path::roundRect({-12 * w, -7, 24 * w, 5}, 2), leather, 1.8);
    brush.solid(Path::blob({{-12 * w, -30}, {0, -34}, {12 * w, -30}, {6, -24}, {-6, -24}}), trim.base, 1.8);
    return;
  }
  const Path trunk = Path::blob({{-13 * w, -29},
                                 {0, -33},
                                 {13 * w, -29},
                                 {12 * w, -14},
                                 {10 * w, 2},
                                 {0, 4},
                                 {-10 * w, 2},
                                 {-12 * w, -14}});
  // The stone trunk is bare: no belt, no armour, just one dark and one light facet.
  if (person.stone) {
    brush.solid(
        Path::polygon(
            {{-15 * w, -30}, {0, -35}, {15 * w, -30}, {14 * w, -8}, {9 * w, 4}, {-9 * w, 4}, {-14 * w, -8}}),
        person.skin);
    brush.mark(Path::polygon({{-6, -24}, {2, -20}, {-1, -11}, {-8, -14}}), darker(person.skin, 0.35));
    brush.mark(Path::polygon({{5, -14}, {9, -10}, {6, -4}, {3, -7}}), lighter(person.skin, 0.3));
    return;
  }
  // What is left is armour or leather. Leather mixes 35% of its brown into the cloth, so the tone
  // still shows.
  brush.solid(trunk, person.outfit == "armor" ? cloth.base : mix(cloth.base, leather, 0.35));
  if (person.outfit == "armor") {
    brush.solid(Path::polygon({{-8 * w, -27}, {9 * w, -27}, {8 * w, -13}, {0, -8}, {-7 * w, -13}}), steel,
                1.8);
    brush.mark(Path::star({1, -19}, 4.5, 2, 4), trim.base);
    brush.solid(
        Path::polygon(
            {{-11 * w, 0}, {11 * w, 0}, {13 * w, 11}, {5 * w, 8}, {0, 13}, {-5 * w, 8}, {-13 * w, 11}}),
        cloth.dark, 1.8);
  } else {
    brush.mark(Path::line({{-8 * w, -28}, {8 * w, -6}}, 3), leather);
    brush.solid(Path::polygon({{-10 * w, 0}, {10 * w, 0}, {11 * w, 9}, {0, 7}, {-11 * w, 9}}), cloth.dark,
                1.8);
  }
  // The belt goes on last, over the seam between trunk and skirt.
  brush.solid(Path::roundRect({-11 * w, -4, 22 * w, 5}, 2), leather, 1.8);
  brush.solid(Path::circle({2, -1.5}, 3), trim.base, 1.4);
}

// Draws an arm that hangs down from the shoulder at the origin. The hand's centre lies 18 below
// it, and poseHuman uses the same 18 to find where the weapon is held, so the two must change
// together.
void arm(Brush& brush, const Person& person, bool front) {
  const Tone& cloth = clothes(person);
  // Limbs follow the width by just a part: a figure of width 1.5 gets arms 1.15 times as thick, or
  // 1.5 times if it is of stone.
  const double w = 0.7 + person.width * 0.3 + (person.stone ? 0.35 : 0);
  const Color4 sleeve = person.stone ? person.skin : front ? cloth.base : cloth.dark;
  brush.solid(Path::roundRect({-4.4 * w, -3, 8.8 * w, 18}, 4), sleeve);
  if (person.outfit == "robe")
    brush.solid(Path::polygon({{-4 * w, 4}, {4 * w, 4}, {7 * w, 17}, {-7 * w, 17}}), sleeve, 2);
  brush.solid(Path::circle({0, 18}, person.stone ? 7.5 : 4.8 * w),
              person.outfit == "armor" && !person.stone ? steel : person.skin, 2.2);
  if (person.outfit == "armor" && !person.stone) brush.solid(Path::ellipse({0, -1}, 7.4 * w, 6.2), steel, 2);
}

// Draws a leg that hangs from the hip, with its sole 25 below. poseHuman starts from a hip height
// of 25, which puts the sole on the ground. The toes point to the right, the way the figure faces.
void leg(Brush& brush, const Person& person, bool front) {
  const double w = 0.75 + person.width * 0.25;
  // The back leg is darker in cloth and boot, so the two can be told apart when they cross.
  const Color4 cloth = person.stone ? person.skin : front ? clothes(person).dark : clothes(person).deep;
  brush.solid(Path::roundRect({-4.6 * w, -3, 9.2 * w, 20}, 3.5), cloth);
  const Color4 boot = person.stone ? darker(person.skin, 0.15) : person.outfit == "armor" ? steel : leather;
  brush.solid(Path()
                  .moveTo({-5 * w, 11})
                  .lineTo({5 * w, 11})
                  .lineTo({5.5 * w, 17})
                  .curveTo({12 * w, 18}, {12 * w, 24}, {11 * w, 25})
                  .lineTo({-5.5 * w, 25})
                  .straightened(),
              front ? boot : darker(boot, 0.25), 2.2);
}

// The grip lies at the origin and the weapon points up from it, so an angle of 0 in the stance
// means upright. poseHuman sets the origin on the hand.
void weapon(Brush& brush, const Person& person) {
  const Tone& trim = toneOf(person.trim);
  const Tone& cloth = clothes(person);
  const std::string& kind = person.weapon;
  if (kind == "sword") {
    brush.solid(Path::polygon({{-3.4, -6}, {-3, -42}, {0, -49}, {3, -42}, {3.4, -6}}), steel);
    brush.mark(Path::polygon({{0, -47}, {2.4, -41}, {2.6, -8}, {0, -8}}), rgb(0x9DAABC));
    brush.solid(Path::roundRect({-9, -8, 18, 4}, 2), trim.base, 2);
    brush.solid(Path::roundRect({-1.9, -4, 3.8, 11}, 1.8), leather, 1.8);
  } else if (kind == "axe") {
    brush.solid(Path::roundRect({-2, -42, 4, 58}, 2), wood, 2);
    brush.solid(Path()
                    .moveTo({1, -40})
                    .curveTo({8, -42}, {14, -45}, {17, -49})
                    .curveTo({22, -38}, {21, -26}, {16, -18})
                    .curveTo({12, -23}, {7, -25}, {1, -25})
                    .straightened(),
                steel);
    brush.solid(Path::polygon({{-2, -38}, {-9, -35}, {-9, -29}, {-2, -27}}), trim.base, 1.8);
  } else if (kind == "hammer") {
    brush.solid(Path::roundRect({-2.2, -38, 4.4, 54}, 2), wood, 2);
    brush.solid(Path::roundRect({-14, -48, 28, 17}, 3), person.stone ? person.skin : steel);
    brush.mark(Path::roundRect({-9, -48, 3, 17}, 0.5), trim.base);
    brush.mark(Path::roundRect({6, -48, 3, 17}, 0.5), trim.base);
  } else if (kind == "staff" || kind == "orb") {
    // An orb is drawn as a staff; casts treats the two alike as well.
    brush.solid(Path::roundRect({-1.9, -44, 3.8, 68}, 1.9), wood, 2);
    brush.solid(Path::polygon({{-7, -40}, {-9, -52}, {-3, -46}, {3, -46}, {9, -52}, {7, -40}, {0, -36}}),
                trim.base, 2);
    brush.solid(Path::circle({0, -51}, 6.2), cloth.light, 2);
    brush.mark(Path::circle({-1.8, -53}, 2), white);
  } else if (kind == "spear") {
    brush.solid(Path::roundRect({-1.7, -46, 3.4, 76}, 1.7), wood, 2);
    brush.solid(Path::polygon({{0, -64}, {5, -50}, {0, -44}, {-5, -50}}), steel, 2);
    brush.mark(Path::roundRect({-3, -44, 6, 3}, 1), cloth.base);
  } else if (kind == "bow") {
    brush.mark(Path::line({{-3, -30}, {-3, 30}}, 1), rgb(0xF4EEDF));
    brush.solid(Path()
                    .moveTo({-4, -31})
                    .curveTo({14, -20}, {14, 20}, {-4, 31})
                    .lineTo({-1, 32})
                    .curveTo({20, 21}, {20, -21}, {-1, -32})
                    .straightened(),
                wood, 2);
    brush.solid(Path::roundRect({9, -5, 5, 10}, 2), trim.base, 1.6);
  } else if (kind == "dagger") {
    brush.solid(Path::polygon({{-3, -5}, {-2, -22}, {3, -28}, {3.4, -5}}), steel, 2.2);
    brush.solid(Path::roundRect({-6, -7, 12, 3.4}, 1.6), trim.base, 1.8);
  } else if (kind == "gun") {
    brush.solid(Path::polygon({{-4, 8}, {-3, -4}, {3, -4}, {4, 8}}), wood, 2);
    brush.solid(Path::roundRect({-2.6, -44, 5.2, 42}, 1.5), rgb(0x6A7480), 2);
    brush.solid(Path::roundRect({-4, -46, 8, 6}, 1.5), trim.base, 1.8);
  } else {  // claws
    for (double x : {-4.0, 0.0, 4.0})
      brush.solid(Path::polygon({{x - 1.6, -4}, {x + 0.5, -19}, {x + 1.8, -4}}), steel, 1.6);
  }
}

// The shield's middle is the origin. The inner face is smaller by about 4 on the sides, and the
// strip left uncovered forms the rim in the trim colour.
void shieldPart(Brush& brush, const Person& person) {
  brush.solid(Path()
                  .moveTo({-13, -16})
                  .curveTo({-5, -19}, {5, -19}, {13, -16})
                  .curveTo({14, 4}, {8, 14}, {0, 20})
                  .curveTo({-8, 14}, {-14, 4}, {-13, -16})
                  .straightened(),
              toneOf(person.trim).base);
  brush.flat(Path()
                 .moveTo({-9, -12})
                 .curveTo({-4, -14}, {4, -14}, {9, -12})
                 .curveTo({10, 2}, {6, 9}, {0, 14})
                 .curveTo({-6, 9}, {-10, 2}, {-9, -12})
                 .straightened(),
             clothes(person).base);
  brush.mark(Path::star({0, -1}, 6, 2.6, 4), toneOf(person.trim).light);
}

// Hangs from the neck at the origin and sweeps to the left, behind a figure that faces right.
void capePart(Brush& brush, const Person& person) {
  const double w = person.width;
  // Figures in red get a blue cape and all others a red one, so the cape stands out from the
  // clothes.
  const Tone& cloth = toneOf(person.tone == "red" ? "blue" : "red");
  brush.solid(Path()
                  .moveTo({9 * w, 0})
                  .lineTo({-9 * w, 0})
                  .curveTo({-18 * w, 16}, {-24 * w, 36}, {-28 * w, 50})
                  .curveTo({-18 * w, 47}, {-14 * w, 54}, {-6, 50})
                  .curveTo({0, 54}, {6, 50}, {9 * w, 48})
                  .straightened(),
              cloth.dark);
}

// The root is at the origin and the wing spreads back to the left. A dragon has skin stretched
// over bones, any other figure has feathers.
void wingPart(Brush& brush, const Person& person) {
  if (person.body == Person::Body::Dragon) {
    brush.solid(Path()
                    .moveTo({0, 0})
                    .lineTo({-20, -44})
                    .curveTo({-42, -50}, {-58, -36}, {-64, -18})
                    .curveTo({-54, -22}, {-46, -18}, {-42, -8})
                    .curveTo({-34, -16}, {-26, -12}, {-22, 0})
                    .curveTo({-16, -8}, {-6, -4}, {0, 0})
                    .straightened(),
                darker(person.skin, 0.25));
    // The bones run from the wing's upper joint to the points where the edge of the skin turns.
    for (Point tip : {Point{-63, -18}, Point{-42, -8}, Point{-22, 0}})
      brush.mark(Path::line({{-20, -43}, tip}, 2.2), darker(person.skin, 0.5));
    brush.solid(Path::line({{0, 0}, {-20, -44}}, 4), person.skin, 2);
    return;
  }
  // Goes from the shortest feather to the longest, so the longest lies on top. Feather 3 is 26
  // long and turned by -26 degrees, feather 0 is 50 long and turned by 46.
  for (int feather = 3; feather >= 0; --feather) {
    const double length = 50 - feather * 8;
    brush.solid(Path::blob({{0, 0}, {-length * 0.5, -9}, {-length, -4}, {-length * 0.6, 5}})
                    .turned(46 - feather * 24, {0, 0}),
                feather % 2 ? rgb(0xF4EEDF) : rgb(0xFFFFFF), 2);
  }
}

// Bodies that go on all fours, crawl or roll.

void beastBody(Brush& brush, const Person& person) {
  using Body = Person::Body;
  const Color4 skin = person.skin;
  // The shell takes its colour from the tone, while head, legs and tail use the skin.
  if (person.body == Body::Turtle) {
    brush.solid(Path::ellipse({0, 4}, 36, 13), lighter(skin, 0.25));
    brush.solid(Path()
                    .moveTo({-37, 4})
                    .curveTo({-36, -40}, {32, -42}, {35, 2})
                    .curveTo({12, 9}, {-14, 9}, {-37, 4})
                    .straightened(),
                toneOf(person.tone).base);
    // The middle plate sits 5 higher than the outer two, at -18 against -13, to follow the curve
    // of the shell.
    for (double x : {-19.0, 0.0, 18.0})
      brush.solid(Path::star({x, -13.0 - (x == 0 ? 5 : 0)}, 9, 7.6, 3, x), toneOf(person.tone).dark, 1.6);
  } else if (person.body == Body::Spider) {
    brush.solid(Path::ellipse({-20, -6}, 25, 20), skin);
    brush.mark(Path::star({-22, -10}, 9, 4, 4), toneOf(person.tone).base);
    brush.solid(Path::ellipse({8, -1}, 14, 11), darker(skin, 0.1));
  } else if (person.body == Body::Machine) {
    // A machine is built from wood, steel, tone and trim; the skin colour plays no part in it. Its
    // barrel belongs to the body, since beastHead draws nothing for it.
    brush.solid(Path::roundRect({-36, -20, 70, 24}, 5), wood);
    brush.solid(Path::roundRect({-38, -8, 74, 6}, 2), steel, 2);
    brush.solid(Path::polygon({{-26, -20}, {-20, -42}, {10, -42}, {16, -20}}), toneOf(person.tone).base);
    brush.solid(Path::line({{4, -30}, {44, -42}}, 11), rgb(0x6A7480));
    brush.solid(Path::circle({45, -42}, 6.5), toneOf(person.trim).base, 2);
  } else if (person.body == Body::Spirit) {
    brush.solid(Path()
                    .moveTo({-18, -30})
                    .curveTo({-24, -4}, {-12, 10}, {-24, 26})
                    .curveTo({-8, 20}, {0, 34}, {4, 38})
                    .curveTo({8, 24}, {22, 14}, {18, -30})
                    .curveTo({8, -38}, {-8, -38}, {-18, -30})
                    .straightened(),
                skin);
    brush.flat(Path()
                   .moveTo({-9, -24})
                   .curveTo({-12, -4}, {-4, 8}, {2, 24})
                   .curveTo({8, 8}, {12, -6}, {9, -24})
                   .straightened(),
               lighter(skin, 0.55));
  } else if (person.body == Body::Head) {
    // A body that is all head gets just a low base here; the face comes from beastHead.
    brush.solid(Path::polygon({{-40, 6}, {-30, -8}, {30, -8}, {42, 6}}), darker(skin, 0.3));
  } else {
    // Beasts and dragons share the trunk and the lighter belly. A dragon adds five spikes in its
    // tone, 11 apart, with tips from x = -20 to x = 24.
    const bool dragon = person.body == Body::Dragon;
    brush.solid(
        Path::blob({{-34, -4}, {-26, -20}, {0, -22}, {24, -24}, {34, -12}, {28, 6}, {0, 10}, {-26, 8}}),
        skin);
    brush.flat(Path::blob({{-22, 2}, {0, 0}, {26, -2}, {22, 6}, {0, 9}, {-20, 7}}), lighter(skin, 0.45));
    if (dragon) {
      for (int spike = 0; spike < 5; ++spike)
        brush.solid(
            Path::polygon({{-26 + spike * 11.0, -18}, {-20 + spike * 11.0, -31}, {-16 + spike * 11.0, -19}}),
            toneOf(person.tone).base, 1.8);
    }
  }
}

void beastHead(Brush& brush, const Person& person) {
  using Body = Person::Body;
  const Color4 skin = person.skin;
  // poseBeast places a head for a machine too, and this return makes it paint nothing.
  if (person.body == Body::Machine) return;
  if (person.body == Body::Spider) {
    brush.solid(Path::circle({0, 0}, 13), skin);
    for (Point at : {Point{-2, -4}, Point{7, -4}, Point{1, 2}, Point{8, 2}})
      glowingEye(brush, at, person.eyes);
    for (double x : {3.0, 9.0})
      brush.solid(Path::polygon({{x - 2, 9}, {x + 2, 9}, {x + 1, 18}}), rgb(0xF1EBDD), 1.6);
    return;
  }
  if (person.body == Body::Spirit) {
    brush.solid(Path()
                    .moveTo({-16, 8})
                    .curveTo({-24, -10}, {-14, -20}, {-16, -32})
                    .curveTo({-4, -26}, {0, -34}, {2, -42})
                    .curveTo({8, -30}, {22, -24}, {18, 2})
                    .curveTo({14, 18}, {-8, 20}, {-16, 8})
                    .straightened(),
                skin);
    // A spirit's eyes have a fixed colour, so the eye colour of the person has no effect on it.
    for (double x : {1.0, 12.0}) glowingEye(brush, {x, -2}, rgb(0xFFF3A0));
    return;
  }
  if (person.body == Body::Head) {
    // This head is much larger than the others, which is why partBox has a box of its own for it.
    brush.solid(Path::polygon(
                    {{-38, 40}, {-42, -10}, {-26, -38}, {20, -42}, {40, -18}, {42, 18}, {26, 44}, {-14, 48}}),
                skin, 3);
    for (double x : {4.0, 28.0}) {
      brush.mark(Path::ellipse({x, -4}, 9, 8), rgb(0x1A0E14));
      brush.mark(Path::ellipse({x, -4}, 5.5, 5), person.eyes);
    }
    brush.mark(Path::polygon({{-4, 20}, {34, 17}, {28, 32}, {2, 34}}), rgb(0x2A1216));
    for (double x : {4.0, 12.0, 20.0, 28.0})
      brush.mark(Path::polygon({{x - 3, 19}, {x + 3, 18}, {x, 26}}), rgb(0xF1EBDD));
    brush.mark(Path::polygon({{-30, -14}, {-22, -6}, {-26, 8}, {-32, 0}}), darker(skin, 0.35));
    return;
  }
  // A muzzle with teeth.
  const bool dragon = person.body == Body::Dragon;
  // A pair of horns for a dragon, of ears for a beast or turtle. They come before the skull so
  // that it covers their roots.
  for (double x : {-9.0, -1.0}) {
    brush.solid(dragon ? Path::polygon({{x - 3, -10}, {x - 14, -30}, {x + 5, -14}})
                       : Path::polygon({{x - 6, -9}, {x - 3, -25}, {x + 5, -13}}),
                dragon ? rgb(0xE9DDC0) : darker(skin, 0.15), 2);
  }
  brush.solid(Path::blob({{-15, -8}, {0, -17}, {13, -10}, {29, -3}, {31, 6}, {16, 10}, {-4, 14}, {-16, 6}}),
              skin);
  brush.mark(Path::line({{12, 7}, {24, 6}, {30, 3}}, 1.8), outlineColor);
  for (double x : {17.0, 24.0}) brush.mark(Path::polygon({{x - 2, 6}, {x + 2, 6}, {x, 11}}), white);
  brush.mark(Path::circle({28, -1}, 1.6), outlineColor);
  glowingEye(brush, {6, -5}, person.eyes);
}

void beastLeg(Brush& brush, const Person& person, bool front) {
  using Body = Person::Body;
  const Color4 skin = front ? person.skin : darker(person.skin, 0.3);
  // Spirits and heads float without legs. poseBeast still places back legs for them, and they end
  // here unpainted.
  if (person.body == Body::Spirit || person.body == Body::Head) return;
  if (person.body == Body::Machine) {
    // The wheel has radius 13 about a point 12 below the joint, so its rim reaches 25 down, level
    // with the feet of other legs.
    brush.solid(Path::circle({0, 12}, 13), front ? wood : darker(wood, 0.3));
    brush.solid(Path::circle({0, 12}, 4), steel, 2);
    // Three lines right across the wheel, 60 degrees apart, look like six spokes.
    for (int spoke = 0; spoke < 3; ++spoke)
      brush.mark(Path::line({{0, 1}, {0, 23}}, 1.8).turned(spoke * 60, {0, 12}), outlineColor);
  } else if (person.body == Body::Spider) {
    // One part holds three legs of a spider, fanned out to both sides, and they swing together.
    for (double lean : {-1.0, 0.0, 1.0}) {
      brush.solid(Path::line({{lean * 3, 0}, {lean * 19 + 6, -14}, {lean * 25 + 9, 25}}, 4), skin, 1.8);
    }
  } else {
    brush.solid(Path::blob({{-8, -8}, {8, -8}, {7, 8}, {6, 20}, {11, 25}, {-6, 25}, {-5, 10}}), skin);
    for (double x : {1.0, 5.0, 9.0})
      brush.mark(Path::polygon({{x - 1.5, 22}, {x + 2, 22}, {x + 1.5, 26}}), rgb(0xF1EBDD));
  }
}

// poseBeast places a tail for all its bodies; a spider, machine, spirit or head leaves it empty
// here.
void tailPart(Brush& brush, const Person& person) {
  if (person.body == Person::Body::Dragon || person.body == Person::Body::Beast ||
      person.body == Person::Body::Turtle) {
    brush.solid(Path()
                    .moveTo({4, -8})
                    .curveTo({-20, -8}, {-30, -16}, {-38, -32})
                    .curveTo({-36, -6}, {-20, 10}, {4, 8})
                    .straightened(),
                person.skin);
  }
}

// True for everything that is not human, even for spirits and heads that have no legs. pose,
// paintPart and partBox all ask this, and a different test in one of them would pair a pose with
// the wrong painters.
bool onFours(const Person& person) {
  return person.body != Person::Body::Human;
}

Transform shift(double x, double y) {
  return {1, 0, 0, 1, x, y};
}

// Clockwise, in a space with y up.
Transform turn(double degrees) {
  // The minus sign makes the turn clockwise: turn(90) takes a point straight up, (0, 1), to the
  // right, (1, 0). In a product of transforms the rightmost acts first.
  const double angle = -degrees * pi / 180;
  return {std::cos(angle), std::sin(angle), -std::sin(angle), std::cos(angle), 0, 0};
}

// What the limbs do; angles in degrees, forwards is positive.
struct Stance {
  // Positive leans to the right, the way the figure faces; -88 lays it nearly flat on its back.
  double lean = 0;     // of the whole, about the feet
  double lift = 0;     // off the ground
  double forward = 0;  // a step ahead
  double crouch = 0;   // how far the body sinks
  // 0 hangs straight down, 90 points ahead and 180 straight up.
  double frontArm = 20;
  double backArm = -10;
  // Measured against the body and not against the arm, so lifting the arm does not tip the weapon.
  double weapon = 34;  // from upright
  double frontLeg = 0;
  double backLeg = 0;
  double head = 0;
  double cape = 0;
  double wing = 0;
};

// A full swing for each whole share: 0 at 0, 1 at 0.25, 0 at 0.5 and -1 at 0.75.
double wave(double share) {
  return std::sin(2 * pi * share);
}

// Up to 1 between two shares and down again after it.
double pulse(double share, double from, double peak, double to) {
  if (share <= from || share >= to) return 0;
  const double part = share < peak ? (share - from) / (peak - from) : (to - share) / (to - peak);
  return part * part * (3 - 2 * part);
}

bool contains(std::string_view text, std::string_view word) {
  return text.find(word) != std::string_view::npos;
}

bool shoots(const Person& person) {
  return person.weapon == "bow" || person.weapon == "gun";
}
bool casts(const Person& person) {
  return person.weapon == "staff" || person.weapon == "orb";
}

// Starts from a breathing stance driven by time and then changes it by the action, driven by
// share, which runs from 0 to 1. The first group of words found in the action's name decides, with
// capitals counting.
Stance stanceOf(const Person& person, std::string_view action, double share, double time) {
  Stance s;
  // One breath takes 1.6 of time. The length of the name shifts its start by 0.13 per letter, so
  // figures with names of different length do not breathe in step.
  const double breath = wave(time / 1.6 + double(person.name.size()) * 0.13);
  s.crouch = 0.6 + breath * 0.7;
  s.frontArm = 24 + breath * 3;
  s.backArm = -12 - breath * 3;
  s.cape = breath * 3;
  s.wing = wave(time / (person.body == Person::Body::Dragon ? 0.9 : 1.2)) * 16;
  // The ready pose of a shooter. Moving and being hurt add to these values, while the other
  // actions set the front arm anew.
  if (shoots(person)) {
    s.frontArm = 62 + breath * 2;
    s.weapon = person.weapon == "bow" ? 12 : 68;
  }
  if (contains(action, "Move") || contains(action, "walk") || contains(action, "run")) {
    // Two full strides in one pass of the action. The arms swing against the legs, so the front
    // arm goes back as the front leg goes ahead.
    const double step = wave(share * 2);
    s.frontLeg = step * 34;
    s.backLeg = -step * 34;
    // A quarter ahead of the stride: the lift is 3 when the legs pass each other and 0 when they
    // are furthest apart, as at share 0.125.
    s.lift = std::fabs(wave(share * 2 + 0.25)) * 3;
    s.lean = 5;
    s.frontArm += -step * 18;
    s.backArm += step * 24;
    s.cape = 16 + step * 5;
  } else if (contains(action, "Death")) {
    // The fall ends at a share of about 0.59, and the figure lies still from there on.
    const double fall = std::min(1.0, share * 1.7);
    // The square makes the fall start slowly and speed up: halfway through, the lean is -22 and
    // not -44.
    s.lean = -88 * fall * fall;
    s.lift = pulse(share, 0, 0.2, 0.5) * 10;
    s.frontArm = 24 - 70 * fall;
    s.weapon = 34 + 60 * fall;
    s.backLeg = 20 * fall;
    s.head = -12 * fall;
  } else if (contains(action, "Damaged") || contains(action, "hurt")) {
    // Hits hard in the first quarter and takes the remaining three to recover.
    const double hit = pulse(share, 0, 0.25, 1);
    s.lean = -16 * hit;
    s.forward = -5 * hit;
    s.head = -14 * hit;
    s.frontArm -= 26 * hit;
    s.backArm += 30 * hit;
  } else if (contains(action, "Cheer") || contains(action, "Birth")) {
    // The size of a sine over one and a half swings gives three hops, back on the ground at the
    // end.
    const double hop = std::fabs(wave(share * 1.5));
    s.lift = hop * 11;
    s.frontArm = 150 + hop * 14;
    s.weapon = 14;
    s.backArm = -140 - hop * 14;
    s.frontLeg = hop * 12;
    s.backLeg = -hop * 12;
  } else if (!contains(action, "Idle") && !action.empty()) {
    // Everything else is an attack; the great ones leap or rise.
    const bool great = contains(action, "ult");
    // draw peaks at 0.28 and strike at 0.46. They overlap between 0.3 and 0.5, which blends the
    // backswing into the blow.
    const double draw = pulse(share, 0, 0.28, 0.5);
    const double strike = pulse(share, 0.3, 0.46, 1);
    if (shoots(person)) {
      // The weapon arm is held level. A bow then stands upright at 0 and a gun lies along the arm
      // at 90.
      s.frontArm = 90;
      s.weapon = person.weapon == "bow" ? 0 : 90;
      // The back hand pulls away from the weapon while drawing, from 88 down to 58 degrees.
      s.backArm = 88 - draw * 30;
      s.lean = -5 * draw + 3 * strike;
      s.forward = -4 * strike;
    } else if (casts(person)) {
      s.frontArm = 24 + 120 * draw + 74 * strike;
      s.weapon = 20 - 30 * draw + 34 * strike;
      s.backArm = 70 * strike + 40 * draw;
      // Takes the larger of the two, not the sum, so the overlap does not lift the figure above
      // its full height of 14 or 4.
      s.lift = (great ? 14 : 4) * std::max(draw, strike);
      s.lean = 7 * strike - 6 * draw;
    } else {
      // At the top of the backswing, share 0.28, the arm is at 160 and the weapon at -50, behind
      // the head. At 0.46 the arm has come down to about 98 and the weapon points ahead at about
      // 99.
      s.frontArm = 24 + 136 * draw + 62 * strike;
      s.weapon = 34 - 84 * draw + 72 * strike;
      s.lean = -12 * draw + 18 * strike;
      s.forward = -4 * draw + 13 * strike;
      s.frontLeg = 26 * strike;
      s.backLeg = -24 * strike;
      // The leap is highest at 0.32 and over at 0.5, so the figure is coming down as the blow
      // lands.
      s.lift = great ? 26 * pulse(share, 0.1, 0.32, 0.5) : 0;
      s.cape = -20 * strike;
    }
  }
  return s;
}

// Places the parts of a human from the feet up, with y up and the feet at the origin. The list is
// also the painting order, so a part pushed later covers those before it.
void poseHuman(const Person& person, const Stance& s, std::vector<PlacedPart>& parts) {
  const double w = person.width;
  // The turn acts first and the shift second, so the figure leans about its feet wherever it
  // stands.
  const Transform whole = shift(s.forward, s.lift) * turn(s.lean);
  const double hip = 25 - s.crouch;
  const double neck = hip + 30;
  const double shoulder = neck - 5;
  const auto put = [&](Part part, double x, double y, double degrees) {
    parts.push_back({part, whole * shift(x, y) * turn(degrees)});
  };
  // Figures of stone go without a cape even when the roll or an awakened name gave them one.
  if (person.cape && !person.stone) put(Part::Cape, -2, neck - 1, s.cape);
  if (person.wings) put(Part::Wing, -5, shoulder - 2, s.wing);
  if (person.outfit != "robe" || person.stone) {
    put(Part::BackLeg, 5 * w, hip, -s.backLeg);
    put(Part::FrontLeg, -5 * w, hip, -s.frontLeg);
  } else {
    // Under a robe the legs swing half as far and stay close together whatever the width, so they
    // do not stick out at the sides.
    put(Part::BackLeg, 5, hip, -s.backLeg * 0.5);
    put(Part::FrontLeg, -4, hip, -s.frontLeg * 0.5);
  }
  put(Part::Body, 0, hip, 0);
  // The head is scaled about its middle, and the middle is lowered to match, so it still rests on
  // the neck: at size 0.72 it sits 10.8 above the neck and not 15.
  parts.push_back({Part::Head, whole * shift(1, neck + 15 * person.headSize) * turn(s.head) *
                                   Transform{person.headSize, 0, 0, person.headSize, 0, 0}});
  // A hand goes forwards when its arm turns against the clock. The weapon is carried ahead, clear of the
  // face.
  put(Part::BackArm, -10 * w, shoulder, -s.backArm);
  if (person.shield) {
    const Transform arm = whole * shift(-10 * w, shoulder) * turn(-s.backArm) * shift(0, -17);
    // Undoes the turn of the arm, so the shield follows the hand but stays upright with the body.
    parts.push_back({Part::Shield, arm * turn(s.backArm)});
  }
  const Transform arm = whole * shift(11 * w, shoulder) * turn(-s.frontArm);
  // The hand's place is worked out without whole, which is applied once in the next line. With the
  // arm at 90 degrees the hand lies 18 ahead of the shoulder.
  const Point hand = (shift(11 * w, shoulder) * turn(-s.frontArm)).apply({0, -18});
  parts.push_back({Part::Weapon, whole * shift(hand.x, hand.y) * turn(s.weapon)});
  // Comes last, so the fist closes over the grip of the weapon.
  parts.push_back({Part::FrontArm, arm});
}

// Uses the same stance for bodies without arms: the angles for back arm and weapon are ignored,
// and no arms, weapon, shield or cape are placed.
void poseBeast(const Person& person, const Stance& s, std::vector<PlacedPart>& parts) {
  using Body = Person::Body;
  // Floating bodies hang at least 10 up, and their breathing is made three times as strong.
  const bool floats = person.body == Body::Spirit || person.wings || person.body == Body::Head;
  const Transform whole = shift(s.forward * 1.4, s.lift + (floats ? 10 + s.crouch * 3 : 0)) *
                          turn(s.lean * (person.body == Body::Machine ? 0.2 : 0.7));
  const auto put = [&](Part part, double x, double y, double degrees) {
    parts.push_back({part, whole * shift(x, y) * turn(degrees)});
  };
  const double back = 27 - s.crouch * 0.7;
  const bool rolls = person.body == Body::Machine;
  if (person.wings) put(Part::Wing, 4, back + 16, s.wing * 1.6);
  // The tail wags at half the wing beat, whether or not there are wings.
  put(Part::Tail, -26, back + 4, s.wing * 0.5);
  const double reach = person.body == Body::Spider ? 4 : 22;
  const double step = rolls ? 3 : 0.7;
  // The back pair is placed before the body and the front pair after it. The leg angles are
  // crossed between the pairs, so diagonal legs swing together as in a trot.
  put(Part::BackLeg, reach + 4, 25, -s.frontLeg * step);
  put(Part::BackLeg, -reach + 6, 25, -s.backLeg * step);
  if (person.body == Body::Spirit) {
    put(Part::Body, 0, 40, s.cape);
    put(Part::Head, 2, 76, s.head);
    return;
  }
  if (person.body == Body::Head) {
    put(Part::Body, 0, 6, 0);
    // The lean counts here a second time on top of whole, so a big head nods strongly: a lean of
    // 18 turns it by 30.6 in all.
    put(Part::Head, 0, 50, s.head + s.lean);
    return;
  }
  put(Part::Body, 0, back + 2, 0);
  put(Part::FrontLeg, reach, 25, -s.backLeg * step);
  put(Part::FrontLeg, -reach, 25, -s.frontLeg * step);
  const double neck = person.body == Body::Dragon   ? 25
                      : person.body == Body::Turtle ? 6
                      : person.body == Body::Spider ? 2
                                                    : 17;
  // The raised front arm stands in for a lunge of the head. Nothing happens up to 40 degrees; at
  // 160 the head is pushed 9.6 further ahead.
  put(Part::Head, (person.body == Body::Spider ? 20 : 36) + std::max(0.0, s.frontArm - 40) * 0.08,
      back + neck, s.head + s.lean * 0.5);
}

}  // namespace

// The book is made at the first call, which reads the list once; later changes to the file are not
// seen. The reference stays valid until the program ends.
const Person& personOf(std::string_view name) {
  static PersonBook book;
  return book.find(std::string(name));
}

// Gives the box as left, top, width and height in the coordinates of the part's painter, with y
// down and the joint at the origin. It does not contain the scaling by height, which pose puts
// into the placement.
Rect partBox(const Person& person, Part part) {
  switch (part) {
    case Part::Cape:
      return {-46, -4, 64, 62};
    case Part::Wing:
      return {-70, -58, 78, 84};
    case Part::Weapon:
      // Covers the longest weapon: the spear reaches from -64 to 30, and the box from -68 to 36,
      // which leaves room for the line.
      return {-24, -68, 50, 104};
    case Part::Shield:
      return {-17, -23, 34, 46};
    case Part::Tail:
      return {-44, -38, 54, 52};
    case Part::Head:
      if (person.body == Person::Body::Head) return {-48, -48, 96, 102};
      return {-36, -52, 72, 86};
    case Part::Body:
      if (onFours(person)) return {-48, -52, 104, 96};
      // Grows with the width as the trunk does: a width of 1.5 gives a box from -43 to 43.
      return {-26 * person.width - 4, -40, 52 * person.width + 8, 72};
    default:
      if (person.body == Person::Body::Spider) return {-30, -22, 70, 54};
      return {-19, -14, 38, 44};
  }
}

// Paints around the joint at the origin and leaves the canvas transform alone, so the caller has
// to set it first. Arms, weapon, shield and cape have a single painter, since poseBeast does not
// place them.
void paintPart(Canvas& canvas, const Person& person, Part part) {
  Brush brush(canvas);
  const bool fours = onFours(person);
  switch (part) {
    case Part::Cape:
      capePart(brush, person);
      break;
    case Part::Wing:
      wingPart(brush, person);
      break;
    case Part::Shield:
      shieldPart(brush, person);
      break;
    case Part::Tail:
      tailPart(brush, person);
      break;
    case Part::Weapon:
      weapon(brush, person);
      break;
    case Part::FrontArm:
      arm(brush, person, true);
      break;
    case Part::BackArm:
      arm(brush, person, false);
      break;
    case Part::FrontLeg:
      fours ? beastLeg(brush, person, true) : leg(brush, person, true);
      break;
    case Part::BackLeg:
      fours ? beastLeg(brush, person, false) : leg(brush, person, false);
      break;
    case Part::Body:
      fours ? beastBody(brush, person) : humanBody(brush, person);
      break;
    case Part::Head:
      fours ? beastHead(brush, person) : humanHead(brush, person);
      break;
    case Part::Count:
      break;
  }
}

// Returns the parts from back to front, in a space with y up and the feet at the origin. Painting
// them in another order would put covered parts on top.
std::vector<PlacedPart> pose(const Person& person, std::string_view action, double share, double time) {
  std::vector<PlacedPart> parts;
  // Enough for both poses: a human with cape, wings and shield has ten parts, a winged beast
  // eight.
  parts.reserve(12);
  const Stance stance = stanceOf(person, action, share, time);
  if (onFours(person)) {
    poseBeast(person, stance, parts);
  } else {
    poseHuman(person, stance, parts);
  }
  for (PlacedPart& placed : parts)
    placed.place = Transform{person.height, 0, 0, person.height, 0, 0} * placed.place;
  return parts;
}

// Draws a still picture at a given share of the action. The time is fixed at 0.4, so breathing and
// wing beat do not change from call to call.
void drawPerson(Canvas& canvas, const Person& person, const Transform& place, std::string_view action,
                double share) {
  for (const PlacedPart& placed : pose(person, action, share, 0.4)) {
    // Parts are drawn with y down.
    canvas.setTransform(place * placed.place * Transform{1, 0, 0, -1, 0, 0});
    paintPart(canvas, person, placed.part);
  }
  // Puts the canvas back to the default transform, not to the one it had before, so a caller with
  // its own has to set it again.
  canvas.setTransform({});
}

}  // namespace engine::art
