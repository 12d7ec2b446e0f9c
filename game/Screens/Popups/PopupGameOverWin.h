#pragma once

#include "PopupGameOver.h"

/// Closes a play that was won: the stars come one after another, and it goes on to the map or back into the level.
class PopupGameOverWin : public PopupGameOver {
 public:
  PopupGameOverWin(ContentStack& host, const Params& params);

 protected:
  void onShown() override;

 private:
  void insertTitle();
  void insertStars(int earned);
  void insertCoins(int coins);

  const int level;
  const bool firstWin;
};
