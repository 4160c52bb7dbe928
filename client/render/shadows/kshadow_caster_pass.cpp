/*
 * Gives derived passes the steps for drawing a directional light's shadow map and handing it to
 * shaders. Fit comes first: it stores the slice and the map's size, from which ConfigMap,
 * DrawCasters, ShowMap and ReceiverParams work. The maps themselves belong to the derived pass's
 * fields and are handed in, so one fit can serve several maps.
 */
#include "client/render/shadows/kshadow_caster_pass.h"

#include "client/render/features/krender_featrue_manager.h"
#include "engine/base/log.h"
#include "engine/device/device.h"

namespace client::Vorn::Rendering {

using engine::CommandBuffer;
using engine::DrawContext;
using engine::FrameData;
using engine::Light;
using engine::Mat4;
using engine::RenderTexture;
using engine::Vec2i;
using engine::Vec4;

namespace {

constexpr int matrixCount = 5;  // matrices read by shaders: four cascades, and beyond

// A matrix that puts no point into the shadow map.
Mat4 Nowhere() {
  Mat4 matrix;
  matrix.at(2, 2) = engine::device().features.usesReversedZBuffer ? 1 : 0;
  return matrix;
}

// Soft shadows need the consent of both the frame's settings and the light.
bool IsSoft(const FrameData& frame, int light) {
  return frame.shadows.soft && frame.lights.at(light)->shadows == Light::Shadows::Soft;
}

}  // namespace

bool KShadowCasterPass::IsValid() const {
  LUA_METHOD(IsValid);
  return mapSize_ != Vec2i();
}

// Only the fit is dropped. IsValid is false from here until Fit succeeds again; maps that exist
// aren't touched.
void KShadowCasterPass::Clear() {
  LUA_METHOD(Clear);
  slice_ = {};
  mapSize_ = {};
}

// A negative index means that the frame has no main light. The members are written only after the
// last test that can fail, so slice and size always belong to the same fit.
bool KShadowCasterPass::Fit(const FrameData& frame, int light) {
  if (!frame.shadows.mainLight || light < 0) return false;
  Ref<Light> source = frame.lights.at(light);
  if (source->shadows == Light::Shadows::None) return false;
  // Another kind of light is only reported; the fit goes on as if it were directional.
  if (source->kind != Light::Kind::Directional) {
    engine::Log::warning("Only directional lights are supported as main light.");
  }
  Vec2i size{frame.shadows.width, frame.shadows.height};
  // The whole map is one tile, since a single slice is drawn whatever number of cascades the frame
  // has.
  auto slice =
      engine::fitDirectional(frame, light, engine::largestTile(size, 1), source->shadowNearPlane);
  if (!slice) return false;
  slice_ = *slice;
  mapSize_ = size;
  return true;
}

void KShadowCasterPass::ConfigMap(Ref<RenderTexture>& map) const {
  // A map of another size can't be used again. The next test counts on LetGo to leave `map` empty,
  // or no new one would be made.
  if (map && Vec2i{map->width, map->height} != mapSize_) KRenderFeatrueManager::LetGo(map);
  if (map) return;
  map = engine::temporaryShadowMap(mapSize_);
  KRenderFeatrueManager::Instance()->Add(map);
}

Vec4 KShadowCasterPass::DrawCasters(const Ref<DrawContext>& context, const Ref<FrameData>& frame,
                                    int light, bool byRenderingLayers) const {
  auto buffer = New<CommandBuffer>(drawName);
  buffer->beginScope(drawName);
  Vec4 bias = engine::casterBias(*frame, light, slice_.projection, slice_.resolution);
  // The bias has to be set before the slice is drawn, because the casters are drawn with it.
  engine::setCasterConstants(*buffer, *frame->lights.at(light), bias);
  engine::drawSlice(context, buffer, frame, slice_, light, byRenderingLayers);
  buffer->endScope(drawName);
  context->execute(buffer);
  return bias;
}

void KShadowCasterPass::ShowMap(CommandBuffer& buffer, const Ref<RenderTexture>& map) const {
  // Only the first matrix leads into the map. The other four are filled as well, so that a shader
  // which picks a later cascade finds no shadow instead of stale values.
  std::vector<Mat4> matrices(matrixCount, Nowhere());
  matrices.front() = slice_.worldToMap;
  buffer.setGlobal("_MainLightShadowmapTexture", map);
  buffer.setGlobal("_MainLightWorldToShadow", matrices);
}

void KShadowCasterPass::SetKeywords(CommandBuffer& buffer, const FrameData& frame, int light) {
  buffer.setKeyword("_MAIN_LIGHT_SHADOWS", true);
  // Keywords are also set to false, so that none stays on from an earlier draw.
  buffer.setKeyword("_MAIN_LIGHT_SHADOWS_CASCADE", frame.shadows.cascades > 1);
  buffer.setKeyword("_SHADOWS_SOFT", IsSoft(frame, light));
}

ShadowReceiverParams KShadowCasterPass::ReceiverParams(const FrameData& frame, int light,
                                                       bool boxFilter) const {
  auto width = static_cast<float>(mapSize_.x), height = static_cast<float>(mapSize_.y);
  // Half a texel in each direction: a map of 2048 by 1024 gives x = 0.000244 and y = 0.000488. The
  // last four vectors are the offsets to the corners of a texel. The size must not be zero here,
  // so a fit has to come first.
  float x = 0.5f / width, y = 0.5f / height;
  return {{1 / width, 1 / height, width, height},
          {frame.lights.at(light)->shadowStrength, IsSoft(frame, light) ? 1.f : 0.f, 0, 0},
          boxFilter,
          {-x, -y, 0, 0},
          {x, -y, 0, 0},
          {-x, y, 0, 0},
          {x, y, 0, 0}};
}

}  // namespace client::Vorn::Rendering
