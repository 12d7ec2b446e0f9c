#pragma once

#include <vector>

#include "QVGridController.h"

/// One of the surfaces of a parallax group.
struct ParallaxLayer {
  QVGridController::Params grid{};  ///< what is on it; its group is made by the parallax group
  double layerXOffset = 0, layerYOffset = 0;
  Point velocityFactor{1, 1};  ///< its share of every movement
  std::size_t zIndex = 1;      ///< where it is put in; 1 is below those that are there already
};

/// Endless surfaces, one behind the other, which give depth by moving at different speeds. The caller moves them, or
/// they move by themselves.
///
///     auto hills = insert(QVStyle->newParallax("hills"));
///     hills->start();
class QVParallax : public Group {
 public:
  struct Params {
    std::vector<ParallaxLayer> layers{};
    double velocity = 1;  ///< units per frame
    Point orientation{-1, 0};
  };

  explicit QVParallax(Params params);

  void move(double dx, double dy);
  /// Puts the group there. Each layer follows by its share.
  void setPosition(double x, double y);
  /// Has all layers show another part of their surface, from the next movement on.
  void loadPosition(double x, double y);

  // Moves by itself in every frame.
  void start();
  void stop();

  double velocity;
  Point orientation;

 protected:
  void onDestroy() override { stop(); }

 private:
  struct Layer {
    Ref<QVGridController> surface;
    Point velocityFactor;
  };
  void enterFrame() { move(velocity * orientation.x, velocity * orientation.y); }

  std::vector<Layer> layers;
};
