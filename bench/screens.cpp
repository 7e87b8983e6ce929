/*
 * Shared parts of the screen measurements: a player far into the game, the time of a first
 * hand-over, the time of a full drawing, and a check that a list is being dragged. They all work
 * on the director's running scene, so a scene must have been pushed and stepped before anything is
 * timed.
 */
#include "screens.h"

#include <algorithm>
#include <set>

#include "engine/pixelrenderer.h"
#include "engine/shader.h"
#include "player/session.h"
#include "player/stages.h"
#include "tables/units.h"
#include "ui/draglist.h"

namespace bench {

namespace {

bool holdsDraggedList(const ::engine::Node& node) {
  const auto list = dynamic_cast<const qv::ui::DragList*>(&node);
  // Goes down the tree and stops at the first list in drag mode, however deep it lies.
  return (list && list->dragMode()) ||
         std::ranges::any_of(node.children(), [](const auto& child) { return holdsDraggedList(*child); });
}

}  // namespace

bool isListDragged() {
  const auto scene = ::engine::director().runningScene();
  return scene && holdsDraggedList(*scene);
}

void setUpAdvancedPlayer() {
  qv::session().server = std::string("1");
  qv::Message user = qv::downmsg("user");
  user["_level"] = 60;
  user["_vitality"]["_current"] = 60;
  user["_name_card"]["_name"] = "Marten Ashdown";
  // The record comes first, as the heroes and stars below are added to the player it sets up.
  qv::player.setup(user);
  qv::player.initialized = true;
  for (int hero : qv::heroIds()) qv::player.addHero(hero);
  for (int stage = 1; stage <= 120; ++stage) qv::setStageStars(qv::player, stage, 3);
  ::engine::KorvaxLoadShader("Blur");
}

void measureFirstFrame(const std::string& name) {
  Undrawn renderer;
  report(name + ".first_frame", secondsOf([&] { ::engine::director().draw(renderer); }) * 1000, "ms");
}

void measureDrawing(const std::string& name) {
  ::engine::PixelRenderer renderer(800, 480);
  ::engine::director().draw(renderer);
  const ::engine::Image picture = renderer.capture();
  std::set<uint32_t> colours;
  // Every eighth row is enough, 60 of 480, to tell a real picture from an empty one.
  for (int y = 0; y < picture.height; y += 8) colours.insert(picture.row(y), picture.row(y) + picture.width);
  expectReached(colours.size() > 100, "anything to see on " + name);
  // All cores draw, and somebody else may hold one: the fastest time is the true one.
  double fastest = 1;
  for (int i = 0; i < 10; ++i) {
    // The scene does not change between these rounds, so a full drawing has to be asked for each
    // time.
    renderer.drawAll();
    fastest = std::min(fastest, secondsOf([&] { ::engine::director().draw(renderer); }));
  }
  report(name + ".draw", fastest * 1000, "ms");
}

}  // namespace bench
