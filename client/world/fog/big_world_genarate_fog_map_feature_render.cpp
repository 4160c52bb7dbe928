/*
 * Draws the fog's mesh into a picture a quarter as wide and high as the camera's, and turns a
 * shader keyword on from that draw until the picture is given back. create builds the pass from
 * the settings, and addPasses adds it to a frame only if the camera and the shared
 * KBigWorldFogParams allow it. In the pass, configure takes the target that execute draws into and
 * frameCleanup releases.
 */
#include "client/world/fog/big_world_genarate_fog_map_feature_render.h"

#include "client/render/shadows/kmix_direction_shadow_feature_render.h"
#include "engine/base/record.h"

namespace client::Vorn::Rendering {
namespace {

using engine::CameraSettings;
using engine::CommandBuffer;

constexpr const char* map = "_FogMapTexture";
constexpr const char* keyword = "_DECAl_ON";

}  // namespace

class BigWorldGenarateFogMapFeatureRender::FogMapPass final : public engine::RenderPass {
 public:
  explicit FogMapPass(const BigWorldGenarateFogMapFeatureRender::Settins& settings)
      : RenderPass("Create FogMap", settings.PassEvent), material_(settings.fogMaterial) {}

  void configure(const Ref<CommandBuffer>& buffer,
                 const engine::RenderTexture::Description& camera) override {
    // Shifting by 2 divides by four and drops the rest, so 1920 by 1080 gives 480 by 270.
    buffer->takeTarget(map, {{camera.size.x >> 2, camera.size.y >> 2}});
    drawInto(map);
  }
  void execute(const Ref<engine::DrawContext>& context,
               const Ref<engine::FrameData>& frame) override {
    LUA_METHOD(execute, context, frame);
    // Looked up again because fogRender is weak and the mesh may have gone since addPasses saw it.
    // The keyword then stays as it is.
    Ref<engine::MeshRenderer> fog = BigWorldGenarateFogMapFeatureRender::K_Params()->fogRender;
    if (!material_ || !fog) return;
    auto buffer = New<CommandBuffer>(name());
    buffer->draw(fog, material_);
    // Recorded behind the draw in the same buffer, so the keyword is on only once the picture
    // holds the fog.
    buffer->setKeyword(keyword, true);
    context->execute(buffer);
  }
  void frameCleanup(const Ref<CommandBuffer>& buffer) override {
    buffer->releaseTarget(map);
    buffer->setKeyword(keyword, false);
  }
  BOOST_DESCRIBE_CLASS(FogMapPass, (engine::RenderPass), (), (), ())

 private:
  const Ref<engine::Material> material_;
};

REGISTER_TYPE(BigWorldGenarateFogMapFeatureRender);
LUA_EXPOSE(BigWorldGenarateFogMapFeatureRender::FogMapPass);

void KBigWorldFogParams::Clear() {
  LUA_METHOD(Clear);
  fogRender = none;
  enable = false;
}

Ref<KBigWorldFogParams> BigWorldGenarateFogMapFeatureRender::K_Params() {
  LUA_STATIC_GET(BigWorldGenarateFogMapFeatureRender, K_Params);
  return IManualUpdate::Only<KBigWorldFogParams>();
}

void BigWorldGenarateFogMapFeatureRender::create(const Ref<engine::PipelineAsset>& asset) {
  LUA_METHOD(create, asset);
  // The pass keeps the material it gets here; another one in m_Settins counts only after the next
  // create.
  pass_ = New<FogMapPass>(m_Settins);
}

void BigWorldGenarateFogMapFeatureRender::addPasses(engine::PassList& passes,
                                                    const Ref<engine::FrameData>& frame) {
  LUA_METHOD(addPasses, passes, frame);
  const CameraSettings& camera = *frame->settings;
  bool isWorlds = KMixDirectionShadowFeatureRender::K_Params()->useScreenSpaceShadow &&
                  camera.externalShadow && !camera.shadowProxy &&
                  camera.kind == CameraSettings::Kind::Base;
  if (isWorlds && K_Params()->enable && K_Params()->fogRender) passes.push_back(pass_);
}

}  // namespace client::Vorn::Rendering
