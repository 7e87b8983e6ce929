/*
 * Leads the player from choosing a hero to the final question and then hands the split to
 * HeroSplit. setSplitHero fills hid, setSplitStone fills hasChosen and selectStone, and
 * firstConfirm goes no further until both steps are done. Going back a step clears what depends on
 * it: setSplitHero starts with resetHero, which in turn calls resetSplitDetail. HeroSplit supplies
 * the heroes that qualify, what comes back and the result, and a success returns the window to its
 * empty state.
 */
#include "screens/heroes/splitwindow.h"

#include "core/localstring.h"
#include "core/text.h"
#include "core/writing.h"
#include "player/readhero.h"
#include "tables/units.h"
#include "ui/confirmdialog.h"
#include "ui/dialog.h"
#include "ui/draglist.h"
#include "ui/explainwindow.h"
#include "ui/followplayer.h"
#include "ui/layout/readnode.h"
#include "ui/toast.h"
#include "ui/widget/heroicon.h"
#include "ui/widget/itemicon.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr Point heroPlace{166, 330}, splitNamePlace{166, 388}, stone_icon_pos{166, 186};
constexpr Rect splitListArea{262, 92, 436, 118};
// The first column stands 38 inside the list area, so the sixth is at 38 + 5 * 70 = 388 of its 436
// width. A seventh would be at 458, outside it.
constexpr int columns = 6;
constexpr double cellStep = 70, cellLength = 58;

// As he is now, and as he was on his first day.
NodePtr heroBefore(int hero, double length) {
  return readhero::createIconByID(hero, {.len = length, .state = "idle"});
}
// Rank and level drop to 1 and the stars to the initial number in the unit profile, or to one star
// if the hero has no profile.
NodePtr heroAfter(int hero, double length) {
  auto profile = unitProfile(hero);
  return readhero::createIcon(
      {.id = hero, .rank = 1, .level = 1, .stars = profile ? profile->initialStars : 1, .length = length});
}

class SplitExplanation : public ExplainWindow {
 public:
  SplitExplanation() {
    for (const char* line :
         {"explain.1.10.1.001", "explain.1.10.1.002", "explain.1.10.1.003", "explain.1.10.1.004"}) {
      addLine(T(LSTR(line)), cream, 16, 3);
    }
  }
};

}  // namespace

void openHeroSplit() {
  openWindow<SplitWindow>();
}

SplitWindow::SplitWindow() : PopWindow("herosplitwindow", {.z = 200, .zooms = false}) {
  // This has to come first: resetHero and the tap handlers look up their parts by name in ui,
  // which is filled here.
  editorui(nodeList("herosplit", "window"), ui, container);
  resetHero();
  leaveBy("close_button", [this] { destroy({}, true); });
  onTap("explain_button", [] { openWindow<SplitExplanation>(); });
  // Both looks of a button get the same handler, so it does not matter which one
  // refreshSelectButton shows at the moment.
  for (const char* button : {"select_hero_button", "select_hero_button_light"}) {
    onTap(button, [this] { doSelectHero(); });
  }
  for (const char* button : {"select_stone_button", "select_stone_button_light"}) {
    onTap(button, [this] { doSelectStone(); });
  }
  onTap("split_button", [this] { firstConfirm(); });
}

// The plain look means that the step is done, the light one that it is still open. Button and
// label are separate parts, so each pass of the loop switches one of the two. It only reads hid
// and hasChosen, so it must run after they change.
void SplitWindow::refreshSelectButton() {
  for (const char* part : {"", "_label"}) {
    ui[std::string("select_hero_button") + part]->setVisible(hid != 0);
    ui[std::string("select_hero_button_light") + part]->setVisible(hid == 0);
    ui[std::string("select_stone_button") + part]->setVisible(hasChosen);
    ui[std::string("select_stone_button_light") + part]->setVisible(!hasChosen);
  }
  ui["select_stone_button_container"]->setVisible(hid != 0);
}

// --- the hero ---

void SplitWindow::doSelectHero() {
  if (split.getSplitableHeroes().empty()) return showToast(T(LSTR("window.1.10.1.005")));
  openWindow<HeroChooser>(HeroChoice{.heroList = split.getSplitableHeroes(),
                                     .withState = true,
                                     .canSplit = [this](int hero) { return split.canSplit(hero); },
                                     .callback = lifetime.guard([this](int hero) { setSplitHero(hero); }),
                                     .explain = T(LSTR("window.1.10.1.006"))});
}

