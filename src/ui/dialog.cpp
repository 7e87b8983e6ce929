/*
 * Builds modal message boxes with one or two buttons over a shade. The two show functions find a
 * parent, fill a Dialog with buttons and a text or sprite, and put it on top. The panel then
 * grows, and only after that do buttons react. A click runs the button's handler at once, then
 * close shrinks the panel, and finish removes the dialog and runs the button's destroy handler. If
 * the dialog leaves the screen while it shrinks, onExit does that last step instead.
 */
#include "ui/dialog.h"

#include "core/localstring.h"
#include "core/text.h"
#include "core/time.h"
#include "engine/director.h"
#include "host/protect.h"
#include "ui/back.h"
#include "ui/basetouchnode.h"
#include "ui/ontop.h"
#include "view/geometry.h"
#include "view/look.h"
#include "view/placement.h"
#include "view/sound.h"

namespace qv {

namespace {

// Passed to openOnTop as the height of each dialog.
constexpr double dialogZ = 1000;
constexpr double openTime = 0.2;
constexpr double quickCloseTime = 0.12;
// Clicks on the same button must lie more than this far apart.
constexpr double clickGap = 0.5;
constexpr Size messageBox{300, 125};
constexpr Color3 pressedCaption{162, 129, 11};

struct ButtonLook {
  const char* picture;
  const char* press;
  Rect insets;
};
constexpr ButtonLook goesOn{
    "UI/alpha/HVGA/herodetail-upgrade.png", "UI/alpha/HVGA/herodetail-upgrade-mask.png", {20, 20, 40, 29}};
constexpr ButtonLook goesBack{
    "UI/alpha/HVGA/cancel_button.png", "UI/alpha/HVGA/cancel_button_down.png", {16, 16, 20, 16}};

// A button of a dialog: its picture, the look of the press over it, and its caption.
struct DialogButton {
  std::string name;
  std::shared_ptr<NineSlice> picture;
  std::shared_ptr<NineSlice> press;
  std::shared_ptr<Label> caption;
  std::string sound;
  std::function<void()> handler;
  std::function<void()> destroyHandler;
  // Such a button is marked as the way out and takes presses even while ui::isHasty() holds.
  bool leadsOut = false;
  bool pressed = false;
  // Starts one gap in the past, so the first click passes for any time above 0: now - (-0.5) >
  // 0.5.
  double lastClick = -clickGap;

  void setPressed(bool down) {
    pressed = down;
    if (press) press->setVisible(down);
    setLabelColor(caption, down ? pressedCaption : white);
  }
};

// The shade over the whole screen with the panel upon it. It takes every touch until it is closed.
class Dialog : public engine::ColorLayer {
 public:
  Dialog() : ColorLayer({0, 0, 0, 150}), panel(createSprite("UI/alpha/HVGA/dialog_bg.png")) {
    // The handler belongs to the whole layer, not to the buttons; onTouch finds the button itself.
    setTouchHandler([this](const engine::Touch& touch) { return onTouch(touch); }, 0, true);
    panel->setPosition(400, 240);
    addChild(panel);
    auto line = createSprite("UI/alpha/HVGA/dialog_line.png");
    line->setPosition(172, 75);
    panel->addChild(line);
    // Grows from nothing. `open` is set only by the call at the end of the sequence, so for the
    // first 0.2 seconds touches are taken but press nothing.
    panel->setScale(0);
    panel->run(engine::sequence(
        {engine::easeBackOut(engine::scaleTo(openTime, 1)), engine::call([this] { open = true; })}));
    playEffect(sound("dialog", "openWindow"));
  }

  void addButton(Point position, Size size, const ButtonLook& look, const std::string& text,
                 DialogButton button) {
    button.picture = createScale9Sprite(look.picture, look.insets);
    button.picture->setName(button.name);
    button.picture->setContentSize(size);
    button.picture->setPosition(position);
    panel->addChild(button.picture);
    // Has to follow the creation of the picture, which carries the mark.
    if (button.leadsOut) ui::markWayOut(button.picture);
    button.press = createScale9Sprite(look.press, look.insets);
    button.press->setContentSize(size);
    // Anchored at its corner, the press look covers the picture exactly, since both have the same
    // size. The caption is added at 1 and so stays above it.
    button.press->setAnchor(0, 0);
    button.press->setVisible(false);
    button.picture->addChild(button.press);
    button.caption = createLabelTTF(text, 20, selfFont);
    button.caption->setPosition(size.width / 2, size.height / 2);
    setLabelShadow(button.caption, {63, 5, 0}, {1, 2});
    fitCaption(button.caption, size.width);
    button.picture->addChild(button.caption, 1);
    // Moved in last, because the lines above still work on the button's nodes.
    buttons.push_back(std::move(button));
  }

  void addMessage(const std::string& text, double size, Color3 color, Point position) {
    auto label = createLabelTTF(text, size);
    label->setRoom({0, messageBox.height - 15});  // above the line
    label->setDimensions(messageBox);
    label->setAlignment(HorizontalAlignment::Left, VerticalAlignment::Center);
    label->setPosition(position);
    setLabelColor(label, color);
    panel->addChild(label);
  }

  void addSprite(const std::shared_ptr<Sprite>& sprite, const std::string& text) {
    sprite->setAnchor(0, 0);
    sprite->setPosition(0, 0);
    panel->addChild(sprite);
    addMessage(text, 20, white, {172, 135});
  }

  double closeTime = openTime;

 protected:
  // What the player has chosen is done also when another screen comes first, not when he is back.
  void onExit() override {
    // `closing` is true only between close and finish, so a dialog that leaves the screen
    // unanswered runs nothing here. Without a top scene the remaining work is dropped.
    ColorLayer::onExit();
    if (closing && engine::director().topScene()) host::protect([this] { finish(); });
  }

