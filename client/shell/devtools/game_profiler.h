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
    BOOST_DESCRIBE_CLASS(profilerInfo, (), (analysisName, began), (), ())
  };

  // Begins anew when it runs already.
  static void BeginProfiler(const std::string& key);
  static void EndProfiler(const std::string& key);

  static inline std::map<std::string, profilerInfo> _samplers;  // that run
  BOOST_DESCRIBE_CLASS(GameProfiler, (), (_samplers), (), ())
};

}  // namespace client
