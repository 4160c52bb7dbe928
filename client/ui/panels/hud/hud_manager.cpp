#include "client/ui/panels/hud/hud_manager.h"

#include "client/core/lua_manager.h"
#include "client/core/manager_bodies.h"
#include "client/scene/camera_messages.h"
#include "client/ui/panels/safe_area.h"
#include "client/world/scene/endless/endless_land_manager.h"
#include "engine/scene/transform.h"

namespace client {

void HudManager::Start() {
  LUA_METHOD(Start);
  ModuleManager::Start();
  EventManager::Instance()->AddListener(EEventType::OnCameraLodChange,
                                        {this, &HudManager::OnCameraLodChange});
  std::optional<Args> results = LuaManager::Instance()->CallLuaFunc("GetHeightScale");
  if (!results || results->empty() || !(*results)[0].Is<LuaTable>()) return;
  engine::guarded("GetHeightScale",
                  [&] { scaleArrer_ = results->Get<std::vector<ScaleStruct>>(0); });
}

void HudManager::LateUpdate(float deltaTime) {
  LUA_METHOD(LateUpdate, deltaTime);
  ModuleManager::LateUpdate(deltaTime);
  if (Ref<SafeArea> area = safeArenaRect_) {
    lastSafeRect_ = {area->LastSafeArea.x, area->LastSafeArea.y};
  }
  for (const auto& [index, group] : aliveFollow_) {
    engine::guarded("HudManager", [&] { group->Tick(deltaTime); });
  }
}

void HudManager::Destroy() {
  LUA_METHOD(Destroy);
  EventManager::Instance()->RemoveListener(EEventType::OnCameraLodChange,
                                           {this, &HudManager::OnCameraLodChange});
  aliveFollow_.clear();
  followPool_->Destroy();
  aliveFightObj_.clear();
  ModuleManager::Destroy();
}

// Groups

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

// Size

void HudManager::SetScaleFactory(const Ref<engine::Transform>& UIRoot, float x, float y) {
  LUA_METHOD(SetScaleFactory, UIRoot, x, y);
  scale_factory_x = x;
  scale_factory_y = y;
  safeArenaRect_ = UIRoot ? UIRoot->object()->get<SafeArea>() : none;
}

engine::Vec2 HudManager::GetLastSafeArenaRect() const {
  LUA_METHOD(GetLastSafeArenaRect);
  return lastSafeRect_;
}

void HudManager::OnCameraLodChange(const Ref<IMessage>& message) {
  LUA_METHOD(OnCameraLodChange, message);
  GetScale(refCast<LodChangeMessage>(message)->cameraHeight);
}

void HudManager::GetScale(float height) {
  LUA_METHOD(GetScale, height);
  if (scaleArrer_.empty() || height == lastCameraHeight_) return;
  lastCameraHeight_ = height;
  for (const ScaleStruct& band : scaleArrer_) {  // the last one that fits counts
    auto low = static_cast<float>(band.camera_low), high = static_cast<float>(band.camera_high);
    if (height <= low || height >= high) continue;
    hudScale_ =
        engine::lerpUnclamped(band.scale_init, band.scale_end, (height - low) / (high - low));
  }
}

float HudManager::GetHUDScale() const {
  LUA_METHOD(GetHUDScale);
  constexpr float overEndlessLand = 0.72f;
  return EndlessLandManager::Instance()->CheckInEndless() ? overEndlessLand : hudScale_;
}

}  // namespace client

template class client::ManagerBase<client::HudManager>;
template class client::ModuleManager<client::HudManager>;
