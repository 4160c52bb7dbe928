/*
 * Holds the shared steps for drawing shadow maps. A caller picks a tile size, fits a slice to a
 * directional light, derives the bias from the slice's projection and sets the constants, after
 * which drawSlice draws the casters. The slice's worldToMap matrix then lets shaders find a place
 * in the finished map.
 */
#include "engine/pipeline/shadows.h"

#include <algorithm>

#include "engine/device/device.h"

namespace engine {

int largestTile(const Vec2i& map, int tiles) {
  // Halves the size until enough tiles fit. For 4 tiles in a map of 2048 by 1024, a size of 1024
  // gives 2 tiles and 512 gives 8, so the result is 512. It stops at 1 even if the tiles don't
  // fit.
  int size = std::min(map.x, map.y);
  while (size > 1 && (map.x / size) * (map.y / size) < tiles) size /= 2;
  return size;
}

Mat4 worldToShadowMap(const Mat4& projection, const Mat4& view) {
  Mat4 result = projection * view;
  bool reversed = device().features.usesReversedZBuffer;
  for (int column = 0; column < 4; ++column) {
    // The depth must be flipped before it is moved to 0..1 below.
    if (reversed) result.at(2, column) *= -1;
    for (int row = 0; row < 3; ++row) {
      // Adding the row of w and halving turns -1..1 into 0..1. That row itself stays unchanged, as
      // the other three are computed from it.
      result.at(row, column) = (result.at(row, column) + result.at(3, column)) / 2;
    }
  }
  return result;
}

std::optional<ShadowSlice> fitDirectional(const FrameData& frame, int light, int resolution,
                                          float nearPlane) {
  Ref<Light> source = frame.lights.at(light);
  if (!source || source->kind != Light::Kind::Directional) return std::nullopt;
  ShadowSlice slice;
  slice.reach = frame.shadowReach();
  // Written this way round so that a radius that is not a number is turned away, too.
  if (!(slice.reach.radius > 0)) return std::nullopt;
  float radius = slice.reach.radius;
  Quat turn = source->transform()->rotation();
  // The view starts just far enough behind the sphere that the near plane touches it. With a
  // radius of 10 and a near plane of 0.2 it stands 10.2 from the centre, and the depth runs from
  // 0.2 to 20.2.
  slice.view = view(slice.reach.center - turn * Vec3::forward * (radius + nearPlane), turn);
  slice.projection =
      orthographic(-radius, radius, -radius, radius, nearPlane, nearPlane + 2 * radius);
  slice.worldToMap = worldToShadowMap(slice.projection, slice.view);
  slice.resolution = resolution;
  return slice;
}

Vec4 casterBias(const FrameData& frame, int light, const Mat4& projection, int resolution) {
  Ref<Light> source = frame.lights.at(light);
  if (!source || source->kind != Light::Kind::Directional) return {};
  // The width of the view divided by its texels: a radius of 10 gives a width of 20, which at 1024
  // texels is about 0.02 for each.
  float texel = divide(divide(2.f, projection.at(0, 0)), static_cast<float>(resolution));
  // Soft edges of shadows read neighbouring texels, too, so they need more distance.
  bool soft = frame.shadows.soft && source->shadows == Light::Shadows::Soft;
  if (soft) texel *= 2.5f;
  // Negative, because "_LightDirection" points towards the light and casters have to move away
  // from it.
  return {-frame.shadows.depthBias * texel, -frame.shadows.normalBias * texel, 0, 0};
}

void setCasterConstants(CommandBuffer& buffer, const Light& light, const Vec4& bias) {
  static const ShaderName biasName = "_ShadowBias", directionName = "_LightDirection";
  Vec3 toLight = -light.transform()->forward();
  buffer.setGlobal(biasName, bias);
  buffer.setGlobal(directionName, Vec4{toLight.x, toLight.y, toLight.z, 0});
}

void drawSlice(const Ref<DrawContext>& context, const Ref<CommandBuffer>& buffer,
               const Ref<FrameData>& frame, const ShadowSlice& slice, int light,
               bool byRenderingLayers) {
  buffer->setViewport({slice.offset.x, slice.offset.y, slice.resolution, slice.resolution});
  buffer->setMatrices(slice.view, slice.projection);
  // The viewport and matrices must be in force before the context draws the casters, which don't
  // go through this buffer.
  context->execute(buffer);
  buffer->clear();
  context->drawCasters(frame, {light, slice.reach, byRenderingLayers});
}

Ref<RenderTexture> temporaryShadowMap(const Vec2i& size, int depthBits) {
  return RenderTexture::temporary(size, depthBits, RenderTexture::Format::Depth);
}

}  // namespace engine
