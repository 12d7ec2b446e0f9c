#include "QVStage.h"

#include <gmock/gmock.h>

#include "LibraryModules.h"
#include "Shapes.h"
#include "TestApplication.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// A world that lies at the corner of a screen of 320 x 480, and what its stage tells.
struct QVStageTest : TestApplication {
  QVStageTest() {
    addLibraryModules();
    const auto tell = [this](const StageEvent& event) {
      static constexpr const char* kPhases[] = {"add", "remove", "didRemove", "lowBuffer"};
      std::string line = kPhases[static_cast<int>(event.phase)];
      if (event.item) line += " " + std::to_string(static_cast<int>(event.item->x));
      told.push_back(event.item && event.item->isDestroyed() ? "didRemove" : line);
    };
    world->addListener("stage", tell);
  }
  static QVStage::ItemParams itemAt(double x) {
    return {.triggerX = x, .triggerY = 240, .triggerWidth = 20, .triggerHeight = 20, .newItem = [x] {
              return make<Rect>(x, 240, 20, 20);
            }};
  }
  std::vector<std::string> takeTold() { return std::exchange(told, {}); }

  const Ref<Group> world = app().stage.insert(make<Group>());
  std::vector<std::string> told;
};

TEST_F(QVStageTest, ItemsComeNearTheScreenAndLeaveIt) {
  const auto stage = make<QVStage>({.group = world});
  for (const double x : {100, 360, 361, 900}) stage->addParamsToBuffer(itemAt(x));
  stage->update();
  EXPECT_THAT(takeTold(), ElementsAre("add 100", "add 360"));  // 30 units beyond the edge, and just touching
  world->x = -140;
  stage->update();
  EXPECT_THAT(takeTold(), ElementsAre("add 361"));
  world->x = -141;
  stage->update();
  EXPECT_THAT(takeTold(), ElementsAre("remove 100", "didRemove"));
  EXPECT_EQ(world->numChildren(), 2u);
  EXPECT_EQ(stage->bufferSize(), 1u);

  stage->finish();
  EXPECT_THAT(takeTold(), ElementsAre("remove 360", "didRemove", "remove 361", "didRemove"));
  EXPECT_EQ(world->numChildren(), 0u);
  stage->update();
  EXPECT_THAT(takeTold(), IsEmpty());
}

TEST_F(QVStageTest, KeepsWhatAConfigurationDoesNotName) {
  const auto stage = make<QVStage>({.group = world, .configuration = {.stageOffsetRight = 500}});
  stage->setConfiguration({.stageOffsetLeft = -100});
  stage->addParamsToBuffer(itemAt(400));
  stage->addParamsToBuffer(itemAt(-60));
  stage->update();
  EXPECT_THAT(takeTold(), ElementsAre("add 400", "add -60"));
}

TEST_F(QVStageTest, ItemsWaitForTheirTickAndAreForgottenWhenTheyMay) {
  const auto stage = make<QVStage>({.group = world});
  QVStage::ItemParams late = itemAt(100), gone = itemAt(900);
  late.triggerTick = 2;
  gone.isRemovable = true;
  stage->addParamsToBuffer(late);
  stage->addParamsToBuffer(gone);
  stage->update();
  EXPECT_EQ(stage->bufferSize(), 1u);
  stage->update();
  EXPECT_TRUE(stage->items().empty());
  stage->update();
  EXPECT_EQ(stage->items().size(), 1u);
}

TEST_F(QVStageTest, AsksForMoreWhenItsBufferRunsLow) {
  double next = 100;
  const auto stage = make<QVStage>(
      {.group = world, .configuration = {.minimumBufferSize = 1}, .addItemParamsToBuffer = [&](QVStage& low) {
         low.addParamsToBuffer(itemAt(next));
         next += 50;
       }});
  EXPECT_THAT(takeTold(), ElementsAre("lowBuffer"));
  stage->update();
  stage->update();
  EXPECT_THAT(takeTold(), ElementsAre("add 100", "lowBuffer", "add 150"));
}

TEST_F(QVStageTest, WhatAnItemBringsAlongWaitsForTheNextUpdate) {
  const auto stage = make<QVStage>({.group = world});
  const auto bring = [&](const StageEvent& event) { event.target.addParamsToBuffer(itemAt(event.item->x + 1)); };
  world->addListener("stage", bring);
  stage->addParamsToBuffer(itemAt(100));
  stage->update();
  EXPECT_THAT(takeTold(), ElementsAre("add 100"));
  stage->update();
  EXPECT_THAT(takeTold(), ElementsAre("add 101"));
}

TEST_F(QVStageTest, MayBeFinishedByWhoeverHearsThatAnItemLeaves) {
  auto stage = make<QVStage>({.group = world});
  for (const double x : {100, 200}) stage->addParamsToBuffer(itemAt(x));
  stage->update();
  takeTold();
  world->addListener("stage", [&](const StageEvent& event) {
    if (event.phase == StagePhase::kRemove && stage) std::exchange(stage, {})->finish();
  });
  stage->finish();
  EXPECT_THAT(takeTold(), ElementsAre("remove 100", "remove 200", "didRemove", "didRemove"));
}

TEST_F(QVStageTest, ItemsThatAreDestroyedElsewhereLeaveIt) {
  const auto stage = make<QVStage>({.group = world});
  stage->addParamsToBuffer(itemAt(100));
  stage->update();
  stage->firstItem()->destroy();
  stage->update();
  EXPECT_TRUE(stage->items().empty());
  world->destroy();
  stage->addParamsToBuffer(itemAt(100));
  stage->update();
  EXPECT_TRUE(stage->items().empty());
}

}  // namespace
