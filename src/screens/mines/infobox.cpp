/*
 * Fills the box that describes a treasure and fits its size to the rows in use. The full refresh
 * writes titles, figures and icons, then calls the smaller one, which stacks the rows, writes the
 * time and resizes the background. Both do nothing for a treasure that the player's data doesn't
 * hold. The nodes are reached through a reference to the owner's table, which must outlive the
 * box.
 */
#include "screens/mines/infobox.h"

#include "player/excavation.h"
#include "screens/mines/maprules.h"
#include "ui/layout/readnode.h"
#include "view/placement.h"

namespace qv::ui::mines {

namespace {

constexpr double rowTop = -4, rowHeight = 34;
constexpr double figuresX = -106;
// The room of the words; the box is wider for the player's own treasures.
constexpr double ownTitleWidth = 176, titleWidth = 108, ownTimeWidth = 270, timeWidth = 230;

}  // namespace

void InfoBox::refreshBaseRecord(std::int64_t id) {
  const auto treasure = excavation::getData(player, id);
  if (!treasure) return;
  const Information information = informationOf(id);
  const auto write = [&](const std::string& row, const std::string& title, const std::string& figure) {
    const auto label = ui.get<Label>(row + "_label_title");
    shrinkNodeToWidth(label, information.own ? ownTitleWidth : titleWidth);
    setString(label, title);
    setString(ui.get<Label>(row + "_number_label"), figure);
    // The icons lie in the layout together; the one that matches the yield shows and the others
    // hide.
    const std::string yield = yieldOf((*treasure)["_type_id"].int32());
    for (const char* kind : {"gold", "diamond", "exp"}) ui[row + "_icon_" + kind]->setVisible(yield == kind);
  };
  write("lack", information.stockTitle, information.stock);
  write("speed", information.speedTitle, information.speed);
  refreshCountTime(id);
}

void InfoBox::refreshCountTime(std::int64_t id) {
  if (!excavation::getData(player, id)) return;
  const Information information = informationOf(id);
  int rows = 0;
  // Only a shown row uses up a place, so no gap is left: without stock, speed stands at -4 and
  // time at -38.
  const auto place = [&](const char* row, double x, bool shown) {
    ui[row]->setVisible(shown);
    if (shown) ui[row]->setPosition(x, rowTop - rowHeight * rows++);
  };
  const double width = BZSizeMake(information.own ? 420 : 328, 0).width;
  // The background's left edge, seen from the container: with the background at 500, a width of
  // 420 and the container at 300, it is -10.
  const double middle = ui["explain_bg"]->position().x - width / 2 - ui["explain_container"]->position().x;
  place("lack_label_container", figuresX, !information.stock.empty());
  place("speed_label_container", figuresX, true);
  place("count_time_container", middle, !information.time.empty());
  const auto time = ui.get<Label>("count_time_label");
  shrinkNodeToWidth(time, information.own ? ownTimeWidth : timeWidth);
  setString(time, information.time);
  // Comes last, since the height depends on the rows counted above.
  ui["explain_bg"]->setContentSize({width, BZSizeMake(0, rows == 3 ? 168 : 127).height});
}

}  // namespace qv::ui::mines
