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

// Each on its own: one owner's failure doesn't cost the others their work.
void Run(std::vector<Action>& actions) {
  for (const Action& action : actions) engine::guarded("Loom", action);
  actions.clear();
}

// The empty list is used again and again. An action may end the dispatcher and get here once more.
void RunQueued(std::vector<Action>& spare) {
  std::vector<Action> batch = std::move(spare);
  {
    std::lock_guard held(OneForAll().lock);
    batch.swap(OneForAll()._actions);
  }
  Run(batch);
  spare = std::move(batch);
}

// Runs those that are due by that moment, the last queued first.
void RunDelayed(float moment) {
  auto isDue = [&](const Delayed& one) { return !(one.due > moment); };  // also what is no number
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
  if (engine::onMainThread()) engine::PoolTurns::finish();  // who asks may wait for their end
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
  // Game time itself is summed up: delays are looked at rarely in the first moments, then always.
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
