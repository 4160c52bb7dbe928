#pragma once

namespace engine {

// Time for what a frame does only once in so many seconds.
class Interval {
 public:
  explicit Interval(float seconds) : seconds_(seconds) {}

  // Asked in each frame: true in the first one after the time is over, which begins the next.
  bool isOver(float deltaTime) {
    if (passed_ >= seconds_) {
      passed_ = 0;
      return true;
    }
    passed_ += deltaTime;
    return false;
  }

 private:
  float seconds_;
  float passed_ = 0;
};

}  // namespace engine
