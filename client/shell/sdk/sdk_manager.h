#pragma once
#include "client/core/singleton.h"
#include "client/shell/sdk/game_config.h"
#include "client/shell/sdk/sdk_base.h"
#include "engine/scene_object.h"

namespace client {

enum class ESDKType { NOSDK = 0, BVSDK = 1 };
BOOST_DESCRIBE_ENUM(ESDKType, NOSDK, BVSDK)

// The one way to the platform and to the publisher's services. Reads the application's
// configuration, and chooses the adapter that it names.
class SDKManager : public Singleton<SDKManager> {
 public:
  void Init();
  void QuitGame();
  bool isSdkLogin() const;  // through the publisher

  ESDKType sdkType = ESDKType::NOSDK;
  Ref<SDKBase> ClsSDK;
  Ref<client::GameConfig> GameConfig;
  BOOST_DESCRIBE_CLASS(SDKManager, (Singleton<SDKManager>), (sdkType, ClsSDK, GameConfig), (), ())

 private:
  void LoadGameConfig();
  void LoadSDK();

  bool _isInited = false;
  Weak<engine::SceneObject> _goListener;
};

}  // namespace client
