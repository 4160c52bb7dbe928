#pragma once
#include <atomic>
#include <cstdint>
#include <functional>
#include <string>

namespace engine {

// Downloads into a file that may hold a beginning from before: asks only for the rest, and again
// when the connection breaks (engine/web/retries.h). What a Wi-Fi sends before its login counts as
// a broken connection. Blocks; other threads may look at the counters.
class ResumedDownload {
 public:
  std::string url, file;
  int stallSeconds = 30;            // seconds without a byte after which the server is given up
  bool persists = true;             // tries again after each loss of the connection
  std::function<bool()> cancelled;  // asked all the time whether to give the download up
  // How long the file is, once that is known from elsewhere than the server: it ends there,
  // whatever still comes. 0 until then.
  std::function<int64_t()> length;

  std::atomic<int64_t> done = 0;   // how many bytes of the file are on disk
  std::atomic<int64_t> total = 0;  // bytes of the whole file; 0 while that isn't known
  int status = 0;                  // HTTP status of the server's latest answer

  // Downloads the file. False when it was cancelled. Throws when it can't go on; what has
  // arrived stays.
  bool run();

 private:
  enum class End {
    Whole,
    Early,      // the connection broke after something had arrived
    Lost,       // the connection broke before anything arrived
    Elsewhere,  // the server has no such rest, and the file is empty now
    Cancelled
  };
  End attempt();

  std::string loss_;  // why the latest attempt broke off
};

}  // namespace engine
