#include "engine/textinput.h"

#include "stage.h"

namespace engine {
namespace {

class EditBoxTest : public StageTest {
 protected:
  EditBoxTest() { scene->addChild(box); }
  std::shared_ptr<EditBox> box = make<EditBox>(Size{200, 30}, nullptr);
};

TEST_F(EditBoxTest, OnlyOpeningTheKeyboardTakesInput) {
  box->setPosition(100, 100);
  tap(100, 100);
  EditBox::typeText("a");
  EXPECT_EQ("", box->text());

  box->openKeyBoard();
  EditBox::typeText("a\n");
  EditBox::typeText("\n");
  EditBox::typeText("ö好b");
  EditBox::typeBackspace();
  EditBox::typeBackspace();
  EXPECT_EQ("aö", box->text());
  EditBox::typeReturn();
  EditBox::typeText("c");
  EXPECT_EQ("aö", box->text());
}

// A Korean syllable, for instance, from its first letter on.
TEST_F(EditBoxTest, ShowsWhatIsStillBeingComposed) {
  auto shown = [&] { return std::dynamic_pointer_cast<Label>(box->children().back())->text(); };
  box->openKeyBoard();
  EditBox::typeText("안");
  EditBox::composeText("녀");
  EXPECT_EQ("안녀|", shown());
  EXPECT_EQ("안", box->text());
  EditBox::typeText("녕");
  EditBox::composeText("");
  EXPECT_EQ("안녕|", shown());
  EditBox::composeText("하");
  box->closeKeyBoard();
  EXPECT_EQ("안녕하", box->text());
}

TEST_F(EditBoxTest, TakesSoManyCharactersAndNoMore) {
  box->setMaxLength(3);
  box->openKeyBoard();
  EditBox::typeText("好好好好");
  EXPECT_EQ("好好好", box->text());
}

TEST_F(EditBoxTest, TheKeyboardClosesWithItsBoxAndForAnother) {
  auto other = make<EditBox>(Size{100, 30}, nullptr);
  scene->addChild(other);
  box->openKeyBoard();
  other->openKeyBoard();
  EXPECT_FALSE(box->isOpen());
  other->removeFromParent();
  EXPECT_FALSE(other->isOpen());
}

}  // namespace
}  // namespace engine
