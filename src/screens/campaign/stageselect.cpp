/*
 * Draws the campaign map one chapter at a time and turns touches into page turns or opened stages.
 * The map object holds the mode and the chapter; doChangeMode and changeChapter alter it first and
 * then rebuild the page and what surrounds it. No page exists until the enter handler has run
 * showProgress, which also redraws the map when the player's stars or level change. Between press
 * and release a touch is kept as an index or a pointer into the markers of the current page, so it
 * must be forgotten before that page is replaced.
 */
#include "screens/campaign/stageselect.h"

#include <algorithm>
#include <cmath>

#include "core/datatable.h"
#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"
#include "player/playerlimit.h"
#include "player/stages.h"
#include "screens/campaign/stagedetail.h"
#include "tables/stages.h"
#include "ui/closedarea.h"
#include "ui/followplayer.h"
#include "ui/guide.h"
#include "ui/layout/readnode.h"
#include "ui/openscreen.h"
#include "ui/report.h"
#include "ui/toast.h"
#include "view/geometry.h"
#include "view/look.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

// The two pages of a slide lie this far apart, more than the 712 that the clip window is wide.
constexpr double slideWay = 720;
constexpr double change_chapter_gap = 0.5;
constexpr double modeFade = 0.2;
constexpr double pageFade = 0.5;
constexpr Point framePlace{400, 206};
constexpr double stageTitleWidth = 284;

std::string titleOf(int chapter) {
  const DataRow* row = getDataTable("Chapter")->row(chapter);
  return row ? LSTR(row->text("Pre Chapter Name")) + "   " + LSTR(row->text("Chapter Name")) : "";
}

// Takes the place of a node that fades away.
void replaceFading(NodePtr& node, const NodePtr& next, bool fade) {
  // The old node removes itself when its fade is over, because the caller's pointer moves on to
  // the new one at once. For 0.2 seconds both are on the screen. A first node appears without any
  // fade.
  if (node && fade) {
    node->run(engine::sequence({engine::fadeOut(modeFade), engine::removeSelf()}));
    next->setOpacity(0);
    next->run(engine::fadeIn(modeFade));
  } else if (node) {
    node->removeFromParent();
  }
  node = next;
}

}  // namespace

StageSelect::StageSelect(const StageSelectInfo& info)
    : Framework(info.getWayStage ? "stageSelectGWMode" : "stageSelect",
                {.hidesBoard = info.getWayStage.has_value()}),
      map(player, info.mode) {
  content = make<Node>();
  mainLayer->addChild(content);
  pages = make<engine::ClipLayer>();
  pages->setClipRect(stageselectres::window);
  content->addChild(pages);

  if (info.getWayStage) {
    const bool elite = stageType(*info.getWayStage) == "elite";
    // Markers are known by their normal stage, so an elite stage is exchanged for its normal twin
    // here. The elite mode is kept apart in getWayMode, as the twin's id no longer tells it.
    getWayStage = elite ? stageProfile(*info.getWayStage)->group : *info.getWayStage;
    getWayMode = map.mode = elite ? MapMode::elite : MapMode::normal;
    map.info().chapter = stageProfile(*getWayStage)->chapter;
  }
  if (info.mode == MapMode::guild && info.raidChapter != 0) map.guildInfo.chapter = info.raidChapter;
  createFrame(false);
  createTitle();
  addButtons();
  // Must exist before the first showPage, which tells it the mode and the chapter.
  raidPanel = std::make_unique<RaidPanel>(*this, content);
  createDots();
  followPlayer(
      content, [] { return std::pair(player.stage_stars, player.getLevel()); },
      [this] {
        // News of the player may come before the map is entered for the first time, when there is
        // no page to refresh.
        if (page) showProgress();
      });
  // Looked at on each update, since the lessons and the way to an item begin and end in several
  // places and none of them has to tell the pointer.
  registerUpdateHandler("pointer", [this](double) { showPointer(); });
  registerOnEnterHandler("stage_select_enter", [this] { onEnterMap(); });
  ListenEvent(
      "GuildRsp",
      [this](const EventArguments& arguments) {
        const Message* reply = arguments.object.as<Message>();
        // Other replies of the guild come under the same event; those without an instance query
        // are left alone.
        if (reply && reply->has("_instance_query")) takeRaids((*reply)["_instance_query"].record());
      },
      visibleEventScope);
}

