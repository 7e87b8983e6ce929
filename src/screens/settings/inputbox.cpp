/*
 * Lays an edit box over the middle of a named background, ties its confirmation to a named button
 * and passes the touches on to it.
 */
#include "screens/settings/inputbox.h"

#include "view/placement.h"

namespace qv::ui {

std::shared_ptr<EditBox> addInputBox(TouchNode& touches, const NodeTable& ui, const std::string& background,
                                     int longestInput, const std::string& confirmedBy) {
  constexpr double margin = 10;
  const auto behind = ui[background];
  const Size size = behind->contentSize();
  Element box;
  box.t = "EditBox";
  // The box is 10 narrower on each side and 4 lower than its background: 200 by 40 leaves 180 by
  // 36.
  box.config = Value::record({{"editSize", Value::list({size.width - 2 * margin, size.height - 4})},
                              {"fontSize", 20},
                              {"fontColor", Value::list({255, 234, 198})},
                              {"maxLength", longestInput}});
  auto edit = std::make_shared<EditBox>(box);
  edit->node()->setPosition(getCenterPos(behind));
  behind->addChild(edit->node());
  edit->confirmBy(ui[confirmedBy]);
  // The key carries the name of the background, which tells two boxes in one window apart.
  touches.btRegisterHandler({.key = "input_" + background},
                            [edit](const Touch& touch, bool) { return edit->touch(touch); });
  return edit;
}

}  // namespace qv::ui
