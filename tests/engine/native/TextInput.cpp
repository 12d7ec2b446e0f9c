// Text inputs: what the player types into them, what they keep from the program, and how they look.
#include "TextInput.h"

#include "Keys.h"
#include "NativeInterface.h"
#include "PictureComparison.h"
#include "Shapes.h"
#include "TestApplication.h"

namespace {

class TextInputTest : public TestApplication {
 protected:
  Ref<TextInput> open(const TextInput::Params& params) {
    const auto input = make<TextInput>(params);
    input->addListener("userInput", [this](const UserInputEvent& event) {
      constexpr const char* kNames[] = {"began", "editing", "submitted", "ended"};
      heard += kNames[static_cast<int>(event.phase)] + std::string(" ");
    });
    input->takeKeyboard();
    return input;
  }
  static void press(std::initializer_list<const char*> keys) {
    for (const char* key : keys) app().keys.press(key);
  }
  std::string takeHeard() { return std::exchange(heard, {}); }
  std::string heard;
};

}  // namespace

TEST_F(TextInputTest, AreEditedLetterByLetter) {
  const auto input = open({.text = "aé日"});
  press({"left", "backspace"});
  EXPECT_EQ(input->text(), "a日");
  input->type("ñ😀");
  press({"left", "delete", "home", "delete", "delete"});
  EXPECT_EQ(input->text(), "日");
  press({"backspace", "end", "right"});
  input->type("!");
  EXPECT_EQ(input->text(), "日!");
  press({"backspace", "backspace", "backspace"});
  EXPECT_EQ(input->text(), "");
}

TEST_F(TextInputTest, TellWhatHappens) {
  const auto line = open({});
  EXPECT_EQ(heard, "");  // never inside the call
  advance(16);
  EXPECT_EQ(takeHeard(), "began ");
  line->type("a");
  press({"return", "left"});
  line->setText("b");
  EXPECT_EQ(takeHeard(), "editing submitted ");

  const auto box = open({.text = "b", .isBox = true});
  press({"return"});
  EXPECT_EQ(box->text(), "b\n");
  advance(16);
  EXPECT_EQ(takeHeard(), "editing ended began ");
  line->releaseKeyboard();  // which it no longer has
  EXPECT_TRUE(box->hasKeyboard());
}

TEST_F(TextInputTest, KeepATextThatIsSetWhileTheyTell) {
  const auto input = open({.text = "12"});
  input->addListener("userInput", [](const UserInputEvent& event) {
    if (event.phase == InputPhase::kEditing) event.target.setText(event.target.text().substr(0, 2));
  });
  input->type("3");
  EXPECT_EQ(input->text(), "12");
  press({"home"});
  input->type("0");
  input->type("0");
  EXPECT_EQ(input->text(), "00");
}

TEST_F(TextInputTest, TakeAllKeysButTheBackKey) {
  std::string keys;
  application->events.addListener("key", [&](KeyEvent& event) { keys += event.keyName + " " + event.phase + " "; });
  application->keys.feed("a", "down");
  auto input = open({});
  application->keys.feed("a", "up");
  press({"b", "back"});
  application->keys.feed("c", "down");
  input = nullptr;
  application->keys.feed("c", "up");
  press({"d"});
  EXPECT_EQ(keys, "a down a up back down back up d down d up ");
}

TEST_F(TextInputTest, WaitWhileAnAlertLiesOverThem) {
  const auto input = open({.text = "a"});
  EXPECT_EQ(application->native.typedInto(), input);
  application->native.showAlert("Question", "", {"OK"});
  EXPECT_EQ(application->native.typedInto(), nullptr);
  press({"backspace", "back"});
  EXPECT_EQ(input->text(), "a");
  EXPECT_EQ(application->native.typedInto(), input);
}

TEST_F(TextInputTest, LookLikeThis) {
  application->stage.insert(make<Rect>(160, 240, 320, 480))->fill = {0.2, 0.1, 0.3};
  const auto show = [&](TextInput::Params params) {
    params.x = 160;
    params.width = 200;
    params.height = 40;
    params.fontSize = 20;
    const auto input = make<TextInput>(params);
    input->takeKeyboard();
    return input;
  };
  const auto secret = show({.text = "señor", .y = 40, .isSecure = true, .align = Alignment::kCentre});
  const auto right = show({.text = "12.50", .y = 80, .align = Alignment::kRight, .color = {1, 0.8, 0.2}});
  const auto longer = show({.text = "The end of a long line is what shows", .y = 120});
  const auto box =
      show({.text = "Words go on\nin a new line, thelongestofthemevenbetweentwoletters", .y = 180, .isBox = true});
  box->compose(" ka na");
  expectScreen(TEST_DATA_FOLDER "/engine/native/expected/text-inputs.png");
}
