#pragma once

#include "ContentStack.h"
#include "Game.h"
#include "Popup.h"
#include "StartedGame.h"

/// A level in the running game, with somebody who plays it.
class PlayedLevel : public StartedGame {
 protected:
  static Grid& grid() { return *find<Grid>(); }
  template <class T>
  static bool isOpen() {
    const auto* const stack = find<ContentStack>();
    return stack && dynamic_cast<T*>(stack->peekContent().get()) != nullptr;
  }

  /// One chain of three, by the finger, as soon as the board is at rest.
  void makeMove() {
    for (int i = 0; i < 600 && !grid().isAtRest(); ++i) advance(50, 50);
    const std::vector<Ref<Block>> blocks = grid().available.findMove();
    if (blocks.size() < 3) return;
    const auto feed = [](TouchPhase phase, const Block& block) {
      app().touches.feed(phase, grid().localToContent(grid().space.centreOf(block)));
    };
    feed(TouchPhase::kBegan, *blocks[0]);  // the last one is between the others
    feed(TouchPhase::kMoved, *blocks.back());
    feed(TouchPhase::kMoved, *blocks[1]);
    feed(TouchPhase::kEnded, *blocks[1]);
    advance(50);
  }
  template <class T>
  void playUntil(int mostMoves = 200) {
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
