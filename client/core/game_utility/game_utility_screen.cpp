/*
 * Converts between screen points and world positions, and finds the objects under a screen point
 * by casting rays. The ground point at the middle of the screen is kept between calls: it is
 * worked out when first asked for, and a zero vector marks it as not known. It doesn't follow the
 * camera by itself, so after a move it has to be updated or reset.
 */
#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "client/scene/camera_manager.h"
#include "client/shell/game_settings.h"
#include "engine/math/random.h"
#include "engine/scene/physics.h"
#include "engine/scene/scene.h"

using engine::Camera;
using engine::SceneObject;
using engine::Vec2;
using engine::Vec3;

namespace client {

Vec3 GameUtility::ScreenCenterToTerrainPos() {
  LUA_STATIC_GET(GameUtility, ScreenCenterToTerrainPos);
  // Without a current camera the update does nothing, and the zero vector is returned.
  if (screenCenterToTerrainPos_ == Vec3{}) {
    UpdateScreenCenterToTerrainPos(CameraManager::Instance()->GetCurCamera());
  }
  return screenCenterToTerrainPos_;
}

void GameUtility::ScreenCenterToTerrainPos(Vec3 pos) {
  LUA_STATIC_SET(GameUtility, ScreenCenterToTerrainPos, pos);
  // The height is dropped, so the kept point lies on the plane y = 0.
  screenCenterToTerrainPos_ = {pos.x, 0, pos.z};
}

// Replaces the kept point with the one that the given camera looks at. Without a camera the old
// point stays.
void GameUtility::UpdateScreenCenterToTerrainPos(const Ref<Camera>& cam) {
  LUA_STATIC(GameUtility, UpdateScreenCenterToTerrainPos, cam);
  if (!cam) return;
  float tilt = cam->transform()->eulerAngles().x * engine::degreesToRadians;
  // The height is the side opposite the tilt angle, and the way along the line of sight is the
  // hypotenuse: a camera 10 up and tilted by 30 degrees is 10 / 0.5 = 20 from the ground. This
  // depth fits the middle of the screen, where the ray runs straight ahead.
  float depth = engine::divide(cam->transform()->position().y, std::sin(tilt));
  Vec2 center = GameDefine::ScreenCenter();
  ScreenCenterToTerrainPos(cam->screenToWorld({center.x, center.y, depth}));
}

// Zero is the mark for an unknown point, so the next read works it out anew from the current
// camera.
void GameUtility::ResetScreenCenterToTerrainPos() {
  LUA_STATIC(GameUtility, ResetScreenCenterToTerrainPos);
  ScreenCenterToTerrainPos(Vec3{});
}

// The ray meets just the terrain layer, so objects standing in front don't block it. A miss gives
// the zero vector.
Vec3 GameUtility::ConvertScreenToTerrianPos(const Ref<Camera>& Cam, Vec2 screenPos) {
  LUA_STATIC(GameUtility, ConvertScreenToTerrianPos, Cam, screenPos);
  int ground = engine::Layers::bit(engine::Layers::number(GameDefine::TERRIAN_LAYER));
  auto hit = rayNearest(Cam->screenRay(screenPos), engine::endless, ground);
  return hit ? hit->point : Vec3{};
}

Vec2 GameUtility::ConvertWorldPosToScreenPos(const Ref<Camera>& Cam, Vec3 worldPos) {
  LUA_STATIC(GameUtility, ConvertWorldPosToScreenPos, Cam, worldPos);
  Vec3 point = Cam->worldToScreen(worldPos);
  return {point.x, point.y};
}

// Picks a random point of the screen and places it at the given depth from the camera.
Vec3 GameUtility::GetScreenRandomWorldPostion(const Ref<Camera>& camera, float distance) {
  LUA_STATIC(GameUtility, GetScreenRandomWorldPostion, camera, distance);
  float x = engine::Random::range(0, GameSettings::GetScreenWidth());
  float y = engine::Random::range(0, GameSettings::GetScreenHeight());
  return camera->screenToWorld({x, y, distance});
}

// Reports the nearest hit. On false, castGo and point keep what the caller had in them.
bool GameUtility::RayLineToScreen(const Ref<Camera>& Cam, Vec2 screenPos, Ref<SceneObject>& castGo,
                                  Vec3& point, bool checkHitY, int layerMask) {
  LUA_STATIC(GameUtility, RayLineToScreen, Cam, screenPos, castGo, point, checkHitY, layerMask);
  auto hit = rayNearest(Cam->screenRay(screenPos), engine::endless, layerMask);
  // Only the nearest hit is tested for height. If it lies at 0 or below, the call fails even when
  // a higher object is farther along the ray.
  if (!hit || (checkHitY && hit->point.y <= 0)) return false;
  castGo = hit->object;
  point = hit->point;
  return true;
}

// Gives castGo one slot for each hit, replacing what it held. Hits turned away for their height
// leave an empty slot, so callers must check each entry, even though the result is true. Without
// hits the list is left untouched.
bool GameUtility::RayLineToScreenArrar(const Ref<Camera>& Cam, Vec2 tapPos,
                                       std::vector<Ref<SceneObject>>& castGo, bool checkHitY,
                                       int layerMask) {
  LUA_STATIC(GameUtility, RayLineToScreenArrar, Cam, tapPos, castGo, checkHitY, layerMask);
  auto hits = rayAll(Cam->screenRay(tapPos), engine::endless, layerMask);
  if (hits.empty()) return false;
  castGo.assign(hits.size(), none);
  for (size_t i = 0; i < hits.size(); ++i) {
    if (!checkHitY || hits[i].point.y > 0) castGo[i] = hits[i].object;
  }
  return true;
}

// Here the height is checked in each case. Both lists get the same length, and an index means the
// same hit in both; a hit at 0 or below leaves an empty object and a zero point.
bool GameUtility::RayLineToScreenArrar(const Ref<Camera>& Cam, Vec2 tapPos,
                                       std::vector<Ref<SceneObject>>& castGo,
                                       std::vector<Vec3>& points, int layerMask) {
  LUA_STATIC_N(2, GameUtility, RayLineToScreenArrar, Cam, tapPos, castGo, points, layerMask);
  auto hits = rayAll(Cam->screenRay(tapPos), engine::endless, layerMask);
  if (hits.empty()) return false;
  castGo.assign(hits.size(), none);
  points.assign(hits.size(), {});
  for (size_t i = 0; i < hits.size(); ++i) {
    if (hits[i].point.y <= 0) continue;
    castGo[i] = hits[i].object;
    points[i] = hits[i].point;
  }
  return true;
}

}  // namespace client
