#pragma once
#include <string>

#include "client/assets/asset_system.h"
#include "client/shell/game_frames.h"
#include "engine/frame/routine.h"

namespace client {

// The root of the client, placed in the first scene. It starts the services in their
// order, and tells everybody when the application pauses, resumes and quits.
class GameStarter : public GameFrames {
 public:
  GameStarter();

  static bool IsMatch(const std::string& inputStr, const std::string& patternStr,
                      bool ifIgnoreCase = false, bool ifValidateWhiteSpace = false);
  static bool IsChineseCharacter(const std::string& input);

  static inline Weak<GameStarter> Instance;

  // Settings that stand in the scene.
  bool SkipCDN = true;  // whether resources aren't checked against the content-delivery network
  Vorn::Res::EAssetLoadMode resMode = Vorn::Res::EAssetLoadMode::ResourceMode;
  bool IsShowInnerGameDebug = true;

  int nowOrientation = 0;  // the screen's orientation when it was last looked at
  BOOST_DESCRIBE_CLASS(GameStarter, (GameFrames),
                       (Instance, SkipCDN, resMode, IsShowInnerGameDebug, nowOrientation), (), ())

 protected:
  void start() override;
  void onPause(bool paused) override;
  void onQuit() override;
  void onDestroy() override;

 private:
  void InitFsmAndRun();
  void EndModules();
  engine::Routine CheckDeviceOrientation();
};

}  // namespace client
