#pragma once
#include "client/core/event_manager.h"
#include "client/core/threads/task.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/material.h"
#include "engine/pipeline/draw_context.h"

namespace client {

// Makes a flat surface reflect: a second camera draws the scene mirrored at the ground, without
// anything below the surface, into a texture for the surface's material.
class TelmMirrorReflection : public engine::Component {
 public:
  // Makes the camera and the texture if they are missing. Without a material that takes a
  // reflection, the component switches itself off; without a main camera, it does so until there is
  // one.
  void Init();
  void InitCameraEvent(bool listen);
  // Switches the component on again three frames after the camera of an additive scene shows.
  void SetCameraVisible(const Ref<IMessage>& message);
  engine::Routine DelayTelmMirrorReflectionEnable(bool enable);

  void Render(const Ref<engine::DrawContext>& context);
  void RenderRefection();  // puts the mirrored camera in its place
  // The plane through a point, in the space of a camera.
  engine::Plane CameraSpacePlane(const engine::Mat4& view, engine::Vec3 point,
                                 engine::Vec3 normal) const;
  void ExecuteCommand(const Ref<engine::DrawContext>& context,
                      const Ref<engine::CommandBuffer>& buffer);

  Ref<engine::Camera> Camera;     // the player's camera; none: the main one
  Ref<engine::Camera> RefCamera;  // the mirrored camera
  Ref<engine::Material> RefMat;   // the surface's material; none: that of its object
  Ref<engine::RenderTexture> refTexture;
  float pixelDownScale = 0.5f;  // resolution of the reflection, as a part of the player's
  BOOST_DESCRIBE_CLASS(TelmMirrorReflection, (engine::Component),
                       (Camera, RefCamera, RefMat, refTexture, pixelDownScale), (), ())

 protected:
  void wake() override;
  void onEnable() override;
  void onDisable() override;
  void onDestroy() override;

 private:
  void GiveUp(const std::string& reason);
  void WaitForCamera();
  engine::Routine EnableWithCamera();
  void MakeCamera();
  void MakeTexture();

  Ref<Task> enableMirrorTask_;
};

}  // namespace client
