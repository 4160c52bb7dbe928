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

// Moves a second camera, from which the main light's shadow is drawn, so that it covers what the
// world's camera sees. Also decides when the still scene's shadow is drawn anew. The scene has that
// camera under the name "ShadowProxyCamera": orthographic, marked as a shadow proxy, and drawing
// before the others.
class ShadowMananger : public ModuleManager<ShadowMananger> {
 public:
  void Init(const Ref<engine::Camera>& mainCamera);
  void LateUpdate(float deltaTime) override;
  void Destroy() override;

  // Fits the shadow camera to the view now.
  void OnCameraViewUpdate();
  void UpdateShadowParams(bool immediate);
  void ForceUpdate();  // fits the shadow camera, and draws the still scene's shadow anew

  // Shadows are shown while both are true: the first depends on the band of camera heights, the
  // second on whether the world's camera shows, and on quality.
  void RenderShadow(bool isRender);
  void SetShadowCameraVisible(bool visible);

  // Saves time with few updates: only the still scene casts shadows, and is drawn anew when the
  // view changes.
  void EnableShadowLowFrequency(bool enable);
  void EnableDynamicShadowPass(bool enable);
  // Fits the shadow camera a few frames later, once for several changes.
  void UpdatePreivewShadow(const Ref<IMessage>& message);
  // Let the still scene's shadow be drawn anew.
  void EnableShadowPass();
  void ForceUpdateShadowProxy(bool refreshStaticShadowMap);
  // To be called whenever something of the still scene comes, goes, moves or changes. Safe while
  // the game ends.
  static void StillSceneChanged();

  // The shadow covers one place, such as a city, while the camera looks there. The bounds are
  // lowest x, highest x, lowest z, highest z.
  void FocusCenter(engine::Vec3 center, engine::Vec4 bounds);
  void SwitchFocusMode(bool yes);

  // For pictures of another place: while one is taken, the shadow camera is fitted in every frame,
  // and shows chosen layers.
  void UseBigWorldPreviewShadow(bool enable);
  void SetCullingMask(int mask);
  void SetCullingDefautMask();

  // Levels of detail do nothing here; they are there for rules that replace them.
  void SetLOD(int lod);
  bool CheckLockLOD() const;
  // Asks the rules what receives shadows in this band.
  void DisablePipelineReceiveShadows(const LodData& band);

  static constexpr int DelayLength = 3;  // frames until a delayed fit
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
  // Place the shadow camera, and return the distance that its shadows cover.
  float EncapsulateMainCamera(const Ref<engine::Camera>& camera, const ViewPort& ground) const;
  float CalculateMainCameraShadowVolume(const Ref<engine::Camera>& camera,
                                        const Ref<engine::Camera>& mainCamera) const;
  void AdjustShadowDistance(float distance);
  void ApplyDistance();
  bool CheckCameraStateChange(const Ref<engine::Camera>& camera);

  Weak<engine::Camera> proxyCamera_;
  Weak<engine::Light> mainLight_;
  Weak<engine::PipelineAsset> asset_;  // asset whose shadow distance is changed
  float ownDistance_ = 0;              // shadow distance that the asset had before
  float fittedDistance_ = 0;           // shadow distance for the world's camera
  float rulesDistance_ = 40;           // what the rules wanted; only they read it
  bool assetMissing_ = false;
  int originMask_ = 0;

  bool isRenderShadow_ = true;  // the present band of heights shows shadows
  bool closed_ = false;         // the world's camera is hidden, or quality forbids shadows

  // The last fit while there are few updates
  bool updateWaits_ = false;
  int framesWaited_ = 0;
  engine::Vec2 lastCenter_;
  std::optional<float> lastFov_;

  // The last place of the shadow camera
  engine::Vec3 lastPosition_;
  float lastProxyFov_ = 0;
  bool moved_ = false;

  struct {
    bool on = false;
    engine::Vec2 center, size;
    float sqrRadius = 0;  // squared radius of the part in which the view's centre has to stay
  } focus_;

  bool previewing_ = false;
  bool deferredBefore_ = false;  // few updates were on before the preview
};

}  // namespace client
