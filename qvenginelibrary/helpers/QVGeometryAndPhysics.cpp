/*
 * Computes with outlines stored as pairs of x and y, and with the parts and bodies made of them.
 * The work is layered: body functions loop over part functions, which hand outlines to the shape
 * functions. Bodies are taken by value, which is what leaves the caller's list untouched. Mass is
 * area times density, and setBodyMass reaches its goal through density alone.
 */
#include "QVGeometryAndPhysics.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <numeric>

namespace {

// The start value must be 0.0: its type is that of the running sum, and an int would cut off
// fractions.
double sumOver(const BodyParts& parts, double (*measure)(const BodyPart&)) {
  return std::accumulate(parts.begin(), parts.end(), 0.0,
                         [&](double sum, const BodyPart& part) { return sum + measure(part); });
}

}  // namespace

void translateShape(Shape2D& shape, double offX, double offY) {
  // Asking for i + 1 keeps to whole pairs, so a single number left at the end is not touched.
  for (std::size_t i = 0; i + 1 < shape.size(); i += 2) {
    shape[i] += offX;
    shape[i + 1] += offY;
  }
}

void translatePart(BodyPart& part, double offX, double offY) { translateShape(part.shape, offX, offY); }

BodyParts translateBody(double offX, double offY, BodyParts parts) {
  for (BodyPart& part : parts) translatePart(part, offX, offY);
  return parts;
}

void scaleShapeDimensions(Shape2D& shape, double scaleX, double scaleY) {
  for (std::size_t i = 0; i + 1 < shape.size(); i += 2) {
    shape[i] *= scaleX;
    shape[i + 1] *= scaleY;
  }
  // One negative factor mirrors the outline and turns its direction; two negative ones only rotate
  // it by half a turn.
  if (scaleX * scaleY >= 0) return;
  // From x1, y1, x2, y2 this makes y2, x2, y1, x1; the swaps below then give x2, y2, x1, y1.
  std::ranges::reverse(shape);  // the corners, and with them each pair
  for (std::size_t i = 0; i + 1 < shape.size(); i += 2) std::swap(shape[i], shape[i + 1]);
}

void scalePartDimensions(BodyPart& part, double scaleX, double scaleY, double scaleR) {
  // An outline takes precedence: a part that has both keeps its radius. The absolute value stops a
  // mirroring scale from making a radius negative.
  if (part.shape.empty() && part.radius) {
    *part.radius *= std::abs(scaleR);
  } else {
    scaleShapeDimensions(part.shape, scaleX, scaleY);
  }
}

BodyParts scaleBodyDimensions(double scaleX, double scaleY, double scaleR, BodyParts parts) {
  for (BodyPart& part : parts) scalePartDimensions(part, scaleX, scaleY, scaleR);
  return parts;
}

double getShapeArea(const Shape2D& shape) {
  double twice = 0;
  for (std::size_t i = 0; i + 1 < shape.size(); i += 2) {
    // The first corner is paired with the last to close the outline. The square 0,0, 2,0, 2,2, 0,2
    // sums to -8, so its area is 4 whichever way round it runs.
    const std::size_t previous = i >= 2 ? i - 2 : shape.size() - 2;
    twice += (shape[previous] + shape[i]) * (shape[previous + 1] - shape[i + 1]);
  }
  return std::abs(twice) / 2;
}

double getPartArea(const BodyPart& part) {
  const double radius = part.radius.value_or(0);
  return part.shape.empty() ? std::numbers::pi * radius * radius : getShapeArea(part.shape);
}

double getBodyArea(const BodyParts& parts) { return sumOver(parts, getPartArea); }

void scalePartDensity(BodyPart& part, double densityScale) { part.density *= densityScale; }

BodyParts scaleBodyDensity(double densityScale, BodyParts parts) {
  for (BodyPart& part : parts) scalePartDensity(part, densityScale);
  return parts;
}

double getPartMass(const BodyPart& part) { return getPartArea(part) * part.density; }
double getBodyMass(const BodyParts& parts) { return sumOver(parts, getPartMass); }

BodyParts setBodyMass(double mass, BodyParts parts) {
  const double current = getBodyMass(parts);
  // One factor for all parts keeps their shares: from a mass of 4 to 10, densities grow by 2.5.
  // Without mass there is nothing to divide by.
  return current > 0 ? scaleBodyDensity(mass / current, std::move(parts)) : parts;
}
