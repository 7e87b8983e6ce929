/*
 * Lets a device id be typed, starting from the one used last or "visitor", and opens ServerLogin
 * under it. The text passes through typedId() both while it is being edited and when it is
 * confirmed, so the stored id holds no spaces.
 */
#include "screens/login/debuglogin.h"

#include "core/localstring.h"
#include "core/text.h"
#include "host/preferences.h"
#include "net/request.h"
#include "screens/login/serverlogin.h"
#include "ui/controllers/editbox.h"
#include "ui/toast.h"

namespace qv::ui {

DebugLogin::DebugLogin() : BaseScene("debuglogin", {.touchPriority = -129}) {
  auto background = createSprite("installer/splash.jpg");
  background->setPosition(400, 240);
  mainLayer->addChild(background, -1);
  panel = std::make_unique<Panel>(mainLayer, layerList("login", "debuglogin"), PanelLogic(), this);
  box = panel->control<EditBox>("edit_box");
  const std::string last = host::preferences().text("dn_dvd");
  box->setString(last.empty() ? "visitor" : last);
  box->confirmBy(panel->node("entergame"));

  registerUpdateHandler("noblanks", [this](double) {
    // The comparison keeps the box from being rewritten on every update: "ab c" becomes "abc" once
    // and is then left alone.
    if (box->getString() != typedId()) box->setString(typedId());
  });
  onTap("enter_game", [this] { enter(); },
        {.button = panel->node("entergame"), .press = panel->node("entergame_press")});
  btRegisterButtonClick({.key = "input_button"}, {.button = panel->node("input_button"), .pressScale = 0.98});
  btRegisterHandler({.key = "edit_box"}, [this](const Touch& touch, bool) { return box->touch(touch); });
}

std::string DebugLogin::typedId() const {
  std::string id = box->getString();
  std::erase(id, ' ');
  return id;
}

void DebugLogin::enter() {
  const std::string id = typedId();
  if (id.empty()) {
    showToast(T(LSTR("debuglogin.1.10.1.001")));
    return;
  }
  // The id is set before ServerLogin is made, and stored so that the next visit starts with it.
  setDeviceId(id);
  host::preferences().setText("dn_dvd", id);
  pushScene(std::make_shared<ServerLogin>());
}

}  // namespace qv::ui
