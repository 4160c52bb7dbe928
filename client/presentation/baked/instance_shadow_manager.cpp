/*
 * Registers shadows through the shared Join and makes a group's shadow material once, from the
 * model material that its first copy brings. Later copies of the tag share it, whatever material
 * or type they pass.
 */
#include "client/presentation/baked/instance_shadow_manager.h"

#include "client/core/manager_bodies.h"

namespace client {
namespace {

constexpr int shadowQueue = 3000;

Ref<engine::Material> ShadowMaterial(const Ref<engine::Material>& model, ShadowType type) {
  // The group then exists without a material, but its copies are still kept under their keys.
  if (type != ShadowType::SOLDIER) return none;
  // A material of its own, since the shader and queue set below would otherwise change the model
  // too.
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
  return Join(tag, transform, block, isNeedConvert, [&] {
    // This type inherits the whole conversion, so a shadow gets its clip from the registered block
    // just as a model does.
    auto group = New<SoldierShadowData>();
    group->RenderMesh = mesh;
    group->RenderMat = ShadowMaterial(modelMaterial, shadowType);
    return group;
  });
}

}  // namespace client

template class client::ManagerBase<client::InstanceShadowManager>;
template class client::ModuleManager<client::InstanceShadowManager>;
template class client::InstanceManager<client::InstanceShadowManager>;
