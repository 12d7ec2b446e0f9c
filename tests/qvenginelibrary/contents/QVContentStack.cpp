#include "QVContentStack.h"

#include "ContentTest.h"
#include "QVDefaultContent.h"
#include "Shapes.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

/// A content that has a name, and says when it stops.
struct Named : Content {
  struct Params {
    std::string name{};
    std::vector<std::string>* stopped = nullptr;
  };
  Named(QVContentStack& host, Params given) : Content(host), params(std::move(given)) {}
  void onStop() override {
    if (params.stopped) params.stopped->push_back(params.name);
  }
  const Params params;
};

struct QVContentStackTest : ContentTest {
  using ContentTest::ContentTest;
  ~QVContentStackTest() override { stack->gameObject_stop(); }

  Ref<Named> create(const std::string& name) { return stack->newContent<Named>({name, &stopped}); }
  Ref<Named> push(const std::string& name) {
    const auto content = create(name);
    stack->pushContentAndStart(Ref<Content>(content));
    return content;
  }
  std::string names() const {
    std::string all;
    for (int i = 1; i <= static_cast<int>(stack->getAmountContents()); ++i) {
      all += stack->peekContent(i).as<Named>()->params.name;
    }
    return all;
  }
  std::vector<std::string> stopped;
};

TEST_F(QVContentStackTest, CountsPositionsFromBothEnds) {
  EXPECT_EQ(stack->peekContent(), nullptr);
  for (const auto& [position, expected] :
       std::map<int, std::string>{{0, "abx"}, {-1, "axb"}, {-2, "xab"}, {1, "xab"}, {2, "axb"}, {-9, "xab"}}) {
    push("a");
    const auto upper = push("b");
    stack->pushContentAtIndex(position, create("x"));
    EXPECT_EQ(names(), expected) << position;
    EXPECT_EQ(stack->peekContent(), stack->peekContent(3));
    EXPECT_EQ(stack->peekContent(0), stack->peekContent(-1));
    EXPECT_EQ(stack->peekContent(-2), stack->peekContent(2));
    EXPECT_EQ(stack->peekContent(4), nullptr);
    stack->popAllContents();
    EXPECT_FALSE(stack->pushUnderContent(*upper, create("x")));
  }
  const auto lower = push("a");
  push("b");
  EXPECT_TRUE(stack->pushUnderContentAndStart(*lower, create("x")));
  EXPECT_EQ(names(), "xab");
  EXPECT_EQ(stack->popContentAtIndex(2), lower);
  EXPECT_EQ(names(), "xb");
}

TEST_F(QVContentStackTest, SaysWhenThereIsNothingToPop) {
  stack->popContent();
  EXPECT_THAT(takePrinted(), HasSubstr("attempting to popContent on an empty contentStack"));
  push("a");
  for (const auto& [position, index] : std::map<int, std::string>{{0, "2"}, {3, "3"}, {-4, "-2"}}) {
    try {
      stack->popContentAtIndex(position);
      ADD_FAILURE();
    } catch (const Error& error) {
      EXPECT_EQ(error.what(),
                "WARNING : QVContentStack : popContentAtIndex : there is no content at index " + index + " .");
    }
  }
  EXPECT_EQ(names(), "a");
}

TEST_F(QVContentStackTest, WhatFinishesBeneathOthersGoesWithThem) {
  const auto a = push("a"), b = push("b");
  push("c");
  int gone = 0;
  const auto count = [&] { ++gone; };
  a->finish(count);
  b->finish(count);
  b->finish(count);
  advance(kAppearTime);
  EXPECT_EQ(gone, 2);
  EXPECT_THAT(stopped, ElementsAre("a", "b"));
  EXPECT_EQ(names(), "abc");
  stack->peekContent()->finish([&] { EXPECT_TRUE(stack->isEmpty()); });
  advance(kAppearTime);
  EXPECT_TRUE(stack->isEmpty());

  push("a");
  stack->setWillPopContent(*stack->peekContent());
  push("b");
  stack->popContent();
  EXPECT_TRUE(stack->isEmpty());
}

