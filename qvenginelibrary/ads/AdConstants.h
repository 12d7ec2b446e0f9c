#pragma once

#include "QVNotification.h"

// What the adverts tell the game. `QVNotification.h` has those that the rest of the library listens to.

/// The player has closed an interstitial.
inline constexpr Notification<> kQVInterstitialClosedEvent{"closedInterstitial"};
/// A video with a reward is ready, or the last one is gone.
inline constexpr Notification<> kQVAdsIncentivizedInterstitialLoaded{"kQVAdsIncentivizedInterstitialLoaded"};
inline constexpr Notification<> kQVAdsIncentivizedInterstitialUnavailable{"kQVAdsIncentivizedInterstitialUnavailable"};
/// The page with more games covers the screen, or is gone.
inline constexpr Notification<> kMoreGamesOpenedNotification{"kMoreGamesOpenedNotification"};
inline constexpr Notification<> kMoreGamesClosedNotification{"kMoreGamesClosedNotification"};
