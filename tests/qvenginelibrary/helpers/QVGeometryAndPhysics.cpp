#include "QVGeometryAndPhysics.h"

#include <gtest/gtest.h>

#include <numbers>

TEST(QVGeometryAndPhysicsTest, BodyPartsKeepTheirWindingAndTakeAMass) {
  Shape2D mirrored{0, 0, 10, 0, 0, 10}, turned = mirrored;
  scaleShapeDimensions(mirrored, -1, 1);
  scaleShapeDimensions(turned, -1, -1);
  EXPECT_EQ(mirrored, (Shape2D{0, 10, -10, 0, 0, 0}));
  EXPECT_EQ(turned, (Shape2D{0, 0, -10, 0, 0, -10}));
  EXPECT_EQ(getShapeArea({0, 0, 0, 1, 1, 1, 1, 0}), 1);

  const BodyPart circle{.radius = 2};
  EXPECT_DOUBLE_EQ(getPartArea(circle), 4 * std::numbers::pi);
  EXPECT_EQ(scaleBodyDimensions(3, 3, -0.5, {circle})[0].radius, 1);

  const BodyParts body{{.shape = {0, 0, 2, 0, 2, 2, 0, 2}}, {.shape = {0, 0, 1, 0, 1, 1, 0, 1}}};
  const BodyParts heavy = setBodyMass(10, translateBody(5, 0, body));
  EXPECT_EQ(heavy[0].density, 2);
  EXPECT_EQ(heavy[1].density, 2);
  EXPECT_EQ(heavy[0].shape[0], 5);
  EXPECT_EQ(body[0].shape[0], 0);
}
