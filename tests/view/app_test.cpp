/*
 * Runs the whole game loop on a test device: the stack of screens, the frame step, going to the
 * background and back, restart and end. Each test starts a game whose first screen is a stub that
 * writes its leaving to a shared string, and the destructor ends that game. A frame moves the
 * device clock and then steps the director by the same time. Where the server matters, a local
 * listener takes its part and decodes what the game sends.
 */
#include "view/app.h"

#include <gtest/gtest.h>

#include "core/memory.h"
#include "engine/director.h"
#include "event/event.h"
#include "host/application.h"
#include "host/cipher.h"
#include "host/device.h"
#include "host/notifications.h"
#include "host/socket.h"
#include "net/connection.h"
#include "net/frames.h"
#include "net/request.h"
#include "player/player.h"
#include "support/testdevice.h"

namespace qv {
namespace {

class Screen : public SceneObject {
 public:
  // The identity decides the place on the stack: "main" is the hub, "serverlogin" and "logo" are
  // first screens, and the rest are usual ones.
  Screen(std::string identity, std::string& heard)
      : SceneObject(identity, identity == "main"                                ? StackPlace::hub
                              : identity == "serverlogin" || identity == "logo" ? StackPlace::first
                                                                                : StackPlace::usual),
        heard(heard) {
    scene->setNodeEventHandler([this](engine::NodeEvent event) {
      // The "this->" is needed, because the bare names would mean the constructor's parameters,
      // which are not captured.
      if (event == engine::NodeEvent::Exit) this->heard += this->identity + " exit, ";
    });
  }
  std::shared_ptr<engine::Scene> ccScene() const override { return scene; }
  void OnPopScene() override { heard += identity + " popped, "; }
  void update(double dt) override {
    time += dt;
    if (onUpdate) onUpdate();
  }

  std::shared_ptr<engine::Scene> scene = engine::make<engine::Scene>();
  std::function<void()> onUpdate;
  double time = 0;
  std::string& heard;
};

class AppTest : public ::testing::Test {
 protected:
  AppTest() {
    // The two factories give the ordinary first screen and the logo screen. The first hands out
    // the same object each time, so a test can follow it through a restart.
    start({[this] { return first; }, [this] { return screen("platformlogo"); }});
    frame();
  }
  ~AppTest() override { endGame(); }

  std::shared_ptr<Screen> screen(const std::string& identity) {
    return std::make_shared<Screen>(identity, heard);
  }
  void frame(double dt = 0.05) {
    device.now += dt;
    engine::director().step(dt);
  }
  // Names the screens from the top down and pops them on the way, so it can be asked once, at the
  // end of a test. The last screen cannot be popped, and the unchanged count ends the loop.
  std::string stack() {
    std::string text;
    while (getCurrentScene()) {
      text += getCurrentScene()->identity + " ";
      size_t before = engine::director().sceneCount();
      popScene();
      if (engine::director().sceneCount() == before) break;
    }
    return text;
  }

