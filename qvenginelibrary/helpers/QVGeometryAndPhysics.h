#pragma once

#include <vector>

#include "Physics.h"

// Moves, scales and weighs the parts that bodies are built from. A shape or a part is changed in place; of a body, new
// parts are answered, so that one list can serve as a template for many bodies.

using Shape2D = std::vector<double>;  ///< x1, y1, x2, y2 ...: the corners of an outline in order
using BodyParts = std::vector<BodyPart>;

void translateShape(Shape2D& shape, double offX, double offY);
/// Circles stay where they are: around the object's place.
void translatePart(BodyPart& part, double offX, double offY);
BodyParts translateBody(double offX, double offY, BodyParts parts);

/// A mirrored outline still runs the same way round.
void scaleShapeDimensions(Shape2D& shape, double scaleX, double scaleY);
/// `scaleR` is for circles.
void scalePartDimensions(BodyPart& part, double scaleX, double scaleY, double scaleR);
BodyParts scaleBodyDimensions(double scaleX, double scaleY, double scaleR, BodyParts parts);

double getShapeArea(const Shape2D& shape);
double getPartArea(const BodyPart& part);
double getBodyArea(const BodyParts& parts);

void scalePartDensity(BodyPart& part, double densityScale);
BodyParts scaleBodyDensity(double densityScale, BodyParts parts);
double getPartMass(const BodyPart& part);
double getBodyMass(const BodyParts& parts);
/// The parts with densities that give them this mass together. Parts without any mass stay as they are.
BodyParts setBodyMass(double mass, BodyParts parts);
