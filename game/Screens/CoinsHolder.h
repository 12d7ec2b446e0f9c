#pragma once

#include "LivingGroup.h"
#include "QVStyle.h"

/// Sent by whoever has changed the coins.
inline constexpr Notification<> kUpdateCoinsAmount{"kUpdateCoinsAmount"};

/// The coin of the counter, for any amount of coins. It lies beside the middle of its picture.
Ref<Sprite> newTurningCoin(double x, double y = 0);
inline constexpr double kCoinInPicture = -41;

/// The counter of coins above the map and the shops. A press does what its maker gave it.
///
///     insert(make<CoinsHolder>([this] { stack.push<PopupCoinsShop>(); }));   // it has its place
class CoinsHolder : public LivingGroup {
 public:
  explicit CoinsHolder(Callback<> onRelease = {}, GameObjectNotifications signals = {});

  void updateCoinsAmount();

 protected:
  void onStart() override;

 private:
  const Ref<WidgetButton> coinsButton;
};