TEST_F(QVContentStackTest, WhatIsTakenAwayWhileItFadesTakesNobodyAlong) {
  push("a");
  const auto b = push("b");
  advance(kAppearTime);
  int gone = 0;
  b->finish([&] {
    ++gone;
    push("x");
  });
  advance(100);
  stack->popContent();
  EXPECT_EQ(names(), "ax");
  advance(kAppearTime);
  EXPECT_EQ(names(), "ax");
  EXPECT_EQ(gone, 1);

  stack->peekContent()->finish([&] {
    ++gone;
    push("y");
  });
  advance(100);
  stack->gameObject_stop();
  EXPECT_TRUE(stack->isEmpty());
  EXPECT_EQ(gone, 2);
  EXPECT_THAT(stopped, ElementsAre("b", "x", "y", "a"));
}

TEST_F(QVContentStackTest, WhatFailsAtItsEndGoesAllTheSame) {
  struct Failing : Content {
    struct Params {};
    Failing(QVContentStack& host, Params) : Content(host) {}
    void onStop() override { throw Error("not now"); }
  };
  push("a");
  stack->pushContentAndStart<Failing>();
  stack->popAllContents();
  EXPECT_TRUE(stack->isEmpty());
}

TEST_F(QVContentStackTest, PlaceholderLeavesWhenItIsTouched) {
  int beneath = 0;
  const auto floor = app().stage.insert(1, make<Rect>(160, 240, 320, 480));
  floor->addListener("tap", [&] { return ++beneath; });
  stack->pushContentAndStart("qvenginelibrary.QVContents.QVContentOfNothing");
  tap(Point{20, 20});  // while it fades in
  advance(kAppearTime);
  EXPECT_EQ(beneath, 0);
  tap(Point{20, 20});
  EXPECT_EQ(beneath, 1);
  EXPECT_NE(stack->peekContent().as<QVDefaultContent>(), nullptr);
  tap(Point{160, 240});
  advance(kAppearTime);
  EXPECT_TRUE(stack->isEmpty());
  EXPECT_EQ(beneath, 1);
}

struct LoadingTest : QVContentStackTest {
  explicit LoadingTest(const std::string& environment = "device") : QVContentStackTest(environment) {}
  void pushWithLoading(double time) {
    stack->pushContentAndStartWithLoading<Named>(
        {"a", &stopped}, {.loadingTime = time, .callback = [this] { stopped.push_back("loaded"); }});
  }
};

TEST_F(LoadingTest, ContentFollowsTheLoading) {
  pushWithLoading(1000);
  EXPECT_TRUE(isShown("loading1"));
  advance(900);
  EXPECT_NE(stack->peekContent().as<QVContentLoading>(), nullptr);
  advance(200);
  EXPECT_EQ(names(), "a");
  EXPECT_THAT(stopped, ElementsAre("loaded"));

  pushWithLoading(1000);
  stack->gameObject_stop();
  advance(2000);
  EXPECT_TRUE(stack->isEmpty());
  EXPECT_THAT(stopped, ElementsAre("loaded", "a"));
}

TEST_F(LoadingTest, PausedLoadingGoesOnWithTheTimeThatIsLeft) {
  pushWithLoading(1000);
  advance(600);
  stack->peekContent()->gameObject_pause();
  advance(5000);
  stack->peekContent()->gameObject_resume();
  advance(300);
  EXPECT_NE(stack->peekContent().as<QVContentLoading>(), nullptr);
  advance(200);
  EXPECT_EQ(names(), "a");
}

TEST_F(QVContentStackTest, SimulatorsLoadNothing) {
  stack->pushContentAndStartWithLoading<Named>({"a", &stopped});
  EXPECT_EQ(names(), "a");
}

}  // namespace
