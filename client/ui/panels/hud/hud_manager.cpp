#include "client/ui/panels/hud/hud_manager.h"

#include "client/core/manager_bodies.h"
#include "engine/scene/transform.h"

namespace client {

Ref<UpdateHUDScreenPosGroup> HudManager::GetHUDFollow() {
  LUA_METHOD(GetHUDFollow);
  Ref<UpdateHUDScreenPosGroup> group;
  followPool_->Spwan(group);
  group->Index = findIndex_++;
  return group;
}

void HudManager::RegisterHUDFollow(const Ref<UpdateHUDScreenPosGroup>& group) {
  LUA_METHOD(RegisterHUDFollow, group);
  if (aliveFollow_.contains(group->Index)) {
    return engine::Log::error("已经注册 id=" + std::to_string(group->Index));
  }
  aliveFollow_[group->Index] = group;
}
void HudManager::UnRegisterHUDFollow(int64_t index) {
  LUA_METHOD(UnRegisterHUDFollow, index);
  aliveFollow_.erase(index);
}

void HudManager::SetScaleFactory(const Ref<engine::Transform>& UIRoot, float x, float y) {
  LUA_METHOD(SetScaleFactory, UIRoot, x, y);
  scale_factory_x = x;
  scale_factory_y = y;
}

void HudManager::Destroy() {
  LUA_METHOD(Destroy);
  aliveFollow_.clear();
  followPool_->Destroy();
  ModuleManager::Destroy();
}

}  // namespace client

template class client::ManagerBase<client::HudManager>;
template class client::ModuleManager<client::HudManager>;
