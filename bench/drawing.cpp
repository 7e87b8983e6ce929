/*
 * Times how fast scenes are drawn at three window sizes, and how long two pictures take to paint.
 * For each size a battle is built, its first frame timed, and then undisturbedFrame runs it on the
 * pixel renderer and, if one is usable, on a test card; a window scene follows. The battle's
 * figures belong to the scene and are also listed in players, through which undisturbedFrame moves
 * them, while an empty list stands for a still scene. The director and the texture cache are
 * shared, so both are emptied after each size.
 */
#include <algorithm>
#include <string>
#include <vector>

#include "bench.h"
#include "engine/animation.h"
#include "engine/clip.h"
#include "engine/director.h"
#include "engine/label.h"
#include "engine/paint.h"
#include "engine/pixelrenderer.h"
#include "engine/sprite.h"
#include "support/testcard.h"

namespace bench {

namespace {

using namespace ::engine;

SpriteFramePtr frameOf(const std::string& path) {
  TexturePtr texture = textureCache().load(path);
  return std::make_shared<SpriteFrame>(
      texture, Rect{0, 0, texture->contentSize().width, texture->contentSize().height});
}

void addPicture(Scene& scene, const std::string& path, double x, double y) {
  auto sprite = make<Sprite>(frameOf(path));
  sprite->setPosition(x, y);
  scene.addChild(sprite);
}

// A battle: ground, ten figures that fight, an effect on each, and the heads below.
std::shared_ptr<Scene> battleScene(std::vector<std::shared_ptr<AnimationPlayer>>& players) {
  auto scene = make<Scene>();
  addPicture(*scene, "UI/alpha/HVGA/battle_bg_wood_day.jpg", 400, 240);
  static const char* const names[] = {"Vare",   "Lina",  "Zeus",   "Panda",   "Luna",
                                      "Treant", "Golem", "Archer", "Footman", "Spider"};
  for (int index = 0; index < 10; ++index) {
    auto figure = make<KorvaxAnimation>(std::string(names[index]) + ".cha");
    // The figures stand from x 70 to 727, and index % 3 staggers them over the heights 160, 200
    // and 240.
    figure->setPosition(70 + index * 73, 160 + index % 3 * 40);
    figure->setAction("atk");
    figure->setLoop(true);
    figure->addEffect("eff_buff_flame");
    scene->addChild(figure);
    // The caller needs the figures too, since undisturbedFrame updates each of them before it
    // steps the director.
    players.push_back(figure);
  }
  for (int index = 0; index < 5; ++index)
    addPicture(*scene, std::string("UI/HERO/") + names[index] + ".jpg", 200 + index * 100, 50);
  return scene;
}

// A window full of rows, icons and texts, under a clip.
std::shared_ptr<Scene> windowScene() {
  auto scene = make<Scene>();
  addPicture(*scene, "UI/alpha/HVGA/bg.jpg", 400, 240);
  auto panel = make<NineSlice>(frameOf("UI/alpha/HVGA/package_herolist_bg.png"));
  panel->setContentSize({780, 460});
  panel->setPosition(400, 240);
  scene->addChild(panel);
  auto list = make<ClipLayer>();
  list->setClipRect({0, 20, 800, 440});
  scene->addChild(list);
  for (int index = 0; index < 300; ++index) {
    auto label = make<Label>("Text " + std::to_string(index), "", 14);
    label->setOutline({0, 0, 0}, 1);
    // Twelve columns by 25 rows: label 299 lands at x 743, y 438. The division inside the cast is
    // one of integers, so all labels of a row share one height.
    label->setPosition(50 + index % 12 * 63, 30 + double(index / 12) * 17);
    list->addChild(label);
  }
  for (int index = 0; index < 24; ++index) {
    auto icon = make<Sprite>(frameOf("UI/ITEM/" + std::to_string(101 + index) + ".jpg"));
    icon->setPosition(60 + index % 12 * 62, 120 + double(index / 12) * 200);
    list->addChild(icon);
  }
  return scene;
}

// The drawing of one frame out of many: a fast one, since all cores draw and somebody else may hold a few.
double undisturbedFrame(ListRenderer& renderer,
                        const std::vector<std::shared_ptr<AnimationPlayer>>& players) {
  std::vector<double> seconds(60);
  for (double& one : seconds) {
    if (players.empty()) renderer.drawAll();  // where nothing moves, nothing would be drawn
    one = secondsOf([&] {
      for (const auto& player : players) player->update(1.0 / 60);
      director().step(1.0 / 60);
      director().draw(renderer);
    });
    // Checked outside the timed part. A frame that left the picture as it was would give a time
    // that says nothing.
    expectReached(renderer.lookedDifferent(), "a new frame");
  }
  // Puts the seventh shortest of the 60 times at index 6: six lucky frames are passed over, and
  // slow outliers have no weight.
  std::nth_element(seconds.begin(), seconds.begin() + 6, seconds.end());
  return seconds[6];
}

}  // namespace

void drawing() {
  // The driver takes everything and draws nothing: what is left is the processor's own work for a card.
  SDL_setenv("GALLIUM_NOOP", "1", 1);
  // Kept so that the last line can put it back, because the director outlives this room.
  const double scale = director().contentScale();
  director().setContentScale(615.0 / 480);
  struct Screen {
    const char* name;
    int width;
    int height;
  };
  for (const Screen& screen :
       {Screen{"800x480", 800, 480}, Screen{"1280x768", 1280, 768}, Screen{"1920x1152", 1920, 1152}}) {
    director().setFrameSize({double(screen.width), double(screen.height)});
    PixelRenderer renderer(screen.width, screen.height);
    std::vector<std::shared_ptr<AnimationPlayer>> players;
    director().push(battleScene(players));
    director().step(0);
    report("drawing.first_frame_" + std::string(screen.name),
           secondsOf([&] { director().draw(renderer); }) * 1000, "ms");
    report("drawing.battle_" + std::string(screen.name), 1 / undisturbedFrame(renderer, players), "frames/s");
    // Without a usable card this line is simply left out of the report. The same figures play on
    // from where the run before left them.
    if (TestCard card(screen.width, screen.height); card.usable()) {
      report("drawing.battle_" + std::string(screen.name) + "_card",
             1 / undisturbedFrame(card.cardRenderer(), players), "frames/s");
    }
    director().push(windowScene());
    director().step(0);
    // An untimed first draw, so that its one-time work stays out of the samples.
    director().draw(renderer);
    report("drawing.window_" + std::string(screen.name), 1 / undisturbedFrame(renderer, {}), "frames/s");
    director().reset();
    // The next size has to load its textures again, or its first frame would profit from this one.
    textureCache().removeAll();
  }
  report("drawing.paint_ground",
         secondsOf([] { paint("UI/alpha/HVGA/battle_bg_grove_night.jpg", 1.6); }) * 1000, "ms");
  report("drawing.paint_icon", secondsOf([] { paint("UI/ITEM/77.jpg", 1.6); }) * 1000, "ms");
  director().setFrameSize({800, 480});
  director().setContentScale(scale);
}

}  // namespace bench
