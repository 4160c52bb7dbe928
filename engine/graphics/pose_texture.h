#pragma once
#include <vector>

#include "engine/graphics/texture.h"

namespace engine {

// A baked animation: where its shader moves a whole model in each frame. Stored by the frames between which it moves
// evenly:
//   {"class": "PoseTexture", "poses": [{"frame": 0}, {"frame": 20, "rotation": {"x": 85}}]}
class PoseTexture final : public Texture {
 public:
  struct Pose {
    float frame = 0;
    Vec3 position, rotation;  // from how it was built, in degrees
  };

  Mat4 at(float frame) const;

  std::vector<Pose> poses;  // by frame
  BOOST_DESCRIBE_CLASS(PoseTexture, (Texture), (poses), (), ())
};
BOOST_DESCRIBE_STRUCT(PoseTexture::Pose, (), (frame, position, rotation))

}  // namespace engine
