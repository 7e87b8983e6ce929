#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "player/readhero.h"
#include "view/resources.h"

// Heroes as every screen draws them: the square icon, the name, a skill, the large card and the moving
// figure. What they show comes from `player/readhero.h` and the player of this client.
namespace qv::readhero {

// What marks an icon as that of a hired hero, be it empty.
struct MercenaryMark {
  std::optional<std::string> owner;  // the name of the lender
  std::optional<int> cost;           // gold to hire
  std::int64_t uid = 0;              // the lender
  std::string sort;                  // "bHired" and "bLevel" cannot be taken

  bool operator==(const MercenaryMark&) const = default;
};

// What an icon shows. Without an id it is that of an unknown hero.
struct IconInfo {
  int id = 0;
  int rank = 1;
  std::optional<int> level = std::nullopt;
  int stars = 0;
  double length = 0;  // the width; 0 for the usual one
  bool isHideFrame = false;
  bool withShade = false;
  std::string state = "";  // "hire", "mining" and "splited" are marked
  std::string text = "";   // over the lower part
  std::optional<Color3> textColor = std::nullopt;
  std::optional<MercenaryMark> mercenary = std::nullopt;
  // Carried wounds in ten-thousandths; without health no bars are drawn.
  std::optional<double> hp = std::nullopt;
  std::optional<double> mp = std::nullopt;
  double maxRange = 0;  // of the basic attack, for whoever sorts icons

  bool operator==(const IconInfo&) const = default;
};

// The square icon of a hero or a monster: the portrait in the frame of its rank, with level, stars and marks.
//
//     auto icon = readhero::createIconByID(id, {.len = 70});
//     icon->setPosition(100, 200);
//     layer->addChild(icon);
class HeroIcon : public Sprite {
 public:
  explicit HeroIcon(const IconInfo& info);

  IconInfo info;

  // Shows the hero as he is now; whatever callers have done to the icon stays.
  void refresh(const IconInfo& now);

  void setLevelVisible(bool visible = true);
  void refreshLevel(int level);
  // What he costs to hire is red while the player cannot pay it.
  void colorCost();
  // A dark picture with a tick.
  void showSelectTag();
  void deleteSelectTag();
  bool isSelected() const { return selected; }
  // A plus in the corner, which tells whether the hero may wear the item already.
  void showAddTag(int itemId);
  void removeAddTag();

  // Dormant: no screen hides an icon that way yet.
  void hide();
  void show(int opacity = 255);
  void fadeOut(double duration = 0.2);
  void fadeIn(double duration = 0.2);

  // Bars of health and mana, or the mark of a fallen hero.
  void addHpInfo(std::optional<double> hp, std::optional<double> mp);
  // The bar of an enemy in a guild raid, with its percentage.
  void addMonsterHpInfo(std::optional<double> hp);
  // "mercenary" marks a hired hero; bars go whatever the state. Dormant: an icon marks him by itself.
  void addHeroStateText(const std::string& state);

  // What callers restyle, grey out or use as an area for touches; some icons lack some of them.
  std::shared_ptr<Sprite> ori_icon;  // the portrait
  std::shared_ptr<Sprite> frame;
  std::shared_ptr<Label> levelLabel, textLabel, costLabel, hpLabel;
  NodePtr offerCard;  // on which a hero for hire stands, with his owner and his price

 private:
  void addPicture();
  void addLevel();
  void addStars();
  void addState();
  void addMercenaryMarks();
  void addCost(int cost);
  void showFrame();
  // A dark layer over the portrait, cut like it.
  std::shared_ptr<Layer> shadePicture(double z = 0);
  NodePtr addSprite(const std::string& path, Point position, double z = 0, const NodePtr& parent = nullptr);
  void addBar(const std::string& name, Point position, double share);
  void addDeadMark();
  void restartHpNode();

  Size picture;     // the size of the portrait
  NodePtr cut;      // holds the portrait
  Point cutOrigin;  // the portrait's lower left corner in there
  NodePtr levelBg, stateLabel, stateShade, hpNode, selectShade, selectTick, addTag;
  std::vector<NodePtr> stars;
  bool selected = false;
};
using HeroIconPtr = std::shared_ptr<HeroIcon>;

HeroIconPtr createIcon(const IconInfo& info = {});

// How the icon of a hero object differs from the hero.
struct HeroIconOptions {
  double len = 0;
  std::optional<CarryMode> hmMode = CarryMode::crusade;  // which wounds the bars show
  std::optional<std::string> state = std::nullopt;
  std::vector<int> stateIgnoreList = {};  // heroes that count as idle
  int addStar = 0;
};
// Of a hero of the player it follows him. nullptr without a hero.
HeroIconPtr createIconByHero(const HeroPtr& hero, const HeroIconOptions& options = {});
// The player's own hero, or a dark icon of one that he lacks.
HeroIconPtr createIconByID(int id, const HeroIconOptions& options = {});
// The own hero's portrait in its frame alone. Dormant.
HeroIconPtr getNoLevelIconByID(int id, double length);

// A flash over an icon that plays once and goes.
std::shared_ptr<Sprite> getLevelupEffect();

// A name with the step of its rank, as in "Lina +1".
struct HeroNameInfo {
  std::string name;
  int rank = 1;
  std::optional<Color3> nameColor = std::nullopt;
  bool shadow = false;  // below the name
};
std::shared_ptr<Sprite> createHeroNameByInfo(const HeroNameInfo& info);
// The name of a hero of the player.
std::shared_ptr<Sprite> createHeroName(int id);

std::shared_ptr<Sprite> createSkillIcon(int heroId, int slot);

// The moving figure of a hero. Whoever shows it moves it on, as with `addFca` of a screen.
std::shared_ptr<AnimationPlayer> getActor(int id, const std::string& action = "Idle", bool loop = true);

}  // namespace qv::readhero
