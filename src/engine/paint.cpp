/*
 * Turns the path of a picture into an image of the size and content that a list file asks for. A
 * path is looked up among the exact names first, then among the patterns, and is guessed from its
 * own words last; the outcome is an Order with size, look and words. The look picks a painter,
 * which draws on a canvas and asks the Order for the words it understands. The Order notes these
 * questions, and checkPictureList compares the notes with the list to find words that have no
 * effect.
 */
#include "engine/paint.h"

#include <algorithm>
#include <map>
#include <sstream>
#include <unordered_map>

#include "engine/art/painter.h"
#include "host/fromfiles.h"
#include "host/listfile.h"
#include "host/log.h"
#include "host/spelling.h"

namespace engine {
namespace art {

namespace {

// Each tone runs from its lightest shade to its darkest. std::less<> lets a string_view be looked
// up without making a string of it.
const std::map<std::string, Tone, std::less<>>& tones() {
  static const std::map<std::string, Tone, std::less<>> all{
      {"gold", {rgb(0xFFEBA6), rgb(0xF0B93C), rgb(0xA9681C), rgb(0x5A3210)}},
      {"silver", {rgb(0xFAFAF4), rgb(0xBAC0C8), rgb(0x707884), rgb(0x343A44)}},
      {"bronze", {rgb(0xF7CFA0), rgb(0xBE7C48), rgb(0x774726), rgb(0x3C2010)}},
      {"red", {rgb(0xFFA888), rgb(0xD8452F), rgb(0x8E2220), rgb(0x480F14)}},
      {"orange", {rgb(0xFFD494), rgb(0xEF8A2E), rgb(0xA64C16), rgb(0x54200C)}},
      {"green", {rgb(0xCFF58A), rgb(0x63B33A), rgb(0x2F7228), rgb(0x15381A)}},
      {"blue", {rgb(0xA6E0FF), rgb(0x3F90DC), rgb(0x21509A), rgb(0x12284E)}},
      {"purple", {rgb(0xE9BEFF), rgb(0xA45CD8), rgb(0x5E2E96), rgb(0x2E1550)}},
      {"brown", {rgb(0xD0A676), rgb(0x8C5C36), rgb(0x5C3A22), rgb(0x2E1B12)}},
      {"white", {rgb(0xFFFFFF), rgb(0xF4EEDF), rgb(0xB9AE98), rgb(0x4E3E30)}},
      {"parchment", {rgb(0xFFF6DE), rgb(0xF0DEB4), rgb(0xCBA974), rgb(0x6E4E2A)}},
      {"night", {rgb(0x8A7480), rgb(0x4A363C), rgb(0x2E2026), rgb(0x160D10)}},
  };
  return all;
}

}  // namespace

// Unknown names give brown, so "brown" has to stay in the table: its entry is used without a
// check. The reference stays good for the whole run, as the table is static and constant.
const Tone& toneOf(std::string_view name) {
  const auto found = tones().find(name);
  return found == tones().end() ? tones().find("brown")->second : found->second;
}

bool isTone(std::string_view name) {
  return tones().contains(name);
}

std::vector<std::string> toneNames() {
  return host::keysOf(tones());
}

// Notes the word whether or not the order has it. checkPictureList relies on these notes, so
// painters should ask here instead of searching the words themselves.
bool Order::has(std::string_view word) const {
  asked.emplace(word);
  return std::find(words.begin(), words.end(), word) != words.end();
}

// The first tone among the words wins: "red,gold" gives red, and only red is noted as asked for.
// The call of has is there for that note, since the word is known to be present.
const Tone& Order::tone(std::string_view otherwise) const {
  for (const std::string& word : words) {
    if (isTone(word) && has(word)) return toneOf(word);
  }
  // Without a tone in the order, all tone names count as asked for, so that checkPictureList has
  // them among the words that this look knows.
  for (const auto& [name, tone] : tones()) asked.insert(name);
  return toneOf(otherwise);
}

// The first word that is neither a tone nor one of the three states: "red,Time is up" gives "Time
// is up". Empty when there is none. The flag tells checkPictureList that the painter cares about a
// free word.
std::string Order::subject() const {
  askedSubject = true;
  for (const std::string& word : words) {
    if (!isTone(word) && word != "pressed" && word != "off" && word != "open") return word;
  }
  return "";
}

// Translates when the picture is painted; subject itself stays as the list has it, so it can still
// be compared with symbol names.
std::string Order::label() const {
  return pictureWords()(subject());
}

// The file's name without folder and ending: "UI/alpha/star.png" gives "star". Without a dot the
// whole name stays, because substr takes npos as "to the end".
std::string Order::name() const {
  const size_t slash = path.rfind('/');
  const std::string file = slash == std::string::npos ? path : path.substr(slash + 1);
  return file.substr(0, file.rfind('.'));
}

}  // namespace art

namespace {

using art::Order;

// "*" stands for any text, "?" for any letter.
bool matches(std::string_view pattern, std::string_view text) {
  size_t place = 0;
  size_t at = 0;
  // Where the last star stood, and where the text after its share begins. On a mismatch that star
  // takes one letter more and the rest is tried again. With "a*c" and "abcc" the star takes "b",
  // then "bc", until the last "c" ends both. Earlier stars need no second try.
  size_t star = std::string_view::npos;
  size_t retry = 0;
  while (at < text.size()) {
    // A star in the pattern must not count as a plain letter when the text has a star at the same
    // place, so it is left to the next branch.
    if (place < pattern.size() && (pattern[place] == '?' || pattern[place] == text[at]) &&
        pattern[place] != '*') {
      ++place;
      ++at;
    } else if (place < pattern.size() && pattern[place] == '*') {
      star = place++;
      retry = at;
    } else if (star != std::string_view::npos) {
      place = star + 1;
      at = ++retry;
    } else {
      return false;
    }
  }
  while (place < pattern.size() && pattern[place] == '*') ++place;
  return place == pattern.size();
}

// The words after a look: "red,Time_is_up" gives "red" and "Time is up".
std::vector<std::string> wordsOf(const std::string& text) {
  std::vector<std::string> words;
  std::istringstream stream(text);
  for (std::string word; std::getline(stream, word, ',');) {
    std::replace(word.begin(), word.end(), '_', ' ');
    words.push_back(word);
  }
  return words;
}

// How large a picture is, and what it shows, as a line of the list begins.
Order orderIn(host::ListFile& list) {
  constexpr Size largest{1600, 480};
  const std::string size = list.word(), look = list.word();
  // Without an "x" the last character is taken for it: "120" gives "12" and an empty height. Both
  // substr calls stay in range even for an empty word, where the position wraps around to 0.
  const size_t times = std::min(size.find('x'), size.size() - 1);
  Order order;
  order.size.width = host::numberIn(size.substr(0, times)).value_or(0);
  order.size.height = host::numberIn(size.substr(times + 1)).value_or(0);
  if (order.size.width <= 0 || order.size.height <= 0) {
    list.complain("\"" + size + "\" is no size, such as 120x36");
    order.size = largest;  // which no screen finds too small
  }
  if (order.size.width > largest.width || order.size.height > largest.height)
    list.complain(size + " is larger than any screen, 1600x480 at most");
  // "button:gold,Start" gives the look "button" with the words "gold" and "Start"; without a colon
  // the whole word is the look and there are no words.
  const size_t colon = std::min(look.find(':'), look.size());
  order.look = look.substr(0, colon);
  if (colon < look.size()) order.words = wordsOf(look.substr(colon + 1));
  return order;
}

// A path as the list has it: "~" is the folder of most pictures, and most of them are .png.
std::string wholePath(std::string path) {
  if (path.starts_with("~/")) path.replace(0, 1, "UI/alpha/HVGA");
  const size_t slash = path.rfind('/');
  // Only a dot after the last slash counts as an ending, so a dot in a folder's name does not keep
  // ".png" away. "~/star" becomes "UI/alpha/HVGA/star.png", while "~/btn_*" stays open and matches
  // other endings, too.
  const bool ends = path.find('.', slash == std::string::npos ? 0 : slash) != std::string::npos;
  return ends || path.ends_with('*') ? path : path + ".png";
}

// The list of pictures: exact paths, and patterns in the order of the file.
class PictureList {
 public:
  PictureList() {
    for (host::ListFile list("art/pictures.txt"); list.next();) read(list);
    if (named.empty()) host::KorvaxLog("art/pictures.txt is missing; sizes of painted pictures are guessed");
  }

