/*
 * Measures what the engine itself costs for 2000 moving sprites, without the cost of drawing. The
 * scene is pushed once and used by three measurements in turn: stepping the actions, handing the
 * sprites to the renderer, and handing them over after each has been given a new z. NullRenderer
 * only counts the quads it gets, which proves at the end that the sprites really arrived.
 */
#include <algorithm>
#include <vector>

#include "bench.h"
#include "engine/action.h"
#include "engine/director.h"
#include "engine/renderer.h"
#include "engine/sprite.h"

namespace bench {

namespace {

// Takes what is drawn and does nothing with it.
class NullRenderer : public engine::Renderer {
 public:
  void begin(engine::Color3) override {}
  void end() override {}
  void drawTexture(engine::Texture&, std::span<const engine::Quad> quads, const engine::Transform&,
                   engine::Color4, const std::string&, double) override {
    // Counts quads rather than calls, so the sum holds however many quads one call brings.
    drawn += quads.size();
  }
  void fillRect(const engine::Rect&, const engine::Transform&, engine::Color4) override {}
  void pushClip(const engine::Rect&) override {}
  void popClip() override {}
  void pushStencil(const std::function<void()>&, double) override {}
  void popStencil() override {}
  engine::Image capture() override { return {}; }

  size_t drawn = 0;
};

// The middle of many frames, in milliseconds.
template <typename Frame>
double medianFrame(Frame frame) {
  std::vector<double> seconds(300);
  for (double& one : seconds) one = secondsOf(frame);
  // With 300 samples, index 150 is the upper of the two middle ones; only that element needs to be
  // in its place.
  std::nth_element(seconds.begin(), seconds.begin() + 150, seconds.end());
  return seconds[150] * 1000;
}

}  // namespace

void engine() {
  using namespace ::engine;
  auto scene = make<Scene>();
  auto texture = std::make_shared<Texture>("bench.png", 64, 64);
  auto frame = std::make_shared<SpriteFrame>(texture, Rect{0, 0, 64, 64});
  std::vector<std::shared_ptr<Sprite>> sprites;
  for (int i = 0; i < 2000; i++) {
    Point way{i % 7 * 1.0, 3};
    auto sprite = make<Sprite>(frame);
    // One second there and one second back, without end, so every sprite still has a running
    // action in each measured step.
    sprite->run(repeatForever(sequence({moveBy(1, way), moveBy(1, way * -1)})));
    scene->addChild(sprite);
    sprites.push_back(sprite);
  }
  director().push(scene);
  for (int i = 0; i < 3; i++) director().step(0);

  NullRenderer renderer;
  report("engine.sprites_2000_update", medianFrame([] { director().step(1.0 / 60); }), "ms");
  report("engine.sprites_2000_hand_over", medianFrame([&] { director().draw(renderer); }), "ms");
  // As in a battle, where figures are sorted by their height anew.
  report("engine.sprites_2000_sorted", medianFrame([&] {
           for (const auto& sprite : sprites) sprite->setZ(-sprite->position().y + sprite->position().x);
           director().draw(renderer);
         }),
         "ms");
  // Two measurements of 300 frames with 2000 sprites make at least 1,200,000 quads.
  expectReached(renderer.drawn >= 2 * 300 * sprites.size(), "the renderer by all sprites");
  director().reset();
}

}  // namespace bench
