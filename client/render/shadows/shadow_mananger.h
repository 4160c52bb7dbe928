#pragma once
#include <optional>

#include "client/core/event_manager.h"
#include "client/core/module_manager.h"
#include "client/scene/lod/map_lod.h"
#include "client/scene/view_port.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/camera_settings.h"
#include "engine/graphics/light.h"
#include "engine/pipeline/pipeline_asset.h"

namespace client {

// Fits a second camera, from which the main light's shadow is drawn, to what the world's camera sees,
// and decides when the still scene's shadow is drawn anew. The scene has that camera under the name
// "ShadowProxyCamera": orthographic, marked as a shadow proxy, and drawing before the others.
class ShadowMananger : public ModuleManager<ShadowMananger> {
 public:
  void Init(const Ref<engine::Camera>& mainCamera);
  void Tick(float deltaTime) override;
  void Destroy() override;

  // Fits the camera now.
  void OnCameraViewUpdate();
  void UpdateShadowParams(bool immediate);
  void ForceUpdate();  // and draws the still scene's shadow anew

  // Shadows on or off, for a band of camera heights, and for a hidden camera. Hidden ones stay off.
  void RenderShadow(bool isRender);
  void SetShadowCameraVisible(bool visible);

  // Few updates: only the still scene casts shadows, until the view changes.
  void EnableShadowLowFrequency(bool enable);
  void EnableDynamicShadowPass(bool enable);
  // Fits soon, not with each of several changes.
  void UpdatePreivewShadow(const Ref<IMessage>& message);
  // Draw the still scene's shadow anew.
  void EnableShadowPass();
  void ForceUpdateShadowProxy(bool refreshStaticShadowMap);
  // For whatever comes, goes, moves or changes there, also while the game ends.
  static void StillSceneChanged();

  // The shadow covers one place, such as a city, while the camera looks there. The bounds are lowest x,
  // highest x, lowest z, highest z.
  void FocusCenter(engine::Vec3 center, engine::Vec4 bounds);
  void SwitchFocusMode(bool yes);

  // While a picture of another place is taken: the camera is fitted in every frame, and what it shows is
  // chosen by layers.
  void UseBigWorldPreviewShadow(bool enable);
  void SetCullingMask(int mask);
  void SetCullingDefautMask();

  // Without effect until the rules replace them.
  void SetLOD(int lod);
  bool CheckLockLOD() const;
  void DisablePipelineReceiveShadows(const LodData& band);  // the rules do

  static constexpr int DelayLength = 3;  // frames
  bool IsDeferShadow = false;
  BOOST_DESCRIBE_CLASS(ShadowMananger, (ModuleManager<ShadowMananger>),
                       (DelayLength, IsDeferShadow), (), ())

 private:
  void GiveBackDistance();
  bool ShowsShadows() const;
  bool IsOpen() const;
  void ApplySwitches();
  void CheckDelayedUpdate();
  bool Focus(ViewPort& view) const;
  void ___UpdateShadowParams();
  // These place the camera and answer the distance that it covers.
  float EncapsulateMainCamera(const Ref<engine::Camera>& camera, const ViewPort& ground) const;
  float CalculateMainCameraShadowVolume(const Ref<engine::Camera>& camera,
                                        const Ref<engine::Camera>& mainCamera) const;
  void AdjustShadowDistance(float distance);
  void ApplyDistance();
  bool CheckCameraStateChange(const Ref<engine::Camera>& camera);

  Weak<engine::Camera> proxyCamera_;
  Weak<engine::Light> mainLight_;
  Weak<engine::PipelineAsset> asset_;  // the only one whose shadow distance is changed
  float ownDistance_ = 0;              // which that had before
  float fittedDistance_ = 0;           // for the world's camera
  bool assetMissing_ = false;
  int originMask_ = 0;

  bool isRenderShadow_ = true;  // in the present band of heights
  bool closed_ = false;         // for a hidden camera

  // The last fit of few updates
  bool updateWaits_ = false;
  int framesWaited_ = 0;
  engine::Vec2 lastCenter_;
  std::optional<float> lastFov_;

  // The last place of the camera
  engine::Vec3 lastPosition_;
  float lastProxyFov_ = 0;
  bool moved_ = false;

  struct {
    bool on = false;
    engine::Vec2 center, size;
    float sqrRadius = 0;  // in which the view's centre must lie
  } focus_;

  bool previewing_ = false;
  bool deferredBefore_ = false;  // the preview
};

}  // namespace client
