#pragma once
#include <atomic>
#include <chrono>
#include <thread>

namespace client::lua {

class Machine;

// Tells where the rules are when a call of them doesn't come back, since an endless loop writes
// nothing by itself.
class Watch {
 public:
  // A call that hangs is told after this time, or twice as long.
  static inline std::chrono::milliseconds patience{4000};

  explicit Watch(Machine& machine);
  // Notes that an outermost call into Lua begins or ends.
  void turn() { turns_.store(turns_.load(relaxed) + 1, relaxed); }

 private:
  static constexpr auto relaxed = std::memory_order_relaxed;
  void look(Machine& machine, const std::stop_token& stop) const;

  std::atomic<uint32_t> turns_ = 0;  // odd while a call into Lua is under way
  std::jthread thread_;
};

}  // namespace client::lua
