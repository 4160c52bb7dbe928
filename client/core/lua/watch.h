#pragma once
#include <atomic>
#include <chrono>
#include <condition_variable>
#include <mutex>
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
  ~Watch();
  // Notes that an outermost call into Lua begins or ends.
  void turn() { turns_.store(turns_.load(relaxed) + 1, relaxed); }

 private:
  static constexpr auto relaxed = std::memory_order_relaxed;
  void look(Machine& machine);

  std::atomic<uint32_t> turns_ = 0;  // odd while a call into Lua is under way
  std::mutex lock_;
  std::condition_variable end_;
  bool isOver_ = false;
  std::thread thread_;
};

}  // namespace client::lua
