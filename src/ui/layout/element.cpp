/*
 * Turns YAML layout files into elements and layers and gathers messages about what is wrong in
 * them. The tables at the top say which types exist and which fields, with their kinds and ranges,
 * each part may hold; a Reader walks the parsed tree, checks the fields against these tables and
 * keeps them or leaves them out. Callers ask for a layout by file and name: the file is read when
 * the cache does not hold it yet, its mistakes are reported then, and references into the cache
 * are answered. Checking a file goes past that cache and hands the mistakes back instead. The
 * converters at the end count the places in a table from 1.
 */
#include "ui/layout/element.h"

#include <yaml-cpp/yaml.h>

#include <algorithm>
#include <charconv>
#include <functional>
#include <set>

#include "core/gametable.h"
#include "core/languagetexts.h"
#include "core/localstring.h"
#include "core/text.h"
#include "engine/paint.h"
#include "host/files.h"
#include "host/fromfiles.h"
#include "host/protect.h"
#include "host/spelling.h"

namespace qv::ui {

namespace {

// What a field may hold.
enum class Kind { Text, Words, Picture, Style, Number, Flag, Point, Rect, Color, Table, Any };

// The constructors are not explicit, so that the tables below can write a bare kind, a list of
// words, or {kind, lowest, highest} for a field.
struct Field {
  // Places lie on the largest map at most, and numbers anywhere, unless the field says it.
  Field(Kind kind) : Field(kind, kind == Kind::Color ? 0 : -2400, kind == Kind::Color ? 255 : 2400) {}
  Field(Kind kind, double lowest, double highest) : kind(kind), lowest(lowest), highest(highest) {}
  Field(std::vector<std::string> words) : Field(Kind::Text) { this->words = std::move(words); }

