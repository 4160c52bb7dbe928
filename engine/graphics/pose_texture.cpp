/*
 * Finds the model's place at a frame by blending the two stored poses around it.
 */
#include "engine/graphics/pose_texture.h"

#include <algorithm>

namespace engine {

REGISTER_TYPE(PoseTexture);

Mat4 PoseTexture::at(float frame) const {
  if (poses.empty()) return Mat4::identity;
  // Finds the first pose after the frame. With poses at 0 and 20, frame 5 gives way 0.25, so a
  // turn from 0 to 85 degrees stands at 21.25. Before the first or after the last pose both ends
  // are the same pose, and it holds.
  auto next = std::ranges::upper_bound(poses, frame, {}, &Pose::frame);
  const Pose& to = next == poses.end() ? poses.back() : *next;
  const Pose& from = next == poses.begin() ? to : *(next - 1);
  const float way = to.frame > from.frame ? (frame - from.frame) / (to.frame - from.frame) : 0;
  return moveTurnScale(lerp(from.position, to.position, way),
                       fromEuler(lerp(from.rotation, to.rotation, way)), Vec3::one);
}

}  // namespace engine
