#include "QVParallax.h"

QVParallax::QVParallax(Params params) : velocity(params.velocity), orientation(params.orientation) {
  for (ParallaxLayer& layer : params.layers) {
    const auto surface = insert(layer.zIndex, make<Group>());
    layer.grid.group = surface;
    const auto grid = make<QVGridController>(std::move(layer.grid));
    surface->x = layer.layerXOffset;
    surface->y = layer.layerYOffset;
    grid->update();
    layers.push_back({grid, layer.velocityFactor});
  }
}

void QVParallax::move(double dx, double dy) {
  for (const Layer& layer : layers) {
    layer.surface->group->translate(dx * layer.velocityFactor.x, dy * layer.velocityFactor.y);
    layer.surface->update();
  }
}

void QVParallax::setPosition(double toX, double toY) {
  const double dx = toX - x, dy = toY - y;
  x = toX;
  y = toY;
  for (const Layer& layer : layers) {
    layer.surface->group->translate(-dx * (1 - layer.velocityFactor.x), -dy * (1 - layer.velocityFactor.y));
    layer.surface->update();
  }
}

void QVParallax::loadPosition(double atX, double atY) {
  for (const Layer& layer : layers) {
    layer.surface->finish();
    layer.surface->loadCoordinate(atX, atY);
  }
}

void QVParallax::start() { app().events.addListener("frame", *this, &QVParallax::enterFrame); }
void QVParallax::stop() { app().events.removeListener("frame", *this, &QVParallax::enterFrame); }