  Kind kind;
  // Both bounds are allowed values themselves. In a table they hold for each number in it: with 0
  // to 255, [255, 0, 0] passes and [256, 0, 0] gets a message.
  double lowest, highest;
  std::vector<std::string> words;  // all that a text may be; none when it is free
};
using Fields = std::map<std::string, Field, std::less<>>;
using Words = std::vector<std::string>;

// These have to stand above the tables, which copy them: objects of one file are initialized in
// the order of their definitions.
const Field letterSize(Kind::Number, 8, 60), share(Kind::Point, 0, 1), scaling(Kind::Number, 0, 10);
const Field width(Kind::Number, 0, 800), size(Kind::Point, 0, 854);

// Allowed in the base of every type, beside the type's own fields.
const Fields commonBase = {
    {"name", Kind::Text}, {"parent", Kind::Text}, {"z", Kind::Number}, {"offset", Kind::Number}};

const Fields buttonBase = {
    {"res", Kind::Table},           {"sound", Kind::Text},       {"clickPos", Words{"outSide"}},
    {"arrayIndex", Kind::Number},   {"normalZ", Kind::Number},   {"pressZ", Kind::Number},
    {"capInsets", Kind::Rect},      {"buttonName", Kind::Table}, {"handleName", Kind::Text},
    {"downHandleName", Kind::Text}, {"upHandleName", Kind::Text}};

const Fields flowBase = {
    {"contentSize", size}, {"contentWidth", width}, {"width", width}, {"max_width", width}};

// The element types and the fields of their `base`. Not every type and field is in a layout yet.
const std::map<std::string, Fields, std::less<>> elementTypes = {
    {"CCNode", {}},
    {"Sprite", {{"res", Kind::Picture}}},
    {"Scale9Sprite", {{"res", Kind::Picture}, {"capInsets", Kind::Rect}}},
    {"Label",
     {{"text", Kind::Words},
      {"fontinfo", Kind::Style},
      {"font", Kind::Text},
      {"size", letterSize},
      {"max_width", width}}},
    {"HtmlLabel", {{"text", Kind::Words}, {"file", Kind::Text}, {"size", Kind::Point}, {"max_width", width}}},
    {"RichText", {{"text", Kind::Words}, {"middle", Kind::Flag}}},
    {"ComplexLabel", {{"text", Kind::Words}, {"size", letterSize}, {"font", Kind::Text}}},
    {"Button", {{"normal", Kind::Picture}, {"press", Kind::Picture}, {"disabled", Kind::Picture}}},
    {"ColorLayer", {{"color", Kind::Color}}},
    {"Layer", {}},
    {"ClippingNode",
     {{"stencil", Kind::Picture}, {"alphaThreshold", Kind::Number}, {"scalexy", Kind::Table}}},
    {"SpriteButton", buttonBase},
    {"Scale9Button", buttonBase},
    {"CheckButton", buttonBase},
    {"Scale9CheckButton", buttonBase},
    {"ListView",
     {{"cliprect", Kind::Rect},
      {"colNum", Kind::Number},
      {"widthInner", Kind::Number},
      {"heightInner", Kind::Number},
      {"anchor", share},
      {"layoutMode", Words{"up"}},
      {"maxItem", Kind::Number},
      {"selfDealMessage", Kind::Flag},
      {"newClickFunc", Kind::Flag},
      {"noShade", Kind::Flag},
      {"priority", Kind::Number},
      {"upShade", Kind::Picture},
      {"downShade", Kind::Picture},
      {"bar", Kind::Table},
      {"handleName", Kind::Text},
      {"downhandleName", Kind::Text},
      {"uphandleName", Kind::Text},
      {"movehandleName", Kind::Text}}},
    {"EditTTF", {{"text", Kind::Words}}},
    {"EditBox", {}},
    {"FcaEffect", {{"res", Kind::Text}, {"action", Kind::Text}}},
    {"FacActor", {{"res", Kind::Text}}},
    {"HorizontalNode", flowBase},
    {"VerticalNode", flowBase},
    {"ChaosNode", flowBase},
    {"Line", flowBase},
    {"BZButton",
     {{"normal", Kind::Picture},
      {"press", Kind::Picture},
      {"capInsets", Kind::Rect},
      {"text", Kind::Words},
      {"size", letterSize},
      {"fontinfo", Kind::Style}}},
};

// What an element can't do without.
const std::map<std::string, Words, std::less<>> neededFields = {
    {"Label", {"text"}},          {"BZButton", {"normal", "press"}},
    {"Scale9Button", {"res"}},    {"Scale9CheckButton", {"res"}},
    {"ListView", {"cliprect"}},   {"FcaEffect", {"res"}},
    {"ClippingNode", {"stencil"}}};

// Serves the config of an element and also the inner tables labelConfig and pressConfig, so a
// field added here is allowed in all three. It must stay above innerFields, which copies it.
const Fields configFields = {{"isCascadeOpacity", Kind::Flag},
                             {"opacity", {Kind::Number, 0, 255}},
                             {"visible", Kind::Flag},
                             {"flip", Words{"x", "y", "xy"}},
                             {"scale", scaling},
                             {"scalexy", Kind::Table},
                             {"dimension", size},
                             {"dimensions", size},
                             {"color", Kind::Color},
                             {"horizontalAlignment", Words{"left", "center", "right"}},
                             {"verticalAlignment", Words{"top", "center", "bottom"}},
                             {"scaleSize", size},
                             {"messageRect", Kind::Rect},
                             {"rotation", Kind::Number},
                             {"textureRect", Kind::Rect},
                             {"shadow", Kind::Table},
                             {"stroke", Kind::Table},
                             {"fix_size", {Kind::Point, 0, 2400}},
                             {"fix_height", width},
                             {"fix_width", width},
                             {"fix_wh", Kind::Table},
                             {"labelConfig", Kind::Table},
                             {"pressConfig", Kind::Table}};

// Of a text input, too.
const Fields inputFields = {{"editSize", size},
                            {"fontColor", Kind::Color},
                            {"fontSize", letterSize},
                            {"position", Kind::Point},
                            {"maxLength", {Kind::Number, 1, 200}},
                            {"maxCharCount", {Kind::Number, 1, 200}}};

// The offset is two numbers here, but a single number in the base and in right2.
const Fields layoutFields = {{"anchor", share},       {"position", Kind::Point}, {"rect", Kind::Rect},
                             {"mediate", Kind::Flag}, {"offset", Kind::Point},   {"right2", Kind::Table},
                             {"inWindow", Kind::Flag}};

// What the fields that are tables hold themselves.
const std::map<std::string, Fields, std::less<>> innerFields = {
    {"res", {{"normal", Kind::Picture}, {"press", Kind::Picture}, {"disable", Kind::Picture}}},
    {"buttonName",
     {{"text", Kind::Words},
      {"fontInfo", Kind::Style},
      {"normalFontInfo", Kind::Style},
      {"pressFontInfo", Kind::Style}}},
    {"scalexy", {{"x", scaling}, {"y", scaling}}},
    {"shadow", {{"color", Kind::Color}, {"offset", Kind::Point}}},
    {"stroke", {{"color", Kind::Color}, {"size", scaling}}},
    {"fix_wh", {{"w", Kind::Number}, {"h", Kind::Number}}},
    {"labelConfig", configFields},
    {"pressConfig", configFields},
    {"right2", {{"name", Kind::Text}, {"offset", Kind::Number}}},
    {"bar",
     {{"bgres", Kind::Picture},
      {"barres", Kind::Picture},
      {"barthick", Kind::Number},
      {"bgthick", Kind::Number},
      {"bglen", Kind::Number},
      {"bgpos", Kind::Point},
      {"direction", Words{"horizontal", "vertical"}}}},
    {"touchInfo", {{"iPriority", Kind::Number}, {"bSwallowsTouches", Kind::Flag}, {"alert", Kind::Flag}}}};

// Used in the message about a value of the wrong kind. The default covers the four kinds that are
// written as text; Any fits everything and so does not get here.
const char* kindName(Kind kind) {
  switch (kind) {
    case Kind::Number:
      return "a number";
    case Kind::Flag:
      return "true or false";
    case Kind::Point:
      return "two numbers, [x, y]";
    case Kind::Rect:
      return "four numbers, [x, y, width, height]";
    case Kind::Color:
      return "a colour, [red, green, blue]";
    case Kind::Table:
      return "a group of fields, {...}";
    default:
      return "a text";
  }
}

// The count may lie anywhere from least to most, both included, and a single entry that is no
// number fails the whole value.
bool isNumbers(const Value& value, size_t least, size_t most) {
  if (!value.isTable() || value.size() < least || value.size() > most) return false;
  return std::all_of(value.entries().begin(), value.entries().end(),
                     [](const Value::Entry& entry) { return entry.value.isNumber(); });
}

// Looks at the shape alone; ranges and names are the work of doubtAbout.
bool fits(const Value& value, Kind kind) {
  switch (kind) {
    case Kind::Number:
      return value.isNumber();
    case Kind::Flag:
      return value.kind() == Value::Kind::Flag;
    case Kind::Point:
      return isNumbers(value, 2, 2);
    case Kind::Rect:
      return isNumbers(value, 4, 4);
    // The fourth number is the opacity, which may be left out.
    case Kind::Color:
      return isNumbers(value, 3, 4);
    case Kind::Table:
      return value.isTable();
    case Kind::Any:
      return true;
    default:
      // A number passes as a text, because an unquoted 12 has been read as a number; readFields
      // puts its characters back. An unquoted true is a flag by now and does not fit.
      return value.isText() || value.isNumber();
  }
}

std::vector<std::string> styleNames() {
  std::vector<std::string> names;
  for (const LabelStyle& style : fontconfigs()) names.push_back(style.name);
  return names;
}

// The painted picture that an element stretches or shows, or "".
std::string pictureOf(const Element& element) {
  // The picture is looked for in this order: the normal one of a res that is a group, then normal
  // in the base itself, then res.
  const Value& base = element.base;
  const Value& picture =
      base["res"].isTable() ? base["res"]["normal"] : base[base.has("normal") ? "normal" : "res"];
  // What is not in the painted list has no size here to compare with, so checkPlace then goes by
  // scaleSize alone.
  return engine::isListedPicture(picture.text()) ? picture.text() : "";
}

// Rows hang below their lists, and signs beside their plates. What has no parent stands on the screen, or
// around a point that the code chooses: at most a little beside it.
bool isNear(Point at, Size room, bool isScreen) {
  // The margin is 0.6 of each side, taken as at least 40. A parent of 100 by 20 allows x from -60
  // to 160 and y from -24 to 44. The screen of 800 by 480 allows x from -30 to 830 and y from -288
  // to 510: the small margin replaces the sides and the top, but not the bottom.
  constexpr double share = 0.6, little = 30;
  const double x = share * std::max(room.width, 40.0), y = share * std::max(room.height, 40.0);
  const double side = isScreen ? little : x, top = isScreen ? little : y;
  return at.x >= -side && at.x <= room.width + side && at.y >= -y && at.y <= room.height + top;
}

std::string written(Size size) {
  return textOf(size.width) + " by " + textOf(size.height);
}

// What somebody wrote for a field, in one line.
std::string writtenIn(const YAML::Node& node) {
  // Lists are written one level deep: [10, [1, 2]] becomes "[10, ...]".
  if (node.IsScalar()) return "\"" + node.Scalar() + "\"";
  if (!node.IsSequence()) return node.IsNull() ? "empty" : "a group of fields";
  std::string text;
  for (const auto& item : node)
    text += (text.empty() ? "" : ", ") + (item.IsScalar() ? item.Scalar() : "...");
  return "[" + text + "]";
}

// What is doubtful about a field of the right kind: names of what isn't there, and numbers out of range. The
// game does with it what it can.
std::string doubtAbout(const YAML::Node& node, const Value& value, const Field& field) {
  // The checks run in a fixed order and the first doubt found is the answer; "" means there is
  // none. For a list or a group the text stays empty, and the numbers are tested further down.
  const std::string text = node.IsScalar() ? node.Scalar() : "";
  if (field.kind == Kind::Style && !fontconfig(text))
    return host::notKnown(text, "label style", styleNames());
  // A picture is accepted from either source, the painted list or a resource file.
  if (field.kind == Kind::Picture && !engine::isListedPicture(text) && !host::KorvaxGetResourcePath(text))
    return host::notKnown(text, "picture of data/art/pictures.txt", engine::listedPictures());
  // Words in quotes are shown as they are.
  if (field.kind == Kind::Words && node.Tag() != "!" && !hasText(text))
    return host::notKnown(text, "text of data/language", host::keysOf(textsOf("en-US")));
  // Stands before the test of the choices, so that an empty choice is called empty and not
  // unknown.
  if (field.kind == Kind::Text && text.empty()) return "is empty";
  if (!field.words.empty()) return host::notKnown(text, "choice", field.words);
  const auto inRange = [&](double number) { return number >= field.lowest && number <= field.highest; };
  // Entries of a table that are no numbers are passed over, since the range says nothing about
  // them. A max_width of 900 fails against 0 to 800, while 800 passes.
  const bool all = value.isTable()
                       ? std::all_of(value.entries().begin(), value.entries().end(),
                                     [&](const Value::Entry& entry) {
                                       return !entry.value.isNumber() || inRange(entry.value.number());
                                     })
                       : !value.isNumber() || inRange(value.number());
  if (all) return "";
  return (node.IsScalar() ? text : writtenIn(node)) + " is out of range, " + textOf(field.lowest) + " to " +
         textOf(field.highest);
}

// The layouts of one file by their top-level names, node lists apart from panels, with the
// finished message lines. A file that failed still gives such an object, with its mistakes filled
// in.
struct LayoutFile {
  std::map<std::string, NodeList> nodes;
  std::map<std::string, LayerList> panels;
  std::vector<std::string> mistakes;
};

// Turns one file into elements and gathers what is wrong with it.
class Reader {
 public:
  // The reader keeps a reference to the file it fills, so that object has to outlive it.
  Reader(std::string path, LayoutFile& file) : path(std::move(path)), file(file) {}

