#include "screens/roomforwords.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <optional>
#include <typeinfo>

#include "core/datatable.h"
#include "core/localstring.h"
#include "engine/director.h"
#include "engine/pixelrenderer.h"
#include "net/load.h"
#include "net/request.h"
#include "net/requestentry.h"
#include "player/session.h"
#include "player/stages.h"
#include "support/windowshapes.h"
#include "tables/units.h"
#include "ui/back.h"
#include "ui/basescene.h"
#include "ui/dialog.h"
#include "ui/draglist.h"
#include "ui/widget/load.h"

namespace qv::ui {

namespace {

using namespace shapes;

const char* const languages[] = {"en-US", "de-DE", "ru-RU", "pt-BR", "tr-TR", "ko-KR"};

// The clock of the device, which moves with the frames.
double now = 1789000000;  // in September, whose name is long

// Points by which words may reach over an edge before anybody sees it.
constexpr double tolerance = 2;

// The height of letters, in points, below which a text is only a grey line.
constexpr double smallestLetters = 7;

bool holdsMiddle(const Drawn& picture, const Drawn& text) {
  const bool together = picture.clip == text.clip;
  const Rect area = together ? text.area : text.seen();
  return surface(area) > 0 && (together ? picture.area : picture.seen())
                                  .contains({area.x + area.width / 2, area.y + area.height / 2});
}

// What two things share. In the same list they are neighbours even where the player has to scroll.
Rect shared(const Drawn& one, const Drawn& other) {
  if (one.clip == other.clip) return one.area.intersection(other.area);
  return one.seen().intersection(other.seen());
}

bool isIcon(const Drawn& picture) {
  return picture.area.width < 100 && picture.area.height < 100;
}

// An amount or a level at the corner of an icon may reach over its edge.
bool isMark(const Drawn& text, const Drawn& picture) {
  return isIcon(picture) && text.area.width < picture.area.width * 0.6;
}

// The place of the uppermost picture below a text that holds its middle and is as high as the text.
std::optional<size_t> boardBelow(const std::vector<Drawn>& drawn, size_t text) {
  for (size_t i = text; i-- > 0;) {
    const Drawn& below = drawn[i];
    if (below.isText || !holdsMiddle(below, drawn[text]) || isMark(drawn[text], below)) continue;
    if (below.area.height >= drawn[text].area.height * 0.9) return i;
  }
  return std::nullopt;
}

// Frames are hollow, masks and shades only darken, and a card is held over the screen for a moment.
bool hides(const Drawn& picture) {
  const auto has = [&](const char* word) { return picture.what.find(word) != std::string::npos; };
  return !picture.isText && !has("frame") && !has("mask") && !has("shade") && !has("tip");
}

// True for a picture that stands beside texts, such as an icon or a coin, and not behind them.
bool isNeighbour(const Drawn& picture, const Drawn& text) {
  return isIcon(picture) && !holdsMiddle(picture, text) && picture.area.height < text.area.height * 5;
}

std::string by(double length) {
  return " by " + std::to_string(int(std::lround(length)));
}

// What lies at the ends of the lists below a node and can't be pulled into sight, a line for each end.
void findBeyondReach(const Node& node, std::vector<std::string>& found) {
  if (!node.visible()) return;
  for (const NodePtr& child : node.children()) {
    findBeyondReach(*child, found);
    const auto list = std::dynamic_pointer_cast<DragList>(child);
    if (!list || !list->visible()) continue;
    const Rect window = onScreen(*list, list->cliprect);
    const auto look = [&](const std::function<bool(Point middle)>& isBeyond) {
      Sight sight;
      sight.visit(*list->listLayer);
      for (const Drawn& one : sight.drawn) {
        const Rect area = one.seen();
        if (surface(area) == 0 || !isBeyond({area.x + area.width / 2, area.y + area.height / 2})) continue;
        return found.push_back(one.what + " can't be pulled into sight");
      }
    };
    list->reset();
    look([&](Point middle) { return middle.x < window.x || middle.y > top(window); });
    list->setListPos(list->endPosition());
    look([&](Point middle) { return middle.x > right(window) || middle.y < window.y; });
  }
}

// For whoever wants to look: a picture of the running scene in the folder that QV_PICTURES names.
void keepPicture(const std::string& language) {
  const char* folder = std::getenv("QV_PICTURES");
  if (!folder) return;
  const Size window = engine::director().frameSize();
  engine::PixelRenderer renderer(int(window.width), int(window.height));
  engine::director().draw(renderer);
  const auto* test = testing::UnitTest::GetInstance()->current_test_info();
  engine::writeImage(renderer.capture(), std::string(folder) + "/" + test->name() + "." + language + ".png");
}

}  // namespace

std::vector<std::string> crampedWords(const NodePtr& root) {
  Sight sight;
  sight.visit(*root);
  const std::vector<Drawn>& drawn = sight.drawn;
  std::vector<std::string> found;
  if (std::none_of(drawn.begin(), drawn.end(), [](const Drawn& one) { return one.isText; })) {
    found.push_back("there are no words to be seen");
  }
  for (size_t i = 0; i < drawn.size(); ++i) {
    const Drawn& text = drawn[i];
    if (!text.isText) continue;
    const std::string words = "\"" + text.what + "\"";
    const Rect& area = text.area;
    if (text.clip) {
      if (double cut = overhang(area, text.clip->intersection(shownPart())); cut > tolerance)
        found.push_back(words + " is cut" + by(cut));
    } else {
      if (lost(area) > tolerance) found.push_back(words + " runs off the screen" + by(lost(area)));
    }
    if (text.letters < smallestLetters - 0.01) {
      found.push_back(words + " is too small to read");
    }
    if (text.isCut) found.push_back(words + " lacks its end");
    for (size_t above = i + 1; above < drawn.size(); ++above) {
      if (hides(drawn[above]) && surface(shared(text, drawn[above])) > surface(area) / 5)
        found.push_back(words + " lies below " + drawn[above].what);
    }
    const std::optional<size_t> board = boardBelow(drawn, i);
    if (board) {
      const Rect& room = drawn[*board].area;
      const Rect shown = drawn[*board].clip == text.clip ? area : text.seen();
      const double out = std::max({overhang(area, room), room.y - shown.y, top(shown) - top(room)});
      if (out > tolerance) found.push_back(words + " leaves " + drawn[*board].what + by(out));
    }
    // What was drawn before the board lies covered below it.
    for (size_t k = board ? *board + 1 : 0; k < drawn.size(); ++k) {
      const Drawn& other = drawn[k];
      // A pair of texts is told once; two alike are a text and its shadow.
      if (other.isText ? k <= i || other.what == text.what : !isNeighbour(other, text)) continue;
      const Rect both = shared(text, other);
      if (both.width <= tolerance || both.height <= tolerance) continue;
      found.push_back(words + (other.isText ? " meets \"" + other.what + "\"" : " meets " + other.what) +
                      by(both.width));
    }
  }
  return found;
}

RoomForWords::RoomForWords() {
  host::device().clock = [] { return now; };
  needLoadFiles() = {resource_manager::load, network::load, widget::load};
  auto first = [] { return std::make_shared<BaseScene>("first"); };
  start({first, first});
  FailuresFailTheTest::hear();
  session().server = std::string("1");
}

RoomForWords::~RoomForWords() {
  setCurrentLanguage("en-US");
  clearDataTable();
}

void RoomForWords::meetPlayer() {
  Message user = downmsg("user");
  user["_name_card"]["_name"] = "MWMWMWMWMWMWMW";
  user["_level"] = 90;
  user["_money"] = 123456789;
  user["_rmb"] = 1234567;
  user["_recharge_sum"] = 100000;
  user["_vitality"]["_current"] = 619;
  user["_vitality"]["_lastchange"] = std::int64_t(now);
  player = Player();
  player.setup(user);
  player.initialized = true;
  for (int hero : heroIds()) player.addHero(hero);
  for (int stage = 1; stage <= 120; ++stage) setStageStars(player, stage, 3);
}

int RoomForWords::longestOf(const std::string& table, const std::string& column) {
  int longest = 0;
  double width = -1;
  for (const auto& [key, entry] : getDataTable(table)->levels().entries) {
    const double present = entry.row ? engine::measureText((*entry.row)[column].text(), "", 20).width : 0;
    if (present <= width) continue;
    width = present;
    longest = int(key.number);
  }
  return longest;
}

void RoomForWords::settle(double seconds) {
  for (double passed = 0; passed < seconds; passed += 0.1) {
    now += 0.1;
    if (auto scene = getCurrentScene()) scene->update(0.1);
    engine::director().step(0.1);
  }
}

void RoomForWords::receive(const std::function<void(Message& message)>& fill) {
  Message message = downmsg("down_msg");
  fill(message);
  dispatch(message);
}

void RoomForWords::expectRoom(const NodePtr& root) {
  std::string found;
  for (const std::string& line : crampedWords(root)) found += "\n  " + line;
  if (!found.empty()) ADD_FAILURE() << currentLanguage() << found;
}

void RoomForWords::expectButtons() {
  EXPECT_EQ(lostButtons(), std::vector<std::string>());
  std::vector<std::string> found;
  findBeyondReach(*engine::director().runningScene(), found);
  EXPECT_EQ(found, std::vector<std::string>());
}

// On the hub and at the sign-in it asks whether to quit. A battle is paused and goes on.
void RoomForWords::expectWayOut() {
  constexpr int enough = 12;
  const auto isOut = [] {
    return getCurrentScene()->identity == "battle" || (getSceneCount() == 0 && isDialogOpen());
  };
  engine::director().touch({engine::TouchPhase::Cancelled, {}});  // a finger that still rests on something
  const int asked = openRequests();
  for (int presses = 0; presses < enough && !isOut(); ++presses) {
    const SceneObject& screen = *getCurrentScene();
    const bool onlyStandsBelow = typeid(screen) == typeid(BaseScene);
    EXPECT_TRUE(onlyStandsBelow || getSceneCount() == 0 || hasWayOut(engine::director().runningScene()))
        << "the screen " << screen.identity << " does not say how the player leaves it";
    engine::director().backKey();
    settle(1);
  }
  EXPECT_TRUE(isOut()) << "the back key does not lead out of it";
  EXPECT_EQ(openRequests(), asked) << "the back key has the server do something";
}

void RoomForWords::check(const std::function<void()>& open, double rest) {
  const Size* window = windows;
  for (const char* language : languages) {
    setCurrentLanguage(language);
    clearDataTable();
    // Some pictures have words on them.
    engine::spriteFrameCache().removeAll();
    engine::textureCache().removeAll();
    meetPlayer();
    engine::director().setFrameSize(*window);
    if (++window == std::end(windows)) window = windows;
    replaceAllScenes(std::make_shared<BaseScene>("hub", ScreenOptions{.place = StackPlace::hub}));
    pushScene(std::make_shared<BaseScene>("words"));
    settle();
    open();
    settle(rest);
    expectRoom(engine::director().runningScene());
    keepPicture(language);
    expectButtons();
    if (!wantsAnswer) expectWayOut();
  }
}

}  // namespace qv::ui
