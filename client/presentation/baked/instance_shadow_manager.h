#pragma once
#include "client/core/module_manager.h"
#include "client/presentation/baked/instance_groups.h"

namespace client {

enum class ShadowType : int { NONE = 0, SOLDIER = 1 };
BOOST_DESCRIBE_ENUM(ShadowType, NONE, SOLDIER)

// Draws the flat shadows of many copies of a baked model at once, like InstanceDrawManager the models.
class InstanceShadowManager : public ModuleManager<InstanceShadowManager> {
 public:
  // The group's material is made from the model's. Without a type nothing is drawn.
  int Register(const std::string& tag, const Ref<engine::Mesh>& mesh,
               const Ref<engine::Material>& modelMaterial, const Ref<engine::Transform>& transform,
               const Ref<engine::PropertyBlock>& block, ShadowType shadowType, bool isNeedConvert);
  void Unregister(const std::string& tag, int key, bool isNeedConvert);
  void SetInstanceDirty(const std::string& tag, int key);
  void ForceConvertAllToMPB(const std::string& tag);

  void Tick(float deltaTime) override;
  void Destroy() override;
  BOOST_DESCRIBE_CLASS(InstanceShadowManager, (ModuleManager<InstanceShadowManager>), (), (), ())

 private:
  InstanceGroups drawDatas_;
};

}  // namespace client