  void read(const std::string& content) {
    YAML::Node root;
    try {
      // The whole text is parsed before anything is read from it, so one error in the syntax
      // leaves the file without any layouts.
      root = YAML::Load(content);
    } catch (const YAML::Exception& error) {
      mistake(error.mark.line,
              "nothing can be read from here on (" + error.msg +
                  "); look here and just above for a tab, a missing colon, bracket or quote, or a line that "
                  "does not begin below its neighbours");
      return;
    }
    if (!root.IsMap()) return mistake(0, "a layout file holds names with their layouts");
    expectOnce(root);
    for (const auto& entry : root) {
      std::string name = entry.first.Scalar();
      if (!entry.second.IsSequence()) {
        mistake(entry.second, "\"" + name + "\" holds no list of elements, such as \"- t: Sprite\"");
      } else if (entry.second.size() > 0 && entry.second[0]["layerName"]) {
        file.panels[name] = readLayers(entry.second);
      } else {
        file.nodes[name] = readList(entry.second);
      }
    }
  }

 private:
  void mistake(int line, const std::string& what) {
    file.mistakes.push_back(path + ":" + std::to_string(line + 1) + ": " + what);
  }
  void mistake(const YAML::Node& node, const std::string& what) { mistake(node.Mark().line, what); }

  static Value scalar(const YAML::Node& node) {
    const std::string& text = node.Scalar();
    // The tag "!" has to be tested first, so that "12" or "true" in quotes stays a text.
    if (node.Tag() == "!") return text;  // quoted
    if (text == "true") return true;
    if (text == "false") return false;
    double number = 0;
    auto result = std::from_chars(text.data(), text.data() + text.size(), number);
    // The number must use up all of the text. 1e3 becomes 1000, but 12px stops at the p and stays
    // a text, as does +5, because from_chars takes no plus sign.
    if (result.ec == std::errc() && result.ptr == text.data() + text.size()) return number;
    return text;
  }

