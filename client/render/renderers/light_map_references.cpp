/*
 * Puts a level's lightmaps, ambient colours, fog, shadow colour and water in place when the level
 * starts, and brings the earlier scene look back when it ends. That earlier look is kept in one
 * record which the levels share, together with the level now shining. Because of the record levels
 * may overlap: only the one that started last restores the world's look. Water also depends on the
 * quality level, so it is set again when the quality changes.
 */
#include "client/render/renderers/light_map_references.h"

#include <utility>

#include "client/render/features/enum_feature_mask.h"
#include "client/render/quality/game_quality.h"
#include "client/render/renderers/mesh_renderer_lightmap_data.h"
#include "client/render/shadows/per_object_shadow_helper.h"
#include "client/scene/camera_manager.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/world/environment/enviroment_time_manager.h"
#include "engine/base/record.h"
#include "engine/frame/loop.h"
#include "engine/graphics/camera_settings.h"
#include "engine/scene/scene.h"

namespace client {

using engine::sceneLook;

namespace {

// The level whose light shines, and the light of the world before it. The next level may start
// before the last one has gone.
struct Shining {
  Weak<LightMapReferences> level;
  engine::SceneLook before;
};
Shining& TheShining() {
  static auto& shining = engine::Loop::untilEnd<Shining>();
  return shining;
}

}  // namespace

void LightMapReferences::start() {
  LUA_METHOD(start);
  Shining& shining = TheShining();
  // Saved only while no other level shines, otherwise the older level's look would be taken for
  // the world's. If A starts, then B, and A goes first, the record still holds the world's look,
  // and B brings it back.
  if (!shining.level) shining.before = sceneLook();
  shining.level = Weak<LightMapReferences>(this);
  SetLightMaps();
  SetAmbientColor();
  SetFog();
  Ref<PerObjectShadowHelper> shadows = PerObjectShadowHelper::Instance();
  if (mainLight) shadows->SetMainLightDirection(mainLight->transform()->eulerAngles());
  shadows->SetShadowColor({0, 0, 0, 0.5f});
  FollowQuality(none);
  EventManager::Instance()->AddListener(EEventType::GameQualityChangeEvent,
                                        {this, &LightMapReferences::FollowQuality});
}

// The message is not read, so start can pass none to set the water for the first time.
void LightMapReferences::FollowQuality(const Ref<IMessage>& message) {
  LUA_METHOD(FollowQuality, message);
  SetWaterSetting(activeWater && GameQuality::Instance()->CurQualityLv() >= QualityLevel::Normal);
}

void LightMapReferences::SetLightMaps() {
  LUA_METHOD(SetLightMaps);
  sceneLook().lightmaps.clear();
  for (const Ref<engine::Texture>& texture : textures) {
    // The order must stay that of the textures, since a mesh names its lightmap by index.
    sceneLook().lightmaps.push_back({texture, texture, texture});
  }
  sceneLook().lightProbes = lightProbes;
  for (const auto& mesh : object()->allInChildren<MeshRendererLightmapData>(true)) {
    mesh->SetLightmapData();
  }
  // The level's objects never move, so they are marked as static, and the engine can draw them
  // together.
  for (const auto& renderer : object()->allInChildren<engine::Renderer>(true)) {
    renderer->object()->setStatic(true);
  }
}

void LightMapReferences::SetAmbientColor() {
  LUA_METHOD(SetAmbientColor);
  engine::SceneLook& look = sceneLook();
  look.ambient = ambientMode;
  look.groundColor = groundColor;
  look.equatorColor = equatorColor;
  look.skyColor = skyColor;
  look.ambientLight = ambientLight;
}

void LightMapReferences::SetFog() {
  LUA_METHOD(SetFog);
  engine::SceneLook& look = sceneLook();
  look.fog = fog;
  look.fogColor = fogColor;
  look.fogMode = fogMode;
  look.fogStart = fogStartDistance;
  look.fogEnd = fogEndDistance;
  look.fogDensity = fogDensity;
}

void LightMapReferences::SetWaterSetting(bool activeWater) {
  LUA_METHOD(SetWaterSetting, activeWater);
  constexpr uint32_t water = Vorn::Rendering::EnumFeatureMask::WaterActive;
  auto game = Vorn::ShootingGame::ShootGameManager::Instance();
  game->ActiveWater = activeWater;
  Ref<engine::Camera> camera = game->GetShootMainCamera();
  if (!camera) return;
  auto settings = camera->object()->getOrAdd<engine::CameraSettings>();
  // Only the water bit changes, and the camera's other features stay. If that bit were 4, features
  // of 3 would become 7 with water and 3 again without it.
  settings->features = activeWater ? settings->features | water : settings->features & ~water;
}

void LightMapReferences::onDestroy() {
  LUA_METHOD(onDestroy);
  if (Shining& shining = TheShining(); shining.level == Weak<LightMapReferences>(this)) {
    // The exchange leaves an empty look behind, so the record does not hold on to the world's
    // lightmaps.
    sceneLook() = std::exchange(shining.before, {});
    shining.level = none;
    // The time of day has gone on during the level, so the world's light is worked out anew.
    auto day = EnviromentTimeManager::InstanceIfAlive();
    if (day && CameraManager::InstanceIfAlive()) day->ChangeShowLight();
  }
  engine::release(_tempRT);
  if (_waterCamera) engine::destroy(_waterCamera->object());
}

REGISTER_TYPE(LightMapReferences);

}  // namespace client
