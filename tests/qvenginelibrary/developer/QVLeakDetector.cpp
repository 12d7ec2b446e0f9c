/*
 * Tracks three objects, lets one die and untracks another, then expects a running detector to name
 * only the third and to fall silent once stopped.
 */
#include "QVLeakDetector.h"

#include "LibraryModules.h"
#include "Shapes.h"
#include "TestApplication.h"

namespace {

using QVLeakDetectorTest = TestApplication;

TEST_F(QVLeakDetectorTest, NamesWhatStillLives) {
  addLibraryModules();
  std::vector<Counted*> living;
  const auto detector = make<LeakDetector>();
  auto kept = make<Rect>(0, 0, 1, 1), dropped = make<Rect>(0, 0, 1, 1), forgotten = make<Rect>(0, 0, 1, 1);
  for (const auto& object : {kept, dropped, forgotten}) detector->track(*object);
  detector->untrack(*forgotten);
  // Tracking does not keep an object alive, so this frees it and it goes unreported.
  dropped = {};
  detector->start({.delay = 100, .print = [&](Counted& object) { living.push_back(&object); }});
  detector->start();
  advance(110, 10);
  EXPECT_EQ(living, std::vector<Counted*>{kept.get()});
  EXPECT_NE(takePrinted().find("Script objects tracked:\t1\n"), std::string::npos);
  detector->stop();
  advance(1000);
  EXPECT_EQ(takePrinted(), "");
}

}  // namespace
