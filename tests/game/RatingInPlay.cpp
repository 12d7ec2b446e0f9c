#include <gmock/gmock.h>

#include "NativeInterface.h"
#include "Places.h"
#include "PlayedLevel.h"
#include "PopupGameOverWin.h"
#include "QVContentScreening.h"
#include "TouchablePlace.h"

namespace {

/// A player who wins level after level, and is asked about the game now and then.
class RatingInPlay : public PlayedLevel {
 protected:
  void win(int level) {
    reach(level);
    app().scenes.gotoScene(mapScreenScriptFile, {.time = 0});
    advance(1000);
    play("tap btLevel" + std::to_string(level) + "\nwait 1000\ntap btPlay\nwait 3000\n");
    while (isOpen<Popup>()) play("tap 160 240\nwait 600\n");  // what is new in the level
    grid().movesLeft = 900;
    playUntil<PopupGameOverWin>(900);
    ASSERT_TRUE(isOpen<PopupGameOverWin>());
  }
  static bool isAsked() { return find<QVContentScreening>() != nullptr; }
  void giveFiveStars() { play("tap 240 225\ntap btVote\nwait 1500\n"); }
};

TEST_F(RatingInPlay, LaterBringsTheQuestionBackAndNoDoesNot) {
  win(16);
  ASSERT_TRUE(isAsked());
  EXPECT_THROW(placeToTouch("btNext"), Error) << "the question lies above";
  play("tap btLater\nwait 1000\n");
  EXPECT_FALSE(isAsked());
  EXPECT_NO_THROW(placeToTouch("btNext"));

  startAgain();
  win(24);
  ASSERT_TRUE(isAsked());
  giveFiveStars();
  play("tap btrateCancelButton\nwait 1000\n");
  win(25);
  EXPECT_FALSE(isAsked());
}

TEST_F(RatingInPlay, WhoHasRatedTheGameIsAskedNoMore) {
  app().native.hasFakeRatingPopup = true;
  win(16);
  giveFiveStars();
  play("tap btrateButton\nwait 1000\n");
  startAgain();
  win(24);
  EXPECT_FALSE(isAsked());
}

}  // namespace