  bool lists(const std::string& path) const {
    return named.contains(path) || std::any_of(patterns.begin(), patterns.end(),
                                               [&](const auto& entry) { return matches(entry.first, path); });
  }

  std::vector<std::string> names() const { return host::keysOf(named); }

  // An exact name beats a pattern wherever the two stand in the file; among patterns the earlier
  // line wins, so narrow ones belong before wide ones.
  Order find(const std::string& path) const {
    const auto exact = named.find(path);
    if (exact != named.end()) return withPath(exact->second, path);
    for (const auto& [pattern, order] : patterns) {
      if (matches(pattern, path)) return withPath(order, path);
    }
    return guess(path);
  }

 private:
  // Works on a copy, so the list's own entry keeps neither the path nor the notes of one painting.
  // The path is the one asked for, not the pattern, because Order::name reads it.
  static Order withPath(Order order, const std::string& path) {
    order.path = path;
    return order;
  }

  void read(host::ListFile& list) {
    const Order order = orderIn(list);
    // One line may give the same order to several paths; an empty word ends it. For a name that
    // comes twice the first line stays in force.
    for (std::string path; !(path = list.word()).empty();) {
      if (path.find('/') == std::string::npos) list.complain("\"" + path + "\" is no path of a picture");
      path = wholePath(path);
      if (path.find_first_of("*?") != std::string::npos) {
        patterns.emplace_back(path, order);
      } else if (!named.emplace(path, order).second) {
        list.complain(path + " has a line already");
      }
    }
  }

