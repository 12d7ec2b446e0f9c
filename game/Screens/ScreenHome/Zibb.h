#pragma once

#include "Group.h"
#include "Image.h"
#include "QVGameObject.h"

/// A creature that wanders about the screen, turns and bobs for as long as it is alive.
class Zibb : public Group, public GameObject {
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
