#pragma once
#include "client/scene/animate_lod/abstract_animate_lod.h"
#include "engine/motion/animation.h"

namespace client::Vorn::AnimateLOD {

// Plays the default clip of its object's clip player: turning fans and the like. A fan
// that was stopped goes on from where it stands.
class FanAnimate : public AbstractAnimateLOD {
 public:
  FanAnimate();

  void Play(int lod) override;
  void Stop(int lod) override;
  void Contine() override;
  void Pause() override;
  BOOST_DESCRIBE_CLASS(FanAnimate, (AbstractAnimateLOD), (), (), ())

 protected:
  void wake() override;
  void animate() override;

 private:
  Weak<engine::ClipPlayer> clips_;
  float time_ = 0;  // seconds of the clip that are over
};

}  // namespace client::Vorn::AnimateLOD
