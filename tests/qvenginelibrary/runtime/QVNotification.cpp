#include "QVNotification.h"

#include <gmock/gmock.h>

#include "LibraryModules.h"
#include "QVConfiguration.h"
#include "TestApplication.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

constexpr char kScore[] = "kScoreChangedNotification";

struct Goal {
  int count = 0;
};

struct Hud : Counted {
  int score = 0, goals = 0;
  void showScore(int given) { score += given; }
  int goalsLeft() const { return 10 - goals; }
  bool showGoal(const Goal& goal, std::optional<std::string> text) {
    goals += goal.count;
    return text.has_value();
  }
};

struct QVNotificationTest : TestApplication {
  QVNotificationTest() { addLibraryModules(); }

  Callable listener(const char* name) {
    return Callable([this, name = std::string(name)] {
      calls += name;
      return name;
    });
  }
  std::string takeCalls() { return std::exchange(calls, {}); }

  std::string calls;
};

TEST_F(QVNotificationTest, MethodsGetWhatTheyState) {
  auto hud = make<Hud>();
  QVNotification->register_(kScore, *hud, &Hud::showScore);
  QVNotification->register_(5, *hud, &Hud::showGoal);

  EXPECT_THAT(QVNotification->notify(kScore, 20), IsEmpty());
  EXPECT_THAT(QVNotification->notify("5", Goal{3}), ElementsAre(Value(false)));  // false is an answer
  EXPECT_THAT(QVNotification->notify(5, Goal{4}, "text"), ElementsAre(Value(true)));
  EXPECT_EQ(hud->score, 20);
  QVNotification->register_("ask", *hud, &Hud::goalsLeft);
  EXPECT_THAT(QVNotification->notify("ask"), ElementsAre(Value(3)));
  EXPECT_THROW(QVNotification->notify(kScore, "twenty"), Error);

  QVNotification->deregister(kScore, *hud, &Hud::showScore);
  QVNotification->notify(kScore, 1);
  EXPECT_EQ(hud->score, 20);
}

TEST_F(QVNotificationTest, ObserversAreNeverKeptAlive) {
  auto hud = make<Hud>();
  const Weak<Hud> watched = hud;
  QVNotification->register_(kScore, *hud, &Hud::showScore);
  QVNotification->register_(kScore, *hud, listener("a"));
  hud = nullptr;
  EXPECT_FALSE(watched);
  EXPECT_THAT(QVNotification->notify(kScore, 1), IsEmpty());
}

TEST_F(QVNotificationTest, AnObjectThatIsEndingHearsNothingMore) {
  struct Bell : Counted {
    ~Bell() override { QVNotification->notify(kScore, 1); }
  };
  struct House : Counted {
    explicit House(int& given) : heard(given) {}
    void hear() { ++heard; }
    int& heard;
    Ref<Bell> bell = make<Bell>();
  };
  int heard = 0;
  auto house = make<House>(heard);
  QVNotification->register_(kScore, *house, &House::hear);
  house = nullptr;
  EXPECT_EQ(heard, 0);
}

TEST_F(QVNotificationTest, LatestIsCalledFirstAndARemovalMovesTheLastIntoTheGap) {
  const struct {
    int removed;
    const char* calls;
  } kCases[] = {{-1, "cba"}, {0, "bc"}, {1, "ca"}, {2, "ba"}};
  for (const auto& expected : kCases) {
    auto centre = make<NotificationCentre>();
    const Callable all[] = {listener("a"), listener("b"), listener("c")};
    for (const Callable& function : all) centre->register_(kScore, function);
    if (expected.removed >= 0) centre->deregister(kScore, all[expected.removed]);
    EXPECT_EQ(centre->notify(kScore).size(), std::strlen(expected.calls));
    EXPECT_EQ(takeCalls(), expected.calls);
  }
}

TEST_F(QVNotificationTest, WhatIsRegisteredTwice) {
  auto hud = make<Hud>();
  const Callable function = listener("a");
  for (int i = 0; i < 2; ++i) {
    QVNotification->register_("function", function);
    QVNotification->register_("method", *hud, &Hud::showScore);
  }
  QVNotification->notify("function");
  QVNotification->notify("method", 1);
  EXPECT_EQ(takeCalls(), "a");
  EXPECT_EQ(hud->score, 2);

  QVNotification->deregister("function", function);
  QVNotification->deregister("method", *hud, &Hud::showScore);
  QVNotification->notify("function");
  QVNotification->notify("method", 1);
  EXPECT_EQ(takeCalls(), "");
  EXPECT_EQ(hud->score, 2);
}

