#pragma once
#include "client/render/shadows/kmix_direction_shadow_params.h"
#include "client/render/shadows/kshadow_caster_pass.h"
#include "engine/graphics/material.h"

namespace client::Vorn::Rendering {

// Draws the world's shadow from a camera that is made for it. The still scene is drawn into a map
// of its own when somebody asks for it, and moving things in every frame over a copy of that map.
class KMixDirectionShadowCasterPass final : public KShadowCasterPass {
 public:
  KMixDirectionShadowCasterPass(engine::DrawEvent event, const Ref<engine::Shader>& copyDepth);

  // To be called before the other methods, which use these parameters.
  void SetParams(const Ref<KMixDirectionShadowParams>& params);
  bool Setup(const Ref<engine::FrameData>& frame);
  // True when the shadow map of the still scene was never drawn or has been released, or the sun
  // has turned since.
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
  engine::Vec3 sunlight_;               // the sun's direction when the still scene was drawn
  Ref<engine::RenderTexture> baseMap_;  // shadow map of the still scene
  Ref<engine::RenderTexture> map_;      // shadow map of everything
};

}  // namespace client::Vorn::Rendering
