#include "QVPhysicsGroup.h"

#include "Physics.h"
#include "Shapes.h"
#include "TestApplication.h"

class PhysicsGroups : public TestApplication {};

TEST_F(PhysicsGroups, MoveTheirChildrenInTheirPlace) {
  const auto pile = app().stage.insert(make<QVPhysicsGroup>());
  EXPECT_EQ(pile->x, 0);
  const auto stone = pile->insert(make<Rect>(10, 20, 10, 10));
  app().physics.addBody(*stone, BodyKind::kStatic);
  app().physics.start();
  pile->x = 50;
  pile->y -= 5;
  EXPECT_EQ(stone->x, 60);
  EXPECT_EQ(stone->y, 15);
  const auto late = pile->insert(make<Rect>(10, 20, 10, 10));
  pile->x = 20;
  EXPECT_EQ(pile->x, 20);
  EXPECT_EQ(stone->x, 30);
  EXPECT_EQ(late->x, -20);
  advance(100);
  EXPECT_EQ(stone->contentBounds(), (Bounds{25, 10, 35, 20})) << "the group itself has stayed";
}
