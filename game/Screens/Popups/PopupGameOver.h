#pragma once

#include "GameNotifications.h"
#include "Popup.h"
#include "SoundInfo.h"

struct PopupGameOverParams {
  int level = 0;  ///< its number
  GameOver result{};
};

/// What the end of a play looks like, won or lost: three stars over the score, in a tall box. It comes with a jingle.
class PopupGameOver : public Popup {
 public:
  using Params = PopupGameOverParams;

 protected:
  static constexpr Frame kFrame = {.width = 300, .height = 360};
  static constexpr double kStarTime = 1000;  ///< in which one appears

  PopupGameOver(ContentStack& host, const Params& params, const SoundInfo& jingle);

  void onStart() override;

  /// By its number from 1.
  Ref<Image> insertStar(int number, const char* picture);

 private:
  const SoundInfo& jingle;
};
