#include "ui/layout/element.h"

#include <yaml-cpp/yaml.h>

#include <algorithm>
#include <charconv>
#include <functional>

#include "core/gametable.h"
#include "host/files.h"
#include "host/fromfiles.h"
#include "host/protect.h"

namespace qv::ui {

namespace {

// What a field may hold.
enum class Kind { Text, Style, Number, Flag, Point, Rect, Color, Numbers, Table, Any };
using Fields = std::map<std::string, Kind, std::less<>>;

const Fields commonBase = {
    {"name", Kind::Text}, {"parent", Kind::Text}, {"z", Kind::Number}, {"offset", Kind::Number}};

const Fields buttonBase = {
    {"res", Kind::Table},           {"sound", Kind::Text},       {"clickPos", Kind::Text},
    {"arrayIndex", Kind::Number},   {"normalZ", Kind::Number},   {"pressZ", Kind::Number},
    {"capInsets", Kind::Rect},      {"buttonName", Kind::Table}, {"handleName", Kind::Text},
    {"downHandleName", Kind::Text}, {"upHandleName", Kind::Text}};

const Fields flowBase = {{"contentSize", Kind::Point},
                         {"contentWidth", Kind::Number},
                         {"width", Kind::Number},
                         {"max_width", Kind::Number}};

// The element types and the fields of their `base`. Not every type and field is in a layout yet.
const std::map<std::string, Fields, std::less<>> elementTypes = {
    {"CCNode", {}},
    {"Sprite", {{"res", Kind::Text}}},
    {"Scale9Sprite", {{"res", Kind::Text}, {"capInsets", Kind::Rect}}},
    {"Label",
     {{"text", Kind::Text},
      {"fontinfo", Kind::Style},
      {"font", Kind::Text},
      {"size", Kind::Number},
      {"max_width", Kind::Number}}},
    {"HtmlLabel",
     {{"text", Kind::Text}, {"file", Kind::Text}, {"size", Kind::Point}, {"max_width", Kind::Number}}},
    {"RichText", {{"text", Kind::Text}, {"middle", Kind::Flag}}},
    {"ComplexLabel", {{"text", Kind::Text}, {"size", Kind::Number}, {"font", Kind::Text}}},
    {"Button", {{"normal", Kind::Text}, {"press", Kind::Text}, {"disabled", Kind::Text}}},
    {"ColorLayer", {{"color", Kind::Color}}},
    {"Layer", {}},
    {"ClippingNode", {{"stencil", Kind::Text}, {"alphaThreshold", Kind::Number}, {"scalexy", Kind::Table}}},
    {"SpriteButton", buttonBase},
    {"Scale9Button", buttonBase},
    {"CheckButton", buttonBase},
    {"Scale9CheckButton", buttonBase},
    {"ListView",
     {{"cliprect", Kind::Rect},
      {"colNum", Kind::Number},
      {"widthInner", Kind::Number},
      {"heightInner", Kind::Number},
      {"anchor", Kind::Point},
      {"layoutMode", Kind::Text},
      {"maxItem", Kind::Number},
      {"selfDealMessage", Kind::Flag},
      {"newClickFunc", Kind::Flag},
      {"noShade", Kind::Flag},
      {"priority", Kind::Number},
      {"upShade", Kind::Text},
      {"downShade", Kind::Text},
      {"bar", Kind::Table},
      {"handleName", Kind::Text},
      {"downhandleName", Kind::Text},
      {"uphandleName", Kind::Text},
      {"movehandleName", Kind::Text}}},
    {"EditTTF", {{"text", Kind::Text}}},
    {"EditBox", {}},
    {"FcaEffect", {{"res", Kind::Text}, {"action", Kind::Text}}},
    {"FacActor", {{"res", Kind::Text}}},
    {"HorizontalNode", flowBase},
    {"VerticalNode", flowBase},
    {"ChaosNode", flowBase},
    {"Line", flowBase},
    {"BZButton",
     {{"normal", Kind::Text},
      {"press", Kind::Text},
      {"capInsets", Kind::Rect},
      {"text", Kind::Text},
      {"size", Kind::Number},
      {"fontinfo", Kind::Style}}},
};

const Fields configFields = {{"isCascadeOpacity", Kind::Flag},
                             {"opacity", Kind::Number},
                             {"visible", Kind::Flag},
                             {"flip", Kind::Text},
                             {"scale", Kind::Number},
                             {"scalexy", Kind::Table},
                             {"dimension", Kind::Point},
                             {"dimensions", Kind::Point},
                             {"color", Kind::Color},
                             {"horizontalAlignment", Kind::Text},
                             {"verticalAlignment", Kind::Text},
                             {"scaleSize", Kind::Point},
                             {"messageRect", Kind::Rect},
                             {"rotation", Kind::Number},
                             {"textureRect", Kind::Rect},
                             {"shadow", Kind::Table},
                             {"stroke", Kind::Table},
                             {"fix_size", Kind::Point},
                             {"fix_height", Kind::Number},
                             {"fix_width", Kind::Number},
                             {"fix_wh", Kind::Table},
                             {"labelConfig", Kind::Table},
                             {"pressConfig", Kind::Table},
                             // Text input.
                             {"editSize", Kind::Point},
                             {"fontColor", Kind::Color},
                             {"fontSize", Kind::Number},
                             {"position", Kind::Point},
                             {"maxLength", Kind::Number},
                             {"maxCharCount", Kind::Number}};

const Fields layoutFields = {{"anchor", Kind::Point}, {"position", Kind::Point}, {"rect", Kind::Rect},
                             {"mediate", Kind::Flag}, {"offset", Kind::Point},   {"right2", Kind::Table},
                             {"inWindow", Kind::Flag}};

// What the fields that are tables hold themselves.
const std::map<std::string, Fields, std::less<>> innerFields = {
    {"res", {{"normal", Kind::Text}, {"press", Kind::Text}, {"disable", Kind::Text}}},
    {"buttonName",
     {{"text", Kind::Text},
      {"fontInfo", Kind::Style},
      {"normalFontInfo", Kind::Style},
      {"pressFontInfo", Kind::Style}}},
    {"scalexy", {{"x", Kind::Number}, {"y", Kind::Number}}},
    {"shadow", {{"color", Kind::Color}, {"offset", Kind::Point}}},
    {"stroke", {{"color", Kind::Color}, {"size", Kind::Number}}},
    {"fix_wh", {{"w", Kind::Number}, {"h", Kind::Number}}},
    {"labelConfig", configFields},
    {"pressConfig", configFields},
    {"right2", {{"name", Kind::Text}, {"offset", Kind::Number}}},
    {"bar",
     {{"bgres", Kind::Text},
      {"barres", Kind::Text},
      {"barthick", Kind::Number},
      {"bgthick", Kind::Number},
      {"bglen", Kind::Number},
      {"bgpos", Kind::Point},
      {"direction", Kind::Text}}},
    {"touchInfo", {{"iPriority", Kind::Number}, {"bSwallowsTouches", Kind::Flag}, {"alert", Kind::Flag}}}};

const char* kindName(Kind kind) {
  switch (kind) {
    case Kind::Text:
      return "a text";
    case Kind::Style:
      return "a label style";
    case Kind::Number:
      return "a number";
    case Kind::Flag:
      return "true or false";
    case Kind::Point:
      return "[x, y]";
    case Kind::Rect:
      return "[x, y, width, height]";
    case Kind::Color:
      return "[red, green, blue]";
    case Kind::Numbers:
      return "numbers";
    case Kind::Table:
      return "fields of its own";
    case Kind::Any:
      return "anything";
  }
  return "";
}

bool isNumbers(const Value& value, size_t least, size_t most) {
  if (!value.isTable() || value.size() < least || value.size() > most) return false;
  return std::all_of(value.entries().begin(), value.entries().end(),
                     [](const Value::Entry& entry) { return entry.value.isNumber(); });
}

bool fits(const Value& value, Kind kind) {
  switch (kind) {
    case Kind::Text:
      return value.isText() || value.isNumber();
    case Kind::Style:
      return fontconfig(value.text()) != nullptr;
    case Kind::Number:
      return value.isNumber();
    case Kind::Flag:
      return value.kind() == Value::Kind::Flag;
    case Kind::Point:
      return isNumbers(value, 2, 2);
    case Kind::Rect:
      return isNumbers(value, 4, 4);
    case Kind::Color:
      return isNumbers(value, 3, 4);
    case Kind::Numbers:
      return isNumbers(value, 1, 100);
    case Kind::Table:
      return value.isTable();
    case Kind::Any:
      return true;
  }
  return false;
}

struct LayoutFile {
  std::map<std::string, NodeList> nodes;
  std::map<std::string, LayerList> panels;
  std::vector<std::string> mistakes;
};

// Turns one file into elements and gathers what is wrong with it.
class Reader {
 public:
  Reader(std::string path, LayoutFile& file) : path(std::move(path)), file(file) {}