// resetHero sets hid to 0 and puts up the empty icon, so the new hero can be stored only after it,
// and that icon is taken down again at once. Choosing the same hero again therefore drops the
// chosen stone too.
void SplitWindow::setSplitHero(int hero) {
  resetHero();
  hid = hero;
  heroContainer->removeFromParent();
  heroContainer = make<Node>();
  ui["frame_layer"]->addChild(heroContainer, 3);
  auto icon = heroBefore(hero, 80);
  icon->setPosition(heroPlace);
  heroContainer->addChild(icon);
  auto nameplate = make<Node>();
  nameplate->setPosition(splitNamePlace);
  heroContainer->addChild(nameplate);
  // The closure holds a plain pointer and so does not keep the name plate alive. It clears the
  // plate before adding the name, so it can run repeatedly.
  const auto showName = [nameplate = nameplate.get(), hero] {
    nameplate->removeAllChildren();
    auto name = readhero::createHeroName(hero);
    name->setAnchor(0.5, 0.5);
    shrinkNodeToWidth(name, 150);
    nameplate->addChild(name);
  };
  // The watched value is the rank, with 0 for a hero the player does not own, so that the name can
  // be redrawn when it changes.
  followPlayer(
      nameplate,
      [hero] {
        const HeroPtr own = player.getHero(hero);
        return own ? own->rank() : 0;
      },
      showName);
  onTap("hero_icon", [this] { doSelectHero(); }, {.button = icon});
  ui["convert_arrow"]->setVisible(true);
  // Marks the place of the stone until one is chosen. setSplitStone then draws the real icon at
  // the same point, in a node at 4 above this one at 3, without removing it.
  stoneIcon = readequip::getUnknownHeroStone();
  stoneIcon->setPosition(stone_icon_pos);
  ui["frame_layer"]->addChild(stoneIcon, 3);
  onTap("stone_icon", [this] { doSelectStone(); }, {.button = stoneIcon});
  refreshSelectButton();
}

void SplitWindow::resetHero() {
  resetSplitDetail();
  hid = 0;
  // In the constructor both nodes are still null, hence the check.
  for (const NodePtr& node : {heroContainer, stoneIcon}) {
    if (node) node->removeFromParent();
  }
  stoneIcon = nullptr;
  heroContainer = readhero::createIcon({.length = 80});
  heroContainer->setPosition(heroPlace);
  ui["frame_layer"]->addChild(heroContainer, 3);
  // The tap is registered anew because the icon it belongs to has just been replaced.
  onTap("hero_icon", [this] { doSelectHero(); }, {.button = heroContainer});
  ui["convert_arrow"]->setVisible(false);
  refreshSelectButton();
}

// --- the stone, and what comes back ---

void SplitWindow::doSelectStone() {
  if (hid == 0) return;
  // The answer counts only while the same hero is chosen, and opens one chooser.
  split.getSplitReturn(hid, [this, asked = hid](const HeroSplit::Return& back) {
    if (asked != hid || getPopWindow("heroselect")) return;
    // A hero with no stones to choose from can still be split: the empty choice sets hasChosen and
    // leaves selectStone empty.
    if (back.stones.empty()) {
      showToast(T(LSTR("window.1.10.1.007")));
      return setSplitStone(std::nullopt, back);
    }
    openWindow<ItemChooser>(ItemChoice{.itemList = back.stones,
                                       .callback = lifetime.guard([this, asked, back](ItemAmount stone) {
                                         // Time passes while the chooser is open, so the hero is
                                         // compared once more. If hero 12 was asked about and 15
                                         // is chosen by now, the stone is ignored.
                                         if (asked == hid) setSplitStone(stone, back);
                                       }),
                                       .explain = T(LSTR("window.1.10.1.008"))});
  });
}

// Does not touch the select buttons; both callers end with refreshSelectButton, once their own
// fields are set.
void SplitWindow::resetSplitDetail() {
  ui["detail_container"]->setVisible(false);
  if (detail) detail->removeFromParent();
  if (card) card->removeFromParent();
  detail = card = nullptr;
  hasChosen = false;
  selectStone.reset();
}

void SplitWindow::setSplitStone(std::optional<ItemAmount> stone, const HeroSplit::Return& back) {
  if (hid == 0) return showToast(T(LSTR("window.1.10.1.009")));
  // The fields are written after this call, which clears them, and before addAfter, which reads
  // selectStone.
  resetSplitDetail();
  hasChosen = true;
  selectStone = stone;
  ui["detail_container"]->setVisible(true);
  detail = make<Node>();
  ui["frame_layer"]->addChild(detail, 4);
  if (stone) {
    auto icon = readequip::createIconWithAmount(stone->id, 72, stone->amount);
    icon->setPosition(stone_icon_pos);
    detail->addChild(icon);
  }
  addBefore();
  addAfter(back);
  refreshSelectButton();
}

void SplitWindow::addBefore() {
  auto hero = heroBefore(hid, cellLength);
  hero->setPosition(310, 328);
  detail->addChild(hero);
  const int own = readhero::getStoneid(hid);
  // With no stones held the second cell is left out rather than shown with a zero.
  if (const int held = player.getEquipAmount(own); held > 0) {
    auto stones = readequip::createIconWithAmount(own, cellLength, held);
    stones->setPosition(310 + cellStep, 328);
    detail->addChild(stones);
  }
}

