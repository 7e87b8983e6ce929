#pragma once

#include <map>
#include <memory>

#include "engine/listrenderer.h"

struct SDL_Renderer;
struct SDL_Texture;
struct SDL_Vertex;

namespace engine {

// Lets the graphics card draw the frame, at any size. What it shows is that of the pixel renderer, but for
// rounding.
//
// Pictures lie on the card with a clear border, which softens the edges of turned ones. Groups and stencils
// are drawn on sheets of their own. When the card fails, `failed` says so, and somebody else has to go on.
class CardRenderer : public ListRenderer {
 public:
  CardRenderer(SDL_Renderer* card, int width, int height);
  ~CardRenderer() override;
  CardRenderer(const CardRenderer&) = delete;
  CardRenderer& operator=(const CardRenderer&) = delete;

  bool failed() const { return broken; }
  Image capture() override;

 protected:
  void draw(const DrawList& list, const PixelBox& changed) override;

 private:
  // A picture on the card. It lives as long as the pixels that it was made from, and while it is drawn now
  // and then.
  struct Kept {
    std::weak_ptr<const Image> image;
    SDL_Texture* texture = nullptr;
    long frame = 0;
  };
  // A sheet at least as large as the screen, on which something is drawn before it reaches what lies beneath.
  struct Sheet {
    SDL_Texture* texture = nullptr;
    PixelBox box;  // what it may hold
  };

  void take(const DrawList& list, size_t number);
  void drawFill(const DrawStep& step);
  void drawUpright(const DrawStep& step);
  void drawTurned(const DrawStep& step);

  // Pieces of one picture are handed over together.
  void addQuad(SDL_Texture* texture, const Point corners[4], const Point places[4], Color4 color);
  void flush();
  SDL_Texture* textureOf(const std::shared_ptr<const Image>& image);
  void collect();

  void openSheet(PixelBox box);
  Sheet closeSheet();
  // Lays a sheet on the one that is open now.
  void lay(const Sheet& sheet, int blending, double opacity = 1);
  void fillSheet(const PixelBox& box, int blending, double opacity);
  void sharpen(Sheet& stencil, double threshold);
  SDL_Texture* borrowSheet();
  void returnSheet(const Sheet& sheet) { spare.push_back(sheet.texture); }
  void target();
  void check(int result) { broken = broken || result != 0; }

  SDL_Renderer* const card;
  std::map<const Image*, Kept> textures;
  std::vector<SDL_Texture*> spare;
  std::vector<Sheet> open;  // the last one is drawn upon; none: the screen
  std::vector<Sheet> stencils;
  std::vector<PixelBox> clips;
  SDL_Texture* batch = nullptr;
  std::vector<SDL_Vertex> corners;
  std::vector<int> order;
  long frame = 0;
  bool broken = false;
};

}  // namespace engine
