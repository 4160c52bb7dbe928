#include "client/scene/animate_lod/fan_animate.h"

#include "engine/base/record.h"
#include "engine/scene/scene_object.h"

namespace client::Vorn::AnimateLOD {

void FanAnimate::wake() {
  LUA_METHOD(wake);
  clips_ = object()->get<engine::ClipPlayer>();
  if (clips_) {
    clips_->playsAutomatically = false;
    clips_->stop();  // it may have woken first
  }
  AbstractAnimateLOD::wake();
}

// Told again at each band of heights near the ground, it goes on turning.
void FanAnimate::Play(int lod) {
  LUA_METHOD(Play, lod);
  isPlaying = true;
  if (clips_ && !clips_->isPlaying()) clips_->play();
}
void FanAnimate::Stop(int lod) {
  LUA_METHOD(Stop, lod);
  isPlaying = false;
  if (clips_) clips_->stop();
}

void FanAnimate::Contine() {
  LUA_METHOD(Contine);
  if (isPlaying) Play(-1);
}
void FanAnimate::Pause() {
  LUA_METHOD(Pause);
  if (clips_) clips_->stop();  // it goes on when its object comes back
}

REGISTER_TYPE(FanAnimate);

}  // namespace client::Vorn::AnimateLOD
