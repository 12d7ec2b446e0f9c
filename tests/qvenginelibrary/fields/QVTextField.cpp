// Text fields and text boxes, by finger and keyboard.
#include <gmock/gmock.h>

#include "Keys.h"
#include "LibraryModules.h"
#include "NativeInterface.h"
#include "QVBackKeyListeners.h"
#include "QVTextBox.h"
#include "QVTextFieldHighlighted.h"
#include "TestApplication.h"

using testing::ElementsAre;

namespace {

// Fields made through params() sit at the first point. The second is clear of them and hits only
// the rectangle behind.
constexpr Point kField{160, 300}, kElsewhere{40, 40};

// Puts fields on a started page, in front of a rectangle as large as the screen. Touches counted
// by that rectangle show whether a field holds the screen or has let go of it.
class TextFields : public TestApplication {
 protected:
  TextFields() {
    addLibraryModules();
    page = application->stage.insert(make<LivingGroup>());
    page->gameObject_start();
    behind = page->insert(make<Rect>(160, 240, 320, 480));
    behind->addListener("touch", [this](const TouchEvent& event) {
      if (event.phase == TouchPhase::kBegan) ++touchesBehind;
      return true;
    });
  }
  // The page and the application go first, while the lists that the callbacks write to still
  // exist.
  ~TextFields() override {
    page->destroy();
    application.reset();
  }

  // Place and edit callback are set here whatever the test asked for. A submit callback of the
  // test's own is kept, and then nothing is added to submitted.
  QVTextFieldParams params(QVTextFieldParams wanted) {
    wanted.x = kField.x;
    wanted.y = kField.y;
    wanted.callback = [this](const std::string& text) { edited.push_back(text); };
    if (!wanted.onSubmitCallback) {
      wanted.onSubmitCallback = [this](QVTextField&, const std::string& text) { submitted.push_back(text); };
    }
    return wanted;
  }
  Ref<QVTextField> newField(QVTextFieldParams wanted) { return page->insert(make<QVTextField>(params(wanted))); }
  Ref<QVTextFieldHighlighted> newHighlighted() {
    stack = make<QVContentStack>();
    stack->gameObject_start();
    return page->insert(make<QVTextFieldHighlighted>(HighlightTextFieldParams{.contentStack = stack}, params({})));
  }

  static void tap(Point place) {
    app().touches.feed(TouchPhase::kBegan, place);
    app().touches.feed(TouchPhase::kEnded, place);
  }
  static void type(const std::string& text) {
    // Holding the input keeps it alive while it is typed into, since the typing itself may close
    // it. The assertion leaves only this helper, and the test goes on.
    const Ref<TextInput> input = app().native.typedInto();
    ASSERT_TRUE(input);
    input->type(text);
  }
  static bool isInputOpen() { return app().native.typedInto() != nullptr; }
  /// Whether whatever lies behind gets the touches again, and the back key goes to whom it went before.
  bool isFree() {
    // A listener of its own is put in for one key press and taken out again. The tap that follows
    // also counts in touchesBehind, so a test that compares that number later has to reset it.
    int backKeys = 0;
    QVBackKeyListeners->insertBackKeyListener(
        *page, [&] { ++backKeys; }, 2);
    app().keys.press("back");
    QVBackKeyListeners->removeBackKeyListener(*page);
    const int before = touchesBehind;
    tap(kElsewhere);
    return backKeys == 1 && touchesBehind == before + 1 && !isInputOpen();
  }

  Ref<LivingGroup> page;
  Ref<QVContentStack> stack;
  Ref<Rect> behind;
  int touchesBehind = 0;
  std::vector<std::string> edited, submitted;
};

/// The texts that show, from top to bottom.
std::vector<std::string> shownTexts(const Group& group) {
  std::vector<std::string> texts;
  for (std::size_t i = 1; i <= group.numChildren(); ++i) {
    // Inner groups are walked where they stand, so the texts come in the order of the children.
    if (const auto* inner = dynamic_cast<const Group*>(group.child(i))) {
      for (const std::string& text : shownTexts(*inner)) texts.push_back(text);
    } else if (dynamic_cast<const Text*>(group.child(i))) {
      texts.push_back(group.child(i)->label());
    }
  }
  return texts;
}

}  // namespace

TEST_F(TextFields, NeverCutALetterInHalf) {
  // The limit counts bytes: "é" takes two in UTF-8 and would make six, so it is refused whole. Of
  // "ef" only the first letter fits. The callback runs even when the text stays the same.
  const auto field = newField({.text = "abcd", .maxLength = 5});
  tap(kField);
  type("é");
  EXPECT_EQ(field->text(), "abcd");
  type("ef");
  EXPECT_EQ(app().native.typedInto()->text(), "abcde");
  EXPECT_THAT(edited, ElementsAre("abcd", "abcde"));
  EXPECT_THAT(shownTexts(*field), ElementsAre("abcde"));
}

