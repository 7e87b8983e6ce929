/*
 * Decides which chapter each mode of the campaign map shows, how far its pages turn, and how a
 * stage looks and answers a tap. `CampaignMap` keeps one `Info` per mode, and `info()` picks the
 * one in use, so the paging methods serve all three modes. `getInformation` fills these records
 * from the player's progress, once at construction and again in `refresh`. The functions outside
 * the class keep no state: the `MarkState` found by `getStageRes` is what `canPress` and
 * `whyClosed` judge a tap by.
 */
#include "screens/campaign/campaignmap.h"

#include <algorithm>
#include <cmath>

#include "core/localstring.h"
#include "core/text.h"
#include "player/playerlimit.h"
#include "player/raids.h"
#include "player/stages.h"
#include "tables/parameter.h"
#include "tables/stages.h"
#include "view/geometry.h"
#include "view/look.h"

namespace qv::ui {

namespace {

constexpr Rect swipeArea{60, 35, 690, 325};
constexpr double drag_dis = 60;
// In seconds. A stroke that lasts this long or longer turns no page.
constexpr double drag_gap = 1;

int chapterOf(int stage) {
  return stageProfile(stage)->chapter;
}

// An elite stage counts where its normal twin stands.
int eliteChapterOf(int stage) {
  return chapterOf(stageProfile(stage)->group);
}

}  // namespace

FrameLook frameLook(MapMode mode) {
  if (mode == MapMode::guild) return {art + "stage_map_guild_frame.png", art + "guild_title_bg.png"};
  if (mode == MapMode::elite) return {art + "stage-map-elite-frame.png", art + "Elite_title_bg.png"};
  return {art + "stage-map-frame.png", art + "Normal_title_bg.png"};
}

// The title stays centred on x = 400 and sinks by as much as the lower edge of the display: an
// edge at 20 puts it at 384.
void putAsTitle(const NodePtr& node) {
  keepAtEdges(node, [](const DisplayVertex& edges) { return Point{400, 404 - edges.bottom}; });
}

MarkLook getStageRes(const Player& player, const stageselectres::StageMark& mark, int tag, MapMode mode) {
  const std::string eliteDot = art + "stagecircle_elite.png";
  // Elite fights stand on key stages alone, so the small ones are settled before `mark.eid` is
  // read.
  if (mode == MapMode::elite && !mark.isKey()) return {MarkState::locked, eliteDot, ""};

  const int stage = mode == MapMode::elite ? mark.eid : mark.id;
  const bool passed = getStageStar(player, stage) > 0;
  // Winning a stage opens the one whose number follows it, so stages of a mode must be numbered in
  // the order of play. With stage 5 won and 6 not, 6 is current and 7 is locked. Stage 1 has none
  // before it and is open from the start.
  const bool open = passed || mark.id == 1 || getStageStar(player, stage - 1) > 0;
  const MarkState state = passed ? MarkState::passed : open ? MarkState::current : MarkState::locked;
  if (mark.isKey()) {
    const char* mask = passed ? "key_stages/stage-passed.png" : "key_stages/stage-current.png";
    return {state, stageselectres::keyStagePicture(mark.picture(), !open), open ? art + mask : ""};
  }
  if (!open) return {state, stageselectres::lockedDot(tag), ""};
  return {state, passed ? eliteDot : art + "stagecircle_current.png", ""};
}

CampaignMap::CampaignMap(Player& player, MapMode mode) : mode(mode), player(player) {
  getInformation();
}

void CampaignMap::getInformation() {
  const int open = playerlimit::maxChapter(player);
  // The page shown is held back by the player's level, but `maxChapter` is not. With progress in
  // chapter 6 and a level that allows 5, page 5 is shown and `maxChapter` is 6, so the way forward
  // remains and `nextOpensAt` can name the level it needs.
  const auto read = [open](int progress, int chapter) {
    return Info{progress, std::min(chapter, open), std::min(chapter, parameter::MaxChapter)};
  };
  const int normal = getStageProgress(player);
  const int elite = getEliteStageProgress(player);
  normalInfo = read(normal, chapterOf(normal));
  eliteInfo = read(elite, eliteChapterOf(elite));
  using stageselectres::firstRaidPage;
  guildInfo.chapter = firstRaidPage;
  // Raised to the first raid page for players who have not come that far, so that the range of
  // pages is not empty.
  guildInfo.maxChapter = std::min(std::max(chapterOf(normal), firstRaidPage), parameter::MaxChapter);
}

int CampaignMap::firstPage() const {
  return mode == MapMode::guild ? stageselectres::firstRaidPage : 1;
}

// Searches downwards from the last page, so the highest fitting chapter wins: with raids in 4 and
// 6, both reached, it turns to 6. The search ends at the page shown, which stays when nothing
// fits. `reached` is checked apart because `maxChapter` may lie above it.
void CampaignMap::getGuildInstanceChapter() {
  const int reached = chapterOf(getStageProgress(player));
  for (int chapter = guildInfo.maxChapter; chapter >= guildInfo.chapter; --chapter) {
    if (chapter > reached || !raids::getInstanceInfo(player, chapter)) continue;
    guildInfo.chapter = chapter;
    return;
  }
}

// On the last page this is that page itself, which is how `doChangeChapter` notices that there is
// nothing further.
int CampaignMap::nextPage() const {
  return std::min(info().chapter + 1, info().maxChapter);
}

std::optional<int> CampaignMap::nextOpensAt() const {
  if (nextPage() <= playerlimit::maxChapter(player)) return std::nullopt;
  return playerlimit::chapterUnlockLevel(nextPage());
}

// A step that the level forbids returns before the page is touched. Any direction that is not
// positive counts as back.
CampaignMap::Step CampaignMap::doChangeChapter(int direction) {
  if (const auto level = nextOpensAt(); direction > 0 && level) return {false, level};
  const int wanted = direction > 0 ? nextPage() : std::max(info().chapter - 1, firstPage());
  // `exchange` stores the new page and hands back the old one, so `changed` is false at either
  // end: back from page 1 gives max(0, 1) = 1, the same page.
  return {std::exchange(info().chapter, wanted) != wanted, std::nullopt};
}

std::optional<CampaignMap::Arrows> CampaignMap::arrows() const {
  const Info& page = info();
  if (page.maxChapter == firstPage()) return Arrows{false, false};
  // Possible because `getInformation` limits the page by the player's level and not by
  // `MaxChapter`, so progress beyond the last chapter can lead past `maxChapter`.
  if (page.chapter > page.maxChapter) return std::nullopt;
  return Arrows{page.chapter > firstPage(), page.chapter < page.maxChapter};
}

bool CampaignMap::isAtTheEnd() const {
  if (mode == MapMode::guild || info().chapter != parameter::MaxChapter) return false;
  // Progress may point beyond the last chapter or stay on the last stage once that is won; both
  // count as the end.
  return reached() > parameter::MaxChapter || getStageStar(player, info().progress) > 0;
}

// Raid mode has no progress to ask about, so both callers return before this when it is on.
int CampaignMap::reached() const {
  return mode == MapMode::elite ? eliteChapterOf(info().progress) : chapterOf(info().progress);
}

bool CampaignMap::refresh() {
  if (mode == MapMode::guild) return false;
  // A copy, since `getInformation` overwrites the record that `info()` refers to.
  const Info before = info();
  const int normal = normalInfo.chapter;
  const int elite = eliteInfo.chapter;
  getInformation();
  // `getInformation` has turned both modes to their newest chapter. The pages the player had open
  // are put back, and only a new chapter in the current mode moves one below.
  normalInfo.chapter = normal;
  eliteInfo.chapter = elite;

  Info& now = info();
  // The page turns only if progress has moved, it has reached a further chapter, and the level
  // allows that chapter. Winning the last stage of chapter 3 raises `maxChapter` from 3 to 4 and
  // shows page 4; a win in the middle of a chapter changes nothing.
  if (now.progress == before.progress || now.maxChapter == before.maxChapter ||
      reached() > playerlimit::maxChapter(player)) {
    return false;
  }
  now.chapter = now.maxChapter;
  return true;
}

// Key stages can be fought again after a win, small ones cannot. In raid mode the state is
// ignored, so even a locked key stage takes the tap.
bool canPress(const stageselectres::StageMark& mark, MarkState state, MapMode mode) {
  if (mode == MapMode::guild) return mark.isKey();
  return state == MarkState::current || (state == MarkState::passed && mark.isKey());
}

// Elite and raid fights both wait until the normal stage at the same mark is won. A refusal comes
// with stage 0.
StageChoice chooseStage(const Player& player, const stageselectres::StageMark& mark, MapMode mode) {
  if (mode == MapMode::normal) return {mark.id, ""};
  if (getStageStar(player, mark.id) == 0) {
    return {0, T(LSTR("STAGESELECT.IT_WILL_BE_OPEN_ONCE_COMPLETE_THE_NORMAL_MODE"))};
  }
  return {mode == MapMode::guild ? mark.guildInstanceId : mark.eid, ""};
}

std::string whyClosed(const Player& player, const stageselectres::StageMark& mark, MarkState state,
                      MapMode mode) {
  if (mode == MapMode::guild) return "";
  if (state == MarkState::passed) return T(LSTR("STAGESELECT.SMALL_STAGES_ARE_FOUGHT_ONCE"));
  if (mode == MapMode::normal) return T(LSTR("STAGESELECT.WIN_THE_STAGES_BEFORE_FIRST"));
  if (!mark.isKey()) return T(LSTR("STAGESELECT.ELITE_FIGHTS_WAIT_AT_BIG_STAGES"));
  // A locked elite key stage has two possible causes: its normal twin is not won, which
  // `chooseStage` words, or the elite stage before it is not.
  const std::string refusal = chooseStage(player, mark, mode).refusal;
  return refusal.empty() ? T(LSTR("STAGESELECT.WIN_THE_STAGES_BEFORE_FIRST")) : refusal;
}

// Both limits are strict: 70 across and 30 up is a stroke, 70 across and 90 up is not, nor is
// exactly 60 across.
bool isStroke(Point from, Point to) {
  const double way = std::fabs(to.x - from.x);
  return way > std::fabs(to.y - from.y) && way > drag_dis;
}

int swipeDirection(Point from, Point to, double pressed, double released) {
  if (!swipeArea.contains(from) || !isStroke(from, to) || released - pressed >= drag_gap) return 0;
  // The page follows the finger: a move to the right brings in the chapter before.
  return to.x > from.x ? -1 : 1;
}

}  // namespace qv::ui