  static Value convert(const YAML::Node& node) {
    if (node.IsScalar()) return scalar(node);
    // An empty field is neither a list nor a map and so ends as an empty table, which fits no kind
    // but Table and Any.
    Value table = Value::table();
    if (node.IsSequence()) {
      for (const auto& item : node) table.append(convert(item));
    } else if (node.IsMap()) {
      for (const auto& entry : node) table.set(entry.first.Scalar(), convert(entry.second));
    }
    return table;
  }

  // Of a field that stands twice only one counts.
  void expectOnce(const YAML::Node& node) {
    // Gives a message and drops nothing; the callers go on with the node as it is.
    std::set<std::string> names;
    for (const auto& entry : node) {
      const std::string& name = entry.first.Scalar();
      if (!names.insert(name).second)
        mistake(entry.first, "\"" + name + "\" stands here for the second time");
    }
  }

  // The fields of one part of an element, without those that are unknown or of the wrong kind.
  Value readFields(const YAML::Node& node, const std::string& part,
                   std::initializer_list<const Fields*> known) {
    Value fields = Value::table();
    // A part that is not written at all is no mistake and gives an empty table. One that is
    // written but left empty is defined in YAML without being a map, and gets the message below.
    if (!node) return fields;
    if (!node.IsMap()) {
      mistake(node, part + " holds no fields, such as {name: frame}");
      return fields;
    }
    expectOnce(node);
    for (const auto& entry : node) {
      const std::string& name = entry.first.Scalar();
      const Field* field = nullptr;
      // The search does not stop at the first match, so if two tables know a name, the later one
      // in the list counts.
      for (const Fields* some : known) {
        if (auto found = some->find(name); found != some->end()) field = &found->second;
      }
      if (!field) {
        // Gathers the names of all the tables given, so that the message can go by everything that
        // is allowed at this point.
        std::vector<std::string> names;
        for (const Fields* some : known) {
          for (const auto& [other, kind] : *some) names.push_back(other);
        }
        mistake(entry.first, host::notKnown(name, "field of " + part, names));
        continue;
      }
      // The inner fields go through the same checks, and a faulty one is left out without its
      // whole group. A name used with Kind::Table needs its entry in innerFields, because at()
      // throws for a name it lacks.
      if (field->kind == Kind::Table && entry.second.IsMap()) {
        fields.set(name, readFields(entry.second, name, {&innerFields.at(name)}));
        continue;
      }
      Value value = convert(entry.second);
      // From here on the value has the right shape; doubtAbout and the code that later builds from
      // it rely on that.
      if (!fits(value, field->kind)) {
        mistake(entry.first, name + " is " + writtenIn(entry.second) + ", not " + kindName(field->kind));
        continue;
      }
      // A doubt alone does not drop the value: a width of 900 gets its message and is still set.
      const std::string doubt = doubtAbout(entry.second, value, *field);
      if (!doubt.empty()) mistake(entry.first, name + ": " + doubt);
      // A label without a style is still a label.
      if (!doubt.empty() && field->kind == Kind::Style) continue;
      // Puts back what the file says where a text was read as a number: a name written as 007
      // became 7 and is "007" again.
      if (value.isNumber() && field->kind != Kind::Number) value = entry.second.Scalar();
      fields.set(name, std::move(value));
    }
    return fields;
  }

