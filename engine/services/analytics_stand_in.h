/*
 * Fills in Analytics by passing calls on to record(), each with the method's name and its
 * arguments in order.
 */
#pragma once
#include "engine/services/analytics.h"
#include "engine/services/recorder.h"

namespace engine {

class AnalyticsStandIn : public Analytics, public Recorder {
 public:
  void start(const std::string& clientId, const std::string& channel,
             const std::string& version) override {
    record("start", clientId, channel, version);
  }
  // Answers a fixed text and, unlike the other methods, leaves no record.
  std::string deviceId() override { return "stand-in"; }
  void setUser(const std::string& id) override { record("setUser", id); }
  void setUserInfo(const std::string& server, const std::string& name, int level) override {
    record("setUserInfo", server, name, level);
  }
  void track(const std::string& event) override { record("track", event); }
};

}  // namespace engine
