/*
 * Keeps a shadow camera fitted to what the main camera sees, and the pipeline asset's shadow
 * distance fitted to that camera. LateUpdate drives this: it sets the distance, then fits the
 * camera in every frame or, with IsDeferShadow, only after a change of view or a short wait.
 * ___UpdateShadowParams picks the area, places the camera and asks for a new shadow if the camera
 * moved. Switches and requests reach the renderer through the fields of Params(). Init must come
 * first, and Destroy gives the asset its distance back.
 */
#include "client/render/shadows/shadow_mananger.h"

#include <cmath>

#include "client/core/game_define.h"
#include "client/core/lua_manager.h"
#include "client/core/manager_bodies.h"
#include "client/render/features/enum_feature_mask.h"
#include "client/render/features/kcolor_grading_lut_feature.h"
#include "client/render/quality/change_render_pipline.h"
#include "client/render/quality/game_quality.h"
#include "client/render/shadows/kmix_direction_shadow_feature_render.h"
#include "client/scene/camera_manager.h"
#include "engine/base/log.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Camera;
using engine::CameraSettings;
using engine::PipelineAsset;
using engine::Vec2;
using engine::Vec3;
using Vorn::Rendering::EnumFeatureMask;

namespace {

Vorn::Rendering::KMixDirectionShadowParams& Params() {
  return *Vorn::Rendering::KMixDirectionShadowFeatureRender::K_Params();
}

float SqrDistance(Vec2 a, Vec2 b) { return dot(a - b, a - b); }

// Gives the shadow camera a square view, whatever the screen's shape.
void SetView(Camera& camera, float halfSize, float nearPlane, float farPlane) {
  // CheckCameraStateChange reads this size later, so it must be set along with the matrix.
  camera.orthographicSize = halfSize;
  camera.nearPlane = nearPlane;
  camera.farPlane = farPlane;
  camera.setProjectionMatrix(
      engine::orthographic(-halfSize, halfSize, -halfSize, halfSize, nearPlane, farPlane));
}

}  // namespace

// The shadow manager's start and end

void ShadowMananger::Init(const Ref<Camera>& mainCamera) {
  LUA_METHOD(Init, mainCamera);
  // A second Init would otherwise record the fitted distance as the asset's own and lose the true
  // one.
  GiveBackDistance();
  asset_ = ChangeRenderPipline::OfWorld();
  if (asset_) ownDistance_ = fittedDistance_ = asset_->shadowDistance;
  for (const Ref<Camera>& camera : Camera::all()) {
    if (camera->name() != "ShadowProxyCamera") continue;
    proxyCamera_ = camera;
    break;
  }
  if (Ref<Camera> proxy = proxyCamera_; proxy && mainCamera) {
    // The rules replace these functions to hear of the start. The answers change nothing.
    Ref<LuaManager> rules = LuaManager::Instance();
    rules->CallLuaFloatFunc("GlobalConfig.GetShadowBoundScale");
    rulesDistance_ = rules->CallLuaFloatFunc("GlobalConfig.GetShadowProxyCameraBigWorldDistance");
    proxy->transform()->setPosition(mainCamera->transform()->position());
    proxy->transform()->setRotation(mainCamera->transform()->rotation());
    proxy->farPlane = 500;
    // Must be read before the next call, which writes this mask back without the invisible layer.
    originMask_ = proxy->layers;
    SetCullingDefautMask();
    if (auto settings = proxy->object()->get<CameraSettings>()) {
      settings->features |= EnumFeatureMask::KMixDirectionShadow;
    }
    if (auto settings = mainCamera->object()->get<CameraSettings>()) {
      settings->rendersShadows = settings->externalShadow = true;
      settings->shadowProxy = false;
      settings->features |= EnumFeatureMask::KMixDirectionShadow |
                            EnumFeatureMask::ColorGradingLut | EnumFeatureMask::BigWorldLandBake;
    }
    Params().mainCamera = mainCamera;
    Params().shadowCamera = proxy;
  }
  mainLight_ = CameraManager::Instance()->GetCurSceneMainLight();
  GameQuality::Instance()->DefualtShadowMapResolution();
  EventManager::Instance()->AddListener(EEventType::DefShadowViewPortChange,
                                        {this, &ShadowMananger::UpdatePreivewShadow});
  Vorn::Rendering::KColorGradingLutFeature::K_Params()->immediately = true;
  ApplySwitches();
}

void ShadowMananger::Destroy() {
  LUA_METHOD(Destroy);
  // This also drops the asset, so IsOpen no longer looks at its mainLightShadows, and the shadow
  // camera's object is switched on below at any quality.
  GiveBackDistance();
  // The next manager finds the same camera, so its layers and switches go back to normal.
  isRenderShadow_ = true;
  SetShadowCameraVisible(true);
  SetCullingDefautMask();
}

