#pragma once
#include "client/presentation/baked/instance_manager.h"

namespace client {

BOOST_DEFINE_FIXED_ENUM_CLASS(ShadowType, int, NONE, SOLDIER)

// Draws the flat shadows of many copies of a baked model at once, as
// InstanceDrawManager draws the models.
class InstanceShadowManager : public InstanceManager<InstanceShadowManager> {
 public:
  // Adds a shadow and answers its key. The group's material is made from the model's.
  // Without a shadow type nothing is drawn.
  int Register(const std::string& tag, const Ref<engine::Mesh>& mesh,
               const Ref<engine::Material>& modelMaterial, const Ref<engine::Transform>& transform,
               const Ref<engine::PropertyBlock>& block, ShadowType shadowType, bool isNeedConvert);
  BOOST_DESCRIBE_CLASS(InstanceShadowManager, (InstanceManager<InstanceShadowManager>), (), (), ())
};

}  // namespace client
