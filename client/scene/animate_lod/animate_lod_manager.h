#pragma once
#include <limits>

#include "client/core/collections/ordered_map.h"
#include "client/core/module_manager.h"
#include "client/scene/animate_lod/abstract_animate_lod.h"

namespace client::Vorn::AnimateLOD {

// Switches the small looping animations of a scene on and off together: far away nobody sees them.
class AnimateLodManager : public ModuleManager<AnimateLodManager> {
 public:
  // Adds an animation. One that comes later does what the others were told last.
  void Register(int lod, const Ref<AbstractAnimateLOD>& abstractAnimate);
  void UnRegister(int lod, const Ref<AbstractAnimateLOD>& abstractAnimate);

  void Play();
  void Stop();
  // Plays the animations of this base level and above, and stops the others.
  void OnLODChanged(int lod);
  void Destroy() override;
  BOOST_DESCRIBE_CLASS(AnimateLodManager, (ModuleManager<AnimateLodManager>), (), (), ())

 private:
  using Animations = std::vector<Weak<AbstractAnimateLOD>>;
  template <class Action>
  void Each(Action action);

  OrderedMap<int, Animations> animations_;  // animations by base level

  static constexpr int never = std::numeric_limits<int>::max();
  int playsFrom_ = never;  // the lowest base level that plays
};

}  // namespace client::Vorn::AnimateLOD
