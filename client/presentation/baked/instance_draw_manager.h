#pragma once
#include "client/core/module_manager.h"
#include "client/presentation/baked/instance_groups.h"

namespace client {

// Draws many copies of a baked model at once, a group for each tag. Who registers a copy keeps its shader
// values and tells when they change; where it stands is looked up in every frame.
class InstanceDrawManager : public ModuleManager<InstanceDrawManager> {
 public:
  // Answers the key of the copy. The first of a group brings its mesh and material.
  int Register(const std::string& tag, const Ref<engine::Mesh>& mesh,
               const Ref<engine::Material>& material, const Ref<engine::Transform>& transform,
               const Ref<engine::PropertyBlock>& block, bool isNeedConvert);
  void Unregister(const std::string& tag, int key, bool isNeedConvert);
  void SetInstanceDirty(const std::string& tag, int key);
  // After many came or went without being converted.
  void ForceConvertAllToMPB(const std::string& tag);

  void Tick(float deltaTime) override;
  void Destroy() override;
  BOOST_DESCRIBE_CLASS(InstanceDrawManager, (ModuleManager<InstanceDrawManager>), (), (), ())

 private:
  InstanceGroups drawDatas_;
};

}  // namespace client
