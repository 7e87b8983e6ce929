/*
 * Puts together the pages of the campaign map from the tables and names their pictures. The rows
 * of StageMap give the places of the normal stages in playing order; elite and raid stages are
 * joined to them through their group, which holds the normal stage's id.
 */
#include "screens/campaign/stageselectres.h"

#include <map>

#include "core/datatable.h"
#include "player/stages.h"
#include "tables/stages.h"
#include "view/look.h"

namespace qv::ui::stageselectres {

namespace {

constexpr Point middle{400, 206};
constexpr int tags[lastPage] = {1, 1, 3, 4, 5, 6, 4, 3, 1, 1, 3, 4, 6, 3};

// The twins of a chapter's key stages, by normal stage.
std::map<int, int> twins(int first, int chapter) {
  std::map<int, int> found;
  // Walks the ids upwards until a profile comes back with id 0, so the ids from first on must have
  // no gap. A stage 10003 of group 12 in this chapter gives found[12] = 10003.
  for (int id = first; stageProfile(id)->id != 0; ++id) {
    if (stageProfile(id)->chapter == chapter) found[stageProfile(id)->group] = id;
  }
  return found;
}

}  // namespace

MapPage page(int chapter) {
  MapPage page;
  const bool onMap = chapter >= 1 && chapter <= lastPage;
  page.bg = {art + "stageselect_map_bg_" + std::to_string(onMap ? chapter : 1) + ".jpg", middle};
  page.route.pos = middle;
  // Leaves before tags is indexed, which has entries for chapters 1 to 14 alone.
  if (!onMap) return page;
  page.tag = tags[chapter - 1];
  page.guildInstance = chapter >= firstRaidPage;
  page.route.res = art + "map" + std::to_string(chapter) + ".png";

  std::map<int, int> elite = twins(10001, chapter);
  std::map<int, int> raid = twins(40001, chapter);
  for (const DataRow* place : getDataTable("StageMap")->rows()) {
    const int id = place->integer("Stage ID");
    if (stageProfile(id)->chapter != chapter) continue;
    // Looking up a stage without a twin yields 0, which is how isKey knows an ordinary stage.
    page.stage.push_back({.id = id,
                          .eid = elite[id],
                          .guildInstanceId = raid[id],
                          .resid = place->integer("Picture"),
                          .pos = {place->number("X"), place->number("Y")}});
  }
  return page;
}

std::string lockedDot(int tag) {
  return art + "stagecircle_skeleton" + std::to_string(tag) + ".png";
}

std::string keyStagePicture(int picture, bool locked) {
  return art + "key_stages/stage-" + std::to_string(picture) + (locked ? "-locked" : "") + ".png";
}

std::string getStageIcon(int stage) {
  const bool elite = stageType(stage) == "elite";
  // The table knows normal stages alone, so an elite stage borrows the row and the picture of its
  // twin.
  const int id = elite ? stageProfile(stage)->group : stage;
  const int resid = lookupDataTable("StageMap", "Picture", id).integer();
  return keyStagePicture(resid != 0 ? resid : id);
}

}  // namespace qv::ui::stageselectres
