/*
 * Shows the roster as a scrolling list, two cells to a row, and leads a tap to the hero window,
 * the stone window or a paid summon. When the player's data changes, followHeroes refreshes the
 * cells and, if the list itself differs, places them anew and has asyncLoadHeroes make those still
 * lacking. heroIcon keeps one cell per tid for all tabs, so a change of tab just hides, shows and
 * moves cells. dividerAfter is set by refreshHeroList and read by createHeroList for the height,
 * so the placing must come first.
 */
#include "screens/heroes/heropackage.h"

#include <algorithm>

#include "core/localstring.h"
#include "core/text.h"
#include "net/request.h"
#include "net/requestdata.h"
#include "screens/announce/announce.h"
#include "screens/heroes/herodetail.h"
#include "screens/heroes/splitwindow.h"
#include "screens/heroes/stonedetail.h"
#include "tables/parameter.h"
#include "tables/units.h"
#include "ui/draglist.h"
#include "ui/followplayer.h"
#include "ui/guide.h"
#include "ui/payment.h"
#include "ui/report.h"
#include "ui/textbutton.h"
#include "ui/toast.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr Rect rosterListArea{66, 28, 572, 372};
constexpr double rosterRowStep = 100, dividerRoom = 30, rosterBottomRoom = 40;
constexpr int cellsAFrame = 2;
constexpr Point firstTab{676, 350};
constexpr double tabStep = 68;
constexpr Color3 warmGold{255, 210, 90};
constexpr std::int64_t splitEnd = 0;  // server time: no such days are announced
constexpr const char* tabTexts[] = {"BATTLEPREPARE.WHOLE", "UNIT.FRONT_ROW", "UNIT.MIDDLE_ROW",
                                    "UNIT.REAR_ROW"};

}  // namespace

HeroPackage::HeroPackage() : Framework("heroPackage", {.replacesPackages = true}) {
  content = make<Node>();
  mainLayer->addChild(content);
  addPicture(content, art + "heropackage_bg.png", {352, 214});
  createTabs();
  createList();
  createSplitButton();
  registerOnEnterHandler("heroPackageEnter", [this] { isPushing = false; });
  // followHeroes reaches tabs, list and divider through refreshHeroList, so these must have been
  // built by now.
  followPlayer(content, [this] { followHeroes(); });
  asyncLoadHeroes();
}

void HeroPackage::followHeroes() {
  for (auto& [tid, cell] : heroIcon) cell->refresh();
  // A copy to compare with, since getAllList overwrites heroList in place. If nothing has changed,
  // the cells keep their places and the list its height.
  const readhero::HeroList before = heroList[all];
  getAllList();
  if (heroList[all] == before) return;
  renewHeroList();
  updateUntil("asyncLoadHeroes", [this](double) { return asyncLoadHeroes(); });
}

// --- tabs ---

void HeroPackage::createTabs() {
  std::vector<std::string> texts;
  for (const char* key : tabTexts) texts.push_back(T(LSTR(key)));
  tabs = std::make_unique<TabColumn>(*this, content, texts, TabColumn::Place{firstTab, tabStep},
                                     [this](size_t tab) {
                                       if (tab != tabs->chosen()) doChangeList(tab);
                                     });
}

void HeroPackage::doChangeList(size_t tab) {
  report("heropackage", "clickListButton");
  // The choice must be made before the list is built, which reads tabs->chosen().
  tabs->choose(tab);
  createHeroList();
}

// Heroes can be split for a time only.
void HeroPackage::createSplitButton() {
  if (player.now() > splitEnd) return;
  auto splitButton = make<Node>();
  content->addChild(splitButton, 3);
  const TextButton button =
      addTextButton(splitButton, T(LSTR("heropackage.1.10.1.001")), {676, 50}, {110, 44});
  auto stone = readequip::createIcon(parameter::universal_fragment_id, 36);
  stone->setPosition(676, 92);
  splitButton->addChild(stone);
  onTap("split", [] { openHeroSplit(); }, {.button = button.normal, .press = button.press});
}

// --- the list ---

void HeroPackage::createList() {
  DragListInfo info{.cliprect = rosterListArea};
  info.bar = ScrollBarInfo{.bglen = rosterListArea.height - 30,
                           .bgpos = {rosterListArea.x - 8, rosterListArea.y + rosterListArea.height / 2}};
  // The tid under the finger at the press, 0 for none, comes back to doClickIn. Should another
  // cell lie there by then, because the list was reordered or moved, the tap is dropped.
  info.hooks.doPressIn = [this](Point point) {
    const HeroCell* cell = cellAt(point);
    return cell ? cell->tid : 0;
  };
  info.hooks.doClickIn = [this](Point point, int tid) {
    const HeroCell* cell = cellAt(point);
    if (isPushing || !cell || cell->tid != tid) return;
    if (cell->isMissing()) {
      clickMissing(tid);
    } else {
      openOwned(*cell);
    }
  };
  list = DragList::create(info, content, 4);
  // The line is made once and stays in the list. refreshHeroList shows, hides and moves it.
  auto line = make<Node>();
  addPicture(line, art + "equip_detail_title_bg.png", {0, 0});
  auto title = addText(line, T(LSTR("HEROPACKAGE.THE_FOLLOWING_HEROES_HAVE_NOT_BEEN_SUMMONED")), {},
                       {.color = warmGold, .anchor = middleAnchor, .z = 1});
  shrinkNodeToWidth(title, rosterListArea.width - 40);
  list->addItem(line);
  divider = line;
}

