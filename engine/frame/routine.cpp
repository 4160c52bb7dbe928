#include "engine/frame/routine.h"

#include <unordered_map>
#include <vector>

#include "engine/base/log.h"
#include "engine/base/turn.h"
#include "engine/frame/inner_routine.h"
#include "engine/frame/loop.h"
#include "engine/frame/time.h"
#include "engine/scene/pace.h"

namespace engine {
namespace detail {

struct RoutineState {
  std::coroutine_handle<RoutinePromise> frame;  // the coroutine; empty once it has ended
  std::shared_ptr<void> callable;               // the lambda whose captures the coroutine uses
  std::exception_ptr innerFailure;              // thrown by the routine that this one waited for
  Routine within;                               // a routine that this one awaits at its own end
  bool running = false;
  bool ended = false;

  // The fields from here on are known only once the routine has started.
  bool started = false;
  Weak<Entity> host;
  int hostId = 0;
  std::string name;
  Wait wait;
  double left = 0;                    // seconds that are left of the wait
  int waitingFrame = 0;               // the frame in which the wait began
  int waitingPass = 0;                // the pass in which, or after which, it began
  std::weak_ptr<RoutineState> owner;  // the routine whose wait started this one
  std::vector<std::weak_ptr<RoutineState>> waiters;

  ~RoutineState() { freeFrame(); }

  std::optional<Wait> step() {
    if (ended) return std::nullopt;
    if (running) throw Error("The routine is running already");
    running = true;
    if (!frame.done()) frame.resume();
    running = false;
    if (!frame.done() && !ended) return std::move(frame.promise().wait);
    if (!within.ended() && !ended) return Wait(within);
    std::exception_ptr failure = frame.promise().failure;
    if (!failure) failure = innerFailure;
    end();
    if (failure) std::rethrow_exception(failure);
    return std::nullopt;
  }
  // Asks the condition that the routine waits for. The condition may stop this very routine, whose
  // locals it reads, so they are kept until it has answered.
  bool ask() {
    struct Running {
      explicit Running(RoutineState& state) : state(state) { state.running = true; }
      ~Running() {
        state.running = false;
        if (state.ended) state.freeFrame();
      }
      RoutineState& state;
    } running(*this);
    return wait.condition() && !ended;
  }
  void end() {
    ended = true;
    if (!running) freeFrame();
  }
  void freeFrame() {
    if (auto last = std::exchange(frame, nullptr)) last.destroy();
    callable = nullptr;
  }