TEST_F(QVNotificationTest, PathsReachSubSignals) {
  const Record definition{{"a", Record{{"b", listener("b")}, {7, listener("7")}}}};
  QVNotification->register_(definition);
  const Callable outer = QVNotification->register_("a", listener("a"));

  QVNotification->notify({"a", "b"});
  QVNotification->notify({"a", 7, "c"});
  QVNotification->notify("a");
  QVNotification->notify({"b", "a"});
  EXPECT_EQ(takeCalls(), "aba7a");

  QVNotification->deregister("a", outer);  // the sub-signals stay
  QVNotification->notify({"a", "b"});
  EXPECT_EQ(takeCalls(), "b");
  QVNotification->deregister(definition);
  QVNotification->notify({"a", "b"});
  EXPECT_EQ(takeCalls(), "");

  QVNotification->register_(definition);
  QVNotification->deregisterAll("a");
  QVNotification->notify({"a", "b"});
  EXPECT_EQ(takeCalls(), "");
}

TEST_F(QVNotificationTest, ListenersChangeWhileTheyAreCalled) {
  NotificationCentre& centre = *QVNotification;
  const Callable first = centre.register_(kScore, listener("1"));
  const Callable second = centre.register_(kScore, listener("2"));
  centre.register_(kScore, listener("3"));
  centre.register_(kScore, [&] {
    calls += "-";
    centre.deregister(kScore, first);           // its turn had not come; this one moves into its place
    centre.register_(kScore, listener("new"));  // first called the next time
    centre.register_(Record{{kScore, Record{{"sub", listener("sub")}}}});  // still reached
  });
  centre.notify({kScore, "sub"});
  EXPECT_EQ(takeCalls(), "-32sub");

  centre.register_("again", [&] {
    calls += "x";
    centre.deregisterAll("again");
    centre.notify("again");
  });
  centre.register_("again", listener("y"));
  centre.notify("again");  // goes on although the signal has been taken away
  centre.notify("again");
  EXPECT_EQ(takeCalls(), "yx");
}

TEST_F(QVNotificationTest, ListenersMayEndWhileOthersAreTakenAway) {
  struct Holder : Counted {
    ~Holder() override {
      for (const Callable& function : others) QVNotification->deregister(kScore, function);
    }
    std::vector<Callable> others;
  };
  auto holder = make<Holder>();
  for (const char* name : {"a", "b"}) holder->others.push_back(QVNotification->register_(kScore, listener(name)));
  auto hud = make<Hud>();
  QVNotification->register_(kScore, *hud, [holder] {});
  holder = nullptr;
  hud = nullptr;
  QVNotification->deregister(kScore, listener("none"));  // what hears nothing any more goes too, and the holder with it
  QVNotification->notify(kScore);
  EXPECT_EQ(takeCalls(), "");
}

TEST_F(QVNotificationTest, ANewListenerIsNotTakenForOneThatHasGone) {
  NotificationCentre& centre = *QVNotification;
  auto hud = make<Hud>();
  const Callable first = centre.register_(kScore, listener("1"));
  centre.register_(kScore, [&] {
    centre.register_(kScore, *hud, listener("new"));
    centre.deregister(kScore, first);  // the new one moves into its place, and has its turn
  });
  const Callable once = centre.register_(kScore, *hud, [&] { centre.deregister(kScore, *hud, once); });
  centre.notify(kScore);
  EXPECT_EQ(takeCalls(), "new");
}

TEST_F(QVNotificationTest, AnErrorEndsTheNotification) {
  QVNotification->register_(kScore, listener("a"));
  const Callable failing = QVNotification->register_(kScore, [] { throw Error("broken"); });
  QVNotification->register_(kScore, listener("b"));
  EXPECT_THROW(QVNotification->notify(kScore), Error);
  EXPECT_EQ(takeCalls(), "b");
  QVNotification->deregister(kScore, failing);
  QVNotification->notify(kScore);
  EXPECT_EQ(takeCalls(), "ba");
}

TEST_F(QVNotificationTest, ASignalServesAsFunction) {
  int sum = 0;
  QVNotification->register_(kScore, [&](int a, int b) { return sum += a + b; });
  const Callable notify = QVNotification->signal(kScore);
  EXPECT_EQ(notify(2, 3)[1], Value(5));
}

TEST_F(QVNotificationTest, MistakesAreReported) {
  QVNotification->register_(Record{{"a", 5}});
  EXPECT_THAT(takePrinted(), HasSubstr("QVNotification :: register :: Warning :: Invalid listener definition table."));

  QVNotification->register_("a", listener("a"));
  QVNotification->deregister("a");
  EXPECT_EQ(takePrinted(), "");
  configQV->debug = true;
  QVNotification->deregister("a");
  EXPECT_THAT(takePrinted(), HasSubstr("deregistering all listeners of signal a via a call to :deregister(a)."));
  QVNotification->notify("a");
  EXPECT_EQ(takeCalls(), "");
}

}  // namespace
