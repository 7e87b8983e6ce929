#include "engine/window.h"

#include <SDL.h>

#include <algorithm>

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

// Types what the player has copied elsewhere, such as the new password from a letter.
void paste() {
  char* const copied = SDL_GetClipboardText();
  EditBox::typeText(copied);
  SDL_free(copied);
}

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
  closing = false;
  audio::open();
  SDL_StartTextInput();
  WheelFinger wheel;
  bool pressed = false;
  bool hidden = false;
  Point pointer;
  const auto leave = [&] {
    if (hidden) return;
    hidden = true;
    audio::suspend();
    if (hooks.didEnterBackground) host::protect(hooks.didEnterBackground);
  };
  const auto enter = [&] {
    if (!hidden) return;
    hidden = false;
    audio::resume();
    if (hooks.willEnterForeground) host::protect(hooks.willEnterForeground);
  };
  const auto handle = [&](const SDL_Event& event) {
    switch (event.type) {
      case SDL_QUIT:
        closing = true;
        break;
      case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) display.fit();
        if (event.window.event == SDL_WINDOWEVENT_EXPOSED) display.redraw();
        if (event.window.event == SDL_WINDOWEVENT_MINIMIZED) leave();
        if (event.window.event == SDL_WINDOWEVENT_RESTORED) enter();
        break;
      case SDL_RENDER_TARGETS_RESET:
      case SDL_RENDER_DEVICE_RESET:
        display.fit();
        break;
      case SDL_MOUSEBUTTONDOWN:
        if (event.button.button != SDL_BUTTON_LEFT) break;
        SDL_CaptureMouse(SDL_TRUE);
        pressed = true;
        director().touch({TouchPhase::Began, display.pointAt(event.button.x, event.button.y), 0});
        break;
      case SDL_MOUSEMOTION:
        pointer = display.pointAt(event.motion.x, event.motion.y);
        if (pressed) director().touch({TouchPhase::Moved, pointer, 0});
        break;
      case SDL_MOUSEBUTTONUP:
        if (event.button.button != SDL_BUTTON_LEFT || !pressed) break;
        SDL_CaptureMouse(SDL_FALSE);
        pressed = false;
        director().touch({TouchPhase::Ended, display.pointAt(event.button.x, event.button.y), 0});
        break;
      case SDL_MOUSEWHEEL:
        wheel.turn(pointer, event.wheel.preciseY);
        break;
      case SDL_KEYDOWN:
        if (event.key.keysym.sym == SDLK_ESCAPE && !event.key.repeat) director().backKey();
        if (event.key.keysym.sym == SDLK_BACKSPACE) EditBox::typeBackspace();
        if (event.key.keysym.sym == SDLK_RETURN || event.key.keysym.sym == SDLK_KP_ENTER)
          EditBox::typeReturn();
        if (event.key.keysym.sym == SDLK_v && (event.key.keysym.mod & (KMOD_CTRL | KMOD_GUI)) != 0) paste();
        break;
      case SDL_TEXTINPUT:
        EditBox::typeText(event.text.text);
        break;
      default:
        break;
    }
  };

  uint64_t last = SDL_GetPerformanceCounter();
  const double countsASecond = double(SDL_GetPerformanceFrequency());
  while (!closing) {
    SDL_Event event;
    if (hidden && SDL_WaitEventTimeout(&event, 200)) handle(event);
    while (SDL_PollEvent(&event)) handle(event);
    const uint64_t now = SDL_GetPerformanceCounter();
    const double passed = double(now - last) / countsASecond;
    last = now;
    if (hidden) {
      if (hooks.inBackground) host::protect(hooks.inBackground);
      continue;
    }
    wheel.update(passed);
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
  audio::close();
  return true;
}

}  // namespace engine
