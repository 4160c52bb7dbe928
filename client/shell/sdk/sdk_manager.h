#pragma once
#include "client/core/logger.h"
#include "client/core/singleton.h"
#include "client/shell/sdk/game_config.h"
#include "client/shell/sdk/sdk_base.h"
#include "engine/device/bridge.h"
#include "engine/frame/routine.h"
#include "engine/scene/scene_object.h"

namespace client {

BOOST_DEFINE_ENUM_CLASS(ESDKType, NOSDK, BVSDK)

// The one way to the platform and to the publisher's services. Reads the application's
// configuration, and chooses the adapter that it names.
class SDKManager : public Singleton<SDKManager> {
 public:
  // The studio's own Java class.
  static constexpr const char* vornSDKClass = "com.vorn.vornsdk.VornSDK";

  // To be called once, before anything else here. Later calls only start the chat again
  // if it isn't running yet.
  void Init();

  // What the publisher's adapter answers and does.
  std::string appId() const;
  std::optional<std::string> appUid() const;
  std::optional<std::string> appToken() const;
  std::optional<std::string> restoreCode() const;
  std::string pushToken() const;
  int64_t playerUid() const;
  void VisitWeb(const std::string& url);
  void Login();
  void SetUserInfo(int64_t uid, int serverGroup);
  void LogLevel(int level, int type);
  void LogCustomEvent(const std::string& key, const std::string& param);

  // The platform on which the game runs.
  bool isSdkLogin() const;  // whether players log in through the publisher
  bool isDebugVersion() const;
  bool IsSimulator() const;
  int runPlatform() const;  // 1 Android, 0 iOS, -1 others
  std::string runPlatformStr() const;
  void QuitGame();

  // What the device can do. `amp` is 0 to 1, `time` in milliseconds.
  bool canVibrate() const;
  void canVibrate(bool value);
  void VibrateOnce(int64_t time, float amp);
  void StopVibrate();
  double GetRemainStorage();
  int GetAndroidVersion();
  void JumpAndroidPushSet();
  void GoReview();
  int GetDeviceSafeArea();  // height of the notch in pixels

  // Local notifications: `time` is an hour of the day for repeated ones, else a delay in seconds.
  void ClearAllPushMsg();
  void PushNotification(const std::string& title, const std::string& content, int time,
                        bool repeat);

  // Sends a request to the web. The rules hear the answer: OnRecWebRequest with code,
  // success, text and `userData`.
  void SendWebRequest(int requestCode, const std::string& url, const std::string& content,
                      bool isGet, const Value& userData);
  engine::Routine SendRequest(int requestCode, std::string url, std::string content, bool isGet,
                              Value userData, Delegate<void(const std::string& text)> callback);

  // Call static Java methods, of the studio's class where none is named. A failure is logged
  // and gives the neutral value. Whole numbers from Lua go as Java's int where they fit.
  Ref<engine::JavaObject> GetCurActivity();
  void CallJavaFunc(const std::string& funcName, const Args& args);
  void CallJavaFunc(const std::string& className, const std::string& funcName, const Args& args);
  Value CallJavaFuncWithReturn(const std::string& funcName, const Args& args);
  Value CallJavaFuncWithReturn(const std::string& className, const std::string& funcName,
                               const Args& args);

  ESDKType sdkType = ESDKType::NOSDK;
  Ref<SDKBase> ClsSDK;
  Ref<client::GameConfig> GameConfig;
  BOOST_DESCRIBE_CLASS(SDKManager, (Singleton<SDKManager>),
                       (vornSDKClass, sdkType, ClsSDK, GameConfig), (), ())

 private:
  void LoadGameConfig();
  void LoadSDK();

  bool isInited_ = false;
  bool canVibrate_ = true;
  Weak<engine::SceneObject> goListener_;
};

}  // namespace client
