#include "QVContentParentalGate.h"

#include <regex>

#include "ContentTest.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct ParentalGateTest : ContentTest {
  /// Answers the sum that it asks for.
  int open() {
    stack->pushContentAndStart<QVContentParentalGate>({.onRightAnswerEvent = [this] { hear("right"); },
                                                       .onWrongAnswerEvent = [this] { hear("wrong"); },
                                                       .onCloseEvent = [this] { hear("closed"); }});
    const std::string shown = app().stage.describe();
    std::smatch question;
    if (!std::regex_search(shown, question, std::regex(R"("(\d\d) \+ (\d\d) = ")"))) throw Error("nothing is asked");
    return std::stoi(question[1]) + std::stoi(question[2]);
  }
  void hear(const char* event) {
    EXPECT_TRUE(stack->isEmpty()) << "it has left by then";
    heard.emplace_back(event);
  }
  /// What it says when it has gone.
  std::vector<std::string> leave(const std::vector<std::string>& keys) {
    for (const std::string& key : keys) tap(key);
    EXPECT_THAT(heard, IsEmpty());
    advance(kAppearTime);
    return std::exchange(heard, {});
  }
  static std::vector<std::string> digitsOf(int number) {
    return {"bt" + std::to_string(number / 10), "bt" + std::to_string(number % 10)};
  }

  std::vector<std::string> heard;
};

TEST_F(ParentalGateTest, TakesOneAnswer) {
  for (int i = 0; i < 30; ++i) {
    const int sum = open();
    EXPECT_TRUE(sum >= 10 && sum <= 99) << sum;
    advance(kAppearTime);
    const bool isRight = i % 2 == 0;
    EXPECT_THAT(leave(digitsOf(isRight ? sum : 109 - sum)), ElementsAre(isRight ? "right" : "wrong"));
  }
}

TEST_F(ParentalGateTest, TypingErrorsCanBeErased) {
  const int sum = open();
  advance(kAppearTime);
  std::vector<std::string> keys = digitsOf(sum);
  keys.insert(keys.begin(), {"btErase", "bt0", "btErase", "btErase"});
  EXPECT_THAT(leave(keys), ElementsAre("right"));
}

TEST_F(ParentalGateTest, IsLeftWithoutAnAnswer) {
  open();
  pressBack();  // too early
  advance(kAppearTime);
  EXPECT_FALSE(stack->isEmpty());
  EXPECT_THAT(leave({"btClose"}), ElementsAre("closed"));

  open();
  advance(kAppearTime);
  pressBack();
  EXPECT_THROW(placeToTouch("bt1"), Error);
  EXPECT_THAT(leave({}), IsEmpty());
  EXPECT_TRUE(stack->isEmpty());
}

}  // namespace
