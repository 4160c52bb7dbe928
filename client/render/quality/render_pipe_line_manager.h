#pragma once
#include <optional>
#include <set>

#include "client/core/manager_base.h"
#include "engine/graphics/camera_settings.h"
#include "engine/pipeline/pipeline_asset.h"

namespace client {

// Settings of the render pipeline, for the quality levels and for effects that need a texture of
// the picture. They change the world's pipeline asset, even while a scene draws by another one
// (ChangeRenderPipline). Settings that are made before there is an asset wait for it, and others
// stay as the asset has them.
class RenderPipeLineManager : public ManagerBase<RenderPipeLineManager> {
 public:
  // Called when the world's camera is there.
  void Init();
  void InitRenderPipelineAsset();  // looks for the asset, and gives it the settings
  void Destroy() override;

  // The picture without transparent things, for effects that distort it. It is drawn while some
  // effect is registered by its id.
  void SetGrab(bool enable);
  void RegisterNeedGrab(int hasCode);
  void UnregisterNeedGrab(int hasCode);
  // Draws the picture's depth into a texture, as long as more calls came with true than with false.
  void SetDepthRender(bool enable);
  // Switches the depth texture; false turns it off until the next `SetDepthRender`.
  void SetDepth(bool enable);

  void SetShadowMapResolution(int resolution);
  // Size of the shadow map; -1 without a pipeline asset.
  int CurRenderPipelineMainLightShadowmapResolution() const;
  void SetShadow(bool enable);
  void DisableShadows(bool disable);
  void DisablePipelineReceiveShadows(bool disable);

  void SetHDR(bool enable);
  void SetSRPBacther(bool enable);
  void SetOptimizedEnable(bool enable);  // makes the glow of bright things simpler

  // Smooth edges. Level 1 takes two samples for each pixel, 2 takes four, 3 smooths the finished
  // picture of all cameras, others none of that. `true` means level 3.
  void SetAA(bool enable);
  void SetAA(int aa_level);
  void SetSMAA(bool enable);
  // Gives a camera that comes later smooth edges, too.
  void Smooth(const Ref<engine::CameraSettings>& camera) const;

  // Does nothing until the rules replace it.
  void SetAddtionalLight(int mode);
  BOOST_DESCRIBE_CLASS(RenderPipeLineManager, (ManagerBase<RenderPipeLineManager>), (), (), ())

 private:
  Ref<engine::PipelineAsset> asset_;
  struct {
    std::optional<bool> mainLightShadows, highRange, batches, optimizedBloom;
    std::optional<int> samples;
  } wanted_;
  int depthUsers_ = 0;  // users of the picture's depth; below 0 when one leaves who never came
  std::set<int> grabUsers_;
  bool shadowsDisabled_ = false;
  // Whether edges are smoothed; until somebody asks, cameras keep their own smoothing.
  std::optional<bool> smooth_;
};

}  // namespace client
