#include "client/presentation/baked/instance_shadow_manager.h"

#include "client/core/manager_bodies.h"

namespace client {
namespace {

constexpr int shadowQueue = 3000;

Ref<engine::Material> ShadowMaterial(const Ref<engine::Material>& model, ShadowType type) {
  if (type != ShadowType::SOLDIER) return none;
  auto material = New<engine::Material>(model);
  material->setShader(engine::Shader::find("Vorn/AnimSampler/AnimSamplerShadow"));
  material->setQueue(shadowQueue);
  material->set("_ShadowColor", engine::Color::black);
  material->set("_ShadowFalloff", 0.1f);
  material->set("_GroundHeight", 0.0f);
  return material;
}

}  // namespace

int InstanceShadowManager::Register(const std::string& tag, const Ref<engine::Mesh>& mesh,
                                    const Ref<engine::Material>& modelMaterial,
                                    const Ref<engine::Transform>& transform,
                                    const Ref<engine::PropertyBlock>& block, ShadowType shadowType,
                                    bool isNeedConvert) {
  LUA_METHOD(Register, tag, mesh, modelMaterial, transform, block, shadowType, isNeedConvert);
  int key = transform->id();  // a call without a place must leave no group
  Ref<SoldierDrawData>& group = drawDatas_.byTag[tag];
  if (!group) {
    group = New<SoldierShadowData>();
    group->RenderMesh = mesh;
    group->RenderMat = ShadowMaterial(modelMaterial, shadowType);
  }
  InstanceGroups::Register(group, key, transform, block, isNeedConvert);
  return key;
}

void InstanceShadowManager::Unregister(const std::string& tag, int key, bool isNeedConvert) {
  LUA_METHOD(Unregister, tag, key, isNeedConvert);
  drawDatas_.Unregister(tag, key, isNeedConvert);
}
void InstanceShadowManager::SetInstanceDirty(const std::string& tag, int key) {
  LUA_METHOD(SetInstanceDirty, tag, key);
  drawDatas_.SetDirty(tag, key);
}
void InstanceShadowManager::ForceConvertAllToMPB(const std::string& tag) {
  LUA_METHOD(ForceConvertAllToMPB, tag);
  drawDatas_.ConvertAll(tag);
}

void InstanceShadowManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  drawDatas_.Draw();
}

void InstanceShadowManager::Destroy() {
  LUA_METHOD(Destroy);
  drawDatas_.byTag.clear();
  ModuleManager::Destroy();
}

}  // namespace client

template class client::ManagerBase<client::InstanceShadowManager>;
template class client::ModuleManager<client::InstanceShadowManager>;