void SplitWindow::addAfter(const HeroSplit::Return& back) {
  addPicture(detail, "UI/alpha/HVGA/goldicon_small.png", {450, 256});
  addText(detail, "x" + formatNumWithComma(back.gold), {470, 256}, {.color = cream});
  auto points = addText(detail, T(LSTR("window.1.10.1.010")), {545, 256}, {.color = cream});
  shrinkNodeToWidth(points, 100);
  addText(detail, "x" + formatNumWithComma(back.skillPoint), {650, 256}, {.color = cream});

  // The first cell is the hero.
  std::vector<ItemAmount> cells{{hid, 1}};
  // The hero, the chosen stone and the returned items share one vector, so that one index serves
  // both cells and icons. The amount of 1 in the hero's entry is not drawn.
  if (selectStone) cells.push_back(*selectStone);
  cells.insert(cells.end(), back.items.begin(), back.items.end());
  DragListInfo info{.cliprect = splitListArea};
  info.noshade = true;
  info.bar = ScrollBarInfo{.bglen = splitListArea.height,
                           .bgpos = {splitListArea.x - 4, splitListArea.y + splitListArea.height / 2}};
  // The press hook is set before any icon exists. It shares this vector and so sees the icons that
  // the loop below adds.
  auto icons = std::make_shared<std::vector<NodePtr>>();
  info.hooks.doPressIn = [this, icons, cells](Point point) {
    for (size_t i = 0; i < icons->size(); ++i) {
      if (!containsPoint((*icons)[i], point)) continue;
      card = readequip::getDetailCard(cells[i].id);
      // Without a card the press counts as a miss. A hit returns the index plus one, because 0
      // means that nothing was hit.
      if (!card) return 0;
      const NodePtr& icon = (*icons)[i];
      // Icon and card have different parents, so the position goes through world coordinates,
      // which also accounts for how far the list is scrolled.
      card->setPosition(container->convertToNode(icon->convertToWorld(getCenterPos(icon))) + Point{0, 40});
      container->addChild(card, 30);
      keepOnScreen(card);
      return static_cast<int>(i) + 1;
    }
    return 0;
  };
  info.hooks.cancelPressIn = [this](Point, int) {
    if (card) card->removeFromParent();
    card = nullptr;
  };
  list = DragList::create(info, detail, 2);
  for (size_t i = 0; i < cells.size(); ++i) {
    NodePtr icon = i == 0
                       ? heroAfter(hid, cellLength)
                       : NodePtr(readequip::createIconWithAmount(cells[i].id, cellLength, cells[i].amount));
    // Cell 7 is in column 1 of row 1: x = 262 + 38 + 70 = 370 and y = 92 + 118 - 34 - 70 = 106.
    list->addItem(icon, Point{splitListArea.x + 38 + cellStep * (i % columns),
                              splitListArea.y + splitListArea.height - 34 - cellStep * (i / columns)});
    icons->push_back(icon);
  }
  // Rounds up to whole rows: 8 cells give (8 + 5) / 6 = 2 rows and a height of 140, more than the
  // 118 of the visible area.
  list->initListHeight(cellStep * ((cells.size() + columns - 1) / columns));
}

// --- splitting ---

void SplitWindow::firstConfirm() {
  if (hid == 0) return showToast(T(LSTR("EQUIPSTRENGTHEN.PLEASE_SELECT_HERO")));
  // Tests hasChosen and not selectStone, which is also empty when there was no stone to choose.
  if (!hasChosen) return showToast(T(LSTR("window.1.10.1.002")));
  ConfirmInfo question;
  question.text = T(LSTR("window.1.10.1.003"), unitName(hid));
  question.rightHandler = lifetime.guard([this] { secondConfirm(); });
  showConfirmDialog(question);
}

void SplitWindow::secondConfirm() {
  // The stone's id is copied here and the hero in the capture below, so the split concerns what
  // the question was about even if the fields change meanwhile.
  const std::optional<int> stone = selectStone ? std::optional(selectStone->id) : std::nullopt;
  openWindow<SplitConfirm>(hid, lifetime.guard([this, hero = hid, stone] {
    split.doSplit(hero, stone, [this](bool success) {
      // After a failure the hero and the stone stay chosen.
      if (!success) return;
      showToast(T(LSTR("window.1.10.1.004")));
      resetHero();
    });
  }));
}

SplitConfirm::SplitConfirm(int hero, std::function<void()> confirmed) : PopWindow("splitconfirmwindow") {
  editorui(nodeList("herosplit", "confirm"), ui, container);
  auto before = heroBefore(hero, 76), after = heroAfter(hero, 76);
  before->setPosition(310, 278);
  after->setPosition(490, 278);
  container->addChild(before, 2);
  container->addChild(after, 2);
  double y = 214;
  for (const std::string& line :
       {T(LSTR("confirm.1.10.1.001")), T(LSTR("confirm.1.10.1.002"), unitName(hero))}) {
    shrinkNodeToWidth(addText(container, line, {220, y}, {.size = 20, .color = cream, .z = 2}), 360);
    y -= 26;
  }
  leaveBy("close_button");
  // The window closes after the answer whatever the split brings; its outcome is handled by
  // SplitWindow.
  const auto agree = [this, confirmed = std::move(confirmed)] {
    confirmed();
    destroy();
  };
  onTap("ok_button", agree, {.isFinal = true});
}

}  // namespace qv::ui