void StageSelect::addButtons() {
  NodeReader(content, &ui).addNode(nodeList("campaign", "map"));
  keepAtEdges(ui["left_side"], [](const DisplayVertex& edges) { return Point{edges.left, 0}; });
  keepAtEdges(ui["right_side"], [](const DisplayVertex& edges) {
    // A shift, not a place: it is 0 when the right edge equals the visible width, and negative
    // when the edge lies further in.
    return Point{edges.right - visibleSize().width, 0};
  });
  const auto arrow = [this](const char* name, int direction) {
    ui[name]->run(engine::repeatForever(engine::sequence(
        {engine::moveBy(1, {10.0 * direction, 0}), engine::moveBy(1, {-10.0 * direction, 0})})));
    const auto turn = [this, direction] {
      report("stageselect", "clickChangeChapter");
      changeChapter(direction);
    };
    // No click interval, so quick taps turn several pages in a row.
    onTap({name, -2}, turn, {.clickInterval = std::nullopt, .pressScale = 0.95});
  };
  arrow("previous", -1);
  arrow("next", 1);
  const auto tab = [this](const std::string& name, MapMode mode, const char* reported) {
    const auto change = [this, mode, reported] {
      report("stageselect", reported);
      doChangeMode(mode);
    };
    // The tab of the mode that is shown takes no taps, so its page isn't rebuilt for nothing.
    onTap({name, -2}, change, {.clickInterval = std::nullopt, .extraCheckHandler = [this, mode](Point) {
                                 return map.mode != mode;
                               }});
  };
  shrinkAlike({ui["normal_label"], ui["elite_label"]}, 48);
  tab("normal_tab", MapMode::normal, "clickNormalMode");
  tab("elite_tab", MapMode::elite, "clickEliteMode");
  btRegisterHandler({.key = "stage_select_main"},
                    [this](const Touch& touch, bool) { return touchMap(touch); });
}

// --- coming back ---

void StageSelect::onEnterMap() {
  // Lets stages be opened again after the details were closed; releaseStage refuses while this is
  // set. The lesson is resumed before showProgress, because the new page asks to teach it.
  intoStageDetail = false;
  resumeTeach("selectStage");
  // The player may have left while a page was turning.
  showProgress();
}

void StageSelect::showProgress() {
  if (map.refresh()) createTitle();
  createDots();
  // The page comes before the tabs: refreshTabs looks through its markers to see whether the
  // lesson has room.
  showPage(Transition::none);
  refreshArrows();
  refreshTabs();
  refreshEnd();
}

void StageSelect::refreshTabs() {
  const bool open = playerlimit::checkAreaUnlock(player, "Elite");
  for (const char* name : {"normal_tab", "normal_label", "elite_tab", "elite_label"}) {
    ui[name]->setVisible(open);
  }
  ui["normal_tab_press"]->setVisible(open && map.mode == MapMode::normal);
  ui["elite_tab_press"]->setVisible(open && map.mode == MapMode::elite);
  if (map.mode == MapMode::elite) endLesson("clickEliteModeButton");
  // One finger at a time: the way to an item has its own.
  if (!open || getWayStage) return;
  // When the current stage lies where the words would be, the lesson of the elite tab gives way.
  // Another lesson may still be running, so showTutorial takes the answer of isTeaching and isn't
  // simply cleared.
  if (isNextStageBelowTabs()) {
    breakTeach("clickEliteModeButton");
    showTutorial = isTeaching();
  } else if (teach("clickEliteModeButton", {.node = ui["elite_tab"], .container = content})) {
    showTutorial = true;
  }
}

// The words of the lesson would lie over it.
bool StageSelect::isNextStageBelowTabs() const {
  constexpr Size words{180, 130};  // with the arrow above them
  const auto next = std::ranges::find(page->stages, MarkState::current, &ChapterPage::Marker::type);
  if (next == page->stages.end()) return false;
  const Point tab = content->convertToNode(ui["elite_tab"]->convertToWorld({}));
  const Size stage = next->icon->contentSize(), size = ui["elite_tab"]->contentSize();
  // Compares the middles of the tab and the stage. With a stage 60 wide and 60 high, they collide
  // when they are less than (180 + 60) / 2 = 120 apart sideways and the stage is less than 130 +
  // 30 = 160 below the tab's origin.
  return std::abs(next->mark.pos.x - tab.x - size.width / 2) < (words.width + stage.width) / 2 &&
         tab.y - next->mark.pos.y < words.height + stage.height / 2;
}

