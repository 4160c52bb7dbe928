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
  // True once the shadow map has been fitted to a camera's view.
  bool IsValid() const;
  // Forgets the last fit of the shadow map.
  void Clear();
  BOOST_DESCRIBE_CLASS(KShadowCasterPass, (engine::RenderPass), (), (), ())

 protected:
  using RenderPass::RenderPass;

  // Fits the shadow map to what the camera sees. False when the light casts no shadow there: the
  // last fit stays.
  bool Fit(const engine::FrameData& frame, int light);

  // Makes sure that the shadow map exists in the size of the last fit.
  void ConfigMap(Ref<engine::RenderTexture>& map) const;

  // Draws what casts the light's shadows into the current target. Answers the depth bias used for
  // that.
  engine::Vec4 DrawCasters(const Ref<engine::DrawContext>& context,
                           const Ref<engine::FrameData>& frame, int light,
                           bool byRenderingLayers) const;

  // Hands the shadow map to shaders, with the part of the world that it shows.
  void ShowMap(engine::CommandBuffer& buffer, const Ref<engine::RenderTexture>& map) const;
  static void SetKeywords(engine::CommandBuffer& buffer, const engine::FrameData& frame, int light);
  ShadowReceiverParams ReceiverParams(const engine::FrameData& frame, int light,
                                      bool boxFilter) const;

  engine::ShadowSlice slice_;
  engine::Vec2i mapSize_;
  static constexpr const char* drawName = "Render Direction Shadowmap";
};

}  // namespace client::Vorn::Rendering