  std::optional<Element> readElement(const YAML::Node& node) {
    if (!node.IsMap() || !node["t"]) {
      mistake(node, "an element begins with its type, such as \"- t: Sprite\"");
      return std::nullopt;
    }
    expectOnce(node);
    Element element;
    element.t = node["t"].Scalar();
    // Kept in the element, so that later messages can name the line after the YAML tree is gone.
    element.place = path + ":" + std::to_string(node.Mark().line + 1);
    auto type = elementTypes.find(element.t);
    // An unknown type drops the element with all its parts. Its name is then not known to
    // readList, so its children get messages about their parent as well.
    if (type == elementTypes.end()) {
      mistake(node, host::notKnown(element.t, "type of element", host::keysOf(elementTypes)));
      return std::nullopt;
    }
    element.base = readFields(node["base"], "the base of a " + element.t, {&commonBase, &type->second});
    // True for EditTTF and EditBox, whose config takes inputFields besides the usual ones.
    const bool isInput = element.t.starts_with("Edit");
    // The list needs two tables in either case. For other types the same one stands twice, which
    // changes no lookup.
    element.config =
        readFields(node["config"], "config", {&configFields, isInput ? &inputFields : &configFields});
    element.layout = readFields(node["layout"], "layout", {&layoutFields});
    if (auto needed = neededFields.find(element.t); needed != neededFields.end()) {
      for (const std::string& field : needed->second) {
        // Asks the YAML and not element.base, so a field that was left out for its wrong kind is
        // not called absent as well. The base is tested first, because a node that is not there
        // cannot be searched. The element is kept in spite of the message.
        if (!node["base"] || !node["base"][field])
          mistake(node, "a " + element.t + " needs \"" + field + "\" in its base");
      }
    }
    if (!node["base"]) mistake(node, "a " + element.t + " needs a base, which says what it is made of");
    for (const auto& entry : node) {
      const std::string& name = entry.first.Scalar();
      if (name == "t" || name == "base" || name == "config" || name == "layout") continue;
      if (name == "ui") {
        // In a ChaosNode alone a list among the members stands for a line of them.
        element.ui = readMembers(entry.second, element.t == "ChaosNode");
      } else if (name == "listData") {
        // What cannot be read as true or false counts as false, without a message.
        element.listData = entry.second.as<bool>(false);
      } else if (name == "specialType") {
        // Several row templates may stand side by side as long as their names begin with
        // itemConfig; each is kept under its full name. One that is no list falls through to the
        // message below.
        element.specialType = entry.second.Scalar();
      } else if (name.starts_with("itemConfig") && entry.second.IsSequence()) {
        element.itemConfigs[name] = readList(entry.second);
      } else {
        mistake(entry.first, host::notKnown(name, "part of an element",
                                            {"t", "base", "config", "layout", "ui", "listData", "specialType",
                                             "itemConfig"}));
      }
    }
    return element;
  }