  TestDevice device;
  // Must stand before "first", which keeps a reference to it and is built from it.
  std::string heard;
  std::shared_ptr<Screen> first = screen("serverlogin");
};

// Replacing the hub by "shop" puts the shop above it and the count becomes 2, while replacing
// "shop" by "guild" keeps it at 2. With "logo", a first screen, on top, popScene2 removes nothing
// and the count reads 0, although three screens are stacked.
TEST_F(AppTest, TheHubStaysBelowAndTheLastScreenStays) {
  EXPECT_EQ(0, getSceneCount());
  popScene();
  popScene2();
  EXPECT_EQ(first, getCurrentScene());
  EXPECT_FALSE(hubBelow());

  replaceScene(screen("main"));
  EXPECT_EQ("serverlogin popped, ", heard);
  popScene();
  EXPECT_EQ(0, getSceneCount());
  replaceScene(screen("shop"));
  EXPECT_EQ(2, getSceneCount());
  replaceScene(screen("guild"));
  EXPECT_EQ(2, getSceneCount());
  pushScene(screen("logo"));
  popScene2();
  EXPECT_EQ(0, getSceneCount());
  EXPECT_TRUE(hubBelow());
  EXPECT_EQ("logo guild main ", stack());
}

// popScene may be called by the screen itself, so the object must outlive the call. The next frame
// brings the exit, after the popped notice, and by the frame after that the screen is freed.
TEST_F(AppTest, AScreenThatLeavesLivesUntilItIsOffTheScreen) {
  pushScene(screen("shop"));
  frame();
  heard.clear();
  std::weak_ptr<SceneObject> weak = getCurrentScene();
  popScene();
  ASSERT_FALSE(weak.expired());
  frame();
  EXPECT_EQ("shop popped, shop exit, ", heard);
  frame();
  EXPECT_TRUE(weak.expired());
}

// A step of 3 seconds reaches the screen as 0.125, so a long pause does not make the game leap.
TEST_F(AppTest, AFrameIsAtMostOneTickLong) {
  double before = first->time;
  frame(3);
  EXPECT_NEAR(0.125, first->time - before, 1e-9);
}

// The screen is updated before the game's handlers, so its exception skips them for that frame.
// The two frames after it run normally: "calls" reaches 2, and "once", which removes itself while
// being called, stays at 1.
TEST_F(AppTest, AFailureEndsItsFrameAlone) {
  int calls = 0, once = 0;
  registerGameUpdateHandler("calls", [&](double) { calls++; });
  registerGameUpdateHandler("once", [&](double) {
    once++;
    removeGameUpdateHandler("once");
  });
  first->onUpdate = [] { throw std::runtime_error("broken"); };
  frame();
  EXPECT_EQ(0, calls);
  first->onUpdate = nullptr;
  frame();
  frame();
  EXPECT_EQ(2, calls);
  EXPECT_EQ(1, once);
}

// A server that only listens: the first message that reaches it, or nothing.
std::optional<Message> heardBy(host::TcpListener& door) {
  host::TcpSocket client;
  frames::FrameBuffer buffer;
  for (int i = 0; i < 200; i++) {
    // The game's side has to be driven too, or its connection would make no progress while this
    // loop waits.
    applicationInBackground();
    if (client.state() != host::TcpSocket::State::Open) client = door.accept();
    if (client.readable(0.005)) client.receive(buffer.bytes());
    // Bytes may arrive in pieces, so the buffer is kept over the rounds and yields whole frames.
    // Those with another command are passed over.
    while (auto frame = buffer.next()) {
      if (frame->command != host::ClientData) continue;
      auto data = frames::readClientData(frame->content());
      return Message::parse("up", "up_msg", *host::mycrypto::decrypt(data->body, "0"));
    }
  }
  return std::nullopt;
}

TEST_F(AppTest, TheServerHearsHowLongThePlayerPlayed) {
  host::TcpListener door;
  // Port 0 lets the system pick a free one, which is read back below.
  ASSERT_TRUE(door.listen(0));
  frame(0);
  // Before a server is chosen nobody is told, and the time goes on.
  device.now += 10;
  applicationDidEnterBackground();
  gameServer() = {"127.0.0.1", door.port()};
  device.now += 2.5;
  applicationDidEnterBackground();
  auto report = heardBy(door);
  ASSERT_TRUE(report);
  // 10 + 2.5: the first report had no server to go to, so its time was kept and added to the next.
  EXPECT_EQ(12.5, (*report)["_suspend_report"]["_gametime"].number());

  // Told once for each time in the foreground.
  applicationDidEnterBackground();
  EXPECT_FALSE(heardBy(door));
  applicationWillEnterForeground();
  device.now += 7;
  applicationDidEnterBackground();
  report = heardBy(door);
  ASSERT_TRUE(report);
  // Just the 7 since the return, as the earlier 12.5 was already told.
  EXPECT_EQ(7, (*report)["_suspend_report"]["_gametime"].number());
}

TEST_F(AppTest, RemindersAreForPlayersWhoDoNotLookAtTheGame) {
  int shown = 0;
  host::application().run = [&](const std::vector<std::string>&) { shown++; };
  host::KorvaxAddNotification("am_vit", "lunch", "day", 1);
  // Two seconds pass the reminder's delay of 1, but in the foreground nothing is shown; it appears
  // once the game is in the background.
  frame(2);
  EXPECT_EQ(0, shown);
  applicationDidEnterBackground();
  applicationInBackground();
  EXPECT_EQ(1, shown);
  host::KorvaxCancelNotification();
}

// The screen object is the same before and after, so its counter survives the restart. It stands
// at 0 after the restarting frame, as "main" had covered it.
TEST_F(AppTest, TheGameMayStartAnewFromWithin) {
  pushScene(screen("main"));
  int calls = 0;
  first->onUpdate = [&] { calls++; };
  host::KorvaxRestartApplication();
  frame();
  EXPECT_EQ("serverlogin", getCurrentScene()->identity);
  EXPECT_FALSE(hubBelow());
  for (int i = 0; i < 3; i++) frame();
  // One frame step, not two, runs from then on.
  EXPECT_EQ(3, calls);
}

// Covers each kind of thing a game may leave behind: values kept for the game and for the player,
// an event listener, an update handler and the current screen. The fixture's destructor calls
// endGame again, so a second call must do no harm.
TEST_F(AppTest, NothingOutlivesTheGame) {
  struct Kept {
    bool isNew = true;
  };
  int calls = 0;
  duringGame<Kept>().isNew = false;
  player.remembered<Kept>().isNew = false;
  ListenEvent("after", [&] { calls++; });
  registerGameUpdateHandler("after", [&](double) { calls++; });
  endGame();
  EXPECT_TRUE(duringGame<Kept>().isNew);
  EXPECT_TRUE(player.remembered<Kept>().isNew);
  EXPECT_FALSE(getCurrentScene());
  FireEvent("after");
  gameUpdate();
  EXPECT_EQ(0, calls);
}

// The restarted mark alone does not bring the logo; the platform must be Android as well.
TEST_F(AppTest, ARestartOnAPhoneBeginsWithTheLogo) {
  host::device().restarted = true;
  start({[this] { return first; }, [this] { return screen("platformlogo"); }});
  EXPECT_EQ("serverlogin", getCurrentScene()->identity);
  host::device().KorvaxPlatformFLAG = PlatformCode::PLATFORM_ANDROID;
  start({[this] { return first; }, [this] { return screen("platformlogo"); }});
  EXPECT_EQ("platformlogo", getCurrentScene()->identity);
}

}  // namespace
}  // namespace qv
