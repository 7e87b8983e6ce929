#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/director.h"
#include "host/files.h"
#include "host/protect.h"
#include "support/touches.h"
#include "ui/controllers/listview.h"
#include "ui/layout/chaos.h"
#include "ui/layout/panel.h"
#include "ui/widget/complexlabel.h"
#include "ui/widget/richtext.h"

using namespace qv;
using namespace qv::ui;

// Every layout in the package loads without a mistake.
TEST(Layout, AllFilesAreSound) {
  // Each mistake is reported as a failure of its own, so one run shows them all and not just the
  // first.
  for (const auto& file : std::filesystem::directory_iterator(host::packagedFolder() / "layout")) {
    for (const std::string& mistake : checkLayoutFile(file.path().stem())) ADD_FAILURE() << mistake;
  }
}

namespace {

// The package with layouts of its own.
class LayoutFileTest : public testing::Test {
 protected:
  // The folder holds links to everything in the real package except the layouts, so texts and
  // pictures are still found. The process number in its name keeps runs side by side apart.
  void SetUp() override {
    real = host::packagedFolder();
    folder = std::filesystem::temp_directory_path() / ("qv_layout_test_" + std::to_string(getpid()));
    std::filesystem::create_directories(folder / "layout");
    for (const auto& entry : std::filesystem::directory_iterator(real)) {
      if (entry.path().filename() == "layout") continue;
      std::filesystem::create_directory_symlink(entry.path(), folder / entry.path().filename());
    }
    host::setPackagedFolder(folder);
  }
  // The real folder is set again before the other one goes. Removing takes away the links
  // themselves and does not follow them into the package.
  void TearDown() override {
    host::setPackagedFolder(real);
    std::filesystem::remove_all(folder);
  }
  void write(const std::string& name, const std::string& content) {
    // The stream is a temporary and closes at the end of the statement, so the content is on disk
    // when the checker reads it.
    std::ofstream(folder / "layout" / (name + ".yaml")) << content;
  }
  std::filesystem::path real, folder;
};

TEST_F(LayoutFileTest, NamesFileAndLineOfEveryMistake) {
  write("faulty",
        "window:\n"
        "  - t: Sprit\n"
        "  - t: Sprite\n"
        "    base: {name: a, colour: 3}\n"
        "    config: {scale: big}\n"
        "  - t: Label\n"
        "    base: {parent: b, text: \"X\", fontinfo: no_such_style}\n"
        "    config: {shadow: {colour: 1}}\n"
        "  - t: Label\n"
        "    base: {text: CHATCONFIG.CONFRIM, size: 150}\n"
        "    layout: {position: [40, 2000]}\n"
        "    layout: {position: [40, 40O]}\n"
        "  - t: Sprite\n"
        "    base: {res: UI/alpha/HVGA/bakbtn.png}\n");
  auto mistakes = checkLayoutFile("faulty");
  // The order is that in which the checker finds them, not that of the lines: first unknown types
  // and keys, then the parent that does not exist and the repeated key, then texts, sizes and
  // pictures. Misspelt names of texts and pictures come with the nearest one that exists.
  std::vector<std::pair<std::string, std::string>> expected = {
      {"layout/faulty.yaml:2:", "Sprit"},
      {"layout/faulty.yaml:4:", "colour"},
      {"layout/faulty.yaml:5:", "scale"},
      {"layout/faulty.yaml:7:", "fontinfo"},
      {"layout/faulty.yaml:8:", "colour"},
      {"layout/faulty.yaml:6:", "\"b\""},
      {"layout/faulty.yaml:12:", "second time"},
      {"layout/faulty.yaml:10:", "\"CHATCONFIG.CONFIRM\"?"},
      {"layout/faulty.yaml:10:", "150 is out of range"},
      {"layout/faulty.yaml:9:", "outside of the screen"},
      {"layout/faulty.yaml:14:", "backbtn.png\"?"}};
  // Asserted, because the loop indexes mistakes by the number of those expected.
  ASSERT_EQ(mistakes.size(), expected.size());
  for (size_t i = 0; i < expected.size(); ++i) {
    EXPECT_TRUE(mistakes[i].starts_with(expected[i].first)) << mistakes[i];
    EXPECT_NE(mistakes[i].find(expected[i].second), std::string::npos) << mistakes[i];
  }
}

TEST_F(LayoutFileTest, BuildsAPanelWhoseRowsAndButtonsCallTheScreen) {
  write("members",
        "list:\n"
        "  - layerName: main\n"
        "    touchInfo: {iPriority: -10, bSwallowsTouches: true, alert: true}\n"
        "    uiRes:\n"
        "      - t: ListView\n"
        "        base: {name: members, cliprect: [0, 0, 400, 400], handleName: onRow, heightInner: \"5\"}\n"
        "        itemConfig:\n"
        "          - t: SpriteButton\n"
        "            base: {name: kick, handleName: onKick}\n"
        "            layout: {anchor: [0, 1]}\n"
        "            config: {scaleSize: [300, 50]}\n"
        "          - t: Label\n"
        "            base: {name: title, text: \"\", size: 20}\n"
        "            layout: {anchor: [0, 1], position: [0, -40]}\n"
        "            listData: true\n"
        "  - layerName: later\n"
        "    delayLoad: true\n"
        "    uiRes:\n"
        "      - t: Layer\n"
        "        base: {name: hidden}\n");
  EXPECT_EQ(checkLayoutFile("members").size(), 1u);  // the number in quotes
  auto scene = make<engine::Scene>();
  engine::director().push(scene);
  host::setFailureHandler({});  // it is told again when the panel is built
  std::string calls;
  // The names in the layout find their handlers here, so they are entered before the panel is
  // built.
  PanelLogic logic;
  logic.on("onKick", [&](int index) { calls += "kick" + std::to_string(index) + " "; });
  logic.onRow("onRow", [&](ListRow&, Point, int index) { calls += "row" + std::to_string(index) + " "; });
  Panel panel(scene, layerList("members", "list"), logic);
  engine::director().step(0.01);
  // A layer with delayLoad is not built with the panel. Asking for the layer builds it, and then
  // its nodes are there.
  EXPECT_EQ(panel.node("hidden"), nullptr);
  EXPECT_NE(panel.layer("later").ui["hidden"], nullptr);

  auto list = panel.control<ListView>("members");
  // The text goes into the label marked listData. Rows count from 1, so the second is Bob.
  for (const char* name : {"Ann", "Bob", "Cid"}) list->addItem({name});
  EXPECT_EQ(list->getListData(2)->controllers.get<Label>("title")->text(), "Bob");
  // As while a window zooms in.
  scene->setScale(0.1);
  // A row is measured in the units of the list, so one added at a tenth of the scale is as high as
  // the others.
  EXPECT_EQ(list->addItem({"Dan"}).size.height, list->getListData(1)->size.height);
  scene->setScale(1);
  list->removeItem(1);
  // Rows hang down from their upper left corner, so a point inside has a negative y.
  Point row = list->getListData(2)->itemNode->convertToWorld({20, -20});
  tapScreen(row.x, row.y);
  engine::director().step(0.01);
  // With Ann gone, Cid has moved up to row 2, and the handlers get the new number. The tap reaches
  // the button first and then the row around it.
  EXPECT_EQ(calls, "kick2 row2 ");
  engine::director().reset();
}

TEST_F(LayoutFileTest, RowsAndPanelsMayGoWhileAFingerIsOnThem) {
  write("guests",
        "list:\n"
        "  - layerName: main\n"
        "    touchInfo: {iPriority: 0}\n"
        "    uiRes:\n"
        "      - t: ListView\n"
        "        base: {name: members, cliprect: [0, 0, 400, 400], downhandleName: down, uphandleName: up}\n"
        "        itemConfig:\n"
        "          - t: SpriteButton\n"
        "            base: {name: button, downHandleName: press}\n"
        "            layout: {anchor: [0, 1]}\n"
        "            config: {scaleSize: [300, 90]}\n");
  auto scene = make<engine::Scene>();
  engine::director().push(scene);
  std::string calls;
  // The button calls whatever this holds at the moment, so the same layout serves for different
  // deeds at a press.
  std::function<void()> pressed = [] {};
  PanelLogic logic;
  logic.on("press", [&](int) { pressed(); });
  logic.onRow("down", [&](ListRow&, Point, int) { calls += "down "; });
  logic.onRow("up", [&](ListRow&, Point, int) { calls += "up "; });
  // Held by a pointer of its own so that a handler can destroy it.
  auto panel = std::make_unique<Panel>(scene, layerList("guests", "list"), logic);
  engine::director().step(0.01);
  auto list = panel->control<ListView>("members");
  const auto touch = [](TouchPhase phase, double y) { engine::director().touch({phase, {50, y}}); };
  const auto fill = [&] {
    for (int i = 0; i < 10; ++i) list->addItem({});
  };
  fill();
  // What a press lights up goes out when the finger scrolls.
  touch(TouchPhase::Began, 350);
  // Four moves of 10 points turn the press into a scroll. That calls the up handler, and lifting
  // the finger afterwards must not call it again.
  for (double y = 360; y < 400; y += 10) touch(TouchPhase::Moved, y);
  touch(TouchPhase::Ended, 390);
  EXPECT_EQ(calls, "down up ");

  list->dragList->reset();
  pressed = [&] { list->clear(); };
  touch(TouchPhase::Began, 350);
  touch(TouchPhase::Ended, 350);
  // Nothing is added: with the rows cleared by the button, neither down nor up may be called for a
  // row that is gone.
  EXPECT_EQ(calls, "down up ");

  fill();
  // Gives up this test's hold on the list, so that it can go together with the panel.
  list.reset();
  // The panel is destroyed from inside a handler that it called itself, and the Ended that follows
  // finds nothing left to work on.
  pressed = [&] { panel = nullptr; };
  touch(TouchPhase::Began, 350);
  touch(TouchPhase::Ended, 350);
  EXPECT_EQ(panel, nullptr);
  engine::director().reset();
}

TEST(ComplexLabel, ChangesItsTextInPlace) {
  ComplexLabel label("Costs <icon:diamond> 5");
  label.setColor({255, 0, 0});
  const double width = label.contentSize().width;
  // The colour was set before this text came, and the pieces made for the new text must take it
  // over.
  label.setString("Costs <icon:diamond> 500 today");
  EXPECT_GT(label.contentSize().width, width);
  const auto& pieces = label.children()[0]->children();
  ASSERT_EQ(pieces.size(), 3u);
  EXPECT_EQ(pieces[2]->color(), (Color3{255, 0, 0}));
  EXPECT_EQ(pieces[1]->color(), (Color3{255, 255, 255}));  // icons keep theirs
}

TEST(RichText, LaysOutSegmentsInLines) {
  RichText text;
  // <> ends a line, and text outside of the brackets is dropped. The bar in a|b belongs to the
  // words, since they come last.
  text.setString("<text|normal_button|Gold ><text|normal_button|12><><text|title_yellow|a|b>ignored");
  const auto& pieces = text.node()->children();
  ASSERT_EQ(pieces.size(), 3u);
  EXPECT_EQ(pieces[1]->position().x, pieces[0]->contentSize().width);
  EXPECT_EQ(pieces[2]->position().x, 0);
  // Lines go downwards from 0, so the second has a negative y.
  EXPECT_LT(pieces[2]->position().y, 0);
  EXPECT_EQ(std::dynamic_pointer_cast<Label>(pieces[2])->text(), "a|b");
}

TEST(RichText, FingersHitItsLinksAboveAndBelowTheLine) {
  constexpr double height = 20;
  // The kind in the markup chooses the maker of the label, here a plain node of a known size.
  SuperLink::labels()["tag"] = [](const std::string&) {
    auto tag = make<Node>();
    tag->setContentSize({100, height});
    return tag;
  };
  for (const double anchor : {0.0, 0.5, 1.0}) {
    RichText text;
    text.setAnchor({0, anchor});
    text.setString("<link|tag|1>");
    // The middle of the line moves with the anchor: 10, 0 and -10. From there a finger may be off
    // by 20 either way, twice what the line itself covers. With the anchor 0, the points -9 and 29
    // hit while -11 and 31 miss.
    const double middle = (0.5 - anchor) * height;
    for (const double away : {-1.0, 1.0}) {
      EXPECT_TRUE(text.isContainPoint({50, middle + away * (height - 1)})) << anchor;
      EXPECT_FALSE(text.isContainPoint({50, middle + away * (height + 1)})) << anchor;
    }
  }
}

TEST(RichText, KeepsOtherPeoplesWordsOutOfTheMarkup) {
  // The signs of the markup become their full-width twins, which look alike but open no segment.
  EXPECT_EQ(escapeMarkup("<sprite|x> hi"), "＜sprite｜x＞ hi");
  const std::string words(40, 'W');
  // The bar between the words is turned into a slash, so the width of 440 stands alone in the last
  // place.
  EXPECT_EQ(confineMarkup("<text|chat_content|" + words + "|" + words + ">"),
            "<text|chat_content|" + words + "/" + words + "|440>");
  // Short words go through as they are; the sprite is left out, the line break and the link stay.
  EXPECT_EQ(confineMarkup("<text|chat_content|hi><sprite|x><><link|pvp|fight>"),
            "<text|chat_content|hi><><link|pvp|fight>");
  // A width asked for is held between 100 and 440. nan compares false with every number, so it
  // needs a settled answer too and gets the upper end.
  for (const auto& [asked, given] : std::initializer_list<std::pair<const char*, const char*>>{
           {"1", "100"}, {"-inf", "100"}, {"400", "400"}, {"1e300", "440"}, {"inf", "440"}, {"nan", "440"}}) {
    EXPECT_EQ(confineMarkup(std::string("<text|chat_content|hi|") + asked + ">"),
              std::string("<text|chat_content|hi|") + given + ">");
  }
}

TEST(WrapLines, CutsLabelsWhereARowEnds) {
  Element label;
  label.t = "Label";
  std::string text;
  for (int i = 0; i < 100; ++i) text += "字";
  label.base = Value::record({{"name", "long"}, {"text", text}, {"size", 20}});
  Element line;
  line.base = Value::table();
  line.ui = {label};
  Element flow;
  flow.base = Value::record({{"width", 800}});
  flow.ui = {line};
  auto rows = wrapLines(flow);
  // At size 20 a row of 800 holds 40 of these signs, so 100 of them make rows of 40, 40 and 20.
  ASSERT_EQ(rows.size(), 3u);
  EXPECT_EQ(rows[2].ui[0].base["name"].text(), "long_3");
  // size() counts bytes, and each of these signs takes three in UTF-8.
  EXPECT_EQ(rows[2].ui[0].base["text"].text().size(), 20u * 3);
}

// A fault in a layout costs the handler that needs the missing node, not the game.
TEST(Layout, SaysWhichNodeIsMissing) {
  NodeTable ui;
  EXPECT_FALSE(ui["title"]);
  // setString puts up with a missing label, so a text without a place does no harm.
  setString(ui.get<Label>("title"), "nobody minds");
  try {
    // Using the missing label directly throws, and the message names the node that was asked for.
    ui.get<Label>("title")->setVisible(true);
    FAIL();
  } catch (const std::logic_error& failure) {
    EXPECT_STREQ(failure.what(), "the layout holds no \"title\"");
  }
}

}  // namespace