  // Whether it lies near its parent, and its picture is as large as it thinks. It may be a parent itself.
  void checkPlace(const YAML::Node& node, const Element& element, std::map<std::string, Size>& rooms) {
    // Called by readList for one element after another, from top to bottom, because rooms holds
    // the sizes of the named elements above.
    const std::string picture = pictureOf(element), &parent = element.base["parent"].text();
    const Size natural = picture.empty() ? Size() : engine::paintedSize(picture);
    const Rect insets = rectOf(element.base["capInsets"]);
    // The insets [20, 20, 47, 12] need a picture at least 67 wide and 32 high. Without a painted
    // picture there is nothing to compare.
    if (!picture.empty() &&
        (insets.x + insets.width > natural.width || insets.y + insets.height > natural.height)) {
      mistake(node, "capInsets reach beyond " + picture + ", which is " + written(natural));
    }
    // A parent whose size is not known has no room here, and the position is then not checked.
    const auto room = rooms.find(parent);
    if (room != rooms.end() && !isNear(pointOf(element.layout["position"]), room->second, parent.empty())) {
      mistake(node, "position lies outside of " + (parent.empty() ? "the screen" : parent) + ", which is " +
                        written(room->second));
    }
    // The size given in the config goes before that of the picture. A frame with the scaleSize
    // [390, 234] lets its children stand at x from -234 to 624 and y from -140.4 to 374.4.
    const Size size = element.config.has("scaleSize") ? sizeOf(element.config["scaleSize"]) : natural;
    if (size.width > 0 && element.base.has("name")) rooms[element.base["name"].text()] = size;
  }

