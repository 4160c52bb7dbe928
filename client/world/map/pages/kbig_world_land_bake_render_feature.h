#pragma once
#include <vector>

#include "client/core/object.h"
#include "client/render/features/imanual_update.h"
#include "client/world/map/pages/pause_bake_key.h"
#include "engine/pipeline/render_feature.h"

namespace client::Vorn::Rendering {

class KBigWorldLandBakeParams : public IManualUpdate {
 public:
  void AddLand(const Ref<engine::Renderer>& land);
  void Remove(const Ref<engine::Renderer>& land);
  void Clear() override;  // forgets lands and pauses
  bool ToggleBake();      // whether the next frame was to bake; now it won't

  std::vector<Weak<engine::Renderer>> lands;  // detailed terrains, each once
  bool ConfigEnable = true;                   // the quality level allows the bake
  bool Enable = false;
  bool beginBake = false;  // the next frame bakes
  bool IsBaked = false;    // shaders take the ground from the texture
  Ref<engine::RenderTexture> m_LandRenderTexture;
  std::vector<PauseBakeKey> externalPauseKeys;  // reasons for which nothing is baked
  BOOST_DESCRIBE_CLASS(KBigWorldLandBakeParams, (IManualUpdate),
                       (lands, ConfigEnable, Enable, beginBake, IsBaked, m_LandRenderTexture,
                        externalPauseKeys),
                       (), ())
};

// Draws the land near the camera into a texture as large as the screen, from which shaders take it
// for as long as the camera stands still. It is drawn only when somebody asks.
class KBigWorldLandBakeRenderFeature final : public engine::RenderFeature {
 public:
  static Ref<KBigWorldLandBakeParams> m_Params();

  static void ConfigEnable(bool yes);
  static void Enable(bool yes);  // switches the bake on or off; on, it bakes
  static void Bake();            // bakes anew, while that is enabled
  static void AddPauseBakeKey(PauseBakeKey key);
  static void RemovePauseBakeKey(PauseBakeKey key);  // bakes when the last key goes

  static void AddLand(const Ref<engine::Renderer>& land);
  static void RemoveLand(const Ref<engine::Renderer>& land);
  static void Clear();

  void create(const Ref<engine::PipelineAsset>& asset) override;
  void addPasses(engine::PassList& passes, const Ref<engine::FrameData>& frame) override;
  void dispose() override;

  class KBigWordLandBakeRenderPass;

  BOOST_DESCRIBE_CLASS(KBigWorldLandBakeRenderFeature, (engine::RenderFeature), (), (), ())

 private:
  Ref<engine::RenderPass> pass_;
};

}  // namespace client::Vorn::Rendering
