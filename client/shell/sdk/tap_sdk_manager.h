#pragma once
#include <string>

#include "client/core/object.h"

namespace client {

// Analytics: how far each device comes in starting the game.
class TapSDKManager {
 public:
  // An event counts once for each device, and only after the publisher's account is known. Nobody
  // tells it yet, so all are dropped.
  static void TrackEvent(const std::string& eventName);

  static inline std::string EVENT_KEY_START_SDK_INIT = "#1start_sdk_init";
  static inline std::string EVENT_KEY_START_DEVICE_PASS = "#1start_device_pass";
  static inline std::string EVENT_KEY_START_DEVICE_NOT_PASS = "#1start_device_not_pass";
  static inline std::string EVENT_KEY_START_CG_END = "#1start_cg_end";
  BOOST_DESCRIBE_CLASS(TapSDKManager, (),
                       (EVENT_KEY_START_SDK_INIT, EVENT_KEY_START_DEVICE_PASS,
                        EVENT_KEY_START_DEVICE_NOT_PASS, EVENT_KEY_START_CG_END),
                       (), ())
};

}  // namespace client
