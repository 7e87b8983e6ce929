#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "screens/campaign/chapterpage.h"
#include "screens/campaign/raidmap.h"
#include "screens/frame/framework.h"

namespace qv::ui {

// How the map opens. With a stage it shows that stage's page and points at it, for players who look for an
// item.
struct StageSelectInfo {
  MapMode mode = MapMode::normal;
  std::optional<int> getWayStage = std::nullopt;  // normal or elite
  int raidChapter = 0;                            // in raid mode: the page
};

// The campaign map: one page a chapter, in normal and in elite mode and for the raids of the guild. The
// player turns the pages with a stroke or the arrows, and opens a stage with a tap.
class StageSelect : public Framework {
 public:
  explicit StageSelect(const StageSelectInfo& info = {});

  void showMode(MapMode mode) {
    if (mode != map.mode) doChangeMode(mode);
  }

 private:
  enum class Transition { none, slide, fade };

  void addButtons();
  void onEnterMap();
  void showProgress();
  void refreshTabs();
  void refreshArrows();
  void refreshEnd();
  bool isNextStageBelowTabs() const;
  void showPointer();

  void showPage(Transition transition, int before = 0);
  void slideIn(int before);
  void createFrame(bool fade);
  void createTitle();
  void createDots(bool fade = false);

  void changeChapter(int direction);
  void doChangeMode(MapMode mode);

  bool touchMap(const Touch& touch);
  void pressStage(Point point);
  void releaseStage(Point point, bool tapped);
  void openStage(const stageselectres::StageMark& mark);
  void gotoGuildInstance(int stage);
  void takeRaids(const Message& query);
  Point onPage(Point screen) const { return content->convertToNode(screen); }

  CampaignMap map;
  NodePtr content;  // 800 wide, in the middle of the screen
  std::shared_ptr<engine::ClipLayer> pages;
  std::unique_ptr<ChapterPage> page;
  NodePtr oldPage;  // on its way out
  NodePtr frame, titleBg, dots, end;
  std::shared_ptr<Label> title;
  std::unique_ptr<RaidPanel> raidPanel;

  // The touch that is going on.
  Point pressPoint;
  double pressTime = 0;
  std::optional<size_t> pressed;  // marker of the page
  const ChapterPage::Marker* touchedClosed = nullptr;

  bool intoStageDetail = false;
  bool isSelectStageTutorial = false;
  // A normal stage to point at, and the mode in which it is meant.
  std::optional<int> getWayStage;
  MapMode getWayMode = MapMode::normal;
};

}  // namespace qv::ui
