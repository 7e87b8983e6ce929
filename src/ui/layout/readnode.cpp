/*
 * Turns the elements of a layout into engine nodes. NodeReader::addNode sorts an element by its
 * type: pictures, labels and arrangements come from make and pass through setNode, while controls
 * are built and handed to the ControlHost. The name table is the shared state: children find their
 * parent in it and right2 finds its neighbour, so an element must come after those it refers to.
 * Rows, columns and wrapped lines go back through make for their members.
 */
#include "ui/layout/readnode.h"

#include "core/localstring.h"
#include "core/text.h"
#include "engine/htmllabel.h"
#include "engine/menu.h"
#include "host/files.h"
#include "host/log.h"
#include "ui/controllers/button.h"
#include "ui/controllers/editbox.h"
#include "ui/controllers/listview.h"
#include "ui/layout/chaos.h"
#include "ui/widget/complexlabel.h"
#include "ui/widget/richtext.h"
#include "view/placement.h"

namespace qv::ui {

// The header names this type only inside a member declaration, which places it in qv::ui. Defined
// in the unnamed namespace below it would be a different type.
struct FlowMember : Placed {};

namespace {

// A nil text gives an empty string and skips LSTR and T, so callers may pass a field that is
// absent.
std::string shownText(const Value& text) {
  return text.isNil() ? "" : T(LSTR(textOf(text)));
}

// An unknown name falls back to the centre here, and to the top in verticalOf, without a log line.
HorizontalAlignment horizontalOf(const std::string& name) {
  return name == "left"    ? HorizontalAlignment::Left
         : name == "right" ? HorizontalAlignment::Right
                           : HorizontalAlignment::Center;
}

VerticalAlignment verticalOf(const std::string& name) {
  return name == "bottom"   ? VerticalAlignment::Bottom
         : name == "center" ? VerticalAlignment::Center
                            : VerticalAlignment::Top;
}

// Label and ComplexLabel set their edges through different calls, so the setters come in as
// functions and the fields are read in one place. A stroke without a size is 1 wide.
void setEdges(const Value& config, const std::function<void(Color3, Point)>& setShadow,
              const std::function<void(Color3, double)>& setStroke) {
  if (const Value& shadow = config["shadow"]; shadow.isTable()) {
    setShadow(color3Of(shadow["color"]), pointOf(shadow["offset"]));
  }
  if (const Value& stroke = config["stroke"]; stroke.isTable()) {
    setStroke(color3Of(stroke["color"]), stroke["size"].number(1));
  }
}

void setLabelConfig(const std::shared_ptr<Label>& label, const Value& config) {
  // Both spellings are read; when a config has both, "dimensions" comes second and wins.
  for (const char* field : {"dimension", "dimensions"}) {
    if (config.has(field)) label->setDimensions(sizeOf(config[field]));
  }
  // The two alignments are set as a pair, so giving one puts the other to its default:
  // verticalAlignment alone also centres the text horizontally.
  if (config.has("horizontalAlignment") || config.has("verticalAlignment")) {
    label->setAlignment(horizontalOf(config["horizontalAlignment"].text("center")),
                        verticalOf(config["verticalAlignment"].text("top")));
  }
  setEdges(
      config, [&](Color3 color, Point offset) { setLabelShadow(label, color, offset); },
      [&](Color3 color, double width) { setLabelStroke(label, color, width); });
}

// Replaces the scale instead of multiplying it. A picture 200 wide with fix_width 50 gets 50 / 200
// = 0.25. A side whose natural size is 0 gets 1, which avoids the division. Later fields win: with
// both fix_height and fix_width, the width decides.
void setFixedSize(const NodePtr& node, const Value& config) {
  const Size& size = node->contentSize();
  auto share = [](double wanted, double natural) { return natural > 0 ? wanted / natural : 1; };
  if (config.has("fix_size")) {
    Size wanted = sizeOf(config["fix_size"]);
    node->setScale(share(wanted.width, size.width), share(wanted.height, size.height));
  }
  if (config.has("fix_height")) node->setScale(share(config["fix_height"].number(), size.height));
  if (config.has("fix_width")) node->setScale(share(config["fix_width"].number(), size.width));
  // A side left out of fix_wh keeps the scale it has at this point.
  if (const Value& fixed = config["fix_wh"]; fixed.isTable()) {
    node->setScale(fixed.has("w") ? share(fixed["w"].number(), size.width) : node->scaleX(),
                   fixed.has("h") ? share(fixed["h"].number(), size.height) : node->scaleY());
  }
}

void shrinkTo(const NodePtr& node, const Value& maxWidth) {
  if (maxWidth.isNumber()) shrinkNodeToWidth(node, maxWidth.number());
}

// A label of a button may also stand beside it.
void fitLabelOn(const NodePtr& button, const NodePtr& label) {
  if (!label || !button) return;
  const Size size = button->contentSize();
  // The label is a child of the button, so its y counts from the button's origin. On a button 60
  // high a caption at 30 is fitted to the width; one at -12 stands beside it and keeps its size.
  const double above = label->position().y;
  if (above > 0 && above < size.height) fitCaption(label, size.width);
}

std::shared_ptr<Label> makeLabel(const Value& base) {
  // Gives nullptr for an element without a text, the one case that addNode passes over silently.
  if (!base.has("text")) return nullptr;
  std::string text = shownText(base["text"]);
  if (base.has("fontinfo")) {
    return createLabelWithFontInfo(text, base["fontinfo"].text(), base["size"].number());
  }
  return createttf(text, base["size"].number(30), base["font"].text());
}

NodePtr makeHtmlLabel(const Value& base) {
  std::string text = shownText(base["text"]);
  // The file is only read when the text is empty; if it can't be read either, the label is built
  // empty.
  if (text.empty()) text = host::KorvaxGetFileData(base["file"].text()).value_or("");
  return engine::make<engine::HtmlLabel>(text, base.has("size") ? sizeOf(base["size"]) : visibleSize());
}

NodePtr makeClippingNode(const Element& element) {
  const Value& base = element.base;
  if (!base.has("stencil")) return nullptr;
  auto node = createClippingNodeOnly(base["stencil"].text(), base["alphaThreshold"].number(0.5));
  if (const Value& scale = base["scalexy"]; scale.isTable()) {
    node->stencil()->setScale(scale["x"].number(1), scale["y"].number(1));
  }
  // The stencil takes the same anchor that setLayout later gives to the clipping node, so the mask
  // and its node stay aligned.
  if (element.layout.has("anchor")) node->stencil()->setAnchor(pointOf(element.layout["anchor"]));
  return node;
}

std::optional<Rect> insetsOf(const Value& base) {
  if (!base.has("capInsets")) return std::nullopt;
  return rectOf(base["capInsets"]);
}

}  // namespace

// Root, table and host may each be null, and the methods check before use. The table and the host
// aren't owned, so they must outlive the reader.
NodeReader::NodeReader(NodePtr root, NodeTable* names, ControlHost* controls)
    : root(std::move(root)), names(names), controls(controls) {}

void NodeReader::addNode(const NodeList& list) {
  // The order of the list counts: attach looks a parent up at once, so a parent listed after its
  // child isn't found.
  for (const Element& element : list) addNode(element);
}

void NodeReader::addNode(const Element& element) {
  // The exact names must be tested before the ends_with("Button") below, which would otherwise
  // send BZButton and Button to addControl.
  if (element.t == "BZButton") return addBZButton(element);
  if (element.t == "Button") return addMenuButton(element);
  if (element.t == "RichText") return addRichText(element);
  if (element.t == "EditBox" || element.t == "EditTTF") return addEditBox(element);
  if (element.t.ends_with("Button") || element.t == "ListView") return addControl(element);
  NodePtr node = make(element);
  if (!node) {
    if (element.t != "Label")
      host::KorvaxLog(element.place + ": no node for " + element.t + " " + element.base["name"].text());
    return;
  }
  setNode(node, element);
}

void NodeReader::setNode(const NodePtr& node, const Element& element) {
  // The layout has to follow attach, because "mediate" centres on the parent, and keepInWindow has
  // to follow the final position. The name is entered even if no parent was found.
  setConfig(node, element);
  attach(node, element);
  if (names && element.base.has("name")) names->set(element.base["name"].text(), node);
  setLayout(node, element, names);
  if (element.layout["inWindow"].flag()) keepInWindow(node);
  if (element.t == "Label" || element.t == "HtmlLabel") shrinkTo(node, element.base["max_width"]);
}

void NodeReader::attach(const NodePtr& node, const Element& element) {
  const Value& base = element.base;
  NodePtr parent = root;
  // A parent that is named but can't be found, or a reader without a table, leaves the node
  // unattached; it doesn't fall back to the root.
  if (base.has("parent")) parent = names ? NodePtr((*names)[base["parent"].text()]) : nullptr;
  if (parent) parent->addChild(node, base["z"].number());
}

NodePtr NodeReader::make(const Element& element) {
  const std::string& t = element.t;
  const Value& base = element.base;
  // This element carries its node with it, so reading the same element twice gives the same node,
  // not a new one.
  if (t == "CCNode") return element.node;
  if (t == "Sprite") return base.has("res") ? createSprite(base["res"].text()) : engine::make<Sprite>();
  if (t == "Scale9Sprite") {
    if (!base.has("res")) return engine::make<NineSlice>();
    return createScale9Sprite(base["res"].text(), insetsOf(base));
  }
  if (t == "Label") return makeLabel(base);
  if (t == "HtmlLabel") return makeHtmlLabel(base);
  if (t == "ComplexLabel")
    return engine::make<ComplexLabel>(shownText(base["text"]), base["size"].number(20), base["font"].text());
  if (t == "ColorLayer") return engine::make<engine::ColorLayer>(color4Of(base["color"]));
  if (t == "Layer") return engine::make<Layer>();
  if (t == "ClippingNode") return makeClippingNode(element);
  if (t == "FcaEffect" || t == "FacActor") {
    auto animation =
        t == "FcaEffect" ? createFcaNode(base["res"].text()) : createAnimation(base["res"].text());
    if (base.has("action")) animation->setAction(base["action"].text());
    // Without a host the animation is still returned as a node, but it isn't handed on to be
    // moved.
    if (controls) controls->addAnimation(animation);
    return animation;
  }
  if (t == "HorizontalNode") return makeRow(element);
  if (t == "VerticalNode") return makeColumn(element);
  if (t == "ChaosNode") return makeWrappingRows(element);
  return nullptr;
}

NodePtr NodeReader::build(const Element& element) {
  // A reader with no root, table or host: members of a row built this way aren't named, and right2
  // has no effect.
  NodeReader reader(nullptr, nullptr);
  NodePtr node = reader.make(element);
  if (!node) return nullptr;
  setConfig(node, element);
  setLayout(node, element);
  if (element.t == "Label") shrinkTo(node, element.base["max_width"]);
  return node;
}

std::vector<FlowMember> NodeReader::buildMembers(const Element& element) {
  std::vector<FlowMember> members;
  // The gap of the whole arrangement is the default for its members. With offset 10 on the row, a
  // member with offset 4 uses 4 and one without uses 10. Members that make no node are left out of
  // the list.
  double gap = element.base["offset"].number();
  for (const Element& member : element.ui) {
    NodePtr node = make(member);
    if (!node) continue;
    // Config and shrinking come before the arrangement, which needs the final sizes. The member's
    // own layout isn't applied, since the arrangement decides its place.
    setConfig(node, member);
    if (member.t == "Label") shrinkTo(node, member.base["max_width"]);
    if (names && member.base.has("name")) names->set(member.base["name"].text(), node);
    members.push_back({{node, member.base["offset"].number(gap)}});
  }
  return members;
}

NodePtr NodeReader::makeRow(const Element& element) {
  auto members = buildMembers(element);
  if (members.empty()) return nullptr;
  const Value& base = element.base;
  auto row = horizontalArrange({members.begin(), members.end()}, {.max_width = base["max_width"].number()});
  // contentWidth overrides contentSize and takes the height from the row: a row 180 by 40 with
  // contentWidth 300 gets a holder of 300 by 40. The holder is then what setNode names, configures
  // and places, with the row centred inside.
  std::optional<Size> room;
  if (base.has("contentSize")) room = sizeOf(base["contentSize"]);
  if (base.has("contentWidth")) room = Size{base["contentWidth"].number(), row->contentSize().height};
  if (!room) return row;
  auto holder = engine::make<Sprite>();
  holder->setCascadeOpacity(true);
  holder->setContentSize(*room);
  row->setAnchor(0.5, 0.5);
  row->setPosition(getCenterPos(holder));
  holder->addChild(row);
  return holder;
}

NodePtr NodeReader::makeColumn(const Element& element) {
  auto members = buildMembers(element);
  if (members.empty()) return nullptr;
  return verticalArrange({members.begin(), members.end()});
}

// Each line from wrapLines becomes a member of a temporary column, so it passes through
// buildMembers and make like an authored one. The element's offset serves as the gap between
// lines.
NodePtr NodeReader::makeWrappingRows(const Element& element) {
  Element column;
  column.t = "VerticalNode";
  column.base = Value::record({{"offset", element.base["offset"].number()}});
  column.ui = wrapLines(element);
  return makeColumn(column);
}

// A button look without behaviour: the picture, the pressed picture over it, and the caption.
void NodeReader::addBZButton(const Element& element) {
  // Up to three elements go through addNode: "shop" gives "shop", "shop_press" and "shop_label".
  // The last two name the first as parent, so it must be added first, and they are attached only
  // if the reader has a table.
  const std::string& name = element.base["name"].text();
  Element button;
  button.place = element.place;
  button.t = element.base.has("capInsets") ? "Scale9Sprite" : "Sprite";
  button.base = Value::record({{"name", name},
                               {"res", element.base["normal"]},
                               {"capInsets", element.base["capInsets"]},
                               {"parent", element.base["parent"]},
                               {"z", element.base["z"]}});
  button.layout = Value::record({{"anchor", element.layout["anchor"]},
                                 {"position", element.layout["position"]},
                                 {"inWindow", element.layout["inWindow"]}});
  button.config = element.config;
  addNode(button);

  // The copy keeps the type and the capInsets, so the pressed picture is stretched like the normal
  // one. Both anchor and position are 0, 0, which lays it on the button's origin.
  Element press = button;
  press.base.set("name", name + "_press");
  press.base.set("res", element.base["press"]);
  press.base.set("parent", name);
  press.base.set("z", nullptr);
  press.layout = Value::record({{"anchor", Value::list({0, 0})}, {"position", Value::list({0, 0})}});
  press.config = element.config["pressConfig"].isTable() ? element.config["pressConfig"] : Value::table();
  // Hidden unless pressConfig asks for it. Size and flip follow the button so that the pictures
  // match; a flip in pressConfig is overwritten.
  press.config.set("visible", press.config["visible"].flag());
  if (!press.config.has("scaleSize")) press.config.set("scaleSize", element.config["scaleSize"]);
  press.config.set("flip", element.config["flip"]);
  addNode(press);

  if (!element.base.has("text")) return;
  Element caption;
  caption.place = element.place;
  caption.t = "Label";
  caption.base = Value::record({{"name", name + "_label"},
                                {"text", element.base["text"]},
                                {"size", element.base["size"]},
                                {"fontinfo", element.base["fontinfo"]},
                                {"parent", name}});
  caption.layout = Value::record({{"mediate", true}, {"offset", element.layout["offset"]}});
  caption.config = element.config["labelConfig"];
  addNode(caption);
  // Only now does the caption have its final position, which fitLabelOn reads.
  if (names) fitLabelOn((*names)[name], (*names)[name + "_label"]);
}

void NodeReader::addMenuButton(const Element& element) {
  const Value& base = element.base;
  // A state without a picture of its own shows the normal one.
  auto look = [&](const char* state) { return createSprite(base[state].text(base["normal"].text())); };
  auto item = engine::make<engine::MenuItem>(look("normal"), look("press"), look("disabled"));
  setConfig(item, element);
  if (element.layout.has("anchor")) item->setAnchor(pointOf(element.layout["anchor"]));
  auto menu = engine::make<engine::Menu>(std::vector{item});
  attach(menu, element);
  if (names && base.has("name")) {
    // The plain name leads to the menu, which carries the position; config went to the item,
    // entered as "<name>_item". No click handler is set here.
    names->set(base["name"].text(), menu);
    names->set(base["name"].text() + "_item", item);
  }
  setLayout(menu, element, names);
}

void NodeReader::addRichText(const Element& element) {
  auto text = std::make_shared<RichText>();
  attach(text->node(), element);
  if (element.layout.has("anchor")) text->setAnchor(pointOf(element.layout["anchor"]));
  setLayout(text->node(), element, names);
  // The RichText gets anchor and position itself, besides those that setLayout puts on its node.
  // The table holds the RichText, not the node, and config isn't applied.
  if (element.layout.has("position")) text->setPosition(pointOf(element.layout["position"]));
  text->setMiddle(element.base["middle"].flag());
  if (names && element.base.has("name")) names->set(element.base["name"].text(), text);
  if (element.base.has("text")) text->setString(shownText(element.base["text"]));
}

void NodeReader::addEditBox(const Element& element) {
  auto box = std::make_shared<EditBox>(element);
  // Only EditTTF follows "parent" here; a plain EditBox goes straight to the root.
  if (element.t == "EditTTF") {
    attach(box->node(), element);
  } else if (root) {
    root->addChild(box->node(), element.base["z"].number());
  }
  // Outside a panel the screen hands it the touches.
  if (controls) {
    controls->addControl(box, element);
  } else if (names && element.base.has("name")) {
    names->set(element.base["name"].text(), box);
  }
}

void NodeReader::addControl(const Element& element) {
  // Without a host nobody would pass touches or handlers to the control, so it is logged and not
  // built.
  if (!controls) {
    host::KorvaxLog(element.place + ": " + element.t + " stands outside a panel");
    return;
  }
  if (element.t == "ListView") {
    NodePtr parent = element.base.has("parent") && names ? (*names)[element.base["parent"].text()] : root;
    controls->addControl(std::make_shared<ListView>(element, parent), element);
  } else {
    controls->addControl(Button::create(element), element);
  }
}

void NodeReader::setConfig(const NodePtr& node, const Element& element) {
  const Value& config = element.config;
  if (!config.isTable() || config.size() == 0) return;
  // This can only switch cascading on; a false value leaves the node as it was. The same holds for
  // the flips below.
  if (config["isCascadeOpacity"].flag()) node->setCascadeOpacity(true);
  if (config.has("opacity")) node->setOpacity(config["opacity"].integer());
  if (config.has("visible")) node->setVisible(config["visible"].flag());
  auto sprite = std::dynamic_pointer_cast<Sprite>(node);
  if (sprite && config.has("flip")) {
    const std::string& flip = config["flip"].text();
    if (flip.find('x') != std::string::npos) sprite->setFlipX(true);
    if (flip.find('y') != std::string::npos) sprite->setFlipY(true);
  }
  // Both scale fields multiply what is there: scale 2 with scalexy x 0.5 gives 1 across and 2
  // upright. Calling setConfig again on the same node therefore multiplies again.
  if (config.has("scale")) {
    double factor = config["scale"].number();
    node->setScale(node->scaleX() * factor, node->scaleY() * factor);
  }
  if (const Value& scale = config["scalexy"]; scale.isTable()) {
    node->setScale(node->scaleX() * scale["x"].number(1), node->scaleY() * scale["y"].number(1));
  }
  auto label = std::dynamic_pointer_cast<Label>(node);
  if (config.has("color")) node->setColor(color3Of(config["color"]));
  if (label) setLabelConfig(label, config);
  if (auto row = std::dynamic_pointer_cast<ComplexLabel>(node)) {
    setEdges(
        config, [&](Color3 color, Point offset) { row->setShadow(color, offset); },
        [&](Color3 color, double width) { row->setStroke(color, width); });
  }
  if (config.has("scaleSize")) node->setContentSize(sizeOf(config["scaleSize"]));
  if (config.has("messageRect")) node->setMessageRect(rectOf(config["messageRect"]));
  if (config.has("rotation")) node->setRotation(config["rotation"].number());
  if (sprite && config.has("textureRect")) sprite->setTextureRect(rectOf(config["textureRect"]));
  // Must come after scaleSize, since the factor is measured against the content size: scaleSize
  // 100 wide with fix_width 200 scales by 2. It also replaces the factors above. Labels skip it.
  if (!label) setFixedSize(node, config);
}

void NodeReader::setLayout(const NodePtr& node, const Element& element, const NodeTable* names) {
  const Value& layout = element.layout;
  if (!layout.isTable() || layout.size() == 0) return;
  if (layout.has("anchor")) node->setAnchor(pointOf(layout["anchor"]));
  if (layout.has("position")) node->setPosition(pointOf(layout["position"]));
  if (layout.has("rect")) {
    if (auto sprite = std::dynamic_pointer_cast<Sprite>(node)) sprite->setTextureRect(rectOf(layout["rect"]));
  }
  // Replaces the position set above with the parent's centre plus the offset; a node without a
  // parent keeps what it had.
  if (layout["mediate"].flag() && node->parent()) {
    node->setPosition(getCenterPos(node->parent()->shared_from_this()) + pointOf(layout["offset"]));
  }
  // Comes last, so it works on the position set so far. The neighbour must already be in the
  // table, otherwise nothing happens.
  if (const Value& beside = layout["right2"]; beside.isTable() && names) {
    if (NodePtr other = (*names)[beside["name"].text()]) right2(node, other, beside["offset"].number());
  }
}

std::shared_ptr<Layer> editorui(const NodeList& list, NodeTable& names,
                                const std::shared_ptr<Layer>& container) {
  auto layer = container ? container : engine::make<Layer>();
  // There is no ControlHost here, so list views and the buttons that addControl handles are logged
  // and left out, and edit boxes are only entered by name.
  NodeReader(layer, &names).addNode(list);
  return layer;
}

}  // namespace qv::ui
