#pragma once
#include "client/render/features/kcolor_grading_lut_feature.h"
#include "engine/graphics/material.h"
#include "engine/pipeline/render_pass.h"

namespace client::Vorn::Rendering {

// Keeps its colour texture over frames and hands it to the camera. While there is no texture, the
// pipeline's own colour grading stays.
class KColorGradingLutPass final : public engine::RenderPass {
 public:
  static constexpr const char* k_ProfilerTag = "Color Grading LUT";

  explicit KColorGradingLutPass(const KColorGradingLutFeature::Settings& settings);
  void Cleanup();  // releases the colour texture

  void execute(const Ref<engine::DrawContext>& context,
               const Ref<engine::FrameData>& frame) override;

  bool _NeedReCalculate = false;  // draw the colour texture anew; set for each camera
  BOOST_DESCRIBE_CLASS(KColorGradingLutPass, (engine::RenderPass), (_NeedReCalculate), (), ())

 private:
  void Bake(const Ref<engine::DrawContext>& context, const Ref<engine::FrameData>& frame);

  std::string targetName_;
  Ref<engine::Material> lutBuilderLdr_, lutBuilderHdr_;
  engine::RenderTexture::Format hdrLutFormat_;
  Ref<engine::RenderTexture> colorLutTarget_;
  bool highRange_ = false;  // the colour texture is for high-range colours
};

}  // namespace client::Vorn::Rendering
