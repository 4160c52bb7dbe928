#pragma once
#include <string>

#include "client/core/object.h"

namespace client {

// The application's configuration, "gameconfig.txt" in the package. What the file
// leaves out is empty.
class GameConfig : public Object {
 public:
  std::string CDNUrl;  // the address from which patches come
  int ResourceVersion = 0;
  std::string iOSAppID;
  std::string AppType;
  int forceBuildVer = 0;
  int sdkType = 0;  // an ESDKType
  int LanVer = 0;
  int VerCode = 0;
  BOOST_DESCRIBE_CLASS(GameConfig, (Object),
                       (CDNUrl, ResourceVersion, iOSAppID, AppType, forceBuildVer, sdkType, LanVer,
                        VerCode),
                       (), ())
};

}  // namespace client
