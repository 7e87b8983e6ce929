#include "engine/display.h"

#include <SDL.h>

#include <algorithm>

#include "engine/director.h"
#include "host/log.h"
#include "host/settings.h"

namespace engine {
namespace {

// The processor draws frames no larger than this, and they are stretched beyond, so that a huge screen does
// not slow the game.
constexpr int mostPixelsAcross = 1920;

// Some drivers only play a card, on the same processor that would be spared.
bool isRealCard(SDL_Renderer* renderer) {
  SDL_RendererInfo info;
  if (SDL_GetRendererInfo(renderer, &info) != 0) return false;
  constexpr Uint32 needed = SDL_RENDERER_ACCELERATED | SDL_RENDERER_TARGETTEXTURE;
  if ((info.flags & needed) != needed) return false;
  if (!std::string_view(info.name).starts_with("opengl")) return true;
  constexpr unsigned rendererName = 0x1F01;
  using GetString = const unsigned char* (*)(unsigned);
  const auto getString = reinterpret_cast<GetString>(SDL_GL_GetProcAddress("glGetString"));
  const auto* const name = getString ? reinterpret_cast<const char*>(getString(rendererName)) : nullptr;
  const std::string_view driver = name ? name : "";
  for (const char* played : {"llvmpipe", "softpipe", "SwiftShader", "Software"}) {
    if (driver.find(played) != std::string_view::npos) return false;
  }
  return true;
}

// Without a display, SDL takes a driver that shows nothing. Only who names one can want that.
bool isUnseen() {
  const std::string_view driver = SDL_GetCurrentVideoDriver();
  return !SDL_getenv("SDL_VIDEODRIVER") && (driver == "offscreen" || driver == "dummy" || driver == "evdev");
}

// A window too large for the desktop shrinks in its shape, so that it can be seen whole under its title.
void fitToDesktop(int& width, int& height) {
  constexpr int titleAndRims = 50;
  SDL_Rect room;
  // Some desktops report none.
  if (SDL_GetDisplayUsableBounds(0, &room) != 0 || room.w <= 0 || room.h <= titleAndRims) return;
  const double share = std::min({1.0, double(room.w) / width, double(room.h - titleAndRims) / height});
  width = int(width * share);
  height = int(height * share);
}

}  // namespace

Display::Display(const std::string& title, int width, int height) {
  const host::ErrorsToLog errors;
  // Or the task bar and the volume control would name the program, not the game.
  for (const char* place : {"SDL_APP_NAME", "SDL_VIDEO_X11_WMCLASS", "SDL_VIDEO_WAYLAND_WMCLASS"}) {
    SDL_setenv(place, title.c_str(), 0);
  }
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return;
  if (isUnseen()) {
    SDL_SetError("there is no display");
    return;
  }
  fitToDesktop(width, height);
  window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                            SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
  if (!window) return;
  presenter = SDL_CreateRenderer(window, -1, SDL_RENDERER_PRESENTVSYNC);
  if (!presenter) presenter = SDL_CreateRenderer(window, -1, SDL_RENDERER_SOFTWARE);
  if (!presenter) return;
  const std::string wanted = host::setting("renderer").value_or("");
  const bool hasCard = isRealCard(presenter);
  drawsByCard = wanted == "card" || (wanted != "processor" && hasCard);
  // A played card would take longer to show a frame than the processor to draw it.
  if (!drawsByCard && !hasCard) presentWithoutCard();
  host::KorvaxLog(drawsByCard ? "the card draws" : "the processor draws");
  fit();
}

Display::~Display() {
  card.reset();
  if (picture) SDL_DestroyTexture(picture);
  if (presenter) SDL_DestroyRenderer(presenter);
  if (window) SDL_DestroyWindow(window);
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Display::fit() {
  int width = 0;
  int height = 0;
  SDL_GetRendererOutputSize(presenter, &width, &height);
  if (width <= 0 || height <= 0) return;
  card.reset();
  if (drawsByCard) {
    director().setFrameSize({double(width), double(height)});
    card = std::make_unique<CardRenderer>(presenter, width, height);
    if (card->failed()) leaveCard();
    return;
  }
  const double shrink = std::min(1.0, double(mostPixelsAcross) / width);
  const int drawnWidth = std::max(1, int(width * shrink));
  const int drawnHeight = std::max(1, int(height * shrink));
  director().setFrameSize({double(drawnWidth), double(drawnHeight)});
  pixels = std::make_unique<PixelRenderer>(drawnWidth, drawnHeight);
  if (picture) SDL_DestroyTexture(picture);
  picture = SDL_CreateTexture(presenter, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STREAMING, drawnWidth,
                              drawnHeight);
  if (picture) SDL_SetTextureScaleMode(picture, SDL_ScaleModeLinear);
}

void Display::redraw() {
  if (card) card->drawAll();
  if (pixels) pixels->drawAll();
}

void Display::leaveCard() {
  host::KorvaxLog(std::string("the card fails, the processor goes on: ") + SDL_GetError());
  drawsByCard = false;
  card.reset();
  // A card that is lost could not show what the processor draws, either.
  presentWithoutCard();
  fit();
}

void Display::presentWithoutCard() {
  SDL_DestroyRenderer(presenter);
  SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
  presenter = SDL_CreateRenderer(window, -1, SDL_RENDERER_SOFTWARE);
  // Some desktops take pictures from a card alone, played or not.
  if (!presenter) presenter = SDL_CreateRenderer(window, -1, 0);
}

bool Display::show() {
  if (card) {
    director().draw(*card);
    if (card->failed()) {
      leaveCard();
    } else {
      if (card->lookedDifferent()) SDL_RenderPresent(presenter);
      return card->lookedDifferent();
    }
  }
  if (!pixels || !picture) return false;
  director().draw(*pixels);
  if (!pixels->lookedDifferent()) return false;
  const Image& frame = pixels->frame();
  SDL_UpdateTexture(picture, nullptr, frame.pixels.data(), frame.width * 4);
  SDL_RenderCopy(presenter, picture, nullptr, nullptr);
  SDL_RenderPresent(presenter);
  return true;
}

bool Display::hasFocus() const {
  return (SDL_GetWindowFlags(window) & SDL_WINDOW_INPUT_FOCUS) != 0;
}

Point Display::pointAt(int x, int y) const {
  int width = 1;
  int height = 1;
  SDL_GetWindowSize(window, &width, &height);
  const Size frame = director().frameSize();
  return director().toPixels().inverse().apply(
      {(x + 0.5) * frame.width / std::max(1, width), (y + 0.5) * frame.height / std::max(1, height)});
}

}  // namespace engine
