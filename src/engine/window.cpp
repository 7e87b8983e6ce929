#include "engine/window.h"

#include <SDL.h>

#include <algorithm>
#include <memory>

#include "engine/audio.h"
#include "engine/director.h"
#include "engine/pixelrenderer.h"
#include "engine/textinput.h"
#include "engine/wheelfinger.h"
#include "host/log.h"
#include "host/protect.h"

namespace engine {
namespace {

bool closing = false;

// Frames are drawn no larger than this and stretched beyond, so that a huge screen does not slow the game.
constexpr int mostPixelsAcross = 1920;

// The window with the picture that the card shows.
class Display {
 public:
  Display(const std::string& title, int width, int height) {
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return;
    window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                              SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!window) return;
    presenter = SDL_CreateRenderer(window, -1, SDL_RENDERER_PRESENTVSYNC);
    if (!presenter) presenter = SDL_CreateRenderer(window, -1, SDL_RENDERER_SOFTWARE);
    if (presenter) fit();
  }
  ~Display() {
    if (picture) SDL_DestroyTexture(picture);
    if (presenter) SDL_DestroyRenderer(presenter);
    if (window) SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
  }
  Display(const Display&) = delete;
  Display& operator=(const Display&) = delete;

  bool usable() const { return picture != nullptr; }

  // Takes over the size that the window has now.
  void fit() {
    int width = 0;
    int height = 0;
    SDL_GetRendererOutputSize(presenter, &width, &height);
    if (width <= 0 || height <= 0) return;
    const double shrink = std::min(1.0, double(mostPixelsAcross) / width);
    const int drawnWidth = std::max(1, int(width * shrink));
    const int drawnHeight = std::max(1, int(height * shrink));
    director().setFrameSize({double(drawnWidth), double(drawnHeight)});
    renderer = std::make_unique<PixelRenderer>(drawnWidth, drawnHeight);
    if (picture) SDL_DestroyTexture(picture);
    picture = SDL_CreateTexture(presenter, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STREAMING, drawnWidth,
                                drawnHeight);
    if (picture) SDL_SetTextureScaleMode(picture, SDL_ScaleModeLinear);
  }

  void show() {
    director().draw(*renderer);
    const Image& frame = renderer->frame();
    SDL_UpdateTexture(picture, nullptr, frame.pixels.data(), frame.width * 4);
    SDL_RenderCopy(presenter, picture, nullptr, nullptr);
    SDL_RenderPresent(presenter);
  }

  // A place of the pointer as a point of the game's screen.
  Point pointAt(int x, int y) const {
    int width = 1;
    int height = 1;
    SDL_GetWindowSize(window, &width, &height);
    const Size frame = director().frameSize();
    return director().toPixels().inverse().apply(
        {(x + 0.5) * frame.width / std::max(1, width), (y + 0.5) * frame.height / std::max(1, height)});
  }

 private:
  SDL_Window* window = nullptr;
  SDL_Renderer* presenter = nullptr;
  SDL_Texture* picture = nullptr;
  std::unique_ptr<PixelRenderer> renderer;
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
        if (event.window.event == SDL_WINDOWEVENT_MINIMIZED) leave();
        if (event.window.event == SDL_WINDOWEVENT_RESTORED) enter();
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
    display.show();
    // Cards without a steady pace would run hot.
    const double spent = double(SDL_GetPerformanceCounter() - now) / countsASecond;
    if (spent < 0.004) SDL_Delay(uint32_t((1.0 / 60 - spent) * 1000));
  }
  audio::close();
  return true;
}

}  // namespace engine
