#pragma once
#include "client/world/fog/fog_anim_actor.h"

namespace client {

// Marks one area of the fog.
class FogSelContainer : public Object {
 public:
  explicit FogSelContainer(const std::string& name);

  void Show(engine::Vec2 world2DPos);
  void Hide();
  void Destroy();

  static inline engine::Vec3 PositionOffset;  // offset of all marks
  std::string PrefabPath;
  engine::Vec3 Scale = engine::Vec3::one;
  float Height = 0;
  Delegate<void()> OnAnimDone;  // called when the mark was hidden
  BOOST_DESCRIBE_CLASS(FogSelContainer, (Object),
                       (PositionOffset, PrefabPath, Scale, Height, OnAnimDone), (), ())

 private:
  const Ref<FogAnimActor> acitveFogAnim_ = New<FogAnimActor>();
};

}  // namespace client
