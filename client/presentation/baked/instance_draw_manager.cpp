/*
 * Registers copies of models through the shared Join, which takes the key from the transform and
 * calls the lambda here only while the tag has no group. The instantiations at the end produce the
 * template bases for this manager.
 */
#include "client/presentation/baked/instance_draw_manager.h"

#include "client/core/manager_bodies.h"

namespace client {

int InstanceDrawManager::Register(const std::string& tag, const Ref<engine::Mesh>& mesh,
                                  const Ref<engine::Material>& material,
                                  const Ref<engine::Transform>& transform,
                                  const Ref<engine::PropertyBlock>& block, bool isNeedConvert) {
  LUA_METHOD(Register, tag, mesh, material, transform, block, isNeedConvert);
  // Mesh and material are ignored once the tag has its group, so copies that look different need
  // different tags.
  return Join(tag, transform, block, isNeedConvert, [&] {
    auto group = New<SoldierDrawData>();
    group->RenderMesh = mesh;
    group->RenderMat = material;
    return group;
  });
}

}  // namespace client

template class client::ManagerBase<client::InstanceDrawManager>;
template class client::ModuleManager<client::InstanceDrawManager>;
template class client::InstanceManager<client::InstanceDrawManager>;
