/*
 * Runs an Emitter through frames of 0.1 seconds and through simulate(), and looks at how many
 * particles are alive and whether it plays. The numbers follow from rate, lifetime and speed,
 * where speed multiplies the time that passes for the emitter. A second emitter on a child object
 * shows which calls reach down the tree.
 */
#include "engine/motion/emitter.h"

#include <gtest/gtest.h>

#include "engine/scene/scene.h"
#include "tests/engine_fixture.h"

namespace engine {
namespace {

class EmitterTest : public EngineTest {
 protected:
  EmitterTest() {
    smoke->rate = 10;
    smoke->lifetime = 1;
    smoke->speed = 2;
  }

  Ref<SceneObject> chimney = createObject("chimney");
  Ref<Emitter> smoke = chimney->add<Emitter>();
  Ref<Emitter> sparks = createObject("sparks", chimney)->add<Emitter>();
};

TEST_F(EmitterTest, LetsASteadyStreamFlyUntilItIsStopped) {
  engine.steps(20);
  // 10 particles a second that live for 1 second level off at about 10, whatever the speed.
  EXPECT_NEAR(smoke->count(), 10, 1);
  // Ends the emission here and on the child; particles already in flight live on.
  smoke->stop();
  EXPECT_GT(smoke->count(), 0);
  EXPECT_FALSE(sparks->isPlaying());
  engine.steps(10);
  EXPECT_EQ(smoke->count(), 0);
  smoke->play(false);
  EXPECT_FALSE(sparks->isPlaying());
  engine.steps(5);
  chimney->setActive(false);
  EXPECT_EQ(smoke->count(), 0);
  chimney->setActive(true);
  EXPECT_TRUE(smoke->isPlaying() && sparks->isPlaying());
}

TEST_F(EmitterTest, OneThatEndsIsPlayingUntilTheLastParticleHasGone) {
  smoke->loop = false;
  smoke->speed = 1;
  smoke->duration = 0.5f;
  // Emission ends at 0.5 seconds and the last particle up to 1 second later. So it still plays at
  // 1.2 and is done by 1.7.
  engine.steps(12);
  EXPECT_TRUE(smoke->isPlaying());
  engine.steps(5);
  EXPECT_FALSE(smoke->isPlaying());
}

TEST_F(EmitterTest, AGreatLeapAheadEnds) {
  // At rate 10 this leap would bring forth 1e10 particles; the call has to return all the same.
  smoke->simulate(1e9f, false);
  EXPECT_TRUE(smoke->isPaused());
}

TEST_F(EmitterTest, AnEndlessFrameFillsItAndNoMore) {
  smoke->lifetime = 1e30f;
  smoke->speed = 1e20f;
  // The frame stands for 1e19 seconds, so 1e20 particles are due, more than a 64-bit integer
  // holds, and none has died.
  engine.step();
  EXPECT_EQ(smoke->count(), smoke->most);
}

TEST_F(EmitterTest, ParticlesSurviveBeingTakenOutAndPutBack) {
  smoke->seed = 7;
  smoke->simulate(0.9f, false);
  EXPECT_TRUE(smoke->isPaused());
  std::vector<Particle> taken(20);
  int count = smoke->read(taken);
  ASSERT_GT(count, 3);
  taken[2].color = {1, 0, 0, 1};
  taken[2].angles = {10, 20, 30};
  smoke->write(taken, count);
  std::vector<Particle> again(3);
  // The size of the buffer limits how many are read.
  EXPECT_EQ(smoke->read(again), 3);
  EXPECT_EQ(again[2].angles, (Vec3{10, 20, 30}));
  EXPECT_EQ(again[2].position, taken[2].position);

  smoke->simulate(0.9f, false);
  std::vector<Particle> second(20);
  smoke->read(second);
  // An emitter begins its random numbers with the same value.
  EXPECT_EQ(second[0].position, taken[0].position);
  // The count is cut to the 20 particles that the vector holds.
  smoke->write(second, 99);
  EXPECT_EQ(smoke->count(), 20);
}

}  // namespace
}  // namespace engine
