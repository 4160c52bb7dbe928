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
  float due;  // game time at which the action runs
  Action action;
};

// What all threads reach, under its lock. Actions neither run nor are destroyed under that lock.
struct Shared {
  std::mutex lock;
  Weak<Loom> _current;
  std::vector<Action> _actions;
  std::vector<Delayed> _delayed;
  std::atomic<int> maxThreads = 8;
  std::atomic<int> numThreads = 0;
};

// The one queue for all threads. It is never destroyed, since workers may queue while the process
// ends.
Shared& OneForAll() {
  static auto* one = new Shared;
  return *one;
}

bool IsLive() {
  std::lock_guard held(OneForAll().lock);
  return static_cast<bool>(OneForAll()._current);
}

void SetCurrent(Weak<Loom> current) {
  std::lock_guard held(OneForAll().lock);
  std::swap(OneForAll()._current, current);
}

// Runs the actions one by one: the failure of one doesn't keep the others from running.
void Run(std::vector<Action>& actions) {
  for (const Action& action : actions) engine::guarded("Loom", action);
  actions.clear();
}

// Runs the queued actions. `spare` is an empty list that is used again and again. An action may end
// the dispatcher, and so come here once more.
void RunQueued(std::vector<Action>& spare) {
  std::vector<Action> batch = std::move(spare);
  {
    std::lock_guard held(OneForAll().lock);
    batch.swap(OneForAll()._actions);
  }
  Run(batch);
  spare = std::move(batch);
}

// Runs the actions that are due by that moment, the last queued first.
void RunDelayed(float moment) {
  // An action whose time is not a number is due, too.
  auto isDue = [&](const Delayed& one) { return !(one.due > moment); };
  std::vector<Action> due;
  {
    std::lock_guard held(OneForAll().lock);
    auto& delayed = OneForAll()._delayed;
    for (size_t i = delayed.size(); i-- > 0;) {
      if (isDue(delayed[i])) due.push_back(delayed[i].action);
    }
    std::erase_if(delayed, isDue);
  }
  Run(due);
}

}  // namespace

void Loom::Initialize() {
  LUA_STATIC(Loom, Initialize);
  if (!engine::onMainThread() || engine::Loop::quitting()) return;
  if (IsLive() || !engine::device().runsAsGame) return;
  engine::createKept("Loom")->add<Loom>();
}

Ref<Loom> Loom::Current() {
  LUA_STATIC_GET(Loom, Current);
  Initialize();
  std::lock_guard held(OneForAll().lock);
  return OneForAll()._current.lock();
}

void Loom::QueueOnMainThread(Action action) {
  LUA_STATIC(Loom, QueueOnMainThread, action);
  QueueOnMainThread(std::move(action), 0);
}

void Loom::QueueOnMainThread(Action action, float time) {
  LUA_STATIC_N(2, Loom, QueueOnMainThread, action, time);
  float due = engine::Time::now() + time;
  std::lock_guard held(OneForAll().lock);
  if (!OneForAll()._current) return;
  if (time == 0) {
    OneForAll()._actions.push_back(std::move(action));
  } else {
    OneForAll()._delayed.push_back({due, std::move(action)});
  }
}

void Loom::RunAsync(Action action) {
  LUA_STATIC(Loom, RunAsync, action);
  Initialize();
  if (!IsLive()) return;
  if (OneForAll().numThreads >= OneForAll().maxThreads) return QueueOnMainThread(std::move(action));
  ++OneForAll().numThreads;
  engine::runOnPool([action = std::move(action)] {
    engine::guarded("Loom", action);
    --OneForAll().numThreads;
  });
}

int Loom::maxThreads() { LUA_STATIC_GET(Loom, maxThreads, OneForAll().maxThreads); }

void Loom::maxThreads(int count) {
  LUA_STATIC_SET(Loom, maxThreads, count);
  OneForAll().maxThreads = count;
}

int Loom::numThreads() {
  LUA_STATIC_GET(Loom, numThreads);
  // Callers may wait until the number of running actions falls.
  if (engine::onMainThread()) engine::PoolTurns::finish();
  return OneForAll().numThreads;
}

Loom::Loom() {
  LUA_CONSTRUCTOR(Loom);
  join(engine::Pass::Update);
}

void Loom::wake() {
  LUA_METHOD(wake);
  SetCurrent(Weak<Loom>(this));
}

void Loom::update() {
  LUA_METHOD(update);
  RunQueued(currentActions_);
  // The game time itself is summed up, not the frame time: so delays are looked at rarely in the
  // first moments, then in every frame.
  lastCheckDelayTime_ += engine::Time::now();
  if (lastCheckDelayTime_ < 0.3f) return;
  lastCheckDelayTime_ = 0;
  RunDelayed(engine::Time::now());
}

void Loom::onDisable() {
  LUA_METHOD(onDisable);
  SetCurrent(none);
}

void Loom::onDestroy() {
  LUA_METHOD(onDestroy);
  RunQueued(currentActions_);
  RunDelayed(std::numeric_limits<float>::infinity());
}

}  // namespace client
