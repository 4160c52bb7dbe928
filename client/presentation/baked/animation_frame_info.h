#pragma once
#include "client/core/object.h"
#include "client/presentation/baked/anim_type.h"

namespace client {

// Where a clip stands in a model's baked animation.
class AnimationFrameInfo : public Object {
 public:
  AnimationFrameInfo() = default;
  AnimationFrameInfo(AnimType animType, int startFrame, int endFrame, int frameCount, float speed);

  AnimType CurAnimType = AnimType::Idle;
  int StartFrame = 0;
  int EndFrame = 0;    // the clip's last frame; 0 where nobody tells it
  int FrameCount = 0;  // frames of the clip; 0 when the model lacks it
  float Speed = 1;
  int layer = 0;  // the AnimLayer on which the clip was played last
  std::string slip() const;
  BOOST_DESCRIBE_CLASS(AnimationFrameInfo, (Object),
                       (CurAnimType, StartFrame, EndFrame, FrameCount, Speed, layer), (), ())
};

}  // namespace client
