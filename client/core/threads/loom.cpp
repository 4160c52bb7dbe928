#include "client/core/threads/loom.h"

#include <atomic>
#include <limits>
#include <mutex>

#include "engine/base/log.h"
#include "engine/base/pool.h"
#include "engine/base/pool_turns.h"
#include "engine/device/device.h"
#include "engine/frame/loop.h"
#include "engine/frame/time.h"
#include "engine/scene/scene.h"

namespace client {
namespace {

using Action = Delegate<void()>;

struct Delayed {
  float due;  // game time
  Action action;
};

// What all threads reach. Actions never run under its lock, and never go there.
struct Shared {
  std::mutex lock;
  Weak<Loom> _current;
  std::vector<Action> _actions;
  std::vector<Delayed> _delayed;
  std::atomic<int> maxThreads = 8;
  std::atomic<int> numThreads = 0;
};

// Never torn down: workers may queue while the process ends.
Shared& shared() {
  static auto* one = new Shared;
  return *one;
}

bool isLive() {
  std::lock_guard held(shared().lock);
  return static_cast<bool>(shared()._current);
}

void setCurrent(Weak<Loom> current) {
  std::lock_guard held(shared().lock);
  std::swap(shared()._current, current);
}

// Each on its own: one owner's failure doesn't cost the others their work.
void run(std::vector<Action>& actions) {
  for (const Action& action : actions) engine::guarded("Loom", action);
  actions.clear();
}

// The empty list is used again and again. An action may end the dispatcher and get here once more.
void runQueued(std::vector<Action>& spare) {
  std::vector<Action> batch = std::move(spare);
  {
    std::lock_guard held(shared().lock);
    batch.swap(shared()._actions);
  }
  run(batch);
  spare = std::move(batch);
}

// Runs those that are due by that moment, the last queued first.
void runDelayed(float moment) {
  auto isDue = [&](const Delayed& one) { return !(one.due > moment); };  // also what is no number
  std::vector<Action> due;
  {
    std::lock_guard held(shared().lock);
    auto& delayed = shared()._delayed;
    for (size_t i = delayed.size(); i-- > 0;) {
      if (isDue(delayed[i])) due.push_back(delayed[i].action);
    }
    std::erase_if(delayed, isDue);
  }
  run(due);
}

}  // namespace

void Loom::Initialize() {
  LUA_STATIC(Loom, Initialize);
  if (!engine::onMainThread() || engine::Loop::quitting()) return;
  if (isLive() || !engine::device().runsAsGame) return;
  Ref<engine::SceneObject> object = engine::createObject("Loom");
  engine::keep(object);
  object->add<Loom>();
}

Ref<Loom> Loom::Current() {
  LUA_STATIC_GET(Loom, Current);
  Initialize();
  std::lock_guard held(shared().lock);
  return shared()._current.lock();
}

void Loom::QueueOnMainThread(Action action) {
  LUA_STATIC(Loom, QueueOnMainThread, action);
  QueueOnMainThread(std::move(action), 0);
}

void Loom::QueueOnMainThread(Action action, float time) {
  LUA_STATIC_N(2, Loom, QueueOnMainThread, action, time);
  float due = engine::Time::now() + time;
  std::lock_guard held(shared().lock);
  if (!shared()._current) return;
  if (time == 0) {
    shared()._actions.push_back(std::move(action));
  } else {
    shared()._delayed.push_back({due, std::move(action)});
  }
}

void Loom::RunAsync(Action action) {
  LUA_STATIC(Loom, RunAsync, action);
  Initialize();
  if (!isLive()) return;
  if (shared().numThreads >= shared().maxThreads) return QueueOnMainThread(std::move(action));
  ++shared().numThreads;
  engine::runOnPool([action = std::move(action)] {
    engine::guarded("Loom", action);
    --shared().numThreads;
  });
}

int Loom::maxThreads() {
  LUA_STATIC_GET(Loom, maxThreads);
  return shared().maxThreads;
}

void Loom::maxThreads(int count) {
  LUA_STATIC_SET(Loom, maxThreads, count);
  shared().maxThreads = count;
}

int Loom::numThreads() {
  LUA_STATIC_GET(Loom, numThreads);
  if (engine::onMainThread()) engine::PoolTurns::finish();  // who asks may wait for their end
  return shared().numThreads;
}

Loom::Loom() {
  LUA_CONSTRUCTOR(Loom);
  join(engine::Pass::Update);
}

void Loom::wake() {
  LUA_METHOD(wake);
  setCurrent(Weak<Loom>(this));
}

void Loom::update() {
  LUA_METHOD(update);
  runQueued(currentActions_);
  // Game time itself is summed up: delays are looked at rarely in the first moments, then always.
  lastCheckDelayTime_ += engine::Time::now();
  if (lastCheckDelayTime_ < 0.3f) return;
  lastCheckDelayTime_ = 0;
  runDelayed(engine::Time::now());
}

void Loom::onDisable() {
  LUA_METHOD(onDisable);
  setCurrent(none);
}

void Loom::onDestroy() {
  LUA_METHOD(onDestroy);
  runQueued(currentActions_);
  runDelayed(std::numeric_limits<float>::infinity());
}

}  // namespace client
