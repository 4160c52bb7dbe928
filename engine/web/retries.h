#pragma once
#include <atomic>
#include <functional>

namespace engine {

// When a download tries again after a loss: 1, 2, 4 and 8 seconds later, and at once when the
// device has a network again, or another one.
class Retries {
 public:
  // An attempt has failed now, in seconds of the caller's clock. False when there is no further one.
  bool next(double now);
  // Whether its time has come.
  bool due(double now) const { return now >= at_ || network_ != networks_; }
  // Something has arrived: the next loss is a new one.
  void restart() { failures_ = 0; }
  // The device has a network again, or another one. Who waits tries at once.
  static void hurry() { ++networks_; }

  // Both for a worker, which blocks until the next attempt. False also when it is cancelled.
  bool wait(const std::function<bool()>& cancelled);

 private:
  static constexpr int most = 4;

  static inline std::atomic<int> networks_ = 0;  // that the device has had

  int failures_ = 0, network_ = 0;
  double at_ = 0;
};

}  // namespace engine