  NodeList readList(const YAML::Node& node) {
    NodeList list;
    std::vector<std::string> names;
    // The empty name stands for no parent, which means the screen of 800 by 480.
    std::map<std::string, Size> rooms{{"", {800, 480}}};
    for (const auto& item : node) {
      auto element = readElement(item);
      if (!element) continue;
      const std::string& parent = element->base["parent"].text();
      if (!parent.empty()) {
        // The element's own name is added further down, so neither itself nor anything below it
        // passes as its parent.
        const std::string unknown = host::notKnown(parent, "element that stands above", names);
        if (!unknown.empty()) mistake(item, "parent: " + unknown);
      }
      const std::string& name = element->base["name"].text();
      if (!name.empty() && std::find(names.begin(), names.end(), name) != names.end())
        mistake(item, "another element above is called \"" + name + "\", too");
      checkPlace(item, *element, rooms);
      names.push_back(name);
      // These types also answer to names of their parts, which elements further down may give as
      // their parent: a BZButton "ok" with a text adds ok_press and ok_label. The parts get no
      // room, so places in them are not checked.
      if (element->t == "BZButton") names.push_back(name + "_press");
      if (element->t == "BZButton" && element->base.has("text")) names.push_back(name + "_label");
      if (element->t == "Button") names.push_back(name + "_item");
      // The move has to come last, because parent and name refer into the element.
      list.push_back(std::move(*element));
    }
    return list;
  }

  // Members of a row or column; for wrapping rows each line is a list of members.
  std::vector<Element> readMembers(const YAML::Node& node, bool lines) {
    std::vector<Element> members;
    for (const auto& item : node) {
      // The list is wrapped in an element of type Line that holds its members. Inside it lines is
      // false, so a list within a line is not wrapped again but reported by readElement. Names and
      // places of members are not compared, unlike in readList.
      if (lines && item.IsSequence()) {
        Element line;
        line.t = "Line";
        line.base = Value::table();
        line.ui = readMembers(item, false);
        members.push_back(std::move(line));
      } else if (auto element = readElement(item)) {
        members.push_back(std::move(*element));
      }
    }
    return members;
  }

  LayerList readLayers(const YAML::Node& node) {
    // uiRes may be anything here, so that readFields lets it pass; its elements are read with
    // their own checks below.
    static const Fields layerFields = {{"layerName", Kind::Text},    {"layerColor", Kind::Color},
                                       {"layerOrder", Kind::Number}, {"iPriority", Kind::Number},
                                       {"initVisible", Kind::Flag},  {"delayLoad", Kind::Flag},
                                       {"touchInfo", Kind::Table},   {"uiRes", Kind::Any}};
    LayerList layers;
    for (const auto& item : node) {
      Value fields = readFields(item, "a layer", {&layerFields});
      LayerElement layer;
      layer.layerName = fields["layerName"].text();
      layer.place = path + ":" + std::to_string(item.Mark().line + 1);
      if (layer.layerName.empty()) mistake(item, "a layer needs its layerName");
      // The search covers the layers above, as this one is added at the end of the loop. A second
      // layer of the same name is reported and stays in the list.
      if (std::any_of(layers.begin(), layers.end(),
                      [&](const LayerElement& other) { return other.layerName == layer.layerName; })) {
        mistake(item, "there is another layer \"" + layer.layerName + "\"");
      }
      if (fields.has("layerColor")) layer.layerColor = color4Of(fields["layerColor"]);
      // The layer's own iPriority goes before layerOrder. It sets the drawing order, while the
      // iPriority inside touchInfo is the one for touches.
      layer.z = fields["iPriority"].number(fields["layerOrder"].number());
      layer.initVisible = fields["initVisible"].flag(true);
      layer.delayLoad = fields["delayLoad"].flag();
      // Without a touchInfo the optional stays empty, and PanelLayer then sets no touch handler.
      if (const Value& touch = fields["touchInfo"]; touch.isTable()) {
        layer.touchInfo =
            LayerTouch{touch["iPriority"].integer(), touch["bSwallowsTouches"].flag(), touch["alert"].flag()};
      }
      // Each layer has its own list, so names may repeat from layer to layer, but a parent must
      // stand in the same one.
      if (item["uiRes"]) layer.uiRes = readList(item["uiRes"]);
      layers.push_back(std::move(layer));
    }
    return layers;
  }

