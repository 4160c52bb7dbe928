/*
 * Static front for analytics, used without an object. Init comes first because it starts the
 * service. Then a user is named, either directly or from the publisher's ids, and from then on
 * TrackEvent lets events through. The event names stand here as shared constants, and one private
 * flag links naming the user to counting.
 */
#pragma once
#include <string>

#include "client/core/object.h"

namespace client {

// Analytics. Tells who plays, and how far each device comes in starting the game. Only
// builds with a publisher name a user, so without one nothing is counted.
class TapSDKManager {
 public:
  static void Init(const std::string& channel);
  static void SetUserId(const std::string& userId);
  // Joins the application's id and the player's with a dash: app 12 and uid 345 give "12-345". The
  // result goes through SetUserId, so the same condition on the publisher holds.
  static void SetUserIdByBVSDK();
  static void SetUserInfo(const std::string& serverName, const std::string& userName, int level);
  static std::string GetDeviceId();

  // Counts an event once for each device. An event that comes before the user of this
  // run is known is dropped, and may come again.
  static void TrackEvent(const std::string& eventName);

  // Each of these texts is both the name sent to analytics and the preference key that marks the
  // event as counted on the device. Changing one, even its spelling, makes devices count that
  // event anew, and two events with the same text would share one mark.
  static inline std::string EVENT_KEY_START_SDK_INIT = "#1start_sdk_init";
  static inline std::string EVENT_KEY_START_SDK_SUCESS = "#1start_sdk_sucess";
  static inline std::string EVENT_KEY_START_DEVICE_PASS = "#1start_device_pass";
  static inline std::string EVENT_KEY_START_DEVICE_NOT_PASS = "#1start_device_not_pass";
  static inline std::string EVENT_KEY_START_CG_START = "#1start_cg_start";
  static inline std::string EVENT_KEY_START_CG_END = "#1start_cg_end";
  static inline std::string EVENT_KEY_START_LOAD_SHADER1_START = "#1start_load_shader1_start";
  static inline std::string EVENT_KEY_START_LOAD_SHADER1_END = "#1start_load_shader1_end";
  static inline std::string EVENT_KEY_START_SHOW_LOGIN = "#1start_show_login";
  static inline std::string EVENT_KEY_START_SERVER_CONNECT = "#1start_server_connect";
  static inline std::string EVENT_KEY_START_RES_DIFFERENT_VERSION = "#1start_res_different_version";
  static inline std::string EVENT_KEY_START_RES_SAME_VERSION = "#1start_res_same_version";
  static inline std::string EVENT_KEY_START_DOWNLOAD_FILEPATCH_SUCESS =
      "#1start_download_filepatch_sucess";
  static inline std::string EVENT_KEY_START_DOWNLOAD_RES_START = "#1start_download_res_start";
  static inline std::string EVENT_KEY_START_DOWNLOAD_RES_END = "#1start_download_res_end";
  static inline std::string EVENT_KEY_START_LOGIN_SUCESS = "#1start_login_sucess";
  static inline std::string EVENT_KEY_START_LOAD_SHADER2 = "#1start_load_shader2";
  static inline std::string EVENT_KEY_START_LOAD_SHOOT_RES = "#1start_load_shoot_res";
  static inline std::string EVENT_KEY_START_LOAD_SHOOT_RES_END = "#1start_load_shoot_res_end";
  // A new event name belongs in this list too, or code that walks the class description won't find
  // it.
  BOOST_DESCRIBE_CLASS(TapSDKManager, (),
                       (EVENT_KEY_START_SDK_INIT, EVENT_KEY_START_SDK_SUCESS,
                        EVENT_KEY_START_DEVICE_PASS, EVENT_KEY_START_DEVICE_NOT_PASS,
                        EVENT_KEY_START_CG_START, EVENT_KEY_START_CG_END,
                        EVENT_KEY_START_LOAD_SHADER1_START, EVENT_KEY_START_LOAD_SHADER1_END,
                        EVENT_KEY_START_SHOW_LOGIN, EVENT_KEY_START_SERVER_CONNECT,
                        EVENT_KEY_START_RES_DIFFERENT_VERSION, EVENT_KEY_START_RES_SAME_VERSION,
                        EVENT_KEY_START_DOWNLOAD_FILEPATCH_SUCESS,
                        EVENT_KEY_START_DOWNLOAD_RES_START, EVENT_KEY_START_DOWNLOAD_RES_END,
                        EVENT_KEY_START_LOGIN_SUCESS, EVENT_KEY_START_LOAD_SHADER2,
                        EVENT_KEY_START_LOAD_SHOOT_RES, EVENT_KEY_START_LOAD_SHOOT_RES_END),
                       (), ())

 private:
  // Becomes true in SetUserId, and only with the publisher's adapter. While it is false,
  // TrackEvent sends nothing.
  static inline bool setUserId_ = false;
};

}  // namespace client
