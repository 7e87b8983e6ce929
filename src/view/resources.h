#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/gametable.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/clip.h"
#include "engine/label.h"
#include "engine/sprite.h"

// What screens make pictures, texts and moving figures with. Everything takes absent nodes and does nothing
// then.
namespace qv {

using engine::ActionPtr;
using engine::AnimationKind;
using engine::AnimationPlayer;
using engine::ClippingNode;
using engine::Color3;
using engine::Color4;
using engine::HorizontalAlignment;
using engine::Label;
using engine::Layer;
using engine::make;
using engine::MultiSprite;
using engine::NineSlice;
using engine::Node;
using engine::NodePtr;
using engine::Point;
using engine::Rect;
using engine::Size;
using engine::Sprite;
using engine::SpriteFramePtr;
using engine::VerticalAlignment;

namespace resource_manager {
// Makes the animations of the game ready to be built.
void load();
}  // namespace resource_manager

// The text key of the words that are painted on a picture: "RANK UP" has the text PICTURE.RANK_UP.
std::string pictureTextKey(const std::string& words);
// They have that text, or are a mark such as "x3" or "VIP", which is the same everywhere.
bool isPictureText(const std::string& words);

// The scales at which characters and effects, and effects of the user interface, are built.
inline constexpr double cha_scale = 0.09;
inline constexpr double cha_ui_scale = 0.39;

// The font of the player's language.
extern std::string font;
extern std::string selfFont;

// The frame of a picture, or nullptr when it cannot be loaded.
SpriteFramePtr getSpriteFrame(const std::string& path);
double getSpriteOriginalScale(const std::string& path);
// Never nullptr: a picture that cannot be loaded gives a log line and an empty sprite.
std::shared_ptr<Sprite> createSprite(const std::string& path);
// The same, put in its place.
std::shared_ptr<Sprite> addPicture(const NodePtr& parent, const std::string& path, Point position,
                                   double z = 0);
void initSpriteWithFrame(const std::shared_ptr<Sprite>& sprite, const std::string& path);
// nullptr when the picture cannot be loaded.
std::shared_ptr<NineSlice> createScale9Sprite(const std::string& path,
                                              std::optional<Rect> capInsets = std::nullopt);
std::shared_ptr<MultiSprite> createMultiSprite(const std::string& path);
std::shared_ptr<ClippingNode> createClippingNodeOnly(const std::string& stencilPath,
                                                     double alphaThreshold = 0.5);
struct ClippedPicture {
  std::shared_ptr<ClippingNode> node;
  std::shared_ptr<Sprite> picture;
};
ClippedPicture createClippingNode(const std::string& path, const std::string& stencilPath,
                                  double alphaThreshold = 0.5, Size sizeDelta = {});

std::shared_ptr<AnimationPlayer> createAnimation(const std::string& resource, double scale = 1,
                                                 AnimationKind kind = AnimationKind::Frames);
std::shared_ptr<AnimationPlayer> createFcaNode(const std::string& name,
                                               AnimationKind kind = AnimationKind::Frames);
std::shared_ptr<AnimationPlayer> createFcaActor(const std::string& name);
struct FrameAnimation {
  std::shared_ptr<Sprite> sprite;
  ActionPtr action;
};
FrameAnimation createFrameAnim(const std::vector<std::string>& paths, double delay = 1.0 / 24);
ActionPtr createAnimateWithFrameNames(const std::vector<std::string>& names,
                                      double delay = 1.0 / 12);  // dormant

// Texts are shown as they are: text keys go through `T(LSTR(key))` first.
std::shared_ptr<Label> createLabelTTF(const std::string& text, double size, const std::string& fontName = "",
                                      bool skipTransform = false);
std::shared_ptr<Label> createttf(const std::string& text, double size, const std::string& fontName = "");
// A label in a named style; size 0 is the style's. nullptr when there is no such style.
std::shared_ptr<Label> createLabelWithFontInfo(const std::string& text, const std::string& style,
                                               double size = 0);
inline constexpr Point middleAnchor{0.5, 0.5};
// A text, put in its place; by default that is the middle of its left edge.
struct TextLook {
  double size = 16;
  Color3 color{255, 255, 255};
  Point anchor{0, 0.5};
  double z = 0;
};
std::shared_ptr<Label> addText(const NodePtr& parent, const std::string& text, Point position,
                               const TextLook& look = {});
void setLabelFontInfo(const std::shared_ptr<Label>& label, const std::string& style);
// Its colour, outline and shadow.
void setLabelStyle(const std::shared_ptr<Label>& label, const LabelStyle& style);
void setLabelString(const std::shared_ptr<Label>& label, const std::string& text, bool skipTransform = false);
void setString(const std::shared_ptr<Label>& label, const std::string& text);
void setLabelColor(const std::shared_ptr<Label>& label, Color3 color);
void setLabelStroke(const std::shared_ptr<Label>& label, Color3 color, double width);
void setLabelShadow(const std::shared_ptr<Label>& label, Color3 color, Point offset);
void setLabelDimensions(const std::shared_ptr<Label>& label, Size size);

void setSpriteGray(const std::shared_ptr<Sprite>& sprite);
void resetSpriteShader(const std::shared_ptr<Sprite>& sprite);
void setSpriteBlur(const std::shared_ptr<Sprite>& sprite, double radius);
// Multiplies the colour, each part of it cut to a whole number from 0 to 255.
void tintSprite(const std::shared_ptr<Sprite>& sprite, double r, double g, double b);

}  // namespace qv
