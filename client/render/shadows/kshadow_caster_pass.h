#pragma once
#include "client/core/object.h"
#include "client/render/shadows/shadow_receiver_params.h"
#include "engine/pipeline/render_pass.h"
#include "engine/pipeline/shadows.h"

namespace client::Vorn::Rendering {

// Base of the passes that draw the main light's shadow into maps which they keep over frames.
// KRenderFeatrueManager owns the maps and may release them at any time.
class KShadowCasterPass : public engine::RenderPass {
 public:
  // Whether a fit has succeeded yet.
  bool IsValid() const;
  // Forgets the last fit.
  void Clear();
  BOOST_DESCRIBE_CLASS(KShadowCasterPass, (engine::RenderPass), (), (), ())

 protected:
  using RenderPass::RenderPass;

  // Fits the map to what the camera sees. False when the light casts no shadow there: the last fit stays.
  bool Fit(const engine::FrameData& frame, int light);

  // Makes sure that the map is there, as large as the last fit wants it.
  void ConfigMap(Ref<engine::RenderTexture>& map) const;

  // Draws the light's casters into the current target. The answer is their bias.
  engine::Vec4 DrawCasters(const Ref<engine::DrawContext>& context,
                           const Ref<engine::FrameData>& frame, int light,
                           bool byRenderingLayers) const;

  // Hands the map out to shaders, with the place that it shows.
  void ShowMap(engine::CommandBuffer& buffer, const Ref<engine::RenderTexture>& map) const;
  static void SetKeywords(engine::CommandBuffer& buffer, const engine::FrameData& frame, int light);
  ShadowReceiverParams ReceiverParams(const engine::FrameData& frame, int light,
                                      bool boxFilter) const;

  engine::ShadowSlice slice_;
  engine::Vec2i mapSize_;
  static constexpr const char* drawName = "Render Direction Shadowmap";
};

}  // namespace client::Vorn::Rendering
