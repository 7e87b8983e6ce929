/*
 * Lays a dark shade with three buttons over the battle: leave, sound and resume. The constructor
 * lowers the music and opens the menu with a short animation; `resume` brings the volume back,
 * plays the closing animation and only then removes the shade and tells the owner. What leaving
 * and resuming mean is decided by the two callbacks in `choices`.
 */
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
  // Taking every touch keeps taps beside the buttons from reaching the battle. The menu gets a
  // priority one lower, so that its buttons come before the shade.
  shade->setTouchHandler([](const engine::Touch&) { return true; }, shadePriority, true);
  uiLayer->addChild(shade, 400);

  menu = make<engine::Menu>(std::vector<std::shared_ptr<engine::MenuItem>>{}, shadePriority - 1);
  menu->setContentSize({800, 480});
  shade->addChild(menu);
  const auto picture = [](const char* name) { return createSprite(art + name); };
  addItem(make<engine::MenuItem>(picture("back2mapbtn.png"), picture("back2mapbtn-disabled.png")), 255,
          LSTR("BATTLE_SCENE.QUIT_FIGHT"), [this] {
            if (closing) return;
            // Called through a local copy, because leaving may destroy this menu and with it the
            // stored function while it still runs.
            const auto leave = this->choices.exit;
            leave();
          });
  const NodePtr on = picture("sound_on.png"), off = picture("sound_off.png");
  const auto sound =
      make<engine::MenuToggle>(engine::MenuToggle::State{on, off}, engine::MenuToggle::State{off, on});
  // The first state of the toggle shows sound on, the second off, so it has to start at the one
  // that matches the present setting.
  sound->select(getSoundSwitch() ? 0 : 1);
  // The label begins empty and gets its words from `showSound`, which also serves each later
  // switch.
  soundLabel = addItem(sound, 400, "", [this] { switchSound(); });
  showSound();
  const auto goOn = make<engine::MenuItem>(picture("resume_battle.png"), picture("resume_battle_press.png"));
  addItem(goOn, 545, LSTR("BATTLE_SCENE.RESUME_FIGHT"), [this] { resume(); });
  markWayOut(goOn);

  menu->setScale(0);
  // Buttons take no taps while the menu grows from nothing; the end of the animation turns them
  // on.
  menu->setTouchEnabled(false);
  menu->run(engine::sequence({engine::easeBackOut(engine::scaleTo(0.2, 1)),
                              engine::call(lifetime.guard([this] { menu->setTouchEnabled(true); }))}));
}

std::shared_ptr<Label> PauseMenu::addItem(const std::shared_ptr<engine::MenuItem>& item, double x,
                                          const std::string& text, std::function<void()> action) {
  item->setPosition(x, 265);
  item->setHandler(std::move(action));
  menu->addItem(item);
  auto label = createLabelTTF(text, 18);
  label->setPosition(x, 180);
  setLabelShadow(label, {0, 0, 0}, {0, 2});
  menu->addChild(label);
  return label;
}

void PauseMenu::showSound() {
  setLabelString(soundLabel, LSTR(getSoundSwitch() ? "BATTLE_SCENE.SOUND__ON" : "BATTLE_SCENE.SOUND__OFF"));
}

void PauseMenu::switchSound() {
  turnSoundSwitch();
  showSound();
  // Turning the sound off also cuts effects that are already playing.
  if (!getSoundSwitch()) stopAllEffects();
}

void PauseMenu::resume() {
  if (closing) return;
  // From here on neither a second resume nor the way out does anything, so the closing animation
  // of 0.2 seconds cannot lead to two answers.
  closing = true;
  resetMusicVolume();
  menu->run(
      engine::sequence({engine::easeBackIn(engine::scaleTo(0.2, 0)), engine::call(lifetime.guard([this] {
                          // The menu is a child of the shade and leaves the screen with it, before
                          // the owner is told.
                          shade->removeFromParent();
                          // It may take this menu away.
                          const auto goOn = choices.resume;
                          goOn();
                        }))}));
}

}  // namespace qv::ui
