/*
 * Draws the main light's shadow map for the ground that the camera sees, or shows the last map
 * again. Setup makes a first fit and Keep decides whether the old map is used; both have to run
 * before configure and execute. In a drawing frame configure prepares the map, and execute refits
 * slice_ to the plane, draws the casters and publishes the map with its receiver values. In a kept
 * frame the map's content is left alone.
 */
#include "client/render/shadows/kdirection_shadow_caster_pass.h"

#include <algorithm>

#include "client/render/features/krender_featrue_manager.h"
#include "engine/device/device.h"

namespace client::Vorn::Rendering {

using engine::Box;
using engine::CommandBuffer;
using engine::Mat4;
using engine::Vec3;

namespace {

constexpr float leastDepth = 10;  // least depth of the shadow map along the light

}  // namespace

KDirectionShadowCasterPass::KDirectionShadowCasterPass(engine::DrawEvent event,
                                                       const engine::Plane& plane,
                                                       const Vec3& offset)
    : KShadowCasterPass(drawName, event), plane_(plane), offset_(offset) {}

bool KDirectionShadowCasterPass::Setup(const Ref<engine::FrameData>& frame) {
  LUA_METHOD(Setup, frame);
  return Fit(*frame, frame->mainLight);
}

void KDirectionShadowCasterPass::Keep(bool keep) {
  LUA_METHOD(Keep, keep);
  // Without a map there is nothing to show again, so one is drawn even when keep is true.
  keep_ = keep && map_;
}

void KDirectionShadowCasterPass::ReleaseShadowTexture() {
  LUA_METHOD(ReleaseShadowTexture);
  KRenderFeatrueManager::LetGo(map_);
}

void KDirectionShadowCasterPass::configure(const Ref<CommandBuffer>& buffer,
                                           const engine::RenderTexture::Description& camera) {
  LUA_METHOD(configure, buffer, camera);
  if (!keep_) __Configure();
}

void KDirectionShadowCasterPass::__Configure() {
  LUA_METHOD(__Configure);
  ConfigMap(map_);
  drawInto(map_, engine::Color::black);
}

void KDirectionShadowCasterPass::execute(const Ref<engine::DrawContext>& context,
                                         const Ref<engine::FrameData>& frame) {
  LUA_METHOD(execute, context, frame);
  if (keep_) {
    auto buffer = New<CommandBuffer>("Keep Shadow");
    // Only the texture and the keyword are set here; the receiver values are expected to be still
    // those pushed when this map was drawn.
    buffer->setGlobal("_MainLightShadowmapTexture", map_);
    buffer->setKeyword("_MAIN_LIGHT_SHADOWS", true);
    context->execute(buffer);
    return;
  }
  CaculateViewAndProjection(frame);
  DrawCasters(context, frame, frame->mainLight, false);
  auto buffer = New<CommandBuffer>(name());
  SetKeywords(*buffer, *frame, frame->mainLight);
  ShowMap(*buffer, map_);
  bool boxFilter = engine::device().platform != engine::Platform::Desktop;
  ReceiverParams(*frame, frame->mainLight, boxFilter).Push(*buffer, frame->shadows.soft);
  context->execute(buffer);
}

// Fits the shadow map around the visible part of the plane, as the light sees it. For a camera that
// looks past the plane, the fit to its shadow distance stays.
void KDirectionShadowCasterPass::CaculateViewAndProjection(const Ref<engine::FrameData>& frame) {
  LUA_METHOD(CaculateViewAndProjection, frame);
  std::array<Vec3, 4> corners;
  Vec3 center;
  for (int i = 0; i < 4; ++i) {
    engine::Ray ray = frame->camera->viewportRay({i / 2 == 0 ? 0.f : 1.f, i % 2 == 0 ? 0.f : 1.f});
    std::optional<float> distance = engine::hit(ray, plane_);
    // One corner ray that misses is enough to give up. slice_ is written only at the end, so the
    // earlier fit is still whole.
    if (!distance) return;
    corners[i] = ray.at(*distance);
    center += corners[i] / 4;
  }
  engine::Quat turn = frame->lights.at(frame->mainLight)->transform()->rotation();
  Mat4 fromLight = engine::moveTurnScale(center, turn, Vec3::one), toLight = inverse(fromLight);
  Box seen;  // the corners as the light sees them, and the centre between them
  for (const Vec3& corner : corners) seen.grow(engine::transformPoint(toLight, corner));
  // The offset is added once to the full size, so half of it lies on each side: extents of 4, 3,
  // 0.5 and offsets of 0.1 give 8.1, 6.1, 1.1.
  Vec3 size = seen.extents * 2 + Vec3{offset_.y, offset_.x, offset_.z};

  float half = std::max(size.x, size.y) / 2;
  // With a size.z of 1.1 the eye stands 9.45 before the centre and the map is 10 deep, so it ends
  // 0.55 behind the centre, at the edge of the box. The spare depth thus lies on the light's side,
  // where casters can stand above the ground.
  float back = std::max(leastDepth - size.z / 2, size.z / 2);
  Vec3 eye = engine::transformPoint(fromLight, seen.center - Vec3::forward * back);
  slice_.reach = {engine::transformPoint(fromLight, seen.center),
                  engine::length(Vec3{half, half, size.z / 2})};
  slice_.view = engine::view(eye, turn);
  slice_.projection =
      engine::orthographic(-half, half, -half, half, 0, std::max(leastDepth, size.z));
  slice_.worldToMap = engine::worldToShadowMap(slice_.projection, slice_.view);
}

}  // namespace client::Vorn::Rendering
