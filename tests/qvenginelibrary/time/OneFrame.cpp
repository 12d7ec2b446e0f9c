#include "Allocations.h"
#include "LibraryModules.h"
#include "QVGameObject.h"
#include "QVTransitionImproved.h"
#include "Shapes.h"
#include "TestApplication.h"

namespace {

struct Dancer : Group, GameObject {
  int beats = 0, notes = 0;
  void hear(int note) { notes += note; }
};

TEST_F(TestApplication, AFrameThatStartsNothingAllocatesNothing) {
  addLibraryModules();
  constexpr char kNote[] = "aNotificationWithALongName";
  std::vector<Ref<Dancer>> dancers;
  for (int i = 0; i < 10; ++i) {
    auto dancer = app().stage.insert(make<Dancer>());
    auto hat = dancer->insert(make<Rect>(0, 0, 10, 10));
    dancer->gameObject_start();
    dancer->startTimer(
        "beat", 50, [dancer = dancer.get(), hat] { ++dancer->beats; }, 0);
    dancer->transitionTo(*hat, {.x = 100, .time = 1e6});
    dancer->startTransition("sway",
                            QVTransitionImproved->to(*hat, {.rotation = 10, .time = 200, .loopCount = kForever}));
    QVNotification->register_(kNote, *dancer, &Dancer::hear);
    dancers.push_back(dancer);
  }
  const auto play = [&] {
    advance(1000);
    QVNotification->notify(kNote, 1);
  };
  play();  // makes room once

  const std::size_t before = allocationCount();
  play();
  EXPECT_EQ(allocationCount(), before);
  EXPECT_EQ(dancers[0]->beats, 40);
  EXPECT_EQ(dancers[0]->notes, 2);
}

}  // namespace
