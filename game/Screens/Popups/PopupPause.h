#pragma once

#include <optional>

#include "Popup.h"

struct PopupPauseParams {
  int levelNumber = 0;
  std::optional<int> levelHighscore{};  ///< absent before the first play of the level has ended
  bool hasLostLife = false;             ///< the play has cost its life already
};

/// Stands over a level that is paused: back to it, to the tutorial, or to the map.
class PopupPause : public Popup {
 public:
  using Params = PopupPauseParams;
  PopupPause(ContentStack& host, const Params& params);

 private:
  void resume();
  void openMap();

  const bool hasLostLife;
};
