#pragma once
#include <string>
#include <vector>

#include "client/core/object.h"

namespace client {

// Finds the nearest of several servers. Blocks for up to a second for each host.
class PingHelper {
 public:
  // The host that answers fastest, the earlier one of equals; an empty text when none answers.
  static std::string GetFasterUrl(const std::vector<std::string>& urls);
  static int64_t GetRoundtripTime(const std::string& host);  // milliseconds; 0 without an answer
  BOOST_DESCRIBE_CLASS(PingHelper, (), (), (), ())
};

}  // namespace client
