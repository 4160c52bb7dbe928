#include <gtest/gtest.h>

#include "engine/base/pool.h"
#include "tests/engine_fixture.h"

namespace engine {
namespace {

class Shared : public Object {
 public:
  explicit Shared(int& ended) : ended_(ended) {}
  ~Shared() override { ++ended_; }

 private:
  int& ended_;
};

// Workers get references that the main thread counted, make their own, and let go in any order.
TEST(Object, EndsOnceWhenAllThreadsHaveLetGo) {
  CheckedEngine engine;
  for (int round = 0; round < 100; ++round) {
    int ended = 0;
    auto shared = New<Shared>(ended);
    Weak<Shared> watcher = shared;
    for (int worker = 0; worker < 4; ++worker) {
      runOnPool([held = shared, watcher]() mutable {
        for (int i = 0; i < 20; ++i) {
          Ref<Shared> again = watcher.lock();
          Ref<Shared> copy = i % 2 ? again : held;
          if (i == 10) held = none;
        }
      });
    }
    for (int i = 0; i < 20; ++i) Ref<Shared> again = watcher.lock();
    EXPECT_EQ(ended, 0);
    shared = none;
    waitForPool();
    sweepWorkerLeftovers();
    EXPECT_EQ(ended, 1);
    EXPECT_FALSE(watcher);
  }
}

// What a worker made may end on either side.
TEST(Object, OfAWorkerIsCountedOnTheMainThreadToo) {
  CheckedEngine engine;
  int ended = 0;
  Ref<Shared> made;
  runOnPool([&] { made = New<Shared>(ended); });
  waitForPool();
  Ref<Shared> copy = made, another = copy;
  made = copy = none;
  EXPECT_EQ(ended, 0);
  another = none;
  EXPECT_EQ(ended, 1);
}

}  // namespace
}  // namespace engine
