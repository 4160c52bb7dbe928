#pragma once
#include <optional>

#include "engine/pipeline/draw_context.h"

namespace engine {

// A light's view of the scene, and its place in a shadow map.
struct ShadowSlice {
  Mat4 view, projection;
  Mat4 worldToMap;  // to 0..1 on all axes
  Sphere reach;     // in which shadows fall
  Vec2i offset;
  int resolution = 0;
};

// The largest square tile of which so many fit into a map.
int largestTile(const Vec2i& map, int tiles);

Mat4 worldToShadowMap(const Mat4& projection, const Mat4& view);
// Around what the camera sees up to its shadow distance. Nothing when the light isn't directional.
std::optional<ShadowSlice> fitDirectional(const FrameData& frame, int light, int resolution,
                                          float nearPlane);

// How far casters are moved along the light and into themselves, so that nothing shades itself.
Vec4 casterBias(const FrameData& frame, int light, const Mat4& projection, int resolution);
// "_ShadowBias" and "_LightDirection", by which casters are drawn.
void setCasterConstants(CommandBuffer& buffer, const Light& light, const Vec4& bias);
// Draws the light's casters into the slice's part of the target; by rendering layers only those that
// share one with the light. Executes and empties the buffer.
void drawSlice(const Ref<DrawContext>& context, const Ref<CommandBuffer>& buffer,
               const Ref<FrameData>& frame, const ShadowSlice& slice, int light,
               bool byRenderingLayers = false);

Ref<RenderTexture> temporaryShadowMap(const Vec2i& size, int depthBits = 16);

}  // namespace engine
