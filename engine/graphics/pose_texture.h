#pragma once
#include <vector>

#include "engine/graphics/texture.h"

namespace engine {

// A baked animation: tells where a shader moves a whole model in each frame. Only some frames are
// stored; between them the model moves evenly:
//   {"class": "PoseTexture", "poses": [{"frame": 0}, {"frame": 20, "rotation": {"x": 85}}]}
class PoseTexture final : public Texture {
 public:
  struct Pose {
    float frame = 0;
    Vec3 position, rotation;  // relative to how the model was built; the rotation in degrees
  };

  Mat4 at(float frame) const;

  std::vector<Pose> poses;                 // poses in order of their frames
  std::string slip() const { return ""; }  // a texture of poses needs no size
  BOOST_DESCRIBE_CLASS(PoseTexture, (Texture), (poses), (), ())
};
BOOST_DESCRIBE_STRUCT(PoseTexture::Pose, (), (frame, position, rotation))

}  // namespace engine
