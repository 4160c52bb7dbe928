#pragma once
#include "client/shell/fsm/fsm_state.h"
#include "client/ui/panels/ui_game_start_video.h"

namespace client::Vorn::Fsm {

// Shows the opening video, then goes on to the login. Only the rules lead here.
class FsmCGVideo : public FsmState {
 public:
  static constexpr const char* PATH = "UI/UIGameStartVideo";

  FsmCGVideo();
  void Enter() override;
  void Execute() override;
  void Exit() override;

  // Whether this device hasn't shown the video yet, and the note that it has.
  static bool NeedShowPlayVideo();
  static void VideoIsShow();
  BOOST_DESCRIBE_CLASS(FsmCGVideo, (FsmState), (PATH), (), ())

 private:
  Weak<engine::SceneObject> screen_;
  Weak<UIGameStartVideo> video_;  // the video, on the screen's object or somewhere below it
};

}  // namespace client::Vorn::Fsm