void ShadowMananger::GiveBackDistance() {
  LUA_METHOD(GiveBackDistance);
  if (asset_) asset_->shadowDistance = ownDistance_;
  asset_ = none;
}

void ShadowMananger::LateUpdate(float deltaTime) {
  LUA_METHOD(LateUpdate, deltaTime);
  // Runs even while no shadows show, because the distance must follow a change to another camera.
  ApplyDistance();
  if (!ShowsShadows()) return;
  if (IsDeferShadow && !previewing_) {
    CheckDelayedUpdate();
  } else {
    OnCameraViewUpdate();
  }
}

// A new field of view, or a centre that moved by more than 1 unit, is followed at once. An
// announced change waits: with a DelayLength of 3, three calls count 1, 2, 3 and return, and the
// fourth fits. UpdatePreivewShadow resets the count, so a burst of messages leads to one fit after
// the last.
void ShadowMananger::CheckDelayedUpdate() {
  LUA_METHOD(CheckDelayedUpdate);
  Ref<CameraManager> cameras = CameraManager::Instance();
  bool changed = (lastFov_ && *lastFov_ != cameras->GetCurCameraFov()) ||
                 SqrDistance(lastCenter_, cameras->GetDefShadowViewPort().ViewPortCenter) > 1;
  if (!changed) {
    if (!updateWaits_) return;
    if (framesWaited_ < DelayLength) {
      ++framesWaited_;
      return;
    }
  }
  OnCameraViewUpdate();
  updateWaits_ = false;
  framesWaited_ = 0;
}

// Fitting the shadow camera to the view

void ShadowMananger::OnCameraViewUpdate() {
  LUA_METHOD(OnCameraViewUpdate);
  ___UpdateShadowParams();
}

void ShadowMananger::___UpdateShadowParams() {
  LUA_METHOD(___UpdateShadowParams);
  // A city may end with the game, and call this.
  Ref<CameraManager> cameras = CameraManager::InstanceIfAlive();
  if (!cameras) return;
  Ref<Camera> proxy = proxyCamera_, mainCamera = cameras->GetBigWorldCamera();
  if (!proxy || !mainCamera || !mainLight_) return;
  if (!ShowsShadows() || !cameras->IsMainCameraVisible()) return;

  ViewPort view = cameras->GetCurViewPort(), still = cameras->GetDefShadowViewPort();
  // Both ways of fitting below read this camera's forward direction, so the rotation comes first.
  proxy->transform()->setRotation(mainCamera->transform()->rotation());
  if (IsDeferShadow) {
    AdjustShadowDistance(EncapsulateMainCamera(proxy, still));
  } else if (Focus(view)) {
    AdjustShadowDistance(EncapsulateMainCamera(proxy, view));
  } else {
    AdjustShadowDistance(CalculateMainCameraShadowVolume(proxy, mainCamera));
  }
  if (CheckCameraStateChange(proxy)) EnableShadowPass();
  // An early return above leaves the old values, so CheckDelayedUpdate still sees the change and
  // tries again.
  lastCenter_ = still.ViewPortCenter;
  lastFov_ = IsDeferShadow ? std::optional(cameras->GetCurCameraFov()) : std::nullopt;
}

void ShadowMananger::UpdateShadowParams(bool immediate) {
  LUA_METHOD(UpdateShadowParams, immediate);
  ___UpdateShadowParams();
}

void ShadowMananger::ForceUpdate() {
  LUA_METHOD(ForceUpdate);
  OnCameraViewUpdate();
  EnableShadowPass();
}

// Narrows the view to the focused place and returns true if the view's centre lies within the
// focus radius. Otherwise the view stays as it is.
bool ShadowMananger::Focus(ViewPort& view) const {
  LUA_METHOD(Focus, view);
  if (!focus_.on || SqrDistance(focus_.center, view.Center) > focus_.sqrRadius) return false;
  view.Center = focus_.center;
  view.Size = focus_.size;
  return true;
}

// Stands the camera back so that the ground's centre lies halfway to the far plane. The half size
// is the part of the edge at right angles to the view. With forward (0, -0.8, 0.6) and a Size.y of
// 20, along is 12, distance 7, the half size 16 and the far plane 14. Looking straight down, along
// is 0 and the planes lie at 1 and 2. A camera that isn't orthographic stays as it is, and the
// result is 0.
float ShadowMananger::EncapsulateMainCamera(const Ref<Camera>& camera,
                                            const ViewPort& ground) const {
  LUA_METHOD(EncapsulateMainCamera, camera, ground);
  if (!camera->orthographic) return 0;
  Vec3 forward = camera->transform()->forward();
  // The way from the ground's centre to the edge near the viewer.
  Vec3 edge = -Vec3::forward * ground.Size.y;
  float along = -dot(edge, forward);
  float distance = along * 0.5f + 1;
  Vec3 center{ground.Center.x, 0, ground.Center.y};
  camera->transform()->setPosition(center - forward * distance);
  SetView(*camera, length(edge + forward * along), 1, 2 * distance);
  return camera->farPlane;
}

