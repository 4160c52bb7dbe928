/*
 * Draws a chosen set of renderers into a texture of their own, after the opaque objects of the
 * frame. Other code fills objectRenders in the shared parameters, and the pass reads that list on
 * each execution. create must come before addPasses, which hands over the pass made there, and
 * dispose lets go of the texture and the pass.
 */
#include "client/world/map/pages/inside_land_base_map_render_feature.h"

#include "client/render/features/krender_featrue_manager.h"
#include "engine/base/record.h"

namespace client::Vorn::Rendering {
namespace {

using engine::CommandBuffer;
using engine::RenderTexture;

}  // namespace

class InsideLandBaseMapRenderFeature::InsideLandBaseMapRenderPass final
    : public engine::RenderPass {
 public:
  InsideLandBaseMapRenderPass()
      : RenderPass("Create InsideLandBaseMap", engine::DrawEvent::AfterOpaques) {}

  void configure(const Ref<CommandBuffer>&, const RenderTexture::Description&) override {
    // The texture is made once and kept over the frames, and execute relies on it as its target.
    if (map_) return;
    map_ = RenderTexture::temporary({1024, 1024}, 8);
    map_->setName("InsideLandBaseMap");
    KRenderFeatrueManager::Instance()->Add(map_);
  }

  void execute(const Ref<engine::DrawContext>& context,
               const Ref<engine::FrameData>& frame) override {
    LUA_METHOD(execute, context, frame);
    // A reference, so the erasing below shortens the shared list itself and not a copy.
    auto& chosen = InsideLandBaseMapRenderFeature::k_Params()->objectRenders;
    std::erase(chosen, none);  // forgets renderers that were destroyed
    // With nothing chosen no commands are sent, so this pass leaves the texture's content alone.
    if (chosen.empty()) return;
    auto buffer = New<CommandBuffer>(name());
    buffer->setTarget(map_);
    for (const Ref<engine::Renderer> renderer : chosen) {
      buffer->draw(renderer, renderer->sharedMaterial());
    }
    context->execute(buffer);
  }

  void Clear() { KRenderFeatrueManager::LetGo(map_); }
  BOOST_DESCRIBE_CLASS(InsideLandBaseMapRenderPass, (engine::RenderPass), (), (), ())

 private:
  Ref<RenderTexture> map_;
};

REGISTER_TYPE(InsideLandBaseMapRenderFeature);

Ref<InsideLandBaseMapParams> InsideLandBaseMapRenderFeature::k_Params() {
  LUA_STATIC_GET(InsideLandBaseMapRenderFeature, k_Params);
  return IManualUpdate::Only<InsideLandBaseMapParams>();
}

void InsideLandBaseMapRenderFeature::create(const Ref<engine::PipelineAsset>& asset) {
  LUA_METHOD(create, asset);
  pass_ = New<InsideLandBaseMapRenderPass>();
}

void InsideLandBaseMapRenderFeature::addPasses(engine::PassList& passes,
                                               const Ref<engine::FrameData>& frame) {
  LUA_METHOD(addPasses, passes, frame);
  passes.push_back(pass_);
}

void InsideLandBaseMapRenderFeature::dispose() {
  // pass_ is held as a plain render pass, which has no Clear of this kind, hence the cast.
  if (auto pass = refCast<InsideLandBaseMapRenderPass>(pass_)) pass->Clear();
  pass_ = none;
}

}  // namespace client::Vorn::Rendering
