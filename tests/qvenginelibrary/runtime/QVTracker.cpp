#include "QVTracker.h"

#include "LibraryModules.h"
#include "QVConfiguration.h"
#include "QVObjectListeners.h"
#include "TestApplication.h"

namespace {

struct Holder : Counted {
  void hear() {}
};
struct QVTrackerTest : TestApplication {
  QVTrackerTest() { addLibraryModules(); }
};

TEST_F(QVTrackerTest, IsTrackedWhileAnybodyHoldsAClaim) {
  Tracked lock;
  auto first = make<Holder>(), second = make<Holder>();
  EXPECT_FALSE(lock.tracker_isTracked());
  lock.tracker_track(*first);
  lock.tracker_track(*first);
  lock.tracker_track(*second);
  lock.tracker_untrack(*first);
  EXPECT_FALSE(lock.tracker_isTrackedBy(*first));
  EXPECT_TRUE(lock.tracker_isTrackedBy(*second));
  second = nullptr;  // gives its claim up
  EXPECT_FALSE(lock.tracker_isTracked());
  lock.tracker_track("advert");
  EXPECT_TRUE(lock.tracker_isTracked());
  lock.tracker_untrack("advert");
  EXPECT_FALSE(lock.tracker_isTracked());
}

TEST_F(QVTrackerTest, DevelopersAreToldOfMistakes) {
  Tracked lock;
  lock.tracker_untrack("advert");
  configQV->debug = true;
  EXPECT_THROW(lock.tracker_untrack("advert"), Error);
  lock.tracker_track("advert");
  EXPECT_THROW(lock.tracker_track("advert"), Error);
  EXPECT_TRUE(lock.tracker_isTrackedBy("advert"));
}

TEST_F(QVTrackerTest, ListenersOfAnObject) {
  EventSource& object = app().stage;
  auto holder = make<Holder>();
  const auto method = object.addListener("tap", *holder, &Holder::hear);
  const auto tap = object.addListener("tap", [] {}), other = object.addListener("tap", [] {});
  const auto touch = object.addListener("touch", [] {});
  EXPECT_EQ(getListenersForEvent(object, "tap"), (std::vector{tap, other, method}));
  EXPECT_TRUE(isListenerOnObject(object, "touch", touch));
  EXPECT_FALSE(isListenerOnObject(object, "tap", touch));
  object.removeListener(touch);
  EXPECT_FALSE(hasListenerForEvent(object, "touch"));
  EXPECT_TRUE(getListenersForEvent(object, "touch").empty());
}

}  // namespace
