#pragma once
#include <atomic>
#include <chrono>
#include <thread>

namespace client::lua {

class Machine;

// Tells where the rules are when a call of them doesn't come back. An endless loop writes nothing by itself.
class Watch {
 public:
  // It is told after once or twice this time.
  static inline std::chrono::milliseconds patience{4000};

  explicit Watch(Machine& machine);
  // An outermost call begins or ends.
  void turn() { turns_.store(turns_.load(relaxed) + 1, relaxed); }

 private:
  static constexpr auto relaxed = std::memory_order_relaxed;
  void look(Machine& machine, const std::stop_token& stop) const;

  std::atomic<uint32_t> turns_ = 0;  // odd while a call is under way
  std::jthread thread_;
};

}  // namespace client::lua