void HeroPackage::getAllList() {
  heroList[all] = readhero::getAllListWithMiss(player);
  const readhero::HeroGroups rows = readhero::classifyByPos(heroList[all]);
  // The groups must come in the order of the tabs, and be no more than three: group 0 goes to
  // front, group 2 to back.
  for (size_t row = 0; row < rows.size(); ++row) heroList[front + row] = rows[row];
}

// Makes at most two cells a call and returns true once it finds fewer than two to make. Five
// lacking cells take three calls, making 2, 2 and 1; four also take three, as the last one has to
// find nothing left.
bool HeroPackage::asyncLoadHeroes() {
  int made = 0;
  // The order may have changed since the last frame.
  for (const readhero::HeroEntry& entry : heroList[all]) {
    // This puts an empty pointer into the map, which is filled at once below, because followHeroes
    // and refreshHeroList use the cells there without testing them.
    std::unique_ptr<HeroCell>& cell = heroIcon[entry.tid];
    if (cell) continue;
    cell = std::make_unique<HeroCell>(entry.tid);
    cell->node->setName("cell" + std::to_string(entry.tid));
    list->addItem(cell->node);
    if (++made == cellsAFrame) break;
  }
  refreshHeroList();
  return made < cellsAFrame;
}

// Two to a row. Those whom the player lacks follow below a line of their own.
void HeroPackage::refreshHeroList() {
  // The cells of all tabs lie in the same list, so those that the chosen tab lacks have to be
  // hidden.
  for (auto& [tid, cell] : heroIcon) cell->node->setVisible(false);
  divider->setVisible(false);
  dividerAfter = 0;
  const double top = rosterListArea.y + rosterListArea.height;
  const readhero::HeroList& entries = heroList[tabs->chosen()];
  int place = 0;
  double lowered = 0;
  for (size_t i = 0; i < entries.size(); ++i, ++place) {
    // The first missing hero after an owned one starts a new row below the line. With five owned
    // heroes, i and place are 5 and place becomes 6: the line stands at 400 - 300 - 15 = 85, and
    // the first missing cell at 400 - 350 - 30 = 20. A tab with heroes of one kind alone gets no
    // line, and dividerAfter stays 0.
    if (dividerAfter == 0 && i > 0 && !entries[i].hero && entries[i - 1].hero) {
      dividerAfter = static_cast<int>(i);
      place += place % 2;
      divider->setVisible(true);
      divider->setPosition(rosterListArea.x + rosterListArea.width / 2,
                           top - rosterRowStep * (place / 2) - dividerRoom / 2);
      lowered = dividerRoom;
    }
    auto found = heroIcon.find(entries[i].tid);
    // A cell not made yet keeps its place free, so the others need not move when it comes.
    if (found == heroIcon.end()) continue;
    HeroCell& cell = *found->second;
    cell.node->setVisible(true);
    cell.node->setPosition(rosterListArea.x + rosterListArea.width * (place % 2 == 0 ? 0.25 : 0.75),
                           top - rosterRowStep * (place / 2 + 0.5) - lowered);
    // The first hero who fits is kept through later refreshes, so the lesson does not jump from
    // cell to cell while more are being made.
    if (equipTutorialID == 0 && cell.canWearMore() && !checkTeachDone("gotoHeroDetailToEquip")) {
      equipTutorialID = cell.tid;
      teachAt("gotoHeroDetailToEquip", cell);
    }
    if (cell.tid == 1) teachAt("SUclickHero", cell);
    if (summonTutorialID == 0 && cell.isMissing() && readhero::canPaySummon(player, cell.tid)) {
      summonTutorialID = cell.tid;
      teachAt("SHclickHero", cell);
    }
  }
}

// The list goes to him once, and is the player's from then on.
void HeroPackage::teachAt(const char* step, const HeroCell& cell) {
  // isLessonShown is set only when teach has succeeded, since || skips the exchange otherwise.
  // After that, further lessons no longer move the list.
  if (!teach(step, {.node = cell.node, .container = content}) || std::exchange(isLessonShown, true)) return;
  // Scrolls so far that the cell stands in the second visible row. A cell in the fifth row without
  // a divider has y = -50, which gives 250 + 50 = 300; one in the first row gives -100, which is
  // clamped to 0.
  const double below =
      rosterListArea.y + rosterListArea.height - 1.5 * rosterRowStep - cell.node->position().y;
  list->setListPos({list->getListPos().x, std::clamp(below, 0.0, list->endPosition().y)});
}

