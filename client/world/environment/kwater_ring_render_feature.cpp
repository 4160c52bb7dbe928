/*
 * Adds a pass that draws the layers of the rings into a texture of its own. create builds the pass
 * from the settings, and addPasses hands that same pass to the base cameras that have water
 * switched on. In the pass, configure takes the texture as target, execute draws into it and
 * frameCleanup gives it back.
 */
#include "client/world/environment/kwater_ring_render_feature.h"

#include "client/render/features/enum_feature_mask.h"
#include "engine/base/record.h"

namespace client::Vorn::Rendering {
namespace {

using engine::CameraSettings;
using engine::CommandBuffer;

constexpr const char* map = "_WaveRingMap";
constexpr engine::Color stillWater{0.5f, 0.5f, 1, 0};

}  // namespace

class KWaterRingRenderFeature::KWaterRingRenderPass final : public engine::RenderPass {
 public:
  // The layer mask is copied here, so a later change of m_Settings shows only after create has
  // made a new pass.
  explicit KWaterRingRenderPass(const KWaterRingRenderFeature::Settings& settings)
      : RenderPass("Draw Watering", settings.renderPassEvent), layers_(settings.LayerMask) {}

  void configure(const Ref<CommandBuffer>& buffer,
                 const engine::RenderTexture::Description& camera) override {
    buffer->takeTarget(map, camera);
    drawInto(map, stillWater);
  }

  void execute(const Ref<engine::DrawContext>& context,
               const Ref<engine::FrameData>& frame) override {
    LUA_METHOD(execute, context, frame);
    auto buffer = New<CommandBuffer>(name());
    buffer->setMatrices(frame->view, frame->projection);
    // Runs before the draw below, or the rings would be drawn with whatever matrices were set
    // last.
    context->execute(buffer);
    engine::DrawFilter rings;
    rings.layers = layers_;
    context->draw(frame, rings);
  }

  void frameCleanup(const Ref<CommandBuffer>& buffer) override { buffer->releaseTarget(map); }
  BOOST_DESCRIBE_CLASS(KWaterRingRenderPass, (engine::RenderPass), (), (), ())

 private:
  const int layers_;
};

REGISTER_TYPE(KWaterRingRenderFeature);

void KWaterRingRenderFeature::create(const Ref<engine::PipelineAsset>& asset) {
  LUA_METHOD(create, asset);
  pass_ = New<KWaterRingRenderPass>(m_Settings);
}

void KWaterRingRenderFeature::addPasses(engine::PassList& passes,
                                        const Ref<engine::FrameData>& frame) {
  LUA_METHOD(addPasses, passes, frame);
  const CameraSettings& camera = *frame->settings;
  bool wanted = camera.features & EnumFeatureMask::WaterActive;
  if (wanted && camera.kind == CameraSettings::Kind::Base) passes.push_back(pass_);
}

}  // namespace client::Vorn::Rendering