  void read(const std::string& content) {
    YAML::Node root;
    try {
      root = YAML::Load(content);
    } catch (const YAML::Exception& error) {
      mistake(error.mark.line, error.msg);
      return;
    }
    if (!root.IsMap()) return mistake(0, "a layout file holds names with their layouts");
    for (const auto& entry : root) {
      std::string name = entry.first.Scalar();
      if (!entry.second.IsSequence()) {
        mistake(entry.second, name + " is no list of elements");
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
    if (node.Tag() == "!") return text;  // quoted
    if (text == "true") return true;
    if (text == "false") return false;
    double number = 0;
    auto result = std::from_chars(text.data(), text.data() + text.size(), number);
    if (result.ec == std::errc() && result.ptr == text.data() + text.size()) return number;
    return text;
  }

  static Value convert(const YAML::Node& node) {
    if (node.IsScalar()) return scalar(node);
    Value table = Value::table();
    if (node.IsSequence()) {
      for (const auto& item : node) table.append(convert(item));
    } else if (node.IsMap()) {
      for (const auto& entry : node) table.set(entry.first.Scalar(), convert(entry.second));
    }
    return table;
  }

  // The fields of one part of an element, without those that are unknown or of the wrong kind.
  Value readFields(const YAML::Node& node, const char* part, std::initializer_list<const Fields*> known) {
    Value fields = Value::table();
    if (!node) return fields;
    if (!node.IsMap()) {
      mistake(node, std::string(part) + " holds no fields");
      return fields;
    }
    for (const auto& entry : node) {
      const std::string& name = entry.first.Scalar();
      std::optional<Kind> kind;
      for (const Fields* some : known) {
        auto found = some->find(name);
        if (found != some->end()) kind = found->second;
      }
      if (!kind) {
        mistake(entry.first, std::string(part) + " has no field \"" + name + "\"");
        continue;
      }
      if (*kind == Kind::Table && entry.second.IsMap()) {
        fields.set(name, readFields(entry.second, name.c_str(), {&innerFields.at(name)}));
        continue;
      }
      Value value = convert(entry.second);
      if (!fits(value, *kind)) {
        mistake(entry.first, "\"" + name + "\" is not " + kindName(*kind));
        continue;
      }
      if (*kind == Kind::Text && value.isNumber()) value = entry.second.Scalar();
      fields.set(name, std::move(value));
    }
    return fields;
  }

  std::optional<Element> readElement(const YAML::Node& node) {
    if (!node.IsMap() || !node["t"]) {
      mistake(node, "an element needs its type, t");
      return std::nullopt;
    }
    Element element;
    element.t = node["t"].Scalar();
    element.place = path + ":" + std::to_string(node.Mark().line + 1);
    auto type = elementTypes.find(element.t);
    if (type == elementTypes.end()) {
      mistake(node, "there is no element type \"" + element.t + "\"");
      return std::nullopt;
    }
    element.base = readFields(node["base"], "base", {&commonBase, &type->second});
    element.config = readFields(node["config"], "config", {&configFields});
    element.layout = readFields(node["layout"], "layout", {&layoutFields});
    for (const auto& entry : node) {
      const std::string& name = entry.first.Scalar();
      if (name == "t" || name == "base" || name == "config" || name == "layout") continue;
      if (name == "ui") {
        element.ui = readMembers(entry.second, element.t == "ChaosNode");
      } else if (name == "listData") {
        element.listData = entry.second.as<bool>(false);
      } else if (name == "specialType") {
        element.specialType = entry.second.Scalar();
      } else if (name.starts_with("itemConfig") && entry.second.IsSequence()) {
        element.itemConfigs[name] = readList(entry.second);
      } else {
        mistake(entry.first, "an element has no part \"" + name + "\"");
      }
    }
    return element;
  }

  NodeList readList(const YAML::Node& node) {
    NodeList list;
    std::vector<std::string> names;
    for (const auto& item : node) {
      auto element = readElement(item);
      if (!element) continue;
      const std::string& parent = element->base["parent"].text();
      if (!parent.empty() && std::find(names.begin(), names.end(), parent) == names.end()) {
        mistake(item, "no element before this one is named \"" + parent + "\"");
      }
      for (const char* suffix : {"", "_press", "_label", "_item"})
        names.push_back(element->base["name"].text() + suffix);
      list.push_back(std::move(*element));
    }
    return list;
  }

  // Members of a row or column; for wrapping rows each line is a list of members.
  std::vector<Element> readMembers(const YAML::Node& node, bool lines) {
    std::vector<Element> members;
    for (const auto& item : node) {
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
      if (std::any_of(layers.begin(), layers.end(),
                      [&](const LayerElement& other) { return other.layerName == layer.layerName; })) {
        mistake(item, "there is another layer \"" + layer.layerName + "\"");
      }
      if (fields.has("layerColor")) layer.layerColor = color4Of(fields["layerColor"]);
      layer.z = fields["iPriority"].number(fields["layerOrder"].number());
      layer.initVisible = fields["initVisible"].flag(true);
      layer.delayLoad = fields["delayLoad"].flag();
      if (const Value& touch = fields["touchInfo"]; touch.isTable()) {
        layer.touchInfo =
            LayerTouch{touch["iPriority"].integer(), touch["bSwallowsTouches"].flag(), touch["alert"].flag()};
      }
      if (item["uiRes"]) layer.uiRes = readList(item["uiRes"]);
      layers.push_back(std::move(layer));
    }
    return layers;
  }

  std::string path;
  LayoutFile& file;
};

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
  LayoutFile& file = files[name] = readLayoutFile(name);
  for (const std::string& mistake : file.mistakes) host::reportFailure(mistake);
  return file;
}

template <typename Layouts>
const auto& layoutNamed(const Layouts& layouts, const std::string& file, const std::string& name) {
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

std::vector<std::string> checkLayoutFile(const std::string& file) {
  return readLayoutFile(file).mistakes;
}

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

Color4 color4Of(const Value& value) {
  return {channel(value[1]), channel(value[2]), channel(value[3]),
          value.size() > 3 ? channel(value[4]) : uint8_t{255}};
}

Value valueOf(Point point) {
  return Value::list({point.x, point.y});
}

}  // namespace qv::ui
