#pragma once
#include "client/core/collections/ordered_map.h"
#include "client/core/module_manager.h"
#include "client/scene/animate_lod/abstract_animate_lod.h"

namespace client::Vorn::AnimateLOD {

// Switches the small looping animations of a scene on and off together: far away nobody sees them.
class AnimateLodManager : public ModuleManager<AnimateLodManager> {
 public:
  void Register(int lod, const Ref<AbstractAnimateLOD>& abstractAnimate);
  void UnRegister(int lod, const Ref<AbstractAnimateLOD>& abstractAnimate);

  void Play();
  void Stop();
  // Plays those of this base level and above, stops the others.
  void OnLODChanged(int lod);
  void Destroy() override;
  BOOST_DESCRIBE_CLASS(AnimateLodManager, (ModuleManager<AnimateLodManager>), (), (), ())

 private:
  using Animations = std::vector<Weak<AbstractAnimateLOD>>;
  template <class Action>
  void Each(Action action);

  OrderedMap<int, Animations> animations_;  // by base level
  int curLod_ = -1;                         // as announced last
};

}  // namespace client::Vorn::AnimateLOD
