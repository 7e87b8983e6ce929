#pragma once

#include <SDL.h>
#include <gtest/gtest.h>

#include <memory>

#include "engine/cardrenderer.h"
#include "engine/director.h"

// A graphics card that the processor plays, and a window that nobody sees.
class TestCard {
 public:
  TestCard(int width, int height) {
    if (SDL_VideoInit("offscreen") != 0) return;
    window = SDL_CreateWindow("test", 0, 0, width, height, SDL_WINDOW_OPENGL);
    if (window) card = SDL_CreateRenderer(window, -1, SDL_RENDERER_ACCELERATED | SDL_RENDERER_TARGETTEXTURE);
    if (card) renderer = std::make_unique<engine::CardRenderer>(card, width, height);
  }
  ~TestCard() {
    renderer.reset();
    if (card) SDL_DestroyRenderer(card);
    if (window) SDL_DestroyWindow(window);
    SDL_VideoQuit();
  }
  TestCard(const TestCard&) = delete;
  TestCard& operator=(const TestCard&) = delete;

  engine::CardRenderer& cardRenderer() { return *renderer; }
  bool usable() const { return renderer && !renderer->failed(); }

  // What the director shows, as the card draws it. Rounding explains a little in many pixels, or more in a
  // few at the edges of what is stretched.
  void expectSame(const engine::Image& picture) {
    ASSERT_TRUE(usable()) << SDL_GetError();
    renderer->drawAll();
    engine::director().draw(*renderer);
    const engine::Image drawn = renderer->capture();
    ASSERT_TRUE(usable()) << SDL_GetError();
    ASSERT_EQ(drawn.pixels.size(), picture.pixels.size());
    size_t clearly = 0;
    for (size_t i = 0; i < drawn.pixels.size(); ++i) {
      if (i % 4 != 3) clearly += std::abs(int(drawn.pixels[i]) - int(picture.pixels[i])) > 12;
    }
    EXPECT_LT(double(clearly) / double(drawn.pixels.size()), 0.002);
  }

 private:
  SDL_Window* window = nullptr;
  SDL_Renderer* card = nullptr;
  std::unique_ptr<engine::CardRenderer> renderer;
};
