/*
 * Turns the text boxes of a style editor into a label style and back. While the screen shows, a
 * timer reads the boxes twice a second into one style that outlives the scene, and redraws two
 * sample lines whenever the boxes parse. Adding hands that style to the configured ones, after a
 * question if the name is taken. Leaving writes them out only once something has been added.
 */
#include "screens/tools/fontedit.h"

#include "core/localstring.h"
#include "core/text.h"
#include "host/log.h"
#include "ui/back.h"
#include "ui/controllers/editbox.h"
#include "ui/dialog.h"

namespace qv::ui {

namespace {

constexpr double refreshTime = 0.5;
constexpr double sampleHeight = 50;  // of the words over the digits

// What is being edited, kept from one visit to the next.
struct Editing {
  LabelStyle style{.name = "default", .size = 20, .color = StyleColor()};
  bool changed = false;  // since the game started
};
Editing& editing() {
  // A function static outlives the scene, so the next visit finds the style and the flag as they
  // were left.
  static Editing state;
  return state;
}

}  // namespace

FontEdit::FontEdit() : BaseScene("fontedit") {
  PanelLogic logic;
  logic.on("addNewFont", [this](int) { addNewFont(); });
  logic.leaveBy("exit", [this] { exit(); });
  logic.onRow("onHitFont", [this](ListRow& row, Point, int) { onHitFont(row.extraData.text()); });
  panel = std::make_unique<Panel>(*this, layerList("fontedit", "fontedit"), logic);
  markWayOut(panel->control("quit")->node());
  registerOnEnterHandler("onEnterFramework", [this] { onEnterFramework(); });
  registerOnExitHandler("onExitFramework", [this] { CloseScope(visibleEventScope); });
}

void FontEdit::onEnterFramework() {
  auto list = panel->control<ListView>("listview");
  // Emptied first, so that entering again does not list the styles twice.
  list->clear();
  for (const LabelStyle& style : fontconfigs()) list->addItem({style.name}, style.name);
  // Tied to the scope that the exit handler closes, which ends the polling when the screen goes.
  ListenTimer(
      Timer::Always(refreshTime), [this] { refreshFont(); }, visibleEventScope);
}

void FontEdit::refreshFont() {
  const FontBoxes boxes = readBoxes();
  LabelStyle& current = editing().style;
  // The name and the font are taken even if the rest does not parse; size and colour then stay at
  // the last values that did.
  current.name = boxes.at("name");
  if (current.name.empty()) host::KorvaxLog("font name is empty!!!");
  // There is no box for the font: a style keeps the one that it has.
  const LabelStyle* present = fontconfig(current.name);
  current.font = present ? present->font : "";

  auto style = styleOf(boxes);
  if (!style) return;
  // The parsed style comes without a name and a font, so both are carried over before it replaces
  // the current one.
  style->name = current.name;
  style->font = current.font;
  current = *style;

  const auto preview = panel->node("font");
  preview->removeAllChildren();
  double height = 0;
  for (const std::string& text : {std::string("1234567890"), T(LSTR("FONTEDIT.ZINDLE_KORVAX_PRC"))}) {
    auto label = createttf(text, current.size, current.font);
    setLabelStyle(label, current);
    label->setPosition(0, height);
    preview->addChild(label);
    height += sampleHeight;
  }
}

void FontEdit::addNewFont() {
  // What the boxes hold now counts, not what they held at the last look.
  refreshFont();
  const std::string& name = editing().style.name;
  if (name.empty()) {
    host::KorvaxLog("error:font name can not be  empty!");
    return;
  }
  // A new name is stored at once; a known one only from the handler of the question.
  if (!fontconfig(name)) return conform();
  ConfirmInfo question;
  question.text = T(LSTR("FONTEDIT.CONFIRM_TO_COVER_ORIGINAL_FONT"));
  question.rightText = T(LSTR("CHATCONFIG.CONFIRM"));
  question.rightHandler = lifetime.guard([this] { conform(); });
  showConfirmDialog(question);
}

void FontEdit::conform() {
  setFontconfig(editing().style);
  host::KorvaxLog(textOf(editing().style.size));
  editing().changed = true;
}

void FontEdit::exit() {
  // Without a change nothing is written. If writing fails, the scene is left only through the
  // handler of the alert.
  if (!editing().changed || saveFontconfigs()) return leaveScene(*this);
  AlertInfo failure;
  failure.text = T(LSTR("FONTEDIT.NOT_WRITTEN"));
  failure.handler = lifetime.guard([this] { leaveScene(*this); });
  showAlertDialog(failure);
}

void FontEdit::onHitFont(const std::string& name) {
  if (const LabelStyle* style = fontconfig(name)) fillBoxes(boxesOf(*style));
}

FontBoxes FontEdit::readBoxes() const {
  // An empty style supplies the names of the boxes, so the panel needs an edit box under each key
  // that boxesOf gives.
  FontBoxes boxes = boxesOf({});
  for (auto& [name, text] : boxes) text = panel->control<EditBox>(name)->getString();
  return boxes;
}

void FontEdit::fillBoxes(const FontBoxes& boxes) {
  for (const auto& [name, text] : boxes) panel->control<EditBox>(name)->setString(text);
}

void showFontEdit() {
  pushScene(std::make_shared<FontEdit>());
}

}  // namespace qv::ui
