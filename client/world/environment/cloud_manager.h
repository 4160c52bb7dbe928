#pragma once
#include <map>

#include "client/core/event_manager.h"
#include "client/core/module_manager.h"
#include "client/core/pools/actor_pool_manager.h"
#include "client/world/environment/cloud.h"

namespace client {

// How the rules want the clouds.
struct CloudParams {
  int CloudLod = 0;       // the lowest band of camera heights that has clouds
  float ChangeDelay = 0;  // seconds of one cloud's pass
  float MoveSpeed = 0;    // units that a cloud drifts in a frame
  float CloudMinDistance = 0, CloudMaxDistance = 0;  // distance from the camera
  float ScaleFrom = 1, ScaleTo = 1;
  float CloudTilling = 1;  // part of the picture's side that one cloud takes
  float MaxCloudCount = 0;
  float AlphaFrom = 0, AlphaTo = 0;  // opacity, which clouds don't take from here
  float SpwanDelta = 0;              // a change of the camera's height that makes them all anew
  float CloudMaxHeightDistance = 0;  // distance from a camera at its highest place
  float AlphaUPPoint = 0, AlphaDownPoint = 1, ScaleChangePoint = 1;  // parts of a cloud's pass
  static constexpr engine::Limit limits[] = {
      {"ChangeDelay", engine::aboveZero}, {"AlphaUPPoint", 0, 1}, {"AlphaDownPoint", 0, 1}};

  std::string slip() const {
    return CloudMinDistance > CloudMaxDistance
               ? "its CloudMinDistance is above its CloudMaxDistance"
           : AlphaUPPoint > AlphaDownPoint ? "its AlphaUPPoint comes after its AlphaDownPoint"
                                           : "";
  }
};
BOOST_DESCRIBE_STRUCT(CloudParams, (),
                      (CloudLod, ChangeDelay, MoveSpeed, CloudMinDistance, CloudMaxDistance,
                       ScaleFrom, ScaleTo, CloudTilling, MaxCloudCount, AlphaFrom, AlphaTo,
                       SpwanDelta, CloudMaxHeightDistance, AlphaUPPoint, AlphaDownPoint,
                       ScaleChangePoint))

// Lets clouds drift by below a camera that is high up.
class CloudManager : public ModuleManager<CloudManager> {
 public:
  void Init();
  void Tick(float deltaTime) override;
  void LateUpdate(float deltaTime) override;
  void Destroy() override;

  void OnLodChange(const Ref<IMessage>& message);
  void OnViewChange(const Ref<IMessage>& message);
  void OnCloudDismiss(Ref<Cloud> cloud);

  void Run();
  void Clear();
  void Stop();
  void GenerateClouds();
  bool IsAvaible() const;  // whether there may be clouds
  BOOST_DESCRIBE_CLASS(CloudManager, (ModuleManager<CloudManager>), (), (), ())

 private:
  void SetUp(const Ref<Cloud>& cloud);
  float CameraHeight(float otherwise) const;

  CloudParams cloudParams_;
  bool isInit_ = false, isRun_ = false;
  bool isWanted_ = false;  // clouds that nobody wants fade
  float strength_ = 1;     // opacity of all clouds
  float maxCameraHeight_ = 100;
  Weak<engine::Camera> bigWorldCamera_;
  float lastCameraHeight_ = 0;  // height of the camera when the clouds were made
  float age_ = 2;               // seconds since the latest clouds have come
  Ref<ActorPoolManager> cloudPool_;
  Weak<engine::SceneObject> cloudRoot_;
  std::map<int, Ref<Cloud>> activeClouds_;
  int curCloundCount_ = 0;  // id of the next cloud
};

}  // namespace client
