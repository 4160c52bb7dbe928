#pragma once
#include "client/core/object.h"
#include "engine/scene/component.h"

namespace client::Vorn::AnimateLOD {

// A small looping animation that AnimateLodManager switches.
class AbstractAnimateLOD : public engine::Component {
 public:
  virtual void Play(int lod) = 0;
  virtual void Stop(int lod) = 0;
  // Called when the animation's object is switched on, and off.
  virtual void Contine() = 0;
  virtual void Pause() = 0;

  void RegisterLOD();
  void UnRegisterLOD();

  int baseLOD = 4;
  bool isPlaying = false;
  BOOST_DESCRIBE_CLASS(AbstractAnimateLOD, (engine::Component), (baseLOD, isPlaying), (), ())

 protected:
  void wake() override;
  void onEnable() override;
  void onDisable() override;
  void onDestroy() override;
};

}  // namespace client::Vorn::AnimateLOD
