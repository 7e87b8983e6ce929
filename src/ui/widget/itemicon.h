#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/value.h"
#include "player/readequip.h"
#include "view/resources.h"

// Items, currencies and whatever else is given away as every screen draws them: the square icon in the colour
// of its quality, and the card that tells more while an icon is pressed. What they show comes from
// `player/readequip.h` and the player of this client.
//
// A length is the width of the finished icon, 0 for the usual 72; a quality from 1 to 6 is the colour of the
// frame, 0 for that of the item.
namespace qv::readequip {

// An icon is its own frame; the picture lies behind it and the marks upon it.
class ItemIcon : public Sprite {
 public:
  explicit ItemIcon(const std::string& framePath);

  // What callers grey out, rescale or use as an area for touches.
  std::shared_ptr<Sprite> picture;
  std::shared_ptr<Sprite> amount;  // the digits, when there are any
  std::shared_ptr<Sprite> tag;     // the tick of enough fragments, or the mark of what a hero can wear now
  std::shared_ptr<Sprite> light;   // a hint over an unknown item, hidden at first
  struct Star {
    std::shared_ptr<Sprite> icon;
    bool lit = false;
  };
  std::vector<Star> stars;  // of the enchantment, the first level first

  // In this icon's space, by its centre.
  std::shared_ptr<Sprite> addMark(const std::string& path, Point position, double z = 1);
};
using ItemIconPtr = std::shared_ptr<ItemIcon>;

// A picture in place of the item's own, moved from the middle of the frame.
struct OtherPicture {
  std::string fres;
  Point offset;
};

// An item, a hero, or "Gold", "Diamond" and "Vitality". Without an id the picture must be given.
ItemIconPtr createIcon(const Value& id, double length = 0, int quality = 0,
                       const OtherPicture& addition = {});
ItemIconPtr createFragment(int id, double length = 0, int quality = 0, const std::string& fres = "");
ItemIconPtr createHeroStone(int id, double length = 0, int quality = 0, const std::string& fres = "");
inline constexpr double smallLength = 38;

// For what the player does not know yet.
ItemIconPtr getUnknownIcon(int quality = 1, double length = 0);
ItemIconPtr getUnknownIconYellow(int quality = 1, double length = 0);
ItemIconPtr getUnknownHeroStone();

// A hero or a monster in the frame of a rank.
std::shared_ptr<Sprite> createUnitIcon(int id, double length = 0, int rank = 1);

// With the amount, by default what the player holds, when it is above 1.
ItemIconPtr createIconWithAmount(const Value& id, double length = 0, std::optional<int> amount = std::nullopt,
                                 int quality = 0);
// The fragment of a product, with a tick when there are enough to compose it.
ItemIconPtr createIconWithTag(int product, double length = 0, std::optional<int> amount = std::nullopt,
                              int quality = 0);
// With a mark when one of the heroes can put it on now.
ItemIconPtr createStagedoneLootIcon(int id, double length = 0, std::optional<int> amount = std::nullopt,
                                    int quality = 0);

// With a column of stars for its enchantment; grey ones stand for the levels above.
ItemIconPtr createIconWithLevel(int id, int level, bool showGray = false);
// What a hero wears in a slot that is not empty.
ItemIconPtr createHeroItem(const HeroPtr& hero, int slot, bool showGray = false);
// Lights the stars that have been reached since.
void refreshHeroItemStar(const HeroPtr& hero, int slot, ItemIcon& icon);

// The frame that lists of rewards put around an icon.
std::string getShapeFrameRes(int id);

// A short text on a card, standing on its lower edge.
std::shared_ptr<Sprite> getNameCard(const std::string& text);

// What the detail card tells besides the item itself.
struct DetailInfo {
  std::optional<std::string> ps = std::nullopt;  // a line at the very bottom
  int level = 1;                                 // of a unit
  std::optional<int> rank = std::nullopt;        // of a unit; by default what its level stands for
  bool isUnit = false;                           // the id is that of a monster
  bool isBoss = false;
};
struct DetailConfig {
  double ow = 280;
  double oh = 0;  // room for content of the caller, at the bottom
  Point anchor{0.5, 0};
};
// All about an item, a hero or a monster, or what "Gold", "Diamond" and "rand_soul" are.
std::shared_ptr<NineSlice> getDetailCard(const Value& id, const DetailInfo& info = {},
                                         const DetailConfig& config = {});

}  // namespace qv::readequip
