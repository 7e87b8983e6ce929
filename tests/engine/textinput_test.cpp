/*
 * Sends keys, composed letters, clicks and Tab to text boxes and compares what a box holds,
 * text(), with what its label displays, shown(). The key functions are static and name no box, so
 * their input goes to the box that has the keyboard. That makes the order matter: a box is opened
 * first, then typed into, then read. Each test gets a new fixture and with it a new box in the
 * scene of StageTest.
 */
#include "engine/textinput.h"

#include "stage.h"

namespace engine {
namespace {

class EditBoxTest : public StageTest {
 protected:
  // Members are initialised before this body runs, so box already exists here although it is
  // declared further down.
  EditBoxTest() { scene->addChild(box); }
  // Relies on the label being the last child of the box. With another kind of node there the cast
  // gives null and the call to text() would fail.
  std::string shown() const { return std::dynamic_pointer_cast<Label>(box->children().back())->text(); }

  std::shared_ptr<EditBox> box = make<EditBox>(Size{200, 30}, nullptr);
};

TEST_F(EditBoxTest, OnlyOpeningTheKeyboardTakesInput) {
  box->setPosition(100, 100);
  // A tap alone leaves the keyboard shut here, so the letter that follows goes nowhere.
  tap(100, 100);
  EditBox::typeText("a");
  EXPECT_EQ("", box->text());

  box->openKeyBoard();
  // Line breaks are dropped from typed text: this adds "a", and the next call adds nothing.
  EditBox::typeText("a\n");
  EditBox::typeText("\n");
  EditBox::typeText("ö好b");
  // Erases by character and not by byte. The three letters just typed take two, three and one
  // bytes in UTF-8; two backspaces remove "b" and the whole "好".
  EditBox::typeBackspace();
  EditBox::typeBackspace();
  EXPECT_EQ("aö", box->text());
  // Return ends the input, which is why the "c" after it is not taken.
  EditBox::typeReturn();
  EditBox::typeText("c");
  EXPECT_EQ("aö", box->text());
}

// A Korean syllable, for instance, from its first letter on.
TEST_F(EditBoxTest, ShowsWhatIsStillBeingComposed) {
  box->openKeyBoard();
  EditBox::typeText("안");
  // Letters under composition appear in the label but not in text() until they are typed for good.
  EditBox::composeText("녀");
  EXPECT_EQ("안녀", shown());
  EXPECT_EQ("안", box->text());
  EditBox::typeText("녕");
  // The finished syllable came through typeText, and the empty composition leaves nothing of "녀"
  // behind.
  EditBox::composeText("");
  EXPECT_EQ("안녕", shown());
  EditBox::composeText("하");
  // Closing keeps what was still being composed, so "하" moves into the text.
  box->closeKeyBoard();
  EXPECT_EQ("안녕하", box->text());
}

TEST_F(EditBoxTest, TakesSoManyCharactersAndNoMore) {
  box->setMaxLength(3);
  box->openKeyBoard();
  // The limit counts characters: of these four, twelve bytes in all, three stay.
  EditBox::typeText("好好好好");
  EXPECT_EQ("好好好", box->text());
  // A full box has no room for a composition either, so the label does not change.
  EditBox::composeText("하");
  EXPECT_EQ("好好好", shown());
  EditBox::composeText("");
  // Marks the last of the three characters. Typing replaces it, which frees one place: "a" fits
  // and "b" is dropped.
  EditBox::typeStep(CaretStep::letterBack, true);
  EditBox::typeText("ab");
  EXPECT_EQ("好好a", box->text()) << "there is room for what was marked";
}

// Each case begins with the caret after "two ". "|" is the caret, what is marked stands in brackets.
TEST_F(EditBoxTest, KnowsTheKeysOfAnyField) {
  using Step = CaretStep;
  // Returns a function and presses nothing yet, so that the table below can list keys to be
  // pressed later. The arguments are captured by value because they are gone by then.
  const auto step = [](Step step, bool marks = false) { return [=] { EditBox::typeStep(step, marks); }; };
  const auto erase = [](Step step) { return [=] { EditBox::typeErase(step); }; };
  const auto type = [] { EditBox::typeText("x"); };
  // One row is the keys in order, the text expected afterwards and the marked part. For example,
  // wordOn with marking selects "ёж"; a plain letterBack then only drops the mark and goes to its
  // front, so "x" lands before "ё" and not between the two letters.
  struct {
    std::vector<std::function<void()>> keys;
    const char* text;
    const char* marked;
  } const cases[] = {
      {{step(Step::letterBack), type}, "one twox ёж", ""},
      {{step(Step::letterOn), type}, "one two ёxж", ""},
      {{step(Step::wordBack), type}, "one xtwo ёж", ""},
      {{step(Step::wordOn), type}, "one two ёжx", ""},
      {{step(Step::start), type}, "xone two ёж", ""},
      {{erase(Step::letterOn)}, "one two ж", ""},
      {{erase(Step::wordBack)}, "one ёж", ""},
      {{step(Step::wordOn, true)}, "one two ёж", "ёж"},
      {{step(Step::wordOn, true), step(Step::letterBack), type}, "one two xёж", ""},
      {{step(Step::wordBack, true), erase(Step::letterBack)}, "one ёж", ""},
      {{step(Step::start, true), type}, "xёж", ""},
      {{EditBox::markAll}, "one two ёж", "one two ёж"},
      {{EditBox::markAll, EditBox::cut}, "", ""},
  };
  for (const auto& one : cases) {
    // The box serves all rows, so it is closed, filled and opened again to keep a mark or caret of
    // the last row out of this one.
    box->closeKeyBoard();
    box->setText("one two ёж");
    box->openKeyBoard();
    // An opened box has its caret at the end; one word back puts it before "ёж", where the rows
    // expect it.
    EditBox::typeStep(CaretStep::wordBack, false);
    for (const auto& key : one.keys) key();
    // The pointer difference is the number of the row, counted from 0, and shows which one failed.
    EXPECT_EQ(one.text, box->text()) << &one - cases;
    EXPECT_EQ(one.marked, EditBox::copy()) << &one - cases;
  }
}

TEST_F(EditBoxTest, TabLeadsThroughWhatIsInSight) {
  const auto hidden = make<EditBox>(Size{200, 30}, nullptr), second = make<EditBox>(Size{200, 30}, nullptr);
  for (const auto& other : {hidden, second}) scene->addChild(other);
  // It was added between the other two, so Tab has to step over it to reach the second.
  hidden->setVisible(false);
  box->openKeyBoard();
  EditBox::typeText("first");
  EditBox::typeTab(false);
  EditBox::typeText("second");
  EXPECT_EQ("second", second->text());
  // From the last visible box Tab goes round to the first, and with true it goes back again.
  // Arriving marks the whole text, so "anew" replaces "second", while "first" stays since nothing
  // is typed there.
  EditBox::typeTab(false);
  EditBox::typeTab(true);
  EditBox::typeText("anew");
  EXPECT_EQ("first", box->text());
  EXPECT_EQ("anew", second->text());
  // Alone, it goes on where it was.
  box->setVisible(false);
  // With no other box in sight the keyboard stays here and nothing gets marked, so "!" is
  // appended.
  EditBox::typeTab(false);
  EditBox::typeText("!");
  EXPECT_EQ("anew!", second->text());
}

TEST_F(EditBoxTest, TheFirstLetterTakesThePlaceOfASuggestion) {
  // The second round suggests into a box that is already open and still holds "Gr" from the first.
  // Either way "G" replaces everything and "r" is added behind it.
  for (bool opensFirst : {false, true}) {
    if (opensFirst) box->openKeyBoard();
    box->suggestText("StoneMole");
    box->openKeyBoard();
    EditBox::typeText("G");
    EditBox::typeText("r");
    EXPECT_EQ("Gr", box->text());
    box->closeKeyBoard();
  }
}

TEST_F(EditBoxTest, TheMouseSetsTheCaretAndMarks) {
  box->setPosition(100, 100);
  box->setText("iiii wwww");
  box->openKeyBoard();
  // The words have letters of different shapes, so the place of the caret is measured and not
  // counted. Four units of margin plus this width is where "wwww" begins.
  const double width = measureText("iiii ", "", 18).width;
  box->placeCaret({4 + width, 100}, false);
  // With true the caret moves and marks everything from its former place. This point lies behind
  // the last letter, so the mark reaches to the end.
  box->placeCaret({190, 100}, true);
  EXPECT_EQ("wwww", EditBox::copy());
  box->placeCaret({6, 100}, false);
  EditBox::markWord({6, 100});
  EXPECT_EQ("iiii", EditBox::copy());
  box->setPassword(true);
  EXPECT_EQ("", EditBox::copy()) << "a password stays where it is";
}

TEST_F(EditBoxTest, ALongTextScrollsWithTheCaret) {
  box->setText("begin and a long way through the middle until the end");
  box->openKeyBoard();
  // The text is wider than the box, and the caret stands at its end, so the label shows only the
  // last part, within the 200 units of the box.
  EXPECT_TRUE(shown().ends_with("the end"));
  EXPECT_LE(measureText(shown(), "", 18).width, 200);
  EditBox::typeStep(CaretStep::start, false);
  EXPECT_TRUE(shown().starts_with("begin"));
  // Six words on from the start are begin, and, a, long, way, through, so the label must have
  // scrolled far enough to show the last of them.
  for (int word = 0; word < 6; ++word) EditBox::typeStep(CaretStep::wordOn, false);
  EXPECT_TRUE(shown().find("through") != std::string::npos && !shown().starts_with("begin")) << shown();
}

TEST_F(EditBoxTest, TheKeyboardWaitsWhileTheBoxCannotBeReached) {
  box->openKeyBoard();
  // A window that swallows touches holds back the keys whether it darkens the screen or is fully
  // transparent.
  for (uint8_t shade : {150, 0}) {
    auto window = make<ColorLayer>(Color4{0, 0, 0, shade});
    window->setTouchHandler([](const Touch&) { return true; }, 0, true);
    scene->addChild(window);
    EditBox::typeText("a");
    window->removeFromParent();
  }
  EditBox::typeText("b");
  // Hiding has the same effect: "c" is lost, but "d" arrives without the box being opened again.
  box->setVisible(false);
  EditBox::typeText("c");
  box->setVisible(true);
  EditBox::typeText("d");
  EXPECT_EQ("bd", box->text());
}

TEST_F(EditBoxTest, TheKeyboardClosesWithItsBoxAndForAnother) {
  auto other = make<EditBox>(Size{100, 30}, nullptr);
  scene->addChild(other);
  box->openKeyBoard();
  other->openKeyBoard();
  EXPECT_FALSE(box->isOpen());
  // The test still holds the box, so it can be asked after it has left the scene.
  other->removeFromParent();
  EXPECT_FALSE(other->isOpen());
}

}  // namespace
}  // namespace engine