  // For paths that the list does not know: what the name says.
  static Order guess(const std::string& path) {
    struct Clue {
      const char* word;
      const char* look;
      std::vector<std::string> words;
      Size size;
    };
    // The order matters, as the first clue found anywhere in the path wins: "battle_bg.png" is a
    // ground of 854x480 because "battle" stands before "bg". Put special words before general
    // ones.
    static const std::vector<Clue> clues{
        {"mask", "mask", {}, {62, 62}},
        {"shade", "shade", {}, {24, 24}},
        {"light", "glow", {}, {100, 100}},
        {"btn", "button", {"gold"}, {128, 49}},
        {"button", "button", {"gold"}, {128, 49}},
        {"arrow", "symbol", {"right", "gold"}, {40, 40}},
        {"star", "symbol", {"star", "gold"}, {24, 24}},
        {"frame", "frame", {}, {72, 76}},
        {"title", "title", {"red"}, {260, 44}},
        {"progress", "bar", {"green"}, {140, 12}},
        {"bar", "bar", {"green"}, {140, 12}},
        {"line", "line", {}, {300, 3}},
        {"icon", "item", {}, {62, 62}},
        {"battle", "ground", {}, {854, 480}},
        {"jpg", "ground", {}, {854, 480}},
        {"bg", "panel", {"brown"}, {300, 200}},
    };
    std::string name = path;
    for (char& letter : name) letter = char(std::tolower(letter));
    for (const Clue& clue : clues) {
      if (name.find(clue.word) != std::string::npos) return {path, clue.look, clue.words, clue.size};
    }
    return {path, "item", {}, {62, 62}};
  }