TEST_F(TextFields, EndWithTheTextTypedSoFar) {
  const auto field = newField({});
  // A typed line feed ends the editing too, and what was typed along with it is dropped on both
  // sides.
  const std::function<void()> kWays[] = {[] { tap(kElsewhere); }, [] { tap(kField); }, [] { app().keys.press("back"); },
                                         [] { app().keys.press("return"); }, [] { type("lost\nlost"); }};
  for (const auto& end : kWays) {
    field->setText("a");
    tap(kField);
    EXPECT_TRUE(field->isEditing());
    type("b");
    end();
    EXPECT_THAT(std::exchange(submitted, {}), ElementsAre("ab"));
    EXPECT_FALSE(field->isEditing());
    // The tap that ends the editing is used up by the field and must not reach what lies behind.
    EXPECT_EQ(touchesBehind, 0);
    EXPECT_TRUE(isFree());
    touchesBehind = 0;
  }
}

TEST_F(TextFields, ShowPasswordsMasked) {
  // One star stands for a letter, not for a byte: the text has five bytes and four letters.
  const auto field = newField({.text = "abcé", .isPasswordField = true});
  EXPECT_THAT(shownTexts(*field), ElementsAre("****"));
  // Broken UTF-8 must not upset the masking. Of these three bytes only "z" is a whole letter,
  // hence one star.
  field->setText("\xC0z\x80");
  EXPECT_THAT(shownTexts(*field), ElementsAre("*"));
}

TEST_F(TextFields, WaitForAProgramThatOpensTheInputItself) {
  // Returning true tells the field that the program will open the input. Until
  // addEditableTextField is called the field keeps the screen, and a tap elsewhere neither ends
  // the editing nor passes through.
  const auto field = newField({.onStartCallback = [](QVTextField&) { return true; }});
  tap(kField);
  tap(kElsewhere);
  EXPECT_TRUE(field->isEditing());
  EXPECT_EQ(touchesBehind, 0);
  field->addEditableTextField();
  tap(kElsewhere);
  EXPECT_EQ(submitted.size(), 1u);
  EXPECT_TRUE(isFree());
}

TEST_F(TextFields, LetGoOfEverythingHoweverTheyGo) {
  const std::function<void(QVTextField&)> kWays[] = {[](QVTextField& field) { field.remove(); },
                                                     [](QVTextField& field) { field.gameObject_stop(); },
                                                     [](QVTextField& field) { field.destroy(); },
                                                     [this](QVTextField& field) {
                                                       field.detach();
                                                       // A detached field gets one more frame to notice
                                                       // that it has left the page.
                                                       advance(16);
                                                     }};
  for (const auto& end : kWays) {
    const auto field = newField({.text = "a"});
    tap(kField);
    EXPECT_TRUE(isInputOpen());
    end(*field);
    EXPECT_TRUE(isFree());
    // Being taken away is not an end of editing by the user, so nothing is submitted.
    EXPECT_THAT(submitted, ElementsAre());
    field->destroy();
  }
}

TEST_F(TextFields, CanBeRemovedInTheirOwnCallbacksAndStartedAgain) {
  const auto leaving = newField({.onSubmitCallback = [](QVTextField& field, const std::string&) { field.destroy(); }});
  tap(kField);
  tap(kElsewhere);
  EXPECT_TRUE(leaving->isDestroyed());
  // Returning false asks for the usual input, but the field is gone by then, so none may open.
  const auto shy = newField({.onStartCallback = [](QVTextField& field) {
    field.destroy();
    return false;
  }});
  tap(kField);
  EXPECT_TRUE(isFree());

  const auto field = newField({.text = "a"});
  tap(kField);
  type("b");
  field->gameObject_stop();
  // A stopped field takes its text off the screen but remembers it for the next start.
  EXPECT_THAT(shownTexts(*field), ElementsAre());
  field->gameObject_start();
  EXPECT_THAT(shownTexts(*field), ElementsAre("ab"));
  tap(kField);
  EXPECT_TRUE(isInputOpen());
}

// --- highlighted -----------------------------------------------------------------------------------------------------

TEST_F(TextFields, ComeToTheTopAndGoBack) {
  const auto field = newHighlighted();
  const auto above = page->insert(make<Rect>(0, 0, 1, 1));
  // Moving the page makes the field's own coordinates differ from those of the screen, so a
  // mistake in converting between them would show.
  page->x = 10;
  tap({kField.x + 10, kField.y});
  EXPECT_NEAR(field->localToContent({}).x, kField.x + 10, 1e-9);
  // The input opens only once the field has arrived at the top.
  EXPECT_FALSE(isInputOpen());
  advance(200);
  EXPECT_EQ(field->localToContent({}), (Point{160, 100}));
  type("a");
  app().keys.press("back");  // locked
  EXPECT_TRUE(isInputOpen());
  tap(kElsewhere);
  EXPECT_THAT(submitted, ElementsAre("a"));
  advance(400);
  EXPECT_EQ(field->parent(), page.get());
  // The field returns to its old place among the children, beneath what was above it, and not to
  // the end.
  EXPECT_LT(page->positionOf(*field), page->positionOf(*above));
  EXPECT_EQ((Point{field->x, field->y}), kField);
  EXPECT_TRUE(stack->isEmpty());
  EXPECT_TRUE(isFree());
}

