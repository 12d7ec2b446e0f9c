#include "ParticlePreset.h"

#include "GameModules.h"
#include "StartedGame.h"

namespace {

TEST_F(StartedGame, ATrailGlittersBehindWhatFlies) {
  const Ref<Emitter> trail = app().stage.insert(ParticleTrail->retrieveEmitter());
  const Ref<Emitter> other = ParticleTrail->retrieveEmitter();
  EXPECT_EQ(trail->name, "trailEmitterId1");
  EXPECT_EQ(other->name, "trailEmitterId2");

  ParticleTrail->startEmitter(trail->name);
  for (int i = 0; i < 60; ++i) {
    trail->x = 40 + 4 * i;
    advance(10);
  }
  ParticleTrail->stopEmitter(trail->name);
  EXPECT_NEAR(static_cast<double>(QVParticles->CountParticles()), 90, 3);
  advance(900);
  EXPECT_GT(QVParticles->CountParticles(), 0U);
  advance(150);
  EXPECT_EQ(QVParticles->CountParticles(), 0U);

  ParticleTrail->startEmitter(trail->name);
  advance(1500);  // it goes on until it is stopped
  EXPECT_NEAR(static_cast<double>(QVParticles->CountParticles()), 150, 5);
  ParticleTrail->deleteEmitters();
  EXPECT_FALSE(QVParticles->GetParticle(1));
  EXPECT_TRUE(trail->isDestroyed());
  EXPECT_EQ(ParticleTrail->newEmitter(), "trailEmitterId1");
}

TEST_F(StartedGame, ShineLastsForASecondAndIsSeenForHalfAMinute) {
  const Ref<Emitter> shine = ParticleShine->retrieveEmitter();
  ParticleShine->startEmitter(shine->name);
  advance(1100);
  EXPECT_FALSE(shine->active);
  EXPECT_NEAR(static_cast<double>(QVParticles->CountParticles()), 50, 2);
  ParticleShine->deleteEmitters();
  advance(100);
  EXPECT_EQ(QVParticles->CountParticles(), 0U);
}

}  // namespace