float ShadowMananger::CalculateMainCameraShadowVolume(const Ref<Camera>& camera,
                                                      const Ref<Camera>& mainCamera) const {
  LUA_METHOD(CalculateMainCameraShadowVolume, camera, mainCamera);
  engine::Plane ground = engine::Plane::through({}, Vec3::up);
  engine::Ray top = mainCamera->viewportRay({0.5f, 1}), bottom = mainCamera->viewportRay({0.5f, 0});
  std::optional<float> topHit = hit(top, ground), bottomHit = hit(bottom, ground);
  // If an edge misses the ground, as with the horizon in sight, the camera keeps its place and the
  // distance is 0.
  if (!topHit || !bottomHit) return 0;
  Vec3 place = mainCamera->transform()->position(), forward = camera->transform()->forward();
  float toTop = distance(top.at(*topHit), place), toBottom = distance(bottom.at(*bottomHit), place);
  float farthest = std::max(toTop, toBottom), nearest = std::min(toTop, toBottom);
  float half = mainCamera->fieldOfView * engine::degreesToRadians / 2;

  constexpr float nearPlane = 0.003f;
  float start = nearest * std::cos(half);
  float depth = farthest * std::cos(half) - start - nearPlane;
  camera->transform()->setPosition(place + forward * start);
  SetView(*camera, farthest * std::sin(half) * mainCamera->ratio(), nearPlane, depth);
  return depth;
}

void ShadowMananger::AdjustShadowDistance(float distance) {
  LUA_METHOD(AdjustShadowDistance, distance);
  if (!proxyCamera_->enabled()) return;
  Ref<PipelineAsset> current = PipelineAsset::current();
  // Remembers the lapse, so the error is logged once until a pipeline asset is back and goes
  // missing again.
  bool known = std::exchange(assetMissing_, !current);
  if (!current) {
    if (!known) engine::Log::error("=====>renderPipelineAsset == null");
  } else if (asset_ == current) {
    // Only the asset chosen in Init takes the distance, because ownDistance_ belongs to that one.
    fittedDistance_ = distance;
    ApplyDistance();
  }
}

// Applies the fitted shadow distance, which is right for the world's camera only. In a battle, the
// city's editor and the like another camera draws shadows of its own, with the asset's own
// distance.
void ShadowMananger::ApplyDistance() {
  LUA_METHOD(ApplyDistance);
  Ref<CameraManager> cameras = CameraManager::InstanceIfAlive();
  if (!asset_ || !cameras) return;
  Ref<Camera> present = cameras->GetCurCamera();
  bool isOther = present && present != cameras->GetBigWorldCamera();
  asset_->shadowDistance = isOther ? ownDistance_ : fittedDistance_;
}

// Whether the shadow camera has moved or sees another width. True for one more frame after that.
bool ShadowMananger::CheckCameraStateChange(const Ref<Camera>& camera) {
  LUA_METHOD(CheckCameraStateChange, camera);
  Vec3 position = camera->transform()->position();
  float width = camera->orthographic ? camera->orthographicSize : camera->fieldOfView;
  bool changed = position != lastPosition_ || width != lastProxyFov_;
  if (changed) {  // small moves add up until they count as a change
    lastPosition_ = position;
    lastProxyFov_ = width;
  }
  // The exchange has to stand first, or a change would skip it and moved_ would miss it. After a
  // single move, successive calls return true, true, false.
  return std::exchange(moved_, changed) || changed;
}

// Switching shadows on and off

void ShadowMananger::RenderShadow(bool isRender) {
  LUA_METHOD(RenderShadow, isRender);
  EnableShadowPass();
  isRenderShadow_ = isRender;
  ApplySwitches();
}

void ShadowMananger::SetShadowCameraVisible(bool visible) {
  LUA_METHOD(SetShadowCameraVisible, visible);
  closed_ = !visible;
  ForceUpdateShadowProxy(true);
  ApplySwitches();
}

// Whether the world has shadows now. While a picture of another place is taken, it has them from
// any height.
bool ShadowMananger::ShowsShadows() const {
  LUA_METHOD(ShowsShadows);
  return IsOpen() && (isRenderShadow_ || previewing_);
}
// Whether the world has shadows. At low quality it has none, even when its camera comes back.
bool ShadowMananger::IsOpen() const {
  LUA_METHOD(IsOpen);
  return !closed_ && (!asset_ || asset_->mainLightShadows);
}
// Must follow each change of closed_, isRenderShadow_ or previewing_. A band without shadows
// clears only the renderer's flag and leaves the camera's object on, while closed_ turns off both.
void ShadowMananger::ApplySwitches() {
  LUA_METHOD(ApplySwitches);
  if (proxyCamera_) proxyCamera_->object()->setActive(IsOpen());
  Params().supportsMainLightShadows = ShowsShadows();
}

