#pragma once
#include "engine/pipeline/draw_context.h"

namespace engine {

// Draws a mesh in this frame alone, for things that have no renderer. Every camera that sees layer
// 0 draws it when the turn of the material's queue comes, wherever the camera looks. Whatever is
// none by then is left out.
void drawMesh(const Ref<Mesh>& mesh, const Mat4& place, const Ref<Material>& material, int part = 0,
              const Ref<PropertyBlock>& block = none);
// Draws a copy of a mesh at each place, all together, in this frame alone. Lists in the block hold
// a value for each copy. More than 1023 copies become several draws.
void drawInstanced(const Ref<Mesh>& mesh, const std::vector<Mat4>& places,
                   const Ref<Material>& material, int part = 0,
                   const Ref<PropertyBlock>& block = none);

// For the pipeline: draws these meshes for a camera, and forgets them at the end of the frame.
struct FrameDraws {
  static void draw(const Ref<DrawContext>& context, const FrameData& frame,
                   const DrawFilter& filter);
  static void forget();
};

}  // namespace engine
