/*
 * Runs functions over index ranges as jobs, chained or tied to a frame, and checks what brings
 * them to an end: a wait, an engine step or a change to the list they work on. The jobs write into
 * captured arrays, counters and transforms, so the results are settled once one of these has
 * happened. A failure travels along the chain to whoever waits, or into the error log when nobody
 * does.
 */
#include "engine/base/jobs.h"

#include <gtest/gtest.h>

#include <numeric>

#include "engine/base/native_list.h"
#include "engine/frame/loop.h"
#include "engine/scene/scene.h"
#include "engine/scene/transform_jobs.h"
#include "tests/engine_fixture.h"

using namespace engine;

namespace {

using JobsTest = EngineTest;

// A row of bones, each of which stands below the one before.
struct Row {
  TransformList bones;

  explicit Row(int length) {
    Ref<SceneObject> above;
    for (int i = 0; i < length; ++i) {
      above = createObject("bone", above);
      bones.add(above->transform());
    }
  }
};

}  // namespace

TEST_F(JobsTest, ABatchRunsInOrderAndAJobBeginsWhenTheOtherIsDone) {
  NativeArray<int> sums(100);
  // The sums are only right when each batch of ten begins at its first index.
  Job sum = parallelFor(100, 10, [&](int i) { sums[i] = i + (i % 10 ? sums[i - 1] : 0); });
  Job twice = parallelFor(
      10, 3, [&](int i) { sums[i * 10] = sums[i * 10 + 9] * 2; }, sum);
  EXPECT_FALSE(twice.done());
  twice.wait();
  EXPECT_TRUE(sum.done());
  // Batch i adds up the numbers from 10 * i to 10 * i + 9, which is 100 * i + 45. For i = 1 that
  // is 145, and the second job stores 290 at index 10.
  for (int i = 0; i < 10; ++i) EXPECT_EQ(sums[i * 10], (i * 100 + 45) * 2);
}

TEST_F(JobsTest, TheFirstFailureReachesWhoeverWaitsAlsoForALaterJob) {
  std::atomic<int> calls = 0;
  auto fail = [&](int i) {
    ++calls;
    if (i > 2) throw Error("broken " + std::to_string(i));
  };
  bool ran = false;
  // Indices 3 to 49 throw, yet all 50 calls are made and the lowest failing index is the one
  // reported. The dependent job is skipped.
  Job after = parallelFor(
      1, 1, [&](int) { ran = true; }, parallelFor(50, 1, fail));
  try {
    after.wait();
    ADD_FAILURE();
  } catch (const Error& failure) {
    EXPECT_STREQ(failure.what(), "broken 3");
  }
  EXPECT_EQ(calls, 50);
  EXPECT_FALSE(ran);

  engine.expectError("unheard");
  parallelFor(1, 1, [](int) { throw Error("unheard"); });
  Job::finishAll();
}

TEST_F(JobsTest, JobsOnTransformsRunBeforeClipsWritePoses) {
  struct Reader : Component {
    Reader() { join(Pass::Animation); }
    void animate() override { seen = transform()->position().x; }
    float seen = 0;
  };
  Row row(3);
  Ref<Reader> reader = row.bones[2]->object()->add<Reader>();
  Job job = parallelTransforms(
      row.bones, [](int i, Transform& bone) { bone.setPosition(Vec3::right * (i + 1.f)); });
  Job after = parallelFor(
      1, 1, [](int) {}, job);
  Job::flush();
  EXPECT_FALSE(after.done());
  EXPECT_EQ(row.bones[2]->position().x, 0);
  engine.step();
  EXPECT_TRUE(after.done());
  EXPECT_EQ(reader->seen, 3);
}

TEST_F(JobsTest, ATransformThatIsGoneIsSkipped) {
  Row row(3);
  int calls = 0;
  // Adding i + 1 tells which bones were visited. The middle bone takes the one below it along, so
  // index 0 alone counts: 1 rather than 6.
  Job job = parallelTransforms(row.bones, [&](int i, Transform&) { calls += i + 1; });
  destroyNow(row.bones[1]->object());
  job.wait();
  EXPECT_EQ(calls, 1);
}

TEST_F(JobsTest, AListThatChangesWaitsForJobs) {
  NativeList<int> list;
  list.add(std::vector{1, 2, 3, 4});
  parallelFor(4, 1, [&](int i) { list[i] *= 10; });
  // The last element fills the gap, so {10, 20, 30, 40} becomes {10, 40, 30}. This call must wait
  // for the job above, whose handle nobody kept.
  list.remove(1);
  std::vector<int> read(3);
  list.read(0, read);
  EXPECT_EQ(read, (std::vector{10, 40, 30}));
  EXPECT_THROW(list.read(1, read), Error);
  EXPECT_THROW(list.write(-1, read), Error);
  list.resize(4);
  EXPECT_EQ(list[3], 0);
}