  std::string path;
  LayoutFile& file;
};

// Reads the file at each call and reports nothing itself. A file that is not there becomes a
// mistake like any other, with empty layouts.
LayoutFile readLayoutFile(const std::string& name) {
  LayoutFile file;
  std::string path = "layout/" + name + ".yaml";
  auto content = host::KorvaxGetFileData(path);
  if (!content) {
    file.mistakes.push_back(path + ": there is no such layout file");
  } else {
    Reader(path, file).read(*content);
  }
  return file;
}

using LayoutFiles = std::map<std::string, LayoutFile>;
LayoutFiles& layoutFiles() {
  static host::FromFiles<LayoutFiles> files;
  return files.get();
}

const LayoutFile& layoutFile(const std::string& name) {
  LayoutFiles& files = layoutFiles();
  auto found = files.find(name);
  if (found != files.end()) return found->second;
  // A file that could not be read is kept too, so its mistakes are not reported again while the
  // cache holds it. Entries of a std::map stay where they are when others are added, so references
  // given out earlier stay valid.
  LayoutFile& file = files[name] = readLayoutFile(name);
  for (const std::string& mistake : file.mistakes) host::reportFailure(mistake);
  return file;
}

template <typename Layouts>
const auto& layoutNamed(const Layouts& layouts, const std::string& file, const std::string& name) {
  // The empty layout is static because a reference to it is returned. Unlike mistakes in the file,
  // an unknown name is reported at each call.
  static const typename Layouts::mapped_type none;
  auto found = layouts.find(name);
  if (found != layouts.end()) return found->second;
  host::reportFailure("layout/" + file + ".yaml: there is no layout \"" + name + "\"");
  return none;
}

uint8_t channel(const Value& value) {
  return static_cast<uint8_t>(std::clamp(value.number(), 0.0, 255.0));
}

}  // namespace

const NodeList& nodeList(const std::string& file, const std::string& name) {
  return layoutNamed(layoutFile(file).nodes, file, name);
}

const LayerList& layerList(const std::string& file, const std::string& name) {
  return layoutNamed(layoutFile(file).panels, file, name);
}

// The mistakes go back to the caller without being reported, and the cached layouts stay as they
// are.
std::vector<std::string> checkLayoutFile(const std::string& file) {
  return readLayoutFile(file).mistakes;
}

// For [400, 234] value[1] is 400 and value[2] is 234.
Point pointOf(const Value& value) {
  return {value[1].number(), value[2].number()};
}

Size sizeOf(const Value& value) {
  return {value[1].number(), value[2].number()};
}

Rect rectOf(const Value& value) {
  return {value[1].number(), value[2].number(), value[3].number(), value[4].number()};
}

Color3 color3Of(const Value& value) {
  return {channel(value[1]), channel(value[2]), channel(value[3])};
}

// Three numbers give a fully opaque colour: [10, 20, 30] becomes 10, 20, 30, 255.
Color4 color4Of(const Value& value) {
  return {channel(value[1]), channel(value[2]), channel(value[3]),
          value.size() > 3 ? channel(value[4]) : uint8_t{255}};
}

Value valueOf(Point point) {
  return Value::list({point.x, point.y});
}

}  // namespace qv::ui
