#pragma once

#include <string>

#include "Callback.h"
#include "QVNotification.h"
#include "QVServiceConfigurations.h"

// What the game asks of modules that the program need not have. Without one, its step is left out:
//
//     if (const auto ads = QVAds.find()) ads->showInterstitialIfNoCredits("HomeScreen");

class Adverts : public Counted {
 public:
  /// Unless the player has paid for having none.
  virtual void showInterstitialIfNoCredits(const std::string& screen) = 0;
  virtual void ignorePendingInterstitial() = 0;
};
inline constexpr Handle<Adverts> QVAds{"qvenginelibrary.QVAds"};

class MoreGames : public Counted {
 public:
  virtual void open() = 0;
};
inline constexpr Handle<MoreGames> QVMoreGames{"qvenginelibrary.QVMoreGames"};
inline constexpr Notification<> kMoreGamesClosedNotification{"kMoreGamesClosedNotification"};

/// Asks the player now and then to rate the game.
class RatingPrompt : public Counted {
 public:
  virtual void logEvent(const std::string& name, int value) = 0;
};
inline constexpr Handle<RatingPrompt> QVRating{"qvenginelibrary.QVRating"};

class SocialNetwork : public Counted {
 public:
  virtual void openQarvelFBPage() = 0;
  /// Asks the player to publish it. Answers, some time later and once, whether that was done.
  virtual void postToWall(const QVFBConfig::Post& post, Callback<bool> onAnswer) = 0;
};
inline constexpr Handle<SocialNetwork> QVFB{"qvenginelibrary.QVFB"};

/// A native button over everything else.
class PlusOneButton : public Counted {
 public:
  enum Size { ButtonSizeTall = 2 };
  enum Annotation { AnnotationTypeBubble = 1 };
  virtual void newPlusOneButton(double x, double y, Size size, Annotation annotation) = 0;
  virtual void removePlusOneButton() = 0;
};
inline constexpr Handle<PlusOneButton> QVGooglePlus{"qvenginelibrary.QVNatives.QVGooglePlus"};
