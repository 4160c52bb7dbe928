/*
 * Picks a shader level from the camera's height and the chosen quality. Init reads the levels for
 * each quality and the three height ranges from the Lua table QualityConfig. Heights then arrive
 * from LateUpdate or from a dive message, and UpdateShaderLodByHeight turns them into a distance,
 * for which SetShaderLod takes the level out of current_. A change of quality refills current_ and
 * applies it to the distance remembered in lastDistance_.
 */
#include "client/scene/lod/lod_shader_manager.h"

#include <limits>

#include "client/core/lua_manager.h"
#include "client/core/manager_bodies.h"
#include "client/render/quality/game_quality.h"
#include "client/scene/lod/detail_camera.h"
#include "engine/base/log.h"
#include "engine/scene/transform.h"

namespace client {

void LodShaderManager::Start() {
  LUA_METHOD(Start);
  Init();
  Ref<EventManager> events = EventManager::Instance();
  events->AddListener(EEventType::CamDiveEvent, {this, &LodShaderManager::OnDiveLod});
  events->AddListener(EEventType::GameQualityChangeEvent,
                      {this, &LodShaderManager::OnGameQualityChange});
}

void LodShaderManager::Init() {
  LUA_METHOD(Init);
  // The flag is set before the rules are read, so missing rules aren't looked for again until
  // Destroy has cleared it.
  if (std::exchange(isInit_, true)) return;
  auto quality = LuaManager::Instance()->GetLuaGlobalTable<LuaTable>("QualityConfig");
  if (!quality) return;
  auto levels = quality.Get<Delegate<std::optional<ShaderLodData>(QualityLevel)>>("GetShaderLod");
  if (!levels) return;
  for (auto level :
       {QualityLevel::Ultimate, QualityLevel::High, QualityLevel::Normal, QualityLevel::Low}) {
    engine::guarded("QualityConfig.GetShaderLod", [&] {
      ShaderLodData& known = byQuality_[static_cast<int>(level)];
      // Where the rules give no answer the entry keeps its zeros, which UpdateQualityShaderLodData
      // later fills.
      known = levels(level).value_or(known);
    });
  }
  // Done before the distances are read, so the quality's level applies even if the rules have no
  // GetShaderDistance.
  UpdateQualityShaderLodData();
  auto distances =
      quality.Get<Delegate<ShaderDistanceData(ShaderDistanceEnum)>>("GetShaderDistance");
  if (!distances) return;
  for (int i = 0; i < distanceCount; ++i) {
    engine::guarded("QualityConfig.GetShaderDistance", [&] {
      distances_[i] = distances(static_cast<ShaderDistanceEnum>(i));
      // A range from 100 to 0 would hold for no height. With an infinite end it holds from 100
      // upward.
      float& end = distances_[i].Max;
      // The rules answer 0 when they name no end.
      if (end == 0) end = std::numeric_limits<float>::infinity();
    });
  }
}

void LodShaderManager::LateUpdate(float deltaTime) {
  LUA_METHOD(LateUpdate, deltaTime);
  // During a dive the level for the target height stays, instead of changing with each height the
  // camera passes.
  if (isCameraDive_) return;
  if (Ref<engine::Camera> camera = DetailCamera()) {
    UpdateShaderLodByHeight(camera->transform()->position().y);
  }
}

void LodShaderManager::OnDiveLod(const Ref<IMessage>& message) {
  LUA_METHOD(OnDiveLod, message);
  auto dive = refCast<LodDiveMsg>(message);
  isCameraDive_ = dive->IsDive;
  // The end of a dive needs no update here, as the next LateUpdate reads the camera again.
  if (isCameraDive_) UpdateShaderLodByHeight(dive->TargetPos.y);
}

void LodShaderManager::OnGameQualityChange(const Ref<IMessage>& message) {
  LUA_METHOD(OnGameQualityChange, message);
  UpdateQualityShaderLodData();
}

void LodShaderManager::UpdateShaderLodByHeight(float height) {
  LUA_METHOD(UpdateShaderLodByHeight, height);
  if (height == std::exchange(lastHeight_, height)) return;
  auto holds = [&](const ShaderDistanceData& range) {
    return range.Min <= height && height < range.Max;
  };
  // At first lastRange_ runs from 0 to 0, which no height satisfies, so the first new height does
  // search the ranges.
  if (holds(lastRange_)) return;
  // The nearest range that holds wins. A height that falls in no range leaves the level as it is.
  for (int i = 0; i < distanceCount; ++i) {
    if (!holds(distances_[i])) continue;
    lastRange_ = distances_[i];
    lastDistance_ = static_cast<ShaderDistanceEnum>(i);
    return SetShaderLod(lastDistance_);
  }
}

void LodShaderManager::UpdateQualityShaderLodData() {
  LUA_METHOD(UpdateQualityShaderLodData);
  int level = static_cast<int>(GameQuality::Instance()->CurQualityLv());
  if (level >= 0 && level < std::ssize(byQuality_)) current_ = byQuality_[level];
  // The gaps are filled in current_ and not in byQuality_, so the zeros there remain and are
  // filled afresh at the next change of quality.
  for (int* open : {&current_.Near, &current_.Middle, &current_.Far}) {
    if (*open == 0) *open = GameQuality::Instance()->GetCurShaderLod();
  }
  SetShaderLod(lastDistance_);
}

void LodShaderManager::SetShaderLod(ShaderDistanceEnum distance) {
  LUA_METHOD(SetShaderLod, distance);
  switch (distance) {
    case ShaderDistanceEnum::Near: return UpdateShaderLod(current_.Near);
    case ShaderDistanceEnum::Middle: return UpdateShaderLod(current_.Middle);
    case ShaderDistanceEnum::Far: return UpdateShaderLod(current_.Far);
    // None and Max end up as 0, which UpdateShaderLod ignores, so the present level stays.
    default: return UpdateShaderLod(0);
  }
}

void LodShaderManager::UpdateShaderLod(int value) {
  LUA_METHOD(UpdateShaderLod, value);
  if (value > 0) GameQuality::Instance()->SetShaderLod(value);
}

void LodShaderManager::Destroy() {
  LUA_METHOD(Destroy);
  // Places other than the world are always seen from near.
  if (std::exchange(isInit_, false)) SetShaderLod(ShaderDistanceEnum::Near);
}

}  // namespace client

// These explicit instantiations put the member code of both base templates into this translation
// unit.
template class client::ManagerBase<client::LodShaderManager>;
template class client::ModuleManager<client::LodShaderManager>;
