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
  static inline std::string EVENT_KEY_START_RES_SAME_VERSION = "#1start_res_same_version";
  static inline std::string EVENT_KEY_START_RES_DIFFERENT_VERSION = "#1start_res_different_version";
  static inline std::string EVENT_KEY_START_DOWNLOAD_FILEPATCH_SUCESS =
      "#1start_download_filepatch_sucess";
  static inline std::string EVENT_KEY_START_DOWNLOAD_RES_START = "#1start_download_res_start";
  static inline std::string EVENT_KEY_START_DOWNLOAD_RES_END = "#1start_download_res_end";
  BOOST_DESCRIBE_CLASS(TapSDKManager, (),
                       (EVENT_KEY_START_SDK_INIT, EVENT_KEY_START_DEVICE_PASS,
                        EVENT_KEY_START_DEVICE_NOT_PASS, EVENT_KEY_START_CG_END,
                        EVENT_KEY_START_RES_SAME_VERSION, EVENT_KEY_START_RES_DIFFERENT_VERSION,
                        EVENT_KEY_START_DOWNLOAD_FILEPATCH_SUCESS,
                        EVENT_KEY_START_DOWNLOAD_RES_START, EVENT_KEY_START_DOWNLOAD_RES_END),
                       (), ())
};

}  // namespace client
