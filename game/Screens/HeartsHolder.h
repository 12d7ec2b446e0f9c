#pragma once

#include "LivingGroup.h"
#include "QVStyle.h"

/// The counter of lives above the map and the shops, with the time to the next one. A press does what its maker gave
/// it.
class HeartsHolder : public LivingGroup {
 public:
  explicit HeartsHolder(Callback<> onRelease = {}, GameObjectNotifications signals = {});

 protected:
  void onStart() override;

 private:
  void timeToUpdateCallback();

  Ref<TextObject> heartsText, heartsNextText;
  Ref<Sprite> heartSprite;
};
