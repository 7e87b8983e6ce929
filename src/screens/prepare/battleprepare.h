#pragma once

#include <cmath>
#include <memory>
#include <optional>

#include "net/request.h"
#include "screens/prepare/herogrid.h"
#include "screens/prepare/occasion.h"
#include "screens/prepare/pickguide.h"
#include "screens/prepare/teambar.h"
#include "ui/basescene.h"

namespace qv::ui {

// The last screen before every fight: the player picks up to five heroes, one of whom may be hired from the
// guild. It opens with the team that he used last. Whoever defends an arena place or a treasure is chosen
// here, too.
class BattlePrepare : public BaseScene {
 public:
  explicit BattlePrepare(std::shared_ptr<const Occasion> occasion);

 private:
  const Terms& terms() const { return occasion->terms; }

  void addLayout();
  void addTabs();
  void asyncCreateList();
  void followHeroes(const std::array<std::vector<HeroPtr>, heroLists>& lists);
  void makeNewIcons();
  void loadTeam();
  readhero::HeroIconPtr makeIcon(const HeroPtr& hero, bool inTeam) const;

  // Lists.
  void doChangeList(HeroList list);
  void refreshTitle();
  void clickHero(const HeroPtr& hero);

  // The team.
  void addTeamMember(const HeroPtr& hero);
  void destroyTeamMember(int tid);
  bool touchTeam(const Touch& touch);
  void showMember();
  void refreshgs();

  // Hired heroes; in `hiring.cpp`.
  void listenToHires();
  void onMercenaryList();
  bool mustPay() const;
  void payHire();
  void sendHire(const Hero& hero);

  // Going on.
  void clickGo();
  // The server has been asked for the hire or the fight. Until it answers, the team stays as it is, and so
  // does the player: the fight would begin without him.
  bool teamStands() const { return isStarting || isPaying(); }
  void setOut();
  void sendStart();
  void countDown(double dt);
  int shownSeconds() const { return static_cast<int>(std::ceil(secondsLeft)); }

  const std::shared_ptr<const Occasion> occasion;
  NodePtr content;  // 800 wide, in the middle of the screen
  Lineup lineup;
  std::unique_ptr<HeroGrid> grid;
  std::unique_ptr<TeamBar> team;
  PickGuide guide;
  std::optional<size_t> pressedPlace;
  bool isStarting = false;  // the server has been asked for the fight

  bool askedForHires = false;
  HeroPtr paidHire;  // on this screen

  double secondsLeft = 0;  // where there is a time for it
};

}  // namespace qv::ui
