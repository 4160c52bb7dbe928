#pragma once
#include "client/assets/held_asset.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/material.h"
#include "engine/graphics/render_texture.h"
#include "engine/scene/scene_object.h"

namespace engine {
class DrawContext;
}

namespace client {

struct FogConfig;

// How the player sees the fog: a square with the fog's material over the whole map, and from high
// up another one, the mask, whose soft edge is drawn into a picture for the shaders.
struct FogPicture : Object {
  void Start(const FogConfig& config);
  void Stop();
  void Destroy();

  void Place(float fogHeight);  // lays the fog over the map as it is now
  void ReadMaskHeights();       // asks the rules: the mask may rise with the camera

  void ShowMask(bool isOn);
  bool IsMaskOn() const;
  void ShowFog(bool isOn);

  void DrawSoftEdge();  // draws with the next frame that shows the mask, once there are changes
  void FollowWorld();   // draws with the world's camera from now on

 private:
  void LoadFog(const FogConfig& config);
  void LoadMask();
  bool OnFogLoaded(const Ref<engine::Material>& loaded);
  bool OnMaskLoaded(const Ref<engine::Material>& loaded);
  bool OnSoftMaskLoaded(const Ref<engine::Material>& loaded);
  void Render(const Ref<engine::DrawContext>& context, const Ref<engine::Camera>& camera);
  void FitSoftEdge(engine::Rect pixels);

  bool isRunning_ = false, isMaskOn_ = true;
  Weak<engine::SceneObject> fog_, mask_;
  HeldAsset fogMaterial_, maskMaterial_, softMaskMaterial_;
  engine::Vec2 uvOffset_;

  Delegate<std::vector<float>()> getMaskParams_;
  bool risesWithCamera_ = false;
  engine::Vec2 maskHeights_, cameraHeights_;

  Ref<engine::Material> softMask_;
  Ref<engine::RenderTexture> softEdge_;
  Weak<engine::Camera> camera_;
  bool isEdgeDue_ = false, isFollowing_ = false;
};

}  // namespace client
