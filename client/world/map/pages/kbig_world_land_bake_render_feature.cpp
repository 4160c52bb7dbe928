/*
 * Bakes the listed lands into a texture of the camera's size and switches on a shader keyword so
 * that shaders take the ground from it. The static calls draw nothing: they change the shared
 * parameters and at most ask for a bake. The pass is added for a fitting camera, and its execute
 * reads the parameters and decides whether to switch off, draw anew or leave the texture as it is.
 * The global keyword and IsBaked change together, whichever path is taken.
 */
#include "client/world/map/pages/kbig_world_land_bake_render_feature.h"

#include <algorithm>

#include "client/render/features/enum_feature_mask.h"
#include "client/render/features/krender_featrue_manager.h"
#include "client/render/shadows/kmix_direction_shadow_feature_render.h"
#include "client/world/map/pages/map_vt_terrain_manager.h"
#include "engine/base/log.h"
#include "engine/base/record.h"

namespace client::Vorn::Rendering {
namespace {

using engine::CameraSettings;
using engine::CommandBuffer;
using engine::DrawContext;
using engine::FrameData;
using engine::RenderTexture;

constexpr const char* landKeyword = "_ENABLE_SCREENSPACE_LAND";
constexpr size_t maxLands = 5;  // most lands that can be in view

KBigWorldLandBakeParams& Params() { return *KBigWorldLandBakeRenderFeature::m_Params(); }

// Sets the keyword directly instead of through a command buffer, so it also works when no pass
// will run again.
void SwitchOff() {
  engine::shaderGlobals().setKeyword(landKeyword, false);
  Params().IsBaked = false;
}

}  // namespace

class KBigWorldLandBakeRenderFeature::KBigWordLandBakeRenderPass final : public engine::RenderPass {
 public:
  KBigWordLandBakeRenderPass() : RenderPass("BigWorldland Bake", engine::DrawEvent::AfterShadows) {}

  // Keeps the texture while the camera's size is the same. When a camera goes from 1920x1080 to
  // 1280x720, the old texture is let go and a new one is made, which holds no land yet. The flag
  // tells execute so.
  void configure(const Ref<CommandBuffer>&, const RenderTexture::Description& camera) override {
    Ref<RenderTexture>& texture = Params().m_LandRenderTexture;
    if (texture && engine::Vec2i{texture->width, texture->height} == camera.size) return;
    KRenderFeatrueManager::LetGo(texture);  // the picture has another size by now
    texture = RenderTexture::temporary(camera.size, camera.depthBits, camera.format, camera.samples,
                                       camera.filter);
    texture->setName("BigWorldLand");
    KRenderFeatrueManager::Instance()->Add(texture);
    isNewTexture_ = true;
  }

  void execute(const Ref<DrawContext>& context, const Ref<FrameData>& frame) override {
    LUA_METHOD(execute, context, frame);
    KBigWorldLandBakeParams& land = Params();
    // Has to come before the checks below: destroyed lands would still count in the tests for an
    // empty list, and Bake uses each entry without testing it.
    std::erase(land.lands, none);  // forgets lands that were destroyed
    if (MustSwitchOff()) {
      // Only the first frame after a bake sends the command; later frames find IsBaked false and
      // return. ToggleBake isn't reached here, so a request made meanwhile stays until the reason
      // to switch off is gone.
      if (!std::exchange(land.IsBaked, false)) return;
      auto buffer = New<CommandBuffer>(name());
      buffer->setKeyword(landKeyword, false);
      context->execute(buffer);
      return;
    }
    // Taken in a statement of its own, because a new texture would cut the condition below short
    // and leave the request standing, and the next frame would bake a second time. The request is
    // used up even if there is no land or a pause holds.
    bool asked = land.ToggleBake();
    bool bakes = std::exchange(isNewTexture_, false) || asked;
    if (bakes && !land.lands.empty() && land.externalPauseKeys.empty()) Bake(context, *frame);
  }
  BOOST_DESCRIBE_CLASS(KBigWordLandBakeRenderPass, (engine::RenderPass), (), (), ())

 private:
  bool MustSwitchOff() const {
    const KBigWorldLandBakeParams& land = Params();
    return KMixDirectionShadowFeatureRender::K_Params()->VailidDynamicPass() ||
           (!land.Enable && !isNewTexture_) ||
           (land.IsBaked && (!land.externalPauseKeys.empty() || land.lands.empty()));
  }

  // Records everything in one buffer: the target, the lands seen through this frame's camera, then
  // the switch to the picture.
  void Bake(const Ref<DrawContext>& context, const FrameData& frame) {
    KBigWorldLandBakeParams& land = Params();
    // From high up there may be more lands, whose pages are about to take their places.
    if (land.lands.size() > maxLands && !MapVTTerrainManager::Instance()->CheckValidateDirect())
      engine::Log::error("地块数量超过上线 (more pieces of land than can be drawn at once)");
    auto buffer = New<CommandBuffer>(name());
    buffer->setTarget(land.m_LandRenderTexture);
    buffer->clearTarget(true, true, engine::Color::black);
    buffer->setMatrices(frame.view, frame.projection);
    buffer->setKeyword(landKeyword, false);  // the lands themselves are drawn in full
    for (const Ref<engine::Renderer> renderer : land.lands) {
      buffer->draw(renderer, renderer->sharedMaterial());
    }
    // The texture is bound before the keyword goes on, so that draws which follow the keyword find
    // this picture.
    buffer->setGlobal("_BigWorldLandRenderTexture", Ref<engine::Texture>(land.m_LandRenderTexture));
    buffer->setKeyword(landKeyword, true);
    context->execute(buffer);
    land.IsBaked = true;
  }