void HeroPackage::createHeroList() {
  refreshHeroList();
  // An odd number of owned heroes leaves a gap before the divider, which counts as a place. Five
  // owned and four missing make 10 places, so 5 rows and a height of 540. The divider's own 30
  // fits into rosterBottomRoom.
  const int places = static_cast<int>(heroList[tabs->chosen()].size()) + dividerAfter % 2;
  list->initListHeight(rosterRowStep * ((places + 1) / 2) + rosterBottomRoom);
}

// A hero who changes sides may make the list a row longer, or shorter.
void HeroPackage::renewHeroList() {
  // The place is read before the height changes and then clamped to the new end, which a shorter
  // list may have moved.
  const Point place = list->getListPos();
  createHeroList();
  list->setListPos({place.x, std::clamp(place.y, 0.0, list->endPosition().y)});
}

HeroCell* HeroPackage::cellAt(Point point) {
  // Goes by the chosen tab's entries and not by heroIcon, where hidden cells still have the places
  // they had in another tab.
  for (const readhero::HeroEntry& entry : heroList[tabs->chosen()]) {
    auto found = heroIcon.find(entry.tid);
    if (found != heroIcon.end() && containsPoint(found->second->node, point)) return found->second.get();
  }
  return nullptr;
}

// --- a hero of one's own ---

void HeroPackage::openOwned(const HeroCell& cell) {
  report("heropackage", "clickHeroOwned");
  if (cell.tid == equipTutorialID) {
    reportTeach("gotoHeroDetailToEquip");
    endTeach("gotoHeroDetailToEquip");
  }
  endTeach("SUclickHero");
  HeroDetailInfo info{.hero = player.getHero(cell.tid), .openMode = "card"};
  for (const readhero::HeroEntry& entry : heroList[tabs->chosen()]) {
    if (!entry.hero) continue;
    // The index counts owned heroes alone, as the missing ones are skipped: the size of the list
    // before he is added is his place in it.
    if (entry.tid == cell.tid) info.index = info.list.size();
    info.list.push_back(entry.hero);
  }
  info.destroyHandler = lifetime.guard([this] { onDetailClosed(); });
  // Set before the window opens, so that a second tap cannot open another one. It is cleared when
  // the window closes or the roster is entered again.
  isPushing = true;
  openHeroDetail(std::move(info));
}

void HeroPackage::onDetailClosed() {
  isPushing = false;
  for (const char* step : {"gotoHeroDetailToEquip", "SUclickHero"}) resumeTeach(step);
  // Must be 0 before renewHeroList, which then picks anew the hero for the lesson; the one from
  // before may have nothing left to put on.
  equipTutorialID = 0;
  renewHeroList();
  teach("backToStageSelect", {.node = backButton(), .container = content});
}

// --- a hero to be won ---

void HeroPackage::clickMissing(int tid) {
  if (tid == summonTutorialID) endTeach("SHclickHero");
  if (!readhero::checkStoneEnough(player, tid)) return openStoneDetail(tid);
  // There is no price once the player has the hero, so he is not summoned a second time.
  const auto price = [tid]() -> std::optional<int> {
    if (player.getHero(tid)) return std::nullopt;
    return readhero::getSummonCost(tid);
  };
  const auto question = [tid](int cost) {
    return T(LSTR("HEROPACKAGE.SUMMON_HERO_TAKES_D_GOLD_COINS_CONFIRM_TO_CALL"), unitName(tid), cost);
  };
  askToPay({.price = price,
            .question = question,
            .pay = lifetime.guard([this, tid](int cost) { doSummon(tid, cost); }),
            .coin = "gold"});
}

void HeroPackage::doSummon(int tid, int cost) {
  // The player may have left the roster before the answer comes.
  const std::function<void()> shown =
      lifetime.guard([tid] { announce(announcement::PopHeroCard{.id = tid}); });
  // A summon goes out as the same hero_evolve message that HeroRaise::sendEvolve uses for a star.
  // Evolve carries the stones and the gold that it takes.
  Message message = upmsg("hero_evolve");
  message["_heroid"] = tid;
  send(std::move(message), "hero_evolve",
       {.data = Evolve{tid, readhero::getStoneid(tid), readhero::getStoneNeed(player, tid).value_or(0), cost},
        .handler =
            [shown](const Reply& reply) {
              if (!reply.success) {
                report("heropackage", "summonFailed");
                return showToast(T(LSTR("HEROPACKAGELSR.SUMMON_FAILED")));
              }
              report("heropackage", "summonSuccess");
              endLesson("SHclickHero");
              shown();
            },
        .pays = true});
}

}  // namespace qv::ui
