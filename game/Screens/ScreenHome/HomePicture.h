#pragma once

#include <vector>

#include "Zibb.h"

inline constexpr Notification<> kStopHome{"kStopHome"};

/// The home screen without its buttons: the game's name, and creatures that wander about over a breathing background.
/// The player sees it from the first moment on, and the buttons join it when the game is ready.
class HomePicture : public LivingGroup {
 public:
  HomePicture();

 protected:
  void onStart() override;

 private:
  double roomFor(const Zibb& zibb, Point place) const;

  std::vector<Ref<Zibb>> zibbs;
};
