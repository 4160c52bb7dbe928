#pragma once
#include "client/core/object.h"
#include "engine/scene/component.h"

namespace client {

// The way back to the main thread: any thread queues actions here, which run in the next frame or
// after a delay. Also sends work to the pool, a few pieces at a time.
class Loom : public engine::Component {
 public:
  // Makes the dispatcher, unless there is one.
  static void Initialize();
  static Ref<Loom> Current();

  // Runs an action on the main thread. Any thread may call this. Without a live dispatcher the
  // action is dropped. Actions whose delay (seconds of game time) is over in the same frame run
  // last queued first.
  static void QueueOnMainThread(Delegate<void()> action);
  static void QueueOnMainThread(Delegate<void()> action, float time);
  // Runs an action on the pool's threads. Any thread may call this. When `maxThreads` actions run
  // already, this one runs on the main thread instead.
  static void RunAsync(Delegate<void()> action);

  static int maxThreads();
  static void maxThreads(int count);
  static int numThreads();  // actions that the pool's threads run now

  Loom();
  BOOST_DESCRIBE_CLASS(Loom, (engine::Component), (), (), ())

 protected:
  void wake() override;
  void update() override;
  void onDisable() override;
  // Runs the actions that are left, whatever their time.
  void onDestroy() override;

 private:
  float lastCheckDelayTime_ = 0;
  std::vector<Delegate<void()>> currentActions_;
};

}  // namespace client
