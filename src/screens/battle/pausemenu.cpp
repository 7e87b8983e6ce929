#include "screens/battle/pausemenu.h"

#include "core/localstring.h"
#include "ui/back.h"
#include "view/sound.h"

namespace qv::ui {

namespace {

constexpr int shadePriority = -130;  // before the buttons of the battle
constexpr double quietVolume = 0.25;

}  // namespace

PauseMenu::PauseMenu(const NodePtr& uiLayer, Choices choices) : choices(std::move(choices)) {
  setMusicVolume(quietVolume);
  shade = make<engine::ColorLayer>(Color4{0, 0, 0, 150});
  shade->setTouchHandler([](const engine::Touch&) { return true; }, shadePriority, true);
  uiLayer->addChild(shade, 400);

  menu = make<engine::Menu>(std::vector<std::shared_ptr<engine::MenuItem>>{}, shadePriority - 1);
  menu->setContentSize({800, 480});
  shade->addChild(menu);
  addButton("back2mapbtn", "back2mapbtn-disabled", 255, LSTR("BATTLE_SCENE.QUIT_FIGHT"), [this] {
    if (closing) return;
    const auto leave = this->choices.exit;
    leave();
  });
  addButton("sound_on", "sound_off", 400, "", [this] { switchSound(); });
  soundLabel = lastLabel;
  showSound();
  markWayOut(addButton("resume_battle", "resume_battle_press", 545, LSTR("BATTLE_SCENE.RESUME_FIGHT"),
                       [this] { resume(); }));

  menu->setScale(0);
  menu->setTouchEnabled(false);
  menu->run(engine::sequence({engine::easeBackOut(engine::scaleTo(0.2, 1)),
                              engine::call(lifetime.guard([this] { menu->setTouchEnabled(true); }))}));
}

std::shared_ptr<engine::MenuItem> PauseMenu::addButton(const std::string& picture, const std::string& pressed,
                                                       double x, const std::string& text,
                                                       std::function<void()> action) {
  auto normal = createSprite(art + picture + ".png");
  auto held = createSprite(art + pressed + ".png");
  if (picture == "sound_on") {
    soundPicture = normal;
    soundPressed = held;
  }
  auto button = make<engine::MenuItem>(normal, held);
  button->setPosition(x, 265);
  button->setHandler(std::move(action));
  menu->addItem(button);
  lastLabel = createLabelTTF(text, 18);
  lastLabel->setPosition(x, 180);
  setLabelShadow(lastLabel, {0, 0, 0}, {0, 2});
  menu->addChild(lastLabel);
  return button;
}

void PauseMenu::showSound() {
  const bool on = getSoundSwitch();
  initSpriteWithFrame(soundPicture, art + (on ? "sound_on.png" : "sound_off.png"));
  initSpriteWithFrame(soundPressed, art + (on ? "sound_off.png" : "sound_on.png"));
  setLabelString(soundLabel, LSTR(on ? "BATTLE_SCENE.SOUND__ON" : "BATTLE_SCENE.SOUND__OFF"));
}

void PauseMenu::switchSound() {
  turnSoundSwitch();
  showSound();
  if (!getSoundSwitch()) stopAllEffects();
}

void PauseMenu::resume() {
  if (closing) return;
  closing = true;
  resetMusicVolume();
  menu->run(
      engine::sequence({engine::easeBackIn(engine::scaleTo(0.2, 0)), engine::call(lifetime.guard([this] {
                          shade->removeFromParent();
                          // It may take this menu away.
                          const auto goOn = choices.resume;
                          goOn();
                        }))}));
}

}  // namespace qv::ui
