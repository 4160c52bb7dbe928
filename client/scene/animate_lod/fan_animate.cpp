#include "client/scene/animate_lod/fan_animate.h"

#include "engine/base/record.h"
#include "engine/scene/pace.h"
#include "engine/scene/scene_object.h"

namespace client::Vorn::AnimateLOD {

FanAnimate::FanAnimate() {
  LUA_CONSTRUCTOR(FanAnimate);
  join(engine::Pass::Animation);
}

void FanAnimate::wake() {
  LUA_METHOD(wake);
  clips_ = object()->get<engine::ClipPlayer>();
  if (clips_) {
    clips_->playsAutomatically = false;
    clips_->stop();  // the clip player may have woken first
  }
  AbstractAnimateLOD::wake();
}

void FanAnimate::animate() {
  LUA_METHOD(animate);
  if (!isPlaying || !clips_ || !clips_->clip) return;
  time_ += engine::deltaOf(*this);
  engine::showClip(*clips_->clip, transform(), time_);
}

void FanAnimate::Play(int lod) {
  LUA_METHOD(Play, lod);
  isPlaying = true;
}
void FanAnimate::Stop(int lod) {
  LUA_METHOD(Stop, lod);
  isPlaying = false;
}

// These do nothing, since nothing animates a fan while its object is off.
void FanAnimate::Contine() { LUA_METHOD(Contine); }
void FanAnimate::Pause() { LUA_METHOD(Pause); }

REGISTER_TYPE(FanAnimate);

}  // namespace client::Vorn::AnimateLOD
