#pragma once
#include "client/core/event_manager.h"
#include "engine/math/math.h"

namespace client {

// Messages of cameras and levels of detail on the event bus. Each sender fills one
// object again and again: copy what you keep.

// EEventType::LodChange: the camera has come into another band of heights.
class LodIdChange : public IMessage {
 public:
  int lodId = 0;
  BOOST_DESCRIBE_CLASS(LodIdChange, (IMessage), (lodId), (), ())
};

// EEventType::OnCameraLodChange: the world's camera has another height.
class LodChangeMessage : public IMessage {
 public:
  float cameraHeight = 0;
  float CurFovVal = 0;  // height of the camera, from 0 at its lowest to 1 at its highest
  BOOST_DESCRIBE_CLASS(LodChangeMessage, (IMessage), (cameraHeight, CurFovVal), (), ())
};

// EEventType::CamDiveEvent: a glide from high up starts or ends.
class LodDiveMsg : public IMessage {
 public:
  engine::Vec3 TargetPos;
  bool IsDive = false;  // whether the dive starts
  bool IsStop = false;  // whether the dive was stopped on its way
  BOOST_DESCRIBE_CLASS(LodDiveMsg, (IMessage), (TargetPos, IsDive, IsStop), (), ())
};

// EEventType::CamLongMoving: a long smooth move starts or ends.
class LongMovMsg : public IMessage {
 public:
  bool IsMoving = false;
  BOOST_DESCRIBE_CLASS(LongMovMsg, (IMessage), (IsMoving), (), ())
};

// EEventType::ControlAdditiveSceneCam: whether the camera of an additive scene shows.
class AdditiveSceneCameraVisible : public IMessage {
 public:
  bool visible = false;
  BOOST_DESCRIBE_CLASS(AdditiveSceneCameraVisible, (IMessage), (visible), (), ())
};

}  // namespace client