 private:
  // Buttons act once the dialog stands open, so that one tap can never act twice.
  bool onTouch(const engine::Touch& touch) {
    // Keeps the dialog alive to the end of the call, since a handler may take it off the screen.
    auto self = shared_from_this();
    if (touch.phase == engine::TouchPhase::Began && open) {
      for (DialogButton& button : buttons) {
        if (!containsPoint(button.picture, touch.point)) continue;
        // The release looks only at pressed buttons, so refusing the press here also rules out the
        // click.
        if (button.leadsOut || !ui::isHasty()) button.setPressed(true);
        break;
      }
    }
    if (touch.phase == engine::TouchPhase::Ended || touch.phase == engine::TouchPhase::Cancelled) {
      for (DialogButton& button : buttons) {
        if (!button.pressed) continue;
        // The look is reset on every release, also on a cancelled one or one beside the button;
        // only then is it decided whether this was a click.
        button.setPressed(false);
        double now = getMillionTime();
        bool clicked = touch.phase == engine::TouchPhase::Ended && open &&
                       containsPoint(button.picture, touch.point) && now - button.lastClick > clickGap;
        if (!clicked) continue;
        button.lastClick = now;
        playEffect(button.sound);
        // The handler runs while the dialog is still open; the destroy handler waits in `closed`
        // until the panel has shrunk.
        if (button.handler) host::protect(button.handler);
        close(button.destroyHandler);
        break;
      }
    }
    // True for every phase and place, so touches beside the buttons are taken as well.
    return true;
  }

  void close(const std::function<void()>& after) {
    // Turns away a second close, which would replace `closed` and start the shrinking again.
    if (!open) return;
    open = false;
    closing = true;
    closed = after;
    // Gives up its place on top before the animation, not after it.
    leaveTop(shared_from_this());
    playEffect(sound("dialog", "closeWindow"));
    panel->run(engine::sequence(
        {engine::easeBackIn(engine::scaleTo(closeTime, 0)), engine::call([this] { finish(); })}));
  }

  void finish() {
    // Removing the dialog from its parent may drop the last other reference, and `closed` is still
    // needed after that.
    const auto self = shared_from_this();
    // Cleared before the removal, so that an onExit caused by it does not call finish a second
    // time.
    closing = false;
    removeFromParent();
    // Comes last, when the dialog is already out of the tree, so the callback may open another
    // one.
    if (closed) closed();
  }

  std::shared_ptr<Sprite> panel;
  std::vector<DialogButton> buttons;
  // Both flags are false while the panel grows and again after finish. In between, `open` holds
  // until a click, then `closing` until the dialog is gone.
  bool open = false;
  bool closing = false;
  std::function<void()> closed;  // what is left to do then
};

// Weak, so that remembering the dialog does not keep it alive after it has closed.
std::weak_ptr<Dialog> latestDialog;

NodePtr containerOrScene(const NodePtr& container) {
  return container ? container : engine::director().topScene();
}

std::string textOr(const std::string& text, const char* key) {
  // An empty text stands for "use the default", so a caption cannot be left blank on purpose.
  return text.empty() ? T(LSTR(key)) : text;
}

}  // namespace

bool isDialogOpen() {
  return isOnScreen(latestDialog.lock());
}

void showAlertDialog(const AlertInfo& info, const NodePtr& container) {
  NodePtr target = containerOrScene(container);
  if (!target) return;
  auto dialog = make<Dialog>();
  DialogButton button;
  button.name = "dialog_ok";
  button.leadsOut = true;
  button.sound = sound("dialog", "clickAlertOK");
  button.handler = info.handler;
  dialog->addButton({172, 44}, {250, 49}, goesOn, textOr(info.buttonText, "FASTSELL.GOOD"), button);
  if (info.sprite) {
    dialog->addSprite(info.sprite, info.spriteLabel);
  } else {
    dialog->addMessage(info.text, 20, white, {172, 135});
  }
  latestDialog = dialog;
  openOnTop(dialog, dialogZ, target);
}

void showConfirmDialog(const ConfirmInfo& info, const NodePtr& container) {
  NodePtr target = containerOrScene(container);
  if (!target) return;
  auto dialog = make<Dialog>();
  // Only the shrinking gets faster, 0.12 instead of 0.2 seconds; the opening has already been
  // started by the constructor.
  if (info.pvpMode) dialog->closeTime = quickCloseTime;
  const Size size{120, 49};
  DialogButton left, right;
  left.name = "dialog_left";
  // Only the left button leads out, so the right one takes no press while ui::isHasty() holds.
  left.leadsOut = true;
  right.name = "dialog_right";
  left.sound = sound("dialog", "clickConfirmLeft");
  left.handler = info.leftHandler;
  left.destroyHandler = info.leftDestroyHandler;
  right.sound = sound("dialog", "clickConfirmRight");
  right.handler = info.rightHandler;
  right.destroyHandler = info.rightDestroyHandler;
  dialog->addButton({100, 44}, size, goesBack, textOr(info.leftText, "CHATCONFIG.CANCEL"), left);
  dialog->addButton({250, 44}, size, goesOn, textOr(info.rightText, "FASTSELL.GOOD"), right);
  if (info.sprite) {
    dialog->addSprite(info.sprite, info.spriteLabel);
  } else {
    dialog->addMessage(info.text, info.textSize, info.textColor.value_or(white), {180, 135});
  }
  latestDialog = dialog;
  openOnTop(dialog, dialogZ, target);
}

}  // namespace qv
