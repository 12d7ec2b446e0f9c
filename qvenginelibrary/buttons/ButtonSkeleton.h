#pragma once

#include <optional>

#include "ButtonSkin.h"
#include "QVSkeleton.h"

/// A figure that moves: it plays "pressing" and stays "pressed", then "releasing" and stays "released". It has to be
/// started, as everything that lives.
class ButtonBaseSkeleton : public ButtonSkin {
 public:
  struct Params {
    double x = 0, y = 0;
    std::optional<double> width{}, height{};  ///< of what can be touched; absent is that of the figure
    QVSkeleton::Params skeleton{};
    bool dontLoopPressed = false, dontLoopReleased = false;
    GameObjectNotifications gameObjectNotifications{};
    ButtonGraphics graphics{};  ///< in place of the animations
    ButtonAction action{};
  };

  explicit ButtonBaseSkeleton(Params params);

  const Ref<QVSkeleton> skeleton;

 protected:
  void onStart() override;
};

using ButtonSkeleton = TouchedSkin<ButtonBaseSkeleton>;
