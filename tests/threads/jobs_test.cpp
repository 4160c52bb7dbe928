/*
 * Runs jobs on the engine's workers and checks what they leave behind: chained loops over two
 * arrays, changes to a tree of transforms, and more pool tasks than there are workers. Results are
 * read only after a wait or a step of the engine.
 */
#include "engine/base/jobs.h"

#include <gtest/gtest.h>

#include <latch>

#include "engine/base/pool.h"
#include "engine/scene/scene.h"
#include "engine/scene/transform_jobs.h"
#include "tests/engine_fixture.h"

using namespace engine;

TEST(Jobs, FollowEachOtherOnAllWorkers) {
  CheckedEngine engine;
  NativeArray<int> from(1000), to(1000);
  Job last;
  for (int round = 0; round < 20; ++round) {
    for (int i = 0; i < 10; ++i) {
      last = parallelFor(
          1000, 7, [&](int at) { to[at] = from[999 - at] + 1; }, last);
      last = parallelFor(
          1000, 7, [&](int at) { from[at] = to[999 - at] + 1; }, last);
      if (i == 5) Job::flush();
    }
    // The last round, 19, is odd, so the arrays are read only after the whole chain has ended.
    if (round % 2) last.wait();
  }
  // Each pair of jobs adds 2 to a value, and 20 * 10 pairs make 400.
  for (int value : from) EXPECT_EQ(value, 400);
}

TEST(Jobs, OneWorkerTakesATree) {
  CheckedEngine engine;
  TransformList bones;
  for (int i = 0; i < 50; ++i) {
    Ref<SceneObject> root = createObject("root");
    bones.add(createObject("bone", root)->transform());
    bones.add(root->transform());
  }
  for (int round = 0; round < 20; ++round) {
    parallelTransforms(bones,
                       [](int, Transform& bone) { bone.setPosition(bone.position() + Vec3::up); });
    engine.step();
  }
  for (int i = 0; i < 100; i += 2) {
    // A root rises by 1 in each of 20 rounds. Its child is carried along and also rises itself,
    // which makes 40.
    EXPECT_EQ(bones[i + 1]->position().y, 20);
    EXPECT_EQ(bones[i]->position().y, 40);
  }
}

TEST(Pool, WhatFindsAllWorkersBusyWaitsForItsTurn) {
  CheckedEngine engine;
  std::latch gate(1);
  std::atomic<int> count = 0;
  for (int i = 0; i < 100; ++i) {
    runOnPool([&] {
      gate.wait();
      ++count;
    });
  }
  gate.count_down();
  waitForPool();
  EXPECT_EQ(count, 100);
}
