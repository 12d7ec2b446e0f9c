// Listeners that come and go while they are called.
#include "Events.h"

#include <gmock/gmock.h>

#include "TestApplication.h"

namespace {

struct Hearer : Counted {
  int heard = 0;
  void onPing() { ++heard; }
  bool onPingEvent(Event&) { return ++heard > 0; }
};

class Events : public TestApplication {
 protected:
  Value ping() {
    Event event("ping");
    return source.dispatch(event);
  }
  EventSource source;
  std::string calls;
};

}  // namespace

TEST_F(Events, AnswerWithTheFirstThatHolds) {
  source.addListener("ping", [] { return Value(false); });
  source.addListener("ping", [] { return "first"; });
  source.addListener("ping", [this] {
    calls += "third";
    return "third";
  });
  EXPECT_EQ(ping(), Value("first"));
  EXPECT_EQ(calls, "third");
  Event other("other");
  EXPECT_EQ(source.dispatch(other), Value());
}

TEST_F(Events, KnowMethodsByIdentity) {
  auto hearer = make<Hearer>();
  source.addListener("ping", *hearer, &Hearer::onPing);
  source.addListener("ping", *hearer, &Hearer::onPing);
  ping();
  EXPECT_EQ(hearer->heard, 1);
  source.addListener("ping", *hearer, &Hearer::onPingEvent);
  EXPECT_EQ(ping(), Value(true));
  EXPECT_EQ(hearer->heard, 3);
  source.removeListener("ping", *hearer, &Hearer::onPing);
  ping();
  EXPECT_EQ(hearer->heard, 4);

  const Weak<Hearer> observer = hearer;
  hearer = {};
  EXPECT_FALSE(observer);  // a listener never keeps its owner
  EXPECT_FALSE(source.hasListeners("ping"));
  EXPECT_EQ(ping(), Value());
}

TEST_F(Events, HoldWhileListenersComeAndGo) {
  ListenerId second{};
  const ListenerId first = source.addListener("ping", [&] {
    calls += "1";
    source.removeListener(first);
    source.removeListener(second);
    source.addListener("ping", [&] { calls += "4"; });
  });
  second = source.addListener("ping", [&] { calls += "2"; });
  source.addListener("ping", [&] { calls += "3"; });
  ping();
  EXPECT_EQ(calls, "13");
  ping();
  EXPECT_EQ(calls, "1334");
}

TEST_F(Events, SurviveTheEndOfTheirSource) {
  auto owned = std::make_unique<EventSource>();
  owned->addListener("ping", [&] { owned = {}; });
  owned->addListener("ping", [&] { calls += "2"; });
  Event event("ping");
  owned->dispatch(event);
  EXPECT_EQ(calls, "2");
}

/// What a listener holds may itself take listeners away when it ends.
TEST_F(Events, LetListenersEndEachOther) {
  struct Last : Counted {
    EventSource& source;
    ListenerId other{};
    explicit Last(EventSource& given) : source(given) {}
    ~Last() override { source.removeListener(other); }
  };
  auto last = make<Last>(source);
  const ListenerId holder = source.addListener("ping", [held = last] { (void)held; });
  last->other = source.addListener("ping", [&] { calls += "2"; });
  last = {};
  source.removeListener(holder);
  ping();
  EXPECT_EQ(calls, "");
}

TEST_F(Events, LetGoOfWhatListenersHoldAfterTheirOwner) {
  struct Plain : Counted {};
  Weak<Plain> held;
  for (int i = 0; i < 10; ++i) {  // nobody sends the event meanwhile
    const auto owner = make<Plain>(), part = make<Plain>();
    if (i == 0) held = part;
    source.addListener("rare", *owner, [part] { (void)part; });
  }
  EXPECT_FALSE(held);
}

TEST_F(Events, GoOnAfterAnError) {
  source.addListener("ping", [] { throw Error("no luck"); });
  source.addListener("ping", [&] { calls += "2"; });
  std::string message;
  const ListenerId reader = application->events.addListener("unhandledError", [&](UnhandledErrorEvent& event) {
    message = event.errorMessage;
    EXPECT_NE(event.stackTrace, "");
    return true;
  });
  ping();
  EXPECT_EQ(calls, "2");
  EXPECT_EQ(message, "no luck");
  EXPECT_EQ(takePrinted(), "");

  application->events.removeListener(reader);
  ping();
  EXPECT_THAT(takePrinted(), testing::StartsWith("Runtime error\nno luck\nstack traceback:"));
}
