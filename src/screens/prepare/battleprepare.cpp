/*
 * Runs the screen where a team is chosen before a battle. The constructor lays out the parts, then
 * hero icons are made bit by bit, and asyncCreateList() follows when they are done: it puts in the
 * first team and begins to follow the player's heroes. A tap on a hero goes through clickHero() to
 * addTeamMember() or destroyTeamMember(), and these change the lineup, the team bar and the mark
 * in the grid together. A place in the lineup and one in the bar mean the same hero, so both must
 * change in step.
 */
#include "screens/prepare/battleprepare.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "core/writing.h"
#include "player/account.h"
#include "screens/choosers/recallhero.h"
#include "screens/prepare/candidates.h"
#include "tables/units.h"
#include "ui/dialog.h"
#include "ui/followplayer.h"
#include "ui/guide.h"
#include "ui/layout/readnode.h"
#include "ui/report.h"
#include "ui/toast.h"
#include "view/geometry.h"
#include "view/look.h"
#include "view/placement.h"
#include "view/sound.h"

namespace qv::ui {

namespace {

struct Tab {
  HeroList list;
  const char* text;
};
constexpr Tab tabs[] = {{HeroList::all, "BATTLEPREPARE.WHOLE"},
                        {HeroList::front, "UNIT.FRONT_ROW"},
                        {HeroList::middle, "UNIT.MIDDLE_ROW"},
                        {HeroList::back, "UNIT.REAR_ROW"},
                        {HeroList::mercenary, "BATTLEPREPARE.MERCENARY"}};
// Tabs go down from here by 58: 418, 360, 302 and so on.
constexpr Point firstTab{676, 418};
constexpr double tabGap = 58;

std::string tabName(HeroList list) {
  return "tab" + std::to_string(static_cast<int>(list));
}

}  // namespace

// Inside the constructor `occasion` is the parameter, which is empty after the move, so the body
// must not read it; the functions it calls see the member.
BattlePrepare::BattlePrepare(std::shared_ptr<const Occasion> occasion)
    : BaseScene("battlePrepare"),
      occasion(std::move(occasion)),
      content(make<Node>()),
      secondsLeft(terms().seconds.value_or(0)) {
  addPicture(mainLayer, art + "bg.jpg", {400, 240}, -1);
  mainLayer->addChild(content);
  addLayout();
  addTabs();
  grid = std::make_unique<HeroGrid>(
      content, heroListsOf(terms()), [this](const HeroPtr& hero) { return makeIcon(hero, false); },
      [this](const HeroPtr& hero) { clickHero(hero); });
  team = std::make_unique<TeamBar>(content);
  refreshTitle();
  btRegisterHandler({.key = "heroes"}, [this](const Touch& touch, bool) {
    grid->touch(touch);
    return true;
  });
  btRegisterHandler({.key = "team", .priority = -1},
                    [this](const Touch& touch, bool) { return touchTeam(touch); });
  // makeMore() is called until it answers true, which can spread the making of icons over several
  // updates; the rest waits for it.
  updateUntil(
      "asyncCreateList", [this](double) { return grid->makeMore(); }, [this] { asyncCreateList(); });
  if (terms().seconds) registerUpdateHandler("countdown", [this](double dt) { countDown(dt); });
  listenToHires();
}

void BattlePrepare::addLayout() {
  NodeReader reader(content, &ui);
  reader.addNode(nodeList("prepare", "battleprepare"));
  reader.addNode(nodeList("prepare", terms().button));
  keepInWindow(ui["back"]);
  for (const char* name : {"gs_board", "gs_title", "gs", "go"}) {
    // The designed position is kept by value, so each change of the edges starts from it: with
    // place.x 760 and a right edge of 800 the button stands at 740, with an edge of 900 at 760
    // again.
    keepAtEdges(ui[name], [place = ui[name]->position()](const DisplayVertex& edges) {
      constexpr double half = 60;  // of the button
      return Point{std::min(place.x, edges.right - half), place.y};
    });
  }
  leaveBy({"back", -2}, [this] {
    report("battleprepare", "clickBack");
    if (!teamStands()) leaveScene(*this);
  });
  onTap({"go", -2}, [this] { clickGo(); });
}

void BattlePrepare::addTabs() {
  Point place = firstTab;
  for (const Tab& tab : tabs) {
    // Skipped before the place moves on, so no gap is left.
    if (tab.list == HeroList::mercenary && !hasMercenaryTab(terms())) continue;
    const std::string name = tabName(tab.list);
    auto button = addPicture(content, art + "classbtn.png", place, 1);
    auto chosen = addPicture(button, art + "classbtnselected.png", getCenterPos(button));
    chosen->setVisible(tab.list == HeroList::all);
    auto label = createLabelWithFontInfo(T(LSTR(tab.text)), "ui_normal_button");
    label->setPosition(getCenterPos(button));
    fitCaption(label, button->contentSize().width);
    button->addChild(label, 1);
    ui.set(name, NodePtr(button));
    ui.set(name + "_press", NodePtr(chosen));
    // The extra check refuses a tap on the tab whose list is already shown. It reads the grid at
    // the time of the tap, as the grid does not exist yet here.
    onTap({name, -2}, [this, list = tab.list] { doChangeList(list); },
          {.button = button,
           .press = chosen,
           .clickInterval = std::nullopt,
           .extraCheckHandler = [this, list = tab.list](Point) { return grid->shown() != list; }});
    place.y -= tabGap;
  }
}

// --- icons ---

void BattlePrepare::asyncCreateList() {
  if (hasMercenaryTab(terms())) {
    teach("firstMercenary", {.node = ui[tabName(HeroList::mercenary)], .container = content});
  }
  // A team that the player has begun meanwhile is kept. The first team must be in before the guide
  // receives the lineup below.
  if (lineup.empty()) loadTeam();
  followPlayer(
      content, [this] { return heroListsOf(terms()); }, [this](const auto& lists) { followHeroes(lists); });
  followPlayer(content, [this] { refreshgs(); });
  guide.listShown(*grid, lineup, content, ui["go"]);
}

// The hired ones come with answers of their own.
void BattlePrepare::followHeroes(const std::array<std::vector<HeroPtr>, heroLists>& lists) {
  for (const HeroList list : {HeroList::all, HeroList::front, HeroList::middle, HeroList::back})
    grid->setList(list, lists[static_cast<size_t>(list)]);
  makeNewIcons();
}

void BattlePrepare::makeNewIcons() {
  updateUntil("makeNewIcons", [this](double) { return grid->makeMore(); });
}

void BattlePrepare::loadTeam() {
  for (const HeroPtr& hero : occasion->firstTeam()) {
    // The first team obeys the same rules as a tap: a hero too many, a second one of the same name
    // or a second hired one is left out.
    if (lineup.check(hero) != Lineup::Refusal::none) continue;
    lineup.append(hero);
    team->put(makeIcon(hero, true));
    if (const auto icon = grid->iconOf(hero)) icon->showSelectTag();
  }
  refreshgs();
}

readhero::HeroIconPtr BattlePrepare::makeIcon(const HeroPtr& hero, bool inTeam) const {
  if (!hero->mercenaryData) return readhero::createIconByHero(hero, occasion->iconOptions());
  const MercenaryData& offer = *hero->mercenaryData;
  readhero::IconInfo icon{
      .id = hero->tid(), .rank = hero->rank(), .level = hero->level(), .stars = hero->stars()};
  // In the team the offer's name and price are left away.
  icon.mercenary = inTeam ? readhero::MercenaryMark{}
                          : readhero::MercenaryMark{offer.name, offer.cost, offer.uid, offer.sort};
  if (const auto carried = woundsOf(*hero, terms().wounds)) {
    // A missing share means the whole for the first and zero for the second.
    icon.hp = carried->hp_perc.value_or(battle::wholeShare);
    icon.mp = carried->mp_perc.value_or(0);
  }
  return readhero::createIcon(icon);
}

// --- lists ---

void BattlePrepare::doChangeList(HeroList list) {
  report("battleprepare", "clickChangeList");
  guide.leaveNewHero();
  for (const Tab& tab : tabs) {
    if (const NodePtr chosen = ui[tabName(tab.list) + "_press"]) chosen->setVisible(tab.list == list);
  }
  grid->show(list, occasion->listTitle(list, shownSeconds()));
  if (list == HeroList::mercenary) {
    onMercenaryList();
    if (getGuildId(player) != 0) endTeach("firstMercenary");
  } else {
    guide.listShown(*grid, lineup, content, ui["go"]);
  }
}

void BattlePrepare::refreshTitle() {
  grid->setTitle(occasion->listTitle(grid->shown(), shownSeconds()));
}

void BattlePrepare::clickHero(const HeroPtr& hero) {
  if (teamStands()) return;
  const PickAnswer answer = checkCondition(*occasion, *hero);
  if (answer.kind == PickAnswer::Kind::askToRecall) {
    return askToRecall(hero->tid());
  }
  if (answer.kind == PickAnswer::Kind::refuse) return showToast(answer.text);
  if (!hero->mercenaryData) {
    // Must come before the search below, whose place counts within the list then shown.
    if (guide.needsAllHeroes() && grid->shown() != HeroList::all) doChangeList(HeroList::all);
    const std::vector<HeroPtr>& heroes = grid->heroes(grid->shown());
    const auto place = std::find(heroes.begin(), heroes.end(), hero) - heroes.begin();
    guide.clicked(*grid, static_cast<size_t>(place), hero->tid(), content, ui["go"]);
  }
  const readhero::HeroIconPtr icon = grid->iconOf(hero);
  // The mark on the icon decides between adding and removing; a hero without an icon is taken as
  // not chosen.
  if (!icon || !icon->isSelected()) return addTeamMember(hero);
  report("battleprepare", "clickHeadRemoveHero");
  destroyTeamMember(hero->tid());
}

// --- the team ---

void BattlePrepare::addTeamMember(const HeroPtr& hero) {
  // Still flying out of the bar; a tap in that time is ignored, or the hero would be there twice.
  if (team->isLeaving(hero->tid())) return;
  switch (lineup.check(hero)) {
    case Lineup::Refusal::full:
      report("battleprepare", "clickAddHeroTeamFilled");
      return team->flashAll();
    case Lineup::Refusal::sameName:
      return showToast(T(LSTR("BATTLEPREPARE.HEROES_OF_THE_SAME_NAME_CAN_NOT_BE_USED_IN_ONE_FIGHT")));
    case Lineup::Refusal::onlyOneHired:
      return showToast(T(LSTR("BATTLEPREPARE.ONLY_ONE_HERO_CAN_BE_HIRED_IN_EACH_FIGHT")));
    case Lineup::Refusal::none:
      break;
  }
  report("battleprepare", "clickAddHero", Value::record({{"hid", hero->tid()}}));
  const auto profile = unitProfile(hero->tid());
  const bool speaks = profile && !profile->voiceReady.empty();
  // Heroes without a voice, or without a profile, get the common sound.
  playEffect(speaks ? profile->voiceReady : sound("prepare", "selectHero"));
  // The lineup decides the place, which need not be the last; the icon flies to the same one.
  const size_t place = lineup.insert(hero);
  if (lineup.members().size() == Lineup::most) guide.leaveNewHero();
  team->flyIn(makeIcon(hero, true), place, grid->placeOf(hero, content));
  if (const auto icon = grid->iconOf(hero)) icon->showSelectTag();
  refreshgs();
}

void BattlePrepare::destroyTeamMember(int tid) {
  const std::optional<size_t> place = lineup.placeOf(tid);
  if (!place) return;
  // Copied before the removal, as the member it belongs to is gone afterwards.
  const HeroPtr hero = lineup.members()[*place].hero;
  lineup.remove(tid);
  if (const auto icon = grid->iconOf(hero)) icon->deleteSelectTag();
  team->flyOut(*place, grid->placeOf(hero, content));
  refreshgs();
}

bool BattlePrepare::touchTeam(const Touch& touch) {
  if (touch.phase == TouchPhase::Began) {
    pressedPlace = team->placeAt(touch.point);
    if (!pressedPlace) return false;
    team->icon(*pressedPlace)->setScale(0.95);
    // Time adds up while the finger stays down; past holdTime the card appears. Letting go earlier
    // removes this handler.
    updateUntil(
        "holdMember", [held = 0.0](double dt) mutable { return (held += dt) > HeroGrid::holdTime; },
        [this] { showMember(); });
    return true;
  }
  // Moves change nothing and leave the hold running.
  if (touch.phase == TouchPhase::Moved || !pressedPlace) return false;
  removeUpdateHandler("holdMember");
  // Read before the card is hidden, or a long press would also remove the hero.
  const bool wasTold = grid->showsCard();
  grid->hideCard();
  const size_t place = *std::exchange(pressedPlace, std::nullopt);
  // The team can have become smaller during the press.
  if (place >= lineup.members().size()) return false;
  // Before the checks below, so the icon gets its size back even when nothing is removed.
  team->icon(place)->setScale(1);
  if (teamStands()) return false;
  // A cancelled touch, one that ended on another place and one that showed the card remove
  // nothing.
  if (!wasTold && touch.phase == TouchPhase::Ended && team->placeAt(touch.point) == place) {
    report("battleprepare", "clickTeamRemoveHero");
    destroyTeamMember(lineup.members()[place].tid());
  }
  return false;
}

void BattlePrepare::showMember() {
  if (!pressedPlace || *pressedPlace >= lineup.members().size()) return;
  grid->showCard(lineup.members()[*pressedPlace].hero, team->icon(*pressedPlace));
}

void BattlePrepare::refreshgs() {
  setString(ui.get<Label>("gs"), formatNumWithComma(lineup.gs()));
}

}  // namespace qv::ui
