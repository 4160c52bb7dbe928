/*
 * An interface without behaviour of its own: callers start it, name the player and report events,
 * and the class behind it decides what becomes of them.
 */
#pragma once
#include <string>

#include "engine/base/object.h"

namespace engine {

// The service that counts what players do.
class Analytics : public Object {
 public:
  virtual void start(const std::string& clientId, const std::string& channel,
                     const std::string& version) = 0;
  virtual std::string deviceId() = 0;

  virtual void setUser(const std::string& id) = 0;
  virtual void setUserInfo(const std::string& server, const std::string& name, int level) = 0;
  virtual void track(const std::string& event) = 0;
};

}  // namespace engine
