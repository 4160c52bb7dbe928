/*
 * Fills in a clip's frame range and checks it against the frame count.
 */
#include "client/presentation/baked/animation_frame_info.h"

namespace client {

AnimationFrameInfo::AnimationFrameInfo(AnimType animType, int startFrame, int endFrame,
                                       int frameCount, float speed)
    : CurAnimType(animType),
      StartFrame(startFrame),
      EndFrame(endFrame),
      FrameCount(frameCount),
      Speed(speed) {
  LUA_CONSTRUCTOR(AnimationFrameInfo, animType, startFrame, endFrame, frameCount, speed);
}

std::string AnimationFrameInfo::slip() const {
  LUA_METHOD(slip);
  // Both ends belong to the clip, so frames 10 to 19 make 19 - 10 + 1 = 10. A 0 in either field
  // skips the check.
  return EndFrame == 0 || FrameCount == 0 || EndFrame - StartFrame + 1 == FrameCount
             ? ""
             : "from its StartFrame to its EndFrame there aren't " + std::to_string(FrameCount) +
                   " frames";
}

}  // namespace client
