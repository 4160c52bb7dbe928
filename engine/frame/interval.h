#pragma once

namespace engine {

// Tells when it is time again for something that is done only once in so many seconds.
class Interval {
 public:
  explicit Interval(float seconds) : seconds_(seconds) {}

  // To be asked in each frame: true in the first frame after the time is over, which begins the
  // next interval.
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