void ShadowMananger::EnableShadowLowFrequency(bool enable) {
  LUA_METHOD(EnableShadowLowFrequency, enable);
  EnableShadowPass();
  EnableDynamicShadowPass(!enable);
}

void ShadowMananger::EnableDynamicShadowPass(bool enable) {
  LUA_METHOD(EnableDynamicShadowPass, enable);
  Params().EnableDynamicPass = enable;
  IsDeferShadow = !enable;
}

void ShadowMananger::UpdatePreivewShadow(const Ref<IMessage>& message) {
  LUA_METHOD(UpdatePreivewShadow, message);
  updateWaits_ = true;
  framesWaited_ = 0;
}

void ShadowMananger::EnableShadowPass() {
  LUA_METHOD(EnableShadowPass);
  Params().immediately = true;
}

void ShadowMananger::ForceUpdateShadowProxy(bool refreshStaticShadowMap) {
  LUA_METHOD(ForceUpdateShadowProxy, refreshStaticShadowMap);
  EnableShadowPass();
}

void ShadowMananger::StillSceneChanged() {
  LUA_STATIC(ShadowMananger, StillSceneChanged);
  if (auto shadows = InstanceIfAlive()) shadows->ForceUpdateShadowProxy(true);
}

// Keeps the inner 80 percent of the bounds. Bounds of -10, 10, -5, 5 give a size of 16 by 8 and a
// squared radius of (64 + 16) * 0.64 = 51.2, so the view's centre may be about 7.2 away. It counts
// only while SwitchFocusMode has the focus on.
void ShadowMananger::FocusCenter(Vec3 center, engine::Vec4 bounds) {
  LUA_METHOD(FocusCenter, center, bounds);
  engine::Vec4 inner = bounds * 0.8f;
  focus_.center = {center.x, center.z};
  focus_.size = {inner.y - inner.x, inner.w - inner.z};
  focus_.sqrRadius = (std::abs(inner.x * inner.y) + std::abs(inner.w * inner.z)) * 0.64f;
}

void ShadowMananger::SwitchFocusMode(bool yes) {
  LUA_METHOD(SwitchFocusMode, yes);
  focus_.on = yes;
  if (yes) Params().UseConfigDynamicPass = true;
  ForceUpdateShadowProxy(true);
  UpdateShadowParams(false);
}

void ShadowMananger::UseBigWorldPreviewShadow(bool enable) {
  LUA_METHOD(UseBigWorldPreviewShadow, enable);
  // A repeated call must stop here, or deferredBefore_ would be overwritten with the false that
  // the preview itself set.
  if (std::exchange(previewing_, enable) == enable) return;
  ApplySwitches();
  if (enable) {
    deferredBefore_ = std::exchange(IsDeferShadow, false);
  } else {
    EnableDynamicShadowPass(!deferredBefore_);
  }
}

void ShadowMananger::SetCullingMask(int mask) {
  LUA_METHOD(SetCullingMask, mask);
  // If this bit is 8, a mask of 15 becomes 7.
  int unseen = engine::Layers::bit(GameDefine::INT_INVISIBLE_LAYER());
  // Things that nobody sees cast no shadow.
  if (proxyCamera_) proxyCamera_->layers = mask & ~unseen;
}
void ShadowMananger::SetCullingDefautMask() {
  LUA_METHOD(SetCullingDefautMask);
  SetCullingMask(originMask_);
}

void ShadowMananger::SetLOD(int lod) { LUA_METHOD(SetLOD, lod); }
bool ShadowMananger::CheckLockLOD() const {
  LUA_METHOD(CheckLockLOD);
  return false;
}

void ShadowMananger::DisablePipelineReceiveShadows(const LodData& band) {
  LUA_METHOD(DisablePipelineReceiveShadows, band);
  auto quality = LuaManager::Instance()->GetLuaGlobalTable<LuaTable>("QualityConfig");
  if (!quality) return;
  // A rule that fails must not keep others from following the change of the band.
  engine::guarded("QualityConfig.DisableReceiveShadow", [&] {
    auto disable = quality.Get<Delegate<void(int, int)>>("DisableReceiveShadow");
    disable(static_cast<int>(band.ShadowOpVal), band.Id);
  });
}

}  // namespace client

// Explicit instantiation places the members of these templates in this unit, so that files which
// see only their declarations can link.
template class client::ManagerBase<client::ShadowMananger>;
template class client::ModuleManager<client::ShadowMananger>;
