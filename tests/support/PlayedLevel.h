#pragma once

#include "Constants.h"
#include "ContentStack.h"
#include "Game.h"
#include "GameLevels.h"
#include "Popup.h"
#include "QVSettings.h"
#include "StartedGame.h"

/// A level in the running game, with somebody who plays it.
class PlayedLevel : public StartedGame {
 protected:
  static constexpr int kMostMoves = 200;

  static Grid& grid() { return *find<Grid>(); }
  template <class T>
  static bool isOpen() {
    const auto* const stack = find<ContentStack>();
    return stack && dynamic_cast<T*>(stack->peekContent().get()) != nullptr;
  }

  /// All levels before this one were won, with one to three stars.
  static void reach(int level) {
    QVSettings->write(kLastLevelReached, level);
    for (int i = 1; i <= level; ++i) {
      GameLevelsManager->setLevelLockedByIndex(i, false);
      if (i == level) break;
      LevelProgress progress = levelFor(i).progress();
      progress.setCompleted();
      progress.setStars(1 + i % 3);
      progress.openGate();
    }
  }

  /// One chain of three, by the finger, as soon as the board is at rest. The level may be left before.
  void makeMove() {
    const auto isBusy = [] {
      const Grid* const board = find<Grid>();
      return board && !board->isAtRest();
    };
    for (int i = 0; i < 600 && isBusy(); ++i) advance(50, 50);
    if (!find<Grid>()) return;
    const std::vector<Ref<Block>> blocks = grid().available.findMove();
    if (blocks.size() < 3) return;
    const auto feed = [](TouchPhase phase, const Block& block) {
      app().touches.feed(phase, grid().localToContent(grid().space.centreOf(block)));
    };
    application->step(0, [&] {
      feed(TouchPhase::kBegan, *blocks[0]);  // the last one is between the others
      feed(TouchPhase::kMoved, *blocks.back());
      feed(TouchPhase::kMoved, *blocks[1]);
      feed(TouchPhase::kEnded, *blocks[1]);
    });
    advance(50);
  }
  void playUntilOver() {
    for (int moves = 0; !find<Game>()->isOver(); ++moves) {
      check(moves < kMostMoves, "the level is never over");
      makeMove();
    }
  }
  template <class T>
  void playUntil(int mostMoves = kMostMoves) {
    for (int i = 0; i < mostMoves && !isOpen<T>(); ++i) {
      if (find<Game>()->isOver() || grid().outOfMoves()) {
        advance(500, 50);
      } else {
        makeMove();
      }
    }
    advance(1000);
  }
};