// Nobody wonders whether the story goes on.
void StageSelect::refreshEnd() {
  // Built anew each time, as the words and the width of their ground depend on the mode.
  if (end) end->removeFromParent();
  end = nullptr;
  if (!map.isAtTheEnd()) return;
  const bool isElite = map.mode == MapMode::elite;
  const auto words = createLabelTTF(
      T(LSTR(isElite ? "STAGESELECT.ALL_ELITE_STAGES_ARE_WON" : "STAGESELECT.THE_STORY_IS_WON")), 21);
  setLabelColor(words, cream);
  const Size size{words->contentSize().width + 40, 34};
  end = createScale9Sprite(art + "main_vit_tips.png", Rect{17, 17, 46, 15});
  end->setContentSize(size);
  end->setScale(0.75);  // between the title and the stages
  keepAtEdges(end, [](const DisplayVertex& edges) { return Point{400, 374 - edges.bottom}; });
  words->setPosition(size.width / 2, size.height / 2);
  end->addChild(words);
  content->addChild(end, 4);
}

void StageSelect::refreshArrows() {
  // Without an answer from the map the arrows stay as they were.
  if (const auto arrows = map.arrows()) {
    ui["previous"]->setVisible(arrows->previous);
    ui["next"]->setVisible(arrows->next);
  }
  // A chapter that is closed invites nobody.
  const std::optional<int> level = map.nextOpensAt();
  ui["next_lock"]->setVisible(level.has_value());
  setString(ui.get<Label>("next_level"), T(LSTR("SHORT.LEVEL_NUMBER"), level.value_or(0)));
  // The grey arrow can still be tapped: changeChapter then tells which level opens the chapter.
  const auto arrow = ui.get<Sprite>("next");
  level ? setSpriteGray(arrow) : resetSpriteShader(arrow);
}

// Not where a lesson or the way to an item points somewhere.
void StageSelect::showPointer() {
  if (page && page->pointer) page->pointer->setVisible(!showTutorial && !getWayStage);
}

// --- pages ---

void StageSelect::showPage(Transition transition, int before) {
  // The page of an earlier turn may still be moving. It goes at once, so no more than two pages
  // are on the screen.
  if (oldPage) oldPage->removeFromParent();
  oldPage = page ? page->node : nullptr;
  // Both refer to markers of the page that is replaced below. Kept any longer, the index could
  // mean another stage and the pointer would dangle.
  pressed.reset();
  touchedClosed = nullptr;
  // This destroys the former ChapterPage, but oldPage still holds its node, which lives on for the
  // transition.
  page = std::make_unique<ChapterPage>(player, map.info().chapter, map.mode);
  pages->addChild(page->node);
  raidPanel->show(map.mode, page->chapter);

  if (!page->stages.empty()) {
    // The first stage of the page is the one to teach. releaseStage ends the lesson when that
    // marker, index 0, is let go.
    isSelectStageTutorial =
        teach("selectStage", {.node = page->stages.front().icon, .container = content, .force = true});
    if (isSelectStageTutorial) showTutorial = true;
  }
  // A normal and an elite page share the same stage ids, so the mode has to match too.
  if (getWayStage && getWayMode == map.mode) page->addGetWay(*getWayStage);
  showPointer();

  if (!oldPage) return;
  if (transition == Transition::slide) {
    slideIn(before);
  } else if (transition == Transition::fade) {
    // Lifted above the new page, which stands there at full opacity and shows through as the old
    // one fades.
    oldPage->setZ(1);
    oldPage->run(engine::sequence({engine::fadeOut(pageFade), engine::removeSelf()}));
  } else {
    oldPage->removeFromParent();
    oldPage = nullptr;
  }
}

void StageSelect::slideIn(int before) {
  // Towards a later chapter the pages move left: from 3 to 4 the new page starts at x = 720 while
  // the old one leaves for -720. Towards an earlier one the signs are swapped.
  const double from = page->chapter > before ? slideWay : -slideWay;
  page->node->setPosition(from, 0);
  page->node->run(engine::easeSineOut(engine::moveTo(change_chapter_gap, {0, 0})));
  // The dots change when the slide is over, so changeChapter doesn't draw them. The old page
  // removes itself last, after that call.
  oldPage->run(
      engine::sequence({engine::easeSineOut(engine::moveTo(change_chapter_gap, {-from, 0})),
                        engine::call(lifetime.guard([this] { createDots(); })), engine::removeSelf()}));
}