  static const std::shared_ptr<RoutineState>& of(const Routine& routine) { return routine.state_; }
};

Routine RoutinePromise::get_return_object() {
  Routine routine;
  routine.state_ = std::make_shared<RoutineState>();
  state = routine.state_.get();
  state->frame = std::coroutine_handle<RoutinePromise>::from_promise(*this);
  return routine;
}

void RoutinePromise::throwInnerFailure(RoutineState* state) {
  if (auto failure = std::exchange(state->innerFailure, nullptr)) std::rethrow_exception(failure);
}

void keepWith(const Routine& routine, std::shared_ptr<void> callable) {
  if (routine) RoutineState::of(routine)->callable = std::move(callable);
}

}  // namespace detail

namespace {

using detail::RoutineState;
using State = std::shared_ptr<RoutineState>;

struct Scheduler {
  std::vector<State> routines;  // all routines by their start; ended ones leave after the next pass
  std::unordered_map<int, int> countByHost;
  int pass = 0;
  bool passing = false;
};

void reset();

Scheduler& scheduler() {
  static auto* one = [] {
    Loop::atEnd(reset);
    return new Scheduler;
  }();
  return *one;
}

void end(const State& state) {
  if (!state || state->ended) return;
  state->end();
  State inner = RoutineState::of(state->wait.routine);
  if (inner && inner->owner.lock() == state) end(inner);
}

void reset() {
  for (const State& state : std::exchange(scheduler().routines, {})) end(state);
  scheduler().countByHost.clear();
}

void beginWait(const State& state, Wait wait) {
  state->wait = std::move(wait);
  state->left = state->wait.seconds;
  state->waitingFrame = Time::frame();
  state->waitingPass = scheduler().pass;
  State inner = RoutineState::of(state->wait.routine);
  if (!inner || inner->ended) return;
  inner->waiters.push_back(state);
  if (inner->started) return;
  inner->owner = state;
  if (Ref<Entity> host = state->host.lock()) start(*host, state->wait.routine);
}

void logFailure(const State& state, const std::exception& failure) {
  Ref<Entity> host = state->host.lock();
  Log::exception("routine of " + (host ? typeName(typeid(*host)) : "none"), failure);
}

void goOn(const State& state);

// Routines that waited for the ended one go on in the same pass.
void wakeWaiters(const State& ended) {
  if (!scheduler().passing) return;
  for (const std::weak_ptr<RoutineState>& watched : std::exchange(ended->waiters, {})) {
    State waiter = watched.lock();
    if (!waiter || waiter->ended || waiter->waitingPass == scheduler().pass) continue;
    if (RoutineState::of(waiter->wait.routine) == ended) goOn(waiter);
  }
}

void goOn(const State& state) {
  Turn turn;
  try {
    if (std::optional<Wait> next = state->step()) return beginWait(state, std::move(*next));
  } catch (const std::exception& failure) {
    State owner = state->owner.lock();
    if (owner && !owner->ended) {
      owner->innerFailure = std::current_exception();
    } else {
      logFailure(state, failure);
    }
  }
  wakeWaiters(state);
}

bool isOver(RoutineState& state, bool endOfFrame) {
  if (state.waitingPass == scheduler().pass) return false;
  if (endOfFrame) return state.wait.kind == Wait::For::EndOfFrame;
  bool later = Time::frame() != state.waitingFrame;
  switch (state.wait.kind) {
    case Wait::For::Frame: return later;
    case Wait::For::Seconds:
      // The wait is counted frame by frame: the clock itself loses its fine steps after hours. A
      // frame that ends on the very moment counts, whatever the sum's last digits say.
      if (later) state.left -= deltaOf(state.host.lock());
      return !(state.left >= 0.00001);  // a wait that is no number ends at once
    case Wait::For::Condition: return state.ask();
    case Wait::For::Routine: return !state.wait.routine || state.wait.routine.ended();
    case Wait::For::EndOfFrame: return false;
  }
  return false;
}

void pass(bool endOfFrame) {
  Scheduler& all = scheduler();
  ++all.pass;
  all.passing = true;
  for (size_t i = 0, count = all.routines.size(); i < count && i < all.routines.size(); ++i) {
    State state = all.routines[i];
    if (!state->host) end(state);
    if (state->ended) continue;
    bool over = false;
    if (!guarded("condition of a routine", [&] { over = isOver(*state, endOfFrame); })) end(state);
    if (over) goOn(state);
  }
  all.passing = false;
  std::vector<Wait> over;  // objects that waits hold are freed once the list is whole again
  std::erase_if(all.routines, [&](const State& state) {
    if (!state->ended) return false;
    over.push_back(std::exchange(state->wait, {}));
    if (--all.countByHost[state->hostId] == 0) all.countByHost.erase(state->hostId);
    return true;
  });
}

template <class Test>
void stopWhere(Entity& host, Test test) {
  if (!scheduler().countByHost.contains(host.id())) return;
  std::vector<State> found;
  for (const State& state : scheduler().routines) {
    if (state->hostId == host.id() && test(*state)) found.push_back(state);
  }
  for (const State& state : found) end(state);
}

}  // namespace

std::optional<Wait> Routine::step() {
  auto keep = state_;
  return keep ? keep->step() : std::nullopt;
}

bool Routine::ended() const { return !state_ || state_->ended; }

Wait nextFrame() { return {}; }

Wait endOfFrame() {
  Wait wait;
  wait.kind = Wait::For::EndOfFrame;
  return wait;
}

Wait seconds(float time) {
  Wait wait;
  wait.kind = Wait::For::Seconds;
  wait.seconds = time;
  return wait;
}

Routine start(Entity& host, Routine routine, const std::string& name) {
  const State& state = RoutineState::of(routine);
  if (!state || state->started || state->ended) return routine;
  if (!onMainThread()) throw WrongThread("A routine was started on a worker");
  state->started = true;
  state->host = Weak<Entity>(&host);
  state->hostId = host.id();
  state->name = name;
  scheduler().routines.push_back(state);
  ++scheduler().countByHost[host.id()];
  goOn(state);
  return routine;
}

bool startWithin(const Routine& routine) {
  std::vector<State>& all = scheduler().routines;
  auto innermost =
      std::find_if(all.rbegin(), all.rend(), [](const State& one) { return one->running; });
  if (innermost == all.rend()) return false;
  const State outer = *innermost;
  outer->within = routine;
  RoutineState::of(routine)->owner = outer;
  if (Ref<Entity> host = outer->host.lock()) start(*host, routine);
  return true;
}

void stop(const Routine& routine) { end(RoutineState::of(routine)); }

void stop(Entity& host, const std::string& name) {
  stopWhere(host, [&](const RoutineState& state) { return state.name == name; });
}

void stopAll(Entity& host) {
  stopWhere(host, [](const RoutineState&) { return true; });
}

void stepRoutines() { pass(false); }

void stepEndOfFrameRoutines() { pass(true); }

}  // namespace engine
