/*
 * Shows a window with four rows of rewards and a button that leads to the page for rating. Each
 * row is drawn by createRow from the table "AppRemark": a framed stone with its amount, then up to
 * two further pictures with theirs. The helpers above place an amount beside its icon.
 */
#include "screens/settings/appremark.h"

#include "core/datatable.h"
#include "core/writing.h"
#include "host/application.h"
#include "net/clientstate.h"
#include "ui/layout/readnode.h"
#include "view/numbers.h"

namespace qv::ui {

namespace {

constexpr Point remarkFirstRow = {156, 204};
constexpr double rowStep = 32;
constexpr int remarkRows = 4;

void addAmount(const Named<Node>& parent, int amount, Point position, double scale = 1) {
  auto digits = make<Node>();
  digits->setPosition(position);
  digits->setScale(scale);
  createNumbers(digits, "x" + formatNumWithComma(amount), -2);
  parent->addChild(digits);
}

// A row need not fill all its columns: without a picture neither icon nor amount appears.
void addReward(const Named<Node>& parent, const std::string& picture, int amount, Point position) {
  if (picture.empty()) return;
  auto icon = createSprite(picture);
  icon->setScale(0.4);
  icon->setPosition(position);
  parent->addChild(icon);
  addAmount(parent, amount, position + Point{16, 0});
}

}  // namespace

AppRemark::AppRemark() : PopWindow("appremark") {
  editorui(nodeList("settings", "appremarkinfo"), ui, container);
  for (int row = 1; row <= remarkRows; ++row) createRow(row);
  leaveBy("close_button");
  // The address is read from the client's state at the moment of the tap, not when the window is
  // built.
  onTap("ok_button", [this] {
    destroy();
    host::KorvaxOpenURL(clientState().praise_url);
  });
}

// The soul stones grow by three from row to row.
void AppRemark::createRow(int row) {
  const DataRow* reward = getDataTable("AppRemark")->row(row);
  // Rows count from 1 and go downwards: the first stands at y 204, the fourth at 108.
  const Point place = remarkFirstRow + Point{0, -rowStep * (row - 1)};
  auto stone = make<Node>();
  stone->setPosition(place);
  stone->setScale(0.4);
  auto picture = createClippingNode(reward->text("Stone"), "UI/alpha/HVGA/fragment_stencil.png");
  // Without a picture node the frame and the amount are still shown.
  if (picture.node) {
    picture.node->setScale(0.78);
    stone->addChild(picture.node);
  }
  // Added after the picture, so that the frame lies over its edge.
  stone->addChild(createSprite("UI/alpha/HVGA/fragment_frame_blue.png"));
  ui["frame"]->addChild(stone);
  // This amount is reckoned from the row, x3 to x12, and does not come from the table as the other
  // two do; a change there would not reach it.
  addAmount(ui["frame"], 3 * row, place + Point{20, 0}, 1.2);
  addReward(ui["frame"], reward->text("Picture 2"), reward->integer("Amount 2"), place + Point{92, 0});
  addReward(ui["frame"], reward->text("Picture 3"), reward->integer("Amount 3"), place + Point{172, 0});
}

}  // namespace qv::ui
