/*
 * Builds a column of tabs, each from a normal picture, a selected one above it and a label on top,
 * and registers a click for each. A tap only calls the owner's function; the chosen tab changes
 * when the owner calls choose().
 */
#include "ui/tabcolumn.h"

#include "view/look.h"
#include "view/placement.h"

namespace qv::ui {

namespace {

constexpr Size tabTextRoom{66, 42};  // two lines
constexpr Color3 pressedTab{255, 210, 90};

}  // namespace

TabColumn::TabColumn(TouchNode& touches, const NodePtr& parent, const std::vector<std::string>& texts,
                     Place place, std::function<void(size_t tab)> clicked) {
  for (size_t tab = 0; tab < texts.size(); ++tab) {
    // Steps go downwards: with a step of 60 the third tab stands 120 below the first.
    const Point at{place.first.x, place.first.y - place.step * tab};
    auto normal = addPicture(parent, "UI/alpha/HVGA/classbtn.png", at, 1);
    normal->setName("tab_" + std::to_string(tab));
    auto selected = addPicture(parent, "UI/alpha/HVGA/classbtnselected.png", at, 2);
    selected->setVisible(tab == current);
    auto label = addText(parent, texts[tab], at, {.size = 17, .anchor = middleAnchor, .z = 3});
    label->setDimensions({tabTextRoom.width, 0});
    label->setRoom(tabTextRoom);
    tabs.push_back({selected, label});

    Click click;
    // The weak pointer keeps the click from holding the picture alive.
    click.checkClickHandler = [node = std::weak_ptr<Node>(normal)](Point point) {
      return containsPoint(node.lock(), point);
    };
    click.pressHandler = lifetime.guard([this, tab](Point) { showPress(tab, true); });
    click.cancelPressHandler = lifetime.guard([this, tab](Point) { showPress(tab, false); });
    click.clickHandler = lifetime.guard([clicked, tab](Point) { clicked(tab); });
    touches.btRegisterClick({.key = "tab_" + std::to_string(tab)}, std::move(click));
  }
}

void TabColumn::showPress(size_t tab, bool pressed) {
  // The chosen tab stays as it is; otherwise a cancelled press would hide its selected picture.
  if (tab == current) return;
  tabs[tab].selected->setVisible(pressed);
  setLabelColor(tabs[tab].label, pressed ? pressedTab : white);
}

void TabColumn::choose(size_t tab) {
  current = tab;
  for (size_t i = 0; i < tabs.size(); ++i) {
    tabs[i].selected->setVisible(i == tab);
    // White for the chosen tab, too, since the press before the tap has coloured its label.
    setLabelColor(tabs[i].label, white);
  }
}

}  // namespace qv::ui