void StageSelect::createFrame(bool fade) {
  const FrameLook look = frameLook(map.mode);
  replaceFading(frame, addPicture(content, look.frame, framePlace, 2), fade);
  replaceFading(titleBg, addPicture(content, look.title, {}, 3), fade);
  putAsTitle(titleBg);
}

void StageSelect::createTitle() {
  auto next = createLabelWithFontInfo(titleOf(map.info().chapter), "title_yellow");
  putAsTitle(next);
  shrinkNodeToWidth(next, stageTitleWidth);
  next->setName("map_title");
  content->addChild(next, 4);
  // The new title waits until the old one has faded, so two texts never lie over each other: 0.2
  // seconds out, then 0.2 seconds in. The very first title shows at once.
  if (title) {
    title->run(engine::sequence({engine::fadeOut(modeFade), engine::removeSelf()}));
    next->setOpacity(0);
    next->run(engine::sequence({engine::delay(modeFade), engine::fadeIn(modeFade)}));
  }
  title = next;
}

void StageSelect::createDots(bool fade) {
  using namespace stageselectres;
  if (dots) dots->removeFromParent();
  dots = make<Node>();
  // Lets the fade of this node reach the dots in it.
  dots->setCascadeOpacity(true);
  content->addChild(dots, 4);
  // Raids have no dots. The empty node is still put in place, so that the old dots are gone and
  // the next call has something to remove.
  if (map.mode == MapMode::guild) return;
  const CampaignMap::Info& info = map.info();
  const double y = map.mode == MapMode::elite ? elite_chapter_dot_y : normal_chapter_dot_y;
  for (int chapter = 1; chapter <= info.maxChapter; ++chapter) {
    const bool shown = chapter == info.chapter;
    auto dot = createSprite(art + (shown ? "stageselect_chapter_cursor.png" : "stageselect_chapter_dot.png"));
    if (shown) dot->setName("shown_chapter");
    // The row is centred on 400. With 5 chapters the dots run from 360 to 440; with 4 from 370 to
    // 430, where dividing by 2.0 keeps the half step of an even count.
    dot->setPosition(400 + chapter_dot_gap_x * (chapter - (info.maxChapter + 1) / 2.0), y);
    dots->addChild(dot);
  }
  if (fade) {
    dots->setOpacity(0);
    dots->run(engine::fadeIn(modeFade));
  }
}

void StageSelect::changeChapter(int direction) {
  // Taken before the step, which moves the chapter; slideIn needs it for the direction.
  const int before = map.info().chapter;
  const CampaignMap::Step step = map.doChangeChapter(direction);
  // A step may bring a level to tell, a change of chapter, or neither, as at the end of the map.
  if (step.unlockLevel) {
    tellLevelTooLow(
        T(LSTR("STAGESELECT.CLAN_LEVEL_TOLD_LEVEL_TO_UNLOCK_THE_NEXT_CHAPTER"), *step.unlockLevel));
  }
  if (!step.changed) return;
  showPage(Transition::slide, before);
  createTitle();
  refreshArrows();
  refreshTabs();
  refreshEnd();
}

void StageSelect::doChangeMode(MapMode mode) {
  // Each mode may stand at another chapter. Remembering the one on the screen spares the title its
  // fade when it stays the same; without a page, 0 differs from any real chapter.
  const int before = page ? page->chapter : 0;
  if (mode == MapMode::elite) {
    // Cleared before the page and the tabs are rebuilt, as either may start a lesson and set it
    // again.
    showTutorial = false;
  }
  // Set before all the rest, because the frame, the page and the dots read it. The raids call this
  // method for a mode that is already shown as well, to draw it afresh.
  map.mode = mode;
  createFrame(true);
  showPage(Transition::fade);
  createDots(true);
  if (map.info().chapter != before) createTitle();
  refreshArrows();
  refreshTabs();
  refreshEnd();
}

// --- touches ---

