// The assistant's words, the signs and the panels of the tutorial have room in every language.
#include "engine/director.h"
#include "engine/label.h"
#include "screens/roomforwords.h"
#include "screens/tutorial/overlays.h"
#include "screens/tutorial/stepdialog.h"

namespace qv::ui {
namespace {

// New players read them in passing, so they may hardly shrink to fit.
void expectLargeLetters(const NodePtr& root) {
  constexpr double large = 16;
  if (const auto words = std::dynamic_pointer_cast<engine::Label>(root)) {
    EXPECT_GE(words->shownSize(), large) << words->text();
  }
  for (const NodePtr& child : root->children()) expectLargeLetters(child);
}

}  // namespace

TEST_F(RoomForWords, Tutorial) {
  check([] {
    const NodePtr scene = engine::director().runningScene();
    const TeachTarget target{.position = {400, 200}, .radius = 50};
    NodePtr shown;
    const auto look = [&](const NodePtr& next) {
      if (shown) shown->removeFromParent();
      shown = next;
      scene->addChild(shown);
      settle(1.2);  // she takes her time to come
      expectRoom(shown);
      expectLargeLetters(shown);
    };
    for (const tutorial::Step& step : tutorial::allSteps()) {
      if (!step.dialogText.empty()) look(make<tutorial::StepDialog>(step, target));
      if (step.text.empty()) continue;
      if (step.mark == tutorial::Step::Mark::announce) {
        EXPECT_FALSE(step.icon.empty() && step.effect.empty()) << step.key << " has no picture";
        look(make<tutorial::Announcement>(step));
      } else {
        look(make<tutorial::Pointer>(step, target));
      }
    }
  });
}

}  // namespace qv::ui
