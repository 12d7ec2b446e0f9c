#include "Ref.h"

#include <gtest/gtest.h>

#include "Value.h"

namespace {

struct Thing : Counted {
  int number = 5;
};

TEST(Ref, AnObserverRaisesAnErrorWhenItsObjectIsGone) {
  auto thing = make<Thing>();
  const Weak<Thing> observer = thing;
  EXPECT_EQ(observer->number, 5);
  thing = nullptr;
  EXPECT_THROW(static_cast<void>(observer->number), Error);
  EXPECT_THROW(static_cast<void>(Weak<Thing>()->number), Error);
}

TEST(Ref, WhatIsEndingIsGoneForNewObserversToo) {
  struct Leaving : Counted {
    explicit Leaving(Weak<Leaving>& given) : observer(given) {}
    ~Leaving() override {
      observer = Weak<Leaving>(this);
      EXPECT_FALSE(observer);
    }
    Weak<Leaving>& observer;
  };
  Weak<Leaving> observer;
  make<Leaving>(observer);
  EXPECT_TRUE(observer.wasSet());
  EXPECT_FALSE(observer);
}

}  // namespace
