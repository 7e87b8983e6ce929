/*
 * Runs the window that shows one hero in full. The constructor builds a page for the hero in info;
 * turning to another hero changes info and builds the whole page again, while the open mode
 * carries over. Watchers tied to the page redraw name, stars, level, experience and power when the
 * hero's data changes. Taps on the tabs go through clickTab() to setOpenMode(), which sends the
 * old side panel away, brings the new one and shifts the body to make room. The pointers to page
 * nodes are shared by nearly all methods, so createWindow() must reset them before it builds.
 */
#include "screens/heroes/herodetail.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/text.h"
#include "core/writing.h"
#include "engine/director.h"
#include "screens/heroes/attpanel.h"
#include "screens/heroes/cardpanel.h"
#include "screens/heroes/herodetailres.h"
#include "screens/heroes/rankpanel.h"
#include "screens/heroes/skillpanel.h"
#include "tables/attributetexts.h"
#include "tables/battletables.h"
#include "tables/parameter.h"
#include "tables/units.h"
#include "ui/followplayer.h"
#include "ui/guide.h"
#include "ui/layout/readnode.h"
#include "ui/report.h"
#include "ui/widget/heroicon.h"
#include "view/headicon.h"
#include "view/look.h"
#include "view/placement.h"
#include "view/sound.h"

