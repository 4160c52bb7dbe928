#pragma once
#include <optional>

#include "engine/pipeline/draw_context.h"

namespace engine {

// A light's view of the scene, from which a part of a shadow map is drawn.
struct ShadowSlice {
  Mat4 view, projection;
  Mat4 worldToMap;  // turns places into coordinates of the shadow map, 0..1 on all axes
  Sphere reach;     // the sphere in which shadows fall
  Vec2i offset;
  int resolution = 0;
};

// The size of the largest square tile of which so many fit into a shadow map.
int largestTile(const Vec2i& map, int tiles);

Mat4 worldToShadowMap(const Mat4& projection, const Mat4& view);
// A directional light's view of all that the camera sees up to its shadow distance. Nothing
// for other lights.
std::optional<ShadowSlice> fitDirectional(const FrameData& frame, int light, int resolution,
                                          float nearPlane);

// How far things that cast shadows are moved along the light and into themselves, so that nothing
// shades itself.
Vec4 casterBias(const FrameData& frame, int light, const Mat4& projection, int resolution);
// Sets "_ShadowBias" and "_LightDirection", which shaders of shadows read.
void setCasterConstants(CommandBuffer& buffer, const Light& light, const Vec4& bias);
// Draws what casts the light's shadows into the slice's part of the target; by rendering layers
// only what shares one with the light. Executes and empties the buffer.
void drawSlice(const Ref<DrawContext>& context, const Ref<CommandBuffer>& buffer,
               const Ref<FrameData>& frame, const ShadowSlice& slice, int light,
               bool byRenderingLayers = false);

Ref<RenderTexture> temporaryShadowMap(const Vec2i& size, int depthBits = 16);

}  // namespace engine
