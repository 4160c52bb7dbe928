#include "engine/web/retries.h"

#include <chrono>
#include <thread>

#include "engine/frame/time.h"

namespace engine {

bool Retries::next(double now) {
  if (failures_ == most) return false;
  at_ = now + (1 << failures_++);
  network_ = networks_;
  return true;
}

bool Retries::wait(const std::function<bool()>& cancelled) {
  const double begun = Time::outsideNow();
  if (!next(begun)) return false;
  // The wait also ends by the system's clock: the engine's clock may be moved by hand, and stand
  // still while somebody waits for this worker.
  using Clock = std::chrono::steady_clock;
  const Clock::time_point latest = Clock::now() + std::chrono::duration_cast<Clock::duration>(
                                                      std::chrono::duration<double>(at_ - begun));
  while (!due(Time::outsideNow()) && Clock::now() < latest) {
    if (cancelled && cancelled()) return false;
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
  return true;
}

}  // namespace engine
