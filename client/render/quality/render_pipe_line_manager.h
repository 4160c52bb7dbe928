#pragma once
#include <optional>
#include <set>

#include "client/core/manager_base.h"
#include "engine/graphics/camera_settings.h"
#include "engine/pipeline/pipeline_asset.h"

namespace client {

// Settings of the render pipeline, for the quality levels and for whoever needs a texture of the
// picture. It changes the world's asset, also while a scene draws by another one (ChangeRenderPipline).
// What is asked for before there is one waits for it, and what nobody has asked for stays as it is.
class RenderPipeLineManager : public ManagerBase<RenderPipeLineManager> {
 public:
  // When the world's camera stands.
  void Init();
  void InitRenderPipelineAsset();  // looks for the asset, and gives it what was asked for
  void Destroy() override;

  // The picture without what is transparent, for effects that distort it. Users register by an id.
  void SetGrab(bool enable);
  void RegisterNeedGrab(int hasCode);
  void UnregisterNeedGrab(int hasCode);
  // The picture's depth, as long as there are more calls with true than with false.
  void SetDepthRender(bool enable);
  void SetDepth(bool enable);  // of the quality; off until the next of those calls

  void SetShadowMapResolution(int resolution);
  int CurRenderPipelineMainLightShadowmapResolution() const;  // -1 without an asset
  void SetShadow(bool enable);
  void DisableShadows(bool disable);
  void DisablePipelineReceiveShadows(bool disable);

  void SetHDR(bool enable);
  void SetSRPBacther(bool enable);
  void SetOptimizedEnable(bool enable);  // of the bloom

  // Smooth edges: on all cameras, or by a level: 1 two samples for each pixel, 2 four, 3 on all
  // cameras, else none.
  void SetAA(bool enable);
  void SetAA(int aa_level);
  void SetSMAA(bool enable);
  void Smooth(const Ref<engine::CameraSettings>& camera) const;  // one that comes into view later

  // For the rules to fill.
  void SetAddtionalLight(int mode);
  BOOST_DESCRIBE_CLASS(RenderPipeLineManager, (ManagerBase<RenderPipeLineManager>), (), (), ())

 private:
  Ref<engine::PipelineAsset> asset_;
  struct {
    std::optional<bool> mainLightShadows, highRange, batches, optimizedBloom;
    std::optional<int> samples;
  } wanted_;
  int depthUsers_ = 0;  // below 0 when somebody leaves who never came
  std::set<int> grabUsers_;
  bool shadowsDisabled_ = false;
  std::optional<bool> smooth_;  // as long as nobody has asked, cameras keep their own
};

}  // namespace client
