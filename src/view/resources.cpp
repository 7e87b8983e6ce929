/*
 * Makes the sprites, animations and labels of the screens. Every picture path goes through
 * getSpriteFrame, which asks the frame cache before it loads a texture; the creators on top of it
 * differ in what they make of a missing frame. Animations are built at a scale that the engine
 * holds as global state: load() sets it, and BuildScale swaps it while one is made. Label texts
 * pass through formatText unless the caller skips it, and named styles are looked up and then
 * applied by the setters.
 */
#include "view/resources.h"

#include <algorithm>

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/text.h"
#include "engine/paint.h"
#include "host/device.h"
#include "host/log.h"

namespace qv {

// Read anew by each createLabelTTF call without a font name, so a new value counts from the next
// such label on.
std::string font = "arial_unicode_ms.ttf";
std::string selfFont = "arial_unicode_ms.ttf";

namespace {

std::string nameOrNil(const std::string& path) {
  return path.empty() ? "nil" : path;
}

// Pictures that load in a special way have a row of their own. None does yet.
const DataRow* textureConfig(const std::string& path) {
  return getDataTable("TextureConfig")->row(path);
}

// The casts do not clamp, so the style has to hold parts from 0 to 255.
Color3 colorOf(const StyleColor& color) {
  return {static_cast<uint8_t>(color.r), static_cast<uint8_t>(color.g), static_cast<uint8_t>(color.b)};
}

const LabelStyle* styleOrComplaint(const std::string& name) {
  const LabelStyle* style = fontconfig(name);
  if (!style) host::KorvaxLog("fontInfo:" + name + "no found!!");
  return style;
}

// Sets the scale at which animations are built, for as long as one is.
class BuildScale {
 public:
  // The scale belongs to the engine, not to one animation, so this object has to live until the
  // animation is constructed.
  explicit BuildScale(bool userInterface) {
    engine::KorvaxSetAniScaleFactor(userInterface ? cha_ui_scale : cha_scale);
  }
  // Goes back to cha_scale, the value that load() sets, and not to the one found before; a
  // BuildScale inside another would therefore end the scale of the outer one.
  ~BuildScale() { engine::KorvaxSetAniScaleFactor(cha_scale); }
};

// Names whose frame cannot be loaded are left out: five names of which one fails give an animation
// of four frames.
ActionPtr animateFrames(const std::vector<std::string>& names, double delay) {
  std::vector<SpriteFramePtr> frames;
  for (const std::string& name : names) {
    if (SpriteFramePtr frame = getSpriteFrame(name)) frames.push_back(std::move(frame));
  }
  return engine::animate(std::move(frames), delay);
}

}  // namespace

// Works byte by byte: "Go on!" becomes "GO_ON_", loses the underscore at its end and gives
// "PICTURE.GO_ON". Underscores at the front stay.
std::string pictureTextKey(const std::string& words) {
  std::string key;
  for (const char letter : words) {
    // The casts matter because isalnum and toupper are undefined for negative values, which a
    // plain char can have outside ASCII.
    key += std::isalnum(uint8_t(letter)) ? char(std::toupper(uint8_t(letter))) : '_';
  }
  // When no letter or digit is found the search gives npos, and npos + 1 wraps to 0, so the key is
  // just "PICTURE.".
  return "PICTURE." + key.substr(0, key.find_last_not_of('_') + 1);
}

bool isPictureText(const std::string& words) {
  constexpr size_t longestMark = 3;
  // Up to three bytes, at least one of them no lower-case letter: "x3" passes by its digit, while
  // "new" needs a text. Empty words are no mark, since any_of finds nothing in them.
  const bool isMark =
      words.size() <= longestMark &&
      std::any_of(words.begin(), words.end(), [](uint8_t letter) { return !std::islower(letter); });
  return isMark || hasText(pictureTextKey(words));
}

namespace {

// The engine calls this through the hook that load() sets. Words without a text come back
// unchanged.
std::string shownPictureWords(const std::string& words) {
  const std::string key = pictureTextKey(words);
  return hasText(key) ? LSTR(key) : words;
}

}  // namespace

namespace resource_manager {

void load() {
  engine::KorvaxSetAniScaleFactor(cha_scale);
  engine::pictureWords() = shownPictureWords;
}

}  // namespace resource_manager

// Pictures.

SpriteFramePtr getSpriteFrame(const std::string& path) {
  if (path.empty()) return nullptr;
  if (SpriteFramePtr frame = engine::spriteFrameCache().find(path)) return frame;
  engine::TexturePtr texture = engine::textureCache().load(path);
  // A failure is not put in the frame cache, so the next call asks the texture cache again.
  if (!texture) return nullptr;
  Size size = texture->contentSize();
  auto frame = std::make_shared<engine::SpriteFrame>(texture, Rect{0, 0, size.width, size.height});
  const DataRow* config = textureConfig(path);
  // Such a picture enters neither cache for good, and every call loads it anew; the returned frame
  // still carries its texture.
  if (config && config->flag("NoCache")) {
    engine::textureCache().remove(path);
  } else {
    engine::spriteFrameCache().add(path, frame);
  }
  return frame;
}

double getSpriteOriginalScale(const std::string& path) {
  const DataRow* config = textureConfig(path);
  if (!config || (host::device().QVFLAGWIN32 && !config->flag("Prescaled"))) return 1;
  double scale = config->number("ContentScale");
  // Zero stands for no scale given; used as it is, it would shrink the sprite to nothing.
  return scale == 0 ? 1 : scale;
}

std::shared_ptr<Sprite> createSprite(const std::string& path) {
  SpriteFramePtr frame = getSpriteFrame(path);
  if (!frame) {
    host::KorvaxLog("Failed to creating sprite from " + nameOrNil(path));
    return make<Sprite>();
  }
  auto sprite = make<Sprite>(std::move(frame));
  sprite->setScale(getSpriteOriginalScale(path));
  return sprite;
}

// Without a parent the sprite is still made and placed, and the caller can add it later.
std::shared_ptr<Sprite> addPicture(const NodePtr& parent, const std::string& path, Point position, double z) {
  auto sprite = createSprite(path);
  sprite->setPosition(position);
  if (parent) parent->addChild(sprite, z);
  return sprite;
}

// Changes the frame alone. The sprite keeps its scale even if the new path has another
// ContentScale, and keeps its old frame if the new one cannot be loaded.
void initSpriteWithFrame(const std::shared_ptr<Sprite>& sprite, const std::string& path) {
  if (!sprite) return;
  if (SpriteFramePtr frame = getSpriteFrame(path)) sprite->setFrame(std::move(frame));
}

std::shared_ptr<NineSlice> createScale9Sprite(const std::string& path, std::optional<Rect> capInsets) {
  SpriteFramePtr frame = getSpriteFrame(path);
  return frame ? make<NineSlice>(std::move(frame), capInsets) : nullptr;
}

// Unlike createScale9Sprite it does not give nullptr for a missing picture, but a MultiSprite made
// with a null frame.
std::shared_ptr<MultiSprite> createMultiSprite(const std::string& path) {
  SpriteFramePtr frame = getSpriteFrame(path);
  if (!frame) {
    host::KorvaxLog("[resource_manager|createMultiSprite] Failed to creating sprite from " + nameOrNil(path));
  }
  return make<MultiSprite>(std::move(frame));
}

// Only an empty path gives nullptr. A stencil that cannot be loaded becomes the empty sprite of
// createSprite.
std::shared_ptr<ClippingNode> createClippingNodeOnly(const std::string& stencilPath, double alphaThreshold) {
  return stencilPath.empty() ? nullptr : make<ClippingNode>(createSprite(stencilPath), alphaThreshold);
}

// Both members are null when stencilPath is empty, so callers check node before they use picture.
ClippedPicture createClippingNode(const std::string& path, const std::string& stencilPath,
                                  double alphaThreshold, Size sizeDelta) {
  ClippedPicture result;
  result.node = createClippingNodeOnly(stencilPath, alphaThreshold);
  if (!result.node) return result;
  result.picture = createSprite(path);
  Size picture = result.picture->contentSize();
  Size stencil = result.node->stencil()->contentSize();
  // Stretches the stencil to the picture plus sizeDelta: a picture 100 wide, a delta of -4 and a
  // stencil 48 wide give 96 / 48 = 2. This replaces the scale from createSprite, and the check
  // keeps a stencil without size from dividing by zero.
  if (stencil.width > 0 && stencil.height > 0) {
    result.node->stencil()->setScale((picture.width + sizeDelta.width) / stencil.width,
                                     (picture.height + sizeDelta.height) / stencil.height);
  }
  result.node->addChild(result.picture);
  return result;
}

// Animations.

std::shared_ptr<AnimationPlayer> createAnimation(const std::string& resource, double scale,
                                                 AnimationKind kind) {
  // Without a default case a compiler can warn when a kind is added here; nullptr is left for
  // values outside the three. The scale in force is whatever the engine holds at this moment.
  switch (kind) {
    case AnimationKind::Frames:
      return make<engine::KorvaxAnimation>(resource, scale);
    case AnimationKind::Spine:
      return make<engine::SpineContainer>("spine/" + resource, resource, scale);
    case AnimationKind::Armature:
      return make<engine::SpineContainer>("dragbone/" + resource, resource, scale);
  }
  return nullptr;
}

// Only Spine goes through createAnimation; Armature is treated like Frames here.
std::shared_ptr<AnimationPlayer> createFcaNode(const std::string& name, AnimationKind kind) {
  BuildScale scale(name.starts_with("eff_UI"));
  if (kind != AnimationKind::Spine) return make<engine::KorvaxAminationEffect>(name);
  auto node = createAnimation(name, 1, kind);
  node->setAction("Start");
  node->setNextAction("Loop");
  node->setLoop(true);
  return node;
}

std::shared_ptr<AnimationPlayer> createFcaActor(const std::string& name) {
  bool userInterface = name.starts_with("eff_UI");
  BuildScale scale(userInterface);
  // Effects of the user interface lie in a folder of their own: "eff_UI_x" is built from
  // "effect/eff_UI_x", other names are used as they are.
  return make<engine::KorvaxAnimation>(userInterface ? "effect/" + name : name, 1);
}

// An empty list gives an empty sprite and an action without frames. If only the first path fails,
// the sprite starts empty but the action still has the other frames.
FrameAnimation createFrameAnim(const std::vector<std::string>& paths, double delay) {
  return {createSprite(paths.empty() ? "" : paths.front()), animateFrames(paths, delay)};
}

ActionPtr createAnimateWithFrameNames(const std::vector<std::string>& names, double delay) {
  return animateFrames(names, delay);
}

// Texts.

std::shared_ptr<Label> createLabelTTF(const std::string& text, double size, const std::string& fontName,
                                      bool skipTransform) {
  return make<Label>(skipTransform ? text : formatText(text), fontName.empty() ? font : fontName, size);
}

std::shared_ptr<Label> createttf(const std::string& text, double size, const std::string& fontName) {
  return createLabelTTF(text, size, fontName, true);
}

std::shared_ptr<Label> createLabelWithFontInfo(const std::string& text, const std::string& style,
                                               double size) {
  if (style.empty()) return nullptr;
  const LabelStyle* look = styleOrComplaint(style);
  if (!look) return nullptr;
  // Made without words, because setLabelString puts them in below. A size of 0 or less takes that
  // of the style, and a style without a font falls back to the general one.
  auto label = createLabelTTF("", size > 0 ? size : look->size, look->font);
  setLabelFontInfo(label, style);
  setLabelString(label, text);
  return label;
}

std::shared_ptr<Label> addText(const NodePtr& parent, const std::string& text, Point position,
                               const TextLook& look) {
  auto label = createLabelTTF(text, look.size);
  setLabelColor(label, look.color);
  label->setAnchor(look.anchor);
  label->setPosition(position);
  if (parent) parent->addChild(label, look.z);
  return label;
}

void setLabelFontInfo(const std::shared_ptr<Label>& label, const std::string& style) {
  if (!label || style.empty()) return;
  if (const LabelStyle* look = styleOrComplaint(style)) setLabelStyle(label, *look);
}

// Parts that the style lacks are left alone, so a second style without a stroke keeps the stroke
// of the first. Size and font are not applied here; createLabelWithFontInfo uses them when it
// makes the label.
void setLabelStyle(const std::shared_ptr<Label>& label, const LabelStyle& style) {
  if (style.color) setLabelColor(label, colorOf(*style.color));
  if (style.strokeColor) setLabelStroke(label, colorOf(*style.strokeColor), style.strokeSize);
  if (style.shadowColor) setLabelShadow(label, colorOf(*style.shadowColor), {style.shadowX, style.shadowY});
}

void setLabelString(const std::shared_ptr<Label>& label, const std::string& text, bool skipTransform) {
  if (label) label->setText(skipTransform ? text : formatText(text));
}

void setString(const std::shared_ptr<Label>& label, const std::string& text) {
  setLabelString(label, text, true);
}

void setLabelColor(const std::shared_ptr<Label>& label, Color3 color) {
  if (label) label->setColor(color);
}

void setLabelStroke(const std::shared_ptr<Label>& label, Color3 color, double width) {
  if (label) label->setOutline(color, width);
}

void setLabelShadow(const std::shared_ptr<Label>& label, Color3 color, Point offset) {
  if (label) label->setShadow(color, offset);
}

void setLabelDimensions(const std::shared_ptr<Label>& label, Size size) {
  if (label) label->setDimensions(size);
}

// Looks.

void setSpriteGray(const std::shared_ptr<Sprite>& sprite) {
  if (sprite) sprite->setShader("GrayScalingShader");
}

void resetSpriteShader(const std::shared_ptr<Sprite>& sprite) {
  if (sprite) sprite->setShader("");
}

void setSpriteBlur(const std::shared_ptr<Sprite>& sprite, double radius) {
  if (sprite) sprite->setShader("Blur", radius);
}

// Starts from the present colour, so calls add up: 200 tinted twice by 0.5 gives 100, then 50, and
// a part that reached 0 stays there.
void tintSprite(const std::shared_ptr<Sprite>& sprite, double r, double g, double b) {
  if (!sprite) return;
  const auto times = [](uint8_t part, double factor) {
    // Clamped before the cast, since 200 * 1.5 = 300 does not fit a byte and has to become 255;
    // 199 * 0.5 = 99.5 is cut to 99.
    return uint8_t(std::clamp(part * factor, 0.0, 255.0));
  };
  const Color3 color = sprite->color();
  sprite->setColor({times(color.r, r), times(color.g, g), times(color.b, b)});
}

}  // namespace qv
