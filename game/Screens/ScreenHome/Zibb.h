#pragma once

#include "Image.h"
#include "LivingGroup.h"

/// A creature that wanders about the screen, turns and bobs for as long as it is alive.
class Zibb : public LivingGroup {
 public:
  explicit Zibb(GameObjectNotifications gameObjectNotifications);

 protected:
  void onStart() override;

 private:
  void wander();
  void turn();
  void bobAfter(double delay);

  const Ref<Image> image;
};
