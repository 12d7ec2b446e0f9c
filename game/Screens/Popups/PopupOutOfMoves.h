#pragma once

#include "Popup.h"

struct PopupOutOfMovesParams {
  int continueCount = 1;  ///< how often the moves have run out in this play, this time included
};

/// Sells a few more moves, dearer each time, or lets the player give up.
class PopupOutOfMoves : public Popup {
 public:
  using Params = PopupOutOfMovesParams;
  PopupOutOfMoves(ContentStack& host, const Params& params);

 private:
  void buyMoves();
  void giveUp();

  const int price;
};
