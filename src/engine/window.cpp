#include "engine/window.h"

#include <SDL.h>

#include <algorithm>
#include <optional>
#include <utility>

#include "engine/audio.h"
#include "engine/director.h"
#include "engine/display.h"
#include "engine/textinput.h"
#include "engine/wheelfinger.h"
#include "host/log.h"
#include "host/protect.h"

namespace engine {
namespace {

bool closing = false;

// Nothing moves faster than this; the rest of the time belongs to others.
constexpr double frameTime = 1.0 / 60;
// A screen that stands still behind others is looked at now and then.
constexpr double restingFrameTime = 1.0 / 10;

// The way through a text that a key stands for.
std::optional<CaretStep> stepOf(SDL_Keycode key, bool words) {
  switch (key) {
    case SDLK_LEFT:
      return words ? CaretStep::wordBack : CaretStep::letterBack;
    case SDLK_RIGHT:
      return words ? CaretStep::wordOn : CaretStep::letterOn;
    case SDLK_HOME:
    case SDLK_UP:
      return CaretStep::start;
    case SDLK_END:
    case SDLK_DOWN:
      return CaretStep::end;
    default:
      return std::nullopt;
  }
}

// The letter of a shortcut. Where the keyboard writes another script, it is the one that lies there on a
// Latin keyboard.
char shortcutOf(const SDL_Keysym& key) {
  if (key.sym >= 'a' && key.sym <= 'z') return char(key.sym);
  const bool isLetter = key.scancode >= SDL_SCANCODE_A && key.scancode <= SDL_SCANCODE_Z;
  return isLetter && key.sym > 0x7F ? char('a' + key.scancode - SDL_SCANCODE_A) : ' ';
}

// What the player and the desktop do to the window.
class WindowInput {
 public:
  WindowInput(Display& display, const WindowHooks& hooks) : display(display), hooks(hooks) {}

  void handle(const SDL_Event& event) {
    switch (event.type) {
      case SDL_QUIT:
        closing = true;
        break;
      case SDL_WINDOWEVENT:
        handleWindow(event.window.event);
        break;
      case SDL_RENDER_TARGETS_RESET:
      case SDL_RENDER_DEVICE_RESET:
        display.fit();
        break;
      case SDL_MOUSEBUTTONDOWN:
      case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT) press(event.button);
        break;
      case SDL_MOUSEMOTION:
        pointer = display.pointAt(event.motion.x, event.motion.y);
        if (pressed) director().touch({TouchPhase::Moved, pointer, 0});
        break;
      case SDL_MOUSEWHEEL:
        wheel.turn(pointer, event.wheel.preciseY);
        break;
      case SDL_KEYDOWN:
        handleKey(event.key);
        break;
      case SDL_TEXTINPUT:
        if (std::exchange(handedOver, "") != event.text.text) EditBox::typeText(event.text.text);
        break;
      case SDL_TEXTEDITING:
        // A long one comes in pieces.
        if (event.edit.start == 0) composed.clear();
        composed += event.edit.text;
        if (!composed.empty()) handedOver.clear();
        EditBox::composeText(composed);
        break;
      default:
        break;
    }
  }

  void update(double seconds) { wheel.update(seconds); }
  // Nobody sees the window.
  bool isHidden() const { return hidden; }

 private:
  void handleWindow(Uint8 event) {
    if (event == SDL_WINDOWEVENT_SIZE_CHANGED) display.fit();
    if (event == SDL_WINDOWEVENT_EXPOSED) display.redraw();
    if (event == SDL_WINDOWEVENT_MINIMIZED) leave();
    if (event == SDL_WINDOWEVENT_RESTORED) enter();
  }

  void leave() {
    if (hidden) return;
    hidden = true;
    audio::suspend();
    if (hooks.didEnterBackground) host::protect(hooks.didEnterBackground);
  }

  void enter() {
    if (!hidden) return;
    hidden = false;
    audio::resume();
    if (hooks.willEnterForeground) host::protect(hooks.willEnterForeground);
  }

