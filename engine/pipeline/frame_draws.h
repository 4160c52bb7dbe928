#pragma once
#include "engine/pipeline/draw_context.h"

namespace engine {

// Draws of this frame alone, for what has no renderer. Every camera that sees layer 0 makes them when the
// turn of the material's queue comes, wherever it looks. What is none is left out.
void drawMesh(const Ref<Mesh>& mesh, const Mat4& place, const Ref<Material>& material, int part = 0,
              const Ref<PropertyBlock>& block = none);
// A copy at each place, together. Lists in the block hold a value for each. More than 1023 copies become
// several draws.
void drawInstanced(const Ref<Mesh>& mesh, const std::vector<Mat4>& places,
                   const Ref<Material>& material, int part = 0,
                   const Ref<PropertyBlock>& block = none);

// For cameras and the end of the frame.
struct FrameDraws {
  static void draw(const Ref<DrawContext>& context, const FrameData& frame,
                   const DrawFilter& filter);
  static void forget();
};

}  // namespace engine
