#pragma once
#include "client/core/object.h"
#include "engine/frame/routine.h"
#include "engine/graphics/camera.h"
#include "engine/ui/canvas.h"

namespace client {

class GameStarter;

// The logo, with which the first scene begins. It lets the client start, and goes when that has come as
// far as to show something else.
class UILogo : public engine::Component {
 public:
  static inline Weak<UILogo> Instance;
  static inline bool LogoIsEnd = true;  // none is shown, or no longer

  Weak<GameStarter> gameStarter;  // stored disabled
  Weak<engine::CanvasGroup> imageBg;
  Weak<engine::SceneObject> imageLogo;
  Weak<engine::Camera> logoCamera;
  bool IsShowLogo = false;
  float logoMinDuration = 0.8f, logoMaxDuration = 5;  // seconds
  float logoHideActionDuration = 0.1f;
  bool logoIsHide = false;
  BOOST_DESCRIBE_CLASS(UILogo, (engine::Component),
                       (Instance, LogoIsEnd, gameStarter, imageBg, imageLogo, logoCamera,
                        IsShowLogo, logoMinDuration, logoMaxDuration, logoHideActionDuration,
                        logoIsHide),
                       (), ())

 protected:
  void start() override;
  void onDisable() override;

 private:
  void StartLogo();
  engine::Routine StartLogoAnim();
  // Ahead of time, since the rules will show it soon.
  void PreloadCGVideo();
  bool CheckGameInit() const;  // its first step is done
  void LogoHideAction();       // fades out
  void WaitImageHideAction();  // the same at once
  void EndLogo();
};

}  // namespace client
