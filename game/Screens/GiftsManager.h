#pragma once

#include "Handle.h"
#include "QVNotification.h"
#include "QVTimer.h"
#include "QVTrialsManager.h"

/// Seconds until the next life.
inline constexpr Notification<double> kTimeToUpdateGiftNotification{"kTimeToUpdateGiftNotification"};
inline constexpr Notification<int> kNumberOfGiftsNotification{"kNumberOfGiftsNotification"};

inline constexpr int kMaxGifts = 5;                ///< up to so many come back by themselves
inline constexpr double kReplenishGiftTime = 600;  ///< seconds for each

/// The player's lives. They come back with time, also while the game is closed; those that were given or bought may go
/// beyond that number.
class LivesManager : public Counted {
 public:
  LivesManager();
  ~LivesManager() override;

  int numberOfGifts() const;
  int numberOfMaxGifts() const { return kMaxGifts; }
  /// Whether there was one.
  bool consumeAGift();
  void addAGift();
  double timeToUpdate() const { return trials->timeToUpdate(); }
  double timeToMaxGifts() const { return trials->timeToMaxTrials(); }

 private:
  void tick();

  const Ref<QVTrialsManager> trials;
  const Ref<PausableTimerHandle> ticking;
};

inline constexpr Handle<LivesManager> GiftsManager{"GiftsManager"};
