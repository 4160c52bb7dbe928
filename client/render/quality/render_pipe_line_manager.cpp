/*
 * Carries quality settings to the world's pipeline asset and to the cameras. Most setters note
 * their value in wanted_ and call InitRenderPipelineAsset, which looks the asset up again and
 * writes all noted values into it, so a setting made too early arrives later. Textures for effects
 * depend on who needs them: a set of ids for the grabbed picture, a counter for the depth. Init
 * starts the shadow and grading managers with the world's camera, and Destroy ends them.
 */
#include "client/render/quality/render_pipe_line_manager.h"

#include "client/core/manager_bodies.h"
#include "client/render/quality/change_render_pipline.h"
#include "client/render/quality/post_process_manager.h"
#include "client/render/shadows/shadow_mananger.h"
#include "client/scene/camera_manager.h"
#include "engine/pipeline/picture_settings.h"
#include "engine/scene/scene_object.h"

namespace client {

using engine::CameraSettings;

void RenderPipeLineManager::Init() {
  LUA_METHOD(Init);
  InitRenderPipelineAsset();  // comes first, since the shadows set its resolution
  Ref<engine::Camera> world = CameraManager::Instance()->GetBigWorldCamera();
  ShadowMananger::Instance()->Init(world);
  PostProcessManager::Instance()->Init(world);
  // Repeated because the grading manager has just found its bloom; an earlier call had nothing to
  // change.
  if (wanted_.optimizedBloom) SetOptimizedEnable(*wanted_.optimizedBloom);
}

void RenderPipeLineManager::InitRenderPipelineAsset() {
  LUA_METHOD(InitRenderPipelineAsset);
  asset_ = ChangeRenderPipline::OfWorld();
  if (!asset_) return;
  // A value that nobody asked for is replaced by itself, so the asset keeps its own. This makes
  // repeated calls harmless.
  auto give = [](const auto& wanted, auto& setting) { setting = wanted.value_or(setting); };
  give(wanted_.mainLightShadows, asset_->mainLightShadows);
  give(wanted_.highRange, asset_->highRange);
  give(wanted_.batches, asset_->batches);
  give(wanted_.samples, asset_->samples);
  // The users outlive Destroy, so a new asset has to be told about them.
  if (!grabUsers_.empty()) SetGrab(true);
}

void RenderPipeLineManager::Destroy() {
  LUA_METHOD(Destroy);
  // Must come before the asset is let go, or its opaque texture would stay on.
  SetGrab(false);
  asset_ = none;
  depthUsers_ = 0;
  if (auto shadows = ShadowMananger::InstanceIfAlive()) shadows->OnDestroy();
  if (auto grading = PostProcessManager::InstanceIfAlive()) grading->OnDestroy();
}

// Textures of the picture, for effects

void RenderPipeLineManager::SetGrab(bool enable) {
  LUA_METHOD(SetGrab, enable);
  engine::pictureSettings().opaqueTexture = enable;  // a scene may draw by another asset
  if (asset_) asset_->opaqueTexture = enable;
}

void RenderPipeLineManager::RegisterNeedGrab(int hasCode) {
  LUA_METHOD(RegisterNeedGrab, hasCode);
  // A set and not a counter: registering the same id twice counts once, and one unregistering ends
  // it.
  if (!grabUsers_.insert(hasCode).second) return;
  // A level of the shooting game has effects, too, but no world that has looked for the asset.
  InitRenderPipelineAsset();
  SetGrab(true);
}

void RenderPipeLineManager::UnregisterNeedGrab(int hasCode) {
  LUA_METHOD(UnregisterNeedGrab, hasCode);
  // An unknown id erases nothing and so can't switch the texture off.
  if (grabUsers_.erase(hasCode) && grabUsers_.empty()) SetGrab(false);
}

void RenderPipeLineManager::SetDepthRender(bool enable) {
  LUA_METHOD(SetDepthRender, enable);
  if (!asset_) return;
  // Two calls with true and one with false leave 1, and the texture stays; another false gives 0
  // and ends it. Calls without an asset aren't counted.
  depthUsers_ += enable ? 1 : -1;
  asset_->depthTexture = depthUsers_ > 0;
}

void RenderPipeLineManager::SetDepth(bool enable) {
  LUA_METHOD(SetDepth, enable);
  // Leaves the counter alone, so the next SetDepthRender decides anew from the users.
  if (asset_) asset_->depthTexture = enable && depthUsers_ > 0;
}

// Shadows

void RenderPipeLineManager::SetShadowMapResolution(int resolution) {
  LUA_METHOD(SetShadowMapResolution, resolution);
  if (!asset_) InitRenderPipelineAsset();  // in a level nobody may have looked for it yet
  // The same size again returns here and spares a new shadow pass.
  if (!asset_ || std::exchange(asset_->shadowMapSize, resolution) == resolution) return;
  ShadowMananger::Instance()->EnableShadowPass();  // the kept shadow map has the old size
}

int RenderPipeLineManager::CurRenderPipelineMainLightShadowmapResolution() const {
  LUA_METHOD(CurRenderPipelineMainLightShadowmapResolution);
  // Looks the asset up without keeping it, since this method is const.
  Ref<engine::PipelineAsset> asset = asset_ ? asset_ : ChangeRenderPipline::OfWorld();
  return asset ? asset->shadowMapSize : -1;
}

void RenderPipeLineManager::SetShadow(bool enable) {
  LUA_METHOD(SetShadow, enable);
  wanted_.mainLightShadows = enable;
  // Writes the wish noted above into the asset, so the two lines can't change places. It may also
  // find the asset that the next line tests.
  DisableShadows(!enable);
  if (asset_) ShadowMananger::Instance()->SetShadowCameraVisible(enable);
}

void RenderPipeLineManager::DisableShadows(bool disable) {
  LUA_METHOD(DisableShadows, disable);
  shadowsDisabled_ = disable;
  InitRenderPipelineAsset();
}

void RenderPipeLineManager::DisablePipelineReceiveShadows(bool disable) {
  LUA_METHOD(DisablePipelineReceiveShadows, disable);
  if (!shadowsDisabled_) InitRenderPipelineAsset();
}

// Colours, glow and smooth edges

void RenderPipeLineManager::SetHDR(bool enable) {
  LUA_METHOD(SetHDR, enable);
  wanted_.highRange = enable;
  InitRenderPipelineAsset();
}

void RenderPipeLineManager::SetSRPBacther(bool enable) {
  LUA_METHOD(SetSRPBacther, enable);
  wanted_.batches = enable;
  InitRenderPipelineAsset();
}

void RenderPipeLineManager::SetOptimizedEnable(bool enable) {
  LUA_METHOD(SetOptimizedEnable, enable);
  wanted_.optimizedBloom = enable;
  PostProcessManager::Instance()->SetOptimizedEnable(enable);
}

void RenderPipeLineManager::SetAA(bool enable) {
  LUA_METHOD(SetAA, enable);
  SetAA(enable ? 3 : 0);
}

void RenderPipeLineManager::SetAA(int aa_level) {
  LUA_METHOD_N(2, SetAA, aa_level);
  // Level 1 gives 2 samples, level 2 gives 4, and others 1. Level 3 thus takes a single sample and
  // relies on the smoothing below, which any other level switches off.
  wanted_.samples = aa_level == 1 ? 2 : aa_level == 2 ? 4 : 1;
  InitRenderPipelineAsset();
  SetSMAA(aa_level == 3);
}

void RenderPipeLineManager::SetSMAA(bool enable) {
  LUA_METHOD(SetSMAA, enable);
  // Remembered for cameras that come later and are handed to Smooth.
  smooth_ = enable;
  for (const Ref<engine::Camera>& camera : engine::Camera::all()) {
    if (Ref<CameraSettings> settings = camera->object()->get<CameraSettings>()) Smooth(settings);
  }
}

void RenderPipeLineManager::Smooth(const Ref<CameraSettings>& camera) const {
  LUA_METHOD(Smooth, camera);
  // An empty value means that nobody has asked yet, which differs from false: false sets the
  // smoothing to None.
  if (!smooth_) return;
  camera->smoothing = *smooth_ ? CameraSettings::Smoothing::Fine : CameraSettings::Smoothing::None;
  camera->smoothingQuality = CameraSettings::Quality::Medium;
}

void RenderPipeLineManager::SetAddtionalLight(int mode) { LUA_METHOD(SetAddtionalLight, mode); }

}  // namespace client

template class client::ManagerBase<client::RenderPipeLineManager>;
