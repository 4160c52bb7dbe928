/*
 * Asks the hosts one after the other and keeps the least time, so the waits add up: three silent
 * hosts can take about three seconds.
 */
#include "client/shell/net/ping_helper.h"

#include "engine/device/device.h"

namespace client {

std::string PingHelper::GetFasterUrl(const std::vector<std::string>& urls) {
  LUA_STATIC(PingHelper, GetFasterUrl, urls);
  std::string fastest;
  int64_t least = std::numeric_limits<int64_t>::max();
  for (const std::string& url : urls) {
    int64_t time = GetRoundtripTime(url);
    if (time == 0 || time >= least) continue;
    fastest = url;
    least = time;
  }
  return fastest;
}

int64_t PingHelper::GetRoundtripTime(const std::string& host) {
  LUA_STATIC(PingHelper, GetRoundtripTime, host);
  int64_t time = engine::echo(host, 1000);
  // An answer below one millisecond counts as 1, or GetFasterUrl would skip that host.
  return time < 0 ? 0 : std::max<int64_t>(time, 1);  // 0 means that nobody has answered
}

}  // namespace client
