#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "player/readhero.h"
#include "screens/heroes/herofigure.h"
#include "screens/heroes/heroraise.h"
#include "screens/heroes/sidepanel.h"

namespace qv::ui {

// Whom a hero belongs to who is not the player's.
struct HeroOwner {
  int level = 0;
  std::string name;
  int icon = 1;  // his avatar
};

// Which hero the window shows, and how.
struct HeroDetailInfo {
  HeroPtr hero;
  std::optional<HeroOwner> owner = std::nullopt;  // the player can look, but change nothing
  std::vector<HeroPtr> list = {};                 // to page through
  size_t index = 0;                               // of the hero in it
  std::string openMode = "";                      // the side panel that is open from the start
  std::function<void()> destroyHandler = {};      // the window has closed
};

// One hero in full: figure, name, level, power and stars, the six slots of its rank, and four side panels:
// "att" attributes, "card" the card, "skill" the skills, "equip" what later ranks wear. Everything that
// belongs to the hero shown is one page, which is built anew when the player turns to the next hero.
//
//     openHeroDetail({.hero = hero, .list = heroes, .index = 2, .openMode = "card"});
class HeroDetail : public PopWindow {
 public:
  explicit HeroDetail(HeroDetailInfo info);

  const HeroPtr& hero() const { return info.hero; }
  bool isReadOnly() const { return info.owner.has_value(); }
  const std::string& openMode() const { return info.openMode; }

  // The page, and the body on it, which gives way when a side panel comes out.
  const std::shared_ptr<Layer>& page() const { return pageLayer; }
  const std::shared_ptr<Layer>& body() const { return bodyLayer; }

  // For functions that may run after the window has closed.
  std::weak_ptr<const void> lifetimeWatch() const { return lifetime.watch(); }
  template <typename Function>
  auto guard(Function function) const {
    return lifetime.guard(std::move(function));
  }

  // For what raises the hero.
  // Writes the power anew and lets it grow for a moment, when it has changed.
  void popPower();
  void playHeroCheer(bool hasEffect = false);
  // Shows what the hero has gained since the last time.
  void showAttributeGains();
  // What the hero wears in the slot is new.
  void showWorn(int slot) { raise.showWorn(slot); }

 private:
  void createWindow(bool fromTurn);
  void createBody();
  void followHero();
  void refreshInformation();
  void refreshgsLabel();
  void createHeroName();
  void createHeroStars(int stars);
  void createTabs();
  void createArrows();
  void createOwnerBadge();
  void createFigure();
  void registerControls();

  void clickTab(const std::string& mode, const char* reported);
  void setOpenMode(const std::string& mode, bool skipAnim, bool fromTurn);
  void openPanel(bool skipAnim, bool fromTurn);
  void closePanel();
  void turnPage(int step);
  void changeFca(const std::string& name = "");

  HeroDetailInfo info;
  std::shared_ptr<Layer> pageLayer, bodyLayer;
  NodePtr informationBoard, nameNode, starRow;
  std::shared_ptr<Label> powerLabel;
  int pregs = 0;       // the power that the board shows
  int shownStars = 0;  // 0 on a new page
  readhero::AttributeInfo attInfo;
  std::vector<std::weak_ptr<Node>> gainLabels;
  std::unique_ptr<HeroFigure> figure;
  HeroRaise raise{*this};
  // Those that exist, by mode: the open one, and one that still slides away.
  std::map<std::string, std::weak_ptr<SidePanel>> panels;
};

// Opens the window over the current screen.
std::shared_ptr<HeroDetail> openHeroDetail(HeroDetailInfo info);

}  // namespace qv::ui