bool StageSelect::touchMap(const Touch& touch) {
  if (touch.phase == TouchPhase::Began) {
    pressPoint = touch.point;
    pressTime = getMillionTime();
    pressStage(onPage(touch.point));
  } else if (touch.phase == TouchPhase::Ended) {
    const int direction = swipeDirection(pressPoint, touch.point, pressTime, getMillionTime());
    // The turn comes before the release. If the page changes, showPage has dropped the pressed
    // marker and the release finds nothing to open. If it doesn't, the release just gives the icon
    // its size back, since a stroke is no tap.
    if (direction != 0) changeChapter(direction);
    releaseStage(onPage(touch.point), !isStroke(pressPoint, touch.point));
  } else if (touch.phase == TouchPhase::Cancelled && pressed) {
    page->stages[*std::exchange(pressed, std::nullopt)].icon->setScale(1);
  }
  return true;
}

void StageSelect::pressStage(Point point) {
  pressed.reset();
  touchedClosed = nullptr;
  // While a page slides in, its node runs an action and its markers aren't where they will be, so
  // presses are ignored.
  if (!page || page->node->runningActions() > 0) return;
  const ChapterPage::Marker* marker = page->pressableAt(point);
  touchedClosed = marker ? nullptr : page->markerAt(point);
  if (!marker) return;
  // The marker points into the page's own vector, so the difference to its start is the index.
  pressed = static_cast<size_t>(marker - page->stages.data());
  marker->icon->setScale(0.95);
}

void StageSelect::releaseStage(Point point, bool tapped) {
  const ChapterPage::Marker* closed = std::exchange(touchedClosed, nullptr);
  // The finger must come up over the same closed stage; sliding off or making a stroke brings no
  // toast.
  if (closed && tapped && page->markerAt(point) == closed) {
    const std::string why = whyClosed(player, closed->mark, closed->type, map.mode);
    if (!why.empty()) showToast(why);
  }
  if (!pressed) return;
  const size_t index = *std::exchange(pressed, std::nullopt);
  const ChapterPage::Marker& marker = page->stages[index];
  marker.icon->setScale(1);
  if (isSelectStageTutorial && index == 0) {
    reportTeach("selectStage");
    endTeach("selectStage");
    isSelectStageTutorial = showTutorial = false;
  }
  // The release counts where the press began: lifting the finger over another stage opens neither.
  // The flag keeps further taps out while the details are opening.
  if (tapped && !intoStageDetail && page->pressableAt(point) == &marker) openStage(marker.mark);
}

void StageSelect::openStage(const stageselectres::StageMark& mark) {
  report("stageselect", mark.isKey() ? "clickKeyStage" : "clickNotKeyStage");
  const StageChoice choice = chooseStage(player, mark, map.mode);
  if (!choice.refusal.empty()) return showToast(choice.refusal);
  if (map.mode == MapMode::guild) return gotoGuildInstance(choice.stage);
  // Taken from the options and not from getWayStage, which is reset below once the wanted stage is
  // opened. Later stages are thus still opened as part of the way to an item.
  const bool getWay = options.hidesBoard;
  if (getWayStage == mark.id) {
    page->removeGetWay();
    getWayStage.reset();
  }
  openScreen("stagedetail", Value::record({{"stage", choice.stage}, {"isGetWay", getWay}}));
  // If another scene hasn't taken over, the flag stays false and the stage can be tapped again;
  // otherwise entering this map clears it.
  intoStageDetail = getCurrentScene().get() != this;
}

// --- raids ---

// The details open once the server has told how the stage stands, unless the player has gone elsewhere.
void StageSelect::gotoGuildInstance(int stage) {
  // Without a raid twin the stage is 0, and without news of the chapter's raid there is nothing to
  // ask about.
  if (stage == 0 || !raids::getInstanceInfo(player, page->chapter)) return;
  askRaidStage(stage, lifetime, [this](const RaidStage& now) {
    if (getCurrentScene().get() != this) return;
    pushScene(std::make_shared<StageDetail>(StageDetailInfo{.stage = now.stage, .guildInstanceData = now}));
  });
}

// The server tells of the raids by itself when they have changed.
void StageSelect::takeRaids(const Message& query) {
  // The map is asked for its raid chapter just when the reply lacks this field; the page is
  // redrawn in both cases.
  if (!query.has("_stage_pass")) map.getGuildInstanceChapter();
  doChangeMode(MapMode::guild);
}

}  // namespace qv::ui
