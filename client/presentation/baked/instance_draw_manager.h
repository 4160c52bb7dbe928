#pragma once
#include "client/presentation/baked/instance_manager.h"

namespace client {

class InstanceDrawManager : public InstanceManager<InstanceDrawManager> {
 public:
  // Adds a copy of a model and answers its key. The first copy of a group brings the
  // group's mesh and material.
  int Register(const std::string& tag, const Ref<engine::Mesh>& mesh,
               const Ref<engine::Material>& material, const Ref<engine::Transform>& transform,
               const Ref<engine::PropertyBlock>& block, bool isNeedConvert);
  BOOST_DESCRIBE_CLASS(InstanceDrawManager, (InstanceManager<InstanceDrawManager>), (), (), ())
};

}  // namespace client
