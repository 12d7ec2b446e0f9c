#include "Physics.h"

#include <cmath>

#include "Group.h"
#include "Shapes.h"
#include "TestApplication.h"

namespace {

class Bodies : public TestApplication {
 protected:
  Ref<Rect> box(double x, double y, double width = 20, double height = 20) {
    return application->stage.insert(make<Rect>(x, y, width, height));
  }
  Physics& physics = application->physics;
};

/// One that floats, as sensors and particles do.
const std::vector<BodyPart> kSensor = {{.isSensor = true}};

}  // namespace

TEST_F(Bodies, NothingMovesBeforeTheWorldStarts) {
  auto falling = box(100, 100);
  EXPECT_FALSE(falling->body);
  physics.addBody(*falling);
  EXPECT_TRUE(falling->body);
  advance(500);
  EXPECT_EQ(falling->y, 100);
  physics.start();
  advance(500);
  EXPECT_GT(falling->y, 120);
  EXPECT_NEAR(falling->x, 100, 1e-4);
  physics.pause();
  const double y = falling->y;
  advance(500);
  EXPECT_EQ(falling->y, y);
}

TEST_F(Bodies, SpeedsAreInUnitsAndDegrees) {
  auto group = application->stage.insert(make<Group>());
  group->x = 50;
  auto flying = group->insert(make<Rect>(100, 100, 20, 20));
  const auto body = physics.addBody(*flying);
  body->setGravityScale(0);
  body->setLinearVelocity({60, -30});
  body->setAngularVelocity(90);
  EXPECT_NEAR(body->linearVelocity().x, 60, 1e-4);
  EXPECT_NEAR(body->angularVelocity(), 90, 1e-4);
  physics.start();
  advance(1000);
  EXPECT_NEAR(flying->x, 160, 0.1);
  EXPECT_NEAR(flying->y, 70, 0.1);
  EXPECT_NEAR(flying->rotation, 90, 0.1);

  flying->x = 0;  // the program puts it elsewhere; it flies on from there
  advance(500);
  EXPECT_NEAR(flying->x, 30, 0.1);

  body->setLinearVelocity({});
  body->setAngularVelocity(0);
  body->applyForce({100, 0}, flying->localToContent({0, 0}));
  advance(17, 17);
  EXPECT_GT(body->linearVelocity().x, 1);
  EXPECT_NEAR(body->linearVelocity().y, 0, 0.01);

  body->setLinearVelocity({60, 0});
  body->setLinearDamping(22);
  body->setFixedRotation(true);
  body->applyForce({0, 100}, flying->localToContent({10, 0}));
  advance(1000);
  EXPECT_NEAR(body->linearVelocity().x, 0, 0.01);
  EXPECT_EQ(body->angularVelocity(), 0);
}

TEST_F(Bodies, ATouchJointPullsToItsTarget) {
  auto held = box(100, 100);
  const auto body = physics.addBody(*held);
  const auto joint = physics.addTouchJoint(*body, {100, 100});
  joint->setMaximumForce(1000000);
  joint->setFrequency(10000);
  joint->setDampingRatio(1);
  joint->setTarget({160, 40});
  EXPECT_NEAR(joint->target().x, 160, 1e-4);
  EXPECT_NEAR(joint->target().y, 40, 1e-4);
  EXPECT_EQ(joint->maximumForce(), 1000000);
  EXPECT_EQ(joint->frequency(), 10000);
  EXPECT_EQ(joint->dampingRatio(), 1);
  physics.start();
  advance(1000);
  EXPECT_NEAR(held->x, 160, 1);
  EXPECT_NEAR(held->y, 40, 1);
  joint->remove();
  joint->remove();
  EXPECT_TRUE(joint->isRemoved());
  advance(500);
  EXPECT_GT(held->y, 60);

  const auto second = physics.addTouchJoint(*body, {100, 100});
  held->destroy();
  EXPECT_TRUE(second->isRemoved()) << "it ends with the body";
  second->setTarget({1, 1});
  EXPECT_FALSE(physics.addTouchJoint(*body, {0, 0}));
}

TEST_F(Bodies, BothObjectsHearOfACollision) {
  auto floor = box(100, 200, 200, 20), sensor = box(100, 150, 40, 10), ball = box(100, 100);
  std::string heard;
  auto listen = [&](const Ref<Rect>& object, const std::string& name) {
    object->addListener("collision", [&heard, name, self = object.get()](CollisionEvent& event) {
      EXPECT_EQ(&event.target, self);
      heard += name + " " + event.phase + ", ";
    });
  };
  listen(floor, "floor");
  listen(sensor, "sensor");
  listen(ball, "ball");
  physics.addBody(*floor, BodyKind::kStatic);
  physics.addBody(*sensor, BodyKind::kStatic, kSensor);
  physics.addBody(*ball, BodyKind::kDynamic, {{.radius = 10}});
  physics.start();
  advance(2000);
  EXPECT_NEAR(ball->y, 180, 0.5) << "it lies on the floor";
  EXPECT_EQ(heard, "sensor began, ball began, sensor ended, ball ended, floor began, ball began, ");
}

TEST_F(Bodies, FiltersKeepBodiesApart) {
  auto floor = box(100, 200, 200, 20), ghost = box(60, 100), stone = box(140, 100);
  physics.addBody(*floor, BodyKind::kStatic, {{.filter = {.categoryBits = 2}}});
  physics.addBody(*ghost, BodyKind::kDynamic, {{.filter = {.maskBits = 1}}});
  physics.addBody(*stone, BodyKind::kDynamic, {{.filter = {.maskBits = 3}}});
  physics.start();
  advance(2000);
  EXPECT_GT(ghost->y, 300);
  EXPECT_NEAR(stone->y, 180, 0.5);
}

TEST_F(Bodies, PartsMakeTheMass) {
  auto object = box(0, 0, 30, 60);  // one metre by two
  EXPECT_NEAR(physics.addBody(*object)->mass(), 2, 0.01);
  const std::vector<BodyPart> parts = {{.shape = {0, 0, 30, 0, 0, 30}, .density = 4}, {.radius = 30, .density = 1}};
  EXPECT_NEAR(physics.addBody(*object, BodyKind::kDynamic, parts)->mass(), 2 + std::acos(-1), 0.01);
  EXPECT_THROW(physics.addBody(*object, BodyKind::kDynamic, {{.shape = {0, 0, 1, 1}}}), Error);
  EXPECT_TRUE(physics.addBody(*application->stage.insert(make<Group>()))) << "nothing to collide with, but it can fly";
}

TEST_F(Bodies, ABodyEndsWithItsObject) {
  auto object = box(0, 0);
  const auto body = physics.addBody(*object);
  const auto replaced = physics.addBody(*object);
  EXPECT_EQ(object->body, replaced);
  body->setLinearVelocity({10, 10});
  EXPECT_EQ(body->linearVelocity(), Point{});
  object->addListener("collision", [&] { object->destroy(); });
  physics.addBody(*box(0, 5), BodyKind::kStatic);
  physics.start();
  advance(500);
  EXPECT_TRUE(object->isDestroyed());
  EXPECT_FALSE(object->body);
  EXPECT_EQ(replaced->mass(), 0);
}
