#pragma once
#include <exception>
#include <utility>

namespace engine {

// A call that comes from outside, with all that it causes: a component's part of the frame, a
// finger's event, the end of a tween, a call from the rules. Turns may stand within others. What
// must wait until a change is whole comes at the end of the outermost one.
class Turn {
 public:
  Turn() { ++underWay_; }
  ~Turn() {
    if (--underWay_ == 0) finish();
  }
  Turn(const Turn&) = delete;

  // Makes this call once, as soon as no turn is under way. After a failure it waits a little
  // longer, for the end of the next turn.
  static void atEnd(void (*call)()) {
    atEnd_ = call;
    if (underWay_ == 0) finish();
  }

  // While a break lives, no turn is under way: a function of the rules runs in the midst of one.
  class Break {
   public:
    Break() : outer_(std::exchange(underWay_, 0)) {
      if (outer_ > 0) finish();
    }
    ~Break() { underWay_ = outer_; }
    Break(const Break&) = delete;

   private:
    const int outer_;
  };

 private:
  static void finish() {
    if (atEnd_ && std::uncaught_exceptions() == 0) std::exchange(atEnd_, nullptr)();
  }

  using Call = void (*)();
  static inline constinit thread_local int underWay_ = 0;
  static inline constinit thread_local Call atEnd_ = nullptr;
};

// A turn that ends by itself, even within a longer one, as those of a frame's modules do.
class OwnTurn {
  Turn::Break break_;
  Turn turn_;
};

}  // namespace engine
