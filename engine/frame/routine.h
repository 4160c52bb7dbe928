#pragma once
#include <concepts>
#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/base/entity.h"

namespace engine {

class Wait;
namespace detail {
struct RoutineState;
struct RoutinePromise;
}  // namespace detail

// Work that spreads over frames: a coroutine that co_awaits a Wait, or whatever a Wait can be made
// of. Copies of a Routine mean the same run. Its parameters are to be taken by value. When it is a
// method, its object stays in memory until the routine has ended.
class Routine {
 public:
  using promise_type = detail::RoutinePromise;

  Routine() = default;
  Routine(None) {}

  // For code that drives a routine by hand: runs it to its next wait, or answers nothing when it
  // has ended. A failure passes to the caller and ends the routine.
  std::optional<Wait> step();
  bool ended() const;

  explicit operator bool() const { return state_ != nullptr; }
  friend bool operator==(const Routine&, const Routine&) = default;

 private:
  friend struct detail::RoutineState;
  friend struct detail::RoutinePromise;

  std::shared_ptr<detail::RoutineState> state_;
};

// What a routine waits for: a value that can be kept, shared and handed on. Every wait lasts at
// least until the next pass over the routines, also for something that has already happened.
class Wait {
 public:
  enum class For { Frame, EndOfFrame, Seconds, Condition, Routine };

  // Waits until the next frame.
  Wait() = default;
  // Waits until a function answers true; it is asked once a frame. The function needs a name: g++
  // 12 frees the captures of a lambda twice that is written inside a co_await.
  template <std::predicate Condition>
  Wait(Condition& condition) : kind(For::Condition), condition(condition) {}
  // Waits until another routine ends. When nobody has started that one, this wait starts it; then
  // it ends with the waiting one, and throws its failure there.
  Wait(engine::Routine routine) : kind(For::Routine), routine(std::move(routine)) {}
  // Waits until an operation, or whatever else has a `done`, is done.
  template <class T>
    requires requires(T& what) { what.done(); }
  Wait(const Ref<T>& what)
      : kind(For::Condition), condition([what] { return !what || what->done(); }) {}

  For kind = For::Frame;
  float seconds = 0;
  std::function<bool()> condition;
  engine::Routine routine;
  BOOST_DESCRIBE_CLASS(Wait, (), (kind, seconds), (), ())
};

Wait nextFrame();
// Waits until the end of the frame, after drawing.
Wait endOfFrame();
// Waits for a span of game time: goes on in the first frame at or past that moment.
Wait seconds(float time);

// Runs the routine to its first wait inside the call, and from then on frame by frame. It ends
// without a word when its host is destroyed or inactive. By its name it can be stopped.
Routine start(Entity& host, Routine routine, const std::string& name = "");
// Starts a routine that is a lambda with captures, which are kept until the routine has ended.
template <std::invocable Function>
Routine start(Entity& host, Function function, const std::string& name = "");

// Stops routines. One that stops itself still finishes its present step.
void stop(const Routine& routine);
void stop(Entity& host, const std::string& name);
void stopAll(Entity& host);

// The frame loop calls these. Each goes over all routines once, in order of their start, and lets
// those go on whose wait is over.
void stepRoutines();
void stepEndOfFrameRoutines();

namespace detail {

struct RoutinePromise {
  struct Awaiter {
    RoutineState* state;
    bool await_ready() const noexcept { return false; }
    void await_suspend(std::coroutine_handle<>) const noexcept {}
    void await_resume() const { throwInnerFailure(state); }
  };

  RoutinePromise() = default;
  // Finds the object that the coroutine has to keep in memory: the one whose method it is, or else
  // its first parameter.
  template <class First, class... Rest>
  explicit RoutinePromise(First& first, Rest&...) {
    using Class = std::remove_cvref_t<First>;
    if constexpr (std::derived_from<Class, Object>) self = Ref<Object>(const_cast<Class*>(&first));
  }

  Routine get_return_object();
  std::suspend_always initial_suspend() const noexcept { return {}; }
  std::suspend_always final_suspend() const noexcept { return {}; }
  void return_void() const {}
  void unhandled_exception() { failure = std::current_exception(); }
  template <class What>
  Awaiter await_transform(What&& what) {
    wait = Wait(std::forward<What>(what));
    return {state};
  }
  static void throwInnerFailure(RoutineState* state);

  Ref<Object> self;
  RoutineState* state = nullptr;
  Wait wait;
  std::exception_ptr failure;
};

void keepWith(const Routine& routine, std::shared_ptr<void> callable);

}  // namespace detail

template <std::invocable Function>
Routine start(Entity& host, Function function, const std::string& name) {
  auto kept = std::make_shared<Function>(std::move(function));
  Routine routine = (*kept)();
  detail::keepWith(routine, kept);
  return start(host, routine, name);
}

}  // namespace engine