TEST_F(TextFields, GoBackWhenTheirPopupIsStopped) {
  const auto field = newHighlighted();
  // After 50 ms the field is still on its way up, after 400 it has arrived. In both cases it must
  // submit once and be back on its page at once.
  for (const double wait : {50, 400}) {
    tap(field->localToContent({}));
    advance(wait);
    stack->popAllContents();
    EXPECT_FALSE(field->isEditing());
    EXPECT_EQ(std::exchange(submitted, {}).size(), 1u);
    EXPECT_EQ(field->parent(), page.get());
    EXPECT_TRUE(isFree());
    advance(50);  // the next tap comes on its way home
  }
  advance(400);
  EXPECT_EQ((Point{field->x, field->y}), kField);
}

TEST_F(TextFields, TakeTheirPopupWithThem) {
  const auto field = newHighlighted();
  tap(kField);
  advance(400);
  // When the page stops, the popup goes as well and nothing is submitted, unlike when the popup
  // alone is closed.
  page->gameObject_stop();
  EXPECT_THAT(submitted, ElementsAre());
  advance(400);
  EXPECT_TRUE(stack->isEmpty());
  EXPECT_TRUE(isFree());
  page->gameObject_start();
  EXPECT_EQ((Point{field->x, field->y}), kField);
  tap(kField);
  advance(400);
  // Destroying the field while it is highlighted must also leave the stack empty.
  field->destroy();
  advance(400);
  EXPECT_TRUE(stack->isEmpty());
  EXPECT_TRUE(isFree());
}

// --- boxes -----------------------------------------------------------------------------------------------------------

TEST_F(TextFields, BoxesWrapTheirText) {
  // A line keeps the blank at its end but loses those at its start, and empty lines vanish. Blanks
  // alone leave one empty line, an empty text none. A word wider than the box gets a line to
  // itself uncut.
  const struct {
    const char* text;
    std::vector<std::string> lines;
  } kCases[] = {{"wonder wonder wonder", {"wonder wonder ", "wonder"}},
                {"a\n\n  b", {"a", "b"}},
                {"   ", {""}},
                {"", {}},
                {"a - thelongestwordofthemall b", {"a - ", "thelongestwordofthemall ", "b"}}};
  for (const auto& [text, lines] : kCases) {
    const auto group = make<Group>();
    // The box has to be held, because its texts leave the group with it.
    const auto box = make<QVTextBox>(*group, {.text = text, .width = 100});
    EXPECT_EQ(shownTexts(*group), lines) << text;
  }
}

TEST_F(TextFields, BoxesEndWithReturn) {
  const auto box = make<QVTextBox>(
      *page,
      {.text = "a\nb", .x = kField.x, .y = kField.y, .onSubmitCallback = [this](QVTextBox&, const std::string& text) {
         submitted.push_back(text);
       }});
  tap(kField);
  type("c");  // its own line feed is nothing new
  EXPECT_TRUE(box->isEditing());
  // For a box it is the return key that ends the editing; line feeds belong to its text.
  app().keys.press("return");
  EXPECT_EQ(box->text(), "a\nbc");
  EXPECT_THAT(submitted, ElementsAre("a\nbc"));
  EXPECT_TRUE(isFree());
  tap(kField);
  box->remove();
  EXPECT_TRUE(isFree());
}

TEST_F(TextFields, BoxesGoWithTheirGroupAndWithTheirHolder) {
  const auto group = page->insert(make<Group>());
  auto box = make<QVTextBox>(*group, {.x = kField.x, .y = kField.y});
  tap(kField);
  // The group does not keep the box alive. Letting go of it in the middle of editing must clear
  // the group and close the input.
  box = nullptr;
  EXPECT_EQ(group->numChildren(), 0u);
  EXPECT_TRUE(isFree());
  // Here the last reference goes inside the box's own callback, while the box is still at work on
  // the typed letter.
  box = make<QVTextBox>(*group, {.x = kField.x, .y = kField.y, .callback = [&box] { box = nullptr; }});
  tap(kField);
  type("a");
  EXPECT_TRUE(isFree());
  box = make<QVTextBox>(*group, {.x = kField.x, .y = kField.y});
  tap(kField);
  // The other way round: the box is still held when its group goes, and it must close its input
  // all the same.
  group->destroy();
  EXPECT_TRUE(isFree());
}
