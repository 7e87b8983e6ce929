#include "view/app.h"

#include <gtest/gtest.h>

#include "engine/director.h"
#include "event/event.h"
#include "host/application.h"
#include "host/cipher.h"
#include "host/device.h"
#include "host/notifications.h"
#include "host/preferences.h"
#include "host/socket.h"
#include "net/connection.h"
#include "net/frames.h"
#include "net/request.h"

namespace qv {
namespace {

class Screen : public SceneObject {
 public:
  Screen(std::string identity, std::string& heard)
      : SceneObject(identity, identity == "main"                                ? StackPlace::hub
                              : identity == "serverlogin" || identity == "logo" ? StackPlace::first
                                                                                : StackPlace::usual),
        heard(heard) {
    scene->setNodeEventHandler([this](engine::NodeEvent event) {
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

// For the screen that outlives the tests.
std::string unheard;

class AppTest : public ::testing::Test {
 protected:
  AppTest() {
    host::usePreferences(std::make_unique<host::Preferences>());
    host::device().clock = [this] { return now; };
    start({[this] { return first; }, [this] { return screen("platformlogo"); }});
    frame();
  }
  ~AppTest() override {
    host::device() = {};
    // Nothing of this test stays behind in the shell.
    auto last = std::make_shared<Screen>("serverlogin", unheard);
    start({[&] { return last; }, nullptr});
  }

  std::shared_ptr<Screen> screen(const std::string& identity) {
    return std::make_shared<Screen>(identity, heard);
  }
  void frame(double dt = 0.05) {
    now += dt;
    engine::director().step(dt);
  }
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

  double now = 1000;
  std::string heard;
  std::shared_ptr<Screen> first = screen("serverlogin");
};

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

TEST_F(AppTest, AFrameIsAtMostOneTickLong) {
  double before = first->time;
  frame(3);
  EXPECT_NEAR(0.125, first->time - before, 1e-9);
}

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
    applicationInBackground();
    if (client.state() != host::TcpSocket::State::Open) client = door.accept();
    if (client.readable(0.005)) client.receive(buffer.bytes());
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
  ASSERT_TRUE(door.listen(0));
  frame(0);
  // Before a server is chosen nobody is told, and the time goes on.
  now += 10;
  applicationDidEnterBackground();
  gameServer() = {"127.0.0.1", door.port()};
  now += 2.5;
  applicationDidEnterBackground();
  auto report = heardBy(door);
  ASSERT_TRUE(report);
  EXPECT_EQ(12.5, (*report)["_suspend_report"]["_gametime"].number());

  // Told once for each time in the foreground.
  applicationDidEnterBackground();
  EXPECT_FALSE(heardBy(door));
  applicationWillEnterForeground();
  now += 7;
  applicationDidEnterBackground();
  report = heardBy(door);
  ASSERT_TRUE(report);
  EXPECT_EQ(7, (*report)["_suspend_report"]["_gametime"].number());
  gameServer() = {};
}

TEST_F(AppTest, RemindersAreForPlayersWhoDoNotLookAtTheGame) {
  int shown = 0;
  auto run = std::exchange(host::application().run, [&](const std::vector<std::string>&) { shown++; });
  host::KorvaxAddNotification("am_vit", "lunch", "day", 1);
  frame(2);
  EXPECT_EQ(0, shown);
  applicationDidEnterBackground();
  applicationInBackground();
  EXPECT_EQ(1, shown);
  host::KorvaxCancelNotification();
  host::application().run = run;
}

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
