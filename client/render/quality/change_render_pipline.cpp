#include "client/render/quality/change_render_pipline.h"

#include <algorithm>

#include "client/city/ground/bake_city_road_render.h"
#include "client/core/logger.h"
#include "client/render/features/krender_featrue_manager.h"
#include "client/render/shadows/shadow_mananger.h"
#include "client/scene/camera_manager.h"
#include "client/ui/panels/screen_fit.h"
#include "client/world/scene/world_camera_helper.h"
#include "engine/base/record.h"
#include "engine/frame/loop.h"
#include "engine/scene/scene_object.h"

namespace client {

using engine::PipelineAsset;
using Vorn::Rendering::KRenderFeatrueManager;

namespace {

// The pipeline asset and the camera that a scene has replaced, and brings back when it ends.
struct Replaced {
  int scene;  // id of the scene's ChangeRenderPipline
  Ref<PipelineAsset> asset;
  bool worldCamera;
};

// What each open scene has replaced, the latest scene last.
std::vector<Replaced>& ReplacedScenes() {
  static auto& scenes = engine::Loop::untilEnd<std::vector<Replaced>>();
  return scenes;
}

void Install(const Ref<PipelineAsset>& asset) {
  // Render features keep textures that belong to the old pipeline asset.
  if (auto features = KRenderFeatrueManager::InstanceIfAlive()) features->CleanUP();
  PipelineAsset::setGraphics(asset);
  PipelineAsset::setQuality(asset);
}

// Hides the world's camera. False when there was none to hide.
bool HideWorldCamera() {
  Ref<CameraManager> cameras = CameraManager::Instance();
  if (!cameras->IsMainCameraVisible() || !cameras->GetWorldCamHelper()) return false;
  cameras->SetCameraVisible(false);
  return true;
}

void ShowWorldCamera() {
  auto cameras = CameraManager::InstanceIfAlive();
  if (cameras && cameras->GetWorldCamHelper()) cameras->SetCameraVisible(true);
}

}  // namespace

Ref<PipelineAsset> ChangeRenderPipline::OfWorld() {
  LUA_STATIC(ChangeRenderPipline, OfWorld);
  const std::vector<Replaced>& scenes = ReplacedScenes();
  return scenes.empty() ? PipelineAsset::current() : scenes.front().asset;
}

void ChangeRenderPipline::onEnable() {
  LUA_METHOD(onEnable);
  KRenderFeatrueManager::Instance()->ResetRenderSettings();
}

void ChangeRenderPipline::start() {
  LUA_METHOD(start);
  Ref<engine::Camera> camera = object()->get<engine::Camera>();
  cam_ = camera;
  if (!targetAsset) {
    Logger::LogError("当前场景没有挂切换的管线资源，" + name() +
                     " (the scene names no pipeline to change to)");
    return;
  }
  Ref<PipelineAsset> old = PipelineAsset::current();
  Install(targetAsset);
  ReplacedScenes().push_back({id(), old, false});
  ReplacedScenes().back().worldCamera = HideWorldCamera();
  if (ScreenFit::IsNeedAdjust && camera) object()->getOrAdd<ScreenFit>();
}

void ChangeRenderPipline::onDestroy() {
  LUA_METHOD(onDestroy);
  if (cam_) SceneCameraHelper::ClearCamera(cam_);
  std::vector<Replaced>& scenes = ReplacedScenes();
  auto own = std::ranges::find(scenes, id(), &Replaced::scene);
  if (own == scenes.end()) return;
  Replaced old = *own;
  auto above = scenes.erase(own);
  // The scene above the ended one draws on, and brings back what lies below both.
  if (above != scenes.end()) {
    above->asset = old.asset;
    above->worldCamera |= old.worldCamera;
    return;
  }
  Reset(old.asset);
  if (old.worldCamera) ShowWorldCamera();
}

void ChangeRenderPipline::Reset(const Ref<PipelineAsset>& lastAsset) {
  LUA_METHOD(Reset, lastAsset);
  if (!lastAsset || lastAsset == PipelineAsset::current()) return;
  Install(lastAsset);
  if (auto features = KRenderFeatrueManager::InstanceIfAlive()) features->ResetRenderSettings();
  if (auto shadows = ShadowMananger::InstanceIfAlive()) shadows->ForceUpdate();
  BakeCityRoadRender::Instance()->RefreshAll();
}

REGISTER_TYPE(ChangeRenderPipline);

}  // namespace client
