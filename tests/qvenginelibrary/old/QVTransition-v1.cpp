#include "QVTransition-v1.h"

#include "LibraryModules.h"
#include "QVTransition.h"
#include "Shapes.h"
#include "TestApplication.h"

namespace {

struct Screen : Group, TransitionControls {};

struct TransitionsV1Test : TestApplication {
  TransitionsV1Test() { addLibraryModules(); }

  Ref<Screen> screen = app().stage.insert(make<Screen>());
  Ref<Rect> box = screen->insert(make<Rect>(0, 0, 10, 10)), other = screen->insert(make<Rect>(0, 0, 10, 10));
};

TEST_F(TransitionsV1Test, OneCallCancelsWhatTheProgramHasStarted) {
  int cancelled = 0;
  const TransitionParams moving = {.x = 100, .time = 1000, .onCancel = [&] { ++cancelled; }};
  const auto before = app().transitions.to(*box, {.y = 100, .time = 1000});
  QVTransition_v1.load();
  app().transitions.to(*box, moving);
  app().transitions.from(*other, moving);
  app().transitions.dissolve(*box, *other, 1000, 0);
  screen->transitionTo(*screen, moving, "move");
  const auto alone = QVTransition_v1->to(*screen, {.y = 100, .time = 1000}, false);
  advance(500, 10);
  QVTransition_v1->cancelAll();
  QVTransition_v1->cancelAll();
  QVTransition_v1->cancel(nullptr);
  EXPECT_EQ(cancelled, 3);
  const double reached = box->x;
  advance(1000, 10);
  EXPECT_EQ(box->x, reached);
  EXPECT_NEAR(box->alpha, 0.5, 0.02);
  EXPECT_EQ(box->y, 100);
  EXPECT_EQ(screen->y, 100);
  EXPECT_TRUE(before->hasEnded() && alone->hasEnded());
}

TEST_F(TransitionsV1Test, TheEngineHasItsOwnAgainWhenTheModuleEnds) {
  QVTransition_v1.load();
  app().modules.endAll();
  app().transitions.to(*box, {.x = 100, .time = 100});
  app().transitions.dissolve(*box, *other, 100, 0);
  advance(200);
  EXPECT_EQ(box->x, 100);
  EXPECT_EQ(box->alpha, 0);
}

}  // namespace
