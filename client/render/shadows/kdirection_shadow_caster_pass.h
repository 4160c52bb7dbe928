#pragma once
#include "client/render/shadows/kshadow_caster_pass.h"

namespace client::Vorn::Rendering {

// Draws the main light's shadow on that part of a plane which the camera sees.
class KDirectionShadowCasterPass final : public KShadowCasterPass {
 public:
  KDirectionShadowCasterPass(engine::DrawEvent event, const engine::Plane& plane,
                             const engine::Vec3& offset);

  bool Setup(const Ref<engine::FrameData>& frame);
  // With `keep` the last shadow map is shown again, if it still exists, instead of a new one being
  // drawn.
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
  const engine::Vec3 offset_;  // room in the map around what the camera sees
  bool keep_ = false;
  Ref<engine::RenderTexture> map_;
};

}  // namespace client::Vorn::Rendering
