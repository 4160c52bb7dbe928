#pragma once
#include <map>
#include <string>

#include "client/core/object.h"

namespace client {

// Stopwatches by name, for measuring parts of the code.
class GameProfiler {
 public:
  struct profilerInfo {
    std::string analysisName;
    double began = 0;  // real time at which the stopwatch was started
    BOOST_DESCRIBE_CLASS(profilerInfo, (), (analysisName, began), (), ())
  };

  // Starts a stopwatch. One that runs already begins anew.
  static void BeginProfiler(const std::string& key);
  static void EndProfiler(const std::string& key);

  static inline std::map<std::string, profilerInfo> _samplers;  // stopwatches that run
  BOOST_DESCRIBE_CLASS(GameProfiler, (), (_samplers), (), ())
};

}  // namespace client
