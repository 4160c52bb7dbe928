#include "client/presentation/baked/instance_draw_manager.h"

#include "client/core/manager_bodies.h"

namespace client {

int InstanceDrawManager::Register(const std::string& tag, const Ref<engine::Mesh>& mesh,
                                  const Ref<engine::Material>& material,
                                  const Ref<engine::Transform>& transform,
                                  const Ref<engine::PropertyBlock>& block, bool isNeedConvert) {
  LUA_METHOD(Register, tag, mesh, material, transform, block, isNeedConvert);
  int key = transform->id();  // a call without a place must leave no group
  Ref<SoldierDrawData>& group = drawDatas_.byTag[tag];
  if (!group) {
    group = New<SoldierDrawData>();
    group->RenderMesh = mesh;
    group->RenderMat = material;
  }
  InstanceGroups::Register(group, key, transform, block, isNeedConvert);
  return key;
}

void InstanceDrawManager::Unregister(const std::string& tag, int key, bool isNeedConvert) {
  LUA_METHOD(Unregister, tag, key, isNeedConvert);
  drawDatas_.Unregister(tag, key, isNeedConvert);
}
void InstanceDrawManager::SetInstanceDirty(const std::string& tag, int key) {
  LUA_METHOD(SetInstanceDirty, tag, key);
  drawDatas_.SetDirty(tag, key);
}
void InstanceDrawManager::ForceConvertAllToMPB(const std::string& tag) {
  LUA_METHOD(ForceConvertAllToMPB, tag);
  drawDatas_.ConvertAll(tag);
}

void InstanceDrawManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  drawDatas_.Draw();
}

void InstanceDrawManager::Destroy() {
  LUA_METHOD(Destroy);
  drawDatas_.byTag.clear();
  ModuleManager::Destroy();
}

}  // namespace client

template class client::ManagerBase<client::InstanceDrawManager>;
template class client::ModuleManager<client::InstanceDrawManager>;