  // True at first and after configure has made a texture; execute resets it when it decides about
  // a bake.
  bool isNewTexture_ = true;
};

REGISTER_TYPE(KBigWorldLandBakeRenderFeature);

// Parameters of the bake

void KBigWorldLandBakeParams::AddLand(const Ref<engine::Renderer>& land) {
  LUA_METHOD(AddLand, land);
  // Keeps each land in the list once. Adding A to [A, B] gives [B, A].
  Remove(land);
  lands.push_back(land);
}

void KBigWorldLandBakeParams::Remove(const Ref<engine::Renderer>& land) {
  LUA_METHOD(Remove, land);
  std::erase(lands, land);
}

void KBigWorldLandBakeParams::Clear() {
  LUA_METHOD(Clear);
  lands.clear();
  externalPauseKeys.clear();
}

bool KBigWorldLandBakeParams::ToggleBake() {
  LUA_METHOD(ToggleBake);
  // Reads and clears the request in one step, so one request leads to one bake at most.
  return std::exchange(beginBake, false);
}

// Feature that bakes the land

Ref<KBigWorldLandBakeParams> KBigWorldLandBakeRenderFeature::m_Params() {
  LUA_STATIC_GET(KBigWorldLandBakeRenderFeature, m_Params);
  return IManualUpdate::Only<KBigWorldLandBakeParams>();
}

void KBigWorldLandBakeRenderFeature::ConfigEnable(bool yes) {
  LUA_STATIC(KBigWorldLandBakeRenderFeature, ConfigEnable, yes);
  m_Params()->ConfigEnable = yes;
  // The pass is no longer added after this, so it couldn't clear the keyword itself.
  if (!yes) SwitchOff();
}

void KBigWorldLandBakeRenderFeature::Enable(bool yes) {
  LUA_STATIC(KBigWorldLandBakeRenderFeature, Enable, yes);
  // Switching off also drops a request that still waits.
  m_Params()->Enable = m_Params()->beginBake = yes;
  if (!yes) SwitchOff();
}

void KBigWorldLandBakeRenderFeature::Bake() {
  LUA_STATIC(KBigWorldLandBakeRenderFeature, Bake);
  // A request made while this is off is dropped. Nothing is lost, since Enable makes one of its
  // own.
  if (m_Params()->Enable) m_Params()->beginBake = true;
}

void KBigWorldLandBakeRenderFeature::AddPauseBakeKey(PauseBakeKey key) {
  LUA_STATIC(KBigWorldLandBakeRenderFeature, AddPauseBakeKey, key);
  std::vector<PauseBakeKey>& keys = m_Params()->externalPauseKeys;
  // Keys aren't counted: one that was added twice is gone after a single RemovePauseBakeKey.
  if (std::ranges::find(keys, key) == keys.end()) keys.push_back(key);
}

void KBigWorldLandBakeRenderFeature::RemovePauseBakeKey(PauseBakeKey key) {
  LUA_STATIC(KBigWorldLandBakeRenderFeature, RemovePauseBakeKey, key);
  std::vector<PauseBakeKey>& keys = m_Params()->externalPauseKeys;
  // With keys A and B, removing A does nothing more, and removing B asks for a bake. Removing a
  // key that isn't held asks for nothing.
  if (std::erase(keys, key) > 0 && keys.empty()) Bake();
}

// The baked picture shows neither a land that comes late, nor what takes the place of one
// that has gone.
void KBigWorldLandBakeRenderFeature::AddLand(const Ref<engine::Renderer>& land) {
  LUA_STATIC(KBigWorldLandBakeRenderFeature, AddLand, land);
  m_Params()->AddLand(land);
  Bake();
}

void KBigWorldLandBakeRenderFeature::RemoveLand(const Ref<engine::Renderer>& land) {
  LUA_STATIC(KBigWorldLandBakeRenderFeature, RemoveLand, land);
  // If this was the last land, the pass finds the list empty and switches the picture off instead
  // of drawing an empty one.
  m_Params()->Remove(land);
  Bake();
}

void KBigWorldLandBakeRenderFeature::Clear() {
  LUA_STATIC(KBigWorldLandBakeRenderFeature, Clear);
  m_Params()->Clear();
  SwitchOff();  // the next place's camera may not run the pass
}

void KBigWorldLandBakeRenderFeature::create(const Ref<engine::PipelineAsset>& asset) {
  LUA_METHOD(create, asset);
  pass_ = New<KBigWordLandBakeRenderPass>();
}

void KBigWorldLandBakeRenderFeature::addPasses(engine::PassList& passes,
                                               const Ref<FrameData>& frame) {
  LUA_METHOD(addPasses, passes, frame);
  const CameraSettings& camera = *frame->settings;
  // The texture follows the size of the camera that runs the pass, so cameras of several sizes
  // would keep replacing it.
  if (!m_Params()->ConfigEnable || camera.kind != CameraSettings::Kind::Base) return;
  if (frame->camera->target) return;  // such cameras picture other places
  if (camera.features & EnumFeatureMask::BigWorldLandBake) passes.push_back(pass_);
}

void KBigWorldLandBakeRenderFeature::dispose() {
  pass_ = none;
  // Shaders have to stop reading the texture before it is let go.
  SwitchOff();
  KRenderFeatrueManager::LetGo(m_Params()->m_LandRenderTexture);
}

}  // namespace client::Vorn::Rendering
