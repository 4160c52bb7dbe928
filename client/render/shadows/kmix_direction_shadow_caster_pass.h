#pragma once
#include "client/render/shadows/kmix_direction_shadow_params.h"
#include "client/render/shadows/kshadow_caster_pass.h"
#include "engine/graphics/material.h"

namespace client::Vorn::Rendering {

// Draws the world's shadow from the camera made for it: the still scene into a map of its own when it is
// asked to, and moving things in every frame over a copy of that.
class KMixDirectionShadowCasterPass final : public KShadowCasterPass {
 public:
  KMixDirectionShadowCasterPass(engine::DrawEvent event, const Ref<engine::Shader>& copyDepth);

  void SetParams(const Ref<KMixDirectionShadowParams>& params);  // before the rest
  bool Setup(const Ref<engine::FrameData>& frame);
  // The map of the still scene was never drawn or was released since, or the sun has turned.
  bool LacksBaseMap() const;
  void ConfigBaseShadowMap();
  void ConfigMainLightShadowMap();
  void ReleaseBaseShadowMap();
  void ReleaseShadowTexture();

  void execute(const Ref<engine::DrawContext>& context,
               const Ref<engine::FrameData>& frame) override;
  void frameCleanup(const Ref<engine::CommandBuffer>& buffer) override;
  BOOST_DESCRIBE_CLASS(KMixDirectionShadowCasterPass, (KShadowCasterPass), (), (), ())

 private:
  void DrawStill(const Ref<engine::DrawContext>& context, const Ref<engine::FrameData>& frame,
                 int light);
  void DrawMoving(const Ref<engine::DrawContext>& context, const Ref<engine::FrameData>& frame,
                  int light);
  void CopyDepth(const Ref<engine::CommandBuffer>& buffer,
                 const Ref<engine::FrameData>& frame) const;
  void Draw(const Ref<engine::DrawContext>& context, const Ref<engine::FrameData>& frame,
            int light) const;

  Ref<KMixDirectionShadowParams> params_;
  Ref<engine::Material> copyDepth_;
  engine::Vec3 sunlight_;               // its way when the still scene was drawn
  Ref<engine::RenderTexture> baseMap_;  // the still scene
  Ref<engine::RenderTexture> map_;      // everything
};

}  // namespace client::Vorn::Rendering
