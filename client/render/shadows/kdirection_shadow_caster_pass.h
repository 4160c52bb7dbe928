#pragma once
#include "client/render/shadows/kshadow_caster_pass.h"

namespace client::Vorn::Rendering {

// Draws the main light's shadow on the part of a plane that the camera sees.
class KDirectionShadowCasterPass final : public KShadowCasterPass {
 public:
  KDirectionShadowCasterPass(engine::DrawEvent event, const engine::Plane& plane,
                             const engine::Vec3& offset);

  bool Setup(const Ref<engine::FrameData>& frame);
  // Shows the last map again, when it is still there, and draws none.
  void Keep(bool keep);
  void ReleaseShadowTexture();

  void configure(const Ref<engine::CommandBuffer>& buffer,
                 const engine::RenderTexture::Description& camera) override;
  void execute(const Ref<engine::DrawContext>& context,
               const Ref<engine::FrameData>& frame) override;
  BOOST_DESCRIBE_CLASS(KDirectionShadowCasterPass, (KShadowCasterPass), (), (), ())

 private:
  void __Configure();
  void CaculateViewAndProjection(const Ref<engine::FrameData>& frame);

  const engine::Plane plane_;
  const engine::Vec3 offset_;  // room around what is seen
  bool keep_ = false;
  Ref<engine::RenderTexture> map_;
};

}  // namespace client::Vorn::Rendering
