#pragma once
#include "client/scene/animate_lod/abstract_animate_lod.h"
#include "engine/motion/animation.h"

namespace client::Vorn::AnimateLOD {

// Plays the default clip of its object's clip player: turning fans and the like.
class FanAnimate : public AbstractAnimateLOD {
 public:
  void Play(int lod) override;
  void Stop(int lod) override;
  void Contine() override;
  void Pause() override;
  BOOST_DESCRIBE_CLASS(FanAnimate, (AbstractAnimateLOD), (), (), ())

 protected:
  void wake() override;

 private:
  Weak<engine::ClipPlayer> clips_;
};

}  // namespace client::Vorn::AnimateLOD
