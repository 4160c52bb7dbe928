#pragma once
#include "client/core/object.h"
#include "engine/base/describe.h"
#include "engine/scene/component.h"

namespace client::Bvsdk {

// The publisher's SDK: each operation calls a static Java method. Later answers come to
// the BvsdkAPICallback on the same scene object, which must be named "BvsdkAPI". A Java
// failure reaches the caller.
class BvsdkAPI : public engine::Component {
 public:
  // The kinds of levels that a player can reach.
  DEFINE_NESTED_ENUM(BVlevelType, level_user, level_kingdom, level_guild, level_pvp, level_map)

  static constexpr const char* bvsdkapiClassname = "com.brevanto.bvsdkapi.BvsdkAPI";
  // The Java class for operations that need the game's activity.
  static constexpr const char* bvsdkEngineWrapClassname =
      "com.brevanto.bvsdkapi.BvsdkAPIEngineWrapper";

  BvsdkAPI();
  // The one component; none before the publisher's adapter has made it.
  static Ref<BvsdkAPI> Instance();

  // Starts the SDK. Also called each time the component is enabled.
  void sdkStart();
  std::string getSdkVersion();

  // The login, in steps.
  void loginInit();
  void loginInitWithCustomId(const std::string& customId);
  void loginGetUser();
  void loginNewUser();
  void loginRestoreUser(const std::string& restoreCode);

  // The publisher's account.
  std::string getGenId();
  std::string getAccessToken();
  std::string getRestoreCode();
  std::string getTrackId();
  std::string getBvUserId();
  void copyRestoreCodeToClipBoard();
  void setPlayerServerIDGameID(const std::string& serverId, const std::string& playerId);

  // Help for the player.
  void showFAQ();
  void showConversation(const std::string& metaDataJson);

  // Statistics for the publisher.
  void logFtue(int step);
  void logLevel(int level, int type);  // `type` is a BVlevelType
  void logTutorialComplete();
  void logAdjustEvent(const std::string& token);
  void logAdjustRevenueEvent(const std::string& token, double price, const std::string& currency);
  void logPatchingStart();
  void logPatchingEnd();
  void logResourceUnzipStart();
  void logResourceUnzipEnd();
  void logCustomEvent(const std::string& eventname, const std::string& jsondata);

  // Notifications on the device.
  void fetchFcmToken();
  void subscribeToTopic(const std::string& topic);
  void unsubscribeFromTopic(const std::string& topic);
  int GetPermissionRequestStatus();
  void RequestNotificationPermission();
  void OpenAppNotificationSettings();

  // These methods are of use on iOS alone.
  void registerPushNotification();
  void requestTrackingAuthorization();
  int getTrackingAuthorizationStatus();
  bool doIneedToDisplayATTPopup();

  bool isDebug = true;  // whether debug lines are written
  BOOST_DESCRIBE_CLASS(BvsdkAPI, (engine::Component),
                       (bvsdkapiClassname, bvsdkEngineWrapClassname, isDebug), (), ())

 protected:
  void wake() override;
  void onEnable() override;

 private:
  static inline Weak<BvsdkAPI> instance_;
};

}  // namespace client::Bvsdk
