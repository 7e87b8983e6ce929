#pragma once

#include <memory>
#include <string>

#include "engine/cardrenderer.h"
#include "engine/pixelrenderer.h"

struct SDL_Window;

namespace engine {

// The window and what draws in it: the graphics card, or the processor where there is none, where it fails,
// or where the setting `renderer` says so.
class Display {
 public:
  Display(const std::string& title, int width, int height);
  ~Display();
  Display(const Display&) = delete;
  Display& operator=(const Display&) = delete;

  bool usable() const { return presenter != nullptr; }
  // Takes over the size that the window has now. Also for when the card has forgotten what it had.
  void fit();
  // Somebody else has drawn where the window is.
  void redraw();
  // Shows the director's scene; answers whether it looks different from the last time.
  bool show();
  // Whether the player's keys and touches go to this window.
  bool hasFocus() const;
  // A place of the pointer as a point of the game's screen.
  Point pointAt(int x, int y) const;

 private:
  void leaveCard();
  void presentWithoutCard();

  SDL_Window* window = nullptr;
  SDL_Renderer* presenter = nullptr;
  bool drawsByCard = false;
  std::unique_ptr<CardRenderer> card;
  std::unique_ptr<PixelRenderer> pixels;
  SDL_Texture* picture = nullptr;  // what the processor has drawn
};

}  // namespace engine
