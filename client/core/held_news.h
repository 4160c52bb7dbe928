#pragma once
#include <functional>

namespace client {

// While an object of this class lives, what the rules are told waits. They hear it at its end, in
// order: so they know of a change when it is whole, and nothing of it is written over what they
// answer. Each turn of a module has one, and so has each call from the rules.
class HeldNews {
 public:
  HeldNews() { ++holds_; }
  ~HeldNews() {
    if (--holds_ == 0 && waits_) TellUnlessFailing();
  }
  HeldNews(const HeldNews&) = delete;

  // Makes a call that tells the rules something, as soon as no news is held.
  static void Tell(std::function<void()> news);

  // While a pause lives, the rules run in the midst of a change, as in a callback of theirs.
  // They first hear what waits, and then all that they cause as if nothing was held.
  class Pause {
   public:
    Pause();
    ~Pause() { holds_ = held_; }
    Pause(const Pause&) = delete;

   private:
    const int held_;
  };

 private:
  static void TellAll();
  static void TellUnlessFailing();

  static inline int holds_ = 0;       // how many objects hold the news back
  static inline bool waits_ = false;  // whether there is news that nobody is about to tell
};

}  // namespace client
