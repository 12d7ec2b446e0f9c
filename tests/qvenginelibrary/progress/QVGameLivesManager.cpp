#include "QVGameLivesManager.h"

#include "TestApplication.h"

namespace {

using QVGameLivesManagerTest = TestApplication;

TEST_F(QVGameLivesManagerTest, TellsOfLivesByEvents) {
  std::string told;
  app().events.addListener(kLivesEvent, [&](const LivesEvent& event) {
    told += event.phase + (event.increased ? " up " : " ") + std::to_string(event.lives) + "; ";
  });
  const auto lives = make<QVGameLivesManager>({.lives = 3, .maxLives = 4});
  EXPECT_EQ(told, "");
  lives->decreaseLives(5);
  lives->decreaseLives();
  lives->resetLives();
  lives->increaseLives(9);
  lives->increaseLives();
  EXPECT_EQ(told, "changed 0; ended 0; ended 0; changed up 3; changed up 4; ");
  told.clear();
  make<QVGameLivesManager>({.lives = 0});
  EXPECT_EQ(told, "ended 0; ");
}

TEST_F(QVGameLivesManagerTest, CanEndWithItsGame) {
  auto lives = make<QVGameLivesManager>();
  std::string told;
  app().events.addListener(kLivesEvent, [&](const LivesEvent& event) {
    told += event.phase + " ";
    lives = nullptr;
  });
  lives->decreaseLives();
  EXPECT_EQ(told, "changed ended ");
}

}  // namespace
