#pragma once

#include <vector>

#include "Colors.h"
#include "Image.h"
#include "LivingGroup.h"
#include "QVScreenDimensions.h"
#include "StillGroup.h"
#include "TiledImage.h"

enum class BreathingDirection { kIn, kOut };
/// Where in their breath the side borders of a background are.
struct BreathingPhase {
  double xScale = 1;
  BreathingDirection direction = BreathingDirection::kIn;
};

/// What lies behind a screen: bubbles, a shade around the edges, and side borders that breathe once it is started.
/// Backgrounds that are alive at the same time breathe together.
///
///     view->insert(newBackground(ColorTheme::kPurple, {.insertTopCorners = true}))->gameObject_start();
class Background : public LivingGroup {
 public:
  struct Params {
    double x = centerX, y = centerY;
    double width = screenWidth, height = screenHeight;
    bool insertTopCorners = false, insertBottomCorners = false;
    bool inGame = false;  ///< takes the colours of the game screen
    GameObjectNotifications gameObjectNotifications{};
  };

  Background(ColorTheme color, const Params& params);

  /// Adds what never moves, over all the rest. It costs nothing to draw: it becomes part of one picture.
  template <class T>
  Ref<T> insertStill(Ref<T> child) {
    return still->insert(std::move(child));
  }

  void startAnimation(const BreathingPhase& phase = {});
  BreathingPhase phase() const { return {left.strip->xScale, left.transitionDirection}; }
  /// Lets the corners breathe too. They stay still until somebody asks for it.
  void startCornersAnimation();

 protected:
  void onStart() override;

 private:
  struct Border {
    const char* transition;
    Ref<TiledImage> strip{};
    BreathingDirection transitionDirection = BreathingDirection::kIn;
  };
  void breathe(Border& border, BreathingDirection direction);
  BreathingPhase handOver();

  Border left{"leftBorder"}, right{"rightBorder"};
  Ref<StillGroup> still;  ///< bubbles, shades and corners: over the borders, which move under them
  std::vector<Ref<Image>> corners;
};

inline Ref<Background> newBackground(ColorTheme color, const Background::Params& params = {}) {
  return make<Background>(color, params);
}
