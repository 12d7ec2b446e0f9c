#pragma once

#include <string>

#include "Handle.h"

// What the home screen asks of modules that the program need not have. Without one, its step is left out.

class Adverts : public Counted {
 public:
  /// Unless the player has paid for having none.
  virtual void showInterstitialIfNoCredits(const std::string& screen) = 0;
  virtual void ignorePendingInterstitial() = 0;
};
inline constexpr Handle<Adverts> QVAds{"qvenginelibrary.QVAds"};

class Analytics : public Counted {
 public:
  virtual void logEvent(const std::string& name, const Record& parameters) = 0;
};
inline constexpr Handle<Analytics> QVAnalytics{"qvenginelibrary.QVAnalytics"};

class MoreGames : public Counted {
 public:
  virtual void open() = 0;
};
inline constexpr Handle<MoreGames> QVMoreGames{"qvenginelibrary.QVMoreGames"};
inline constexpr char kMoreGamesClosedNotification[] = "kMoreGamesClosedNotification";

class SocialNetwork : public Counted {
 public:
  virtual void openQarvelFBPage() = 0;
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
