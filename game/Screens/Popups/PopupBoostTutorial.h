#pragma once

#include "GameLevels.h"
#include "Popup.h"

/// Explains a boost, over the popup that sells it. Any touch closes it.
class PopupBoostTutorial : public Popup {
 public:
  using Params = BoostTutorial;
  PopupBoostTutorial(ContentStack& host, const Params& params);

 protected:
  void onStart() override;

 private:
  const int levelIndex;
};
