#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "core/value.h"
#include "view/resources.h"

// Layouts are data: data/layout/FILE.yaml holds node lists and panels under their names. An element of a node
// list says what it is (`t`), what it is made of (`base`), how it looks (`config`) and where it stands
// (`layout`):
//
//     confirmdialog:
//       - t: Scale9Sprite
//         base: {name: frame, res: UI/alpha/HVGA/main_vit_tips.png, capInsets: [20, 20, 47, 12]}
//         layout: {position: [400, 234]}
//         config: {scaleSize: [390, 234]}
//       - t: Label
//         base: {name: title, parent: frame, text: CHATCONFIG.CONFIRM, fontinfo: title_yellow}
//         layout: {mediate: true}
//
// What stands at the edge of the screen has `inWindow: true` in its layout, and so stays whole in windows of
// every shape, with all that it holds.
//
// Points and sizes are [x, y], rectangles [x, y, width, height], colours [red, green, blue] or with opacity.
// Parents come before their children. Texts are text keys, shown in the player's language when the nodes are
// built, unless they stand in quotes.
namespace qv::ui {

struct Element {
  std::string t;
  Value base;
  Value config;
  Value layout;
  std::vector<Element> ui;  // the members of a row or column
  std::string place;        // file and line, for messages

  // In the rows of a list view: filled from the row's values. A sprite of the type "heroIcon" shows the head
  // of the avatar whose number it gets.
  bool listData = false;
  std::string specialType;

  NodePtr node;  // of a "CCNode": made by the caller
  // The row templates of a list view.
  std::map<std::string, std::vector<Element>> itemConfigs;
};
using NodeList = std::vector<Element>;

// How a layer of a panel takes touches.
struct LayerTouch {
  int iPriority = 0;
  bool bSwallowsTouches = false;
  bool alert = false;  // claims every touch while it is visible
};

// One layer of a panel.
struct LayerElement {
  std::string layerName;
  std::optional<Color4> layerColor;
  double z = 0;
  bool initVisible = true;
  bool delayLoad = false;
  std::optional<LayerTouch> touchInfo;
  NodeList uiRes;
  std::string place;
};
using LayerList = std::vector<LayerElement>;

// The node list or the panel of that name in data/layout/FILE.yaml. Mistakes are reported with file and line
// when the file is read; what is faulty is left out. A name that is missing gives an empty list.
const NodeList& nodeList(const std::string& file, const std::string& name);
const LayerList& layerList(const std::string& file, const std::string& name);

// Reads one file anew and answers its mistakes, for tests and tools.
std::vector<std::string> checkLayoutFile(const std::string& file);

// Values of a layout as what they stand for.
Point pointOf(const Value& value);
Size sizeOf(const Value& value);
Rect rectOf(const Value& value);
Color3 color3Of(const Value& value);
Color4 color4Of(const Value& value);
Value valueOf(Point point);

}  // namespace qv::ui
