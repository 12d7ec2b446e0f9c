#pragma once

#include "Handle.h"

/// Where the visible screen lies, in content units. It may reach beyond the content area of 320 x 480.
/// It is measured once, and a second time where the system's bars are hidden and have left their place.
class ScreenDimensions : public Counted {
 public:
  ScreenDimensions();

  double centerX, centerY;
  double screenX, screenY;
  double screenWidth, screenHeight;
  double screenLeft, screenRight, screenTop, screenBottom;

 private:
  void measure();
  void keepSystemBarsHidden();

  bool isMeasuredWithoutBars = false;
};

inline constexpr Handle<ScreenDimensions> QVScreenDimensions{"qvenginelibrary.QVScreenDimensions"};

/// One of the measures, to be used like a number: `box->x = centerX + 20`.
class ScreenMeasure {
 public:
  explicit constexpr ScreenMeasure(double ScreenDimensions::*measure) : measure(measure) {}
  operator double() const { return (*QVScreenDimensions).*measure; }

 private:
  double ScreenDimensions::*measure;
};

inline constexpr ScreenMeasure centerX{&ScreenDimensions::centerX}, centerY{&ScreenDimensions::centerY};
inline constexpr ScreenMeasure screenX{&ScreenDimensions::screenX}, screenY{&ScreenDimensions::screenY};
inline constexpr ScreenMeasure screenWidth{&ScreenDimensions::screenWidth};
inline constexpr ScreenMeasure screenHeight{&ScreenDimensions::screenHeight};
inline constexpr ScreenMeasure screenLeft{&ScreenDimensions::screenLeft}, screenRight{&ScreenDimensions::screenRight};
inline constexpr ScreenMeasure screenTop{&ScreenDimensions::screenTop}, screenBottom{&ScreenDimensions::screenBottom};
