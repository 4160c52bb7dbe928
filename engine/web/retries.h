#pragma once
#include <atomic>
#include <functional>

namespace engine {

// When a download tries again after a loss: 1, 2, 4 and 8 seconds later, and at once when the
// device has a network again, or another one.
class Retries {
 public:
  // Notes that an attempt has failed now, in seconds of the caller's clock. False when there won't
  // be another one.
  bool next(double now);
  // Whether it is time for the next attempt.
  bool due(double now) const { return now >= at_ || network_ != networks_; }
  // Something has arrived, so the next loss counts as the first.
  void restart() { failures_ = 0; }
  // The device has a network again, or another one: whoever waits tries at once.
  static void hurry() { ++networks_; }

  // For workers: notes a failed attempt and blocks until the next one. False when there won't be
  // another one, or when it is cancelled.
  bool wait(const std::function<bool()>& cancelled);

 private:
  static constexpr int most = 4;

  static inline std::atomic<int> networks_ = 0;  // counts the networks that the device has had

  int failures_ = 0, network_ = 0;
  double at_ = 0;
};

}  // namespace engine
