/*
 * Drives the client, the account server and the game server from one loop: frame() moves the clock
 * of the device on, polls the servers and lets the client take a step, and every wait here is made
 * of such frames. Taps by name look a node up in the visible tree and become touches at its
 * middle. arrive() waits for a screen and calls look(), which compares client and server and
 * stores a picture, so a test is checked along its way. The constructor has both servers running
 * before start() is called, and the destructor compares a last time before it takes the game down.
 */
#include "road.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <set>

#include "core/datatable.h"
#include "engine/director.h"
#include "engine/textinput.h"
#include "game/game.h"
#include "host/preferences.h"
#include "host/protect.h"
#include "host/settings.h"
#include "host/signin.h"
#include "net/errorinfo.h"
#include "net/request.h"
#include "sameplayer.h"
#include "support/meddler.h"
#include "support/testcard.h"
#include "support/touches.h"
#include "support/windowshapes.h"
#include "ui/guide.h"
#include "view/app.h"
#include "view/geometry.h"

namespace qv {

namespace {

constexpr double settleTime = 0.5;
// Pictures can be taken in another language and in a window of another shape; what a test reads in English
// fails then.
//     ROAD_LANGUAGE=de-DE ROAD_WINDOW=1152x768 build/test_road --gtest_filter=...
std::string wanted(const char* variable, const char* usual) {
  // An unset variable gives null, which must not reach std::string; one that is set but empty is
  // taken as it is.
  const char* value = std::getenv(variable);
  return value ? value : usual;
}
const std::string language = wanted("ROAD_LANGUAGE", "");
const std::string window = wanted("ROAD_WINDOW", "1280x768");
// atoi stops at the first character that is no digit, so "1280x768" gives 1280 here, and the next
// line reads on behind the x for 768. Without an x, find() gives npos, npos + 1 wraps to 0, and
// "900" becomes a window of 900 by 900.
const int width = std::atoi(window.c_str());
const int height = std::atoi(window.c_str() + window.find('x') + 1);
constexpr const char* user = "newcomer";
constexpr int quickHash = 4;

// The last one that is drawn lies on top.
const engine::Node* findVisible(const engine::Node& node, const std::string& name) {
  // A hidden node hides all below it. Children are asked before the node itself, so of two nested
  // nodes with one name the inner one is found.
  if (!node.visible()) return nullptr;
  const auto& children = node.children();
  for (auto child = children.rbegin(); child != children.rend(); ++child) {
    if (const engine::Node* found = findVisible(**child, name)) return found;
  }
  return node.name() == name ? &node : nullptr;
}

// The names of all that can be seen, from the top.
std::string namesInSight(const engine::Node& node) {
  if (!node.visible()) return "";
  std::string names;
  const auto& children = node.children();
  for (auto child = children.rbegin(); child != children.rend(); ++child) names += namesInSight(**child);
  return node.name().empty() ? names : names + " " + node.name();
}

// One that waits on what can be seen.
engine::NodePtr findHidden(const engine::Node& node, const std::string& name) {
  for (const engine::NodePtr& child : node.children()) {
    // Goes down through visible children alone, so whatever is found comes into sight once it is
    // made visible itself.
    if (!child->visible() && child->name() == name) return child;
    if (auto found = child->visible() ? findHidden(*child, name) : nullptr) return found;
  }
  return nullptr;
}

std::filesystem::path pictureFolder() {
  // There is a current test while its fixture is made, run and destroyed; outside of that the
  // pointer is null. The folder is named like "RefusedEnd.WoundsNobodyInTheMines".
  const auto* test = testing::UnitTest::GetInstance()->current_test_info();
  return std::filesystem::read_symlink("/proc/self/exe").parent_path() / "road" /
         (std::string(test->test_suite_name()) + "." + test->name());
}

}  // namespace

// The order counts: either port is known once its server has started, and the settings that name
// the ports are written after that. Pictures of an earlier run go first, so the folder holds those
// of this one.
Road::Road() : screen(width, height) {
  std::filesystem::remove_all(pictureFolder());
  std::filesystem::create_directories(pictureFolder());
  host::setFailureHandler([this](const std::string& failure) { failures.push_back(failure); });
  openLogins();
  host::provideSetting("account_server_port", std::to_string(logins->port()));
  returnServer();
  host::provideSetting("user", user);
  host::provideSetting("servers", "1_Home_127.0.0.1_" + std::to_string(serverPort) + "_1_1");
}

// The comparison needs the server and the signed-in client, so it comes before endGame(). The
// failures are looked at last, to count those that come up while the game ends. The handler refers
// to this object and has to be gone before it.
Road::~Road() {
  expectSamePlayer("the end");
  endGame();
  clearDataTable();
  host::getPlatform() = {};
  host::provideSetting("user", {});
  host::provideSetting("servers", {});
  host::provideSetting("account_server_port", {});
  host::setFailureHandler({});
  EXPECT_EQ(failures, std::vector<std::string>());
}

void Road::openLogins(int port) {
  logins.emplace(practice::AccountBook::Options{device.folder / "players", {}, quickHash},
                 std::launch::deferred);
  EXPECT_TRUE(logins->start(port));
}

// Accounts in memory go with the server, and so does any reference that theirs() gave out. frame()
// passes over a server that is not there.
void Road::loseServer() {
  server.reset();
}

void Road::returnServer() {
  // The port is 0 at the first start and the real one afterwards, so a server that returns is
  // found where the client's settings say. Its clock is that of the device, cut to whole seconds,
  // and a test that moves device.now moves both sides.
  server.emplace(practice::GameServer::Options{device.folder / "players", serverPort, "0",
                                               [this] { return std::int64_t(device.now); }, serverDice});
  // Looks at `logins` when it is asked, so an account server that was opened anew is used without
  // another setup here.
  server->isProven = [this](const std::string& name, const std::string& token) {
    return logins->book.isProven(name, token);
  };
  server->overheard = meddler::ear();
  EXPECT_TRUE(server->start());
  serverPort = server->port();
}

void Road::start() {
  engine::director().setFrameSize({double(width), double(height)});
  // Whoever is not guided has heard the first story, too.
  if (!guided) host::preferences().setFlag("OpeningMain", true);
  if (!language.empty()) host::preferences().setText("client_language", language);
  // startGame() may put hooks of its own in place; for a player who is not guided those from
  // before it are put back.
  const GuideHooks asBefore = guideHooks();
  startGame();
  if (!guided) guideHooks() = asBefore;
}

void Road::enterHub() {
  start();
  arrive("serverlogin");
  tap("entergame");
  // A new player who is guided begins in a battle that he may skip.
  if (guided && until([] { return currentScreen() == "battle" || currentScreen() == "main"; }) &&
      currentScreen() == "battle") {
    play(settleTime);
    engine::director().backKey();
  }
  arrive("main");
}

void Road::frame() {
  // The clock moves first, so servers and client share one moment within a frame. Polling before
  // the step lets the client find answers that are due, and polling after it takes up what the
  // step has sent.
  device.now += frameTime;
  const auto serve = [this] {
    if (logins) logins->poll();
    if (server) server->poll();
  };
  serve();
  engine::director().step(frameTime);
  serve();
}

void Road::play(double seconds) {
  // Rounds up to whole frames: 0.5 seconds in frames of 0.2 are three frames.
  for (double passed = 0; passed < seconds; passed += frameTime) frame();
}

bool Road::until(const std::function<bool()>& condition, double seconds) {
  // A condition that holds already costs no frame, and one that comes true in the last frame still
  // counts.
  for (double passed = 0; passed < seconds; passed += frameTime) {
    if (condition()) return true;
    frame();
  }
  return condition();
}

void Road::tap(engine::Point place) {
  aim();
  drag(place, place, 0);
}

void Road::tap(const std::string& name) {
  const auto area = find(name);
  ASSERT_TRUE(area) << "no " << name << " to tap " << whatIsThere();
  tapped = {area->x + area->width / 2, area->y + area->height / 2};
  tap(tapped);
}

void Road::tapTwice(const std::string& name) {
  tap(name);
  // Waits longer than the half second in which a button takes one tap, so the second touch is not
  // swallowed by that. It goes to the old place without a search, since the node may be gone.
  play(0.6);
  drag(tapped, tapped, 0);
  play(1.5);
}

void Road::waitAndTap(const std::string& name, double seconds) {
  // The result may be dropped, because tap() fails by itself when the node has not come.
  until([&] { return find(name).has_value(); }, seconds);
  play(settleTime);
  tap(name);
  play(settleTime);
}

void Road::expectRefusal(const std::string& reason, double seconds) {
  ASSERT_TRUE(until([] { return find("dialog_ok").has_value(); }, seconds))
      << "nothing says " << reason << " " << whatIsThere();
  play(settleTime);
  look("refusal");
  // An EXPECT, so that the dialog is closed even when its words are wrong.
  EXPECT_TRUE(shows(errorText(reason))) << "the last picture has other words than: " << errorText(reason);
  tap("dialog_ok");
  play(settleTime);
}

void Road::drag(engine::Point from, engine::Point to, double seconds) {
  engine::director().touch({engine::TouchPhase::Began, from});
  frame();
  for (double passed = 0; passed < seconds; passed += frameTime) {
    // Counts to the end of the coming frame, and the cap keeps the finger from going past `to`:
    // 0.3 seconds in frames of 0.2 give shares of 0.67 and 1. With 0 seconds the loop is skipped
    // and nothing is divided by zero; a tap is then a touch of two frames.
    const double share = std::min(1.0, (passed + frameTime) / seconds);
    engine::director().touch({engine::TouchPhase::Moved, from + (to - from) * share});
    frame();
  }
  engine::director().touch({engine::TouchPhase::Ended, to});
  frame();
}

void Road::type(const std::string& text) {
  ASSERT_TRUE(engine::EditBox::typeText(text)) << "no text field is open " << whatIsThere();
  frame();
}

void Road::fightUntil(const std::string& result, double seconds) {
  arrive("battle");
  fightUntil([&] { return currentScreen() == result; }, seconds);
}

void Road::fightUntil(const std::function<bool()>& condition, double seconds) {
  int frames = 0;
  ASSERT_TRUE(until(
      [&] {
        if (condition()) return true;
        // Taps by turns, 15 checks apart. The frames that a tap plays are not counted by until(),
        // so a limit of 60 seconds, with 30 frames in each, lasts at least 68: 120 taps of two
        // frames come on top.
        if (++frames % 30 == 0) tap(engine::Point{380, 86});
        if (frames % 30 == 15) tap(engine::Point{700, 256});
        // Asked again, since the taps have played frames in which the fight may have ended.
        return condition();
      },
      seconds));
}

void Road::arrive(const std::string& name, double seconds) {
  ASSERT_TRUE(until([&] { return currentScreen() == name; }, seconds))
      << "no " << name << " after " << seconds << " s " << whatIsThere();
  play(settleTime);
  look(name);
}

std::string Road::whatIsThere() {
  // Callers stream this into an assertion, which evaluates it upon failure alone, so no picture
  // `lost` is taken on a good way.
  look("lost");
  const auto scene = engine::director().runningScene();
  return "on the screen " + currentScreen() +
         ", but from the top:" + (scene ? namesInSight(*scene) : " nothing");
}

void Road::look(const std::string& name) {
  expectSamePlayer(name);
  engine::director().draw(screen);
  const engine::Image picture = screen.capture();
  const std::string number = std::to_string(++pictures);
  // Pads to two digits so that files sort in order: 3 becomes "03", 12 and 123 stay.
  const auto file = pictureFolder() /
                    (std::string(2 - std::min<size_t>(2, number.size()), '0') + number + "-" + name + ".png");
  EXPECT_TRUE(engine::writeImage(picture, file));
  std::set<uint32_t> colours;
  // Looks at one pixel in 64, which is 15360 of a picture of 1280 by 768, and wants more than 100
  // colours among them.
  for (int y = 0; y < picture.height; y += 8) {
    for (int x = 0; x < picture.width; x += 8) colours.insert(picture.row(y)[x]);
  }
  EXPECT_GT(colours.size(), 100u) << "next to nothing on " << file;
  // The card that the processor plays is slow, so it is asked when somebody wants to know.
  static const bool askCard = std::getenv("WITH_CARD") != nullptr;
  if (!askCard) return;
  // Made once for all tests of the process, with the size of the first picture; the window keeps
  // that size throughout.
  static TestCard card(picture.width, picture.height);
  SCOPED_TRACE(file);
  card.expectSame(picture);
}

std::string Road::differencesFromServer() {
  const practice::Account* account = server ? server->accounts.find(getPuid()) : nullptr;
  const bool mayKnow = player.initialized && openRequests() == 0 && !isDisconnected();
  // Put off into a lambda because `account` may be null; the && below reaches it after that has
  // been ruled out.
  const auto isSignedIn = [&] {
    return getSessionKey() == std::to_string(account->player.record()["_sessionid"].integer());
  };
  return account && mayKnow && isSignedIn() ? differences(player, account->player) : "";
}

void Road::expectSamePlayer(const std::string& station) {
  if (haveParted) return;
  const std::string found = differencesFromServer();
  haveParted = !found.empty();
  if (haveParted)
    ADD_FAILURE() << "client and server hold different players at " << station << ":\n" << found;
}

std::string Road::currentScreen() {
  const SceneObjectPtr scene = getCurrentScene();
  return scene ? scene->identity : "";
}

bool Road::shows(const std::string& text) {
  using namespace ui::shapes;
  Sight sight;
  sight.visit(*engine::director().topScene());
  return std::ranges::any_of(sight.drawn, [&](const Drawn& one) {
    // More than half of the surface has to lie in the part that is shown: of a text of 100 by 20,
    // a strip of 60 by 20 is enough and one of 50 by 20 is not.
    const bool canBeRead = surface(one.seen().intersection(shownPart())) > surface(one.area) / 2;
    return one.isText && one.what == text && canBeRead && !one.isCut;
  });
}

std::optional<engine::Rect> Road::find(const std::string& name) {
  const auto scene = engine::director().runningScene();
  const engine::Node* node = scene ? findVisible(*scene, name) : nullptr;
  if (!node) return std::nullopt;
  return getNodeSize(std::const_pointer_cast<engine::Node>(node->shared_from_this()), true);
}

void Road::reveal(const std::string& name) {
  const auto scene = engine::director().runningScene();
  const auto node = scene ? findHidden(*scene, name) : nullptr;
  ASSERT_TRUE(node) << "no hidden " << name << " on the screen " << currentScreen();
  node->setVisible(true);
}

Player& Road::theirs() {
  // Needs a running server and a player who has signed in at least once, as neither is checked.
  // Take the reference anew after returnServer().
  return server->accounts.find(user)->player;
}

}  // namespace qv
