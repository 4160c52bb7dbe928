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
    double began = 0;  // real time
  };

  // Begins anew when it runs already.
  static void BeginProfiler(const std::string& key);
  static void EndProfiler(const std::string& key);
  BOOST_DESCRIBE_CLASS(GameProfiler, (), (), (), ())

 private:
  static inline std::map<std::string, profilerInfo> samplers_;
};

}  // namespace client