  std::unordered_map<std::string, Order> named;
  std::vector<std::pair<std::string, Order>> patterns;
};

const PictureList& pictureList() {
  static host::FromFiles<PictureList> list;
  return list.get();
}

std::string unchanged(const std::string& words) {
  return words;
}

using Painters = std::map<std::string, art::Painter, std::less<>>;
const Painters& painters() {
  static const Painters named = [] {
    Painters all;
    for (const auto* group :
         {&art::panelPainters(), &art::buttonPainters(), &art::framePainters(), &art::barPainters(),
          &art::lightPainters(), &art::markPainters(), &art::placePainters(), &art::groundPainters(),
          &art::mapPainters(), &art::buildingPainters(), &art::peoplePainters()}) {
      // emplace keeps the first painter when two groups name the same look, so the order of the
      // groups decides.
      for (const art::NamedPainter& painter : *group) all.emplace(painter.look, painter.paint);
    }
    return all;
  }();
  return named;
}

}  // namespace

Size paintedSize(const std::string& path) {
  return pictureList().find(path).size;
}

// Gives the function itself by reference, so assigning to the result changes what later calls of
// Order::label return.
std::function<std::string(const std::string& words)>& pictureWords() {
  static std::function<std::string(const std::string&)> translate = unchanged;
  return translate;
}

bool isListedPicture(const std::string& path) {
  return pictureList().lists(path);
}

// An unknown look is only logged; the caller still gets an image of the right size, with nothing
// painted on it.
Image paint(const std::string& path, double pixelsAPoint) {
  const Order order = pictureList().find(path);
  Canvas canvas(order.size, pixelsAPoint);
  if (const auto painter = painters().find(order.look); painter != painters().end()) {
    painter->second(canvas, order);
  } else {
    host::KorvaxLog("no painter for the look " + order.look + " of " + path);
  }
  return canvas.take();
}

std::vector<std::string> listedPictures() {
  return pictureList().names();
}

// Paints the first path of each line at a twentieth of a pixel a point, only to learn which words
// its painter asks for. The other paths of the line share the same order.
void checkPictureList(const std::function<bool(const std::string& words)>& isText) {
  constexpr double tiny = 0.05;
  const std::vector<std::string> looks = host::keysOf(painters()), symbols = art::symbolNames();
  for (host::ListFile list("art/pictures.txt"); list.next();) {
    Order order = orderIn(list);
    // Has to come before painters().at below, which throws for an unknown look.
    if (const std::string mistake = host::notKnown(order.look, "look", looks); !mistake.empty()) {
      list.complain(mistake);
      continue;
    }
    const std::string path = list.word();
    if (path.empty()) list.complain("no path follows the look");
    order.path = wholePath(path);
    Canvas canvas(order.size, tiny);
    painters().at(order.look)(canvas, order);
    // The notes are complete only after the painter has run, so they are gathered here and not
    // earlier.
    std::vector<std::string> known(order.asked.begin(), order.asked.end());
    const std::string subject = order.askedSubject ? order.subject() : "";
    if (order.askedSubject) known.insert(known.end(), symbols.begin(), symbols.end());
    for (const std::string& word : order.words) {
      if (word == subject && isText(word)) continue;
      // A capital letter at the start marks a subject as text for players: "Time is up" is
      // reported as missing from the language data, "swrod" as an unknown word. The cast is needed
      // because isupper is undefined for negative characters.
      const bool isWritten = word == subject && std::isupper(static_cast<unsigned char>(word[0]));
      const std::string mistake = host::notKnown(word, "word for the look \"" + order.look + "\"", known);
      if (isWritten) {
        list.complain("no text in data/language says \"" + word + "\"");
      } else if (!mistake.empty()) {
        list.complain(mistake);
      }
    }
  }
}

}  // namespace engine
