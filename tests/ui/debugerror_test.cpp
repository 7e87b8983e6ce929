#include "ui/debugerror.h"

#include <gtest/gtest.h>

#include "engine/director.h"
#include "engine/label.h"
#include "engine/scene.h"

namespace qv {
namespace {

// How many labels below the node show the text.
int count(const engine::Node& node, const std::string& text) {
  auto* label = dynamic_cast<const engine::Label*>(&node);
  int found = label && label->text() == text;
  for (const auto& child : node.children()) found += count(*child, text);
  return found;
}

TEST(ErrorPanel, ShowsEveryLineUntilItIsClosed) {
  engine::Director& director = engine::director();
  debugError::load();
  // An error while the game starts waits for the first screen.
  debugError::showError("early");
  auto scene = engine::make<engine::Scene>();
  director.push(scene);
  for (int i = 0; i < 3; i++) director.step(0.01);
  debugError::showError("late");
  EXPECT_EQ(count(*scene, "early"), 1);
  EXPECT_EQ(count(*scene, "late"), 1);

  for (auto phase : {engine::TouchPhase::Began, engine::TouchPhase::Ended}) {
    director.touch({phase, {690, 440}});
  }
  EXPECT_TRUE(scene->children().empty());
  debugError::showError("new");
  EXPECT_EQ(count(*scene, "late"), 0);
  EXPECT_EQ(count(*scene, "new"), 1);
}

}  // namespace
}  // namespace qv