  void press(const SDL_MouseButtonEvent& button) {
    const bool down = button.type == SDL_MOUSEBUTTONDOWN;
    if (!down && !pressed) return;
    SDL_CaptureMouse(down ? SDL_TRUE : SDL_FALSE);
    pressed = down;
    if (down && !composed.empty()) finishComposing();
    const Point point = display.pointAt(button.x, button.y);
    director().touch({down ? TouchPhase::Began : TouchPhase::Ended, point, 0});
    if (down) return;
    if (button.clicks == 2) EditBox::markWord(point);
  }

  // A button may want the text now, before the input method hands it over.
  void finishComposing() {
    handedOver = std::exchange(composed, "");
    EditBox::composeText("");
    EditBox::typeText(handedOver);
    SDL_StopTextInput();
    SDL_StartTextInput();
  }

  void handleKey(const SDL_KeyboardEvent& key) {
    const SDL_Keycode code = key.keysym.sym;
    if (code == SDLK_ESCAPE && !key.repeat) director().backKey();
    if ((code == SDLK_RETURN || code == SDLK_KP_ENTER) && !key.repeat) EditBox::typeReturn();
    const bool commands = (key.keysym.mod & (KMOD_CTRL | KMOD_GUI)) != 0;
    const bool withShift = (key.keysym.mod & KMOD_SHIFT) != 0;
    if (code == SDLK_TAB && !commands && !(key.keysym.mod & KMOD_ALT)) EditBox::typeTab(withShift);
    if (code == SDLK_BACKSPACE) EditBox::typeErase(commands ? CaretStep::wordBack : CaretStep::letterBack);
    if (code == SDLK_DELETE) EditBox::typeErase(commands ? CaretStep::wordOn : CaretStep::letterOn);
    if (const auto step = stepOf(code, commands)) EditBox::typeStep(*step, withShift);
    if (commands) handleShortcut(shortcutOf(key.keysym));
  }

  static void handleShortcut(char letter) {
    if (letter == 'a') EditBox::markAll();
    if (letter == 'c') keep(EditBox::copy());
    if (letter == 'x') keep(EditBox::cut());
    if (letter == 'v') paste();
  }

  // Nothing marked leaves alone what the player has copied before.
  static void keep(const std::string& text) {
    if (!text.empty()) SDL_SetClipboardText(text.c_str());
  }

  // Types what the player has copied elsewhere, such as the new password from a letter.
  static void paste() {
    char* const copied = SDL_GetClipboardText();
    EditBox::typeText(copied);
    SDL_free(copied);
  }

  Display& display;
  const WindowHooks& hooks;
  WheelFinger wheel;
  std::string composed;
  std::string handedOver;  // that the input method may still send
  Point pointer;
  bool pressed = false;
  bool hidden = false;
};

}  // namespace

void closeWindow() {
  closing = true;
}

bool windowClosing() {
  return closing;
}

bool runWindow(const std::string& title, int width, int height, const WindowHooks& hooks) {
  Display display(title, width, height);
  if (!display.usable()) {
    host::KorvaxLog(std::string("no window can be opened: ") + SDL_GetError());
    return false;
  }
  director().letShadedRest(true);
  audio::open();
  SDL_StartTextInput();
  WindowInput input(display, hooks);
  uint64_t last = SDL_GetPerformanceCounter();
  const double countsASecond = double(SDL_GetPerformanceFrequency());
  while (!closing) {
    SDL_Event event;
    if (input.isHidden() && SDL_WaitEventTimeout(&event, 200)) input.handle(event);
    while (SDL_PollEvent(&event)) input.handle(event);
    const uint64_t now = SDL_GetPerformanceCounter();
    const double passed = double(now - last) / countsASecond;
    last = now;
    if (input.isHidden()) {
      if (hooks.inBackground) host::protect(hooks.inBackground);
      continue;
    }
    input.update(passed);
    director().step(passed);
    audio::update();
    const bool resting = !display.show() && !display.hasFocus();
    const double spent = double(SDL_GetPerformanceCounter() - now) / countsASecond;
    const double left = (resting ? restingFrameTime : frameTime) - spent;
    if (left < 0.001) continue;
    if (resting) {
      SDL_WaitEventTimeout(nullptr, int(left * 1000));  // it wakes at once when the player comes back
    } else {
      SDL_Delay(uint32_t(left * 1000));
    }
  }
  closing = false;
  audio::close();
  return true;
}

}  // namespace engine
