/*
 * Keeps a set of pooled clouds in the air while the camera is in a high enough band. OnLodChange
 * decides whether clouds are wanted, and Run makes the root, the pool and the first set. Tick
 * fades the clouds, replaces the set when the camera's height has changed enough and moves each
 * cloud; LateUpdate then gives them their opacity and turns them. Clouds that are done return to
 * the pool through OnCloudDismiss. Stop only halts this work, whereas Clear also takes the clouds
 * away.
 */
#include "client/world/environment/cloud_manager.h"

#include <cmath>

#include "client/core/lua_data_interface.h"
#include "client/core/manager_bodies.h"
#include "client/scene/camera_manager.h"
#include "client/world/map/data/map_config_manager.h"
#include "engine/scene/scene.h"

namespace client {
namespace {

constexpr float fadeTime = 0.5f;  // seconds in which clouds fade when the camera comes down

}  // namespace

void CloudManager::Init() {
  LUA_METHOD(Init);
  cloudParams_ = LuaDataInterface::CallGlobalLuaFunction<CloudParams>("GetCloudParam");
  maxCameraHeight_ = MapConfigManager::Instance()->MaxCameraHeight;
  bigWorldCamera_ = CameraManager::Instance()->GetBigWorldCamera();
  // Parameters and camera are read anew on each call, but the listener is added just once until
  // Destroy.
  if (std::exchange(isInit_, true)) return;
  EventManager::Instance()->AddListener(EEventType::LodChange, {this, &CloudManager::OnLodChange});
}

void CloudManager::Destroy() {
  LUA_METHOD(Destroy);
  Stop();
  Clear();
  EventManager::Instance()->RemoveListener(EEventType::LodChange,
                                           {this, &CloudManager::OnLodChange});
  isInit_ = false;
}

void CloudManager::OnLodChange(const Ref<IMessage>& message) {
  LUA_METHOD(OnLodChange, message);
  auto band = refCast<LodIdChange>(message);
  isWanted_ = band->lodId >= cloudParams_.CloudLod;
  // If the camera returns to the band before the fade has ended, Run keeps the clouds and Tick
  // brings their strength back up.
  if (isWanted_) return Run();
  if (!isRun_) Clear();  // clouds that the rules have stopped don't fade
}

void CloudManager::Run() {
  LUA_METHOD(Run);
  isWanted_ = true;
  if (isRun_) return;
  Clear();
  strength_ = 1;
  cloudRoot_ = engine::createObject("CloudRoot");
  cloudPool_ = New<ActorPoolManager>(50);
  isRun_ = true;
  lastCameraHeight_ = CameraHeight(lastCameraHeight_);
  OnViewChange(none);
  GenerateClouds();
}

// The clouds stay in activeClouds_, and LateUpdate still turns them, until Clear or the next Run.
void CloudManager::Stop() {
  LUA_METHOD(Stop);
  isRun_ = false;
}

void CloudManager::Clear() {
  LUA_METHOD(Clear);
  if (cloudPool_) std::exchange(cloudPool_, none)->Destroy();
  engine::destroy(cloudRoot_.lock());
  activeClouds_.clear();
  isRun_ = false;
}

bool CloudManager::IsAvaible() const {
  LUA_METHOD(IsAvaible);
  return isRun_;
}

float CloudManager::CameraHeight(float otherwise) const {
  LUA_METHOD(CameraHeight, otherwise);
  Ref<engine::Camera> camera = bigWorldCamera_;
  return camera ? camera->transform()->position().y : otherwise;
}

// While the camera rises or sinks, new clouds take the place of the old ones now and then.
void CloudManager::OnViewChange(const Ref<IMessage>& message) {
  LUA_METHOD(OnViewChange, message);
  constexpr float pause = 2;  // least seconds from one set of clouds to the next
  if (!isRun_ || CameraManager::Instance()->GetCurCameraEnum() != CamEnum::BIGWORLD) return;
  float height = CameraHeight(lastCameraHeight_);
  // The height is measured from the latest set, so slow climbs add up: with a SpwanDelta of 20 and
  // a set made at 100, 115 changes nothing and 120 brings new clouds once the pause is over.
  if (std::abs(height - lastCameraHeight_) < cloudParams_.SpwanDelta || age_ < pause) return;
  age_ = 0;
  // Dismiss only marks the clouds, so the map stays as it is during this loop; old clouds end
  // their passes beside the new ones.
  for (const auto& [id, cloud] : activeClouds_) cloud->Dismiss();
  lastCameraHeight_ = height;
  GenerateClouds();
}

void CloudManager::GenerateClouds() {
  LUA_METHOD(GenerateClouds);
  if (!cloudPool_) return;
  // A fraction rounds up: 2.5 makes three clouds.
  for (int i = 0; static_cast<float>(i) < cloudParams_.MaxCloudCount; ++i) {
    Ref<Cloud> cloud;
    bool isNew = cloudPool_->Spwan(cloud);
    cloud->ID(curCloundCount_);
    activeClouds_[curCloundCount_++] = cloud;
    // Clouds from the pool keep the settings and the callback that SetUp gave them.
    if (isNew) {
      SetUp(cloud);
    } else {
      cloud->Enable();
      cloud->Play(true, 0);
    }
  }
}

void CloudManager::SetUp(const Ref<Cloud>& cloud) {
  LUA_METHOD(SetUp, cloud);
  cloud->Start();
  cloud->Scale = {cloudParams_.ScaleFrom, cloudParams_.ScaleTo};
  cloud->ChangeDelay = cloudParams_.ChangeDelay;
  cloud->MoveSpeed = cloudParams_.MoveSpeed;
  cloud->CloudTilling = cloudParams_.CloudTilling;
  cloud->CloudMinDistance = cloudParams_.CloudMinDistance;
  cloud->CloudMaxDistance = cloudParams_.CloudMaxDistance;
  cloud->CameraMaxHeight = maxCameraHeight_;
  cloud->CameraMaxHeightCloudDistance = cloudParams_.CloudMaxHeightDistance;
  cloud->ScaleChangePoint = cloudParams_.ScaleChangePoint;
  cloud->AlphaUpPoint = cloudParams_.AlphaUPPoint;
  cloud->AlphaDownPoint = cloudParams_.AlphaDownPoint;
  cloud->OnCloudDismiss = {this, &CloudManager::OnCloudDismiss};
  // A Ref here would let the cloud hold itself through its own loading.
  cloud->GenerateCloud({this, [this, watched = Weak<Cloud>(cloud)] {
                          Ref<Cloud> loaded = watched;
                          if (cloudRoot_) loaded->SetTargetRoot(cloudRoot_->transform());
                          if (!loaded->IsDismiss()) loaded->Play(true, 0);
                        }});
}

// Takes a Ref of its own, since erasing drops the one in the map.
void CloudManager::OnCloudDismiss(Ref<Cloud> cloud) {
  LUA_METHOD(OnCloudDismiss, cloud);
  activeClouds_.erase(cloud->ID());
  cloud->Disable();
  if (cloudPool_) cloudPool_->Close(cloud);
}

void CloudManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  if (!isRun_) return;
  age_ += deltaTime;
  OnViewChange(none);
  // Frames of 0.1 seconds change the strength by 0.2, so a full fade takes five of them.
  const float step = deltaTime / fadeTime;
  strength_ = engine::clamp01(strength_ + (isWanted_ ? step : -step));
  if (strength_ == 0) return Clear();
  for (auto next = activeClouds_.begin(); next != activeClouds_.end();) {
    // A cloud's Tick may lead to OnCloudDismiss, which erases its entry. The copies of id and
    // cloud outlive that, and upper_bound finds the next cloud without the old iterator.
    auto [id, cloud] = *next;
    cloud->Tick(deltaTime);
    next = activeClouds_.upper_bound(id);
  }
}

void CloudManager::LateUpdate(float deltaTime) {
  LUA_METHOD(LateUpdate, deltaTime);
  for (const auto& [id, cloud] : activeClouds_) {
    // Must come before FaceCamera, which works out the opacity from AlphaTo.
    cloud->AlphaTo = strength_;
    cloud->FaceCamera();
  }
}

}  // namespace client

template class client::ManagerBase<client::CloudManager>;
template class client::ModuleManager<client::CloudManager>;
