#pragma once
#include "client/core/object.h"
#include "engine/frame/routine.h"
#include "engine/graphics/camera.h"
#include "engine/ui/canvas.h"

namespace client {

class GameStarter;

// The logo with which the first scene begins. It lets the client start, and goes when the client
// has come as far as to show something else.
class UILogo : public engine::Component {
 public:
  static inline Weak<UILogo> Instance;
  static inline bool LogoIsEnd = true;  // whether no logo shows, or it has gone

  // The component that starts the client, disabled until the logo enables it.
  Weak<GameStarter> gameStarter;
  Weak<engine::CanvasGroup> imageBg;
  Weak<engine::SceneObject> imageLogo;
  Weak<engine::Camera> logoCamera;
  bool IsShowLogo = false;
  float logoMinDuration = 0.8f, logoMaxDuration = 5;  // how long the logo shows, in seconds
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
  // Loads the opening video ahead of time, since it will show soon.
  void PreloadCGVideo();
  bool CheckGameInit() const;  // whether the client's first step is done
  void LogoHideAction();       // fades the logo out
  void WaitImageHideAction();  // ends the logo at once, without a fade
  void EndLogo();
};

}  // namespace client
