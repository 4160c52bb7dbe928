/*
 * Hands particle buffers to a worker thread and takes them back, while the spaces and places they
 * refer to are set and forgotten. A buffer must return even if its group has gone, and the worker
 * must end cleanly whether it is idle or busy.
 */
#include "client/presentation/effects/particle_worker.h"

#include <gtest/gtest.h>

#include "tests/engine_fixture.h"

namespace client {
namespace {

using engine::Mat4;
using engine::Vec3;

using ParticleWorkerTest = EngineTest;

constexpr int group = 1, member = 2;

Ref<CalData> smoke(int count) {
  auto buffer = New<CalData>();
  buffer->Key = group;
  buffer->IsSimulateLocal = true;
  buffer->AliveCount = count;
  buffer->PsDatas.resize(count);
  buffer->PSHashCode.assign(count, member);
  return buffer;
}
Mat4 moved(float x) { return engine::moveTurnScale({x, 0, 0}, engine::Quat::identity, Vec3::one); }
// Waits without a limit, so a buffer that is lost makes the test hang.
Ref<CalData> next(ParticleWorker& worker) {
  while (true) {
    if (Ref<CalData> buffer = worker.Take(group)) return buffer;
    std::this_thread::yield();
  }
}

TEST_F(ParticleWorkerTest, EveryBufferComesBackAlsoWhenItsGroupGoesMeanwhile) {
  ParticleWorker worker;
  Ref<CalData> buffer = smoke(100);
  for (int round = 0; round < 300; ++round) {
    worker.SetSpace(group, moved(-10));
    worker.SetPlace(member, {moved(13)});
    buffer->AliveCount = 100;
    for (auto& particle : buffer->PsDatas) particle.position = {};
    worker.Give(buffer);
    buffer = none;
    if (round % 3 == 1) worker.ForgetSpace(group);
    if (round % 3 == 2) worker.ForgetPlace(member);
    buffer = next(worker);
    if (round % 3 == 0) {
      // Nothing was forgotten in this round, so the particle must go from 0 to 13 - 10 = 3.
      EXPECT_EQ(buffer->PsDatas[99].position, Vec3(3, 0, 0));
    }
  }
}

TEST_F(ParticleWorkerTest, ItEndsWhileItWaitsAndWhileItWorks) {
  for (int round = 0; round < 100; ++round) {
    ParticleWorker worker;
    worker.SetSpace(group, Mat4::identity);
    worker.SetPlace(member, {Mat4::identity});
    // Even rounds end a worker that got no buffer. Odd ones end it with work left, every other
    // time after one buffer has come back.
    if (round % 2 == 0) continue;
    for (int i = 0; i < 3; ++i) worker.Give(smoke(2000));
    if (round % 4 == 1) next(worker);
  }
}

}  // namespace
}  // namespace client