namespace qv::ui {

namespace {

constexpr double pageFadeTime = 0.2;
constexpr double tabInterval = 0.2;
// While a panel is open the body stands 140 to the right; panelPlace and panelHidden are handed to
// the panel for its way out and back.
constexpr Point panelPlace{-200, 0}, panelHidden{48, 0}, bodyAside{140, 0};
constexpr Point pageNamePlace{414, 434};
constexpr double pageNameWidth = 130;
constexpr double starStep = 20;
constexpr Point figurePlace{400, 185}, figureMiddle{400, 262};
constexpr double stripWidth = 75;
constexpr Color3 black{0, 0, 0}, darkRed{120, 20, 10}, brightGreen{120, 255, 90};

// The mode is at once the key of the panel, the name of the button in ui and the value of
// openMode. "equip" is a mode too, but has no entry here, since its button is not one of the drawn
// tabs.
struct Tab {
  const char* mode;
  const char* caption;
  const char* reported;
  double x;
};
// The centres are 118 apart and the pictures 116 wide, which leaves a gap of 2.
constexpr Tab tabs[] = {{"att", "HERODETAIL.DETAILED_PROPERTIES", "clickAttButton", 282},
                        {"card", "HERODETAIL.ILLUSTRATIONS", "clickCardButton", 400},
                        {"skill", "TODOLIST.SKILLS_UPGRADING", "clickSkillButton", 518}};
constexpr double tabHeight = 46;

// The new node comes when the old one has gone.
void crossFade(const NodePtr& old, const NodePtr& fresh) {
  // The first drawing on a page has nothing to replace and appears at once.
  if (!old) return;
  old->run(engine::sequence({engine::fadeOut(pageFadeTime), engine::removeSelf()}));
  // Without this the new node would stand in full over the old one during the delay.
  fresh->setOpacity(0);
  fresh->run(engine::sequence({engine::delay(pageFadeTime), engine::fadeIn(pageFadeTime)}));
}

// The panel behind a tab, or nullptr.
std::shared_ptr<SidePanel> makePanel(HeroDetail& window, const std::string& mode, bool fromTurn) {
  if (mode == "att") return makeWindow<AttPanel>(window.hero());
  if (mode == "card") return makeWindow<CardPanel>(window.hero());
  if (mode == "skill") return makeWindow<SkillPanel>(window, !fromTurn);
  if (mode == "equip") return makeWindow<RankPanel>(window.hero());
  return nullptr;
}

}  // namespace

HeroDetail::HeroDetail(HeroDetailInfo given) : PopWindow("herodetail", {.z = 200}), info(std::move(given)) {
  // These are set before the first page is built, which then also opens its side panel without
  // sliding.
  isSkipShowAnim = isSkipDestroyAnim = true;
  createWindow(false);
  showCallback = [] { report("herodetail", "createWindow"); };
  destroyCallback = [this] {
    report("herodetail", "closeWindow");
    reportTeach("closeHeroDetail");
    endTeach("closeHeroDetail");
    if (info.destroyHandler) info.destroyHandler();
  };
}

std::shared_ptr<HeroDetail> openHeroDetail(HeroDetailInfo info) {
  return openWindow<HeroDetail>(std::move(info));
}

// --- the page of one hero ---

void HeroDetail::createWindow(bool fromTurn) {
  // Everything that hangs on the old page goes with it, so the names in ui and the panels kept by
  // mode are dropped as well. The null pointers tell the drawing methods that there is nothing to
  // fade out or remove.
  if (pageLayer) pageLayer->removeFromParent();
  ui.clear();
  panels.clear();
  informationBoard = nameNode = starRow = nullptr;
  // With 0 here the stars of a hero just turned to simply appear instead of flying in as if newly
  // won.
  shownStars = 0;
  // The starting point for showAttributeGains(): gains on this page are counted from now.
  attInfo = readhero::getHeroAttByHero(*info.hero);
  pageLayer = make<Layer>();
  container->addChild(pageLayer);
  bodyLayer = make<Layer>();
  pageLayer->addChild(bodyLayer, 2);

  createBody();
  createTabs();
  followHero();
  createArrows();
  createFigure();
  raise.createPage();
  if (info.owner) createOwnerBadge();
  registerControls();
  // This comes last because it needs the buttons that createTabs() has put in ui and the body that
  // it moves aside.
  setOpenMode(info.openMode, true, fromTurn);
}

void HeroDetail::createBody() {
  editorui(nodeList("herodetail", "body"), ui, bodyLayer);
  initSpriteWithFrame(ui.get<Sprite>("type"), herodetailres::typeIcon(info.hero->tid()));
  fixNodeSize(ui["type"], {34, 34});
}

// The first three getters hold their own copy of the hero pointer, so they keep asking about the
// hero this page was built for. Nothing else draws name, stars and board, so their first drawing
// comes from here as well.
void HeroDetail::followHero() {
  const HeroPtr& hero = info.hero;
  followPlayer(
      pageLayer, [hero] { return hero->rank(); }, [this] { createHeroName(); });
  followPlayer(
      pageLayer, [hero] { return hero->stars(); }, [this](int stars) { createHeroStars(stars); });
  // The rank is watched too, since the frame behind the name, which lies on the board, is redrawn
  // here.
  followPlayer(
      pageLayer, [hero] { return std::tuple(hero->rank(), hero->level(), hero->exp()); },
      [this] { refreshInformation(); });
  // Compares with the power last written, so a change that refreshInformation() or popPower() has
  // already shown is not faded in a second time.
  followPlayer(pageLayer, [this] {
    if (pregs != info.hero->gs()) refreshgsLabel();
  });
}

// Builds a whole new board beside the old one and fades between them. The cascading opacity makes
// all texts on it fade together.
void HeroDetail::refreshInformation() {
  const NodePtr old = informationBoard;
  informationBoard = make<Node>();
  informationBoard->setCascadeOpacity(true);
  bodyLayer->addChild(informationBoard, 3);
  addPicture(informationBoard, info.hero->getIconNameFrame(), pageNamePlace);

  // The value follows its caption at whatever width the translation has: a caption 50 wide at 236
  // puts the value at 290. The value's label is returned so that the power can be changed later.
  const auto addValue = [this](const char* caption, const std::string& value, Point place) {
    auto title = addText(informationBoard, T(LSTR(caption)), place, {.color = black});
    return addText(informationBoard, value, {place.x + title->contentSize().width + 4, place.y},
                   {.color = darkRed});
  };
  addValue("HERODETAIL.LEVEL_", std::to_string(info.hero->level()), {236, 383});
  pregs = info.hero->gs();
  powerLabel = addValue("HERODETAIL.POWER_", formatNumWithComma(pregs), {400, 383});
  // A level without a positive need counts as the highest and shows the cap text. Otherwise the
  // experience is cut at the need: 1,200 of 1,000 reads as 1,000 / 1,000.
  const int need = static_cast<int>(lookupDataTable("Levels", "Exp", info.hero->level()).integer());
  constexpr Point experiencePlace{236, 363};
  if (need > 0) {
    addValue("HERODETAIL.EXPERIENCE_",
             formatNumWithComma(std::min(info.hero->exp(), need)) + " / " + formatNumWithComma(need),
             experiencePlace);
  } else {
    addText(informationBoard, T(LSTR("STAGEDONE.HAS_REACHED_THE_LEVEL_CAP")), experiencePlace,
            {.color = darkRed});
  }
  crossFade(old, informationBoard);
}

// Replaces only the number, at the place of the old one, and leaves the rest of the board alone.
// It needs a board that refreshInformation() has drawn.
void HeroDetail::refreshgsLabel() {
  const std::shared_ptr<Label> old = powerLabel;
  pregs = info.hero->gs();
  powerLabel = addText(informationBoard, formatNumWithComma(pregs), old->position(), {.color = darkRed});
  crossFade(old, powerLabel);
}

void HeroDetail::popPower() {
  if (pregs == info.hero->gs()) return;
  // Noting the new power first keeps the watcher in followHero() from fading in another label over
  // this one, which changes its text in place.
  pregs = info.hero->gs();
  setString(powerLabel, formatNumWithComma(pregs));
  powerLabel->run(engine::sequence({engine::easeBackOut(engine::scaleTo(pageFadeTime, 1.2)),
                                    engine::easeBackOut(engine::scaleTo(pageFadeTime, 1))}));
}

void HeroDetail::createHeroName() {
  if (nameNode) nameNode->removeFromParent();
  nameNode =
      readhero::createHeroNameByInfo({.name = unitName(info.hero->tid()), .rank = info.hero->rank()});
  shrinkNodeToWidth(nameNode, pageNameWidth);
  nameNode->setAnchor(0.5, 0.5);
  nameNode->setPosition(pageNamePlace);
  bodyLayer->addChild(nameNode, 4);
}

// One that is new flies in.
void HeroDetail::createHeroStars(int stars) {
  // Going from 2 stars to 3, only the third flies in. When stars are lost or the page is new, none
  // does.
  const int before = std::exchange(shownStars, stars);
  if (starRow) starRow->removeFromParent();
  starRow = make<Node>();
  // Centres the row on the name: with a maximum of 5 the first star would lie 40 to the left of
  // 414, at 374.
  starRow->setPosition(pageNamePlace.x - starStep * (parameter::hero_max_star - 1) / 2, 408);
  bodyLayer->addChild(starRow, 4);
  for (int star = 1; star <= parameter::hero_max_star; ++star) {
    const Point place{starStep * (star - 1), 0};
    fixNodeSize(addPicture(starRow, art + "detail_star_grey.png", place), {22, 22});
    if (star > stars) continue;
    auto light = addPicture(starRow, art + "detail_star.png", place, 1);
    fixNodeSize(light, {22, 22});
    if (before == 0 || star <= before) continue;
    // Read after fixNodeSize(), so that the star ends at the size that fits its grey place, not at
    // scale 1.
    const double size = light->scale();
    light->setScale(size * 2);
    light->setOpacity(0);
    light->run(engine::sequence({engine::delay(0.5), engine::fadeIn(pageFadeTime),
                                 engine::easeBackIn(engine::scaleTo(pageFadeTime, size))}));
  }
}

void HeroDetail::createOwnerBadge() {
  editorui(nodeList("herodetail", "owner"), ui, bodyLayer);
  const auto board = ui["owner_bg"];
  // An avatar that yields no node is left out; level and name are shown all the same.
  if (auto head = getHeroIconByID({.id = info.owner->icon}).node) {
    head->setScale(0.6);
    head->setPosition(42, 33);
    board->addChild(head);
  }
  auto badge = getLevelIcon(info.owner->level).node;
  badge->setPosition(66, 16);
  board->addChild(badge, 1);
  setString(ui.get<Label>("owner_name"), info.owner->name);
}

// --- the figure ---

void HeroDetail::createFigure() {
  figure = std::make_unique<HeroFigure>(info.hero->tid());
  // A hero may have no puppet; the page then stays without a figure.
  if (!figure->puppet) return;
  figure->puppet->setPosition(figurePlace);
  bodyLayer->addChild(figure->puppet, 5);
  addFca(figure->puppet);
}

void HeroDetail::changeFca(const std::string& name) {
  const HeroFigure::Played played = figure->change(name);
  const int hero = info.hero->tid();
  // Report and voice go by the action that was really played, because a tap on the figure asks for
  // no action by name.
  report("herodetail", "clickHeroFca", Value::record({{"hid", hero}, {"fca", played.action}}));
  const DataRow* unit = getDataTable("Unit")->row(hero);
  // Not for every action there is a voice.
  const std::string voice = unit ? unit->optional("Voice " + played.action).text() : "";
  // Returning true ends the updates after the first call, so the voice is asked for once, on an
  // update and not within this call. The lambda has its own copy of the name.
  updateUntil("delayPlayEffect", [voice](double) {
    playEffect(voice);
    return true;
  });
}

void HeroDetail::playHeroCheer(bool hasEffect) {
  changeFca("Cheer");
  auto profile = unitProfile(info.hero->tid());
  // This voice comes on top of the one that belongs to the cheer itself.
  if (hasEffect && profile && !profile->voiceUpgrade.empty()) playEffect(profile->voiceUpgrade);
}

void HeroDetail::showAttributeGains() {
  // Taking the new values and storing them in one step means that each gain is shown once: the
  // next call counts from here.
  const readhero::AttributeInfo before = std::exchange(attInfo, readhero::getHeroAttByHero(*info.hero));
  report("herodetail", "heroAttAnim");
  // Labels still on their way from an earlier call are cleared, so two rows never mix. The
  // pointers are weak because a label removes itself when it is done.
  for (const std::weak_ptr<Node>& label : gainLabels) {
    if (auto shown = label.lock()) shown->removeFromParent();
  }
  gainLabels.clear();
  // Base and addition count together, and an attribute that is absent counts as 0. From 100 + 20
  // to 110 + 25 the gain is 15.
  const auto share = [](const readhero::AttributeInfo& all, Attribute attribute) {
    auto found = all.find(attribute);
    return found == all.end() ? 0 : found->second.base + found->second.add;
  };
  for (Attribute attribute : baseres::att_name) {
    const int gain = share(attInfo, attribute) - share(before, attribute);
    if (gain <= 0) continue;
    auto label = createLabelTTF(
        T(LSTR(baseres::attributeText(attribute).anim_name)) + " +" + formatNumWithComma(gain), 20);
    setLabelColor(label, brightGreen);
    setLabelStroke(label, black, 2);
    label->setPosition(figureMiddle);
    label->setVisible(false);
    // The size counts the labels already queued, so the third starts after 0.8 seconds and
    // attributes without a gain leave no pause. Each takes 0.8 seconds to rise, so neighbours
    // overlap.
    label->run(engine::sequence({engine::delay(0.4 * gainLabels.size()), engine::show(),
                                 engine::spawn({engine::fadeOut(0.8), engine::moveBy(0.8, {0, 50})}),
                                 engine::removeSelf()}));
    bodyLayer->addChild(label, 12);
    gainLabels.push_back(label);
  }
}

// --- side panels ---

void HeroDetail::createTabs() {
  for (const Tab& tab : tabs) {
    // Four looks: at rest and pressed, and both again while the panel is open.
    const std::string looks[] = {"herodetail-detail-n", "herodetail-detail-pressed-n", "tavern_button_1",
                                 "tavern_button_2"};
    const std::string names[] = {"", "_press", "_selected", "_selected_press"};
    // The four pictures lie on top of each other, with only the first visible. They are named
    // after the mode, as in "att", "att_press", "att_selected" and "att_selected_press", and the
    // other methods find them by these names.
    for (int look = 0; look < 4; ++look) {
      auto picture = createScale9Sprite(art + looks[look] + ".png", Rect{15, 15, 90, 15});
      picture->setContentSize({116, tabHeight});
      picture->setPosition(tab.x, 44);
      picture->setVisible(look == 0);
      bodyLayer->addChild(picture, 5 + look);
      ui.set(tab.mode + names[look], picture);
    }
    auto caption = createLabelWithFontInfo(T(LSTR(tab.caption)), "ui_normal_button", 16);
    caption->setPosition(tab.x, 46);
    shrinkNodeToWidth(caption, 104);
    bodyLayer->addChild(caption, 10);
  }
  teach("SUclickSkillButton", {.node = ui["skill"], .container = pageLayer});
}

void HeroDetail::clickTab(const std::string& mode, const char* reported) {
  report("herodetail", reported);
  if (mode == "skill") {
    reportTeach("SUclickSkillButton");
    endTeach("SUclickSkillButton");
  }
  // While a panel slides in or out a tap changes no panel, so no second slide starts on top of the
  // first. A panel that is gone leaves an expired pointer and does not count.
  const bool moves = std::any_of(panels.begin(), panels.end(), [](const auto& entry) {
    auto panel = entry.second.lock();
    return panel && panel->isMoving();
  });
  // With "card" open, a tap on "card" closes it and a tap on "skill" switches over.
  if (!moves) setOpenMode(mode == info.openMode ? "" : mode, false, false);
}

void HeroDetail::setOpenMode(const std::string& mode, bool skipAnim, bool fromTurn) {
  // closePanel() reads the old mode, so it must run before the mode is overwritten. A page being
  // built has no panel yet and skips it.
  if (!skipAnim) closePanel();
  info.openMode = mode;
  for (const Tab& tab : tabs) {
    // For "equip" or no mode at all no tab matches, and all three show their resting look.
    ui[tab.mode]->setVisible(mode != tab.mode);
    ui[tab.mode + std::string("_selected")]->setVisible(mode == tab.mode);
  }
  openPanel(skipAnim, fromTurn);
}

void HeroDetail::openPanel(bool skipAnim, bool fromTurn) {
  const Point place = info.openMode.empty() ? Point{0, 0} : bodyAside;
  if (!info.openMode.empty()) {
    if (auto panel = makePanel(*this, info.openMode, fromTurn)) {
      report("herodetail", info.openMode == "skill"  ? "createSkillLayer"
                           : info.openMode == "card" ? "createCardLayer"
                                                     : "createAttLayer");
      // The map only watches the panel; the page holds it as a child.
      panels[info.openMode] = panel;
      pageLayer->addChild(panel, 1);
      // The panel gets the body's position from before the move that starts below. It lies under
      // the body, at 1 against 2, and so comes out from behind it.
      panel->pop(bodyLayer->position(), panelPlace, skipAnim);
    }
  }
  if (skipAnim) {
    bodyLayer->setPosition(place);
  } else {
    bodyLayer->run(engine::moveTo(slideTime, place));
  }
}

void HeroDetail::closePanel() {
  // Without an open mode this finds an empty pointer and nothing happens. A closing panel keeps
  // its entry, which lets clickTab() see that it still moves.
  auto panel = panels[info.openMode].lock();
  if (!panel) return;
  if (info.openMode != "equip") {
    report("herodetail", info.openMode == "skill"  ? "closeSkillLayer"
                         : info.openMode == "card" ? "closeCardLayer"
                                                   : "closeAttLayer");
  }
  panel->popBack(panelHidden);
}

// --- paging ---

void HeroDetail::createArrows() {
  // With fewer than two heroes there are neither arrows nor strips to tap, so turnPage() never
  // divides by an empty list.
  if (info.list.size() < 2) return;
  for (const char* side : {"left", "right"}) {
    const bool left = side == std::string("left");
    auto arrow = addPicture(pageLayer, art + "herodetail_arrow_" + side + ".png", {}, 4);
    keepAtEdges(arrow, [left](const DisplayVertex& edges) {
      return Point{left ? edges.left + 24 : edges.right - 24, 240};
    });
    arrow->run(engine::repeatForever(engine::sequence({engine::fadeOut(1), engine::fadeIn(1)})));
    ui.set(std::string("arrow_") + side, arrow);
    // The touch handlers hold the arrow weakly and do nothing once it has gone.
    std::weak_ptr<Node> shown = arrow;
    const auto scaleTo = [shown](double scale) {
      if (auto arrow = shown.lock()) arrow->setScale(scale);
    };
    // The strips are 75 wide at both sides of the 800 wide page, and much larger than the arrows.
    // The right one ends at 400 and leaves the corner above it free.
    btRegisterRectClick(
        {.key = std::string("turn_") + side, .force = true},
        {.rect = left ? Rect{0, 0, stripWidth, 480} : Rect{800 - stripWidth, 0, stripWidth, 400},
         .parent = pageLayer,
         .clickHandler = [this, left](Point) { turnPage(left ? -1 : 1); },
         .pressHandler = [scaleTo] { scaleTo(0.95); },
         .cancelPressHandler = [scaleTo] { scaleTo(1); }});
  }
}

void HeroDetail::turnPage(int step) {
  // The new page registers strips under the same keys, so the old handlers go first.
  for (const char* key : {"turn_left", "turn_right"}) btRemoveMainTouchHandler(key);
  // Adding the size keeps a step back from 0 out of the negative: of 5 heroes, (0 + 5 - 1) % 5 is
  // 4, and a step on from 4 gives 10 % 5 = 0.
  info.index = (info.index + info.list.size() + step) % info.list.size();
  info.hero = info.list[info.index];
  createWindow(true);
  engine::director().touches().forget();
}

// --- touches ---

void HeroDetail::registerControls() {
  leaveBy("close");
  onTap("equip", [this] { clickTab("equip", "clickEvolveEquip"); }, {.clickInterval = toggleInterval});
  for (const Tab& tab : tabs) {
    // Both looks need the handler, as only one of them is visible at a time: the resting one opens
    // the panel, the selected one closes it.
    for (const char* look : {"", "_selected"}) {
      const std::string name = std::string(tab.mode) + look;
      onTap(name, [this, tab] { clickTab(tab.mode, tab.reported); }, {.clickInterval = tabInterval});
    }
  }
  // The area belongs to the body, so it moves along with the figure when a panel pushes the body
  // aside.
  btRegisterRectClick(
      {.key = "figure", .force = true},
      {.rect = {300, 165, 200, 195}, .parent = bodyLayer, .clickHandler = [this](Point) { changeFca(); }});
  // Asked after everything else on the page.
  btRegisterOutClick({.key = "outside", .priority = 10, .force = true},
                     {.area = ui["bg"],
                      .clickHandler = [this] { destroy(); },
                      .extraCheckHandler = [this](Point) { return info.openMode.empty(); },
                      .clickInterval = 0.5});
}

}  // namespace qv::ui
